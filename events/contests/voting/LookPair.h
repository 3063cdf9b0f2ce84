#pragma once

#include "engine/core/Geometry.h"

#include <array>
#include <functional>

class ClothesSet;
class PBase;
class QzLayer;
class RoomModel;

// Two outfits side by side, each with a button to like it, in a scene whose layout uses competition/pair.part. Side 0
// is the left one. The scene keeps it as a member.
class LookPair {
public:
    // They are hidden until the first pair is shown.
    void init(PBase* scene, std::function<void(int side)> onLike);
    // Those that stand there slide out, and these slide in when their pictures are on the device. Until they stand the
    // scene is covered.
    void show(const ClothesSet& left, const ClothesSet& right, std::function<void()> onStanding = {});
    void hide();

private:
    void bringToFront(int side);
    void slideIn(int side, const ClothesSet& outfit, std::function<void()> then);

    struct Look {
        QzLayer* layer = nullptr; // in the layout
        RoomModel* figure = nullptr;
        engine::Vec2 place;
    };
    PBase* scene_ = nullptr;
    std::array<Look, 2> looks_;
    bool isStanding_ = false;
};
