/*
 * Scatters the treasures of an open hunt over the chapter map, lets the player collect them and
 * asks for new ones when their time is up. initFindTreatureActivity draws them and starts a watch
 * that runs each second; the watch calls treatureRefrishReq once a hunt is due. A tap goes through
 * onTreatureClicked to openTreasure, which sends the request and hands the receipt back so that
 * the sprite can vanish and the rewards appear. treasures_ holds the sprites that are now on the
 * map.
 */
#include "Classes/game/scene/map/ChapterMap.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/General.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "events/ActivityHelper.h"
#include "events/draws/TreasureHunt.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

namespace {

using Treasure = FindTreasureActivityData::Treasure;

// The key under which the watch is scheduled; stopping it needs the same one.
constexpr char Watcher[] = "treasures";
constexpr int TreasureZ = 1000, ShortageZ = 2700;
constexpr float TreasureScale = 0.7f, Fading = 0.3f;
constexpr int PauseAfterFailure = 60;
constexpr GameErrorCode FindingError{282};

// Hunts of the TreasureMap type come first; those of the TreasureHunt type count only when there
// are none.
std::vector<int> openHunts()
{
    const std::vector<int> hunts = ActivityHelper::getOpenActivitysByType(ActivityType::TreasureMap);
    return hunts.empty() ? ActivityHelper::getOpenActivitysByType(ActivityType::TreasureHunt) : hunts;
}

// A reference, not a copy, so that marking a treasure as claimed changes the stored hunt.
FindTreasureActivityData& huntOf(int activityId)
{
    return GameManager::getInstance()->activityData.getFindTreasureActivityData(activityId);
}

void trackFinding(int activityId, int position, const std::vector<ItemCount>& rewards)
{
    auto events = BrightmereHelper::genRewardItemEvents(rewards, BrightmereSource::EventDraw);
    events.emplace_back("activityReward", ValueList{activityId, position + 1});
    // Only the first reward is named here, or 0 when there was none.
    events.emplace_back("treasureHunt", ValueList{activityId, 4, "", "", rewards.empty() ? 0 : rewards.front().itemId});
    BrightmereHelper::trackEvent(events);
}

void openTreasure(int activityId, const Treasure& treasure, std::function<void(const Receipt&)> onOpened)
{
    enum { FoundAlready = 1, Gone = 2 };
    // Copied out because the hunt's list may have changed by the time the reply arrives; the
    // callbacks hold these values and not the treasure.
    const int position = treasure.position, pack = treasure.packId;
    const auto book = [=](const Json&, Receipt&) {
        huntOf(activityId).setActivityRewardClaimd(position);
        if (pack == ParaConfigTemplate::get("4001").para) huntOf(activityId).luckDropFlag = 1;
    };
    const auto send = [=](ReplyCallback reply) {
        NetworkDataHelper::onRcvTreatureRewardReq(activityId, pack, position, std::move(reply));
    };
    // The two known refusals have texts of their own, and onRefused answers true only for other
    // codes. Show::ByScreen goes with `onOpened`, in which onTreatureClicked lists the rewards
    // itself.
    makeDeal({.send = send,
              .error = FindingError,
              .refusals = {{FoundAlready, "2435"}, {Gone, "2436"}},
              .onRefused = [](int code, const Json*) { return code != FoundAlready && code != Gone; },
              .book = book,
              .report = [=](const Receipt& receipt) { trackFinding(activityId, position, receipt.rewards); },
              .onGranted = std::move(onOpened),
              .show = Deal::Show::ByScreen});
}

} // namespace

void ChapterMap::initFindTreatureActivity()
{
    if (openHunts().empty()) return;
    refreshTreasures();
    watchTreasures();
}

void ChapterMap::refreshTreasures()
{
    // Only the first open hunt is drawn, while the watch looks at the times of all of them.
    if (const std::vector<int> hunts = openHunts(); !hunts.empty()) refrishFindTreatureActivityView(hunts.front());
}

