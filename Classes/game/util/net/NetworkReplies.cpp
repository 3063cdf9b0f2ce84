/*
 * Turns the replies to single requests into the game's own data: level results with their rewards,
 * reasons for a failed look, outfits, friends and refreshed treasures. A level result passes from
 * parseLevelResult to parseDressUpScoreInHttpResponse, which goes on to
 * parseFScoreInfoInHttpResponse only when the rank is F. These parsers fill what the caller hands
 * in, so a member the reply lacks may leave the caller's value standing. The treasure callback has
 * no such target: it changes the client's refresh state, the stored hunt and the diamonds, then
 * tells listeners through an event.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/friend/GameFriend.h"
#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/DressUpScore.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"

using namespace engine;

namespace {

// The one member that isn't the reason itself: its name is what the look lacks or has too much of.
const Json* demand(const Json& reason)
{
    // Order doesn't matter: the other member is found before or behind "rs". With "rs" alone the
    // result is nullptr, which the caller has to check.
    for (const Json& member : reason)
        if (member.name() != "rs") return &member;
    return nullptr;
}

int storedStatus(int playerId)
{
    constexpr int Unknown = 4;
    // getFriend() returns 0 when it found the row. With any other result `known` isn't used and
    // the friend gets the unknown status.
    GameFriend known;
    const int found = DataManager::getInstance()->getFriend("friend_table", playerId, known);
    return found == 0 ? known.status : Unknown;
}

GameFriend storedForm(const Friend& player, std::optional<int> status)
{
    // Types above 0 are doubled, so 3 is stored as 6, and everything else becomes 1; the odd 1
    // can't clash with a doubled type. The table is asked for a status only if the caller gave
    // none.
    return {.id = player.id,
            .type = player.playerType > 0 ? player.playerType * 2 : 1,
            .status = status ? *status : storedStatus(player.id),
            .collection = player.collection,
            .level = player.level,
            .lastPlayed = player.lastPlayed,
            .staminaCooldown = player.staminaCooldown,
            .staminaSystemTime = player.staminaSystemTime,
            .nickname = player.nickname,
            .socialNickname = player.socialNickname,
            .clothes = player.clothes.print(),
            .greeting = player.greeting,
            .frameId = player.frameId};
}

} // namespace

bool NetworkDataHelper::parseDressUpScoreInHttpResponse(const Json& data, DressUpScore& score, int& gold,
                                                        std::vector<EarnedItem>& items)
{
    // Without "score" the total, the additions and the points stay as the caller passed them;
    // rank, gold and items are read all the same.
    if (const Json* points = data.find("score")) {
        score.total = bounded::amount(points->getInt("total"));
        score.additions = bounded::amount(points->getInt("additions"));
        for (const Json& detail : points->get("details"))
            score.points.emplace(TaskConfigHelper::taskParamValueToParamName(std::string(detail.name())),
                                 bounded::amount(detail.asInt()));
    }
    score.rank = Scorer::levelToRank(data.getInt("level"));
    gold = bounded::amount(data.getInt("gold"));
    // An item counts as new if the player owns none of it at this moment. That works only before
    // the rewards are added to the player's items, so parse first and book afterwards. The list is
    // appended to, not replaced.
    for (const Json& item : data.get("items"))
        items.push_back({save::idOf(item), bounded::amount(item.asInt()), owned(save::idOf(item)) <= 0});
    // True for every rank but F. An F gives true as well if it has no reason or one with a known
    // code, and false only for a code that can't be read.
    return score.rank != ScoreRank::F || parseFScoreInfoInHttpResponse(data.find("frs"), score.failDetail);
}

bool NetworkDataHelper::parseLevelResult(const Json* data, LevelResultRecord& result)
{
    // Without data the result stays untouched.
    if (!data) return false;
    const bool isClear = parseDressUpScoreInHttpResponse(*data, result.score, result.gold, result.rewardItems);
    result.expGained = bounded::amount(data->getInt("exp"));
    // The defaults are the values already in the result, so a caller can set both beforehand and
    // they outlast a reply that doesn't name them.
    result.newMaxStamina = bounded::amount(data->getInt("stamina_max", result.newMaxStamina));
    result.staminaCost = bounded::amount(data->getInt("stacost", result.staminaCost));
    return isClear;
}

bool NetworkDataHelper::parseFScoreInfoInHttpResponse(const Json* reason, FScoreDetail& detail)
{
    if (!reason) {
        detail.kind = FScoreDetail::NoReason;
        return true;
    }
    const int code = reason->getInt("rs");
    // Kinds lie one above the codes of the server: code 1 becomes kind 2 and code 8 becomes kind
    // 9. Any other code leaves the detail as it was.
    if (code < 1 || code > 8) return false;
    detail.kind = code + 1;

    const Json* part = reason->find("part");
    // Takes a null pointer too, which is read as type 0, so the cases below needn't check whether
    // "part" is there.
    const auto slot = [](const Json* type) { return ItemTypeToDressType(type ? type->asInt() : 0); };
    // Each kind fills only the fields it needs. A kind without a case here is complete with its
    // number alone, and still counts as read.
    switch (detail.kind) {
    case FScoreDetail::Slot:
        detail.slot = slot(part);
        break;
    case FScoreDetail::TwoSlots:
        detail.slot = slot(part ? part->at(0) : nullptr);
        detail.secondSlot = slot(part ? part->at(1) : nullptr);
        break;
    case FScoreDetail::Style:
        detail.text = reason->getText("style");
        detail.number = reason->getInt("num");
        break;
    case FScoreDetail::SlotNeeds:
    case FScoreDetail::SlotForbids:
        // The member's value is the item type that gives the slot, its name the word to show. What
        // a slot needs goes into text and what it forbids into secondText, where StyleForbidden
        // puts its style too.
        if (const Json* named = demand(*reason)) {
            detail.slot = slot(named);
            (detail.kind == FScoreDetail::SlotNeeds ? detail.text : detail.secondText) = named->name();
        }
        break;
    case FScoreDetail::Item:
        detail.itemId = reason->getInt("item");
        break;
    case FScoreDetail::StyleForbidden:
        detail.secondText = reason->getText("style");
        break;
    }
    return true;
}

void NetworkDataHelper::parseClothesSet(const Json& json, ClothesSet& outfit)
{
    // An empty object means the default look. Any other is laid over what the outfit already
    // holds, so pass a fresh one unless a mix is wanted.
    if (json.size() == 0) {
        outfit = ClothesSet::getDefaultSet();
        return;
    }
    // The pointers lead into this very outfit, so the table has to be built anew for each call and
    // can't be static.
    const std::map<std::string_view, int*> looks{{"skin", &outfit.skin},
                                                 {"hair_type", &outfit.hairType},
                                                 {"makeup_type", &outfit.makeupType},
                                                 {"dress_type", &outfit.dressType},
                                                 {"modelchangeid", &outfit.modelChangeId}};
    // For clothes the member's name is ignored and the slot follows from the item id: 120034 /
    // 10000 is type 12. The greeting and the background may stand in the same object and are no
    // clothes.
    for (const Json& member : json) {
        if (const auto look = looks.find(member.name()); look != looks.end())
            *look->second = member.asInt();
        else if (member.name() != "greeting" && member.name() != "bg")
            outfit.setItem(ItemTypeToDressType(member.asInt() / 10000), member.asInt());
    }
}

std::vector<GameFriend> NetworkDataHelper::parseFriendList(const Json& data, std::optional<int> status)
{
    std::vector<GameFriend> friends;
    // A given status is stamped on every friend of the list; without one, each friend keeps the
    // status found in the table.
    for (const Friend* player : FriendManager::parseFriendList(data, FriendType::Game))
        friends.push_back(storedForm(*player, status));
    return friends;
}

void NetworkDataHelper::onFindTreatureCallBack(int code, const Json* data)
{
    NetworkDataHelper& client = *getInstance();
    // Code and state are both set before an event goes out, so a listener that asks the client
    // sees the outcome of this refresh. The data is touched only after a success.
    client.m_treasureRefreshError = code;
    if (code != ReplyCode::Success) {
        client.m_treasureRefreshState = TreasureRefresh::Failed;
        return Events::get().dispatch("FindTreatureRefrishError", code);
    }
    client.m_treasureRefreshState = TreasureRefresh::Idle;

    const int event = data->getInt("activity_id");
    // This is the stored hunt itself, already updated, so the luck tracked below is the luck after
    // the refresh.
    const FindTreasureActivityData& hunt = save::readNewTreasures(*data);
    // A price above 0 is taken off here: 20 in the reply changes the diamonds by -20.
    // readNewTreasures() has turned the same price into luck but left the diamonds alone. Only a
    // refresh without a price is tracked.
    if (const int diamonds = bounded::amount(data->getInt("diamond")); diamonds > 0)
        ItemDataManager::getInstance()->changeItemCount(ItemId::Diamonds, -diamonds);
    else
        BrightmereHelper::trackSingleEvent("treasureHunt",
                                           {event, 3, hunt.luckPercent(), int{hunt.hasRareTreasure()}, ""});
    Events::get().dispatch("FindTreatureRefrishSuccess", code);
}
