/*
 * Plays effects and one piece of background music through Audio, and keeps the user's mutes.
 * Effects are looked up in a table by key or by path, and playing one returns an id for the later
 * calls. Music shares Audio with the effects, so its id is kept apart and left out of the calls
 * that act on all effects. Fades run as scheduler timers that set the volume step by step.
 */
#include "framework/bridge/QzUtils.h"

#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/data/Files.h"
#include "engine/data/UserDefaults.h"
#include "engine/platform/Audio.h"

namespace {

struct Effect {
    std::string key, file;
};
std::vector<Effect> effects;

// The volume is the wanted one, kept while the music is muted so that it can be restored. An id of
// -1 means that no music has been started or that it was stopped.
struct Music {
    int id = -1;
    float volume = 1;
    std::string file;
} music;

// A mute of the user, read when it is first asked for.
class Mute {
public:
    // Only the pointer is kept, so the key must live as long as the object, as a string literal
    // does.
    explicit Mute(const char* key) : key_(key) {}
    bool isOn()
    {
        if (!on_) on_ = UserDefaults::getInt(key_) == 1;
        return *on_;
    }
    // False when that changes nothing.
    bool set(bool on)
    {
        // Before the first read on_ is empty and equals neither value, so an early set writes and
        // returns true even if the same value is already stored.
        if (on_ == on) return false;
        on_ = on;
        UserDefaults::setInt(key_, on);
        UserDefaults::flush();
        return true;
    }

private:
    const char* key_;
    std::optional<bool> on_;
};
Mute musicMute("isBGMusicMute"), effectMute("isEffectMute");

// All fades are timers of this target.
const char fades = 0;

} // namespace

// --- effects ---

void QzUtils::addEffect(const std::string& key, const std::string& file)
{
    if (!Files::get().exists(file))
        return Log::print(Log::Debug, "QzUtils", "WARNING addEffect: Not found sound file: %s", file.c_str());
    // Duplicates are not checked here, and a lookup finds the first entry. addEffectOnce is the
    // variant that checks.
    effects.push_back({key, file});
    Audio::preload(file);
}

void QzUtils::addEffect(const std::string& file) { addEffect(getEffectKeyByFileName(file), file); }

void QzUtils::addEffectOnce(const std::string& file)
{
    // The comparison goes by key, so "a/hit.mp3" and "b/hit.mp3" count as the same effect and the
    // second is not added.
    if (getEffectIndexByKey(getEffectKeyByFileName(file)) < 0) addEffect(file);
}

std::string QzUtils::getEffectKeyByFileName(std::string_view path)
{
    path.remove_prefix(path.rfind('/') + 1);
    return std::string(path.substr(0, path.rfind('.')));
}

int QzUtils::getEffectIndexByKey(const std::string& key)
{
    // Keys take precedence over paths, so a text that is one entry's key and another's path finds
    // the former.
    auto effect = std::ranges::find(effects, key, &Effect::key);
    if (effect == effects.end()) effect = std::ranges::find(effects, key, &Effect::file);
    return effect == effects.end() ? -1 : static_cast<int>(effect - effects.begin());
}

std::string QzUtils::getEffectFileNameByKey(const std::string& key)
{
    const int index = getEffectIndexByKey(key);
    return index < 0 ? std::string() : effects[index].file;
}

// Only the cached sound goes; the table entry stays, and the key can still be played.
void QzUtils::releaseEffect(const std::string& file) { Audio::uncache(file); }

void QzUtils::releaseEffectByKey(const std::string& key)
{
    const std::string file = getEffectFileNameByKey(key);
    if (!file.empty()) releaseEffect(file);
}

void QzUtils::clearAllEffectExcept(const std::vector<std::string>& files)
{
    std::erase_if(effects, [&](const Effect& effect) {
        if (std::ranges::find(files, effect.file) != files.end()) return false;
        releaseEffect(effect.file);
        return true;
    });
}

int QzUtils::playEffect(const std::string& key, bool loop, float volume)
{
    // A mute does not keep the effect from starting: the caller still gets an id that can be
    // stopped or paused.
    if (getIsEffectMute()) Audio::storeMasterVolume(0);
    return playEffectForce(key, loop, volume);
}

int QzUtils::playEffectForce(const std::string& key, bool loop, float volume)
{
    const std::string file = getEffectFileNameByKey(key);
    return file.empty() ? -1 : Audio::play(file, loop, volume);
}

void QzUtils::stopEffect(int id) { Audio::stop(id); }
void QzUtils::pauseEffect(int id) { Audio::pause(id); }
void QzUtils::resumeEffect(int id) { Audio::resume(id); }
void QzUtils::stopAllEffect() { Audio::stopAllExcept(music.id); }
void QzUtils::pauseAllEffect() { Audio::pauseAllExcept(music.id); }
void QzUtils::resumeAllEffect() { Audio::resumeAllExcept(music.id); }

