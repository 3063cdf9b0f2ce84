/*
 * Moves a player through the contest screens for the journeys built on it. The steps lean on one
 * another: go brings an entry into view, taps it and waits for the expected scene, and the ways to
 * portal, list, room and booth are chains of it. Each way assumes the scene where the one before
 * it ended. Only enterDirectly leaves out the screens and sends its request itself.
 */
#include "tests/contests/Contests.h"
#include "Classes/game/util/items/ItemKinds.h"

#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "events/contests/ContestRequests.h"
#include "events/contests/entering/ContestRoom.h"
#include "events/contests/voting/ContestVote.h"
#include "gxlib/GXRemoteTextureManager.h"
#include "outside/LocalServers.h"

ContestData& Contests::known() { return GameManager::getInstance()->contestData; }
// The cast to a reference throws if another scene is the current one, so call this only in the
// room. The same holds for booth.
ContestRoom& Contests::room() { return dynamic_cast<ContestRoom&>(*PBase::getInstance()); }
ContestVote& Contests::booth() { return dynamic_cast<ContestVote&>(*PBase::getInstance()); }

void Contests::go(const std::string& button, GameNumber scene)
{
    bringIntoView(button);
    player.tap(button);
    ASSERT_TRUE(reaches(scene));
    player.wait(0.6);
}

void Contests::bringIntoView(const std::string& entry)
{
    const Node* node = player.find(entry);
    // Heights grow upwards, so a small y means that the entry is at or below the lower edge. An
    // entry that isn't found is left to the tap that follows.
    if (!node || Player::middleOf(node).y > 40) return;
    player.drag(Vec2{384, 300}, Vec2{384, 700}, 1);
    player.wait(1);
}

void Contests::loseClothesPackage()
{
    // The downloaded files go first, then the address for single pictures is set to the local
    // server.
    VersionManager::removeUpdateDir();
    gxlib::GXRemoteTextureManager::getInstance()->setPackageUrl(servers.contentNetwork.listener().address() + '/');
}

void Contests::toPortal() { go("activity_button", GameNumber::ContestPortal); }

void Contests::toList()
{
    toPortal();
    go("challenge_layer", GameNumber::ContestList);
}

// --- entering ---

void Contests::toRoom(int contestId)
{
    go("contest_" + std::to_string(contestId), GameNumber::ContestSummary);
    go("button_10010", GameNumber::ContestRoom);
}

RoomScrollItem* Contests::entryOf(int itemId)
{
    // The kind of a piece is its id without the last four digits: 390001 gives 39, whose list lies
    // two drawers deep. A kind not named here makes at() throw.
    static const std::map<int, std::vector<std::string>> drawers{
        {31, {"hair"}},  {32, {"dress"}}, {33, {"top"}},           {34, {"bottom"}},
        {38, {"shoes"}}, {46, {"bag"}},   {39, {"access", "head"}}};
    const auto listed = [itemId] {
        const RoomScrollLayer* list = room().getRoomMenu()->getCurViewRoomScrollLayer();
        return list ? list->getRoomItemByItemId(itemId) : nullptr;
    };
    // The open list is tried first. Otherwise she steps back, at most three times so that this
    // ends, and opens the drawers from the outside in. The result is null if the piece isn't
    // listed there either.
    if (listed()) return listed();
    for (int i = 0; i < 3 && player.find("back_block"); ++i) tap("back_block");
    for (const std::string& drawer : drawers.at(itemId / 10000)) tap(drawer + "_icon");
    return listed();
}

void Contests::wear(const std::vector<int>& itemIds)
{
    for (const int itemId : itemIds) {
        RoomScrollItem* entry = entryOf(itemId);
        ASSERT_TRUE(entry) << itemId;
        player.tap(entry);
        player.wait(0.3);
    }
}

void Contests::enter()
{
    tap("submit_button");
    go("save_btn", GameNumber::ContestList);
}

void Contests::enterDirectly(int contestId, const std::vector<int>& itemIds)
{
    ClothesSet outfit;
    // Hair and makeup are set first, so that pieces of the same kind in itemIds replace them.
    for (const int itemId : {ClothesSet::defaultHair, ClothesSet::defaultMakeup})
        outfit.setItem(ItemTypeToDressType(itemId / 10000), itemId);
    for (const int itemId : itemIds) outfit.setItem(ItemTypeToDressType(itemId / 10000), itemId);
    // Shared with the callback, because an answer may still come after the wait has failed and
    // this method has returned.
    const auto isIn = std::make_shared<bool>();
    ContestRequests::enrol(contestId, outfit, 0, [isIn](ItemCount) { *isIn = true; });
    ASSERT_TRUE(player.waitUntil([&] { return *isIn; }, 2));
}

// --- voting ---

void Contests::toBooth()
{
    toPortal();
    go("vote_layer", GameNumber::ContestVote);
    tap("button_40020", 1.2);
}

void Contests::vote(int side)
{
    player.wait(0.9);
    tap(side == 0 ? "model001_like_icon" : "model002_like_icon", 0.5);
    // Closes up to three layers by tapping near the corner and stops as soon as neither kind is
    // open.
    for (int i = 0; i < 3 && (player.find("player001_layer") || player.find("item_detail")); ++i) {
        player.tap(Vec2{20, 20});
        player.wait(1.2);
    }
}
