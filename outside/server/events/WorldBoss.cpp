// The bosses that all players wear down together, one after the other.
#include "config/BossRules.h"
#include "config/Prices.h"
#include "config/tables/Events.h"
#include "config/tables/Levels.h"
#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Events.h"
#include "outside/server/events/Rankings.h"
#include "outside/server/events/Teams.h"
#include "outside/server/levels/Judge.h"
#include "outside/server/levels/Levels.h"

#include <algorithm>

namespace outside {

using namespace boss_rules;

namespace {

// Works out how each boss stands from the stored attacker rows on every request; no hit points are
// stored here. fightsIn walks the bosses in table order and builds a Fight for each, with its
// ranking, its state and a copy of the sender's own row. Requests that name a boss get their Fight
// through aboutBoss, and whoever changes the row in it must call keep, or the change is lost. An
// attack also notes the event in BossPrizes, where sendRewards finds it again once the event has
// ended.
enum Code { Done = 0, TooPoor = 1, TooTired = 2, DoneAlready = 3, NotNow = 4, Failed = 9, IsBeaten = 10 };
enum State { Waiting = 0, Fighting = 1, Beaten = 2 };

struct BossSettings {
    int cooldown = 0;                         // seconds
    std::map<int, std::map<int, int>> damage; // by boss and resident; it counts once the fight has begun
    Mail letter;

    static void members(auto& settings, auto member)
    {
        member("bossCooldown", settings.cooldown), member("bossDamage", settings.damage);
        member("bossLetter", settings.letter);
    }
};

struct BossPrizes {
    static constexpr auto word = "bossPrizes";
    // A set, so many attacks in one event leave a single entry.
    std::set<int> unpaid; // events in which she has fought, until they have ended

    static void members(auto& she, auto member) { member("unpaid", she.unpaid); }
};

const BossSettings& settingsOf(const Call& call) { return call.content.get<BossSettings>("teams.json"); }

// How it stands with one boss, and the sender's part in that.
struct Fight {
    const BossTemplate& boss;
    // Reads as ((event, boss), player): key.first.first is the event and key.second the sender's
    // code.
    BossAttacker::Key key;
    State state = Waiting;
    Ranking ranking = Ranking();
    BossAttacker she = {};

    // Capped at the hit points, so the surplus of the last blow doesn't show: 1200 points against
    // 1000 hit points give 1000. fightsIn takes reaching the cap as beaten.
    int64_t damage() const { return std::min(ranking.sum(), hitPointsOf(boss)); }
    // Seconds left. After an attack at 1000 with a cooldown of 600, 200 are left at 1400 and none
    // from 1600 on.
    int64_t cooldownAt(int64_t now) const { return std::max<int64_t>(0, she.lastAttack + she.cooldown - now); }
    // Rank 0 means she isn't in the ranking, so a beaten boss that she never damaged owes her
    // nothing.
    bool hasRewardWaiting() const { return state == Beaten && rank() > 0 && !she.hasClaimed; }

    int theme() const
    {
        // Themes come round in order, one step for each attack she has made: with three themes and
        // 4 turns she is at index 1. A boss without themes gives 0.
        const std::vector<int> themes = themesOf(boss);
        return themes.empty() ? 0 : themes[static_cast<std::size_t>(she.turns) % themes.size()];
    }

    int bestScore() const
    {
        int score = 0;
        for (const auto& [theme, best] : she.best) score = std::max(score, best.score);
        return score;
    }

    // A place, at which equal scores leave none out; beyond those the smallest share that has room for her.
    int rank() const
    {
        const Placed* own = ranking.of(key.second);
        if (!own) return 0;
        int place = 1;
        // Equal scores must stand next to each other in the ranking, for a place is added at each
        // change of score on the way to her entry. Scores of 90, 90 and 80 give the places 1, 1
        // and 2.
        for (const Placed* other = ranking.all().data(); other != own; ++other)
            place += other[0].score != other[1].score;
        if (place <= LastPlace) return place;
        // The first share that fits is returned, so tiersOf has to list the shares in rising
        // order. A result up to LastPlace is a place, a higher one a share.
        for (const Tier& tier : tiersOf(boss))
            if (tier.limit > LastPlace && ranking.isWithin(*own, tier.limit)) return tier.limit;
        return 100;
    }

