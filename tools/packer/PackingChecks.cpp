/*
 * Compares tables, layouts and packed files with each other and collects what doesn't agree.
 * Findings go two ways: complaints_ takes mistakes together with the place to correct, while open_
 * takes notes on work still to do, such as layouts not yet written or rows that nothing names.
 * Several checks only read tables and can run in any order. The others lean on members that must
 * be filled before: mentions_, package_ and layoutNodes_. The rows wanted by the code are also
 * gathered in named_, which the search for unnamed rows reads, so checkRows has to come first.
 */
#include "tools/packer/Packing.h"

#include "config/ActivityType.h"
#include "config/ConfigTable.h"
#include "config/StudioRules.h"
#include "tools/packer/Layout.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <set>
#include <utility>

namespace packer {

namespace {

// All names and numbers in the code: rows whose key is among them may be asked for by it.
std::set<std::string> wordsIn(const std::string& folder)
{
    // The files are read as plain characters, so words in strings and comments count like any
    // others. Every character other than a letter, digit, underscore or colon ends a word, so a
    // key with a dash in it is never found whole.
    std::set<std::string> words;
    // With an error code the iterator doesn't throw when the folder can't be opened; the loop then
    // has nothing to visit and the set stays empty.
    std::error_code error;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, error)) {
        const std::string ending = entry.path().extension();
        if (ending != ".cpp" && ending != ".h") continue;
        std::string word;
        for (const char c : readWhole(entry.path())) {
            // Colons belong to the word, so a::b goes in as one word and counts neither as a nor
            // as b.
            if (std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == ':')
                word += c;
            else if (!word.empty())
                words.insert(std::exchange(word, {}));
        }
    }
    return words;
}

// "2030010711" is eleven o'clock on 7 January.
bool isTime(int time)
{
    // The digits are taken apart from the left: 2030010711 / 1000000 is 2030, / 10000 % 100 is 1,
    // / 100 % 100 is 7, and the last two digits, 11, are the hour.
    const std::chrono::year_month_day day{std::chrono::year(time / 1000000), std::chrono::month(time / 10000 % 100),
                                          std::chrono::day(time / 100 % 100)};
    // day.ok() knows the length of months, so 2030023012 fails for its 30 February. Hours go from
    // 0 to 23; midnight at the end of a day is hour 0 of the next.
    return time / 1000000 >= 2000 && day.ok() && time % 100 < 24;
}

// Columns of such times. What isn't greater than the number here means something else: never, at once, or a level.
constexpr struct {
    const char *table, *column;
    // With 1, the cells 0 and 1 pass unchecked, and so does an empty one, which atoi reads as 0.
    // PackageTemplate needs the larger bound because levels stand in the same column: 120 passes
    // as a level, while 1999010100 lies above the bound and is refused for its year.
    int greatestOther = 1;
} timeColumns[] = {
    {"CompetitionTemplate", "date"},
    {"ActivityViewTemplate", "startTime"},
    {"ActivityChapterTemplate", "StartTime"},
    {"ItemTemplate", "hide"},
    {"ItemTemplate", "startTime"},
    {"LevelRewardTemplate", "StartTime"},
    {"OutfitsTemplate", "StartTime"},
    {"DyeingOutfitsTemplate", "StartTime"},
    {"UpdateTemplate", "StartTime"},
    {"FashionshopSaleTemplate", "startime"},
    {"TokenshopTemplate", "time"},
    {"TokenshopSaleTemplate", "startime"},
    {"EventshopLimitTemplate", "OpenTime"},
    {"PackageTemplate", "StartTime", 1000000000},
};

bool hasPage(ActivityType type)
{
    // The list of pages is included with both macros defined to give just the enum value, so an
    // event type counts whichever of the two it is listed with. The factory isn't needed here and
    // is dropped.
    constexpr ActivityType types[] = {
#define PAGE(type, factory) ActivityType::type,
#define PAGE_OVER_MAP(type) ActivityType::type,
#include "events/ActivityPages.def"
#undef PAGE
    };
    return std::ranges::find(types, type) != std::end(types);
}

} // namespace

