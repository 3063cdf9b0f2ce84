/*
 * Holds the table of the buttons in the hub's left column and the functions its rows point to. A
 * row's state function works out from the game's managers whether the button is shown, its text
 * and its dot; nothing is kept here between calls. SideButton::now puts the check for a locked
 * feature in front of that. The open functions answer a tap, and the decorate functions then draw
 * what a State can't carry. As both state and decorate run again and again, they have to be cheap
 * to repeat and leave nothing piling up.
 */
#include "Classes/game/scene/map/SideButtons.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/RewardVideo.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "Classes/game/scene/purchases/GiftPushDialog.h"
#include "Classes/game/scene/purchases/IapPackageItem.h"
#include "Classes/game/scene/purchases/LimitTimeGiftDialog.h"
#include "Classes/game/util/draws/WheelDeals.h"
#include "Classes/game/util/items/DressItem.h"
#include "Classes/game/util/items/OutfitBase.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/FirstChargeModel.h"
#include "Classes/game/util/returns/Returns.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/studios/DesignGuide.h"
#include "Classes/game/util/tasks/DailyGoalTaskManager.h"
#include "Classes/game/util/tasks/LimitTaskModel.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "events/ActivityHelper.h"
#include "events/ActivityViewConfig.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

using State = SideButton::State;

// Empty at zero or below, so a countdown that has run out hides its plate instead of showing a
// negative time.
std::string timeLeft(int seconds) { return seconds > 0 ? TextHelper::formatDuring(seconds) : ""; }
std::string timeUntil(int moment) { return timeLeft(moment - ScheduleManager::getServerTime()); }

// --- the prize wheel ---

State wheel()
{
    // Closed, the wheel has no button. With a spin left it has a dot and no text; otherwise the
    // text counts down to the next refresh. lightWheel tells the two apart by these fields.
    if (!isPrizeWheelOpen()) return {};
    if (isSpinLeft()) return {.shown = true, .dot = true};
    return {.shown = true,
            .text = timeUntil(GameManager::getInstance()->summaryData.adsDrawStatus.getNextRefrishTime())};
}

// With it the finger goes, until the next day.
void openWheel(ChapterMap* map)
{
    Screen::playButtonEffect();
    BrightmereHelper::trackEvent({BrightmereEvent("ads", {"0", "1", "2"}), BrightmereEvent("mainButton", {"1"})});
    withAdvertisingConsent(map, [map] {
        // Runs inside the consent callback, so neither the scene nor the new tip time comes before
        // the question of consent is settled.
        map->openScene(GameNumber::FreeSpin);
        DataManager* data = DataManager::getInstance();
        const int now = ScheduleManager::getServerTime();
        if (now >= data->getNextRefreshFreeSpinTipsTime())
            data->setNextRefreshFreeSpinTipsTime(now + ScheduleManager::getInstance()->getNextDailyUpdateTime());
    });
}

void lightWheel(ChapterMapMenu* menu, const State& state)
{
    // The cooldown picture follows the text, so it goes away by itself when the countdown reaches
    // zero.
    menu->need<QzSprite>("free_spin_cooldown")->setVisible(!state.text.empty());
    auto* light = menu->need<QzSprite>("free_spin_light");
    light->setVisible(state.dot);
    // This runs at each refresh. Without the check another endless rotation would be added every
    // time, and the light would turn faster and faster. One turn takes ten seconds.
    if (light->runningActionCount() == 0) light->runAction(act::repeatForever(act::rotateBy(10, 360)));
}

// --- gifts that come with time ---

State timedGifts()
{
    // Read once, so that all gifts are measured against the same moment.
    const int now = ScheduleManager::getServerTime();
    State state;
    int next = 0;
    for (const auto& [id, gift] : GameManager::getInstance()->limitTimeRewards) {
        // Gifts in another state count for nothing here: they neither show the button nor set the
        // dot.
        if (gift.state != 0) continue;
        state.shown = true;
        state.dot |= gift.endTime <= now;
        // Finds the nearest end still ahead, with 0 for none found yet. At 1000, gifts ending at
        // 900, 1300 and 1600 set the dot for the first and count down 300 seconds to the second.
        if (gift.endTime > now && (next == 0 || gift.endTime < next)) next = gift.endTime;
    }
    // With no end ahead a fixed text takes the place of the countdown.
    state.text = next > 0 ? timeUntil(next) : TextHelper::translateEntryById("2216");
    return state;
}

