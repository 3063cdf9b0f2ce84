// Playing levels: what it costs, what the judges say, what the player gets.
#include "config/tables/Levels.h"
#include "config/LevelRules.h"
#include "config/StoryRules.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "config/tables/Outfits.h"
#include "config/tables/Shops.h"
#include "engine/core/Lookup.h"
#include "outside/server/Drops.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/Unlocks.h"
#include "outside/server/levels/Judge.h"
#include "outside/server/levels/Levels.h"
#include "outside/server/shops/Purchases.h"
#include "outside/server/shops/Store.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace outside {

namespace {

// The codes of clearing and sweeping. buyPlays and askForChapter share Failed or none of these and
// give 1 and 2 meanings of their own.
enum { Done = 0, NoPlaysLeft = 1, TooTired = 2, Failed = 9 };

// The maximum at level 1; gainExperience adds the bonus of each level passed.
constexpr int firstStaminaMaximum = 30;
constexpr int mostSweeps = 100;

// None for any text that is no rank letter.
std::optional<int> rankOf(std::string_view letter)
{
    // The letters stand from worst to best and their places make the rank numbers: "S" is at 4 and
    // gives 50. The results are compared with the rank constants directly, so the two must agree.
    // Without the length check, "CB" would be found as well.
    constexpr std::string_view letters = "FCBAS";
    const std::size_t place = letter.size() == 1 ? letters.find(letter) : std::string_view::npos;
    if (place == std::string_view::npos) return std::nullopt;
    return static_cast<int>(place + 1) * 10;
}

int goldFor(int rank, const LevelRewardTemplate& rewards)
{
    switch (rank) {
    case S:
        return rewards.Sgold;
    case A:
        return rewards.Agold;
    case B:
        return rewards.Bgold;
    case C:
        return rewards.Cgold;
    default:
        return rewards.Fgold;
    }
}

Items drawDrops(World& world, int rank, const LevelRewardTemplate& rewards, int64_t now)
{
    // The columns named "drop" hold the chance and those named "rate" the lowest rank letter. With
    // a chance of 2500 a draw of 2499 wins and 2500 doesn't. An unreadable letter means no drop,
    // and nothing is drawn when the rank is too low.
    const auto drops = [&](int chance, std::string_view lowestRank) {
        const auto lowest = rankOf(lowestRank);
        return lowest && rank >= *lowest && world.draw(10000) < chance;
    };
    const int64_t start = secondsOf(rewards.StartTime);
    // OpenTime is in hours and both ends of the window count. Without a start time the item is
    // offered at any time. The LL keeps the product from overflowing an int.
    const bool thirdIsOffered = rewards.StartTime <= 0 || (now >= start && now <= start + rewards.OpenTime * 3600LL);

    Items items;
    const auto add = [&](std::string_view id) {
        // An id that isn't a positive number adds nothing, and the same id twice adds up.
        if (const int item = leadingInt(id); item > 0) ++items[item];
    };
    if (drops(rewards.Item1drop, rewards.Item1rate)) add(rewards.Item1id);
    if (drops(rewards.Item2drop, rewards.Item2rate)) add(rewards.Item2id);
    if (thirdIsOffered && drops(rewards.Item3drop, rewards.Item3rate)) add(rewards.Item3id);
    if (rewards.Package1id > 0 && drops(rewards.Package1drop, rewards.Package1rate))
        drawFromGroup(world, rewards.Package1id, items);
    if (rewards.Package2id > 0 && drops(rewards.Package2drop, rewards.Package2rate))
        drawFromGroup(world, rewards.Package2id, items);
    return items;
}

// A piece that she has as often as she may isn't won once more.
void leaveOutFullPieces(const Player& player, Items& items)
{
    // An entry stays or goes as a whole; its count isn't cut down to the room that is left. Items
    // that aren't clothes pass.
    std::erase_if(items, [&](const auto& item) {
        return isClothing(item.first) && !hasRoomFor(player, item.first, item.second);
    });
}

// Adds experience; what comes with new levels joins the items.
void gainExperience(Call& call, int experience, Items& items)
{
    Player& player = call.player();
    // The loop below reads the new experience, so it has to be added first.
    player.change(Experience, experience, call.now);
    call.reply("exp", experience);

    // The level is worked out anew from level 1, as each row holds only its own step. With steps
    // of 100 and 150 and 120 experience, the first step is passed and the second, at 250, is not:
    // level 2.
    int level = 1, needed = 0, staminaMaximum = firstStaminaMaximum;
    for (; const auto* row = ExplvTemplate::find(level); ++level) {
        needed += row->exp;
        // The last row ends the climb, so the level can't pass the end of the table.
        if (row->exp <= 0 || player.count(Experience) < needed || !ExplvTemplate::find(level + 1)) break;
        staminaMaximum += row->energyBonus;
    }
    const int former = player.count(PlayerLevel);
    // A level once reached isn't taken back, even if the table now asks for more.
    if (level <= former) return;
    player.change(PlayerLevel, level - former, call.now);
    count(call, Task::PlayerLevels, level - former);
    // The maximum is set to the computed value by adding the difference.
    player.change(StaminaMaximum, staminaMaximum - player.count(StaminaMaximum), call.now);
    call.reply("stamina_max", staminaMaximum);
    // A jump over several levels brings the gifts of each: from 3 to 5, those of 4 and 5.
    for (int reached = former + 1; reached <= level; ++reached)
        if (const Items* gifts = engine::lookUp(call.gifts.levels, reached)) add(items, *gifts);
}

// A better rank counts before a higher score, so that a cleared level stays cleared.
void keepBest(Player& player, int level, const Verdict& verdict, const Outfit& outfit, int64_t now)
{
    // try_emplace leaves an existing record alone, so isFirst tells whether the level was ever
    // recorded.
    const auto [found, isFirst] = player.levels.try_emplace(level, LevelRecord{verdict.total, verdict.rank});
    LevelRecord& best = found->second;
    const int formerRank = isFirst ? 0 : best.rank;
    if (isFirst || verdict.rank > best.rank || (verdict.rank == best.rank && verdict.total > best.score)) {
        // The score is the highest so far, even from a run of lower rank: an F with 9000 followed
        // by a C with 5000 is kept as 9000 and C. The outfit is that of the C.
        best = {.score = std::max(best.score, verdict.total), .rank = verdict.rank};
        player.bestOutfits[level] = outfit;
    }

    // The kept rank never falls, so this happens once per level.
    if (formerRank <= F && best.rank > F) openWithLevel(player, level, now);

    const auto& rewards = LevelRewardTemplate::get(level);
    // Without a readable letter, C is enough for the presents.
    const int needed = rankOf(rewards.Onetime2rate).value_or(C);
    const bool hasReward = leadingInt(rewards.Onetime1id) > 0 || leadingInt(rewards.Onetime2id) > 0;
    // The level is marked only as the rank crosses the needed one, so a claimed present doesn't
    // come back with the next good run.
    if (hasReward && formerRank < needed && best.rank >= needed) player.waitingRewards.insert(level);
}

// C, B, A and S give 1, 2, 2.5 and 3 stars.
int starsIn(const Player& player, int chapter)
{
    // Counting in halves keeps to whole numbers. An A and a C make 7 halves, and the odd half is
    // dropped: 3 stars.
    int halves = 0;
    for (const auto& [level, record] : player.levels) {
        // A level's number is its chapter times 100 plus its place, so 305 is in chapter 3.
        if (level / 100 != chapter) continue;
        halves += record.rank == S ? 6 : record.rank == A ? 5 : record.rank == B ? 4 : record.rank == C ? 2 : 0;
    }
    return halves / 2;
}

bool isGoalMet(const Player& player, int chapter, std::string_view kind, int target)
{
    if (kind == "starcollect") return starsIn(player, chapter) >= target;
    // Entries are counted, not copies: ten of one dress are one.
    if (kind == "clothnum")
        return std::ranges::count_if(player.items, [](const auto& item) { return isClothing(item.first); }) >= target;
    // For "suitcollect" the target is the outfit's id. An empty or unknown kind counts as met.
    return kind != "suitcollect" || isCollected(player, OutfitsTemplate::get(target));
}

bool isMainLineFinished(const Player& player, int chapter)
{
    const ChapterTemplate* config = ChapterTemplate::find(chapter);
    // The main line ends just before the first side level: with FirstSubline 10, chapter 3 is
    // finished by clearing 309.
    return config && isCleared(player, chapter * 100 + config->FirstSubline - 1);
}

// Of two goals of a kind only the first counts.
bool areGoalsMet(const Player& player, int chapter)
{
    const ChapterTemplate& config = ChapterTemplate::get(chapter);
    return isGoalMet(player, chapter, config.targetType, config.targetPara) &&
           (config.targetType2 == config.targetType ||
            isGoalMet(player, chapter, config.targetType2, config.targetPara2));
}

bool isChapterOpen(const Player& player, int chapter)
{
    // An advanced chapter also needs the main line of the chapter with the same last two digits;
    // for 103 that is chapter 3.
    if (isAdvancedLevel(chapter * 100 + 1) &&
        !(isCleared(player, level_rules::opensAdvancedChapters()) && isMainLineFinished(player, chapter % 100)))
        return false;
    // The first chapter of each hundred has none before it. areGoalsMet fetches the former
    // chapter's row, so isMainLineFinished, which checks that it exists, goes first.
    return chapter % 100 == 1 || (isMainLineFinished(player, chapter - 1) && areGoalsMet(player, chapter - 1));
}

bool isOpenInEvent(const Player& player, int level, int64_t now)
{
    const auto* chapter = ActivityChapterTemplate::find(level / 100);
    if (!chapter || level % 100 > chapter->levelcount) return false;
    const int before = story_rules::forerunnerOf(level);
    // The event and the chapter within it can start at different times, and both must have begun.
    // A forerunner of 0 means that none is needed.
    return isEventOpen(player, chapter->activityId, now) && secondsOf(chapter->StartTime) <= now &&
           (before == 0 || isCleared(player, before));
}

// What she has played once stays open.
bool isOpenOnMap(const Player& player, int level)
{
    const int serial = level % 100;
    if (player.levels.contains(level)) return true;
    const ChapterTemplate* chapter = ChapterTemplate::find(level / 100);
    if (!chapter || chapter->access <= 0) return false;
    if (serial == 1) return isChapterOpen(player, level / 100);
    if (serial != chapter->FirstSubline) return isCleared(player, level - 1);
    // The first side level doesn't ask for the level before it, but for the one in sublineStart
    // and enough S ranks within the chapter.
    const auto perfect = std::ranges::count_if(
        player.levels, [&](const auto& other) { return other.first / 100 == level / 100 && other.second.rank == S; });
    return isCleared(player, chapter->sublineStart) && perfect >= chapter->sublinePara;
}

// 0 when the level may be played so many times now, else the refusal.
int refusal(const Player& player, int level, int times)
{
    const auto* config = LevelScoreTemplate::find(level);
    // The themes of the makeover are scored like levels, but played in their event.
    if (!config || ChangeTemplate::find(level)) return Failed;
    // No value means no limit on plays; falling back to times then lets the check pass.
    if (playsLeft(player, level).value_or(times) < times) return NoPlaysLeft;
    return player.count(Stamina) < config->energyConsume * times ? TooTired : Done;
}

void payStamina(Call& call, int level, int times)
{
    // Nothing here checks that she has enough, so refusal must have passed before.
    const int cost = LevelScoreTemplate::get(level).energyConsume * times;
    call.player().change(Stamina, -cost, call.now);
    call.reply("stacost", cost);
}

int clearStage(Call& call)
{
    const int level = call.number("stage");
    Player& player = call.player();
    // A test that has written the result needn't walk the way there.
    const auto* scripts = engine::lookUp(call.world.scripts, level);
    if ((!scripts || scripts->empty()) && !isReached(player, level, call.now)) return Failed;
    if (const int code = refusal(player, level, 1)) return code;

    // This stripped outfit is both judged and remembered as the best one, so a piece she lacks
    // gets into neither.
    const Outfit outfit = ownedPart(call.outfit(), player, level);
    const auto& rewards = LevelRewardTemplate::get(level);
    Verdict verdict;
    Items items;
    int diamonds = 0;
    // A written result replaces both the judging and the draws.
    if (auto script = call.world.takeScript(level)) {
        verdict = {.total = script->total, .points = {}, .rank = script->rank, .failReason = script->failReason};
        items = script->items;
        diamonds = script->diamonds;
    } else if (isStoryOnly(level)) {
        // There is nothing to judge in a story, so it counts as an S with a total of 0.
        verdict.rank = S;
        items = drawDrops(call.world, S, rewards, call.now);
    } else {
        verdict = judge(outfit, level, call.now);
        items = drawDrops(call.world, verdict.rank, rewards, call.now);
    }

    // A failed try costs stamina but none of the plays.
    if (verdict.rank != F) usePlays(player, level, 1);
    // keepBest overwrites the record, so the former rank has to be read before it.
    const int formerRank = engine::valueOr(player.levels, level).rank;
    // What a first clear opens counts all of that clear, its stamina too.
    keepBest(player, level, verdict, outfit, call.now);
    // No screen could claim the present of an event's story.
    if (isEventLevel(level) && isStoryOnly(level) && player.waitingRewards.erase(level)) add(items, presentOf(level));
    payStamina(call, level, 1);
    if (formerRank <= F && verdict.rank > F) handOutTimedGifts(call, level);
    countLevel(call, {.level = level, .rank = verdict.rank, .formerRank = formerRank});
    payVerdict(call, verdict, rewards, items, diamonds);
    return Done;
}

// Clears a level again, several times at once, as the player did it best.
int sweepStage(Call& call)
{
    const int level = call.number("stage"), times = call.number("num");
    Player& player = call.player();
    const int rank = engine::valueOr(player.levels, level).rank;
    // Besides capping the work, the range keeps a negative number from turning the cost into a
    // gain.
    if (times < 1 || times > mostSweeps || rank < A || !isReached(player, level, call.now)) return Failed;
    if (const int code = refusal(player, level, times)) return code;

    const auto& rewards = LevelRewardTemplate::get(level);
    std::vector<Items> clears;
    for (int i = 0; i < times; ++i) clears.push_back(drawDrops(call.world, rank, rewards, call.now));

    payStamina(call, level, times);
    usePlays(player, level, times);
    countLevel(call, {.level = level, .rank = rank, .formerRank = rank, .times = times});
    player.change(Gold, goldFor(rank, rewards) * times, call.now);
    // Level gifts join the last clear, which exists since times is at least 1.
    gainExperience(call, rewards.expReward * times, clears.back());
    Items all;
    for (Items& clear : clears) {
        // Room is checked anew before each clear is given, as the one before may have filled it:
        // if one more copy fits and two clears drop it, only the first counts.
        leaveOutFullPieces(player, clear);
        add(all, clear);
        give(player, clear, call.now); // one by one, as a task stops counting when it is done
    }

    call.reply("level", rank);
    call.reply("gold", goldFor(rank, rewards) * times);
    call.reply("time_items", clears);
    call.reply("items", all);
    return Done;
}

// Once more the plays of a day.
int buyPlays(Call& call)
{
    enum { TooPoor = 1, NoMoreToday = 2 };
    const int level = call.number("stage"), number = call.number("type_num");
    Player& player = call.player();
    // A level without a limit on plays has nothing to sell.
    if (!LevelScoreTemplate::find(level) || !playsLeft(player, level)) return Failed;
    const bool isShared = isEventLevel(level);
    // Event levels share one count, so the price rises across all of them; other levels count
    // separately.
    const int bought = isShared ? player.eventPlaysBought : engine::valueOr(player.passesBought, level);
    // The request names which purchase it is, so the same one sent twice is refused instead of
    // charged again: with 2 bought, only 3 is accepted.
    if (number != bought + 1) return Failed;

    const PriceList list = isShared ? ForEventLevels : call.number("type") == ForEvents ? ForEvents : ForAdvancedLevels;
    const StepChargeTemplate* price = priceOf(list, number);
    // The price list ends where the day's purchases do.
    if (!price) return NoMoreToday;
    // Paying comes before counting, so a failed payment leaves the counts as they were.
    if (!player.pay(price->priceType, price->priceNum, call.now)) return TooPoor;
    ++player.passesBought[level];
    if (isShared) ++player.eventPlaysBought;
    return Done;
}

void renewPlays(Call&, Player& player, int64_t)
{
    // Clearing the bought counts as well starts the prices of those levels at the first step
    // again.
    player.passesUsed.clear();
    player.passesBought.clear();
    renewEventPlays(player);
}

// Whether the way from the last chapter to this one is open.
int askForChapter(Call& call)
{
    enum { Open = 0, GoalsUnfinished = 1, Closed = 5 };
    const int chapter = call.number("chapter");
    // This also makes sure that the former chapter has a row, which areGoalsMet needs.
    if (!ChapterTemplate::find(chapter) || !isMainLineFinished(call.player(), chapter - 1)) return Closed;
    return areGoalsMet(call.player(), chapter - 1) ? Open : GoalsUnfinished;
}

// Players look for new clothes before anything else.
struct ClothesFirst {
    // Only a reference, so the items must outlive the writing of the reply.
    const Items& items;

