#pragma once

#include "outside/Json.h"
#include "outside/server/States.h"

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace outside {

// Items that are currencies or player values.
enum Item {
    Gold = 10001,
    Diamonds = 20001,
    Stamina = 30001,
    StaminaMaximum = 30002,
    Experience = 30003,
    PlayerLevel = 30004,
};

// Items and how many of each: rewards, gifts, prices.
using Items = std::map<int, int>;

// An item's type is its id / 10000; clothes are those of a slot of the figure.
constexpr int firstSlot = 31, lastSlot = 59;
constexpr bool isClothing(int item) { return item / 10000 >= firstSlot && item / 10000 <= lastSlot; }

// Ranks as they stand in replies.
enum Rank { F = 10, C = 20, B = 30, A = 40, S = 50 };

// What a figure wears: the look of its body, and one item for each slot. The slot is the item's id / 10000.
struct Outfit {
    int skin = 1, makeup = 1, hair = 1, dress = 1, variant = 0;
    std::map<int, int> worn;

    // Picks the clothes out of an object that may hold other things as well; the names of their members don't matter.
    bool readJson(const Json& from);
    void writeJson(JsonWriter& to) const;
};

// A password, of which only the digest is kept.
struct Secret {
    std::string salt, digest;

    static Secret of(std::string_view password);
    bool matches(std::string_view password) const;

    static void members(auto& secret, auto member) { member("salt", secret.salt), member("digest", secret.digest); }
};

struct LevelRecord {
    int score = 0, rank = F;

    static void members(auto& record, auto member) { member("score", record.score), member("level", record.rank); }
};

// How often something limited was used, and when that is forgotten.
struct Uses {
    int count = 0;
    int64_t until = 0;

    static void members(auto& uses, auto member) { member("count", uses.count), member("until", uses.until); }
};

struct Mail {
    // As requests and replies name them, one bit each.
    enum Kind { Notice = 1, System = 2, Game = 4, Gift = 8, HotRank = 32, EventRank = 64 };

    int id = 0, kind = System;
    int type = 0; // what it is about, by numbers that each kind has for itself
    int64_t time = 0, expire = 0;
    std::string title, sender, content;
    Items items;
    int offer = 0; // of the web shop, when it delivers a purchase made there
    bool read = false;

    bool isExpired(int64_t now) const { return expire != 0 && now >= expire; }

    static void members(auto& mail, auto member)
    {
        member("id", mail.id), member("kind", mail.kind), member("type", mail.type);
        member("time", mail.time), member("expire", mail.expire);
        member("title", mail.title), member("sender", mail.sender), member("content", mail.content);
        member("items", mail.items), member("param", mail.offer), member("status", mail.read);
    }
};

// What a level has opened for a while.
struct LimitedTask {
    int64_t until = 0;
    int progress = 0; // 1 when it is done

    static void members(auto& task, auto member)
    {
        member("end_time", task.until), member("status_num", task.progress);
    }
};

struct ItemChange {
    int item = 0, by = 0;
    bool isNew = false; // clothes: never owned before; others: none was there
};

// All that the server knows of one player. Plain data: a copy is a snapshot.
struct Player {
    int code = 0;
    int64_t session = 0; // the token of the last login; ends with the process

    // Ways to log in
    Secret devicePassword, mailPassword;
    std::string mail; // the maker's account
    int64_t socialId = 0;
    std::string socialName;

    // Everything from here on exists since "/initsave".
    bool hasSave = false;
    int64_t created = 0, lastPlayed = 0;
    std::string name, greeting;
    int frame = 0, nameChanges = 0, age = 0, guideStage = 0;
    Outfit image;
    int background = 2000001;
    std::map<std::string, int> counters; // those of the save's summary, by their names there

    Items items;
    std::map<int, int64_t> firstTimes;
    std::set<int> bookmarks;
    int64_t staminaSince = 0; // the next point is counted from here

    std::map<int, LevelRecord> levels;
    std::map<int, Outfit> bestOutfits;
    std::set<int> waitingRewards; // levels whose one-time reward can be fetched

    std::map<int, int64_t> eventStarts; // of the events that levels open
    std::set<int> achievements;         // the steps whose rewards were fetched
    std::map<int, int> goals;           // of the first week: 0 reached, 1 rewarded
    std::map<int, int> goalCounts;      // what counts for them since they began, by kind of task
    std::map<int, LimitedTask> limitedTasks;

    int64_t day = 0;                              // the one that the following counts belong to
    std::map<int, int> passesUsed, passesBought;  // by level
    int eventPlaysUsed = 0, eventPlaysBought = 0; // below 0: left from the day before
    int shares = 0;

    std::set<int> friends, asked;    // by their codes; those who were asked have yet to answer
    std::set<int64_t> socialFriends; // by their ids in the social network, whether they play or not
    std::vector<Mail> mails;
    int lastMail = 0;

    std::map<int, Uses> offers;
    std::map<int, int64_t> activePackages;
    std::map<int, int> packagesChosen; // in events that give one: 1 for free, 2 bought
    int firstRecharge = 0;             // 2 made, 3 thanked for

    // A feature's own record of this player: see Feature.h.
    template <class T>
    T& state()
    {
        return states.get<T>();
    }
    template <class T>
    const T& state() const
    {
        return states.get<T>();
    }
    States states;

    // Set while a request of this player is at work, so that what comes and goes is counted.
    std::function<void(const ItemChange&)> onItemChange;

    int count(int item) const;
    bool owns(int item) const { return count(item) > 0; }
    // Adds or takes away. No count falls below 0 or rises above the item's limit; stamina may exceed its own maximum.
    void change(int item, int by, int64_t now);
    // False, and nothing is taken, when there is less.
    bool pay(int item, int price, int64_t now);
    void regainStamina(int64_t now);
    int secondsToNextStamina(int64_t now) const;
    // The mail gets its number.
    void send(Mail mail);
    // With items that wait for 30 days. Without any there is no letter.
    void send(Mail letter, const Items& items, int64_t now);

    static void members(auto& player, auto member)
    {
        member("code", player.code);
        member("devicePassword", player.devicePassword);
        member("mailPassword", player.mailPassword);
        member("mail", player.mail);
        member("socialId", player.socialId);
        member("socialName", player.socialName);
        member("hasSave", player.hasSave);
        member("created", player.created);
        member("lastPlayed", player.lastPlayed);
        member("name", player.name);
        member("greeting", player.greeting);
        member("frame", player.frame);
        member("nameChanges", player.nameChanges);
        member("age", player.age);
        member("guideStage", player.guideStage);
        member("image", player.image);
        member("background", player.background);
        member("counters", player.counters);
        member("items", player.items);
        member("firstTimes", player.firstTimes);
        member("bookmarks", player.bookmarks);
        member("staminaSince", player.staminaSince);
        member("levels", player.levels);
        member("bestOutfits", player.bestOutfits);
        member("waitingRewards", player.waitingRewards);
        member("eventStarts", player.eventStarts);
        member("achievements", player.achievements);
        member("goals", player.goals);
        member("goalCounts", player.goalCounts);
        member("limitedTasks", player.limitedTasks);
        member("day", player.day);
        member("passesUsed", player.passesUsed);
        member("passesBought", player.passesBought);
        member("eventPlaysUsed", player.eventPlaysUsed);
        member("eventPlaysBought", player.eventPlaysBought);
        member("shares", player.shares);
        member("friends", player.friends);
        member("asked", player.asked);
        member("socialFriends", player.socialFriends);
        member("mails", player.mails);
        member("lastMail", player.lastMail);
        member("offers", player.offers);
        member("activePackages", player.activePackages);
        member("packagesChosen", player.packagesChosen);
        member("firstRecharge", player.firstRecharge);
        member("states", player.states);
    }
};

} // namespace outside
