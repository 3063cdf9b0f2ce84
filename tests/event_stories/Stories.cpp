/*
 * Looks up a node inside another, giving null when it or a parent is invisible, and checks that a
 * tip comes and then has time to go.
 */
#include "tests/event_stories/Stories.h"

engine::Node* StoryJourney::findIn(const std::string& owner, const std::string& name) const
{
    const engine::Node* parent = player.find(owner);
    engine::Node* node = parent ? parent->findByName(name) : nullptr;
    for (const engine::Node* above = node; above; above = above->parent())
        if (!above->isVisible()) return nullptr;
    return node;
}

void StoryJourney::expectTip(const std::string& name, const std::string& textId)
{
    player.tap(name);
    EXPECT_TRUE(says(textId, 1)) << name << " shows no tip " << textId;
    player.wait(4);
}
