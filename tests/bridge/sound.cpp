/*
 * Plays music, effects and voices through the game's helpers and checks the outcome at the engine,
 * where each sound has an id, a state and a volume. sounding() gathers what can be heard by id and
 * only() insists on exactly one. Ids tell a sound that went on from one that was started again.
 * Fades are followed by stepping the player, so the waits in the tests are chosen to fall within
 * or just after them.
 */
#include "tests/bridge/Phone.h"

#include "Classes/common/Common.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "config/tables/Sounds.h"
#include "engine/platform/Audio.h"
#include "tests/support/ConfigWorld.h"

#include <cstdlib>
#include <fstream>

namespace {

// Volumes of all that sounds, by id.
std::map<int, float> sounding()
{
    static int first = 1; // none below sounds any more
    std::map<int, float> volumes;
    // Goes up through the ids until 200 in a row are silent, since ended sounds leave gaps. With
    // sounds at 3 and 50 it probes up to 250.
    for (int id = first, silence = 0; silence < 200; ++id) {
        const Audio::State state = Audio::state(id);
        // Starting counts, so music is found right after it was asked for. Paused doesn't, which
        // lets only() see past a paused sound.
        if (state == Audio::Playing || state == Audio::Starting) {
            volumes[id] = Audio::volume(id);
            silence = 0;
        } else {
            ++silence;
        }
    }
    if (!volumes.empty()) first = volumes.begin()->first;
    return volumes;
}

class Sound : public Phone {
protected:
    Sound()
    {
        // SDL reads this when the device is opened, so it has to come first. With the dummy driver
        // the tests need no sound hardware, and the 1 overrides a driver set outside.
        setenv("SDL_AUDIODRIVER", "dummy", 1);
        Audio::openDevice();
        DataManager::getInstance()->setFormalAppCode(7);
        DataManager::getInstance()->createPersonalTablesInLocalDB();
    }
    ~Sound() override
    {
        AudioHelper::destroyInstance();
        Common::sound.reset();
        // The music's mute is written to the defaults and would outlast this test if it weren't
        // taken back.
        QzUtils::setIsBGMusicMute(false);
        QzUtils::setIsEffectMute(false);
        Audio::closeDevice();
    }
    // The one sound there is.
    int only()
    {
        const std::map<int, float> all = sounding();
        EXPECT_EQ(all.size(), 1u);
        // A failed check doesn't end the test, so an empty map must give an id that belongs to no
        // sound instead of being read.
        return all.empty() ? -1 : all.begin()->first;
    }

    // Asks for the instance at each use, because some tests destroy the helper to act out the next
    // run and a kept pointer would dangle.
    AudioHelper* audio() { return AudioHelper::getInstance(); }
};

} // namespace

TEST_F(Sound, MusicFadesIntoTheNextWithoutAGap)
{
    audio()->playGameBgMusic("BG:homepage");
    const int title = only();
    // Music starts at zero and is faded in; 1.6 seconds later it has reached its full 0.55.
    EXPECT_EQ(Audio::volume(title), 0);
    player.wait(1.6);
    EXPECT_FLOAT_EQ(Audio::volume(title), 0.55f);
    // Asking for what already plays neither restarts it nor fades it again.
    audio()->playGameBgMusic("BG:homepage");
    player.wait(0.1);
    EXPECT_FLOAT_EQ(Audio::volume(title), 0.55f);

    // The last request counts.
    audio()->playGameBgMusic("BG:winter");
    player.wait(0.5);
    // Half a second into the fade out, about half of 0.55 is left.
    EXPECT_NEAR(Audio::volume(title), 0.27f, 0.02f);
    audio()->playGameBgMusic("BG:garden");
    float last = Audio::volume(title);
    for (int frame = 0; frame < 150; ++frame) {
        player.step();
        // Checked in every frame of the change: never two sounds, never none. A steady fade moves
        // the volume by about 0.01 a frame, so a step of more than 0.02 would be a jump.
        const int music = only();
        EXPECT_EQ(Audio::state(music), Audio::Playing) << "frame " << frame;
        EXPECT_NEAR(Audio::volume(music), last, 0.02f) << "frame " << frame;
        last = Audio::volume(music);
    }
    const int garden = only();
    // The very next id after the title's, so "BG:winter", replaced while the title was still
    // fading, was never started.
    EXPECT_EQ(garden, title + 1);
    EXPECT_FLOAT_EQ(last, 0.55f);

    // Back to the music that is just leaving.
    audio()->playGameBgMusic("BG:harbour");
    player.wait(0.5);
    audio()->playGameBgMusic("BG:garden");
    player.wait(2.6);
    // Again one id further: harbour never began, and garden wasn't picked up in the middle of its
    // fade but came back as a new sound. The 2.6 seconds cover the rest of the fade out and the
    // new fade in.
    EXPECT_EQ(only(), garden + 1);
    EXPECT_FLOAT_EQ(Audio::volume(garden + 1), 0.55f);
}

