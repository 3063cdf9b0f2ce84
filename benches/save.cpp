/*
 * Makes the JSON text of a large save and times reading it, once against a bare parse and once
 * with the cache. The item and dress tables first get a row for each id among the save's items,
 * and the catalogue is built from them before anything is read.
 */
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/storage/DataManager.h"
#include "benches/Bench.h"
#include "config/tables/Items.h"
#include "engine/data/Json.h"
#include "tests/support/ConfigWorld.h"

#include <rapidjson/document.h>

namespace {

constexpr int Items = 10'000, Levels = 600;

// Runs from 310000 to 559975 for 10 000 items, without repeats.
int itemId(int number) { return 310'000 + number * 25; }

// A comma goes before each member but the first, so a count of 0 gives {} and two members give
// {a,b}.
std::string list(int count, const std::function<std::string(int)>& member)
{
    std::string text = "{";
    for (int i = 0; i < count; ++i) text += (i ? "," : "") + member(i);
    return text + "}";
}

// 500 kB of a player who has nearly everything.
std::string saveText()
{
    // The value goes in as it is, so it must be JSON already.
    const auto number = [](int id, const std::string& value) { return '"' + std::to_string(id) + "\":" + value; };
    // Twenty levels to a hundred: 0 gives 101, 19 gives 120, 20 gives 201 and 599 gives 3020.
    const auto level = [](int i) { return (1 + i / 20) * 100 + 1 + i % 20; };
    return R"({"summary":{"name":"Ann","gold":5},"account":{},"items":)" +
           list(Items, [&](int i) { return number(itemId(i), "1"); }) + R"(,"item_first_time":)" +
           list(Items, [&](int i) { return number(itemId(i), "1767225600"); }) + R"(,"scr":)" +
           list(Levels, [&](int i) { return number(level(i), R"({"score":5000,"level":50})"); }) + R"(,"di_record":)" +
           list(Levels,
                [&](int i) {
                    return number(level(i),
                                  R"({"skin":1,"hair_type":1,"makeup_type":1,"dress_type":1,"modelchangeid":0,)"
                                  R"("31":310025,"32":320000,"36":360000,"38":380000,"39":390000,"51":510000})");
                }) +
           "}";
}

} // namespace

BENCH(save)
{
    ConfigWorld world;
    world.addSampleGame();
    std::vector<ItemTemplate> rows;
    for (const ItemTemplate& row : ItemTemplate::all()) rows.push_back(row);
    std::vector<DressTemplate> dresses;
    for (int i = 0; i < Items; ++i) {
        rows.push_back({.Key = std::to_string(itemId(i))});
        dresses.push_back({.Key = std::to_string(itemId(i))});
    }
    world.set(rows);
    world.set(dresses);
    ItemDataManager::getInstance()->initConfigData();

    const std::string text = saveText();
    ratio(
        "Reading a save of 500 kB into the game's state, against RapidJSON's parse", 4,
        [&] { save::readAll(*engine::Json::parse(text)); },
        [&] {
            rapidjson::Document document;
            document.Parse(text);
        });
    // The parsed tree is a temporary that lives to the end of this statement, so the bare pointer
    // is good during the call but not after it.
    milliseconds("The same with the cache that screens look into", 16,
                 [&] { NetworkDataHelper::parseSaveInHttpResponse(engine::Json::parse(text).get()); });
    DataManager::destroyInstance();
}
