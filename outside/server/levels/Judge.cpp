/*
 * Scores an outfit against a level's tables and decides whether it passes. judge adds up the
 * points per parameter, then looks for missing clothes, then for the first unmet condition; an
 * outfit that gets past both checks is ranked by its total, and a failed one keeps its points but
 * stays at F. The item test behind level conditions also serves contests: countsFor rewrites a
 * contest requirement as a level condition and hands it on. Fail reasons are built here as
 * finished JSON text.
 */
#include "outside/server/levels/Judge.h"

#include "config/LevelRules.h"
#include "config/tables/Contests.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "engine/core/Lookup.h"
#include "outside/server/Rules.h"
#include "outside/server/Unlocks.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <set>
#include <vector>

namespace outside {

namespace {

// An item's slot is its id divided by 10000, which countsFor relies on: 320000 / 10000 is 32, the
// dress.
enum Slot { Dress = 32, Top = 33, Bottom = 34 };
constexpr int noDress = 320000, noTop = 330000, noBottom = 340000;
// Everybody has these.
constexpr std::array common{310001, noDress, noTop, noBottom, 510001};

// Below this, a number in a limit's part list is a slot; from here on it is the key of a
// LevelTagTemplate row.
constexpr int firstGroup = 200;

template <class List, class Value>
bool holds(const List& list, const Value& value)
{
    return std::ranges::find(list, value) != std::ranges::end(list);
}

// A factor that a table leaves empty changes nothing.
double factor(float rate) { return rate > 0 ? rate : 1; }

// The rates multiply: an item with two matching styles at 1.5 and 2 gets 3. Each style takes the
// rate of the first level tag it equals.
double styleFactor(const DressTemplate& item, const LevelScoreTemplate& level)
{
    double result = 1;
    for (const std::string_view style :
         {std::string_view(item.style1), std::string_view(item.style2), std::string_view(item.style3)}) {
        // A level may have empty tags too, and an empty style would match one of them and take its
        // rate.
        if (style.empty()) continue;
        if (style == level.tag1)
            result *= factor(level.tagrate1);
        else if (style == level.tag2)
            result *= factor(level.tagrate2);
        else if (style == level.tag3)
            result *= factor(level.tagrate3);
    }
    return result;
}

// The sum over the worn items stays unrounded until the end: 10.4 and 10.4 make 21, not 20. An
// item with 100 points, a style factor of 1.5 and a main rate of 2 brings 300.
void countPoints(Verdict& verdict, const Outfit& outfit, const LevelScoreTemplate& level)
{
    const std::pair<std::string_view, double> parameters[] = {{level.mainpara1, factor(level.mainrate1)},
                                                              {level.mainpara2, factor(level.mainrate2)},
                                                              {level.subpara1, 1},
                                                              {level.subpara2, 1},
                                                              {level.subpara3, 1}};
    for (const auto& [parameter, rate] : parameters) {
        // Both an empty text and "0" mark an unused parameter.
        if (parameter.empty() || parameter == "0") continue;
        double points = 0;
        for (const auto& [slot, id] : outfit.worn)
            if (const auto* item = DressTemplate::find(id))
                points += pointsOf(*item, parameter) * styleFactor(*item, level);
        const int rounded = static_cast<int>(std::lround(points * rate));
        verdict.points[std::string(parameter)] = rounded;
        verdict.total += rounded;
    }
}

// Thresholds are inclusive and tried from the top. A total below Cscore gives F without a fail
// reason.
int rankOf(int total, const LevelScoreTemplate& level)
{
    if (total >= level.Sscore) return S;
    if (total >= level.Ascore) return A;
    if (total >= level.Bscore) return B;
    return total >= level.Cscore ? C : F;
}

// Why nobody could go out like that; empty for a full outfit.
std::string missingClothes(const Outfit& outfit)
{
    // A slot with 0 in it is as bare as one with a no-clothes id.
    const auto wears = [&](int slot) {
        const int item = engine::valueOr(outfit.worn, slot);
        return item != 0 && !isNoClothing(item);
    };
    if (wears(Dress) || (wears(Top) && wears(Bottom))) return {};
    // One missing piece is sent as a number, two as a list. With only a top on, the missing part
    // is 34.
    if (wears(Top)) return R"({"rs":1,"part":34})";
    if (wears(Bottom)) return R"({"rs":1,"part":33})";
    return R"({"rs":2,"part":[33,34]})";
}

// Groups are named by a number from 200 on. Their members are item types or colours.
bool isInGroup(const DressTemplate& item, int type, std::string_view group)
{
    const auto* row = LevelTagTemplate::find(group);
    // An unknown group has no members, so a condition that names one can't be met.
    if (!row) return false;
    // The run holds text, so the number is compared as text. The temporary string lives until the
    // whole return expression is done, which keeps the view valid.
    if (row->typeId == 1) return holds(row->tagRun(), std::string_view(std::to_string(type)));
    if (row->typeId != 2) return false;
    return std::ranges::any_of(std::array{&item.color1, &item.color2, &item.color3}, [&](const std::string* color) {
        // Unused colour fields are empty and must not match an empty entry of the run.
        return !color->empty() && holds(row->tagRun(), *color);
    });
}

// The slots that count for a level's requirements.
std::set<int> countingSlots(const LevelLimitTemplate* limit)
{
    std::set<int> all, listed;
    for (int slot = firstSlot; slot <= lastSlot; ++slot) all.insert(slot);
    // Without a limit row, or with type 0, every slot counts.
    if (!limit || limit->LimitType == 0) return all;
    for (const int part : limit->partRun()) {
        if (part < firstGroup) {
            listed.insert(part);
        } else if (const auto* group = LevelTagTemplate::find(part); group && group->typeId == 1) {
            // A group of types stands for all its slots. A colour group names no slots and is
            // passed over.
            for (const std::string_view type : group->tagRun()) listed.insert(leadingInt(type));
        }
    }
    // Type 2 lets only the listed slots count, any other type all but those. With 33 and 34
    // listed, type 2 leaves just these two, and type 1 everything else.
    if (limit->LimitType == 2) return listed;
    for (const int slot : listed) all.erase(slot);
    return all;
}

// Every filled field must hold, and an empty one asks for nothing.
bool meets(const DressTemplate& item, int type, const LevelConditionTemplate& condition)
{
    // Order doesn't matter: a wanted tag1 may be the item's style3.
    const auto hasAll = [](std::initializer_list<std::string_view> wanted,
                           std::initializer_list<std::string_view> owned) {
        return std::ranges::all_of(wanted, [&](std::string_view one) { return one.empty() || holds(owned, one); });
    };
    // A part in the slot range must be the item's own type. A number in neither range restricts
    // nothing.
    if (condition.part >= firstSlot && condition.part <= lastSlot && condition.part != type) return false;
    if (condition.part >= firstGroup && !isInGroup(item, type, std::to_string(condition.part))) return false;
    // Text that is no style parameter yields 0 points and so rules out every item.
    for (const std::string& parameter : {condition.para1, condition.para2})
        if (!parameter.empty() && pointsOf(item, parameter) <= 0) return false;
    for (const std::string& color : {condition.color1, condition.color2}) {
        if (color.empty()) continue;
        // Digits alone name a group, anything else is a colour itself. all_of is true for empty
        // text, so the empty check has to come first. isdigit needs the unsigned char, as negative
        // values are undefined for it.
        const bool isGroup = std::ranges::all_of(color, [](unsigned char letter) { return std::isdigit(letter); });
        if (isGroup ? !isInGroup(item, type, color) : !hasAll({color}, {item.color1, item.color2, item.color3}))
            return false;
    }
    return hasAll({condition.tag1, condition.tag2, condition.tag3}, {item.style1, item.style2, item.style3}) &&
           hasAll({condition.Material1, condition.Material2}, {item.Material1, item.Material2}) &&
           hasAll({condition.type1, condition.type2}, {item.part1, item.part2});
}

// The first case that fits wins, so a condition with both a style and a parameter reports the
// style. Part 33 with para1 "A1" alone gives rs 6 and "A1": 33.
std::string reasonOf(const LevelConditionTemplate& condition)
{
    const bool namesType = condition.part >= firstSlot && condition.part <= lastSlot;
    JsonObject reason;
    if (namesType && !condition.tag1.empty()) {
        reason("rs", 5);
        reason(condition.tag1, condition.part);
    } else if (namesType && !condition.para1.empty()) {
        reason("rs", 6);
        reason(condition.para1, condition.part);
    } else if (!condition.tag1.empty()) {
        reason("rs", 4);
        reason("style", condition.tag1);
        reason("num", condition.num);
    } else {
        reason("rs", 3);
    }
    return toJson(reason);
}

// The first requirement of the level that the outfit doesn't meet.
std::string missedRequirement(const Outfit& outfit, int level, int64_t now)
{
    std::vector<const LevelConditionTemplate*> conditions;
    for (const LevelConditionTemplate& condition : LevelConditionTemplate::all())
        if (condition.CompetitionId == level) conditions.push_back(&condition);
    if (conditions.empty()) return {};

    const auto* limit = LevelLimitTemplate::find(level);
    const std::set<int> slots = countingSlots(limit);
    for (const LevelConditionTemplate* condition : conditions) {
        int met = 0;
        for (const auto& [slot, id] : outfit.worn) {
            const auto* item = DressTemplate::find(id);
            // What is skipped here doesn't help with requirements, though countPoints still adds
            // the points of any item that has a row.
            if (!item || isNoClothing(id) || !slots.contains(slot) || !isShown(id, now)) continue;
            // Pieces on this list may be worn without being owned, see ownedPart, but don't count
            // towards a condition.
            if (limit && holds(limit->dressRun(), id)) continue;
            // A dress takes the place of a top and a bottom, so a dress and one more piece meet a
            // num of 3.
            if (meets(*item, slot, *condition)) met += slot == Dress ? 2 : 1;
        }
        if (met < condition->num) return reasonOf(*condition);
    }
    return {};
}

} // namespace

bool isNoClothing(int item) { return item == noDress || item == noTop || item == noBottom; }
bool isEverybodys(int item) { return holds(common, item); }
bool isWhole(const Outfit& outfit) { return missingClothes(outfit).empty(); }

bool hasTooManyAccessories(const Outfit& outfit)
{
    // Slots are counted whatever they hold, and exactly MostAccessories is still allowed.
    return std::ranges::count_if(outfit.worn, [](const auto& worn) {
               return level_rules::isAccessorySlot(worn.first);
           }) > level_rules::MostAccessories;
}

bool isStyleParameter(std::string_view code)
{
    return code.size() == 2 && code[0] >= 'A' && code[0] <= 'E' && (code[1] == '1' || code[1] == '2');
}

// Of each pair of opposite parameters an item has one: the first if it has any of it.
int pointsOf(const DressTemplate& item, std::string_view parameter)
{
    const std::array<std::array<int, 2>, 5> pairs{{{item.paraA1, item.paraA2},
                                                   {item.paraB1, item.paraB2},
                                                   {item.paraC1, item.paraC2},
                                                   {item.paraD1, item.paraD2},
                                                   {item.paraE1, item.paraE2}}};
    // This must come before the lookup, as other letters would index outside the array.
    if (!isStyleParameter(parameter)) return 0;
    const auto [first, second] = pairs[parameter[0] - 'A'];
    // With 30 in A1 and 50 in A2, "A1" gives 30 and "A2" gives 0. With 0 in A1, "A2" gives 50.
    if (parameter[1] == '1') return std::max(first, 0);
    return first >= 1 ? 0 : second;
}

bool hasTag(const DressTemplate& item, std::string_view tag)
{
    const std::array tags{&item.style1, &item.style2, &item.style3, &item.color1,    &item.color2,
                          &item.color3, &item.part1,  &item.part2,  &item.Material1, &item.Material2};
    // Items have empty fields, so an empty tag would match nearly anything if it weren't refused.
    return !tag.empty() && std::ranges::any_of(tags, [tag](const std::string* own) { return *own == tag; });
}

bool countsFor(int item, const CompetitionLimitTemplate& requirement, int64_t now)
{
    const DressTemplate* piece = DressTemplate::find(item);
    if (!piece || isNoClothing(item) || !isShown(item, now)) return false;
    // A level condition has no field for the event, so it is compared here.
    if (!requirement.Event.empty() && requirement.Event != piece->event) return false;
    LevelConditionTemplate condition;
    condition.part = requirement.part, condition.para1 = requirement.para, condition.tag1 = requirement.tag;
    condition.type1 = requirement.type, condition.color1 = requirement.color,
    condition.Material1 = requirement.Material;
    return meets(*piece, item / 10000, condition);
}

bool meets(const Outfit& outfit, const CompetitionLimitTemplate& requirement, int64_t now)
{
    int met = 0;
    for (const auto& [slot, item] : outfit.worn)
        if (countsFor(item, requirement, now)) met += slot == Dress ? 2 : 1;
    return met >= requirement.num;
}

Outfit ownedPart(const Outfit& outfit, const Player& player, int level)
{
    const auto* limit = LevelLimitTemplate::find(level);
    Outfit result = outfit;
    // Taking a piece off can leave the outfit incomplete, which judge then reports as missing
    // clothes.
    std::erase_if(result.worn, [&](const auto& entry) {
        const int item = entry.second;
        return !player.owns(item) && !holds(common, item) && !(limit && holds(limit->dressRun(), item));
    });
    return result;
}

Verdict judge(const Outfit& outfit, int level, int64_t now)
{
    Verdict verdict;
    const LevelScoreTemplate& score = LevelScoreTemplate::get(level);
    countPoints(verdict, outfit, score);
    verdict.failReason = missingClothes(outfit);
    if (verdict.failReason.empty()) verdict.failReason = missedRequirement(outfit, level, now);
    // The rank is F from the start and stays so whenever a reason was found.
    if (verdict.failReason.empty()) verdict.rank = rankOf(verdict.total, score);
    return verdict;
}

} // namespace outside