TEST_F(Sound, MutedMusicPlaysOnUnheard)
{
    audio()->playGameBgMusic("BG:homepage");
    player.wait(2);
    audio()->setGameBgMusicMute(true);
    player.wait(0.2);
    // Muting turns the music down to 0 but keeps it running, so only() still finds it.
    EXPECT_EQ(Audio::volume(only()), 0);
    audio()->playGameBgMusic("BG:garden");
    player.wait(0.2);
    // While muted there is nothing to fade, so the change is over within 0.2 seconds. The same id
    // after unmuting shows that this is already the new music.
    const int garden = only();
    EXPECT_EQ(Audio::volume(garden), 0);

    audio()->setGameBgMusicMute(false);
    player.wait(1.6);
    EXPECT_EQ(only(), garden);
    EXPECT_FLOAT_EQ(Audio::volume(garden), 0.55f);

    // Muted in the middle of a change, and silent from the start in the next run.
    audio()->playGameBgMusic("BG:winter");
    player.wait(0.2);
    audio()->setGameBgMusicMute(true);
    player.wait(0.2);
    // Muting cuts a running change short: the next music is there at once instead of after the
    // fade.
    EXPECT_GT(only(), garden);
    EXPECT_EQ(Audio::volume(only()), 0);
    AudioHelper::destroyInstance();
    audio()->playGameBgMusic("BG:homepage");
    // Five looks over 2.5 seconds, longer than a fade in takes, so one that ignored the stored
    // mute would be noticed.
    for (int i = 0; i < 5; ++i) {
        player.wait(0.5);
        EXPECT_EQ(Audio::volume(only()), 0);
    }
}

TEST_F(Sound, EffectsVoicesAndMusicAreMutedApart)
{
    audio()->setGameEffectMute(true);
    audio()->playGameEffect("Common:levelup");
    // Unlike music, a muted effect isn't started at all.
    EXPECT_THAT(sounding(), IsEmpty());
    // The same key is used for both kinds: what counts is the call that plays it, not the sound.
    audio()->playGameVoice("Common:levelup");
    EXPECT_EQ(sounding().size(), 1u);
    audio()->stopGameEffect("Common:levelup"); // what sounds can be stopped, muted or not
    EXPECT_THAT(sounding(), IsEmpty());

    audio()->setGameEffectMute(false);
    audio()->setGameVoiceMute(true);
    audio()->playGameVoice("Common:levelup");
    EXPECT_THAT(sounding(), IsEmpty());
    audio()->playGameEffect("Common:levelup");
    EXPECT_EQ(sounding().size(), 1u);

    // A new helper must find the three switches as the old one left them.
    AudioHelper::destroyInstance();
    EXPECT_TRUE(audio()->isGameVoiceMute());
    EXPECT_FALSE(audio()->isGameEffectMute());
    EXPECT_FALSE(audio()->isGameBgMusicMute());
}

