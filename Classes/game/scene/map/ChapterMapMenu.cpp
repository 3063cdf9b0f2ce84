#include "Classes/game/scene/map/ChapterMapMenu.h"

bool ChapterMapMenu::init(ChapterMap* map)
{
    map_ = map;
    return QzLayer::init();
}

void ChapterMapMenu::showMenu(bool visible) { setVisible(visible); }
void ChapterMapMenu::refreshBadges() {}
