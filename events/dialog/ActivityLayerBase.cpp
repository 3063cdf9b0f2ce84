/*
 * Gives event pages their common body: texts, countdown, figure, counts and a switch between
 * description and rewards. init() only stores the row and adds the layout hidden, and the first
 * loadData() fills and shows it. From then on loadData() and the events heard in onEnter() lead to
 * refreshAreas(), which updates the numbers and leaves the rest standing. Many nodes are optional,
 * so a step whose node isn't in the pattern is mostly passed over.
 */
#include "events/dialog/ActivityLayerBase.h"

#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "events/dialog/ActivityDialog.h"
#include "events/pieces/Countdown.h"
#include "events/pieces/EventFigure.h"
#include "events/pieces/TierTexts.h"
#include "framework/layouts/QzLayerJson2x.h"

using enum ActivityType;

namespace {

constexpr char CommonPictures[] = "game/ui/system/activity/common/";

// Registers the named nodes at every depth, so that those of the copy can be found by name. A node
// without a name isn't registered itself, but its children still are.
void listNodes(QzLayerJson* layout, const Node* node)
{
    for (const Ref<Node>& child : node->children()) {
        if (!child->name().empty()) layout->addSubNode(child->name(), child);
        listNodes(layout, child);
    }
}

} // namespace

QzLayerJson* ActivityLayerBase::cloneActivityLayer(const QzLayerJson* dialogLayout, ActivityType type)
{
    const PageTemplate* page = pageTemplateOf(type);
    QzLayer* pattern = page && dialogLayout ? dialogLayout->getSubLayer(page->name("$_layer")) : nullptr;
    // Null covers a type without a template, a missing dialog layout and a layout without this
    // pattern. reload() then leaves the event out.
    if (!pattern) return nullptr;
    QzLayerJson* layout = create<QzLayerJson2x>();
    layout->setContentSize(pattern->contentSize());
    LayoutPart::copy(pattern, layout);
    listNodes(layout, layout);
    return layout;
}

bool ActivityLayerBase::init(QzLayerJson* layout, const ActivityTemplate& row)
{
    if (!QzLayer::init()) return false;
    // Only the address is kept, so the row must outlive the page.
    activityTemplate = &row;
    activityId = row.id();
    activityType = ActivityType{row.ActivityType};
    nodes = pageTemplateOf(activityType);
    pageLayout = layout;
    pageLayout->setVisible(false);
    addChild(pageLayout);
    setContentSize(pageLayout->contentSize());
    // Clipping to its own size keeps a pane that slides out sideways from being drawn beyond the
    // page.
    setClipArea({{}, contentSize()});
    setClipEnabled(true);
    return true;
}

void ActivityLayerBase::loadData()
{
    // The flag is set before the building starts, so refreshAreas() below gets past its own check
    // on the first call too. exchange() returns the old value, which is false just once.
    const bool isFirst = !std::exchange(dataLoaded, true);
    if (isFirst) {
        const std::string& background = activityTemplate->Icon;
        LayoutPart(pageLayout)
            .showPicture("activity_bg_img", (background.empty() ? "game/scene/event/plain" : background) + ".png");
        showLayoutTexts();
        createEndInLabel();
        initSwitch();
        initInfoLayer();
        initRewardLayer();
        setModelLayerData();
        pageLayout->setVisible(true);
        doFristShowEvent();
    }
    refreshAreas();
    doShowEvent();
    // This comes last, so the dialog binds the claims when the reward layer has been set up.
    if (isFirst && firstShowCallback) firstShowCallback(this);
}

void ActivityLayerBase::onEnter()
{
    QzLayer::onEnter();
    // These can arrive at a page nobody has turned to yet. refreshAreas() ignores them until the
    // page has loaded.
    for (const char* event :
         {"activityRefrishTokenEvent", "EVENT_GETACTIVITYREWARD", "EVENT_LATE_ANSWER", "99DailyUpdate"})
        listen(event, [this](Event&) { refreshAreas(); });
}

void ActivityLayerBase::onLeave()
{
    QzLayer::onLeave();
    dropCallbacks();
}

// --- countdown, description and figure ---

void ActivityLayerBase::createEndInLabel()
{
    show("time_bg", startCountdown(need<QzLayer>(named(nodes->countdown)), *activityTemplate, CountTo::NextPhase));
}