void QzUtils::stopAllEffectExcept(std::vector<int> ids)
{
    ids.push_back(music.id);
    Audio::stopAllExcept(ids);
}

bool QzUtils::isEffectPlaying(int id) { return isEffectPlayingOrPaused(id) && !isEffectPaused(id); }
bool QzUtils::isEffectPaused(int id) { return Audio::state(id) == Audio::Paused; }
bool QzUtils::isEffectPlayingOrPaused(int id) { return Audio::state(id) != Audio::Ended; }

// --- the channel for music ---

int QzUtils::playBackgroundMusic(const std::string& file, float volume)
{
    // Asking again for the current file does not restart it. The volume passed in is ignored then,
    // and paused music stays paused.
    if (file == music.file && isEffectPlayingOrPaused(music.id)) return music.id;
    stopBackgroundMusic();
    music = {Audio::play(file, true, getIsBGMusicMute() ? 0 : volume, true), volume, file};
    return music.id;
}

void QzUtils::stopBackgroundMusic()
{
    Audio::stop(music.id);
    music.id = -1;
    music.file.clear();
}

void QzUtils::pauseBackgroundMusic() { Audio::pause(music.id); }
void QzUtils::resumeBackgroundMusic() { Audio::resume(music.id); }

void QzUtils::setBackgroundMusicVolume(float volume)
{
    music.volume = volume;
    if (!getIsBGMusicMute()) Audio::setVolume(music.id, volume, true);
}

float QzUtils::getBackgroundMusicVolume() { return music.volume; }
int QzUtils::getBackgroundMusicId() { return music.id; }

// --- mutes and pauses ---

bool QzUtils::getIsBGMusicMute() { return musicMute.isOn(); }

void QzUtils::setIsBGMusicMute(bool mute)
{
    if (musicMute.set(mute)) Audio::setVolume(music.id, mute ? 0 : music.volume, true);
}

bool QzUtils::getIsEffectMute() { return effectMute.isOn(); }

void QzUtils::setIsEffectMute(bool mute)
{
    // The music's id is passed along as the exception, so muting effects leaves the music as it
    // is.
    if (effectMute.set(mute)) Audio::setMasterVolume(mute ? 0 : 1, music.id);
}

// Despite the name nothing is halted: the sounds run on at volume 0, music included.
void QzUtils::pauseGameSound() { Audio::setMasterVolume(0); }

void QzUtils::resumeGameSound()
{
    // Music and effects are brought back separately, since each has its own mute and the master
    // call leaves the music out.
    if (!getIsBGMusicMute()) Audio::setVolume(music.id, music.volume, true);
    if (!getIsEffectMute()) Audio::setMasterVolume(1, music.id);
}

void QzUtils::pauseSound3x() { Audio::pauseAll(); }
void QzUtils::resumeSound() { Audio::resumeAll(); }

// --- fades ---

std::string QzUtils::setEffectVolumeFadeTo(int id, float duration, float volume, float delay, bool stopAtEnd,
                                           std::function<void()> done)
{
    static int counter = 0;
    const std::string key = "_effectTimer" + std::to_string(++counter);
    // The start volume is read at the first step, after the delay, and that step's time is not
    // counted. From 1 to 0 over a duration of 2, a passed time of 0.5 gives 0.75. A duration of 0
    // jumps straight to the end and so avoids the division.
    const auto step = [=, start = -1.f, passed = 0.f](float elapsed) mutable {
        if (start < 0)
            start = Audio::volume(id);
        else
            passed += elapsed;
        if (passed < duration) return Audio::setVolume(id, start + passed / duration * (volume - start));

        Audio::setVolume(id, volume);
        // The record has to follow the fade, or a later unmute would bring back the volume from
        // before it.
        if (id == music.id && id != -1) music.volume = volume;
        if (stopAtEnd && id == music.id)
            stopBackgroundMusic();
        else if (stopAtEnd)
            Audio::stop(id);
        breakEffectVolumeFade(key);
        if (done) done();
    };
    Scheduler::get().schedule(&fades, key, step, 0, Scheduler::Forever, delay);
    return key;
}

std::string QzUtils::stopEffectFadeOut(int id, float duration, float delay, std::function<void()> done)
{
    return setEffectVolumeFadeTo(id, duration, 0, delay, true, std::move(done));
}

// Breaking a fade off leaves the volume where it was at that moment; the sound is not stopped and
// done is not called.
void QzUtils::breakEffectVolumeFade(const std::string& key) { Scheduler::get().unschedule(&fades, key); }
