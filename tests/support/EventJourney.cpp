/*
 * Leads a player through the timed events by touch and prepares what the server will answer. An
 * event is opened by way of the map's button, the list and then the row whose place matches the
 * open events. Rows and rewards are first dragged into view, because a touch lands on a place on
 * the screen and not on a node. clearLevel goes past the screens and sends the request itself,
 * after it has laid the drops ready on the server.
 */
#include "tests/support/EventJourney.h"

#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/levels/StageClear.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "events/ActivityHelper.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "framework/lists/QzScrollLayer.h"
#include "outside/LocalServers.h"

namespace {

// Drags a list, slowly, until the middle of one of its nodes is well inside the area.
void bringIntoSight(Player& player, const Node* node, const Node* area)
{
    const Rect view = area->toWorldTransform().apply(Rect({}, area->contentSize()));
    // One drag covers at most two fifths of the height from the middle, so the finger stays inside
    // the area. In a view 500 high that is 200.
    const float reach = view.height * 0.4f;
    for (int drags = 0; drags < 40; ++drags) {
        // The finger moves by this same signed distance, so the content follows it towards the
        // middle. With a height of 500 and a node 450 below, two drags of 200 leave 50, which is
        // within the limit of 220.
        const float below = view.center().y - Player::middleOf(node).y;
        if (std::abs(below) < view.height / 2 - 30) return;
        player.drag(view.center(), view.center() + Vec2{0, std::clamp(below, -reach, reach)}, 1.5);
        player.wait(1);
    }
    // Reached after 40 drags without success, so a list that doesn't move fails the test instead
    // of hanging it.
    ADD_FAILURE() << "the list doesn't show it";
}

} // namespace

void EventJourney::openList()
{
    player.tap("event_halloween_button");
    reaches(GameNumber::ActivityListScene);
}

ActivityScene* EventJourney::openEvent(int id)
{
    openList();
    return openFromList(id);
}

ActivityScene* EventJourney::openFromList(int id)
{
    tapInList(id);
    return dynamic_cast<ActivityScene*>(reaches(GameNumber::ActivityScene));
}

void EventJourney::tapInList(int id)
{
    if (player.find("camp_choose_bg")) closePopups();
    const std::vector<int> events = ActivityHelper::getOpenActivitys();
    // The row is found by its position among the open events, so the list on screen has to keep
    // the order of getOpenActivitys.
    const auto place = std::ranges::find(events, id);
    const Node* area = player.waitFor("event_entry_rect");
    if (!area || place == events.end()) {
        ADD_FAILURE() << "event " << id << " isn't in the list";
        return;
    }
    // The list must be the first child of the area; the area itself is the window that the row has
    // to be dragged into.
    const auto* list = dynamic_cast<QzScrollLayer*>(area->children().front().get());
    Node* entry = list->getItem(static_cast<int>(place - events.begin()))->getContentNode();
    bringIntoSight(player, entry, area);
    player.tap(entry);
}

void EventJourney::tapReward(int rewardId)
{
    const auto* scene = player.waitForScene<ActivityScene>();
    ASSERT_TRUE(scene && scene->currentView());
    const TierList& tiers = scene->currentView()->tierList();
    ASSERT_TRUE(tiers.cell(rewardId));
    // The parent of the list serves as the window here, as the list itself moves with its content.
    bringIntoSight(player, tiers.cell(rewardId), tiers.list()->parent());
    player.tap(tiers.cell(rewardId));
    player.wait(0.3);
}

void EventJourney::takeRewards()
{
    ASSERT_TRUE(player.waitFor("item_detail"));
    // One tap in the corner may just reveal the next reward, so it is repeated while the detail is
    // on stage, up to 20 times.
    for (int taps = 0; taps < 20 && player.find("item_detail"); ++taps) {
        player.wait(1);
        player.tap(Vec2{10, 10});
        player.wait(1);
    }
    closePopups();
}

void EventJourney::putOnADress()
{
    auto* room = dynamic_cast<RoomBase*>(reaches(GameNumber::Room));
    ASSERT_TRUE(room);
    player.wait(1);
    player.tap("dress_icon");
    player.wait(1);
    const RoomScrollLayer* dresses = room->getRoomMenu()->getCurViewRoomScrollLayer();
    // An empty wardrobe ends the step here, before front() is asked of an empty list.
    ASSERT_TRUE(dresses && !dresses->entries().empty());
    player.tap(dresses->entries().front());
    player.wait(0.5);
}

void EventJourney::clearLevel(int level, const std::map<int, int>& drops)
{
    // The drops must be on the server before the request goes out. They are appended, so scripts
    // already waiting for this level stay.
    servers.game.change(
        [&](outside::World& world) { world.scripts[level].push_back({.total = 2000, .items = drops}); });
    bool isBooked = false;
    NetworkDataHelper::stageClear(level, {}, [&](int status, const Json* data) {
        LevelResultRecord result{.levelId = level};
        // A refusal leaves isBooked false, so the wait below runs out and the test names the
        // level.
        if (status != ReplyCode::Success) return;
        NetworkDataHelper::parseLevelResult(data, result);
        handleStageClearData(ClearRoad::Played, result);
        isBooked = true;
    });
    EXPECT_TRUE(player.waitUntil([&] { return isBooked; }, 2)) << "level " << level;
}

void EventJourney::script(const std::string& path, const std::string& members)
{
    // The comma is added only if there are members: "cost":5 gives {"data":{"rt":0,"cost":5}}, and
    // an empty string gives {"data":{"rt":0}}.
    servers.game.listener().addFault(
        {.path = path, .text = R"({"data":{"rt":0)" + (members.empty() ? "" : "," + members) + "}}"});
}

ActivityTemplate EventJourney::eventRow(int id, ActivityType type, const std::vector<std::array<int, 3>>& slots)
{
    using Row = ActivityTemplate;
    // Pointers to members let a loop fill columns that differ only by the number in their name.
    static constexpr std::array<int Row::*, 3> columns[] = {
        {&Row::ItemId1, &Row::ItemNum1, &Row::TokenNum1}, {&Row::ItemId2, &Row::ItemNum2, &Row::TokenNum2},
        {&Row::ItemId3, &Row::ItemNum3, &Row::TokenNum3}, {&Row::ItemId4, &Row::ItemNum4, &Row::TokenNum4},
        {&Row::ItemId5, &Row::ItemNum5, &Row::TokenNum5}, {&Row::ItemId6, &Row::ItemNum6, &Row::TokenNum6},
        {&Row::ItemId7, &Row::ItemNum7, &Row::TokenNum7}, {&Row::ItemId8, &Row::ItemNum8, &Row::TokenNum8},
    };
    Row row{.Key = std::to_string(id),
            .Name = "Event " + std::to_string(id),
            .ActivityType = static_cast<int>(type),
            .TokenType = Daisies,
            .DisplayType = 1,
            .OpenType = 1,
            .StartTime = 2030010711,
            .OpenTime = 30 * 24};
    // Slots beyond the eighth are dropped, and columns without a slot keep their defaults. A first
    // slot {310001, 2, 50} sets ItemId1 to 310001, ItemNum1 to 2 and TokenNum1 to 50.
    for (std::size_t slot = 0; slot < std::min(slots.size(), std::size(columns)); ++slot)
        for (std::size_t part = 0; part < 3; ++part) row.*columns[slot][part] = slots[slot][part];
    return row;
}
