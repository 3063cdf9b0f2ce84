#pragma once

#include <functional>
#include <string>
#include <vector>

// Sounds by id. Ids begin at 1 and are never used twice. Each sound keeps its own volume; what is heard is that times
// the master volume, or that alone when it was set as absolute. A sound ends when the engine's clock says so. All calls
// are harmless for -1 and for sounds that have ended. A missing file gives -1, and so does everything without a device.
namespace engine::Audio {

enum State { Ended = -1, Starting = 0, Playing = 1, Paused = 2 };

// A file that isn't preloaded is decoded first; until then the sound is starting.
int play(const std::string& file, bool loop = false, float volume = 1, bool absolute = false);
void stop(int id);
void pause(int id);
void resume(int id);
State state(int id);
// 0 to 1; free of clicks, cheap enough for every frame.
void setVolume(int id, float volume, bool absolute = false);
float volume(int id);

void pauseAll();
void resumeAll();
void pauseAllExcept(int id);
void resumeAllExcept(int id);
void stopAllExcept(int id);
void stopAllExcept(const std::vector<int>& ids);

// Applied to all sounds, absolute ones too, except one (-1: no exception), or only stored for later plays.
void setMasterVolume(float volume, int except = -1);
void storeMasterVolume(float volume);
float masterVolume();

void preload(const std::string& file, std::function<void(bool)> done = {});
void uncache(const std::string& file);

// SDL's "dummy" driver is a device, too. With the manual clock nothing is sent to the device.
void openDevice();
void closeDevice();
// The director calls it each frame.
void step();

// Nothing in the game calls this.
void stopAll();

} // namespace engine::Audio
