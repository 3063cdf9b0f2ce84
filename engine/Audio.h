#pragma once

#include <functional>
#include <string>
#include <vector>

// Sounds by id. Ids are never used twice. What is heard is a sound's own volume x master volume, or the own volume
// alone when it is absolute. All calls are harmless for -1 and for sounds that have ended. Without a sound device every
// play gives -1... unless the dummy device runs, which keeps time by the clock.
namespace engine::Audio {

enum State { Ended = -1, Starting = 0, Playing = 1, Paused = 2 };

int play(const std::string& file, bool loop = false, float volume = 1, bool absolute = false);
void stop(int id);
void pause(int id);
void resume(int id);
State state(int id);
// 0 to 1; free of clicks, cheap enough for every frame.
void setVolume(int id, float volume, bool absolute = false);
float volume(int id);
void setOnFinished(int id, std::function<void()> handler);

void pauseAll();
void resumeAll();
void pauseAllExcept(int id);
void resumeAllExcept(int id);
void stopAllExcept(int id);
void stopAllExcept(const std::vector<int>& ids);
void stopAll();

// Applied to all sounds except one (-1: no exception), or only stored for later plays.
void setMasterVolume(float volume, int except = -1);
void storeMasterVolume(float volume);
float masterVolume();

void preload(const std::string& file, std::function<void(bool)> done = {});
void uncache(const std::string& file);

// The director calls it each frame; the application opens and closes the device.
void step();
void openDevice();
void closeDevice();

} // namespace engine::Audio
