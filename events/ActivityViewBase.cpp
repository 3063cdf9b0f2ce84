/*
 * Gives event pages their common frame: a centred layout with title, countdown, help, figure,
 * tokens and reward tiers. Setup runs once in init, in a fixed order, and doShowEvent then brings
 * the changing parts up to date. That happens on entering, when the scene returns to the page and
 * whenever one of three events arrives. A tap on a tier sends a claim, whose answer comes back as
 * such an event and redraws the page.
 */
#include "events/ActivityViewBase.h"

#include "Classes/common/scene/Edges.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/pieces/Countdown.h"
#include "framework/layouts/QzLayerJson.h"

bool ActivityViewBase::init(const PageRequest& request, const std::string& layoutPath)
{
    // Only the address is kept, so the template has to outlive the page. These fields come first
    // because the steps below read them.
    activityTemplate = &request.event;
    activityId = request.event.id();
    activityType = ActivityType{request.event.ActivityType};
    ownerScene = request.scene;
    layout = QzLayerJson::create(layoutPath);
    // Nothing has been added to the page yet when the layout fails to load.
    if (!layout) return false;
    layout->useAnchor(0.5f, 0.5f);
    layout->setPosition(ownerScene->contentSize().width / 2, ownerScene->contentSize().height / 2);
    addChild(layout);
    adaptOnResolution();
    initView();
    return true;
}

void ActivityViewBase::adaptOnResolution()
{
    // Has to run before keepToEdge, which uses the raise, and before the layout's scale is read in
    // the next line.
    raisedBy_ = shrinkBelowMargin(layout, *ownerScene);
    // Undoes the shrinking across the width: at a layout scale of 0.8 the background gets 1.25,
    // which makes 1 on screen.
    if (Node* background = layout->getSubNode("event_bg")) background->setScaleX(1 / layout->scale());
    keepToEdge("title_layer", {0, 1});
    keepToEdge("help_layer", {0, 1});
}

void ActivityViewBase::initView()
{
    initTokenLayer();
    initCollectLayer();
    initInfoLayer();
    initRewardLayer();
    initModelLayer();
    // The page of chapters shows their backgrounds.
    QzSprite* background = layout->getSubSprite("event_bg");
    // Without an icon in the template, the background stays as the layout has it.
    if (background && activityType != ActivityType::EventChapter && !activityTemplate->Icon.empty())
        background->loadSpriteTexture(activityTemplate->Icon + ".png");
}

void ActivityViewBase::initInfoLayer()
{
    if (layout->getSubLayer("event_title_label")) write("event_title_label", activityTemplate->Name);
    addTimeUpdate();
    if (layout->getSubSprite("help_btn")) initHelpButton("help_btn", helpText());
}

void ActivityViewBase::initModelLayer()
{
    figure.show(layout, activityTemplate->Type, activityTemplate->Model);
    refreshModel();
}

void ActivityViewBase::refreshModel() { figure.dress(itemsOf(activityTemplate->ItemIdRun())); }

std::string ActivityViewBase::helpText()
{
    // The button may name a text of its own in the layout; the template's text serves when it
    // doesn't.
    const std::string& textId = need<QzSprite>("help_btn")->getUserString();
    return textId.empty() ? activityTemplate->info1 : TextHelper::translateEntryById(textId);
}

// --- on stage ---

void ActivityViewBase::onEnter()
{
    QzLayer::onEnter();
    doShowEvent();
    // The answer to a claim arrives as the first of these, so onReceiveItemClicked needs no
    // refresh of its own.
    for (const char* event : {"EVENT_GETACTIVITYREWARD", "EVENT_LATE_ANSWER", "99DailyUpdate"})
        listen(event, [this](Event&) { doShowEvent(); });
}

void ActivityViewBase::onLeave()
{
    QzLayer::onLeave();
    dropCallbacks();
}

void ActivityViewBase::doShowEvent()
{
    refreshTokenData();
    refreshCollectCountView();
    refreshRewardsLayer();
}

void ActivityViewBase::refreshCollectCountView()
{
    if (!layout->getSubLayer("collect_label")) return;
    // A built list already knows its tiers. Pages without one have them worked out from the
    // template, so the label works for both.
    const std::vector<ActivityAwardInfo> tiers =
        rewardItems.list() ? rewardItems.tiers() : ActivityHelper::getRewards(*activityTemplate);
    // Only claimed tiers count, not those that are ready: of five with two claimed and one ready,
    // it shows 2 out of 5.
    showCollected(std::ranges::count(tiers, RewardState::Claimed, &ActivityAwardInfo::state), std::ssize(tiers));
}

void ActivityViewBase::showCollected(std::ptrdiff_t collected, std::ptrdiff_t all)
{
    write("collect_label", TextHelper::translateEntryById("2403") + outOf(collected, all));
}

void ActivityViewBase::onReceiveItemClicked(int rewardId)
{
    playButtonEffect();
    // The request is sent only if mayClaim agrees.
    if (mayClaim(ownerScene, *activityTemplate, rewardId, tierTips))
        ActivityModel::sendGetActivityRewardReq(*activityTemplate, rewardId);
}

// --- for the pages ---

void ActivityViewBase::buildTiers(TierList::Setup setup)
{
    // A page may bring its own reaction to a tap; the usual claim is filled in only when it has
    // none.
    if (!setup.onTap) setup.onTap = [this](int rewardId) { onReceiveItemClicked(rewardId); };
    rewardItems.build(*activityTemplate, std::move(setup));
}

void ActivityViewBase::addTimeUpdate()
{
    QzLayer* place = layout->getSubLayer("time_label");
    if (!place) return;
    // The plate behind the time is shown only if the event has an end to count to. Without a time
    // label this isn't reached and the plate stays as it is.
    const bool hasEnd = startCountdown(place, *activityTemplate, CountTo::NextPhase);
    if (Node* plate = layout->getSubNode("time_bg")) plate->setVisible(hasEnd);
}

void ActivityViewBase::initHelpButton(const std::string& name, const std::string& text)
{
    constexpr int HelpZ = 10000;
    // The text is copied into the callback, because the tap comes long after this call has
    // returned.
    onButton(name, [this, text] { ownerScene->showHelpTipsLayer(text, HelpZ); });
}

void ActivityViewBase::keepToEdge(const std::string& name, Vec2 edge)
{
    Node* node = layout->getSubNode(name);
    if (!node) return;
    moveWithEdge(node, edge, *ownerScene);
    // Nodes at the upper edge also take the raise found in adaptOnResolution; those at other edges
    // are only moved to theirs.
    if (edge.y > 0) shift(node, {0, raisedBy_});
}

int ActivityViewBase::progress() const
{
    // Reads the event's own counter, whereas tokenCount asks how many of the token item the player
    // owns.
    return GameManager::getInstance()->activityData.getActivityPlane(activityId, event_rules::MainCounter);
}

int ActivityViewBase::tokenCount() const { return owned(activityTemplate->TokenType); }