bool Packing::rowExists(const Mention& row) const
{
    // A mention may name a column after a dot. "DropTemplate.dropID" is looked up in the table
    // DropTemplate, by going through the cells of dropID; a plain "ItemTemplate" has no dot and is
    // looked up by key.
    const std::size_t dot = row.table.find('.');
    const Table& table = tables_.get(row.table.substr(0, dot));
    if (dot == row.table.npos) return table.find(row.name);
    const std::string column = row.table.substr(dot + 1);
    return std::ranges::any_of(table.rows(),
                               [&](const Table::Row& each) { return table.cell(each, column) == row.name; });
}

void Packing::checkMentions()
{
    // package_ must already hold its layouts and files when this runs, or they would be reported
    // as missing.
    for (const Mention& mention : mentions_) {
        switch (mention.kind) {
        case Mention::Picture: // has a placeholder at least
            break;
        case Mention::Row:
            if (!rowExists(mention)) complaints_.add(mention.place, mention.table + " has no row " + mention.name);
            break;
        case Mention::Layout:
            if (package_.has(mention.name)) break;
            // In a draft a missing layout is work to do; otherwise it is a mistake and is reported
            // at the row that mentions it.
            if (order_.draft)
                open_.push_back("not written: " + mention.name);
            else
                complaints_.add(mention.place, "there is no layout " + mention.name);
            break;
        case Mention::Skeleton:
        case Mention::File: // the game plays without it
            if (!package_.has(mention.name))
                open_.push_back(mention.place.text() + ": there is no file " + mention.name);
            break;
        }
    }
}

// The dyeing studio has room for so many swatches.
void Packing::checkColorGroups()
{
    const Table& colors = tables_.get("DyeingTemplate");
    std::map<std::string, int> sizes;
    // Comparing with exactly one more than the limit reports a group once, at its first surplus
    // row. If the limit were 6, the seventh row would complain and the eighth would stay silent.
    for (const Table::Row& color : colors.rows())
        if (const std::string& group = colors.cell(color, "groupId"); ++sizes[group] == studio_rules::MostColors + 1)
            complaints_.add(color.place, "the group " + group + " has more than " +
                                             std::to_string(studio_rules::MostColors) + " colours");
}

void Packing::checkUpgradeChains()
{
    // Starts once from each row and follows upid until there is no next row or one comes up again.
    const Table& upgrades = tables_.get("UpdateTemplate");
    for (const Table::Row& first : upgrades.rows()) {
        std::set<const Table::Row*> passed;
        // The set makes the walk end even if the circle doesn't contain the start. With A to B, B
        // to C and C to B, the walk from A stops at B.
        const Table::Row* row = &first;
        while (row && passed.insert(row).second) row = upgrades.find(upgrades.cell(*row, "upid"));
        // Only rows on the circle itself come back to their start. In the example B and C are
        // reported, but not A, which merely leads there.
        if (row == &first)
            complaints_.add(first.place, "the upgrades of " + upgrades.cell(first, "Key") + " go in a circle");
    }
}

void Packing::checkOrders()
{
    const Table& orders = tables_.get("LimitOrderTemplate");
    for (const Table::Row& order : orders.rows()) {
        // An empty cell and 0 both count as not set, since atoi gives 0 for either.
        const auto isSet = [&](const char* column) { return std::atoi(orders.cell(order, column).c_str()) != 0; };
        if (isSet("Cloth1Num") && isSet("Cloth2Num") && isSet("Cloth3Num"))
            complaints_.add(order.place, "the page of the orders has room for two kinds of clothes");
    }
}

void Packing::checkTimes()
{
    for (const auto& [name, column, greatestOther] : timeColumns) {
        const Table& table = tables_.get(name);
        // The number decides whether a cell is checked, but the complaint shows the cell's own
        // text, so that it can be found in the table.
        for (const Table::Row& row : table.rows())
            if (const int time = std::atoi(table.cell(row, column).c_str()); time > greatestOther && !isTime(time))
                complainAboutTime(row.place, table.cell(row, column));
    }
}

