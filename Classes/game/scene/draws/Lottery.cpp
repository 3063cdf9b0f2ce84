#include "Classes/game/scene/draws/Lottery.h"

#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/TopLayer.h"
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/draws/LotteryCollection.h"
#include "Classes/game/util/draws/DrawDeals.h"
#include "Classes/game/util/draws/LotteryConfigHelper.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Draws.h"
#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

constexpr int Pools = 3, DrawButton = 10012, Draw10Button = 10013, CrownShop = 3, BobTag = 2001;
constexpr char GuideName[] = "Lottery", Timer[] = "lottery_cooldown";
constexpr const char* PictureNodes[Pools] = {"ads", "ads_diamond", "ads_westeast"};

std::string tabOf(int pool) { return "page_0" + std::to_string(pool); }
std::string eventOf(int pool) { return "event_0" + std::to_string(pool); }
std::string text(const char* id) { return TextHelper::translateEntryById(id); }
SummaryData& summary() { return GameManager::getInstance()->summaryData; }

void bob(Node* bubble)
{
    Action* once = act::sequence({act::moveBy(0.6f, {0, 7}), act::moveBy(0.6f, {0, -7}), act::delay(0.7f)});
    bubble->runAction(act::repeatForever(act::sequence({act::repeat(once, 4), act::delay(2.3f)})))->setTag(BobTag);
}

} // namespace

PBase* createLottery(SceneEnterCommand* command)
{
    return engine::create<Lottery>(static_cast<LotteryCommand*>(command)->pool);
}

bool Lottery::init(int pool)
{
    if (!PBase::init()) return false;
    pool_ = std::clamp(pool, 1, Pools);
    initSceneJson("game/json/UI/System/lottery/lottery.json");
    initTopDisplay();
    showLayoutTexts();
    adaptOnResolution();
    initTabs();
    onTap("collection_btn", [this] { openLotteryCollection(pool_, this); });
    onTap("shop_button", [this] {
        playButtonEffect();
        openScene(GameNumber::DressStore, DressStoreCommand::create(CrownShop, -1));
    });
    takeTapsOn(need<Node>("shop_label"), need<QzSprite>("shop_button"));
    drawButton_ = putButton(DrawButton, [this] { onDrawButtonClick(); });
    drawButton_->setName("draw_button");
    putButton(Draw10Button, [this] { onDraw10ButtonClick(); })->setName("draw10_button");
    initContents();
    return true;
}

void Lottery::initTabs()
{
    for (int pool = 1; pool <= Pools; ++pool) {
        onTap(tabOf(pool) + "_bg", [this, pool] {
            if (QzUtils::canClick("LotteryTypeChange", 300) && pool != pool_) switchTo(pool);
        });
        onTap(eventOf(pool) + "_help_icon", [this] { showHelpTipsLayer(text("2553"), 10000); });
        bob(need<QzLayer>(eventOf(pool) + "_bubblebox_layer"));
    }
    auto* background = need<QzSprite>("lottery_bg");
    background->noClickMoveEffect();
    background->setTouchSwallowsTouches(false);
    background->setOnWillMoveTo([](Node*, QzTouchEvent&) { return false; });
    background->setOnTouchEnded([this](Node*, QzTouchEvent& event) {
        if (isDrawing_) return;
        if (event.isDragOutRight(40, 80, 20))
            switchTo(pool_ % Pools + 1);
        else if (event.isDragOutLeft(40, 80, 20))
            switchTo(pool_ == 1 ? Pools : pool_ - 1);
    });
}

void Lottery::adaptOnResolution()
{
    const float half = roomBeyondDesign().height / 2;
    for (const char* name : {"page_layer", "collection_layer", "shop_layer"})
        shift(need<Node>(name), {0, half - m_marginTop});
    for (const char* name : {"draw_layer", "draw10_layer"}) shift(need<Node>(name), {0, m_marginBottom - half});
}

// --- coming and going ---

void Lottery::onEnter()
{
    PBase::onEnter();
    playEnterAni();
    GuideModel::viewAppeared(GuideName, this);
}

void Lottery::onEntered()
{
    PBase::onEntered();
    schedule(
        Timer, [this](float) { refresh(); }, 1);
}

void Lottery::onLeave()
{
    unschedule(Timer);
    PBase::onLeave();
    GuideModel::viewLeft(GuideName, this);
}

void Lottery::updateEnterCommand(int)
{
    SceneManager::getInstance()->updateTopEntryCommand(getGameNumber(), LotteryCommand::create(pool_));
}

