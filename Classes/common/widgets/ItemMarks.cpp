/*
 * Loads the pictures and texts that mark an item, and hides a sprite when there is nothing to show
 * in it. The functions keep no state, and those that take a sprite return at once when it is null.
 */
#include "Classes/common/widgets/ItemMarks.h"

#include "Classes/game/util/items/DressItem.h"
#include "Classes/game/util/items/ItemRecords.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/nodes/QzSprite.h"

const DressItem* ItemMarks::dressOf(const ItemBase* item)
{
    // Casting a null pointer gives null, so a null item needs no check of its own here or in
    // showEventBadge.
    const auto* recipe = dynamic_cast<const RecipeItem*>(item);
    return recipe ? recipe->outcomeDress : dynamic_cast<const DressItem*>(item);
}

std::string ItemMarks::shortName(const ItemBase& item) { return TextHelper::subLongString(item.name, 11); }

void ItemMarks::showStars(QzSprite* sprite, int stars)
{
    if (!sprite) return;
    // Zero or less hides the sprite and loads nothing; 3 loads star_rank_003.png.
    sprite->setVisible(stars > 0);
    if (stars > 0) sprite->loadSpriteTexture("game/ui/common/icon/star_rank_00" + std::to_string(stars) + ".png");
}

void ItemMarks::showEventBadge(QzSprite* sprite, const ItemBase* item)
{
    if (!sprite) return;
    const DressItem* dress = dressOf(item);
    const bool isOfEvent = dress && !dress->eventTag.empty();
    if (isOfEvent) sprite->loadSpriteTexture(dress->getEventPath());
    sprite->setVisible(isOfEvent);
}

void ItemMarks::showStyle(QzSprite* sprite, const DressItem& dress, std::size_t place)
{
    if (!sprite) return;
    // With two entries in paras, places 0 and 1 are shown and 2 is hidden. This also guards the
    // index below.
    sprite->setVisible(place < dress.paras.size());
    if (sprite->isVisible()) sprite->loadSpriteTexture(getParaIconFileByParaType(dress.paras[place].type));
}

void ItemMarks::showStyle(QzSprite* sprite, const std::string& code)
{
    if (!sprite) return;
    sprite->setVisible(!code.empty());
    if (!code.empty()) sprite->loadSpriteTexture(getParaIconFileByParaType(stringToParaType(code)));
}

void ItemMarks::showMaterial(QzSprite* sprite, const std::string& tag)
{
    if (!sprite) return;
    std::string name = TextHelper::translateEntryByParamName(tag, false); // files have English names
    // The cast matters: std::tolower is undefined for negative values, which a plain char may
    // have.
    for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    sprite->loadSpriteTexture("game/ui/common/icon/material_icon/" + name + ".png");
}

std::string ItemMarks::levelText(int levelId)
{
    return TextHelper::fillIn(TaskConfigHelper::isAdvancedTask(levelId) ? "1136" : "1135",
                              {{"%s", TaskConfigHelper::getTaskSerial(levelId)}});
}
