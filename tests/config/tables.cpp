/*
 * Checks how config tables are read from their binary files. Bytes come from ConfigTableWriter or
 * are put together by hand, go into a ConfigWorld as a file, and are looked up through the table
 * types. A table is read at its first use and then kept, so the file has to be set before the
 * lookup, or the tables released or the language changed after it. The language setting is shared
 * between tests, so those that change it put it back. The last two tests use the byte stream
 * without a world.
 */
#include "config/BytesInputStream.h"
#include "config/ConfigLanguageSetting.h"
#include "config/ItemCount.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "config/tables/Sounds.h"
#include "engine/core/Log.h"
#include "engine/data/UserDefaults.h"
#include "engine/platform/JavaCalls.h"
#include "tests/support/ConfigWorld.h"
#include "tests/support/WritableFolder.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

namespace {

const ConfigColumn keyColumn{"Key", ConfigType::String, 0};

// A value that no other column of the row has, so that a mix-up shows.
ConfigValue sampleValue(const ConfigTable& table, const ConfigColumn& column, int row)
{
    // The place is the distance from the first column, so the argument has to be a reference into
    // table.columns(); a copy would give a meaningless number.
    const int place = static_cast<int>(&column - table.columns().data());
    if (column.name == "Key") return std::to_string(100 + row);
    switch (column.type) {
    case ConfigType::Int:
        // Odd rows are negative: place 2 gives 2000, -2001 and 2002 for rows 0 to 2.
        return (row % 2 ? -1 : 1) * (place * 1000 + row);
    case ConfigType::String:
        // The accent takes two bytes in UTF-8, so a length counted in letters would shift what
        // follows. The line break has to survive too.
        return std::string(column.name) + " é\n" + std::to_string(row);
    case ConfigType::Float:
        // Compared without tolerance later, so the float has to come back from the file exactly.
        return static_cast<float>(place) + 0.1f * static_cast<float>(row);
    case ConfigType::Bool:
        // Two values cannot tell all columns apart, but they do differ between neighbours.
        return (place + row) % 2 == 0;
    }
    return {};
}

TEST(ConfigTables, AllTablesAreReadBackAsWritten)
{
    ConfigWorld world;
    // A table that is added or dropped has to change this number. It shows that none is missing
    // from the list which the loop goes over.
    ASSERT_EQ(ConfigTable::all().size(), 115u);
    for (ConfigTable* table : ConfigTable::all()) {
        SCOPED_TRACE(table->file());
        ConfigTableWriter writer({table->columns().begin(), table->columns().end()});
        for (int row = 0; row < 3; ++row) {
            // The loop knows a table by its columns alone, so the table makes the memory, and the
            // columns write into it and read from it.
            const auto record = table->makeRecords(1);
            for (const auto& column : table->columns())
                ASSERT_TRUE(column.setValue(record.get(), sampleValue(*table, column, row))) << column.name;
            writer.addRecord(record.get());
        }
        world.setFile(table->file(), writer.bytes());

        ASSERT_EQ(table->rows()->byKey.size(), 3u);
        for (int row = 0; row < 3; ++row) {
            const void* record = table->find(std::to_string(100 + row));
            ASSERT_TRUE(record);
            for (const auto& column : table->columns())
                EXPECT_EQ(column.valueIn(record), sampleValue(*table, column, row)) << column.name;
        }
    }
}

TEST(ConfigTables, RecordsAreFoundByTextAndByNumber)
{
    ConfigWorld world;
    world.set<ItemTemplate>({{.Key = "10", .price1 = 3}, {.Key = "9", .name = "hat"}, {.Key = "100"}});

    EXPECT_EQ(ItemTemplate::find(10)->price1, 3);
    EXPECT_EQ(ItemTemplate::get("9").name, "hat");
    EXPECT_EQ(ItemTemplate::find(11), nullptr);
    EXPECT_EQ(ItemTemplate::find(""), nullptr);
    // Where find gives null, get gives an empty record, so its fields can be read without a check.
    EXPECT_EQ(ItemTemplate::get(11).price1, 0);
    EXPECT_EQ(ItemTemplate::get(11).name, "");

    std::string keys;
    for (const ItemTemplate& item : ItemTemplate::all()) keys += item.Key + " ";
    // Keys are ordered as texts, so 100 comes before 9. Whoever needs the order of numbers has to
    // sort.
    EXPECT_EQ(keys, "10 100 9 ");
}

TEST(ConfigTables, NumberedColumnsMakeARun)
{
    ConfigWorld world;
    world.set<LevelLimitTemplate>({{.Key = "101", .part2 = 7, .part10 = 8}});
    // The index is the column's number less one: part2 is at 1 and part10 at 9. itemsOf drops the
    // zeros and keeps the order.
    const std::array<int, 10> expected = {0, 7, 0, 0, 0, 0, 0, 0, 0, 8};
    EXPECT_EQ(LevelLimitTemplate::get(101).partRun(), expected);
    EXPECT_EQ(itemsOf(LevelLimitTemplate::get(101).partRun()), (std::vector{7, 8}));
}

TEST(ConfigTables, SoundsAreListedByGroup)
{
    ConfigWorld world;
    // A key belongs to a group if it is the prefix itself or goes on with a colon after it.
    // Common2:x sorts between Common and Common:button, because 2 comes before the colon in ASCII,
    // so a search that stopped at the first stranger would lose the rest of the group.
    world.set<SoundTemplate>({{.Key = "Common"},
                              {.Key = "Common:button"},
                              {.Key = "Common:button2"},
                              {.Key = "Common2:x"},
                              {.Key = "Common:button:long"},
                              {.Key = ":odd"}});
    const auto list = [](std::string_view prefix) {
        std::string keys;
        for (const SoundTemplate* sound : SoundTemplate::Lis(prefix)) keys += sound->Key + " ";
        return keys;
    };
    EXPECT_EQ(list("Common"), "Common Common:button Common:button2 Common:button:long ");
    // A colon at the end of the prefix changes nothing. The empty prefix finds the key that begins
    // with a colon, not the whole table.
    EXPECT_EQ(list("Common:"), list("Common"));
    EXPECT_EQ(list("Common:button"), "Common:button Common:button:long ");
    EXPECT_EQ(list(""), ":odd ");
    EXPECT_EQ(list("Comm"), "");
}

// Columns that only some versions of the game know, in another order, and some whose type has changed.
TEST(ConfigTables, ColumnsAreMatchedByNameAndType)
{
    ConfigWorld world;
    // The values of later and laterText have to be read past, or those behind them would shift.
    // Exp differs from exp by case alone and must not replace 50 with 2. energyBonus is a text
    // here and a number in the record, so it stays 0 and the 7 is not converted.
    ConfigTableWriter writer({{"later", ConfigType::Int},
                              {"exp", ConfigType::Int},
                              {"laterText", ConfigType::String},
                              {"energyBonus", ConfigType::String},
                              {"Exp", ConfigType::Int},
                              {"Key", ConfigType::String}});
    writer.addRow({ConfigValue(1), 50, "x", "7", 2, "1"});
    writer.addRow({ConfigValue(1), 60, "", "8", 2, "2"});
    writer.addRow({ConfigValue(1), 70, "", "8", 2, "1"});
    world.setFile(ExplvTemplate::table.file(), writer.bytes());

    EXPECT_EQ(ExplvTemplate::all().size(), 2u);
    EXPECT_EQ(ExplvTemplate::get(1).exp, 50) << "of two rows with one key the first counts";
    EXPECT_EQ(ExplvTemplate::get(2).exp, 60);
    EXPECT_EQ(ExplvTemplate::get(2).energyBonus, 0);
}

// Files byte by byte, for what the writer would never write.
std::string number(int value, int size)
{
    std::string bytes;
    // Takes the highest byte first: number(258, 2) gives the bytes 1 and 2. A negative value gives
    // leading bytes of 255, which the row count of -1 below needs.
    for (int shift = 8 * (size - 1); shift >= 0; shift -= 8) bytes += static_cast<char>(value >> shift);
    return bytes;
}
// A text is its length in two bytes, then its bytes without an end mark.
std::string text(const std::string& value) { return number(static_cast<int>(value.size()), 2) + value; }
std::string rawTable(const std::vector<std::pair<std::string, std::string>>& columns, int rows, const std::string& data)
{
    // The mark is followed by the count of columns in two bytes, a name and a type for each, and
    // the count of rows in four. The mark ends after 4 + 2 + 13 = 19 bytes, and the count of
    // columns after 21.
    std::string bytes = number(7, 4) + text("<!BYTE_HEAD!>") + number(static_cast<int>(columns.size()), 2);
    for (const auto& [name, type] : columns) bytes += text(name) + text(type);
    return bytes + number(rows, 4) + data;
}

TEST(ConfigTables, FloatsAreTextsAndOnlyOneIsTrue)
{
    // The number at the start of the text counts, and a text that starts with none is 0.
    const std::pair<const char*, float> numbers[] = {{"", 0},    {"2.5", 2.5f}, {"3abc", 3},
                                                     {"abc", 0}, {" +1e1", 10}, {"-.5", -.5f}};
    ConfigWorld world;
    std::string rows;
    // i is the key, picks the float and serves as the byte of the bool, so the bytes 0 to 5 are
    // tried and 1 alone is true.
    for (int i = 0; i < 6; ++i) rows += text(std::to_string(i)) + text(numbers[i].first) + number(i, 1);
    world.setFile(SoundTemplate::table.file(),
                  rawTable({{"Key", "string"}, {"Volume", "float"}, {"IsLoop", "bool"}}, 6, rows));
    for (int i = 0; i < 6; ++i) {
        EXPECT_EQ(SoundTemplate::get(i).Volume, numbers[i].second) << numbers[i].first;
        EXPECT_EQ(SoundTemplate::get(i).IsLoop, i == 1);
    }
}

TEST(ConfigTables, DamagedFilesGiveTheirCompleteRows)
{
    const std::vector<std::pair<std::string, std::string>> columns = {{"Key", "string"}, {"exp", "int"}};
    // A row takes 3 bytes for the key and 4 for the number, so the first 7 bytes are exactly one
    // row.
    const std::string twoRows = text("1") + number(10, 4) + text("2") + number(20, 4);
    // A file that ends too early gives the rows before the cut and a single message, however many
    // are missing. Bytes left over are no error. Without columns, or with types that are not
    // known, a row takes no bytes, so the end of the file cannot stop a loop over 0x7fffffff rows;
    // they would share one empty key, and one record is kept. The cut at 21 bytes falls right
    // after the count of columns.
    const struct {
        const char* what;
        std::string file;
        std::size_t rows;
        bool logged;
    } cases[] = {
        {"whole", rawTable(columns, 2, twoRows), 2, false},
        {"cut within a number", rawTable(columns, 2, twoRows.substr(0, twoRows.size() - 1)), 1, true},
        {"cut between rows", rawTable(columns, 2, twoRows.substr(0, 7)), 1, true},
        {"thousands of millions of rows", rawTable(columns, 0x7fffffff, twoRows), 2, true},
        {"fewer rows than there are", rawTable(columns, 1, twoRows), 1, false},
        {"negative count", rawTable(columns, -1, twoRows), 0, false},
        {"rows without bytes", rawTable({}, 0x7fffffff, ""), 1, false},
        {"rows of unknown types", rawTable({{"Key", "String"}, {"exp", "list"}}, 0x7fffffff, ""), 1, false},
        {"no rows at all", rawTable(columns, 0, "").substr(0, 21), 0, true},
        {"nonsense", "no table", 0, true},
        {"empty", "", 0, false},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        // A new world and an emptied log for each case, so that rows and messages of the case
        // before are not counted.
        ConfigWorld world;
        engine::Log::clearRecent();
        world.setFile(ExplvTemplate::table.file(), test.file);
        EXPECT_EQ(ExplvTemplate::all().size(), test.rows);
        EXPECT_EQ(engine::Log::recent().size(), test.logged ? 1u : 0u);
    }
}

TEST(ConfigTables, FilesAreReadOnceUntilReleaseOrAnotherLanguage)
{
    ConfigWorld world;
    auto* language = ConfigLanguageSetting::instance();
    language->setCurLanguage(0);
    const auto update = [&](int exp) {
        world.setFile(ExplvTemplate::table.file(), writeConfigTable<ExplvTemplate>({{.Key = "1", .exp = exp}}));
    };
    EXPECT_FALSE(ExplvTemplate::find(1));
    update(5);
    EXPECT_FALSE(ExplvTemplate::find(1)) << "a missing file is not asked for again";
    // Taken before the release, so that the two lookups after it may add one read between them.
    const int before = world.reads();
    ConfigTable::releaseAll();
    EXPECT_EQ(ExplvTemplate::get(1).exp, 5);
    EXPECT_EQ(ExplvTemplate::get(1).exp, 5);
    EXPECT_EQ(world.reads(), before + 1);

    update(6);
    // A change of language makes the table be read again. What counts is the language's name: 6
    // and 13 share one, so the last change leaves 7 although the file already says 8.
    language->setCurLanguage(2);
    EXPECT_EQ(ExplvTemplate::get(1).exp, 6);
    update(7);
    language->setCurLanguage(6);
    EXPECT_EQ(ExplvTemplate::get(1).exp, 7);
    update(8);
    language->setCurLanguage(13);
    EXPECT_EQ(ExplvTemplate::get(1).exp, 7) << "both languages have the name Default";
    language->setCurLanguage(0);
}

TEST(ConfigTables, TheLanguageIsThatOfTheDeviceUntilOneIsStored)
{
    const WritableFolder phone;
    auto* language = ConfigLanguageSetting::instance();
    // A stored choice goes before the language of the device, so it has to be removed first. After
    // setCurLanguage(0) the device still says 2, and the stored 0 wins.
    engine::UserDefaults::remove("LanguageType");
    engine::JavaCalls::setDeviceLanguage(2);
    EXPECT_EQ(language->queryUsedLanguage(), 2);
    EXPECT_EQ(language->getCurLanguageName(), "French");
    language->setCurLanguage(0);
    EXPECT_EQ(language->queryUsedLanguage(), 0);
    engine::JavaCalls::setDeviceLanguage(0);
}

// The item catalogue and the server read tables while the main thread releases them after an update.
TEST(ConfigTables, RecordsOutliveReleasesByOtherThreads)
{
    ConfigWorld world;
    std::vector<ItemTemplate> items(500);
    // Names of this length get memory of their own instead of lying inside the string object, so
    // the text of a record has to outlive the release as well.
    for (int i = 0; i < 500; ++i)
        items[i] = {.Key = std::to_string(i), .name = "a name too long to be kept inline", .price1 = i};
    world.set(items);

    std::atomic<bool> stop = false;
    std::vector<std::thread> readers;
    for (int t = 0; t < 4; ++t)
        readers.emplace_back([&] {
            while (!stop) {
                // The reference is held over the whole pass and read at its end, when the table
                // may have been released in between.
                const ItemTemplate& first = ItemTemplate::get(7);
                int sum = 0;
                // The prices add up to 0 + 1 + ... + 499 = 124750. A record that find does not
                // give adds 1, so a failed lookup shows in the same sum.
                for (const ItemTemplate& item : ItemTemplate::all())
                    sum += item.price1 + (ItemTemplate::find(item.price1) ? 0 : 1);
                ASSERT_EQ(sum, 499 * 500 / 2);
                ASSERT_EQ(first.name, "a name too long to be kept inline");
            }
        });
    for (int i = 0; i < 50; ++i) {
        // The lookup after it reads the table again, so the next release has rows to drop while
        // the readers are at work.
        ConfigTable::releaseAll();
        ASSERT_EQ(ItemTemplate::get(3).price1, 3);
    }
    stop = true;
    // The readers hold stop by reference, so they have to end before it goes out of scope.
    for (auto& reader : readers) reader.join();
}

TEST(ConfigTables, CellsOfContentAreChecked)
{
    ConfigTableWriter writer(
        {keyColumn, {"exp", ConfigType::Int}, {"on", ConfigType::Bool}, {"size", ConfigType::Float}});
    // nullopt means that the row was taken. Cells other than the key may be empty.
    EXPECT_EQ(writer.addRow(std::vector<std::string>{"1", "-5", "true", "2.5"}), std::nullopt);
    EXPECT_EQ(writer.addRow(std::vector<std::string>{"2", "", "", ""}), std::nullopt);
    // Cells are checked more strictly than files are read: 3abc counts as 3 in a file, but 5x is
    // refused here. The other rows have too few cells, a number above 2147483647, a word that is
    // no bool and a decimal comma.
    for (const std::vector<std::string>& wrong : {std::vector<std::string>{"3"},
                                                  {"3", "5x", "", ""},
                                                  {"3", "3000000000", "", ""},
                                                  {"3", "", "yes", ""},
                                                  {"3", "", "", "1,5"}})
        EXPECT_TRUE(writer.addRow(wrong)) << testing::PrintToString(wrong);
}

TEST(BytesInputStream, ReadsBigEndianUpToTheLastByte)
{
    // In turn: one byte, two as -1, two as 65535, four as 0x80000001, a text with its length in
    // two bytes and one with its length in four. The last text claims 9 bytes and has one.
    BytesInputStream stream({255, 255, 255, 255, 255, 0x80, 0, 0, 1, 0, 2, 'a', 'b', 0, 0, 0, 1, 'c', 0, 9, 'd'});
    EXPECT_EQ(stream.readByte(), 255);
    EXPECT_EQ(stream.readShort(), -1);
    EXPECT_EQ(stream.readUShort(), 65535);
    EXPECT_EQ(stream.readInt(), -0x7fffffff);
    EXPECT_EQ(stream.readShortString(), "ab");
    EXPECT_EQ(stream.readString(), "c");
    EXPECT_FALSE(stream.ranOut());
    // The two bytes of the length are used up and the d stays. readShort then finds one byte where
    // it needs two and takes none, so readByte still gets it.
    EXPECT_EQ(stream.readShortString(), "") << "longer than what is left";
    EXPECT_TRUE(stream.ranOut());
    EXPECT_EQ(stream.readShort(), 0);
    EXPECT_EQ(stream.readByte(), 'd') << "failed reads leave the bytes to others";
    EXPECT_EQ(stream.readByte(), 0);
}

TEST(BytesInputStream, KnowsTableFiles)
{
    const std::string file = rawTable({}, 0, "");
    const auto* bytes = reinterpret_cast<const unsigned char*>(file.data());
    // The mark ends at byte 19, so 18 bytes are too few to know it by. It also has to stand at its
    // place: seen from one byte further on, it does not count.
    EXPECT_TRUE(BytesInputStream::isBytesStream(bytes, 19));
    EXPECT_FALSE(BytesInputStream::isBytesStream(bytes, 18));
    EXPECT_FALSE(BytesInputStream::isBytesStream(bytes + 1, 19));
}

} // namespace
