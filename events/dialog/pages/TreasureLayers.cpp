// The two treasure hunts: with goods for the tokens in the boxes, or with two neighbours who want the gifts in them.
#include "Classes/common/widgets/Arrows.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/game/util/items/Owned.h"
#include "events/dialog/Motions.h"
#include "events/dialog/pages/Pages.h"
#include "events/dialog/pages/TreasureAreaLayer.h"
#include "events/stories/FavourDialogs.h"
#include "events/stories/Favours.h"
#include "framework/lists/QzScrollLayer.h"

namespace {

// Shows the goods on offer in a list that scrolls sideways, with an arrow over its end, above the
// area of the boxes. The list is finished before the area is built, and what happens to the boxes
// afterwards is left to the base.
class MapFindTreasureActivityLayer : public TreasureAreaLayer {
    void doFristShowEvent() override
    {
        QzScrollLayer* goods = rewardItems.list();
        goods->setTouchSwallowsTouches(true); // or the pages would turn with it
        Node* back = need<Node>(named("$_content_exchange_upbutton"));
        const float cell = need<Node>(named("$_exchange_item_layer"))->contentSize().width;
        // The arrow shows once the list stands at least one cell away from its maximum position:
        // with cells 100 wide and a maximum of 0, it appears from x = -100 downwards. The captures
        // are copies, because the lambda goes on running after this method has returned.
        const auto showArrow = [=](float) { back->setVisible(goods->x() <= goods->getMaxPosition() - cell); };
        // Called once by hand, so that the arrow is right before the schedule first runs.
        showArrow(0);
        goods->schedule("back arrow", showArrow, 0);
        bob(back);
        initMapFindRefrishLayer();
    }
};

struct Side {
    int character;
    std::string name;
};
// The number is what the favours functions know a character by; the name is the part that her
// layout nodes have in common, as in "left_heart_01" or "sent_left_layer".
const Side sides[] = {{1, "left"}, {2, "right"}};

class NewFavorPointLayerActivityLayer : public TreasureAreaLayer {
public:
    void onEnter() override
    {
        TreasureAreaLayer::onEnter();
        listen(favours::Changed, [this](Event&) { refreshAreas(); });
    }

private:
    // The sides come first, because refreshRewardsLayer needs the bars that initSide hangs on the
    // hearts. The positions must be saved while the page is still unfolded, since fold() measures
    // from them.
    void doFristShowEvent() override
    {
        initHelpButton("$_help_btn", "2604");
        for (const Side& side : sides) initSide(side);
        auto* window = need<QzLayer>(named("$_content_rect"));
        // The window cuts off whatever leaves its own rectangle, so the layers that fold() moves
        // down by its height vanish instead of covering what is below.
        window->setClipArea({{}, window->contentSize()});
        window->setClipEnabled(true);
        for (QzLayer* layer : foldedLayers()) layer->saveCurrentPosition();
        initFoldArrow(need<QzSprite>(named("$_content_anrrow")), [this] { fold(); });
        initMapFindRefrishLayer();
    }

    Node* heartOf(const Side& side, int number) { return need<Node>(side.name + "_heart_0" + std::to_string(number)); }

    void initSide(const Side& side)
    {
        // Hearts count from 1, as their nodes do. The full heart is laid over the middle of the
        // empty one, and its bar uncovers as much of it as has been earned.
        for (int number = 1; number <= favours::Hearts; ++number) {
            Node* heart = heartOf(side, number);
            QzSprite* full = QzSprite::create("game/ui/system/activity/template20/20_heart_02.png");
            full->setPosition(heart->contentSize().width / 2, heart->contentSize().height / 2);
            heart->addChild(full);
            // The bar is kept as the heart's user object, which is where refreshRewardsLayer looks
            // for it.
            heart->setUserObject(barOf(full));
        }
        write("sent_" + side.name + "_label", text("2500"));
        onTap(side.name + "_reward_layer", [this, who = side.character] {
            NewFavorPointAwardDialog::showView(*activityTemplate, who, scene());
        })->noClickMoveEffect();
        onTap("sent_" + side.name + "_layer", [this, who = side.character] {
            NewFavorPointGiftDialog::showView(*activityTemplate, who, scene());
        })->noClickMoveEffect();
    }

    // Draws points, hearts and red dots anew from the favours functions and keeps nothing itself,
    // so it can run as often as something changes. It counts on initSide having run for both
    // sides.
    void refreshRewardsLayer() override
    {
        for (const auto& side : sides) {
            const int who = side.character;
            write(side.name + "_lovepoint_num_label", std::to_string(favours::pointsOf(*activityTemplate, who)));
            // The number runs along with the percentages, so the first value goes to heart 01.
            // There may be no more values than favours::Hearts, as no further heart was given a
            // bar.
            for (int number = 1; const float percent : favours::heartsOf(*activityTemplate, who))
                heartOf(side, number++)->userObjectAs<ProgressNode>()->setPercentage(percent);
            show(side.name + "_reddot", std::ranges::count(favours::rewardsOf(*activityTemplate, who),
                                                           RewardState::Available, &ActivityAwardInfo::state) > 0);
            show("sent_" + side.name + "_reddot", std::ranges::any_of(favours::giftsFor(who), owns));
            show("sent_" + side.name + "_layer", !favours::isFull(*activityTemplate, who));
        }
    }

    // They hold gifts for the two, who take no more once their hearts are full.
    bool needsBoxes() override
    {
        const auto isFull = [this](const Side& side) { return favours::isFull(*activityTemplate, side.character); };
        // One side that still takes gifts is enough to go on asking for boxes. Only when both are
        // full does the answer become no, and then asking also shows the message, so this is not a
        // silent query.
        if (!std::ranges::all_of(sides, isFull)) return true;
        scene()->tell("401001");
        return false;
    }

    std::array<QzLayer*, 2> foldedLayers()
    {
        return {need<QzLayer>("fold_layer"), need<QzLayer>(named("$_content_layer"))};
    }

    // The state is flipped first, and the arrow and the layers then follow the new value. The
    // target is reckoned from the saved position and not from the present one, so quick taps
    // during a slide can't make the layers drift.
    void fold()
    {
        uncoverAfterFailure();
        contentExpanded = !contentExpanded;
        turnFoldArrow(need<Node>(named("$_content_anrrow")), contentExpanded);
        // Unfolded, the layers go back to where they were saved; folded, they lie the window's
        // height and 2 more below that, so 302 for a window of 300.
        const float sunk = contentExpanded ? 0 : need<Node>(named("$_content_rect"))->contentSize().height + 2;
        for (QzLayer* layer : foldedLayers()) slideTo(layer, layer->getSavedPosition() - Vec2{0, sunk});
    }

    // Starts as true to match the layout, whose positions are saved unfolded.
    bool contentExpanded = true;
};

} // namespace

ActivityLayerBase* createMapFindTreasureActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<MapFindTreasureActivityLayer>(layout, row);
}

ActivityLayerBase* createNewFavorPointLayerActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<NewFavorPointLayerActivityLayer>(layout, row);
}