void openTimedGifts(ChapterMap* map)
{
    openLimitTimeGiftDialog(map, 0, [map] { map->getMenu()->refreshSideButtons(); });
}

// --- packages that are pushed ---

State pushedPackages()
{
    // Sorted with the latest start first, so the countdown under the button is that of the newest
    // package.
    const auto packages = GiftPushDialog::getShowGiftPushItems(true);
    if (packages.empty()) return {};
    return {.shown = true, .text = IapPackageItem::getCooldownStrByItem(*packages.front())};
}

void openPushedPackages(ChapterMap* map)
{
    constexpr int ByButton = 2;
    BrightmereHelper::trackSingleEvent("mainButton", {"2"});
    map->showGiftPushDialog(0, false, {}, ByButton);
}

// --- the goals of the first week ---

State dailyGoals()
{
    DailyGoalTaskManager* goals = DailyGoalTaskManager::getInstance();
    if (!goals->isOpen()) return {};
    // The dot needs at least one reward that can be taken.
    return {true, timeLeft(goals->getRemainingTime()), goals->cheakAllTaskStatusAndGetCanGetRewardCount() > 0};
}

// --- timed events ---

State timedEvents()
{
    if (ActivityHelper::getOpenActivitys().empty()) return {};
    // One button stands for all open events, so it shows the longest time among them, and either a
    // waiting reward or a possible draw is enough for the dot.
    return {true, timeLeft(ActivityHelper::getMaxActivityCD()),
            ActivityHelper::isHaveCanGetRewardActivity() || ActivityHelper::isCanLotteryLimitTime()};
}

void openEvents(ChapterMap* map)
{
    BrightmereHelper::trackSingleEvent("mainButton", {3});
    map->showActivityDialog();
}

void showEventsIcon(ChapterMapMenu* menu, const State&)
{
    const std::string icon = ActivityViewConfig::getActivityView(ScheduleManager::getServerTime()).eventIcon;
    auto* button = menu->need<QzSprite>("event_halloween_button");
    // The texture is loaded only when the name differs, since this runs at each refresh. Without a
    // name for the current time the button keeps the picture it has.
    if (!icon.empty() && button->getSpriteFileName() != icon) button->loadSpriteTexture(icon);
}

State eventPass()
{
    State state;
    // Several passes share one button: it stays until the last of them ends, and a reward in any
    // of them sets the dot. With 50 and 200 seconds left it shows 200.
    int longest = 0;
    for (const int id : ActivityHelper::getOpenActivitysByType(ActivityType::PassAward)) {
        const ActivityTemplate* event = ActivityHelper::getActivityTemplateById(id);
        state.shown = true;
        state.dot |= ActivityHelper::isHaveCanGetActivityReward(event);
        longest = std::max(longest, ActivityHelper::getActivityCD(*event));
    }
    state.text = timeLeft(longest);
    return state;
}

void openEventPass(ChapterMap* map)
{
    const std::vector<int> passes = ActivityHelper::getOpenActivitysByType(ActivityType::PassAward);
    // The list is asked for again at the tap, as a pass may have ended since the last refresh;
    // then nothing opens. With several the first is taken.
    if (!passes.empty()) map->openScene(GameNumber::ActivityScene, ActivityCommand::create(passes.front()));
}

// --- the first purchase ---

State firstRecharge()
{
    const FirstChargeModel* offer = FirstChargeModel::getInstance();
    // No text is set, so this button has no countdown and its plate stays hidden.
    return {.shown = offer->isOpenedFirstCharge(), .dot = offer->canReceiveFirstChargeReward()};
}

void openFirstRecharge(ChapterMap* map)
{
    BrightmereHelper::trackEvent({BrightmereEvent("extraValue", {"1"}), BrightmereEvent("mainButton", {"4"})});
    Screen::playButtonEffect();
    map->showFirstChargeDialog();
}

