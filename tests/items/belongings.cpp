/*
 * Checks how the counts of items change and what follows from it: limits, messages to the rest of
 * the game, completed outfits, stamina, a present that refills with time, and the lists of clothes
 * made for screens. Config rows have to be added before build(), and items are changed or listed
 * only after it. The fixture gathers item messages and engine events in one list, `told`, in the
 * order of their arrival, so a comparison checks content and order together. change() empties that
 * list first, so it returns the messages of a single change.
 */
#include "tests/support/World.h"

#include "Classes/game/util/state/Rewards.h"
#include "config/tables/Outfits.h"
#include "config/tables/Studios.h"

namespace {

class Belongings : public World {
protected:
    Belongings()
    {
        GameTaskUtils::receivers().eventItems = [this](int id, int amount, bool isNew) {
            told.push_back(std::to_string(id) + (amount > 0 ? " +" : " ") + std::to_string(amount) +
                           (isNew ? " new" : ""));
        };
        for (const char* name :
             {"99TopItemUpdate", "99Recipe", "EVENT_RANDOM_BOX_REFRESH", "collect_material_tips_nof"})
            listeners_.push_back(engine::Events::get().on(name, [this, name](engine::Event& event) {
                told.push_back(name + (" " + std::to_string(event.valueOr(0))));
            }));
    }
    ~Belongings() override
    {
        // The listeners hold `this`, while the event hub lives on after the test.
        for (engine::EventListener* listener : listeners_) engine::Events::get().remove(listener);
    }
    std::vector<std::string> change(int id, int delta)
    {
        told.clear();
        EXPECT_TRUE(items().changeItemCount(id, delta));
        return told;
    }

    std::vector<std::string> told;

private:
    std::vector<engine::EventListener*> listeners_;
};

} // namespace

TEST_F(Belongings, ChangeWithinTheirLimitsAndTellOfIt)
{
    add({.Key = "60003", .limit = 5});
    add({.Key = "1000001", .limit = 5});
    add({.Key = "1000002"}); // without a limit
    addDress({.Key = "320001"});
    add({.Key = "1320001", .limit = 9});
    tables.set<DesignStudioTemplate>({{.Key = "1320001", .outcome = 320001}});
    tables.set<RandomBoxTemplate>({{.Key = "60003"}});
    build();
    game().materialCollectTips = {.sourceId = 1, .itemId = 1000001, .needCount = 4};

    struct Case {
        int id, delta, count;
        std::vector<std::string> told;
        bool isNew;
    };
    // The cases build on one another. 60003 goes from 3 by 3 to its limit of 5, then by -9 to 0,
    // yet what is told is the amount asked for, not the one that fitted. A change by 0 tells
    // nothing. 1000001 gives its tip on reaching the 4 that are needed, and 99Recipe comes with
    // the first 1320001 only.
    const Case cases[] = {
        {60003, 3, 3, {"60003 +3 new", "EVENT_RANDOM_BOX_REFRESH 60003"}, true},
        {60003, 3, 5, {"60003 +3", "EVENT_RANDOM_BOX_REFRESH 60003"}, false},
        {60003, -9, 0, {"60003 -9", "EVENT_RANDOM_BOX_REFRESH 60003"}, false},
        {60003, -2, 0, {"60003 -2", "EVENT_RANDOM_BOX_REFRESH 60003"}, false},
        {10001, 7, 7, {"10001 +7 new", "99TopItemUpdate 10001"}, true},
        {10001, 0, 7, {}, false},
        {1000001, 3, 3, {"1000001 +3 new"}, true},
        {1000001, 1, 4, {"1000001 +1", "collect_material_tips_nof 0"}, false},
        {1000002, 5000, 5000, {"1000002 +5000 new"}, true},
        {1320001, 1, 1, {"1320001 +1 new", "99Recipe 0"}, true},
        {1320001, 1, 2, {"1320001 +1"}, false},
    };
    for (const Case& expected : cases) {
        ItemBase* item = items().getItemById(expected.id);
        // Cleared by hand, so that the check below shows whether this very change sets it.
        item->isNewItem = false;
        EXPECT_EQ(change(expected.id, expected.delta), expected.told) << expected.id << ' ' << expected.delta;
        EXPECT_EQ(item->count, expected.count) << expected.id << ' ' << expected.delta;
        EXPECT_EQ(item->isNewItem, expected.isNew) << expected.id << ' ' << expected.delta;
    }
    EXPECT_TRUE(DataManager::getInstance()->isNewTagItem(1320001));
}

// Whatever a reply may say.
TEST_F(Belongings, ArentTakenByRewardsNorGivenByPrices)
{
    build();
    items().setMaxStamina(100);
    for (const int id : {ItemId::Gold, ItemId::Stamina}) {
        items().setItemCountById(id, 50);
        // Both calls get a negative amount and have to leave 50; the payment of 20 below shows
        // that payItems does take something otherwise.
        receiveItems({{id, -20}});
        payItems({{id, -20}});
        EXPECT_EQ(items().getItemCountById(id), 50) << id;
        payItems({{id, 20}});
        EXPECT_EQ(items().getItemCountById(id), 30) << id;
    }
}

