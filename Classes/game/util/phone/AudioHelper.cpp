/*
 * Hands the music over from one piece to the next through phase_. A request waits in next_. A
 * steady, audible piece is faded out first, and the end of that fade calls startNext(), which
 * moves next_ to music_ and fades it in once it plays. Effects and voices just ask their own
 * switch.
 */
#include "Classes/game/util/phone/AudioHelper.h"

#include "Classes/common/Common.h"
#include "Classes/game/util/storage/DataManager.h"
#include "config/tables/Sounds.h"
#include "framework/bridge/QzUtils.h"

namespace {

constexpr float DefaultFade = 1.25f;
constexpr float MuteFade = 0.1f;

float positiveOr(float value, float fallback) { return value > 0 ? value : fallback; }

} // namespace

AudioHelper::AudioHelper() { readSwitches(); }

AudioHelper::~AudioHelper()
{
    // The callbacks of a fade hold this object, so the fade is broken before the members go.
    QzUtils::breakEffectVolumeFade(fade_);
    Common::sound.stop(music_.key);
}

void AudioHelper::readSwitches()
{
    DataManager* data = DataManager::getInstance();
    bool isMusicMute = false;
    data->isBgMusicMute(isMusicMute);
    data->isEffectMute(effectMute_);
    data->isVoiceMute(voiceMute_);
    if (isMusicMute != musicMute_) muteMusic(isMusicMute);
}

// --- music ---

void AudioHelper::playGameBgMusic(const std::string& key, bool force, float volume)
{
    const SoundTemplate* row = SoundTemplate::find(key);
    if (!row) return;
    // While A fades out for B, B counts as playing: a plain request for B changes nothing, one for
    // A puts A in next_, to start anew after the fade.
    const std::string& expected = phase_ == Leaving ? next_.key : music_.key;
    const bool plays = phase_ != Paused && SoundTemplate::get(expected).Name == row->Name;
    if (plays && !force) return;

    next_ = {key, volume};
    Common::sound.preloadOne(key); // while the present music fades
    // Muted, arriving or paused music is cut at once. During a fade-out nothing more is needed,
    // since its end takes whatever next_ then holds.
    if (phase_ == Steady && !musicMute_)
        leave(positiveOr(SoundTemplate::get(music_.key).FadeOut, DefaultFade));
    else if (phase_ != Leaving)
        startNext();
}

void AudioHelper::pauseBackgroundMusic()
{
    if (phase_ == Paused) return;
    if (phase_ != Leaving) next_ = music_;
    phase_ = Paused;
    QzUtils::breakEffectVolumeFade(fade_);
    Common::sound.pause(music_.key);
}

void AudioHelper::resumeBackgroundMusic()
{
    if (phase_ == Paused) startNext();
}

void AudioHelper::setGameBgMusicMute(bool mute)
{
    DataManager::getInstance()->setBgMusicMute(mute);
    muteMusic(mute);
}

void AudioHelper::muteMusic(bool mute)
{
    musicMute_ = mute;
    // While paused or leaving, startNext() will read the flag later. Muting only shortens a
    // running fade-out to 0.1 seconds.
    if (music_.key.empty() || phase_ == Paused || (phase_ == Leaving && !mute)) return;
    if (phase_ == Leaving) return leave(MuteFade);
    if (!mute) return fadeIn();
    phase_ = Steady;
    fade(MuteFade, 0);
}

void AudioHelper::leave(float duration)
{
    phase_ = Leaving;
    fade(duration, 0, [this] { startNext(); });
}

void AudioHelper::startNext()
{
    Common::sound.stop(music_.key);
    music_ = std::exchange(next_, {});
    // No fade-in follows while muted, so nothing else would make the phase Steady.
    phase_ = musicMute_ ? Steady : Arriving;
    Common::sound.play(music_.key, 0, [this] {
        if (!musicMute_) fadeIn();
    });
}

void AudioHelper::fadeIn()
{
    phase_ = Arriving;
    const SoundTemplate& row = SoundTemplate::get(music_.key);
    // A request of 0 with 0.6 in the table gives 0.6; with 0 in both it gives 1.
    const float volume = positiveOr(music_.volume, positiveOr(row.Volume, 1));
    fade(positiveOr(row.FadeIn, DefaultFade), volume, [this] { phase_ = Steady; });
}

void AudioHelper::fade(float duration, float volume, std::function<void()> done)
{
    QzUtils::breakEffectVolumeFade(fade_);
    fade_ = Common::sound.setVolumeFadeTo(music_.key, duration, volume, std::move(done));
}

// --- effects and voices ---

void AudioHelper::playGameEffect(const std::string& key)
{
    if (!effectMute_) Common::sound.play(key);
}

void AudioHelper::playGameVoice(const std::string& key)
{
    if (!voiceMute_) Common::sound.play(key);
}

void AudioHelper::stopGameEffect(const std::string& key) { Common::sound.stop(key); }

void AudioHelper::setGameEffectMute(bool mute)
{
    effectMute_ = mute;
    DataManager::getInstance()->setEffectMute(mute);
}

void AudioHelper::setGameVoiceMute(bool mute)
{
    voiceMute_ = mute;
    DataManager::getInstance()->setVoiceMute(mute);
}
