/*
 * Touches and checks for places on the map's lower bar, built on the player's search by name and
 * on the waiting in reaches.
 */
#include "tests/support/Errand.h"

#include "framework/bridge/QzUtils.h"

void Errand::tap(const std::string& name, double seconds)
{
    player.tap(name);
    player.wait(seconds);
}

void Errand::tapIn(const std::string& owner, const std::string& name, double seconds)
{
    const Node* around = player.waitFor(owner, 3);
    // A failed assertion leaves just this function; the test that called it goes on.
    ASSERT_TRUE(around && showsIn(owner, name)) << owner << " shows no " << name;
    player.tap(around->findByName(name));
    player.wait(seconds);
}

bool Errand::showsIn(const std::string& owner, const std::string& name) const
{
    const Node* around = player.find(owner);
    Node* node = around ? around->findByName(name) : nullptr;
    return node && QzUtils::isVisibleInParent(node);
}

PBase* Errand::enterFromMap(const std::string& button, GameNumber number)
{
    // No pause here, since reaches does the waiting; the pause after it lets the new scene settle.
    tap(button, 0);
    PBase* scene = reaches(number);
    player.wait(1.2);
    return scene;
}

void Errand::refuseNext(const std::string& path, int rt) { servers.game.listener().addFault({.path = path, .rt = rt}); }

void Errand::expectBooksStayBalanced()
{
    expectBooksBalance();
    comeAgain();
    expectBooksBalance();
}
