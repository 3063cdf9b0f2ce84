/*
 * Answers questions about an item by its id, reading the catalogue at each call and keeping no
 * state of its own. Questions about clothes go through dressOf, which puts an empty dress in place
 * of an unknown one, so those one-line getters need no null checks; the general ones go through
 * itemOf and choose their own fallback. Style parameters are handled as numbers from 1 to 10, and
 * codes and names are turned into such a number or back.
 */
#include "Classes/game/util/items/ItemConfigHelper.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Items.h"

namespace {

constexpr auto NoParameter = "ErrorParam";

// An item that isn't there reads as one without anything.
const DressItem& dressOf(int itemId)
{
    // Static because callers get a reference, which must outlive the call. It is shared by all
    // unknown ids, hence const.
    static const DressItem none;
    const DressItem* dress = ItemDataManager::getInstance()->getDressById(itemId);
    return dress ? *dress : none;
}

const ItemBase* itemOf(int itemId) { return ItemDataManager::getInstance()->getItemById(itemId); }

// The -1 that stands for an unknown code fails this too, so lookups can be chained without a check
// between them.
bool isParameter(int index) { return index >= 1 && index <= 10; }

// Where this helper's order differs from that of figures.
struct Order {
    // One exception for a slot. adjusted replaces usual when the dress has exactly this adjustment
    // type; 0 means that the entry has no such case.
    DressType type;
    int piece; // 1 or 2; 0 for both
    int usual;
    int adjustment = 0, adjusted = 0;
};

// The first entry that fits is taken, so a slot with different values for its two pieces needs one
// entry for each.
constexpr Order orders[] = {
    {DressType::Dress, 2, 1500},
    {DressType::Top, 2, 1500},
    {DressType::Coat, 2, 1300},
    {DressType::Necklace, 0, 3200},
    {DressType::Shoulder, 1, 3700},
    {DressType::Waist, 2, 1200},
    {DressType::Bracelet, 2, 3100},
    {DressType::Hand, 1, 2200, 8, 2950},
    {DressType::Glasses, 1, 4100},
    {DressType::Effect, 1, 4700},
    {DressType::Effect, 2, 100},
    {DressType::Tattoo, 0, 2300},
    {DressType::Face, 0, 4200, 12, 4070},
    {DressType::SetHead, 1, 4600, 7, 3750},
    {DressType::SetHead, 2, 300},
    {DressType::SetFoot, 1, 4400},
    {DressType::Tail, 0, 0},
    {DressType::FrontSetLeft, 0, 0},
    {DressType::FrontSetRight, 0, 0},
};

} // namespace

bool ItemConfigHelper::isItemAccesible(int itemId)
{
    const ItemBase* item = itemOf(itemId);
    return item && item->isHide();
}

std::string ItemConfigHelper::getItemName(int itemId, int count)
{
    const ItemBase* item = itemOf(itemId);
    return (count > 1 ? TextHelper::getCurrencyDisplay(count) + " " : "") + (item ? item->name : "");
}

std::string ItemConfigHelper::getItemDescription(int itemId)
{
    const ItemBase* item = itemOf(itemId);
    return item ? item->description : "";
}

int ItemConfigHelper::getItemStar(int itemId)
{
    const ItemBase* item = itemOf(itemId);
    return item ? item->star : 1;
}

int ItemConfigHelper::getItemPrice(int itemId)
{
    const ItemBase* item = itemOf(itemId);
    return item ? item->price : 0;
}

bool ItemConfigHelper::isItemTwoPieces(int itemId) { return dressOf(itemId).modelPathAndPos.size() == 2; }
bool ItemConfigHelper::isItemSecondPieceOnly(int itemId) { return dressOf(itemId).isSecondPieceOnly(); }
std::string ItemConfigHelper::getDressItemFilename(int itemId) { return dressOf(itemId).getModelPath(1); }
std::string ItemConfigHelper::getDressItemSecondPieceFilename(int itemId) { return dressOf(itemId).getModelPath(2); }
engine::Vec2 ItemConfigHelper::getDressItemPosition(int itemId) { return dressOf(itemId).getModelPos(1); }
engine::Vec2 ItemConfigHelper::getDressItemSecondPiecePosition(int itemId) { return dressOf(itemId).getModelPos(2); }
int ItemConfigHelper::getDressItemZOrderAdjustmentType(int itemId) { return dressOf(itemId).zOrderAdjustType; }

int ItemConfigHelper::getDressItemZOrder(int itemId, bool secondPiece)
{
    const int adjustment = getDressItemZOrderAdjustmentType(itemId);
    const DressType type = ItemTypeToDressType(itemId / 10000);
    // The first piece of a Hand item gets 2950 with adjustment type 8 and 2200 with any other. Its
    // second piece has no entry here, so it falls through to the order of the figures. An entry
    // whose adjustment is 0 gives usual, also for a dress whose own type is 0.
    for (const Order& order : orders)
        if (order.type == type && (order.piece == 0 || order.piece == (secondPiece ? 2 : 1)))
            return order.adjustment && order.adjustment == adjustment ? order.adjusted : order.usual;
    return GetDressItemZOrder(itemId, secondPiece, adjustment);
}