TEST_F(Belongings, CompleteAnOutfitOnce)
{
    addDress({.Key = "320001"});
    addDress({.Key = "400001"});
    tables.set<OutfitsTemplate>({{.Key = "7", .pageID = 2, .part1 = 320001, .part2 = 400001, .StartTime = 1}});
    build();
    std::vector<std::string> tasks;
    GameTaskUtils::receivers().events = [&](int type, int amount, const engine::ValueList& values) {
        tasks.push_back(std::to_string(type) + ":" + std::to_string(amount) +
                        (values.empty() ? "" : "/" + values.front().asText()));
    };

    change(320001, 1);
    EXPECT_THAT(tasks, ElementsAre("26:1", "22:1"));
    EXPECT_FALSE(items().isHaveCanGetOutfitReward(2));
    tasks.clear();
    change(400001, 2);
    EXPECT_THAT(tasks, ElementsAre("23:1", "24:1/2", "32:2", "22:1"));
    EXPECT_EQ(idsOf(items().getAllCanGetRewardOutfitByPage(2, false)), std::vector{7});
    const DressItem* earring = items().getDressById(400001);
    EXPECT_TRUE(earring->isNewlyActivated);
    EXPECT_EQ(earring->activateTime, Noon);
    EXPECT_EQ(earring->dbIndex, 2);

    tasks.clear();
    // The count falls from 2 to 0 and rises to 1 again, so a count of zero alone doesn't make the
    // next piece a first one.
    change(400001, -2);
    change(400001, 1);
    EXPECT_THAT(tasks, IsEmpty()) << "nothing is obtained for the first time twice";
    EXPECT_FALSE(earring->isNewlyActivated);
    items().setOutfitGetRewarded(7);
    EXPECT_FALSE(items().isHaveCanGetOutfitReward(0));
    EXPECT_EQ(idsOf(items().getFinishOutfitByPage(2)), std::vector{7});
    EXPECT_THAT(items().getFinishOutfitByPage(1), IsEmpty());
}

TEST_F(Belongings, StaminaStopsAtItsMaximumUnlessItIsBought)
{
    build();
    items().setMaxStamina(100);
    struct Case {
        int before, delta;
        bool over;
        int after;
    };
    // Without `over` the maximum stops growth, 95 + 10 ending at 100, but doesn't cut what is
    // already above it: 105 stays 105. The last case has to end below the maximum, since the check
    // after the loop expects stamina to have begun growing.
    const Case cases[] = {
        {95, 10, false, 100}, {100, 10, false, 100}, {95, 10, true, 105}, {105, 10, false, 105}, {20, -30, false, 0}};
    for (const auto& [before, delta, over, after] : cases) {
        items().setItemCountById(ItemId::Stamina, before);
        items().changeStamina(delta, over);
        EXPECT_EQ(items().getItemCountById(ItemId::Stamina), after) << before << ' ' << delta;
    }
    EXPECT_EQ(ScheduleManager::getInstance()->staminaTime(), Noon) << "now it begins to grow";
    told.clear();
    items().setMaxStamina(100);
    EXPECT_THAT(told, IsEmpty());
    items().setMaxStamina(110);
    EXPECT_THAT(told, ElementsAre("99TopItemUpdate 30001"));
}

TEST_F(Belongings, TheFreePresentComesEveryEightHours)
{
    build();
    LookBookPreItem* present = items().getFreeLookBookPre();
    present->maxCount = 3;
    constexpr int Period = 8 * Hour;
    struct Case {
        int sinceRefill, count, next;
    };
    // A refill is due once its time is past, not at that very second: none at Noon, one at Noon +
    // 1. After 8 hours and 5 seconds two are due, 1 + 2 gives the maximum of 3, and the next time
    // still moves on to Noon + 16 hours. After 24 hours and 1 second four are due; the count stops
    // at 3 and the time becomes 0.
    for (const auto& [since, count, next] : {Case{0, 1, Noon}, Case{1, 2, Noon + Period},
                                             Case{Period + 5, 3, Noon + 2 * Period}, Case{3 * Period + 1, 3, 0}}) {
        present->count = 1;
        present->nextRefillTime = Noon;
        setTime(Noon + since);
        EXPECT_EQ(items().getLBRedFreePreCount(), count) << since;
        EXPECT_EQ(present->nextRefillTime, next) << since;
    }
    setTime(Noon);
    // Taking one from a full stock starts the wait. Taking another 5 seconds later must not start
    // it again, or frequent use would put the refill off.
    items().changeItemCount(present->id, -1);
    EXPECT_EQ(present->nextRefillTime, Noon + Period);
    setTime(Noon + 5);
    items().changeItemCount(present->id, -1);
    EXPECT_EQ(present->nextRefillTime, Noon + Period) << "the wait goes on";
    EXPECT_EQ(items().getItemCountById(present->id), 1);
}