    void writeJson(JsonWriter& to) const
    {
        to.StartObject();
        // Two passes over the same items, clothes first, each in the items' own order.
        for (const bool clothes : {true, false})
            for (const auto& [id, count] : items) {
                if ((DressTemplate::find(id) != nullptr) != clothes) continue;
                // The namespace is needed because the member of the same name hides the free
                // function.
                outside::writeJson(to, std::to_string(id));
                to.Int(count);
            }
        to.EndObject();
    }
};

// The cost in stamina comes from the level's table, not from the field in the request.
constexpr Endpoint endpoints[] = {
    {"/stageclear", "stage:i stamina:i", clearStage},
    {"/stagesweep", "stage:i num:i stamina:i", sweepStage},
    {"/buysd", "stage:i type:i type_num:i", buyPlays},
    {"/getca", "chapter:i", askForChapter},
};

} // namespace

bool isReached(const Player& player, int level, int64_t now)
{
    return isEventLevel(level) ? isOpenInEvent(player, level, now) : isOpenOnMap(player, level);
}

void payVerdict(Call& call, const Verdict& verdict, const LevelRewardTemplate& rewards, Items items, int diamonds)
{
    Player& player = call.player();
    const int gold = goldFor(verdict.rank, rewards);
    player.change(Gold, gold, call.now);
    player.change(Diamonds, diamonds, call.now);
    // Level gifts are added to the items here, so they too go through the check for full pieces
    // before anything is given. Experience is paid even for an F.
    gainExperience(call, rewards.expReward, items);
    leaveOutFullPieces(player, items);
    give(player, items, call.now);

    JsonObject score;
    score("total", verdict.total);
    score("details", verdict.points);
    call.reply("score", score);
    call.reply("level", verdict.rank);
    call.reply("gold", gold);
    if (diamonds) call.reply("diamond", diamonds);
    // By now the full pieces are out, so the reply lists what was really given.
    call.reply("items", ClothesFirst{items});
    // The reason is JSON already and would be quoted as a string if added the usual way. An F for
    // too few points has none.
    if (verdict.rank == F && !verdict.failReason.empty()) call.reply.addRaw("frs", verdict.failReason);
}

Feature levelsFeature() { return {.endpoints = endpoints, .newDay = renewPlays}; }

} // namespace outside
