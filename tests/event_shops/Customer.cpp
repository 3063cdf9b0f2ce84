#include "tests/event_shops/Customer.h"

#include "Classes/game/util/text/TextHelper.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"

void Customer::visit(int event)
{
    backToMap();
    ASSERT_TRUE(openEvent(event));
    player.wait(0.8);
}

void Customer::tap(const std::string& name)
{
    player.tap(name);
    player.wait(0.8);
}

void Customer::tapTwice(const std::string& name)
{
    const Node* button = player.waitFor(name);
    ASSERT_TRUE(button);
    const Vec2 place = Player::middleOf(button);
    for (const double pause : {0.15, 0.8}) {
        player.tap(place);
        player.wait(pause);
    }
}

void Customer::tapIn(const std::string& owner, const std::string& name)
{
    const Node* around = player.waitFor(owner, 3);
    ASSERT_TRUE(around && showsIn(owner, name)) << owner << " shows no " << name;
    player.tap(around->findByName(name));
    player.wait(0.8);
}

bool Customer::showsIn(const std::string& owner, const std::string& name) const
{
    const Node* around = player.find(owner);
    Node* node = around ? around->findByName(name) : nullptr;
    return node && QzUtils::isVisibleInParent(node);
}

std::string Customer::readIn(const std::string& owner, const std::string& name) const
{
    const Label* label = showsIn(owner, name) ? player.find(owner)->findByName(name)->userObjectAs<Label>() : nullptr;
    return label && label->isVisible() ? std::string(label->text()) : "";
}

void Customer::takeGoods()
{
    ASSERT_TRUE(player.waitFor("item_detail", 5));
    player.wait(0.5);
    closePopups();
}

bool Customer::isTold(const std::string& textId) { return player.seesSoon(TextHelper::translateEntryById(textId), 2); }
