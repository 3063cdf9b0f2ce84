/*
 * Follows rewards from their appearance to the callback that reports their end: single items in a
 * row, the panel with all of them, notices of complete outfits and banners. The tests move time on
 * in small waits, tap beside the panel to close it, and count the visible nodes of a given name in
 * the scene. A counter raised by the callback shows that it comes once, after the last item has
 * gone. The later tests check counts and dots on buttons and the pictures of items.
 */
#include "Classes/common/dialogs/GetRewardsDialog.h"
#include "engine/core/Events.h"
#include "engine/text/Label.h"
#include "tests/scenes/Stage.h"
#include "tests/scenes/Wardrobe.h"

using enum GameNumber;

namespace {

// Gold is the only entry with a count above 1 and stands second; the tests below rely on this
// order and on there being five.
const std::vector<ItemCount> gifts{{310002, 1}, {ItemId::Gold, 250}, {320003, 1}, {380002, 1}, {340003, 1}};
constexpr Vec2 Beside{10, 10};

} // namespace

class Rewards : public Stage {
protected:
    // Walks the tree from the scene down, a parent before its children. A hidden node ends its
    // branch, so a visible child below it is not found. The scene keeps the nodes; the pointers
    // are good only while they stay in it.
    std::vector<const Node*> shown(const std::string& name) const
    {
        std::vector<const Node*> found;
        // A lambda has no name for itself inside its body, so it is handed in as the first
        // argument.
        const auto look = [&](const auto& self, const Node* node) -> void {
            if (!node->isVisible()) return;
            if (node->name() == name) found.push_back(node);
            for (const Ref<Node>& child : node->children()) self(self, child);
        };
        look(look, scene());
        return found;
    }
    std::size_t countShown(const std::string& name) const { return shown(name).size(); }

    Wardrobe wardrobe;
};

TEST_F(Rewards, ComeOneAfterTheOther)
{
    int finished = 0;
    scene()->showItemDetailList({gifts.begin(), gifts.begin() + 3}, 0, 2999, [&] { ++finished; });
    // One round for each of the three gifts; only the gold in the middle shows its count. The
    // callback must stay silent through all three rounds up to the tap.
    for (const bool isCounted : {false, true, false}) {
        player.wait(0.6);
        EXPECT_EQ(countShown("item_detail"), 1u);
        EXPECT_EQ(player.sees(" x250"), isCounted);
        EXPECT_EQ(finished, 0);
        player.tap(Beside);
        player.wait(0.6);
        EXPECT_EQ(countShown("item_detail"), 0u) << "the next one waits until this one has gone";
        player.wait(0.1);
    }
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(countShown("item_detail"), 0u);
}

TEST_F(Rewards, OfTwoListsAtOnceTheLastOneTakesTheDimmingAlong)
{
    const Vec2 corner{3, 3};
    // A white layer below gives the corner a known bright colour, so that dimming surely changes
    // it.
    scene()->addChild(engine::create<ColorLayer>(Color4(255, 255, 255, 255)));
    const Color4 clear = player.colorAt(corner);
    int finished = 0;
    for (const int gold : {100, 200}) scene()->showItemDetailList({{ItemId::Gold, gold}}, 0, 2999, [&] { ++finished; });
    player.wait(0.6);
    const Color4 dimmed = player.colorAt(corner);
    EXPECT_NE(dimmed, clear);
    player.tap(Beside);
    player.wait(1);
    EXPECT_EQ(finished, 1);
    // The same shade as with both lists open: two lists do not darken the scene twice, and the
    // first to close does not take the dimming away.
    EXPECT_EQ(player.colorAt(corner), dimmed);
    player.tap(Beside);
    player.wait(1);
    EXPECT_EQ(finished, 2);
    EXPECT_EQ(player.colorAt(corner), clear);
}

