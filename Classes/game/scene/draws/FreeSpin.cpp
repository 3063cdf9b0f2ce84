// The prize wheel: a film buys a spin, the server names the prize, and the wheel stops on it.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/RewardVideo.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/scene/TopLayer.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/draws/WheelSpin.h"
#include "Classes/game/util/draws/AdsLotteryHelper.h"
#include "Classes/game/util/draws/WheelDeals.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "engine/nodes/Clipping.h"
#include "engine/nodes/Sprite.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"
#include "framework/nodes/ZvModalDialog.h"

#include <algorithm>

namespace {

using wheel_spin::PrizePtr;

constexpr char VideoKey[] = "ads_spin_draw_key", VideoSource[] = "2", Timer[] = "cooldown";
const std::string Folder = "game/ui/system/freeSpin/";
constexpr std::size_t Slots = 8;
constexpr int StaminaNotice = 1025, LastPlayQuestion = 2104;

AdsDrawStatus& plays() { return GameManager::getInstance()->summaryData.adsDrawStatus; }
int nextPrizes() { return GameManager::getInstance()->summaryData.spinDropId; }
std::string text(const std::string& id) { return TextHelper::translateEntryById(id); }

void track(const char* step, const std::string& detail = {}, const std::string& extra = {})
{
    BrightmereHelper::trackSingleEvent("ads", {"0", step, VideoSource, detail, extra});
}

class FreeSpin : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::FreeSpin; }

    bool init()
    {
        if (!PBase::init()) return false;
        initSceneJson("game/json/UI/System/freeSpin/freeSpin.json");
        initTopDisplay();
        showLayoutTexts();
        plate_ = need<QzLayer>("spin_plate_bg002");
        roll_ = need<QzLayer>("roll_layer");
        onTap("roll", [this] { onRollButtonClicked(); })->noClickMoveEffect();
        putPlateBehindRim();
        std::vector<std::string> lights;
        for (int frame = 1; frame <= 4; ++frame) lights.push_back(Folder + "plate00" + std::to_string(frame) + ".png");
        need<QzSprite>("spin_plate_bg001")->runAction(act::repeatForever(act::pictures(lights, 0.5f)));
        roll_->runAction(act::repeatForever(
            act::sequence({act::delay(0.4f), act::scaleTo(0.6f, 1.1f), act::delay(0.2f), act::scaleTo(0.6f, 1)})));
        refrishRewardsItems();
        settle();
        return true;
    }

    void onEntered() override
    {
        PBase::onEntered();
        schedule(
            Timer, [this](float) { cooldownUpdate(); }, 0.2f);
    }

    void onLeave() override
    {
        unschedule(Timer);
        PBase::onLeave();
    }

    void playGameBgMusic() override { AudioHelper::getInstance()->playGameBgMusic("BG:homepage"); }

    void onBackButtonClick() override
    {
        if (state_ != Ready || plays().playTimes != 1) return PBase::onBackButtonClick();
        PopupDialog* question = CommonGameDialog::createCommonTipsDialog(
            LastPlayQuestion, this,
            [this](TipDialog* asked) {
                asked->closeAndPlayCloseEffect();
                runActionDelay(0.5f, [this] { onRollButtonClicked(); });
            },
            [this](TipDialog*) { PBase::onBackButtonClick(); });
        if (!question) return PBase::onBackButtonClick();
        question->show(this, 3000);
        question->setClickOutsideCloseByTipModalDialog(true);
    }

    void onGetFreeVideoClosed(const std::string& key, bool isRewarded) override
    {
        if (key != VideoKey) return;
        if (isRewarded) return setState(Busy);
        track("4", {}, text("1228"));
    }

    void onGetFreeVideoUnlocked(const std::string& key) override
    {
        if (key != VideoKey) return PBase::onGetFreeVideoUnlocked(key);
        setState(Busy);
        auto roll =
            whileShown([this](const PrizePtr& prize, bool overflowsStamina) { startDraw(prize, overflowsStamina); });
        spinPrizeWheel(
            [roll](const SpinResult& result) mutable {
                roll(std::make_shared<wheel_spin::Prize>(result.prize), result.overflowsStamina);
            },
            whileShown([this] { settle(); }));
        track("5");
    }

