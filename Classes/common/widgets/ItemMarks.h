#pragma once

#include <string>

class DressItem;
class ItemBase;
class QzSprite;

// The small signs that stand beside an item wherever it is shown. Sprites may be null: not every layout has each.
namespace ItemMarks {

// The piece whose marks an item bears: itself, or what a recipe makes. Null for everything else.
const DressItem* dressOf(const ItemBase* item);

void showStars(QzSprite* sprite, int stars);
// Hides the sprite unless the piece came with an event.
void showEventBadge(QzSprite* sprite, const ItemBase* item);
// The icon of its strongest style for place 0, of the next for 1 ... Hides the sprite when it has fewer.
void showStyle(QzSprite* sprite, const DressItem& dress, std::size_t place);
// The icon of a style as tables name it. Hides the sprite for an empty code.
void showStyle(QzSprite* sprite, const std::string& code);
void showMaterial(QzSprite* sprite, const std::string& tag);
// Its name, cut to the length that has room below a picture.
std::string shortName(const ItemBase& item);
// "Level 3-2"
std::string levelText(int levelId);

} // namespace ItemMarks