void Packing::complainAboutTime(const Place& place, const std::string& text)
{
    complaints_.add(place, "'" + text + "' is no time: year, month, day and hour, as 2030010711");
}

void Packing::checkEvents()
{
    // The values of OpenType that give StartTime its meaning: with 1 it is a time, with 2 the key
    // of a level. Other values leave it unchecked.
    enum { ByCalendar = 1, ByLevel = 2 };
    enum { Listed = 1 };
    std::set<std::string> tags;
    // Tags aren't listed anywhere by themselves: a tag exists if some piece of clothing carries it
    // in one of these columns. They are gathered once, before the loop over the events.
    const Table& clothes = tables_.get("DressTemplate");
    for (const Table::Row& piece : clothes.rows())
        for (const char* column : {"style1", "style2", "style3", "Material1", "Material2", "color1", "color2", "color3",
                                   "part1", "part2", "event"})
            tags.insert(clothes.cell(piece, column));
    // Empty cells went into the set as well. If they stayed, an event with an empty Para would
    // seem to have matching clothes.
    tags.erase("");

    const Table &events = tables_.get("ActivityTemplate"), &packages = tables_.get("PackageTemplate");
    for (const Table::Row& event : events.rows()) {
        const auto number = [&](const char* column) { return std::atoi(events.cell(event, column).c_str()); };
        const std::string &start = events.cell(event, "StartTime"), &tag = events.cell(event, "Para");
        const int opening = number("OpenType");
        // Stricter than checkTimes: no small numbers are let through, so an event that opens by
        // calendar with 0 as its StartTime is reported.
        if (opening == ByCalendar && !isTime(number("StartTime"))) complainAboutTime(event.place, start);
        if (opening == ByLevel && !tables_.get("LevelScoreTemplate").find(start))
            complaints_.add(event.place, "LevelScoreTemplate has no row " + start);
        const ActivityType type{number("ActivityType")};
        // The type is checked only for events shown in the list; others may do without a page.
        if (number("DisplayType") == Listed && !hasPage(type))
            complaints_.add(event.place, "the event list has no page for the type " + std::to_string(int(type)));
        if (type == ActivityType::ClothesPoints && !tags.contains(tag))
            complaints_.add(event.place, "no piece of clothing has the tag '" + tag + "'");
        // How often a package without a limit was bought is forgotten, and with it who has the pass.
        const Table::Row* pass = packages.find(tag);
        // The missing row has to be tested first, because the second half reads a cell of it. An
        // empty LimitType counts as 0, which means no limit.
        if (type == ActivityType::PassAward && (!pass || std::atoi(packages.cell(*pass, "LimitType").c_str()) == 0))
            complaints_.add(event.place, "the pass '" + tag + "' is no package with a limit");
    }
}

// Two features that take the same number would mix what they give.
void Packing::checkDrops()
{
    const Table& drops = tables_.get("DropTemplate");
    std::map<std::string, const Place*> places;
    for (const Table::Row& drop : drops.rows()) {
        const std::string& group = drops.cell(drop, "dropID");
        // try_emplace leaves an existing entry alone, so the place stays that of the first row
        // with this group. The pointers lead into the table's rows, which don't change meanwhile.
        const Place* first = places.try_emplace(group, &drop.place).first->second;
        // Several rows of one file may share a group, as a group consists of all its rows. If
        // a.tsv has the group 501 twice, that is fine; a row with 501 in b.tsv is reported with
        // the place in a.tsv.
        if (first->file != drop.place.file)
            complaints_.add(drop.place, "the group " + group + " is taken by " + first->text());
    }
}

