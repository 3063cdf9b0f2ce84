// The map, levels, tasks and the wardrobe.
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/tasks/DailyTaskDialog.h"
#include "Classes/game/util/items/FavoritesModel.h"
#include "Classes/game/util/state/GameManager.h"
#include "outside/server/levels/Tasks.h"
#include "outside/server/shops/Purchases.h"
#include "tests/replies/Tour.h"

namespace {

// Terrace is a background, and the Wardrobe tour tries it on before it buys it.
constexpr int Pinafore = 320007, BlueDress = 320008, Terrace = 2000002;

// Wraps a deed that needs the map. It spares each move the cast and the check, and the deed can
// rely on a map that is there.
Move onMap(std::function<void(ChapterMap&)> deed)
{
    // The deed is copied into the move, since the move runs after this function has returned.
    return [=](Tourist&) {
        auto* map = dynamic_cast<ChapterMap*>(PBase::getInstance());
        // Fails when another scene is open, so a row that has left the map needs toMap before such
        // a move.
        ASSERT_TRUE(map);
        deed(*map);
    };
}

// Opens the summary of a level directly, without looking for its button on the map. The steps
// after it in the row tap what the summary shows.
Move level(int id)
{
    return onMap([id](ChapterMap& map) { map.showLevelSummaryByLevel(id); });
}

// Writes the work of a day and a week into the server's state, so that every tab of the Tasks tour
// has something to collect.
void hasWorked(outside::Player& her)
{
    constexpr int Levels = 80, GoldSpent = 62;
    // Replaces all of the day's counts with these two: 4 for Levels and 500 for GoldSpent.
    her.state<outside::Tasks>().day.counts = {{Levels, 4}, {GoldSpent, 500}};
    // The points are set on their own and not worked out from the counts. The row that opens the
    // first box depends on them.
    her.state<outside::Tasks>().day.points = 60;
    // Only this one count of the week changes, and the others stay as they are.
    her.state<outside::Tasks>().week.counts[Levels] = 20;
    her.counters["sign_cnt"] = 20;
}

// Each line prepares one row of the Presents tour, so a changed id here has to change there too.
void hasPresents(outside::Player& her)
{
    // With an age of 0 the survey is still open, and the tour then types 3 and 4 into it.
    her.age = 0;
    // Matches present_102, which the tour claims.
    her.waitingRewards = {102};
    // Matches showLimitTaskView(1), which opens this very task.
    her.limitedTasks[1].progress = 1;
    her.state<outside::Purchases>().gifts[2401] = {1};
}

void openFirstBox(Tourist& she)
{
    // Waits for the bar first, because the page is still being built when the move begins.
    const Node* bar = she.player.waitFor("point_bg", 1);
    ASSERT_TRUE(bar);
    // Climbs from the bar to its parent, takes the child with tag 1 and looks for the icon only
    // below that, so the tag decides which box is tapped.
    she.player.tap(bar->parent()->childByTag(1)->findByName("point_reward_box_icon"));
}

// Taps the Terrace in the list of the room. The bg_button step has to come first, as the item is
// looked up only in the list that is open at the time.
void tryTerrace(Tourist& she)
{
    auto* room = dynamic_cast<RoomBase*>(PBase::getInstance());
    // Without a room the list is null too, so the assertion below covers both cases.
    RoomScrollLayer* list = room ? room->getRoomMenu()->getCurViewRoomScrollLayer() : nullptr;
    // The list is checked before the item, so nothing is looked up on null.
    ASSERT_TRUE(list && list->getRoomItemByItemId(Terrace));
    she.player.tap(list->getRoomItemByItemId(Terrace));
}

// A plain function with the map as its parameter, so it can be handed to onMap as it is.
void showWeeklyTasks(ChapterMap& map) { DailyTaskDialog::showView(&map, DailyTaskPage::Weekly); }

// Reports the sharing as complete by calling the handler directly. The row taps share_button
// before it.
void share(Tourist&) { PBase::getInstance()->onSharePhotoComplete(); }

// Asks for the data of one kind. The tour sends kind 1 first and kind 2 after a visit to the
// fitting room.
Move loadingPicture(int kind)
{
    return [=](Tourist&) { GameManager::getInstance()->reqGetLoadingInfoData(kind); };
}

} // namespace