TEST_F(Belongings, AreListedAsScreensAskForThem)
{
    // 320000 is given to her below but turns up only in the list by star. 340001, with its hide
    // date, is missing from the filtered lists but not from getHavedDress.
    addDress({.Key = "320000"});
    addDress({.Key = "320001", .style1 = "Lolita", .color1 = "red", .paraA1 = 9, .paraB2 = 5}, {.star = 3});
    addDress({.Key = "320002", .style1 = "Fairy", .color1 = "blue", .paraA1 = 9}, {.star = 5});
    addDress({.Key = "330001", .Material1 = "Silk", .paraB2 = 7}, {.star = 4});
    addDress({.Key = "340001"}, {.hide = 2026010200});
    addDress({.Key = "400001"}, {.star = 5});
    tables.set<ModelTemplate>(
        {{.Key = "320002", .hide = 1}, {.Key = "320001", .hide = 2}, {.Key = "320000", .hide = 1}});
    build();
    for (const int id : {320000, 320001, 340001}) items().changeItemCount(id, 1);

    using Ids = std::vector<int>;
    const auto none = RoomScrollType::None;
    const auto filtered = [&](const ItemDataManager::Filter& filter) {
        return idsOf(items().getDressByRoomScrollTypeAndFilter(none, filter, false, 0));
    };
    EXPECT_EQ(idsOf(items().getDressByType(DressType::Dress, false)), (Ids{320001, 320002}));
    EXPECT_EQ(idsOf(items().getHavedDress()), (Ids{320001, 340001}));
    EXPECT_EQ(idsOf(items().getDressBySideType(SideDressType{}, true)), Ids{320001});
    EXPECT_EQ(idsOf(items().getDressBySideType(SideDressType::Accessories, false)), Ids{400001});
    EXPECT_EQ(idsOf(items().getDressByStar(1, true)), (Ids{320000, 340001}));
    EXPECT_THAT(items().getDressByRoomScrollType(none, false), IsEmpty());
    EXPECT_EQ(idsOf(items().getDressBySpecialModelAndFilter({}, false)), Ids{320002});

    EXPECT_EQ(filtered({}), (Ids{320001, 320002, 330001, 400001}));
    // Parameters must all be there: 320002 has only A1 and 330001 only B2. Of styles or stars one
    // match is enough, while different kinds of filter narrow one another: stars 3 and 5 leave
    // three pieces, red then leaves 320001.
    EXPECT_EQ(filtered({{ItemDataManager::Parameters, {"A1", "B2"}}}), Ids{320001});
    EXPECT_EQ(filtered({{ItemDataManager::Styles, {"Lolita", "Fairy"}}}), (Ids{320001, 320002}));
    EXPECT_EQ(filtered({{ItemDataManager::Stars, {"3", "5"}}, {ItemDataManager::Colors, {"red"}}}), Ids{320001});
    // An empty choice and the kind 9 don't narrow anything.
    EXPECT_EQ(filtered({{ItemDataManager::Materials, {"Silk"}}, {ItemDataManager::Styles, {}}, {9, {"x"}}}),
              Ids{330001});
    // The result follows the order of the types asked for, and None brings the whole list, so
    // 330001 comes once as a top and once more in that list.
    EXPECT_EQ(
        idsOf(items().getDressByDressTypeAndFilter(none, std::vector{DressType::Top, DressType::None}, {}, false, 0)),
        (Ids{330001, 320001, 320002, 330001, 400001}));

    items().getDressById(320002)->isFavorite = true;
    EXPECT_EQ(idsOf(items().getDressByFavoritesAndFilter({}, false)), Ids{320002});
    EXPECT_THAT(items().getDressByFavoritesAndFilter({}, true), IsEmpty());
}

TEST_F(Belongings, InBoxesShowTheirMainPiece)
{
    for (const char* key : {"320000", "320001", "330000", "330001", "350001"}) addDress({.Key = key}, {.icon = key});
    build();
    // The first id isn't simply taken: 350001 goes before 330001, and so does 320001. 320000 and
    // 330000 don't count as a main piece, which gives null and so 0 here, and 999999, which has no
    // row, is passed over.
    const std::pair<std::vector<int>, int> cases[] = {{{330001, 350001, 320000}, 350001},
                                                      {{330000, 320000}, 0},
                                                      {{330001, 320001}, 320001},
                                                      {{330001, 999999}, 330001}};
    for (const auto& [worn, main] : cases) {
        const DressItem* dress = ItemDataManager::getCustomOutfitMainDress(worn);
        EXPECT_EQ(dress ? dress->id : 0, main);
    }
    CustomOutfitBase* outfit = items().addCustomOutfit(0, "Picnic", {330001, 999999});
    // The same index again fills the same object, so pointers to it stay good, while name, icon
    // and parts are replaced.
    EXPECT_EQ(items().addCustomOutfit(0, "Opera", {320001}), outfit);
    EXPECT_EQ(outfit->name, "Opera");
    EXPECT_EQ(outfit->iconFile, items().getDressById(320001)->iconFile);
    EXPECT_EQ(idsOf(outfit->getPartVec()), std::vector{320001});
}
