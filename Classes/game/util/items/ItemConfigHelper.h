#pragma once

#include "Classes/game/util/items/DressItem.h"

#include <map>
#include <string>
#include <vector>

struct DressScoreTemplate;

struct DressAttribute_Type_Icon_Rank {
    ParaType type{};
    std::string icon;
    int rank = 0; // 1 to 5

    bool operator==(const DressAttribute_Type_Icon_Rank&) const = default;
};

// Questions about an item of which only the id is known. What the catalogue doesn't know has no name, one star and
// costs nothing.
class ItemConfigHelper {
public:
    // "1,500 Gold"; the count only from 2 on.
    static std::string getItemName(int itemId, int count = 1);
    static int getItemStar(int itemId);
    static int getItemPrice(int itemId);

    // Nothing in the game calls these.
    static std::string getItemDescription(int itemId);
    // Whether it exists and is hidden now.
    static bool isItemAccesible(int itemId);

    // --- how a piece of clothing is drawn ---

    static int getDressItemZOrderAdjustmentType(int itemId);
    static bool isDefaultDressItem(int itemId);

    // Nothing in the game calls these.
    static bool isItemTwoPieces(int itemId);
    static bool isItemSecondPieceOnly(int itemId);
    static std::string getDressItemFilename(int itemId);
    static std::string getDressItemSecondPieceFilename(int itemId);
    static engine::Vec2 getDressItemPosition(int itemId);
    static engine::Vec2 getDressItemSecondPiecePosition(int itemId);
    // Figures go by GetDressItemZOrder; a few slots lie elsewhere here.
    static int getDressItemZOrder(int itemId, bool secondPiece);
    static bool isHSLDressItem(int itemId);
    static DressItem::Hsl getDressItemHSLParams(int itemId);

    // --- tags ---

    // All of them: styles, colours, parts, materials.
    static std::vector<std::string> getDressItemBonus(int itemId);
    static int getDressItemRankOrder(int itemId);

    // Nothing in the game calls these.
    static std::vector<std::string> getDressItemStyle(int itemId);
    static std::vector<std::string> getDressItemPartTags(int itemId);
    static std::vector<std::string> getDressItemColorTags(int itemId);
    static std::vector<std::string> getDressItemMaterials(int itemId);

    // --- style parameters ---

    static std::map<ParaType, DressAttribute_Type_Icon_Rank> getDressItemAttributes(int itemId);
    // How good a score is for an item of this type.
    static int getDressItemRankById(int itemId, int score);

    // By code ("A1"), number (1 to 10) and name. -1 and "ErrorParam" for none.
    static int paramAliasToIndex(const std::string& code);
    static std::string paramIndexToName(int index);
    static std::string paramIndexToIconFilename(int index);
    static int paramNameToIndex(const std::string& name);

    // Nothing in the game calls these.
    static std::string paramAliasToName(const std::string& code);
    // The names of those that it has, and the icons of all five.
    static std::vector<std::string> getDressItemParameters(int itemId);
    static std::vector<std::string> getDressItemParameterIcons(int itemId);
};

// 5 for SS, 4 for S, 3 for A, 2 for B, else 1.
int getRankByRankConfig(const DressScoreTemplate& row, int score);

// Of the pairs 1 to 5, positive values mean the first parameter.
// Nothing in the game calls this.
int getAttributeTypeByFlagAndValue(int pair, int value);
