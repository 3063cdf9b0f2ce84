/*
 * Shows the boxes of a treasure hunt, the countdown to their next refresh and the button that asks
 * for it. A click covers the boxes and sends the request through the chapter map; the outcome
 * returns as an event that either redraws the boxes and uncovers them or shows the failure with a
 * button to try again. All of this goes through setRefreshTipsLayerView, which keeps the covers,
 * buttons and switch in step. initMapFindRefrishLayer has to run before the events have an effect,
 * as they are ignored while retryButton_ is null.
 */
#include "events/dialog/pages/TreasureAreaLayer.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"
#include "events/draws/TreasureHunt.h"
#include "events/pieces/EventTips.h"
#include "framework/bridge/QzUtils.h"

void TreasureAreaLayer::onEnter()
{
    ActivityLayerBase::onEnter();
    listen("FindTreatureRefrishRequest", [this](Event&) {
        if (retryButton_) setRefreshTipsLayerView(Cover::Waiting);
    });
    listen("FindTreatureRefrishSuccess", [this](Event&) {
        if (!retryButton_) return;
        // Uses the same key as canClick in onRefreshClicked, so a successful refresh counts as a
        // click on the button.
        QzUtils::countAsClicked(treasure_hunt::RefreshClick);
        refreshTreasureLayer();
        setRefreshTipsLayerView(Cover::None);
    });
    listen("FindTreatureRefrishError", [this](Event& event) {
        if (retryButton_) onRefreshFailed(event.get<int>());
    });
}

void TreasureAreaLayer::initMapFindRefrishLayer()
{
    using Refresh = NetworkDataHelper::TreasureRefresh;
    onButton("chapter_icon", [this] { treasure_hunt::goToChapter(scene(), activityId); });
    write("giftrefresh_button_label", text("1103"));
    onButton("giftrefresh_button", [this] { onRefreshClicked(); });
    retryButton_ = putButton(40060, [this] { onRefreshClicked(); });
    refreshTreasureLayer();
    schedule(
        "mapFindTreasureCdUpdate", [this](float) { mapFindTreasureCdUpdate(); }, 1);
    // The state lives outside the page, so one that opens during a request or after a failure
    // starts with the matching cover. When idle, no cover is set here.
    const Refresh state = NetworkDataHelper::getInstance()->m_treasureRefreshState;
    if (state != Refresh::Idle) setRefreshTipsLayerView(state == Refresh::Asked ? Cover::Waiting : Cover::Failed);
}

void TreasureAreaLayer::refreshTreasureLayer()
{
    constexpr std::size_t Places = 3;
    const LayoutPart page(pageLayout);
    treasure_hunt::showChapter(page, activityId, "game/ui/system/level/masterLevel/normal_icon.png",
                               "game/ui/system/level/masterLevel/master_icon.png");
    const auto& boxes = GameManager::getInstance()->activityData.getFindTreasureActivityData(activityId).treasures;
    for (std::size_t place = 0; place < Places; ++place) {
        const std::string name = "giftrefresh_item0" + std::to_string(place + 1);
        // The test for isThere comes first and keeps boxes[place] from being read past the end
        // when there are fewer than three boxes.
        const bool isThere = place < boxes.size(), isClaimed = isThere && boxes[place].claimed;
        // The first frame is for a box that is there and unclaimed; empty places and claimed boxes
        // share the second. For place 0 the node is "giftrefresh_item01_frame".
        setFramePicture(page, name + "_frame",
                        isThere && !isClaimed ? "game/ui/system/activity/template04/template04_item_frame_01.png"
                                              : "game/ui/system/activity/template04/template04_item_frame_02.png");
        page.show(name + "_get_icon", isClaimed);
        page.show(name + "_icon", isThere);
        // The bool serves as the count, 0 or 1 out of 1.
        page.write(name + "_count_label", isThere ? outOf(isClaimed, 1) : "");
        if (isThere)
            page.showPicture(name + "_icon", TaskConfigHelper::getRewardPackageIconFilename(boxes[place].packId));
    }
    // Run at once, so that the time and price are right without waiting for the next tick.
    mapFindTreasureCdUpdate();
}

void TreasureAreaLayer::mapFindTreasureCdUpdate()
{
    // Eight hours in seconds, 28800. The bar grows as the wait shrinks: 7200 seconds left give
    // 21600 of 28800, three quarters. With no wait the bar is full and the time label is empty.
    constexpr int LongestWait = 8 * 3600;
    const int wait = treasure_hunt::waitOf(activityId);
    showProgress(need<QzSprite>("giftrefresh_progress"), LongestWait - wait, LongestWait);
    write("giftrefresh_progress_time_label",
          wait > 0 ? TextHelper::fillIn("2654", {{"<surplus_time>", TextHelper::formatDuring(wait)}}) : "");
    write("giftrefresh_button_count_label", std::to_string(treasure_hunt::refreshPrice(activityId)));
}

void TreasureAreaLayer::onRefreshClicked()
{
    // The request is a method of the chapter map, so in another scene a click has no effect, not
    // even a sound.
    auto* map = dynamic_cast<ChapterMap*>(PBase::getInstance());
    if (!map) return;
    playButtonEffect();
    if (!QzUtils::canClick(treasure_hunt::RefreshClick, 500) || !isStillOpen(scene(), *activityTemplate)) return;
    if (!needsBoxes()) return;
    // The cover goes up before the request, so that an outcome reported during the call would not
    // be covered over afterwards.
    setRefreshTipsLayerView(Cover::Waiting);
    map->treatureRefrishReq(activityId);
}

// Without a code the map has told her already.
void TreasureAreaLayer::onRefreshFailed(const int* code)
{
    // Another code, or none, shows no tip here, but the cover changes to the failure in every
    // case.
    static const std::map<int, const char*> reasons{{1, "2432"}, {2, "2433"}, {3, "2434"}};
    if (code && reasons.contains(*code) && scene()->getGameNumber() == GameNumber::ChapterMap)
        scene()->showTextTipByErrorCode(text(reasons.at(*code)), GameErrorCode::TreasureMapRefresh, *code);
    setRefreshTipsLayerView(Cover::Failed);
}

// Keeps the rules for all three states. The retry button belongs to a failure and the info layer
// to an uncovered page; the reward layer is closed each time, and the switch is locked while an
// answer is awaited.
void TreasureAreaLayer::setRefreshTipsLayerView(Cover cover)
{
    show("$_preparegift_layer", cover != Cover::None);
    show("$_preparegift_wait_img", cover == Cover::Waiting);
    show("$_preparegift_failed_img", cover == Cover::Failed);
    retryButton_->setVisible(cover == Cover::Failed);
    infoLayer->setVisible(cover == Cover::None);
    if (rewardLayer) rewardLayer->setVisible(false);
    showSwitchIcon(false);
    setSwitchEnabled(cover != Cover::Waiting);
}

// A failure may last for the rest of the day.
void TreasureAreaLayer::uncoverAfterFailure()
{
    // The visible retry button tells a failure from a wait, so a request under way keeps its
    // cover.
    if (need<Node>(named("$_preparegift_layer"))->isVisible() && retryButton_->isVisible())
        setRefreshTipsLayerView(Cover::None);
}

void TreasureAreaLayer::onSwitchLayerClick()
{
    // Must come before the base switches layers: uncovering shows the info layer and hides the
    // reward layer, which would undo the switch if done afterwards.
    uncoverAfterFailure();
    ActivityLayerBase::onSwitchLayerClick();
}
