/*
 * Answers questions about one piece of clothing from its own fields: pictures, parameters, tags
 * and whether it meets a requirement. These queries change nothing. changeItemCount does: it
 * updates the count, records the first time that the player gets the piece, and then tells tasks
 * and listeners, in that order, so that they find the new state.
 */
#include "Classes/game/util/items/DressItem.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/OutfitBase.h"
#include "Classes/game/util/levels/LevelLimitConfig.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/TextHelper.h"

namespace {

bool contains(const std::vector<std::string>& tags, const std::string& tag)
{
    return std::ranges::find(tags, tag) != tags.end();
}

} // namespace

const DressItem::Piece& DressItem::getModelPathAndPos(int piece) const
{
    // Static, so that the returned reference stays valid when there is no such piece.
    static const Piece none;
    // Piece 0 wraps around to the largest index, so the one comparison below catches numbers that
    // are too small as well as too large.
    const auto index = static_cast<std::size_t>(piece) - 1;
    return index < modelPathAndPos.size() ? modelPathAndPos[index] : none;
}

bool DressItem::isSecondPieceOnly() const { return getModelPath(1).ends_with("none.png"); }

std::string DressItem::getEventPath() const { return "game/ui/common/icon/item_event/" + eventTag + ".png"; }

std::pair<ParaType, ParaType> DressItem::getMainPara() const
{
    // With fewer than two parameters both results are value-initialised, even if one parameter
    // exists.
    if (paras.size() < 2) return {};
    return {paras[0].type, paras[1].type};
}

int DressItem::getParaScoreByParaType(ParaType wanted) const
{
    // A missing parameter and one with score 0 look the same to callers, and isHaveParam is false
    // for both.
    const auto para = std::ranges::find(paras, wanted, &Para::type);
    return para == paras.end() ? 0 : para->score;
}

bool DressItem::isHaveStyle(const std::string& tag) const { return contains(styleTags, tag); }
bool DressItem::isHavePart(const std::string& tag) const { return contains(partTags, tag); }
bool DressItem::isHaveColorTag(const std::string& tag) const { return contains(colorTags, tag); }
bool DressItem::isHaveMaterial(const std::string& tag) const { return contains(materialTags, tag); }

bool DressItem::isHaveAttrByAllTag(const std::string& tag) const
{
    // Without the check for an empty event, an empty tag would match each piece that belongs to no
    // event.
    return isHaveStyle(tag) || isHavePart(tag) || isHaveColorTag(tag) || isHaveMaterial(tag) ||
           (!eventTag.empty() && eventTag == tag);
}

std::vector<std::string> DressItem::getDressTagAttrVec(const std::vector<DressTagAttrType>& kinds) const
{
    std::vector<std::string> tags;
    const auto append = [&](const std::vector<std::string>& more) {
        tags.insert(tags.end(), more.begin(), more.end());
    };
    // Tags come in the order of the kinds asked for, and a tag found under two kinds appears
    // twice.
    for (const DressTagAttrType kind : kinds) {
        switch (kind) {
        case DressTagAttrType::Styles:
            append(styleTags);
            break;
        case DressTagAttrType::Parts:
            append(partTags);
            break;
        case DressTagAttrType::Colors:
            append(colorTags);
            break;
        case DressTagAttrType::Materials:
            append(materialTags);
            break;
        }
    }
    return tags;
}

// The thousands digit decides: 325012 gives 325, then 5, and counts; 326012 gives 6 and doesn't.
// Id 320016 counts although its digit is 0.
bool DressItem::isDyeingStoreDress() const { return id == 320016 || id / 1000 % 10 == 5; }

bool DressItem::isItemSatisfyDressLimitInfo(const DressLimitStruct& limit) const
{
    ItemDataManager* items = ItemDataManager::getInstance();
    const auto isOfPart = [&] {
        // From 31 to 59 the part is a slot's number and must equal the type. From 200 on it is a
        // group to look up. Other values, such as 0, let any piece through.
        if (limit.part >= 31 && limit.part <= 59) return type == limit.part;
        return limit.part < 200 || items->isInGroupByDress(limit.part, this);
    };
    const auto hasColor = [&](const std::string& color) {
        // A colour written as a number names a group of items, otherwise it is a colour tag.
        return TextHelper::isIntString(color) ? items->isInGroupByDress(std::atoi(color.c_str()), this)
                                              : isHaveColorTag(color);
    };
    const auto hasPara = [this](const std::string& code) { return isHaveParam(stringToParaType(code)); };
    const auto hasAll = [](const std::vector<std::string>& wanted, const std::vector<std::string>& tags) {
        return std::ranges::all_of(wanted, [&](const std::string& tag) { return contains(tags, tag); });
    };

    // All conditions must hold, but an empty list or an empty event asks for nothing. The flag
    // demands a piece with a reward.
    return !isHide() && (!limit.flag || reward != 0) && isOfPart() &&
           std::ranges::all_of(limit.styleParameters, hasPara) && hasAll(limit.styleTags, styleTags) &&
           hasAll(limit.partTags, partTags) && std::ranges::all_of(limit.colors, hasColor) &&
           hasAll(limit.materials, materialTags) && (limit.event.empty() || limit.event == eventTag);
}

void DressItem::changeItemCount(int delta)
{
    if (delta == 0) return;
    const bool hadNone = addToCount(delta);
    const bool isFirstEver = delta > 0 && !isActivated;
    // Taking pieces away leaves the mark as it was, while getting more of a known piece clears it.
    if (delta > 0) isNewlyActivated = isFirstEver;

    if (isFirstEver) {
        // Read before isActivated is set, so that the task below is reported when this piece
        // completes the outfit, not for one that was complete already.
        const bool wasComplete = outfit && outfit->isCollectDone();
        isActivated = true;
        if (outfit && !wasComplete && outfit->isCollectDone())
            GameTaskUtils::addGameTaskPlane(GameTaskSource::OutfitComplete, 1, {outfit->pageId});
        dbIndex = DataManager::getInstance()->setItemDBIndex(id);
        if (hadNone) setIsNewItem(true, true);
        activateTime = ScheduleManager::getServerTime();
    }
    GameTaskUtils::addGameTaskPlane(GameTaskSource::ItemCount, delta, {id, isFirstEver});
    // Comes last, so listeners see the new count, mark and time together.
    changeItemCountEvent(delta);
}