TEST_F(Rewards, CanBeSkippedAndAreThenShownTogether)
{
    int finished = 0;
    Events::get().dispatch("EVENT_SHOW_AWARD_WITH_CUSTOM_DATA",
                           GetRewardEvnetData{.withSkip = true, .onFinished = [&] { ++finished; }, .rewards = gifts});
    player.wait(0.6);
    player.tap(Beside);
    player.wait(1.2); // the second one is there
    // The button is a direct child of the scene and is known by its picture. The cast gives null
    // for children that are not sprites, and these are passed over.
    const auto skip = std::ranges::find_if(scene()->children(), [](const Ref<Node>& child) {
        const auto* sprite = dynamic_cast<QzSprite*>(child.get());
        return sprite && sprite->getSpriteFileName().ends_with("skip.png");
    });
    ASSERT_NE(skip, scene()->children().end());
    player.tap(skip->get());
    player.wait(1.5);
    // All five are on the panel, also the first one, which had already been shown and closed. The
    // callback still waits for the panel to close.
    EXPECT_EQ(countShown("item_layer"), 5u);
    EXPECT_FALSE((*skip)->isVisible());
    EXPECT_EQ(finished, 0);
    player.tap(Beside);
    player.wait(2);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(countShown("item_layer"), 0u);
}

TEST_F(Rewards, FillRowsOfFive)
{
    std::vector<ItemCount> seven(gifts);
    // Copies from gifts and not from seven itself, whose iterators could become invalid while it
    // grows.
    seven.insert(seven.end(), gifts.begin(), gifts.begin() + 2);
    seven.front().count = 2;
    GetRewardsDialog::showView(seven);
    player.wait(0.5);
    const auto cells = shown("item_layer");
    ASSERT_EQ(cells.size(), 7u);
    // Index 5 is the sixth cell, the first of the second row, so it stands below index 0. Two of
    // the seven cells are gold, which leaves five with stars.
    EXPECT_EQ(cells[5]->x(), cells[0]->x());
    EXPECT_EQ(countShown("item_start"), 5u) << "currencies have no stars, clothes have nothing else";
    EXPECT_TRUE(player.sees("250"));
}

TEST_F(Rewards, KeepTheirHintOnThePanel)
{
    // A full row and a single reward, as the panel may differ in size between them.
    for (const int count : {5, 1}) {
        GetRewardsDialog::showView({gifts.begin(), gifts.begin() + count});
        player.wait(0.5);
        const Node* panel = player.find("reward_bg");
        // The panel's own space, starting at zero. The hint's origin goes through world
        // coordinates into that space; this one point is checked, not the whole width of the text.
        const Rect room{{}, panel->contentSize()};
        const auto* hint = player.find("close_label")->userObjectAs<Label>();
        EXPECT_TRUE(room.contains(panel->toNode(hint->toWorld({})))) << count << " rewards";
        player.tap(Beside);
        player.wait(1);
    }
}

TEST_F(Rewards, CompleteOutfitsAreCelebratedOnce)
{
    ItemDataManager* items = ItemDataManager::getInstance();
    int finished = 0;
    scene()->showCongratNoticeDialog({{CongratNoticeType::Outfit, 1001}, {CongratNoticeType::Outfit, 1002}}, 0,
                                     [&] { ++finished; });
    player.wait(0.5);
    EXPECT_TRUE(player.sees("Garden Party"));
    player.tap(Beside);
    player.wait(1.2);
    // An outfit is marked when its notice has gone, not when it appears: 1002 is on the screen by
    // now and still unmarked.
    EXPECT_TRUE(items->getOutfitById(1001)->isTipsShown);
    EXPECT_FALSE(items->getOutfitById(1002)->isTipsShown);
    EXPECT_TRUE(player.sees("Harbour Walk"));
    EXPECT_FALSE(player.sees("Garden Party"));
    player.tap(Beside);
    player.wait(1);
    EXPECT_TRUE(items->getOutfitById(1002)->isTipsShown);
    EXPECT_EQ(finished, 1);
}

