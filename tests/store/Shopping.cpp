#include "tests/store/Shopping.h"

#include "framework/bridge/QzUtils.h"

void Shopping::tap(const std::string& name, double seconds)
{
    player.tap(name);
    player.wait(seconds);
}

void Shopping::tapIn(const std::string& owner, const std::string& name, double seconds)
{
    const Node* around = player.waitFor(owner, 3);
    ASSERT_TRUE(around && showsIn(owner, name)) << owner << " shows no " << name;
    player.tap(around->findByName(name));
    player.wait(seconds);
}

bool Shopping::showsIn(const std::string& owner, const std::string& name) const
{
    const Node* around = player.find(owner);
    Node* node = around ? around->findByName(name) : nullptr;
    return node && QzUtils::isVisibleInParent(node);
}

PBase* Shopping::enterFromMap(const std::string& button, GameNumber number)
{
    tap(button, 0);
    PBase* scene = reaches(number);
    player.wait(1.2);
    return scene;
}

DressStore* Shopping::enterStore()
{
    return dynamic_cast<DressStore*>(enterFromMap("shop_button", GameNumber::DressStore));
}

void Shopping::askFor(int id)
{
    select(id);
    tapIn(good(id), "item_buy_mask");
}

void Shopping::buy(int id)
{
    askFor(id);
    tap("button_002");
    closePopups();
}

void Shopping::putInBag(int id)
{
    select(id);
    tapIn(good(id), "addbag_layer", 1.5);
}

void Shopping::refuseNext(const std::string& path, int rt)
{
    servers.game.listener().addFault({.path = path, .rt = rt});
}

void Shopping::expectBooksStayBalanced()
{
    expectBooksBalance();
    comeAgain();
    expectBooksBalance();
}
