#pragma once

#include <cstdint>
#include <optional>
#include <vector>

// The inertia of lists: it measures how fast a finger was when it left, and then goes on for it, slower in each frame.
// Positions count along the axis of the list.
class ScrollEasing {
public:
    // Ends a glide.
    void onTouchBegan(float position);
    void onTouchMoved(float position);
    // A finger that rested for a tenth of a second before it left starts no glide.
    void onTouchEnded(float position);

    bool isMoving() const { return speed_ != 0; }
    // One frame: how far it goes, or nothing when the glide is over.
    std::optional<float> step();
    void stopMoving() { speed_ = 0; }

private:
    struct Sample {
        float position;
        int64_t time;
    };
    std::vector<Sample> samples_;
    float speed_ = 0; // for each frame
};
