#pragma once

#include "engine/nodes/Layer.h"

#include <functional>

namespace engine {

// Runs the main loop and decides which scene is on stage. Order within a frame: calls from the platform and input,
// posted functions, timers, actions, drawing, scene change, release pool.
class Director {
public:
    static Director& get();

    // Null before the first scene.
    Scene* runningScene() const { return running_; }
    // Takes effect between two frames; of two requests in one frame the last wins. The old scene leaves completely and
    // is cleaned up before the new one enters.
    void replaceScene(Scene* scene);

    float frameInterval() const { return interval_; }
    void setFrameInterval(float seconds) { interval_ = seconds; }

    // While stopped there are no posted functions, timers, actions and drawing; all of them wait for the restart, whose
    // first frame has a time step of 0. Calls from the platform are still served.
    void stopLoop() { stopped_ = true; }
    void startLoop();
    bool isStopped() const { return stopped_; }

    // Ends the application after this frame.
    void end() { ended_ = true; }
    bool hasEnded() const { return ended_; }

    // From any thread: a call from the platform side, served on the main thread even while the loop is stopped.
    void callFromPlatform(std::function<void()> call);

    // Drops textures, sprite frames and glyph pictures that nothing uses.
    void purgeCachedData();

    // One turn of the loop with a given time step.
    void frame(float elapsed);
    // Frames are computed but not drawn.
    void setDrawing(bool on) { drawing_ = on; }
    // Drawn over every scene, and on stage until it is replaced by another or by null.
    void setOverlay(Node* node);
    // Draws the running scene as it is now.
    void drawScene();
    unsigned frameCount() const { return frames_; }
    // Takes the running scene off stage and forgets it.
    void shutDown();

private:
    void changeScene();
    void clearStage();

    Ref<Scene> running_, next_;
    Ref<Node> overlay_;
    float interval_ = 1 / 60.f;
    bool stopped_ = false, restarted_ = false, ended_ = false, drawing_ = true;
    unsigned frames_ = 0;
};

} // namespace engine
