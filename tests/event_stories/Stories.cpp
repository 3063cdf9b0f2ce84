#include "tests/event_stories/Stories.h"

#include "engine/text/Label.h"

void StoryJourney::tap(const std::string& name, double seconds)
{
    player.tap(name);
    player.wait(seconds);
}

engine::Node* StoryJourney::findIn(const std::string& owner, const std::string& name) const
{
    const engine::Node* parent = player.find(owner);
    engine::Node* node = parent ? parent->findByName(name) : nullptr;
    for (const engine::Node* above = node; above; above = above->parent())
        if (!above->isVisible()) return nullptr;
    return node;
}

void StoryJourney::tapIn(const std::string& owner, const std::string& name, double seconds)
{
    engine::Node* node = findIn(owner, name);
    ASSERT_TRUE(node) << owner << " shows no " << name;
    player.tap(node);
    player.wait(seconds);
}

std::string StoryJourney::readIn(const std::string& owner, const std::string& name) const
{
    const engine::Node* place = findIn(owner, name);
    const auto* label = place ? place->userObjectAs<engine::Label>() : nullptr;
    return label && label->isVisible() ? label->text() : "";
}

void StoryJourney::expectTip(const std::string& name, const std::string& textId)
{
    player.tap(name);
    EXPECT_TRUE(player.seesSoon(TextHelper::translateEntryById(textId), 1)) << name << " shows no tip " << textId;
    player.wait(4);
}

void StoryJourney::refuseNext(const std::string& path, int rt)
{
    servers.game.listener().addFault({.path = path, .rt = rt});
}

void StoryJourney::expectBooksStayBalanced()
{
    expectBooksBalance();
    comeAgain();
    expectBooksBalance();
}
