#pragma once

#include "framework/nodes/QzLayer.h"

namespace engine {
class RenderTarget;
}
class ClothesSet;
class RoomModel;

enum class AvatarType : int {
    Snapshot = 0, // drawn once; for lists
    Live = 1,     // a figure of its own
};

// The upper body of somebody in an outfit, 165 x 165.
class HorizontalAvatar : public QzLayer {
public:
    static HorizontalAvatar* create(const ClothesSet& outfit, AvatarType type);
    bool init(const ClothesSet& outfit, AvatarType type);

    void setClothes(const ClothesSet& outfit);

private:
    void takeSnapshot(RoomModel* model, const Rect& area);

    AvatarType type_{};
    Ref<RoomModel> model_;
    Ref<RenderTarget> snapshot_;
};