TEST_F(Rewards, BannersWaitForEachOtherInPairs)
{
    scene()->showGXTips(std::vector<std::string>{"One", "Two", "Three", "Four"});
    struct Moment {
        double wait;
        std::string seen;
    };
    // The waits add up to 0.3, 0.8, 3.1, 3.45, 4.05 and 4.55 seconds. "One" leaves before "Two",
    // and "Three" starts only when both have gone.
    for (const auto& [wait, seen] : {Moment{0.3, "One"}, Moment{0.5, "One Two"}, Moment{2.3, "One Two"},
                                     Moment{0.35, "Two"}, Moment{0.6, "Three"}, Moment{0.5, "Three Four"}}) {
        player.wait(wait);
        std::string shown;
        // Takes in all texts on the screen, so anything else written on this scene would break the
        // comparison.
        for (const std::string& text : player.texts()) shown += (shown.empty() ? "" : " ") + text;
        EXPECT_EQ(shown, seen);
    }
}

// --- what scenes put around their buttons ---

TEST_F(Rewards, ButtonsCarryCountsAndDots)
{
    auto* button = QzSprite::create("game/ui/kit/menu_mail.png");
    button->setPosition(300, 600);
    scene()->addChild(button);
    PBase::setCountOnButton(button, nullptr, 5);
    // A second count replaces the first on the same child instead of adding another.
    PBase::setCountOnButton(button, nullptr, 12);
    EXPECT_EQ(button->children().size(), 1u);
    EXPECT_TRUE(player.sees("12"));
    PBase::setCountOnButton(button, nullptr, 0);
    EXPECT_FALSE(player.sees("12"));

    auto* other = QzSprite::create("game/ui/kit/menu_task.png");
    scene()->addChild(other);
    PBase::showRedTipsInButton(other, nullptr, false);
    EXPECT_TRUE(other->children().empty());
    // The dot is made on the first true and afterwards only hidden or shown, so there is one child
    // in each round.
    for (const bool shown : {true, false, true}) {
        PBase::showRedTipsInButton(other, nullptr, shown);
        ASSERT_EQ(other->children().size(), 1u);
        EXPECT_EQ(other->children().front()->isVisible(), shown);
    }
    // The dot rests at scale 0.8 and swells for a moment after about ten seconds; half a second
    // later it is back at rest.
    player.wait(10.2);
    EXPECT_GT(other->children().front()->scale(), 0.9f);
    player.wait(0.5);
    EXPECT_FLOAT_EQ(other->children().front()->scale(), 0.8f);
}

TEST_F(Rewards, ItemPicturesFitTheirPlaces)
{
    auto* place = engine::create<QzLayer>();
    place->setContentSize({100, 100});
    place->setIgnoresAnchor(false);
    scene()->addChild(place);
    constexpr int Tag = 7;
    for (const int itemId : {310002, 320003, 380002, 2000002, ItemId::Gold}) {
        PBase::loadDressItemImage(itemId, place, Tag);
        // The picture becomes a child of the scene, not of the place, and is found by its tag.
        // Loading the next item removes the one before, which the count of 1 below confirms.
        Node* picture = scene()->childByTag(Tag);
        ASSERT_TRUE(picture) << itemId;
        const Size size = picture->contentSize() * picture->scale();
        // The longer side decides: 400 by 200 at scale 0.25 gives 100 by 50 and passes. The extra
        // 0.01 allows for rounding.
        EXPECT_LE(std::max(size.width, size.height), 100.01f) << itemId;
        EXPECT_GT(std::max(size.width, size.height), 40) << itemId;
        EXPECT_EQ(std::ranges::count(scene()->children(), Tag, [](const auto& child) { return child->tag(); }), 1);
    }
}

TEST_F(Rewards, DefaultClothesLookAsThePlayerChose)
{
    // Variant 2 leads to the second picture, while 0, no choice made, falls back to the first.
    for (const auto& [variant, ending] : {std::pair{2, "_02.png"}, std::pair{0, "_01.png"}})
        EXPECT_TRUE(PBase::createItemIcon(310001, variant)->getSpriteFileName().ends_with(ending));
    EXPECT_FALSE(PBase::createItemIcon(999999));
    EXPECT_FALSE(PBase::initItemIcon(nullptr, 310001));
}
