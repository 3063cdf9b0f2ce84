#pragma once

#include "Classes/game/friend/FriendScene.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "mail/MailManager.h"
#include "outside/LocalServers.h"
#include "outside/server/friends/Friends.h"
#include "tests/support/Journey.h"
#include "tests/support/Wire.h"

#include <gmock/gmock.h>

// A journey among the residents of the sample game.
class Lane : public Journey {
protected:
    using Journey::Journey;

    // The first three ask every newcomer. Odette and Saffron know the phone's social account.
    static constexpr int Hazel = 200001, Juniper = 200002, Odette = 200003, Tilly = 200004, Saffron = 200007;
    static constexpr int Dormouse = 200059; // never answers
    static constexpr int Celeste = 200060;  // has a full list

    // She comes with so many friends, from Tilly on.
    void arriveWithFriends(int number, Start start = {});
    void onWorld(const std::function<void(outside::World&)>& change) { servers.game.change(change); }
    outside::Player known(int playerCode = 0);

    // --- the friends scene ---
    void openFriends();
    void openAddMenu();
    FriendScene* scene() const { return dynamic_cast<FriendScene*>(PBase::getInstance()); }
    std::vector<int> idsIn(FriendScroll::Kind list) const;
    // Scrolls her row into view first.
    void tapIn(FriendScroll::Kind list, int id, const std::string& part);
    void search(const std::string& text, bool byId = false);
    void tapRoom();
    // Until touches count again: no reply is awaited, nothing slides and no row leaves.
    void settle();

    // --- the mailbox ---
    void openMailbox();
    void tapText(const std::string& text);
    void takeRewards();

    // The words of this text appear, and the screen is free afterwards.
    testing::AssertionResult isTold(const char* textId);
    // The lists that the client holds are the server's, now and after a new start; so are items and stamina.
    void expectBothAgree();

private:
    void expectSameLists();
};