// clang-format off
std::vector<Tour> storyTours()
{
    // The cleared level in a Start fits the levels that its rows open. With 102 cleared she can
    // sweep 101 again and play 103 as the next one, and 201 leads to 202 in the same way.
    // FirstWeek opens 102 after 101. The tours that collect stamina start with little or none of
    // it, and MasterChapter also needs the rank S that is set for 10101 before it can sweep.
    return {
    {"Level", Start{.items = {{ItemId::Stamina, 30}, {ItemId::Experience, 15}}, .cleared = 102}, {
        {"/stagesweep", {level(101), "button_40097@3"}},
        {"/stageclear", {"20,20", popups, level(103), "button_40001 skip_button", wear({BlueDress}),
                         "submit_button@4"}},
        {"", {"10,10@2 10,10@2 10,10@2"}}}},
    {"OnlyAStory", Start{.cleared = 201}, {
        {"/stageclear", {level(202), "button_40001 skip_button@2"}},
        {"", {popups}}}},
    {"MasterChapter", Start{.items = {{Diamonds, 50}, {ItemId::Stamina, 30}}, .cleared = 304,
                            .ranks = {{10101, outside::S}}}, {
        {"/stagesweep", {"master_button", popups, "level_button_001 button_40098@4"}},
        {"/buysd", {popups, "10,10", popups, "level_button_001 button_40000 button_40039"}},
        {"", {popups}}}},
    {"NextChapter", Start{.cleared = 199}, {
        {"/getca", {onMap([](ChapterMap& map) { map.need<QzSprite>("next_chapter_button")->click(); })}}}},
    {"Presents", Start{.items = {{ItemId::Stamina, 0}}, .cleared = 104, .prepare = hasPresents}, {
        {"/getonetimereward", {onMap([](ChapterMap& map) { map.showLevelBonus(0, false); }),
                               "present_102/claim_button"}},
        {"/agesurvey", {popups, "survey_button number_3 number_4 button_40035"}},
        {"/getlimittaskreward", {popups, onMap([](ChapterMap& map) { map.showLimitTaskView(1); }), "claim_button"}},
        {"/gettimerewardgift", {popups, "time_reward_button btn_claim"}},
        {"", {rewards, popups}}}},
    {"Tasks", Start{.items = {{ItemId::Stamina, 0}}, .prepare = hasWorked}, {
        {"/getdtaskreward", {"task_button daily_task_tab_layer daily_click_collection_btn"}},
        {"/receivedailytaskpointreward", {rewards, openFirstBox}},
        {"/dailysign", {rewards, "sign_tab_layer sign_entry_layer_101"}},
        {"/getwtaskreward", {popups, onMap(showWeeklyTasks), "task_entry_layer_1/button_40012"}},
        {"/getachievereward", {popups, "achievement_button click_collection_btn"}},
        {"", {rewards}}}},
    {"FirstWeek", Start{.items = {{ItemId::Stamina, 10}}, .cleared = 101}, {
        {"/completebo", {level(102), "button_40001 skip_button", wear({Pinafore}), "submit_button@3"}},
        {"/getboreward", {toMap, "daily_goal_button goal_frame_layer_101/button_40009"}},
        {"", {rewards}}}},
    {"Wardrobe", Start{.items = {{Gold, 3000}, {Diamonds, 900}}}, {
        {"/setgreeting", {"fitting_button long_bg mood_input_label=Hello button_002"}},
        {"/setbgimage", {wear({Pinafore}), "save_button"}},
        {"/addboxcustomsuits", {popups, "custom_outfit_button box_for_sale button_002"}},
        {"/modifynamecustomsuits", {"popup_editname_layer nickname_input_label=Picnic button_002"}},
        {"/savecustomsuits", {"button_40062"}},
        {"/addwearitemtobookmark", {[](Tourist&) { FavoritesModel::addToFavoritesReq(Pinafore); }}},
        {"/deletewearitemtobookmark", {[](Tourist&) { FavoritesModel::removeFromFavoritesReq(Pinafore); }}},
        {"/buybg", {"bg_button", tryTerrace, "background_button"}},
        {"/fbshared", {popups, "share_button", share}},
        {"", {rewards}}}},
    {"LoadingPictures", Start{}, {
        {"/getloadingres", {loadingPicture(1)}},
        {"/getloadingres", {"fitting_button back_button", loadingPicture(2)}},
        {"", {"fitting_button back_button"}}}},
    };
}
// clang-format on
