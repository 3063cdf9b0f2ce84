// A wheel of prizes. Each greeting card that the player shares brings a spin.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/draws/WheelSpin.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "Classes/game/util/draws/AdsLotteryHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "engine/animation/Action.h"
#include "events/EventRequest.h"
#include "events/dialog/pages/Pages.h"
#include "events/pieces/EventTips.h"

namespace {

using wheel_spin::PrizePtr;

// Runs a prize wheel whose spins are counted in allTime. A tap fades the button out and then sends
// the draw request; the answer takes one spin off and hands the prize to the wheel, which turns to
// its segment before the prize is shown. From the request on, the map's currency figures are held;
// a refusal, an empty reward, the showing of the prize and leaving the page each release them.
// getReady then puts wheel and button back for the next spin.
constexpr int ChancesADay = 3;

// Hands out a reference, so that the count taken off after a draw changes the shared game data and
// the next refresh sees it.
GreetingCardsActivityData& chancesIn(int activityId)
{
    return GameManager::getInstance()->activityData.getGreetingCardsActivityData(activityId);
}

class GreetingCardsActivityLayer : public ActivityLayerBase {
public:
    void onLeave() override
    {
        // The covering layer belongs to the scene and not to this page. Leaving in mid-turn must
        // take it away here, or it could stay over the scene with no onRollEnd to hide it.
        if (isTurning_) scene()->hideMastLayer();
        holdAmounts(false);
        ActivityLayerBase::onLeave();
    }

private:
    void doFristShowEvent() override
    {
        putRichText(need<QzLayer>(named("$_txt_label")), activityTemplate->info1, RichTextAlign::Left);
        std::vector<std::string> lights;
        for (int frame = 1; frame <= 4; ++frame)
            lights.push_back("game/ui/system/freeSpin/plate00" + std::to_string(frame) + ".png");
        need<Node>("spin_plate_bg001")->runAction(act::repeatForever(act::pictures(lights, 0.5f)));
        wheelPlate = need<Node>("spin_plate_bg002");
        rollButton = need<QzSprite>("roll");
        onTap("roll", [this] { onRollBtnClick(); })->noClickMoveEffect();
        // The button stays hidden until fillSegments has run, so no spin can start before there
        // are segments. If there are no prizes, it is not shown then either.
        rollButton->setVisible(false);
        onButton("jump_btn", [this] { makeCard(); });
        runActionDelay(0.3f, [this] { fillSegments(); });
    }

    void makeCard()
    {
        if (!isStillOpen(scene(), *activityTemplate)) return;
        const auto blankCard = [] { return GreetingCardCommand::create(); };
        const Road road{.scene = GameNumber::GreetingCardScene, .function = features::LookBook, .command = blankCard};
        road.take(scene());
    }

    void fillSegments()
    {
        constexpr int OddStyle = 1098, EvenStyle = 1097;
        plateRewards = AdsLotteryHelper::getDorpRewards(leadingInt(activityTemplate->Para));
        auto* pattern = need<QzLayer>("segment");
        // The order of plateRewards is the order of the segments, and startRoll relies on that to
        // turn the wheel to the right place.
        for (int place = 0; const auto& [item, count] : plateRewards) {
            const LayoutPart segment = LayoutPart::copy(pattern, wheelPlate);
            copyNodeTransform(segment.root(), pattern);
            segment.root()->setName("segment_" + std::to_string(place));
            segment.root()->setRotation(wheel_spin::degreesOf(place));
            PBase::initItemIcon(segment.sprite("segment_icon"), item);
            // place is raised only here, after name and rotation have used it. The first segment
            // is therefore segment_0 at the angle for 0, yet counts as number 1 and gets the odd
            // style.
            writeInStyle(segment, "segment_count", std::to_string(count), ++place % 2 ? OddStyle : EvenStyle);
        }
        rollButton->setVisible(!plateRewards.empty());
    }

    void refreshTokenData() override
    {
        const GreetingCardsActivityData& chances = chancesIn(activityId);
        write("daily_count_label", outOf(chances.dailyTime, ChancesADay));
        write("cost_count_label", std::to_string(chances.allTime));
        rollButton->setGrayEnabled(chances.allTime <= 0);
    }

    // --- a spin ---

    void onRollBtnClick()
    {
        // The count is checked at the tap itself, apart from the gray look that refreshTokenData
        // gives the button.
        if (chancesIn(activityId).allTime <= 0) return;
        // Disabled at once, because the request leaves only after 0.7 seconds of waiting and
        // fading, and a second tap in that time would start another one.
        rollButton->setEnabled(false);
        rollButton->runAction(act::sequence(
            {act::delay(0.2f), act::fadeOut(0.5f), act::hide(), act::call([this] { onGetRewardReq(); })}));
    }

