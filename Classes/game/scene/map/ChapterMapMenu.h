#pragma once

#include "framework/QzLayer.h"

class ChapterMap;

// The hub's buttons over the map.
class ChapterMapMenu : public QzLayer {
public:
    bool init(ChapterMap* map);
    // Slides in or out.
    void showMenu(bool visible);
    void refreshBadges();

private:
    ChapterMap* map_ = nullptr;
};
