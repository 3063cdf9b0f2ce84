/*
 * Steps shared by the tests of events that draw prizes. Some act on the screen, where many cells
 * bear the same name and are told apart by their place, and others compare what the server holds
 * for a player before and after a request.
 */
#include "tests/event_draws/DrawEvents.h"

#include "framework/bridge/QzUtils.h"

namespace {

// Goes depth first in the order of the children and skips whatever lies under a hidden node. A
// match isn't searched further, so a node of the same name inside it doesn't count.
void collect(Node* node, const std::string& name, std::vector<Node*>& found)
{
    if (!node->isVisible()) return;
    if (node->name() == name) return found.push_back(node);
    for (const auto& child : node->children()) collect(child.get(), name, found);
}

} // namespace

bool DrawEvents::visit(int event, const std::map<int, int>& items)
{
    arrive({.items = items, .day = FirstDay});
    const bool isThere = openEvent(event);
    player.wait(0.8);
    return isThere;
}

void DrawEvents::comeBack()
{
    tap("back_button", 0);
    ASSERT_TRUE(reaches(GameNumber::ActivityScene));
}

Node* DrawEvents::cell(const std::string& name, std::size_t place) const
{
    std::vector<Node*> found;
    collect(player.scene(), name, found);
    // Places count from 0 among the visible cells; one beyond the last gives null.
    return place < found.size() ? found[place] : nullptr;
}

void DrawEvents::tapCell(const std::string& name, std::size_t place, const std::string& part)
{
    Node* node = cell(name, place);
    // A part that exists but is hidden fails here too, so that no tap goes to something she can't
    // see.
    ASSERT_TRUE(node && (part.empty() || cellShows(name, place, part))) << name << " " << place << " " << part;
    player.tap(part.empty() ? node : node->findByName(part));
    player.wait(0.8);
}

bool DrawEvents::cellShows(const std::string& name, std::size_t place, const std::string& part) const
{
    Node* node = cell(name, place) ? cell(name, place)->findByName(part) : nullptr;
    return node && QzUtils::isVisibleInParent(node);
}

void DrawEvents::lookAtRewards()
{
    ASSERT_TRUE(player.waitFor("item_detail", 3));
    // Several cards can follow one another, so the corner is tapped until none is left. The limit
    // of 20 ends the loop if a card stays.
    for (int taps = 0; taps < 20 && player.find("item_detail"); ++taps) {
        player.wait(1);
        player.tap(Vec2{10, 10});
        player.wait(1);
    }
}

bool DrawEvents::isTold(const std::string& beginning)
{
    const auto isShown = [&] {
        return std::ranges::any_of(player.texts(),
                                   [&](const std::string& text) { return text.starts_with(beginning); });
    };
    const bool wasShown = player.waitUntil(isShown, 2);
    // Waits until the message is gone, so that the next call can't take it for a new one. The
    // answer was fixed before that.
    player.waitUntil(std::not_fn(isShown), 5);
    return wasShown;
}

outside::Items DrawEvents::itemsOf(const wire::Player& other)
{
    outside::Items items;
    onServer([&](outside::Player& known) { items = known.items; }, other.code);
    items.erase(outside::Stamina); // it grows back by itself
    return items;
}

void DrawEvents::expectRefused(wire::Player& other, const std::vector<Refusal>& requests)
{
    // Taken once and compared after each request, so a refusal that still changes her items is
    // caught at the request that did it.
    const outside::Items before = itemsOf(other);
    for (const auto& [what, path, members] : requests) {
        // Only a positive answer counts as refused; 0 would mean that it was granted.
        EXPECT_GT(other.askAnew(path, members), 0) << what;
        EXPECT_EQ(itemsOf(other), before) << what;
    }
}