    // The rest of a Fight is worked out anew for each request; only this row lasts.
    void keep(Call& call) const { call.world.rows<BossAttacker>()[key] = she; }
};

std::vector<Fight> fightsIn(const Call& call, const ActivityTemplate& event)
{
    std::vector<Fight> fights;
    for (const BossTemplate& boss : BossTemplate::all()) {
        // Must be read before the new fight is added, while back() is still the boss before. If
        // the first of three is beaten and the second isn't, the second is Fighting and the third
        // stays Waiting without scores.
        const bool hasBegun = fights.empty() || fights.back().state == Beaten;
        const std::pair run(event.id(), boss.id());
        Fight& fight = fights.emplace_back(Fight{boss, {run, call.player().code}});
        if (!hasBegun) continue;
        // A copy of the residents' scores, to which the players' totals are added, so the settings
        // stay as they are.
        std::map<int, int> scores = engine::valueOr(settingsOf(call).damage, boss.id());
        for (const auto& [key, attacker] : rowsOfAll<BossAttacker>(call.world, run)) {
            // A total of 0 gets no entry in the ranking and so no reward, but the sender's row is
            // still picked up below.
            if (attacker.total > 0) scores[key.second] += attacker.total;
            if (key == fight.key) fight.she = attacker;
        }
        fight.ranking = Ranking(scores);
        fight.state = fight.damage() < hitPointsOf(boss) ? Fighting : Beaten;
    }
    return fights;
}

// None outside the event.
std::optional<std::vector<Fight>> fightsOf(const Call& call)
{
    const ActivityTemplate* event = runningEvent(call, ActivityType::WorldBoss);
    return event ? std::optional(fightsIn(call, *event)) : std::nullopt;
}

// For the requests that name a boss.
template <int (*answer)(Call&, Fight&)>
int aboutBoss(Call& call)
{
    // No running event and an unknown boss both end in Failed. The fights live only as long as
    // this call, which is why the handlers have to store their changes themselves.
    if (auto fights = fightsOf(call))
        for (Fight& fight : *fights)
            if (fight.boss.id() == call.number("bossid")) return answer(call, fight);
    return Failed;
}

// --- looking ---

int getInfo(Call& call)
{
    const auto fights = fightsOf(call);
    if (!fights) return Failed;
    std::vector<JsonObject> bosses;
    for (const Fight& fight : *fights) {
        JsonObject own;
        own("totalScore", fight.she.total);
        own("curThemesId", fight.theme());
        own("bestScore", fight.bestScore());
        own("rank", fight.rank());
        own("isReward", fight.she.hasClaimed);
        // The full cooldown as stored, not what is left of it; it counts from lastTime.
        own("cdTime", fight.she.cooldown);
        own("lastTime", fight.she.lastAttack);
        own("adNum", fight.she.videos);
        JsonObject& boss = bosses.emplace_back();
        boss("bossId", fight.boss.id());
        boss("state", fight.state);
        boss("attackHp", std::to_string(fight.damage()));
        boss("attacker", own);
    }
    call.reply("boss", bosses);
    return Done;
}

int getRewardStatus(Call& call)
{
    const auto fights = fightsOf(call);
    if (!fights) return Failed;
    call.reply("isReward", std::ranges::any_of(*fights, &Fight::hasRewardWaiting));
    return Done;
}

int getRanking(Call& call, Fight& fight)
{
    std::vector<JsonObject> rows;
    for (const Placed& place : fight.ranking.best(50)) {
        const Player& she = rankedPlayer(call.world, place.player);
        JsonObject& row = rows.emplace_back();
        row("name", she.name);
        row("level", she.count(PlayerLevel));
        row("score", place.score);
    }
    call.reply("rank", rows);
    call.reply("myrank", fight.rank());
    return Done;
}

int getBestOutfit(Call& call, Fight& fight)
{
    JsonObject theme;
    // For a theme in which she has no best score, valueOr falls back to an empty entry.
    theme("collocation", engine::valueOr(fight.she.best, call.number("themeid")).outfit);
    call.reply("theme", theme);
    return Done;
}

// --- fighting ---

int attack(Call& call, Fight& fight)
{
    // Read once, before ++she.turns moves fight.theme() on to the next one: the check, the
    // verdict, the best score and the pay all need the same theme.
    const int theme = fight.theme();
    Player& player = call.player();
    if (fight.state == Beaten) return IsBeaten;
    if (fight.state != Fighting || call.number("themeid") != theme || !LevelScoreTemplate::find(theme)) return Failed;
    if (fight.cooldownAt(call.now) > 0) return NotNow;
    const Outfit outfit = ownedPart(call.outfit(), player, theme);
    if (hasTooManyAccessories(outfit)) return Failed;
    // The last of the checks, so a refused attack costs no stamina.
    if (!player.pay(Stamina, AttackStamina, call.now)) return TooTired;

    const Verdict verdict = judge(outfit, theme, call.now);
    BossAttacker& she = fight.she;
    raise(she.total, verdict.total);
    // Only a higher score replaces the outfit; a tie keeps the earlier one.
    if (BossAttacker::Best& best = she.best[theme]; verdict.total > best.score) best = {verdict.total, outfit};
    she.lastAttack = call.now;
    // Copied into her row, where endCooldown and watchVideo can shorten it for her alone.
    she.cooldown = settingsOf(call).cooldown;
    ++she.turns;
    fight.keep(call);
    player.state<BossPrizes>().unpaid.insert(fight.key.first.first);

    call.reply("stacost", AttackStamina);
    payVerdict(call, verdict, LevelRewardTemplate::get(theme));
    return Done;
}

// A cooldown that has run out on the way here costs nothing and changes nothing. Her theme stays: she has read it, and
// may have dressed for it.
int endCooldown(Call& call, Fight& fight)
{
    if (fight.state != Fighting) return fight.state == Beaten ? IsBeaten : NotNow;
    const int price = priceOfWait(fight.cooldownAt(call.now));
    if (price > 0) {
        if (!call.player().pay(Diamonds, price, call.now)) return TooPoor;
        // lastAttack stays as it is: with a cooldown of 0, cooldownAt has nothing left to count.
        fight.she.cooldown = 0;
        fight.keep(call);
    }
    call.reply("diamonds", price);
    call.reply("themesId", fight.theme());
    call.reply("bestScore", fight.bestScore());
    return Done;
}

// Shortens the cooldown as stored, not the time left, so the reply counts from the last attack
// too. If a video took 120 seconds off 600, the reply would say 480. The videos are counted in the
// row for this event and boss, and a new attack doesn't reset them.
int watchVideo(Call& call, Fight& fight)
{
    if (fight.state == Beaten) return IsBeaten;
    if (fight.state != Fighting || fight.cooldownAt(call.now) == 0) return NotNow;
    if (fight.she.videos >= VideosForEachBoss) return DoneAlready;
    ++fight.she.videos;
    fight.she.cooldown = std::max(0, fight.she.cooldown - SecondsOfVideo);
    fight.keep(call);
    call.reply("cdtime", fight.she.cooldown);
    return Done;
}

// Marks the reward as taken and returns its items without handing them out: claimReward gives
// them, sendRewards mails them. It doesn't check whether a reward is due, so hasRewardWaiting has
// to be asked first.
Items takeReward(Call& call, Fight& fight)
{
    const auto& row = BossRewardTemplate::get(tiersOf(fight.boss)[tierOf(fight.boss, fight.rank())].reward);
    fight.she.hasClaimed = true;
    fight.keep(call);
    return sumOf(itemsOf(row.ItemIdRun(), row.ItemNumRun()));
}

int claimReward(Call& call, Fight& fight)
{
    // After a claim hasRewardWaiting is false as well, so the flag tells a second claim from one
    // that comes too early.
    if (!fight.hasRewardWaiting()) return fight.she.hasClaimed ? DoneAlready : NotNow;
    const Items items = takeReward(call, fight);
    give(call.player(), items, call.now);
    call.reply("items", items);
    return Done;
}

// What she hasn't claimed when the event ends comes by mail.
void sendRewards(Call& call)
{
    // The look through as_const comes first, so a player with nothing unpaid never gets to the
    // changeable state.
    if (std::as_const(call.player()).state<BossPrizes>().unpaid.empty()) return;
    for (const ActivityTemplate* event : takeEnded(call, call.player().state<BossPrizes>().unpaid)) {
        Items items;
        // fightsIn is called directly because fightsOf gives nothing once the event has stopped
        // running. The rewards of all bosses of an event are added up for one call of mailReward.
        for (Fight& fight : fightsIn(call, *event))
            if (fight.hasRewardWaiting()) add(items, takeReward(call, fight));
        mailReward(call, settingsOf(call).letter, *event, items);
    }
}

// The stamina and cdtime of the requests aren't used: attack takes AttackStamina, and watchVideo
// goes by the cooldown in the row.
constexpr Endpoint endpoints[] = {
    {"/getbossinfo", "", getInfo},
    {"/getbossrewardstatus", "", getRewardStatus},
    {"/getbossrank", "bossid:i", aboutBoss<getRanking>},
    {"/getbossthemeattacker", "bossid:i themeid:i", aboutBoss<getBestOutfit>},
    {"/attackboss", "bossid:i themeid:i stamina:i tranid:t", aboutBoss<attack>},
    {"/refreshbosscd", "bossid:i tranid:t", aboutBoss<endCooldown>},
    {"/watchbossad", "bossid:i cdtime:i tranid:t", aboutBoss<watchVideo>},
    {"/getbossaward", "bossid:i tranid:t", aboutBoss<claimReward>},
};

} // namespace

Feature worldBossFeature() { return {.endpoints = endpoints, .due = sendRewards}; }

} // namespace outside
