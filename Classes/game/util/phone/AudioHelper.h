#pragma once

#include "framework/Singleton.h"

#include <functional>
#include <string>

// The sound of the game by the keys of the sound table: one piece of music at a time, effects ("Common:button") and
// voices. The player switches the three off one by one; that is kept in the local database.
class AudioHelper : public Singleton<AudioHelper> {
public:
    ~AudioHelper();

    // Fades the present music out and the new one in. Music that plays already goes on, unless a new start is forced.
    // Volume 0 stands for that of the table.
    void playGameBgMusic(const std::string& key, bool force = false, float volume = 0);

    void playGameEffect(const std::string& key);
    void playGameVoice(const std::string& key);
    void stopGameEffect(const std::string& key);
    void stopGameVoice(const std::string& key) { stopGameEffect(key); }

    // Muted music plays on unheard.
    void setGameBgMusicMute(bool mute);
    void setGameEffectMute(bool mute);
    void setGameVoiceMute(bool mute);
    bool isGameBgMusicMute() const { return musicMute_; }
    bool isGameEffectMute() const { return effectMute_; }
    bool isGameVoiceMute() const { return voiceMute_; }

    // Whoever logs in hears by her own switches.
    void readSwitches();

    // A back button sets it when it leads to a dressing room, whose music then goes on instead of beginning anew.
    bool returnsToRoom = false;

    // Nothing in the game calls these.
    void pauseBackgroundMusic();
    // The paused music begins anew.
    void resumeBackgroundMusic();

private:
    struct Music {
        std::string key;
        float volume = 0;
    };

    friend Singleton;
    AudioHelper();
    void muteMusic(bool mute);
    void leave(float duration);
    void startNext();
    void fadeIn();
    void fade(float duration, float volume, std::function<void()> done = {});

    Music music_, next_;
    enum { Arriving, Steady, Leaving, Paused } phase_ = Arriving;
    bool musicMute_ = false, effectMute_ = false, voiceMute_ = false;
    std::string fade_;
};
