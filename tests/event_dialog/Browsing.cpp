/*
 * Moves through the pages of the event dialog for the tests that derive from Browsing. come()
 * prepares the account, and visit() opens a page and keeps its dialog, which the other steps rely
 * on. at() turns a path into a visible node, and read(), tap() and the checks of requests are
 * built on it.
 */
#include "tests/event_dialog/Browsing.h"

#include "engine/text/Label.h"
#include "events/ActivityPages.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/ZvModalDialog.h"
#include "tests/support/Sight.h"

void Browsing::come(const std::map<int, int>& items, const outside::EventProgress::Values& counters)
{
    const auto count = [&](outside::Player& her) {
        for (const auto& [event, values] : counters)
            for (const auto& [key, value] : values) her.state<outside::EventProgress>().counters[event][key] = value;
    };
    arrive({.items = items, .day = EveryPage, .prepare = count});
}

void Browsing::visit(int event)
{
    if (dialog && dialog->isRunning())
        dialog->reload(event);
    else if (hasPageOverMap(event))
        enter(event);
    else
        dialog = ActivityDialog::open(PBase::getInstance(), event);
    player.wait(1.2);
    ASSERT_TRUE(dialog && page());
    ASSERT_EQ(page()->activityId, event);
}

void Browsing::enter(int event)
{
    openList();
    tapInList(event);
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    player.waitFor("activity_scroll_rect");
    dialog = dynamic_cast<ActivityDialog*>(Sight().dialog()->getContentNode());
}

void Browsing::leave()
{
    player.tap(dialog->findByName("close"));
    player.wait(1);
}

Node* Browsing::at(const std::string& path) const
{
    // Splits at the last slash and looks the front part up first: for "a/b/c" it finds "a/b" and
    // searches that for "c". Since the inner call returns null for what is hidden, an unseen
    // parent hides what is within it.
    const std::size_t slash = path.rfind('/');
    Node* node = nullptr;
    if (slash != std::string::npos) {
        const Node* around = at(path.substr(0, slash));
        node = around ? around->findByName(path.substr(slash + 1)) : nullptr;
    } else if (path.starts_with('#')) {
        node = page()->tierList().cell(std::stoi(path.substr(1)));
    } else {
        node = dialog && page() ? page()->findByName(path) : nullptr;
        if (!node) node = player.find(path);
    }
    return node && QzUtils::isVisibleInParent(node) ? node : nullptr;
}

std::string Browsing::read(const std::string& path) const
{
    const Node* place = at(path);
    const Label* label = place ? place->userObjectAs<Label>() : nullptr;
    // An empty string may mean a missing node, one without a label, a hidden label or an empty
    // text.
    return label && label->isVisible() ? label->text() : "";
}

void Browsing::tap(const std::string& path, double seconds)
{
    Node* node = at(path);
    ASSERT_TRUE(node) << "she sees no " << path;
    player.tap(node);
    player.wait(seconds);
}

void Browsing::tapTwice(const std::string& path)
{
    ASSERT_TRUE(at(path)) << path;
    // The spot is fixed before the first tap, so the second lands there even if the node has moved
    // or gone by then.
    const Vec2 place = Player::middleOf(at(path));
    player.tap(place);
    player.tap(place);
    player.wait(1);
}

void Browsing::flip() { tap(pageTemplateOf(page()->activityType)->name("$_switch_bg")); }

void Browsing::take()
{
    ASSERT_TRUE(player.waitFor("item_detail", 8));
    // Popups may come one after another; the 20 rounds keep one that won't close from holding the
    // test forever.
    for (int taps = 0; taps < 20 && player.find("item_detail"); ++taps) {
        player.wait(1);
        player.tap(Vec2{10, 10});
        player.wait(1);
    }
}

void Browsing::share()
{
    player.wait(2);
    player.tap("share_facebook");
    player.wait(2);
    if (player.find("item_detail")) player.tap("item_detail");
    player.wait(1);
}

void Browsing::expectTip(const std::string& path, const std::string& words)
{
    const std::vector<std::string> requests{Claim, "/bargainitem", "/atvcopygivegift"};
    const auto all = [&] { return sent(requests[0]) + sent(requests[1]) + sent(requests[2]); };
    const std::size_t before = all();
    tap(path, 0.3);
    EXPECT_TRUE(player.sees(words)) << path << ": " << words;
    EXPECT_EQ(all(), before) << path;
    // Gives the tip time to go, so that the next check can't find these words still on the screen.
    player.wait(4);
}

void Browsing::expectGrantedOnce(const std::string& request, const std::string& path, double seconds)
{
    SCOPED_TRACE(request + " by " + path);
    const std::size_t before = sent(request);
    // The refusal must leave the page uncovered and the button usable, because the same path is
    // tapped again at the end. A test that starts from none finds sent() at 2 afterwards.
    refuseNext(request, 9);
    tap(path, seconds + 0.4);
    EXPECT_EQ(sent(request), before + 1);
    EXPECT_FALSE(PBase::getInstance()->isCovered());
    EXPECT_FALSE(player.find("item_detail"));
    expectBooksBalance();
    expectCountsOnce(request, [&] { tap(path, seconds); });
}