void ActivityLayerBase::initInfoLayer()
{
    if (auto* place = find<QzLayer>(nodes->title)) putCentredText(place, activityTemplate->info1);
    if (auto* place = find<QzLayer>(nodes->description))
        putScrollingText(place, activityTemplate->info2, find(nodes->arrow));
}

void ActivityLayerBase::setModelLayerData()
{
    Node* place = find("$_model");
    auto* picture = find<QzSprite>("$_img");
    // A Type other than zero asks for a dressed figure, which also needs a place in the layout.
    // Otherwise Model names a still picture, and with neither the page shows none.
    if (place && activityTemplate->Type) {
        model = EventFigure::putModel(place);
        EventFigure::dress(model, clothes());
    } else if (picture && !activityTemplate->Model.empty()) {
        picture->loadSpriteTexture(activityTemplate->Model + ".png");
        picture->setVisible(true);
    }
}

std::vector<int> ActivityLayerBase::clothes() const { return itemsOf(activityTemplate->ItemIdRun()); }

// --- counts ---

void ActivityLayerBase::refreshAreas()
{
    if (!dataLoaded) return;
    refreshTokenData();
    refreshRewardsLayer();
    refreshSwitchCountView();
    refreshCollectCountView();
}

void ActivityLayerBase::refreshTokenData()
{
    if (!find(nodes->tokenCount)) return;
    const LayoutPart page(pageLayout);
    // Three groups differ here. ClothesPoints and FavorPoints take their icon from the row and
    // show progress. SpentTokens and GainedTokens show progress too, but with the icon of the
    // token item. The others show how many tokens the player owns.
    const bool countsPoints = activityType == ClothesPoints || activityType == FavorPoints;
    const bool countsProgress = countsPoints || activityType == SpentTokens || activityType == GainedTokens;
    if (countsPoints)
        page.showPicture(named(nodes->tokenIcon), activityTemplate->ScoreIcon + ".png");
    else if (!PBase::initItemIcon(find<QzSprite>(nodes->tokenIcon), activityTemplate->TokenType))
        return;
    page.write(named(nodes->tokenName), activityType == FavorPoints ? text("2499")
                                        : countsProgress            ? tier_texts::progressCaption(*activityTemplate)
                                                         : ActivityHelper::getTokenName(*activityTemplate) + " :");
    page.write(named(nodes->tokenCount), std::to_string(countsProgress ? progress() : tokenCount()));
}

void ActivityLayerBase::refreshCollectCountView()
{
    if (!find("$_collect_owned_label")) return;
    const ActivityData& events = GameManager::getInstance()->activityData;
    int collected = 0, all = 0;
    for (const ActivityAwardInfo& award : ActivityHelper::getRewards(*activityTemplate)) {
        // For ClothingDesign only paid awards count, and one is collected when its own counter is
        // above zero. Of five awards with two unpaid and one such counter, the label gets 1 and 3.
        // Other types count all awards, and the claimed ones as collected.
        if (activityType == ClothingDesign && !award.isPaid) continue;
        ++all;
        collected += activityType == ClothingDesign ? events.getActivitySelfPlane(activityId, award.itemId) > 0
                                                    : award.state == RewardState::Claimed;
    }
    write(named("$_collect_label"), text("2403"));
    write(named("$_collect_owned_label"), outOf(collected, all));
}

// --- the switch ---

void ActivityLayerBase::initSwitch()
{
    // Set before the early return, so it is known on pages without a switch as well. rewardLayer
    // is set here only when there is a switch.
    infoLayer = find(nodes->info);
    auto* button = find<QzSprite>("$_switch_bg");
    if (!button) return;
    onTap(button->name(), [this] { onSwitchLayerClick(); })->noClickMoveEffect();
    // Its pictures end in the number of their design.
    if (const std::string file = button->getSpriteFileName(); file.size() >= 6)
        PBase::setQzSpriteTouchEffact(button,
                                      CommonPictures + ("common_sidepage_bg_chose_" + file.substr(file.size() - 6)));
    rewardLayer = need<Node>(named(nodes->rewards));
    rewardLayer->setVisible(false);
}

void ActivityLayerBase::onSwitchLayerClick()
{
    if (!infoLayer) return;
    playButtonEffect();
    const bool wasInfo = infoLayer->isVisible();
    infoLayer->setVisible(!wasInfo);
    rewardLayer->setVisible(wasInfo);
    showSwitchIcon(wasInfo);
}

