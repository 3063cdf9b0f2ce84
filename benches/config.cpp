#include "benches/Bench.h"
#include "config/BytesInputStream.h"
#include "config/tables/Items.h"
#include "tests/support/ConfigWorld.h"

#include <benchmark/benchmark.h>

namespace {

// Clothes and their recipes in the order of their ids, as tables are written: not the order in which they are kept.
std::vector<unsigned char> itemFile()
{
    std::vector<ItemTemplate> items;
    for (const int firstId : {310'000, 1'310'000}) {
        for (int i = 0; i < 10'000; ++i) {
            const int id = firstId + i / 400 * 10'000 + i % 400;
            items.push_back({.Key = std::to_string(id),
                             .name = "Ribbon dress number " + std::to_string(i),
                             .type = id / 10'000,
                             .currency = 10001,
                             .price1 = i,
                             .icon = "icon_" + std::to_string(id),
                             .tips = "A dress for a walk in the park."});
        }
    }
    return writeConfigTable(items);
}

// Reads all values of the file and makes its strings, and does nothing with them.
void walk(const std::vector<unsigned char>& file)
{
    BytesInputStream stream(file);
    stream.readInt();
    stream.readShortString();
    std::vector<std::string> types(stream.readShort());
    for (auto& type : types) {
        stream.readShortString();
        type = stream.readShortString();
    }
    for (int rows = stream.readInt(); rows > 0; --rows)
        for (const auto& type : types)
            if (type == "int")
                benchmark::DoNotOptimize(stream.readInt());
            else
                benchmark::DoNotOptimize(stream.readShortString());
}

} // namespace

BENCH(config)
{
    const auto file = itemFile();
    ConfigWorld world;
    world.setFile(ItemTemplate::table.file(), file);
    const auto load = [] {
        ItemTemplate::Release();
        ItemTemplate::InitData();
    };
    ratio("Loading 20 000 items, against walking through the file", 3, load, [&] { walk(file); });
}
