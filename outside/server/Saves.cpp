// The save: everything that the client shows of its player, and how a new one begins.
#include "engine/core/Lookup.h"
#include "outside/server/Feature.h"
#include "outside/server/Looks.h"
#include "outside/server/Rules.h"
#include "outside/server/Words.h"

#include <array>
#include <string>
#include <vector>

namespace outside {

namespace {

enum { Done = 0, SaveExists = 1, Failed = 9 };

// Sent under these very names, each of them even when the player has no such counter yet.
constexpr std::array counters{
    "f_cnt",      "buy_cnt",  "make_cnt",         "gold_draw_cnt", "sign_cnt",  "competition_cnt",
    "dyeing_cnt", "vote_cnt", "diamond_draw_cnt", "syn_draw_cnt",  "npc_added", "grade_flag",
};

// These stand in the summary, not among the items.
bool isPlayerValue(int item) { return item == Gold || item == Diamonds || (item >= Stamina && item <= PlayerLevel); }

void summarise(const Player& player, int64_t now, Members& summary)
{
    summary("name", player.name);
    summary("frame_id", player.frame);
    summary("edit_cnt", player.nameChanges);
    summary("stamina", player.count(Stamina));
    summary("stamina_max", player.count(StaminaMaximum));
    summary("stamina_cd", player.secondsToNextStamina(now));
    summary("gold", player.count(Gold));
    summary("diamond", player.count(Diamonds));
    summary("exp", player.count(Experience));
    summary("level", player.count(PlayerLevel));
    summary("create_time", player.created);
    summary("stage_id", player.guideStage);
    for (const char* counter : counters) summary(counter, engine::valueOr(player.counters, counter));
}

// Tells how often limited levels can still be played, and when that is renewed.
JsonObject passesOf(const Player& player, int64_t now)
{
    std::map<int, int> left;
    // A level may have been bought but not played, or played but not bought, so both maps are gone
    // through. One that is in both is worked out twice, with the same result.
    for (const auto* passes : {&player.passesUsed, &player.passesBought})
        for (const auto& [level, count] : *passes) left[level] = playsLeft(player, level).value_or(0);
    JsonObject passes;
    passes("cd", secondsToNextDay(now));
    passes("period", secondsADay);
    passes("times", left);
    passes("BuyTimes", player.passesBought);
    return passes;
}

// Puts together the whole save for the client. The player is only read here; whatever has to be
// brought up to date must be so before the call.
Save saveOf(Call& call)
{
    const Player& player = call.player();
    const int64_t now = call.now;
    Save save;
    JsonObject account, eventPlays;
    summarise(player, now, save.summary);
    save("scr", player.levels);

    account("vq", player.mail);
    // An id of 0 means no social account, which is sent as empty text, not as "0".
    account("fb", player.socialId ? std::to_string(player.socialId) : "");
    account("fb_name", player.socialName);
    save("account", account);

    // A copy, for the values taken out of it below must stay with the player.
    Items items = player.items, bookmarks;
    std::erase_if(items, [](const auto& item) { return isPlayerValue(item.first); });
    // Bookmarks go out in the same form as items, each with a count of 1.
    for (const int item : player.bookmarks) bookmarks[item] = 1;
    save("items", items);
    save("item_first_time", player.firstTimes);
    save("items_bm", bookmarks);

    save("otstages", player.waitingRewards);
    save("di_record", player.bestOutfits);
    save("image", imageOf(player));
    save("age", player.age);
    save("rgl_atv_time", player.eventStarts);
    save("sd_status", passesOf(player, now));
    save("self_suits_status", showcase(player));
    eventPlays("last_num", eventPlaysLeft(player));
    eventPlays("buy_num", player.eventPlaysBought);
    save("activity_chapter_cd", eventPlays);
    save("choose", player.packagesChosen);

    tellFeatures(&Feature::save, call, save);
    // The summary goes in last, because features get the save before this and what they add to its
    // summary would otherwise be lost.
    save("summary", save.summary);
    return save;
}

// Begins the player's save. All checks come before the first change, so a refused request leaves
// the player as it was.
int createSave(Call& call)
{
    Player& player = call.player();
    const std::string name = call.text("name");
    if (player.hasSave) return SaveExists;
    // The name may be left empty, but one that is given has to be good.
    if (!hasKnownLooks(call.outfit()) || !(name.empty() || isGoodName(name))) return Failed;
    player.hasSave = true;
    player.created = player.staminaSince = call.now;
    player.name = name;
    player.image = call.outfit();
    // Has to follow the copy of the outfit, which would overwrite these first clothes.
    player.image.worn = {{31, 310001}, {32, 320000}, {51, 510001}};
    // The basic values are there before the start gifts and before features set up their own part,
    // so both build on a player with a level and stamina.
    give(player, {{Stamina, 30}, {StaminaMaximum, 30}, {PlayerLevel, 1}}, call.now);
    give(player, call.gifts.start, call.now);
    tellFeatures(&Feature::newPlayer, call);
    refresh(call, player);
    // Comes after everything that is given, so that the first reply already shows it.
    call.reply("save", saveOf(call));
    return Done;
}

int getSave(Call& call)
{
    // Reading never creates a save: the client has to send /initsave first.
    if (!call.player().hasSave) return Failed;
    call.reply("save", saveOf(call));
    return Done;
}

constexpr Endpoint endpoints[] = {
    {"/initsave", "name:t64? skin:i makeup_type:i hair_type:i dress_type:i", createSave},
    {"/getsave", "", getSave},
};

} // namespace

JsonObject imageOf(const Player& player)
{
    JsonObject image;
    const std::string outfit = toJson(player.image);
    // The outfit's JSON is an object of its own. Without its outer braces, {"a":1} becomes "a":1,
    // and its members stand beside the greeting and the background instead of one level deeper.
    image.setMembers(outfit.substr(1, outfit.size() - 2));
    image("greeting", player.greeting);
    image("bg", player.background);
    return image;
}

JsonObject showcase(const Player& player)
{
    std::vector<int> items;
    // Only the items are listed, without their slots: the first clothes from createSave() give
    // 310001, 320000 and 510001.
    for (const auto& [slot, item] : player.image.worn) items.push_back(item);
    JsonObject result;
    result("nick", player.name);
    result("bg", player.background);
    result("skin", player.image.skin);
    result("items", items);
    return result;
}

// Offers just the two endpoints. The array is static, so it outlives the Feature that refers to
// it.
Feature savesFeature() { return {.endpoints = endpoints}; }

} // namespace outside