// --- a player who is back ---

State welcomeBack()
{
    if (!returns::data().isOpen()) return {};
    // A day of 0 means that no reward waits.
    return {true, timeLeft(returns::data().getEndDateCD()), returns::dayWithReward() != 0};
}

// --- offers that a level opens ---

State limitedTasks()
{
    LimitTaskModel* tasks = LimitTaskModel::getInstance();
    // Used as the moment when the offer ends. A moment that has passed, 0 included, hides the
    // button and leaves the text empty.
    const int end = tasks->hasLimitTask();
    return {end > ScheduleManager::getServerTime(), timeUntil(end), tasks->canGetAward()};
}

// --- the design guide ---

State designGuide()
{
    const OutfitBase* goal = DesignGuide::getGoal();
    // A piece waits when the player has none of it and it can be designed now; one already owned
    // doesn't count.
    const auto waits = [](const DressItem* piece) { return piece->count <= 0 && DesignGuide::canBeDesigned(*piece); };
    // Shown with or without a goal, as the guide is also where the button leads when none is set.
    // The test of goal comes first because its parts are read through it.
    return {.shown = true, .dot = goal && std::ranges::any_of(goal->parts, waits)};
}

void openDesignGuide(ChapterMap* map)
{
    BrightmereHelper::trackSingleEvent("designGuide", {"1"});
    map->openScene(GameNumber::DesignGuideScene, DesignGuideCommand::create(0));
}

void fillDesignRing(ChapterMapMenu* menu, const State&)
{
    const OutfitBase* goal = DesignGuide::getGoal();
    ProgressNode* ring = barOf(menu->need<QzSprite>("design_guide_bg"));
    ring->setKind(ProgressNode::Kind::Radial);
    ring->setMidpoint({0.5f, 0.5f});
    // Set at each refresh, so the ring follows a change of goal by itself; without a goal it is
    // empty.
    ring->setPercentage(goal ? goal->getOutfitProgress() : 0);
}

// The order here is the order in the column. A row without a function skips the check for a locked
// feature. State is called without a test for null, so a new row needs one.
constexpr SideButton Buttons[] = {
    {
        .name = "free_spin",
        .state = wheel,
        .open = openWheel,
        .decorate = lightWheel,
        .label = "free_spin_cooldown_label",
        .dotAt = 0.72f,
    },
    {
        .name = "time_reward",
        .function = features::TimeRewards,
        .state = timedGifts,
        .open = openTimedGifts,
    },
    {
        .name = "daily_goal",
        .function = features::DailyGoals,
        .state = dailyGoals,
        .open = [](ChapterMap* map) { map->showDailyGoalTaskDialog(0, {}); },
    },
    {
        .name = "special_offer",
        .function = features::GiftPackages,
        .state = pushedPackages,
        .open = openPushedPackages,
    },
    {
        .name = "event_halloween",
        .function = features::SeasonalEvents,
        .state = timedEvents,
        .open = openEvents,
        .decorate = showEventsIcon,
    },
    {
        .name = "First_recharge",
        .state = firstRecharge,
        .open = openFirstRecharge,
    },
    {
        .name = "return",
        .function = features::ReturnTasks,
        .state = welcomeBack,
        .open = [](ChapterMap* map) { map->showReturnTaskDialog(0); },
    },
    {
        .name = "event_map",
        .function = features::SeasonalEvents,
        .state = eventPass,
        .open = openEventPass,
    },
    {
        .name = "limit_task",
        .state = limitedTasks,
        .open = [](ChapterMap* map) { map->showLimitTaskView(0, {}); },
    },
    {
        .name = "design_guide",
        .function = features::DesignStudio,
        .state = designGuide,
        .open = openDesignGuide,
        .decorate = fillDesignRing,
    },
};

} // namespace

State SideButton::now() const
{
    // A locked feature gives an empty State, which is not shown, and its own state function isn't
    // even called.
    if (function != features::AlwaysOpen && !FunctionConfigHelper::isFunctionUnlocked(function)) return {};
    return state();
}

// The table is static, so the span stays valid as long as the program runs.
std::span<const SideButton> sideButtons() { return Buttons; }