private:
    enum State { Ready, Busy, CoolingDown };

    // --- at rest ---

    void setState(State state)
    {
        if (state == Ready && state_ != Ready) {
            roll_->setOpacity(0);
            roll_->runAction(act::fadeIn(0.4f));
        }
        state_ = state;
        roll_->setVisible(state == Ready);
        need<QzLayer>("time_layer")->setVisible(state == CoolingDown);
        write("daily_times_text",
              text("2320") + " " + outOf(std::max(plays().dailyTimes, 0), AdsLotteryHelper::getDailyLimitTimes("1")));
    }

    void settle()
    {
        const bool isReady = plays().isCanDraw();
        setState(isReady ? Ready : CoolingDown);
        const int left = std::min(plays().playTimes, plays().dailyTimes);
        if (isReady) {
            write("text_layer", text(left > 1 ? std::to_string(2329 + left) : "2303"));
        } else {
            write("text_layer", text(plays().dailyTimes > 0 ? "2304" : "2310"));
            showTimeLeft();
        }
    }

    void showTimeLeft()
    {
        write("time_limit", TextHelper::formatDuring2(plays().getNextRefrishTime() - ScheduleManager::getServerTime()));
    }

    void cooldownUpdate()
    {
        // A prize may have come late: then the next ones are due.
        if (state_ == Ready && prizesShown_ != nextPrizes()) return changePlate();
        if (state_ == Ready) settle(); // the day may have turned
        if (state_ != CoolingDown) return;
        if (plays().isCanDraw())
            changePlate();
        else
            showTimeLeft();
    }

    void refrishRewardsItems()
    {
        const bool isOpen = plays().isCanDraw();
        prizesShown_ = nextPrizes();
        prizes_ = AdsLotteryHelper::getDorpRewards(prizesShown_);
        prizes_.resize(std::min(prizes_.size(), Slots));
        for (std::size_t i = 0; i < Slots; ++i) {
            const std::string slot = "slot_" + std::to_string(i + 1);
            need<QzLayer>(slot)->setVisible(i < prizes_.size());
            if (i >= prizes_.size()) continue;
            initItemIcon(need<QzSprite>(slot + "_icon"), prizes_[i].itemId);
            need<QzSprite>(slot + "_icon")->setVisible(isOpen);
            write(slot + "_count", isOpen ? std::to_string(prizes_[i].count) : "?");
        }
        need<QzSprite>("plate_locked")->setVisible(!isOpen);
    }

    // Only what lies within the rim is seen of it.
    void putPlateBehindRim()
    {
        auto* opening = engine::create<Sprite>(Folder + "plate_locked.png");
        if (!opening) return;
        opening->setPosition(plate_->position());
        auto* window = engine::create<ClippingNode>(opening);
        window->setAlphaThreshold(0.1f);
        plate_->parent()->addChild(window);
        plate_->moveTo(window);
    }

    // The plate drops out of the rim, and the next one slides in from above, locked or with its prizes.
    void changePlate()
    {
        setState(Busy);
        AudioHelper::getInstance()->playGameEffect("Common:price_wheel_movein");
        const Vec2 home = plate_->position(), way{0, plate_->contentSize().height};
        const auto renew = [this, home, way] {
            refrishRewardsItems();
            plate_->setRotation(0);
            plate_->setPosition(home + way);
        };
        plate_->runAction(act::sequence({act::moveTo(0.5f, home - way), act::delay(0.3f), act::call(renew),
                                         act::moveTo(0.5f, home), act::call([this] { settle(); })}));
    }

    // --- a spin ---

    void onRollButtonClicked()
    {
        if (state_ != Ready) return;
        if (!QzUtils::isGetFreeRewardVideoReady(VideoKey)) return showTextTip(text("1228"));
        playButtonEffect();
        playRewardVideo(this, VideoKey, VideoSource);
    }

    void startDraw(const PrizePtr& prize, bool overflowsStamina)
    {
        setState(Busy);
        const auto slot = std::ranges::find(prizes_, prize->item());
        if (slot == prizes_.end()) return showPrize(*prize);
        // What doesn't fit in changes nothing that could tell.
        if (TopLayer* top = getTopLayer(); top && !overflowsStamina) top->holdBack({prize->item()});
        plate_->runAction(act::sequence({act::delay(0.5f), act::call([this] { onRollSpinBefore(); }),
                                         wheel_spin::turnTo(slot - prizes_.begin()),
                                         act::call([=, this] { onRollSpinEnd(prize, overflowsStamina); })}));
    }

    void onRollSpinBefore()
    {
        showMastLayer(TipDialog::ZOrder - 1, {0, 0, 0, 0});
        wheel_spin::tick(need<QzSprite>("arrow"));
        write("text_layer", text("2302"));
    }

    void onRollSpinEnd(const PrizePtr& prize, bool overflowsStamina)
    {
        const auto goOn = [this, prize] {
            runActionDelay(0.5f, [this, prize] { showPrize(*prize); });
            track("6", std::to_string(prize->item().itemId) + "." + std::to_string(prize->item().count));
        };
        PopupDialog* notice =
            overflowsStamina ? CommonGameDialog::createCommonTipsDialog(StaminaNotice, this) : nullptr;
        if (!notice) return goOn();
        notice->show(this);
        notice->setOnDialogCloseByTipModalDialog([goOn](ZvModalDialog*) { goOn(); });
    }

    void showPrize(wheel_spin::Prize& prize)
    {
        hideMastLayer();
        if (TopLayer* top = getTopLayer()) top->holdBack({});
        const auto [item, count] = prize.take();
        showItemDetail(item, count, ItemZ, PopsIn, RibbonType::Reward, ButtonType::Share, [this] { changePlate(); });
    }

    State state_ = Busy;
    int prizesShown_ = 0;
    std::vector<ItemCount> prizes_;
    QzLayer *plate_ = nullptr, *roll_ = nullptr; // children
};

} // namespace

PBase* createFreeSpin(SceneEnterCommand*) { return engine::create<FreeSpin>(); }