bool ItemConfigHelper::isHSLDressItem(int itemId) { return dressOf(itemId).isHSL; }
DressItem::Hsl ItemConfigHelper::getDressItemHSLParams(int itemId) { return dressOf(itemId).hslParams; }
bool ItemConfigHelper::isDefaultDressItem(int itemId) { return DressDefaultTemplate::find(itemId); }

std::vector<std::string> ItemConfigHelper::getDressItemStyle(int itemId) { return dressOf(itemId).styleTags; }
std::vector<std::string> ItemConfigHelper::getDressItemPartTags(int itemId) { return dressOf(itemId).partTags; }
std::vector<std::string> ItemConfigHelper::getDressItemColorTags(int itemId) { return dressOf(itemId).colorTags; }
std::vector<std::string> ItemConfigHelper::getDressItemMaterials(int itemId) { return dressOf(itemId).materialTags; }

std::vector<std::string> ItemConfigHelper::getDressItemBonus(int itemId)
{
    using enum DressItem::DressTagAttrType;
    return dressOf(itemId).getDressTagAttrVec({Styles, Colors, Parts, Materials});
}

int ItemConfigHelper::getDressItemRankOrder(int itemId) { return dressOf(itemId).rankOrder; }

std::vector<std::string> ItemConfigHelper::getDressItemParameters(int itemId)
{
    std::vector<std::string> names;
    // Runs from the highest score down, as the catalogue has sorted them. Pairs with neither
    // parameter set are in the list with a score of 0 and must be skipped.
    for (const auto& [type, score] : dressOf(itemId).paras)
        if (score > 0) names.push_back(paramIndexToName(static_cast<int>(type)));
    return names;
}

std::vector<std::string> ItemConfigHelper::getDressItemParameterIcons(int itemId)
{
    std::vector<std::string> icons;
    for (const auto& [type, score] : dressOf(itemId).paras) icons.push_back(getParaIconFileByParaType(type));
    return icons;
}

std::map<ParaType, DressAttribute_Type_Icon_Rank> ItemConfigHelper::getDressItemAttributes(int itemId)
{
    // Sorted by parameter, not by score, since it is a map. At most five entries, because a dress
    // has one parameter of each pair.
    std::map<ParaType, DressAttribute_Type_Icon_Rank> attributes;
    for (const auto& [type, score] : dressOf(itemId).paras)
        if (score > 0) attributes[type] = {type, getParaIconFileByParaType(type), getDressItemRankById(itemId, score)};
    return attributes;
}

int ItemConfigHelper::getDressItemRankById(int itemId, int score)
{
    // The limits depend on the item type, which is the id without its last four digits: 50012
    // looks up row 5. A type without a row gets the lowest rank.
    const DressScoreTemplate* row = DressScoreTemplate::find(itemId / 10000);
    return row ? getRankByRankConfig(*row, score) : 1;
}

int ItemConfigHelper::paramAliasToIndex(const std::string& code)
{
    // Tested first, so that stringToParaType only gets codes that exist.
    return isParaString(code) ? static_cast<int>(stringToParaType(code)) : -1;
}

std::string ItemConfigHelper::paramAliasToName(const std::string& code)
{
    return paramIndexToName(paramAliasToIndex(code));
}

std::string ItemConfigHelper::paramIndexToName(int index)
{
    return isParameter(index) ? TextHelper::translateEntryById(index) : NoParameter;
}

std::string ItemConfigHelper::paramIndexToIconFilename(int index)
{
    return isParameter(index) ? getParaIconFileByParaType(ParaType(index)) : NoParameter;
}

int ItemConfigHelper::paramNameToIndex(const std::string& name)
{
    // Compares with the texts as translateEntryById gives them now, so a name kept from another
    // language isn't found. The loop ends where isParameter does, after 10.
    for (int index = 1; isParameter(index); ++index)
        if (paramIndexToName(index) == name) return index;
    return -1;
}

int getRankByRankConfig(const DressScoreTemplate& row, int score)
{
    // Tested from the top down, which needs limits that fall from SS to B. A score equal to a
    // limit reaches it: with 100, 80, 60 and 40, a score of 80 gives 4 and 39 gives 1.
    if (score >= row.SS) return 5;
    if (score >= row.S) return 4;
    if (score >= row.A) return 3;
    return score >= row.B ? 2 : 1;
}

// Pair 3 has the parameters 5 and 6: a value of 20 gives 2 * 3 - 1 = 5, while 0 or -20 gives 6.
int getAttributeTypeByFlagAndValue(int pair, int value) { return value > 0 ? 2 * pair - 1 : 2 * pair; }