TEST_F(Sound, PausedMusicBeginsAnew)
{
    audio()->playGameBgMusic("BG:homepage");
    player.wait(2);
    const int title = only();
    audio()->pauseBackgroundMusic();
    player.wait(3);
    EXPECT_EQ(Audio::state(title), Audio::Paused);
    audio()->resumeBackgroundMusic();
    player.wait(2);
    // A new id: resuming starts the music over and fades it in, and the paused sound isn't
    // continued.
    EXPECT_EQ(only(), title + 1);
    EXPECT_FLOAT_EQ(Audio::volume(title + 1), 0.55f);
}

TEST_F(Sound, FilesAreHeardByShortNames)
{
    // Short names mean nothing until the common effects are loaded; an unknown one gives -1.
    const int button = QzUtils::playEffect("button", false, 1);
    EXPECT_EQ(button, -1);
    Common::loadCommonEffect();
    player.step();
    EXPECT_GT(QzUtils::playEffect("button", false, 0.5f), 0);
    EXPECT_EQ(QzUtils::getEffectKeyByFileName("sound/common/button.mp3"), "button");
    // The name ends at a dot only after the last slash, so the dot in the folder's name doesn't
    // count.
    EXPECT_EQ(QzUtils::getEffectKeyByFileName("a.b/c"), "c");

    QzUtils::addEffect("mine", "sound/coin.ogg");
    // The list holds files, not keys. "mine" stays because its file is listed, while "button"
    // goes.
    QzUtils::clearAllEffectExcept({"sound/close.ogg", "sound/coin.ogg"});
    EXPECT_EQ(QzUtils::getEffectFileNameByKey("close"), "sound/close.ogg");
    EXPECT_EQ(QzUtils::getEffectFileNameByKey("mine"), "sound/coin.ogg");
    EXPECT_EQ(QzUtils::getEffectFileNameByKey("button"), "");
}

TEST_F(Sound, TheMusicChannelHasItsOwnMute)
{
    const int music = QzUtils::playBackgroundMusic("music/title.ogg", 0.8f);
    // The music that already plays is kept with its id, and the new volume is ignored: unmuting
    // below goes back to 0.8, not 0.1.
    EXPECT_EQ(QzUtils::playBackgroundMusic("music/title.ogg", 0.1f), music);
    QzUtils::setIsBGMusicMute(true);
    EXPECT_EQ(Audio::volume(music), 0);
    QzUtils::pauseGameSound();
    QzUtils::resumeGameSound();
    // Resuming must not bring the volume back while the mute is on.
    EXPECT_EQ(Audio::volume(music), 0);
    UserDefaults::reload();
    EXPECT_TRUE(UserDefaults::getInt("isBGMusicMute"));
    QzUtils::setIsBGMusicMute(false);
    EXPECT_FLOAT_EQ(Audio::volume(music), 0.8f);

    bool over = false;
    QzUtils::setEffectVolumeFadeTo(-1, 0.1f, 0); // nobody's: the music keeps its volume
    // The returned key is what a fade can be broken off with. Stopped halfway through its one
    // second, the music stays at half of 0.8, and the callback isn't called however long one
    // waits.
    const std::string broken = QzUtils::stopEffectFadeOut(music, 1, 0, [&] { over = true; });
    player.wait(0.5);
    QzUtils::breakEffectVolumeFade(broken);
    player.wait(1);
    EXPECT_NEAR(Audio::volume(music), 0.4f, 0.02f);
    EXPECT_FALSE(over);
    // A fade of no length still reports its end, within two frames. Stopping the music this way
    // also clears the id of the music channel.
    QzUtils::stopEffectFadeOut(music, 0, 0, [&] { over = true; });
    player.step(2);
    EXPECT_TRUE(over);
    EXPECT_EQ(QzUtils::getBackgroundMusicId(), -1);
}