void ChapterMap::refrishFindTreatureActivityView(int activityId)
{
    if (!FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::SeasonalEvents)) return;
    // The list is emptied before the old sprites fade, so it can take the new ones below. They are
    // disabled first, so that a fading treasure cannot be tapped.
    for (QzSprite* sprite : std::exchange(treasures_, {})) {
        sprite->setEnabled(false);
        sprite->runAction(act::sequence({act::fadeOut(Fading), act::removeSelf()}));
    }
    const FindTreasureActivityData& hunt = huntOf(activityId);
    // Checked after the old sprites are sent away, so a hunt that has moved to another chapter
    // leaves none behind here.
    if (hunt.chapterId != chapter_) return;

    for (const Treasure& treasure : hunt.treasures) {
        if (treasure.claimed) continue;
        QzSprite* sprite = QzSprite::create(TaskConfigHelper::getRewardPackageIconFilename(treasure.packId));
        if (!sprite) continue;
        sprite->setName("treasure_" + std::to_string(treasure.position));
        sprite->setPosition(ActivityHelper::getFindTreasureActivityPoint(chapter_, treasure.position));
        sprite->setScale(TreasureScale);
        sceneJson()->addChild(sprite, TreasureZ);
        // The handler keeps the position alone, and onTreatureClicked looks the treasure up again,
        // since the hunt's data may change while the sprite is on the map.
        setDressUpButtonTouchEvents(sprite, [=, this, position = treasure.position](Node*, QzTouchEvent&) {
            onTreatureClicked(activityId, position, sprite);
        });
        sprite->setOpacity(0);
        sprite->runAction(act::fadeIn(Fading));
        treasures_.push_back(sprite);
    }
}

void ChapterMap::removeTreasures()
{
    for (QzSprite* sprite : std::exchange(treasures_, {})) sprite->runAction(act::removeSelf());
}

void ChapterMap::onTreatureClicked(int activityId, int position, QzSprite* sprite)
{
    // Once the event is over, a tap on one treasure clears them all.
    if (!ActivityHelper::isOpen(activityId)) return removeTreasures();
    const std::vector<Treasure>& treasures = huntOf(activityId).treasures;
    const auto treasure = std::ranges::find(treasures, position, &Treasure::position);
    if (treasure == treasures.end() || treasure->claimed) return;

    // A refresh may take the sprite off the map before the reply is there.
    const auto vanish = [this, held = Ref<QzSprite>(sprite)](const Receipt& receipt) {
        // Taken off the list so that a later refresh or removal does not start a second action on
        // it. If a refresh has dropped it already, this does nothing.
        std::erase(treasures_, held.get());
        held->setEnabled(false);
        // 1440 degrees are four full turns, made while it shrinks and fades. The reward list waits
        // for the same time.
        Action* whirl = act::group({act::fadeOut(Fading), act::scaleTo(Fading, 0.01f), act::rotateBy(Fading, 1440)});
        if (held->parent()) held->runAction(act::sequence({whirl, act::removeSelf()}));
        if (receipt.rewards.empty()) return;
        runActionDelay(Fading, [this, rewards = receipt.rewards] { showItemDetailList(rewards, 0, ItemZ); });
    };
    openTreasure(activityId, *treasure, whileShown(vanish));
}

// --- new ones ---

void ChapterMap::treatureRefrishReq(int activityId)
{
    const int price = treasure_hunt::refreshPrice(activityId);
    // Tested before anything is stopped, so a shortage leaves the treasures and the watch as they
    // were.
    if (!affordOrShowShortage(this, ItemId::Diamonds, price, ShortageZ)) {
        tell("2432");
        return Events::get().dispatch("FindTreatureRefrishError");
    }

    // The watch stops before the request goes out; otherwise it could find the same hunt due a
    // second later and ask again.
    unschedule(Watcher);
    removeTreasures();
    auto onFailure = whileShown([this] {
        // A failure at server time 1000 allows the next automatic try at 1060. The old treasures
        // are drawn again and the watch restarts meanwhile.
        nextTreasureTry_ = ScheduleManager::getServerTime() + PauseAfterFailure;
        initFindTreatureActivity();
    });
    const auto onReply = [onFailure](int code, const Json* data) mutable {
        // The reply is passed on whatever its code; only the failure is dealt with here.
        NetworkDataHelper::onFindTreatureCallBack(code, data);
        if (code != ReplyCode::Success) onFailure();
    };
    NetworkDataHelper::findTreatureRefrishReq(activityId, price, onReply, true);
}

void ChapterMap::watchTreasures()
{
    schedule(
        Watcher, [this](float) { treatureRefrishUpdate(); }, 1);
}

void ChapterMap::treatureRefrishUpdate()
{
    const std::vector<int> hunts = openHunts();
    if (hunts.empty()) {
        removeTreasures();
        return unschedule(Watcher);
    }
    const int now = ScheduleManager::getServerTime();
    // The comparison is strict: a hunt whose cdTime is 1000 becomes due at 1001.
    const auto due = std::ranges::find_if(hunts, [now](int id) { return huntOf(id).cdTime < now; });
    if (due != hunts.end() && now >= nextTreasureTry_) treatureRefrishReq(*due);
}
