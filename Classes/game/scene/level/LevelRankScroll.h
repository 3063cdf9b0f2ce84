#pragma once

#include "framework/lists/QzScrollLayer.h"

class QzLayerJson;

// How the player and the friends did in a level, best first. The rows copy "rank_item_layer" of the layout.
class LevelRankScroll : public QzVScrollLayer {
public:
    static LevelRankScroll* create(int levelId, const Rect& view, QzLayerJson* layout);
    bool init(int levelId, const Rect& view, QzLayerJson* layout);
};