namespace {

// Three files that differ by their length: 1, 2 and 3 seconds.
class SoundRows : public Sound {
protected:
    SoundRows()
    {
        for (int seconds = 1; seconds <= 3; ++seconds) {
            std::string bytes = "RIFF....WAVEfmt ";
            // Takes the first bytes of the number as they lie in memory, which gives the order WAV
            // wants on a little-endian machine.
            const auto put = [&](uint32_t number, int size) { bytes.append(reinterpret_cast<char*>(&number), size); };
            // A plain format block: 16 bytes long, PCM, one channel, 8000 samples and 8000 bytes a
            // second, one byte per sample of 8 bits.
            put(16, 4), put(1, 2), put(1, 2), put(8000, 4), put(8000, 4), put(1, 2), put(8, 2);
            bytes += "data";
            put(8000 * seconds, 4);
            // Samples of 8 bits are unsigned, so 0x80 is the middle, that is silence. 8000 of them
            // last one second.
            bytes.append(8000 * seconds, '\x80');
            paths.push_back(Files::get().writablePath() + std::to_string(seconds) + ".wav");
            std::ofstream(paths.back()) << bytes;
            world.setFile(paths.back(), bytes);
        }
        all = paths[0] + ":" + paths[1] + ":" + paths[2];
    }
    // How many seconds a play of this key lasts.
    int length(const std::string& key)
    {
        const int id = Common::sound.play(key);
        int frames = 0;
        // The limit of 300 frames, five seconds, keeps a sound that never ends from hanging the
        // test. Rounding swallows the frames lost at start and end: 125 frames still count as 2.
        for (; Audio::state(id) != Audio::Ended && frames < 300; ++frames) player.step();
        return static_cast<int>(std::lround(frames / 60.f));
    }

    ConfigWorld world;
    std::vector<std::string> paths;
    std::string all;
};

} // namespace

TEST_F(SoundRows, SayWhichFileComesNext)
{
    world.set<SoundTemplate>({{.Key = "a:order", .Name = all, .PlayMode = "Order", .Volume = 1},
                              {.Key = "a:other", .Name = paths[0] + ":" + paths[1], .PlayMode = "NoRepetitionRandom"}});
    EXPECT_EQ(length("a:order"), 1);
    EXPECT_EQ(length("a:order"), 2);
    EXPECT_EQ(length("a:order"), 3);
    EXPECT_EQ(length("a:order"), 1);
    int last = length("a:other");
    for (int i = 0; i < 4; ++i) {
        const int next = length("a:other");
        // With two files and no repetition only the first pick is free. After 1 comes 2 and after
        // 2 comes 1, which is 3 - last.
        EXPECT_EQ(next, 3 - last);
        last = next;
    }
}

TEST_F(SoundRows, SayWhenASoundComesAndGoes)
{
    world.set<SoundTemplate>({{.Key = "late", .Name = paths[2], .Duration = 1, .Delay = 2, .Volume = 1},
                              {.Key = "shy", .Name = paths[0], .Mutex = "late,other", .Volume = 1}});
    // A delayed sound has no id to return yet, hence -1 although it will come.
    EXPECT_EQ(Common::sound.play("late"), -1);
    player.wait(1.9);
    EXPECT_THAT(sounding(), IsEmpty());
    player.wait(0.2);
    // Called just for its check. 2.1 seconds after the request the sound is there.
    only();
    // "shy" names "late" in its Mutex and so is refused while that one sounds.
    EXPECT_EQ(Common::sound.play("shy"), -1);
    player.wait(1);
    // The file lasts 3 seconds, but its Duration of 1 has ended it by now.
    EXPECT_THAT(sounding(), IsEmpty());
    EXPECT_GT(Common::sound.play("shy"), 0);
    EXPECT_EQ(Common::sound.play("unknown"), -1);
    player.step(); // the sound is read by now
}