    // The map's, which would tell the prize before the wheel does.
    void holdAmounts(bool areHeld) const
    {
        // The cast gives null when the page is open over a scene other than the map. There are no
        // figures to hold then, and nothing happens.
        if (auto* map = dynamic_cast<ChapterMap*>(scene())) map->getMenu()->holdCurrencies(areHeld);
    }

    void onGetRewardReq()
    {
        holdAmounts(true);
        // Sending and booking use this copy of the id and not the page, so the spin can be taken
        // off even if the page has gone by the time the answer comes.
        const int id = activityId;
        auto comeBack = whileShown([this] { getReady(); });
        makeEventDeal(
            id, {.send = [id](ReplyCallback reply) { NetworkDataHelper::onGreetingCardDrawReq(id, std::move(reply)); },
                 .error = GameErrorCode::GreetingCardReward,
                 .onRefused = [comeBack](int, const Json*) mutable { return comeBack(), false; },
                 .rewardsKey = "reward",
                 .book = [id](const Json&, Receipt&) { --chancesIn(id).allTime; },
                 .source = BrightmereSource::Share,
                 .onGranted =
                     [comeBack, roll = whileShown([this](PrizePtr prize) { startRoll(std::move(prize)); })](
                         const Receipt& receipt) mutable {
                         // Without a reward there is no segment to turn to, so the page goes
                         // straight back to its ready state. Otherwise the first reward alone
                         // decides where the wheel stops.
                         if (receipt.rewards.empty())
                             comeBack();
                         else
                             roll(std::make_shared<wheel_spin::Prize>(receipt.rewards.front()));
                     },
                 .show = Deal::Show::ByScreen});
    }

    void startRoll(PrizePtr prize)
    {
        const auto segment = std::ranges::find(plateRewards, prize->item());
        // A prize that is not on the wheel is shown at once, without a turn. The scene has not
        // been covered at this point, so there is nothing to uncover.
        if (segment == plateRewards.end()) return showPrize(*prize);
        // The distance from the start of the list is the same place number that set the segment's
        // angle: a match on the third entry gives 2.
        wheelPlate->runAction(act::sequence({act::delay(0.5f), act::call([this] { onRollBefore(); }),
                                             wheel_spin::turnTo(segment - plateRewards.begin()),
                                             act::call([this, prize] { onRollEnd(prize); })}));
    }

    void onRollBefore()
    {
        // The flag and the covering layer go together: both are set here and both are cleared in
        // onRollEnd, so that onLeave can tell whether there is a layer to hide. The layer's colour
        // is fully transparent, so the wheel stays in view.
        isTurning_ = true;
        scene()->showMastLayer(3000, {0, 0, 0, 0});
        wheel_spin::tick(need<Node>("arrow"));
    }

    void onRollEnd(const PrizePtr& prize)
    {
        isTurning_ = false;
        scene()->hideMastLayer();
        // The pause leaves the wheel standing on its segment for half a second before the prize
        // comes up.
        runActionDelay(0.5f, [this, prize] { showPrize(*prize); });
    }

    void showPrize(wheel_spin::Prize& prize)
    {
        // The wheel has told the prize by now, so the figures on the map may show it too.
        holdAmounts(false);
        const auto [item, count] = prize.take();
        scene()->showItemDetail(item, count, PBase::ItemZ, PBase::PopsIn, RibbonType::Reward, ButtonType::Share,
                                whileShown([this] { getReady(); }));
    }

    void getReady()
    {
        // A refusal or an empty reward comes here without passing through showPrize, so the
        // figures have to be released here as well.
        holdAmounts(false);
        // Each spin starts from angle 0, the position in which the segments were laid out.
        wheelPlate->setRotation(0);
        // Undoes what the tap did to the button, which was disabled, faded out and hidden. All
        // three have to be reversed, or it would stay unseen or dead.
        rollButton->setOpacity(255);
        rollButton->setVisible(true);
        rollButton->setEnabled(true);
        refreshTokenData();
    }

    Node* wheelPlate = nullptr; // nodes of the layout
    QzSprite* rollButton = nullptr;
    std::vector<ItemCount> plateRewards;
    bool isTurning_ = false;
};

} // namespace

ActivityLayerBase* createGreetingCardsActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<GreetingCardsActivityLayer>(layout, row);
}