void ActivityLayerBase::showSwitchIcon(bool rewardsAreShown)
{
    // The icon stands for what a tap would bring, not for what is in view: the information sign
    // while the rewards show, the present otherwise.
    const std::string icon = rewardsAreShown ? "common_inf_icon.png" : "common_present_icon.png";
    LayoutPart(pageLayout).showPicture(named("$_switch_icon"), CommonPictures + icon);
    if (!rewardsAreShown) refreshSwitchCountView();
}

void ActivityLayerBase::refreshSwitchCountView()
{
    if (Node* place = find("$_switch_count_label"))
        PBase::setCountOnButton(nullptr, place, ActivityHelper::isHaveCanGetActivityReward(activityTemplate));
}

void ActivityLayerBase::setSwitchEnabled(bool enabled)
{
    auto* button = find<QzSprite>("$_switch_bg");
    if (!button) return;
    button->setEnabled(enabled, true);
    button->setGrayEnabled(!enabled);
}

void ActivityLayerBase::slidePane(QzLayer* pane, bool comesIn, std::function<void()> onGone)
{
    playButtonEffect();
    // The switch is off while the pane moves. The home position is read from where the pane
    // stands, so a slide begun halfway through another would take a wrong place for home.
    setSwitchEnabled(false);
    showSwitchIcon(comesIn);
    const Vec2 home = pane->position(), away = home + Vec2{pane->contentSize().width, 0};
    const auto arrive = [=, this] {
        // A pane that has left is put back home as well, but hidden, so the next slide starts from
        // the right position.
        pane->setPosition(home);
        pane->setVisible(comesIn);
        setSwitchEnabled(true);
        // onGone is called without a test, so a pane that goes out needs one that isn't empty.
        if (!comesIn) onGone();
    };
    pane->setVisible(true);
    // With a home at x 0 and a width of 400, a pane coming in runs from 400 to 0, and one going
    // out from 0 to 400.
    pane->setPosition(comesIn ? away : home);
    pane->runAction(act::sequence({act::moveTo(0.3f, comesIn ? home : away), act::call(arrive)}));
}

// --- for the pages ---

void ActivityLayerBase::initHelpButton(std::string_view name, const char* textId)
{
    constexpr int HelpZ = 10000;
    onButton(named(name), [this, textId] { scene()->showHelpTipsLayer(text(textId), HelpZ); });
}

// Needs setActivityDialog() first, which reload() calls right after making the page. The help
// button asks for the scene only when tapped.
PBase* ActivityLayerBase::scene() const { return activityDialog->owner(); }
std::string ActivityLayerBase::text(std::string_view id) { return TextHelper::translateEntryById(id); }

int ActivityLayerBase::progress() const
{
    return GameManager::getInstance()->activityData.getActivityPlane(activityId, event_rules::MainCounter);
}

int ActivityLayerBase::tokenCount() const { return owned(activityTemplate->TokenType); }

void setFramePicture(const LayoutPart& part, std::string_view name, const std::string& file)
{
    auto* frame = part.find<QzSpriteImageView>(name);
    // The same picture isn't loaded again, so this can be called on every refresh.
    if (!frame || frame->getSpriteFileName() == file) return;
    // Has to be set before the load, so that the frame keeps its size whatever the size of the new
    // picture.
    frame->keepContentSize(true);
    frame->loadSpriteTexture(file);
}

void writeInStyle(const LayoutPart& part, std::string_view name, const std::string& text, int style)
{
    // The first write() hands over the label to restyle, and the second puts the text in once more
    // after the new style is loaded.
    UILabelHelper::reloadLabelWithConfig(part.write(name, text), text, style);
    part.write(name, text);
}

void putCentredText(QzLayer* place, const std::string& markup)
{
    Node* text = putRichText(place, markup);
    // For a text at the top of its place, y is the room left below it. Halving 40 leaves 20 below
    // and 20 above.
    text->setY(text->y() / 2);
}

void refreshEventDot()
{
    // In any scene other than the map the cast gives null and nothing happens.
    if (auto* map = dynamic_cast<ChapterMap*>(PBase::getInstance())) map->initHalloweenCountView();
}
