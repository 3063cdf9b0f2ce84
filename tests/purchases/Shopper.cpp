/*
 * Steps that purchase tests are built from: getting into the store, moving through its pages,
 * taking the goods, and checking afterwards what client, store and servers hold.
 */
#include "tests/purchases/Shopper.h"

#include "outside/LocalServers.h"
#include "outside/android/Android.h"

#include <algorithm>

void Shopper::arriveRich() { arrive({.items = {{Diamonds, 1000}, {Gold, 5000}, {ItemId::ContestTickets, 0}}}); }

void Shopper::enterStore(const std::string& button)
{
    player.tap(button);
    ASSERT_TRUE(reaches(GameNumber::IapStore));
}

void Shopper::enterPackages(const std::string& tab)
{
    player.wait(0.5); // the hub's buttons come in
    if (!player.find("package_button")) tap("menu_open");
    enterStore("package_button");
    tap(tab + "_tab_layer");
}

Vec2 Shopper::middle(const std::string& name)
{
    const Node* node = player.waitFor(name);
    return node ? node->toWorld({node->contentSize().width / 2, node->contentSize().height / 2}) : Vec2();
}

void Shopper::swipe(const std::string& area, float by) { player.drag(middle(area), middle(area) + Vec2{by, 0}); }

void Shopper::turnTo(const std::string& page, const std::string& area)
{
    // A page to the right of the area has a positive distance, so the drag goes left, and the
    // other way round. Less than 10 units off counts as arrived; after ten swipes the test fails
    // instead of going on for ever.
    for (int turns = 0; turns < 10; ++turns) {
        const float away = middle(page).x - middle(area).x;
        if (std::abs(away) < 10) return;
        swipe(area, away > 0 ? -250 : 250);
        player.wait(0.5);
    }
    ADD_FAILURE() << page << " never comes";
}

void Shopper::takeGoods()
{
    ASSERT_TRUE(player.waitFor("item_detail", 5));
    player.wait(0.5);
    closePopups();
}

void Shopper::closeByTapBeside()
{
    player.tap(Vec2{12, 20});
    player.wait(0.8);
}

void Shopper::expectAllIsBooked()
{
    expectBooksBalance();
    const int gold = count(Gold), diamonds = count(Diamonds);
    // The counts are taken before the new login, so that what comes back from the server is
    // compared with what the player saw.
    comeAgain();
    EXPECT_EQ(count(Gold), gold);
    EXPECT_EQ(count(Diamonds), diamonds);
    expectBooksBalance();
}

int Shopper::openOrders() const
{
    return static_cast<int>(
        std::ranges::count(android.store().purchases(), false, &outside::Store::Purchase::finished));
}

int Shopper::tracked(const std::string& action) const
{
    return static_cast<int>(std::ranges::count_if(servers.journal.entries(), [&](const outside::Journal::Entry& entry) {
        // The closing quote makes the name end there: pay does not match pay_done.
        return entry.host != "game" && entry.sent.find(action + '"') != std::string::npos;
    }));
}
