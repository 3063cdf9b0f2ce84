#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

struct SoundTemplate;

// Plays the sounds of the sound table by their keys: "Common:button", "BG:homepage". The table says which files a key
// has and in what order they come, how loud they are, whether they loop, start later or end early, and with which other
// sounds they don't go together.
class ZvAudioController {
public:
    ZvAudioController();
    ~ZvAudioController();

    // The id of the sound; -1 when nothing starts, or not yet.
    int play(const std::string& key);
    // `started` is called as soon as it sounds, which may be at once.
    int play(const std::string& key, float volume, std::function<void()> started = {});
    void stop(const std::string& key);
    // A paused sound also waits with its start and its end, until it is played anew or stopped.
    void pause(const std::string& key);

    // Reads the files of a key, so that it sounds at once when it is played.
    void preloadOne(const std::string& key);
    // Stops everything and forgets the files.
    void reset();

    // The key of the fade, for QzUtils::breakEffectVolumeFade. The callback also comes for a key that never played.
    std::string setVolumeFadeTo(const std::string& key, float duration, float volume, std::function<void()> done = {});

private:
    struct Sound;
    Sound& soundFor(const std::string& key);
    bool isSounding(const std::string& key) const;
    std::string getSoundFilePath(Sound& sound, const SoundTemplate& row) const;

    std::map<std::string, std::unique_ptr<Sound>> sounds_;
};
