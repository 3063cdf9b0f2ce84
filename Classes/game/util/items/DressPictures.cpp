/*
 * Builds picture names by putting numbers for the looks in front of a file's ending. For clothes,
 * the item gives the file and variantOf decides which numbers it needs, if any; story faces and
 * parts of the body use the same numbering. Nothing here checks that the file exists.
 */
#include "Classes/game/util/items/DressPictures.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/DressItem.h"
#include "framework/bridge/QzUtils.h"

#include <algorithm>

namespace {

constexpr char Png[] = ".png";

// A look below 1 counts as 1, so a look of 0 still gives a usable number.
std::string numbered(int number, int digits) { return QzUtils::stringAddInt("_", std::max(number, 1), digits); }
std::string skinNumber(const ClothesSet& looks) { return numbered(looks.skin, 3); }

std::string variantOf(const DressItem& item, const ClothesSet& looks)
{
    switch (item.id) {
    case ClothesSet::defaultHair:
        return numbered(looks.hairType, 2);
    case ClothesSet::defaultDress:
        return numbered(looks.dressType, 2);
    case ClothesSet::defaultMakeup:
        // The default makeup varies with skin and makeup look, other makeup with the skin alone.
        return skinNumber(looks) + numbered(looks.makeupType, 2);
    default:
        return ItemTypeToDressType(item.type) == DressType::Makeup ? skinNumber(looks) : std::string();
    }
}

std::string addToName(const std::string& file, const std::string& addition)
{
    // Without a dot, rfind gives npos and the whole name is kept, so the addition just follows it.
    return file.substr(0, file.rfind('.')) + addition + Png;
}

} // namespace

std::string DressPictures::pieceFile(const DressItem& item, bool secondPiece, const ClothesSet& looks)
{
    const std::string& file = item.getModelPath(secondPiece ? 2 : 1);
    const std::string variant = variantOf(item, looks);
    // An empty path has to stay empty: with an addition, a piece that isn't there would seem to
    // have a file.
    return file.empty() || variant.empty() ? file : addToName(file, variant);
}

std::string DressPictures::storyFaceFile(const std::string& picture, const ClothesSet& looks)
{
    return addToName(picture, skinNumber(looks) + numbered(looks.makeupType, 2));
}

std::string DressPictures::bodyFile(const std::string& part, int skin)
{
    return "game/character/clothing/model/" + part + numbered(skin, 3) + Png;
}
