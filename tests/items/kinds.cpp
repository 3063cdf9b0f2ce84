/*
 * Checks rules that follow from an id, a name or a slot without a built catalogue: the kind of an
 * item, its slot and category, and the layer in which a piece is drawn. These are plain functions
 * called on tables of cases. The achievement test is different, as it needs config rows, which
 * must be set before the manager reads them in initWithConfig.
 */
#include "tests/support/World.h"

#include "Classes/game/util/tasks/GameTaskMananger.h"
#include "config/tables/Tasks.h"

TEST(ItemKinds, FollowFromTheId)
{
    // Recipes use the dress ids plus 1000000: 310000 becomes 1310000 and 599999 becomes 1599999.
    const std::pair<int, bool (*)(int)> kinds[] = {{310000, isDressItem},
                                                   {599999, isDressItem},
                                                   {1310000, isRecipe},
                                                   {1599999, isRecipe},
                                                   {1000001, isMaterial},
                                                   {1109999, isMaterial},
                                                   {50000, isTokenItem},
                                                   {59999, isTokenItem},
                                                   {60000, isBoxItem},
                                                   {69999, isBoxItem},
                                                   {70000, isCouponItem},
                                                   {89999, isAvatarFrame},
                                                   {2000000, isRoomBackground},
                                                   {2009999, isRoomBackground},
                                                   {2010000, isGreetingCardsItem},
                                                   {2030000, isGreetingCardTemplateItem}};
    // Runs each check on each id. The function pointers are compared, so 310000 must pass
    // isDressItem in both of its rows and fail with the other kinds: no id here may be of two
    // kinds.
    for (const auto& [id, isOfKind] : kinds)
        for (const auto& [other, isOther] : kinds) EXPECT_EQ(isOther(id), isOther == isOfKind) << id << ' ' << other;
    // Ids outside the ranges, such as 600000 right after the dresses and 1600000 right after the
    // recipes, and a negative one whose digits alone would make it a dress.
    for (const int id : {9999, -310001, 90000, 600000, 1000000 + 600000})
        for (const auto& [other, isOther] : kinds) EXPECT_FALSE(isOther(id)) << id << ' ' << other;
}

TEST(ItemKinds, SlotsHaveNamesListsAndAnOrder)
{
    // Several names may lead to one slot. Upper case matters, so "Hair" is as unknown as the empty
    // name, and both give 0.
    const std::pair<const char*, int> names[] = {
        {"neck", 41}, {"necklace", 41}, {"frontset_r", 59}, {"Hair", 0}, {"", 0}};
    for (const auto& [name, type] : names) EXPECT_EQ(StringTypeToDressType(name), DressType(type)) << name;
    EXPECT_THAT(getDressTypesByScrollType(RoomScrollType::Neck), ElementsAre(DressType::Necklace, DressType::Shoulder));
    EXPECT_THAT(getDressTypesByScrollType(RoomScrollType::Backgrounds), ElementsAre(DressType::None));

    struct Case {
        int id;
        bool second;
        int adjustment, order;
    };
    // A piece has one layer for each of its pictures, and the adjustment can move it: the second
    // picture of 320001 goes from 1500 with 11 to 850 with 18. 340000 and 340001 are in the same
    // slot and still differ. An id that is no dress gives 0.
    const Case cases[] = {{320001, false, 11, 2570}, {320001, true, 11, 1500},  {320001, true, 18, 850},
                          {340000, false, 0, 2350},  {340000, false, 4, 2850},  {340000, true, 0, 1400},
                          {340001, false, 0, 2700},  {590001, false, 19, 4370}, {590001, true, 19, 250},
                          {520001, true, 12, 4070},  {600001, false, 0, 0}};
    for (const auto& [id, second, adjustment, order] : cases)
        EXPECT_EQ(GetDressItemZOrder(id, second, adjustment), order) << id << ' ' << second << ' ' << adjustment;

    EXPECT_EQ(stringToParaType("E2"), ParaType::E2);
    // An unknown code falls back to A1, as None does on its way to a string, so a caller can't
    // tell the fallback from a real A1.
    EXPECT_EQ(stringToParaType("X9"), ParaType::A1);
    EXPECT_EQ(paraTypeToString(ParaType::None), "A1");
    EXPECT_EQ(getParaIconFileByParaType(ParaType::E2), "game/ui/common/icon/common_formal.png");
    EXPECT_EQ(getSideEntryIconBySideDressType(SideDressType::Design, true),
              "game/ui/system/closet/item_tab/design_choose.png");
}

TEST(AchievementTasks, FormChains)
{
    ConfigWorld tables;
    tables.set<AchievementTemplate>({{.Key = "101", .Type = 58, .Para2 = "5", .Name = "Buyer"},
                                     {.Key = "102", .Para2 = "50"},
                                     {.Key = "1001", .Para2 = "1"}});
    GameTaskMananger manager;
    manager.initWithConfig();
    std::vector<int> next;
    // 101 leads to 102, which ends the chain with 0. 1001 isn't joined to it. The expected list
    // relies on the tasks coming in order of id.
    for (const auto& [id, task] : manager.tasks[GameTaskSystem::Achievements]) next.push_back(task->nextTaskId);
    EXPECT_THAT(next, ElementsAre(102, 0, 0));
    GameTaskBase& task = *manager.tasks[GameTaskSystem::Achievements][101];
    // Para2 of this task is 5, so 5 is just enough; resert takes the progress back.
    task.addPlane(5);
    EXPECT_TRUE(task.isDoneTask());
    task.resert();
    EXPECT_FALSE(task.isDoneTask());
}

TEST(ItemKinds, SlotsBelongToCategories)
{
    const std::pair<DressType, const char*> names[] = {{DressType::Hair, "hair"},
                                                       {DressType::SockDecoration, "socks"},
                                                       {DressType::Hand, "access"},
                                                       {DressType::Bag, "bag"},
                                                       {DressType::Glasses, "special"},
                                                       {DressType::Makeup, "makeup"},
                                                       {DressType::FrontSetRight, "special"},
                                                       {DressType::None, ""}};
    for (const auto& [type, name] : names)
        EXPECT_EQ(getSideEntryNameBySideDressType(DressTypeToSideDressType(type)), name) << static_cast<int>(type);
    EXPECT_EQ(getAccessaryTypes().size(), 19u);
    // The special ids form no single range: 30004 and 3000002 belong to them, while the number
    // right after each doesn't.
    for (const int id : {10001, 20001, 30004, 50101, 3000002, 1200003}) EXPECT_TRUE(isSpecialItem(id)) << id;
    for (const int id : {30005, 320001, 60000, 3000003}) EXPECT_FALSE(isSpecialItem(id)) << id;
}
