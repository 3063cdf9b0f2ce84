#pragma once

#include "Classes/game/scene/GameNumber.h"
#include "outside/server/Guides.h"
#include "tests/support/Player.h"

#include <cstdint>
#include <functional>
#include <gtest/gtest.h>
#include <map>
#include <memory>
#include <string>
#include <vector>

class PBase;
class SceneEnterCommand;
namespace outside {
class Android;      // outside/android/Android.h
class LocalServers; // outside/LocalServers.h
struct Mail;        // outside/server/Player.h
struct Player;      // the same
} // namespace outside
namespace wire {
class Player; // tests/support/Wire.h
}

// The whole game with its servers and its phone, and a player who is already on the map:
//
//     #include "Classes/game/util/items/ItemIds.h"
//     #include "tests/support/Journey.h"
//
//     class Store : public Journey {};
//
//     TEST_F(Store, WhatSheBuysIsHers)
//     {
//         arrive({.items = {{ItemId::Gold, 5000}}, .day = 3});
//         ASSERT_TRUE(go("shop_button", GameNumber::DressStore));
//         player.takePicture("store-shelves");
//         tapIn("good_462201", "item_icon");
//         tapIn("good_462201", "item_buy_mask");
//         tap("button_002");
//         EXPECT_EQ(count(462201), 1);
//         expectBooksBalance();
//     }
//
// She is made on the server and comes in with a real save; only splash, title and loading are left out.
class Journey : public testing::Test {
protected:
    static constexpr int EveryFeature = 303; // the level that opens the last one

    struct Start {
        // How many she has of these. Of all others she has what a new player has.
        std::map<int, int> items;
        // The story's levels up to this one are cleared with rank A; 0 for none.
        int cleared = EveryFeature;
        // Further results, or other ones: level and outside::Rank.
        std::map<int, int> ranks;
        // From the opening day, which is day 0, and in UTC. The game's days turn at 11.
        int day = 0, hour = 12;
        int chapter = 1;
        // She comes as from the title, and the map opens what it has for her. Otherwise it is clear of popups, and she
        // has been congratulated on everything.
        bool popups = false;
        // The last guide that she has seen; 0 for a player who is still to be shown around.
        int guideIndex = outside::AfterAllGuides;
        // Whatever else the server shall know of her.
        std::function<void(outside::Player&)> prepare;
    };

    explicit Journey(engine::Size screen = {768, 1363});
    ~Journey() override;

    // --- coming and going ---

    // Each call brings a new player. She has given her age, has rated the game and needs to consent to nothing.
    void arrive(const Start& start);
    void arrive();
    // The same player logs out and comes in again with a fresh save; the phone keeps what it had stored.
    void comeAgain(bool popups = false);
    // Another player, who has no phone: her requests are written by hand. Of `start` the date doesn't count.
    wire::Player& secondAccount(const Start& start);
    wire::Player& secondAccount();

    // --- scenes ---

    // None while the next one loads.
    static GameNumber shown();
    // Waits until it is on stage and takes touches. Null, and a failed test, when it doesn't come.
    PBase* reaches(GameNumber number);
    // As a button of the present scene would.
    PBase* open(GameNumber number, SceneEnterCommand* command = nullptr);
    // Closes whatever dialogs there are, and those that follow them.
    void closePopups();
    // Scene by scene, to a map that is clear of popups.
    void backToMap();

    // --- touches: each waits until the screen has answered ---

    void tap(const std::string& name, double seconds = 0.8);
    // The second one before any answer can come.
    void tapTwice(const std::string& name);
    // Of several nodes with one name, that within another.
    void tapIn(const std::string& owner, const std::string& name, double seconds = 0.8);
    bool showsIn(const std::string& owner, const std::string& name) const;
    std::string readIn(const std::string& owner, const std::string& name) const;
    // The text with this id comes on screen, up to its first placeholder or the end of a line.
    bool says(const std::string& textId, double atMost = 3);
    // To another scene; see reaches().
    PBase* go(const std::string& button, GameNumber number);

    // --- time ---

    // The server's, in seconds.
    int64_t now() const;
    // On both sides, and at no cost however long it is.
    void passTime(int64_t seconds);
    // To just after the next turn of the day.
    void nextDay();

    // --- the books ---

    // As the client counts it.
    static int count(int itemId);
    // Reads or changes what the server knows of her, or of the player with that code. The client isn't told.
    void onServer(const std::function<void(outside::Player&)>& visit, int playerCode = 0);
    // Those of her letters that have this title.
    std::vector<outside::Mail> lettersCalled(const std::string& title, int playerCode = 0);
    // All that the client believes about her is what a fresh save says. It changes nothing, so it may be asked at any
    // time. Items of every kind are covered; for other state a feature adds a line to Books.cpp.
    void expectBooksBalance();
    // Now, and after a new start.
    void expectBooksStayBalanced();

    // --- requests, refusals and lost replies ---

    // How often she has asked at this path.
    std::size_t sent(const std::string& path) const;
    void refuseNext(const std::string& path, int code = 9);

    // She taps, the server does what is asked at this path, and its reply is held back until the listener's release().
    // Up to then the player may only stepOn().
    void tapUnanswered(const std::string& button, const std::string& path);
    // She taps, the answer is slow, and she taps again just when it has come: that sends nothing more.
    void expectNoHasteAfterSlowAnswer(const std::string& button, const std::string& path);
    // The server does what is asked next at this path, but its reply never arrives, nor does what it says when it is
    // asked at once what that was.
    void loseNextReply(const std::string& path);
    // She does something that sends this request, the reply is lost and nobody can say what it was, and she tries
    // again: in the same way, unless `again` says how. The second try must take and give nothing more, and the books
    // must balance.
    void expectCountsOnce(const std::string& path, const std::function<void()>& attempt,
                          const std::function<void()>& again = {});

    Player player;
    int code = 0; // hers

private:
    struct Outside;
    const std::unique_ptr<Outside> outside_;

    wire::Player& createAccount(const Start& start);
    void enter(int chapter, bool popups);

protected:
    outside::LocalServers& servers;
    outside::Android& android;
};
