#pragma once

#include "framework/nodes/QzLayer.h"

#include <string>

class ClothesSet;
class LookPiecesList;
class PBase;

// What a player wears, in a frame at the right edge of the screen. Frame and entries are the dressing room's.
class ClothesSetMenu : public QzLayer {
public:
    static ClothesSetMenu* create(const std::string& layout, const ClothesSet& outfit, PBase* scene);
    bool init(const std::string& layout, const ClothesSet& outfit, PBase* scene);

    void loadClothesSet(const ClothesSet& outfit);
    float frameWidth() const { return frameWidth_; }

private:
    LookPiecesList* pieces_ = nullptr; // in the layout
    float frameWidth_ = 0;
};