void Lottery::playEnterAni()
{
    const auto slideIn = [this](const char* name, float direction) {
        auto* layer = need<QzLayer>(name);
        const Vec2 home = layer->position();
        layer->setPosition(home + Vec2{0, direction * layer->contentSize().height});
        layer->setOpacity(0);
        layer->runAction(act::group({act::fadeIn(0.3f), act::moveTo(0.3f, home)}));
    };
    slideIn("page_layer", 1);
    slideIn("draw_layer", -1);
    slideIn("draw10_layer", -1);
    for (const char* name : {"shop_layer", "collection_layer", "tips_layer"}) {
        need<QzLayer>(name)->setOpacity(0);
        need<QzLayer>(name)->runAction(act::sequence({act::delay(0.7f), act::fadeIn(0.3f)}));
    }
}

// --- the pool ---

void Lottery::switchTo(int pool)
{
    playButtonEffect();
    pool_ = pool;
    initContents();
}

void Lottery::initContents()
{
    for (int pool = 1; pool <= Pools; ++pool) {
        show(std::string(PictureNodes[pool - 1]) + "_layer", pool == pool_);
        show(tabOf(pool) + "_choose_frame", pool == pool_);
    }
    QzLayer* picture = pictureLayer();
    picture->stopAllActions();
    picture->setOpacity(0);
    picture->runAction(act::fadeIn(0.2f));

    const ItemCount token = LotteryConfigHelper::getLotteryToken(pool_);
    write("tips_text_label", text("1568") + "x" + std::to_string(token.count));
    initItemIcon(need<QzSprite>("tips_item_icon"), token.itemId);
    refresh();
}

// All that a draw or the clock may change.
void Lottery::refresh()
{
    if (TopLayer* top = getTopLayer()) top->initLotteryCardData(LotteryConfigHelper::getLotteryCardId(pool_));
    for (int pool = 1; pool <= Pools; ++pool) show(tabOf(pool) + "_reddot", summary().getLotteryFreeTimes(pool) > 0);
    const auto [total, owned] = LotteryConfigHelper::getLotteryCollectionCount(pool_, haveProbabilityUpActivity(pool_));
    write("collection_label", text("7129004") + "  " + outOf(owned, total));
    showRateUpNotices();
    showPrice(false);
    showPrice(true);

    const int free = summary().getLotteryFreeTimes(pool_);
    const int wait = summary().lotteryDrawInfos[pool_].cdTime - ScheduleManager::getServerTime();
    write("daily_free_label", text("1552") + "  " + outOf(free, DrawTypeTemplate::get(pool_).tag2));
    write("cooldown_label", TextHelper::convertTimeToHourMinuteSecondFormat(std::max(wait, 0)));
    show("draw_free_layer", free > 0);
    show("cooldown_layer", free == 0 && wait >= 0);
}

void Lottery::showPrice(bool tenfold)
{
    const std::string area = tenfold ? "draw10" : "draw";
    const auto [kind, price, formerPrice] = paymentOfDraw(pool_, tenfold);
    const bool isPaid = kind != draw_rules::PaidWith::Nothing, isReduced = formerPrice > 0;
    show(area + "_price_layer", isPaid && !isReduced);
    show(area + "_sale_label", isReduced);
    if (!isPaid) return;
    initItemIcon(need<QzSprite>(area + (isReduced ? "_sale_coin" : "_coin")), price.itemId);
    write(area + "_price_label", text("1554") + " " + std::to_string(price.count));
    write(area + "_sale_price_old_label", std::to_string(formerPrice));
    write(area + "_sale_price_label", std::to_string(price.count));
}

void Lottery::showRateUpNotices()
{
    for (int pool = 1; pool <= Pools; ++pool) {
        const bool isRateUp = haveProbabilityUpActivity(pool);
        show(eventOf(pool) + "_bubblebox_layer", isRateUp);
        show(eventOf(pool) + "_help_icon", isRateUp);
        const auto [normal, limited] = LotteryConfigHelper::getLotteryAdsImgPath(pool);
        const std::string& file = isRateUp && !limited.empty() ? limited : normal;
        auto* picture = need<QzSprite>(std::string(PictureNodes[pool - 1]) + "_picture");
        if (picture->getSpriteFileName() != file) picture->loadSpriteTexture(file);
    }
}

QzLayer* Lottery::pictureLayer() { return need<QzLayer>(std::string(PictureNodes[pool_ - 1]) + "_layer"); }

void Lottery::show(const std::string& name, bool visible) { need<Node>(name)->setVisible(visible); }
