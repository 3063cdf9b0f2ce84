/*
 * Fills the tables for the tests with a handful of rows each. Town declares its tables before its
 * servers, and members are built in that order, so the rows are in place when the servers are
 * constructed. What a row doesn't set keeps the default of its type.
 */
#include "tests/support/Town.h"

namespace {

ItemTemplate item(const char* key, int type)
{
    ItemTemplate row;
    row.Key = key;
    row.type = type;
    row.hide = 1;
    row.limit = 99;
    return row;
}

// One piece of clothing in short; what a line leaves out stays 0 or empty.
struct Look {
    const char* key;
    int a1 = 0, b2 = 0;
    const char* style = "";
    const char* color = "";
};

} // namespace

Town::Tables::Tables()
{
    constexpr Look looks[] = {
        {"310001", 100, 100},
        {"320000"},
        {"320001", 1000, 500, "Garden", "Red"},
        {"320009", 9000, 9000},
        {"330000"},
        {"330001", 600, 0, "Garden", "Blue"},
        {"340000"},
        {"340001", 0, 400, "", "Blue"},
        {"380001", 200, 200, "Sea"},
        {"390001", 300, 300, "Sea"},
        {"510001", 0, 0},
    };
    std::vector<ItemTemplate> items;
    std::vector<DressTemplate> dresses;
    // Each line makes two rows with the same key, an item and a dress. The item's type is the
    // number divided by 10000, 38 for "380001". The strongest piece, 320009, isn't in the start
    // list in Town.h.
    for (const Look& look : looks) {
        items.push_back(item(look.key, std::atoi(look.key) / 10000));
        DressTemplate dress;
        dress.Key = look.key;
        dress.paraA1 = look.a1;
        dress.paraB2 = look.b2;
        dress.style1 = look.style;
        dress.color1 = look.color;
        dresses.push_back(dress);
    }
    world.set(items);
    world.set(dresses);

    // Ann starts with 100 of item 20001, which pays for one of the first two at 80 but not for
    // both.
    world.set<BackgroundTemplate>({{.Key = "2000002", .getType = 1, .currency = 20001, .price1 = 80},
                                   {.Key = "2000003", .getType = 1, .currency = 20001, .price1 = 80},
                                   {.Key = "2000004", .getType = 2, .currency = 20001}});

    // All levels get the same row under their own keys, so a change here moves every one of them.
    const auto level = [](const char* key) {
        LevelScoreTemplate row;
        row.Key = key;
        row.mainpara1 = "A1";
        row.mainrate1 = 2;
        row.subpara1 = "B2";
        row.tag1 = "Garden";
        row.tagrate1 = 1.5;
        row.Cscore = 1000, row.Bscore = 2000, row.Ascore = 3500, row.Sscore = 5000;
        row.energyConsume = 4;
        row.limitTimes = 2;
        return row;
    };
    world.set<LevelScoreTemplate>({level("101"), level("102"), level("103"), level("201"), level("10101")});

    LevelInfoTemplate story;
    story.Key = "102";
    story.type = 1;
    world.set<LevelInfoTemplate>({story});

    const auto reward = [](const char* key) {
        LevelRewardTemplate row;
        row.Key = key;
        row.Sgold = 300, row.Agold = 200, row.Bgold = 150, row.Cgold = 100, row.Fgold = 10;
        // One reward's 15 stays below the 20 in experience row "1"; two make 30 and pass it.
        row.expReward = 15;
        row.Item1id = "390001", row.Item1drop = 10000, row.Item1rate = "A";
        row.Onetime1id = "20001", row.Onetime1amounts = 5, row.Onetime2rate = "A";
        return row;
    };
    // Levels 102 and 201 have no reward row.
    world.set<LevelRewardTemplate>({reward("101"), reward("103"), reward("10101")});

    const auto experience = [](const char* key, int exp) {
        ExplvTemplate row;
        row.Key = key;
        row.exp = exp;
        row.energyBonus = 2;
        return row;
    };
    world.set<ExplvTemplate>({experience("1", 20), experience("2", 30), experience("3", 40)});

    // Chapters and levels are keyed apart: "101" is a level above and a chapter here.
    ChapterTemplate garden, harbour, advanced;
    garden.Key = "1", garden.FirstSubline = 4, garden.access = 1;
    garden.targetType = "starcollect", garden.targetPara = 6;
    harbour.Key = "2", harbour.access = 1;
    advanced.Key = "101", advanced.access = 1;
    world.set<ChapterTemplate>({garden, harbour, advanced});

    // The two differ on purpose in what they set: one has a price and LimitTimes, the other
    // FreeTimes and a CDNum.
    IAPTemplate gold, video;
    gold.Key = "201", gold.PriceType = 2, gold.Price = 30, gold.ItemId = 10001, gold.ItemNum = 500;
    gold.LimitTimes = 2, gold.CDType = 1;
    video.Key = "207", video.FreeTimes = 1, video.CDType = 2, video.CDNum = 30, video.ItemId = 30001, video.ItemNum = 5;
    world.set<IAPTemplate>({gold, video});
}