// "Where to get it" sends players to these packages.
void Packing::checkWaysToPackages()
{
    // Packages have the columns ItemId1 to ItemId20. If the table gets more, this number must grow
    // too, or items in the new columns would be reported as not held.
    constexpr int MostItems = 20;
    const Table &ways = tables_.get("ItemAccessTemplate"), &packages = tables_.get("PackageTemplate");
    // An unknown package holds nothing, so a wrong package key ends in the same complaint as a
    // missing item.
    const auto holds = [&](const std::string& package, const std::string& item) {
        const Table::Row* row = packages.find(package);
        for (int i = 1; row && i <= MostItems; ++i)
            if (packages.cell(*row, "ItemId" + std::to_string(i)) == item) return true;
        return false;
    };
    for (const Table::Row& way : ways.rows())
        for (const std::string& package : split(ways.cell(way, "iapGiftPkg"), ';'))
            if (const std::string& item = ways.cell(way, "Key"); !package.empty() && !holds(package, item))
                complaints_.add(way.place, "the package " + package + " doesn't hold " + item);
}

void Packing::checkNodes()
{
    for (const Sheet::Row& row : sources_.sheet("wanted/nodes.tsv", complaints_).rows) {
        // Must come before the cells are used, as the code below reads all three of them.
        if (row.cells.size() != 3) {
            complaints_.add(row.place, "the columns are: layout, kind, nodes");
            continue;
        }
        const std::string path = row.cells[0] + ".json", &kind = row.cells[1];
        const auto layout = layoutNodes_.find(path);
        if (layout == layoutNodes_.end()) {
            open_.push_back("not written: " + path);
            continue;
        }
        // Complaints about nodes point to the source of the layout, where the node has to be
        // added, and not to the row that wants it.
        const Place place = sources_.place("layouts/" + row.cells[0] + ".layout");
        for (const std::string& name : split(row.cells[2], ' ')) {
            // The first of a name is the one that the code finds.
            const auto node = std::ranges::find(layout->second, name, &std::pair<std::string, std::string>::first);
            // An empty kind in the row asks only that the node exists; otherwise its type must
            // also answer a lookup for that kind.
            if (node == layout->second.end())
                complaints_.add(place, "the node " + name + " is missing");
            else if (!kind.empty() && !answersLookup(kind, node->second))
                complaints_.add(place, "the node " + name + " is a " + node->second + " and should be a " + kind);
        }
    }
}

// Rows that the code asks for by number or name.
void Packing::checkRows()
{
    for (const Sheet::Row& row : sources_.sheet("wanted/rows.tsv", complaints_).rows) {
        // Unknown table names are sorted out here, before tables_ is asked for them.
        if (row.cells.size() != 2 || !ConfigTable::named(row.cells[0])) {
            complaints_.add(row.place, "the columns are: table, keys");
            continue;
        }
        for (const std::string& key : keysOf(row.cells[1])) {
            if (!tables_.get(row.cells[0]).find(key)) open_.push_back("no row: " + row.cells[0] + " " + key);
            // Remembered even if the row is missing, so that listUnnamedRows knows which rows are
            // wanted.
            named_.emplace(row.cells[0], key);
        }
    }
}

void Packing::listUnnamedRows()
{
    // Without a folder of code nearly every row would look unnamed, so nothing is listed.
    if (order_.code.empty()) return;
    const std::set<std::string> code = wordsIn(order_.code);
    // Rows named by other tables count as used too. They join those that checkRows has put here.
    for (const Mention& mention : mentions_)
        if (mention.kind == Mention::Row) named_.emplace(mention.table, mention.name);
    for (const char* name : {"TextTemplate", "UILabelTemplate", "ButtonTemplate", "PopupTemplate", "SoundTemplate"}) {
        const Table& table = tables_.get(name);
        for (const Table::Row& row : table.rows()) {
            const std::string& key = table.cell(row, "Key");
            if (!table.cell(row, "para").empty()) continue; // found by that name
            // The code is searched for the key alone, without its table. A key such as 12
            // therefore counts as named as soon as the number 12 stands by itself anywhere in the
            // code.
            if (!code.contains(key) && !named_.contains({name, key}))
                open_.push_back(row.place.text() + ": nothing names " + name + " " + key);
        }
    }
}

} // namespace packer
