/*
 * Fills a dialog with one page for each open event that can have one, and turns between them.
 * init() loads the layout chosen for the present server time, and reload() builds each page from a
 * clone of a pattern in that layout. A page loads its content only when showPage() first reaches
 * it, and then calls back so that its claims are bound. The list and pages_ must keep the same
 * order, since the index of one is used in the other.
 */
#include "events/dialog/ActivityDialog.h"

#include "Classes/common/lists/PagedList.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "engine/graphics/View.h"
#include "events/ActivityViewConfig.h"
#include "events/dialog/Motions.h"
#include "events/dialog/pages/Pages.h"
#include "framework/nodes/QzTrackBar.h"

namespace {

using enum ActivityType;

// A type whose pattern is in the layout needs an entry here, because the lookup uses at(), which
// throws on a missing key. Some makers serve two types, such as the one for Exchange and
// GainedTokens.
const std::map<ActivityType, PageMaker*> makers = {
    {Exchange, createExchangeActivityLayer},
    {SpentTokens, createReceiveActivityLayer},
    {MysteryShop, createMysteryShopLimitTimeActivityLayer},
    {GainedTokens, createExchangeActivityLayer},
    {ClothesPoints, createBPExchangeActivityLayer},
    {TreasureMap, createMapFindTreasureActivityLayer},
    {ActivityType::RechargeReward, createRechargeRewardOfOneActivityLayer},
    {TaskGrid, createTask9BoxActivityLayer},
    {LoginRewards, createLoginRewardActivityLayer},
    {GiveFlowers, createLimitTimeGiveFlowerActivityLayer},
    {LimitedLottery, createLotteryLimitTimeActivityLayer},
    {RecallFriends, createRecallFriendActivityLayer},
    {GreetingCards, createGreetingCardsActivityLayer},
    {FavorPoints, createFavorPointActivityLayer},
    {DayTasks, createEventActivityLayer},
    {FullServer, createFullServerEventActivityLayer},
    {WorldBoss, createWorldBossActivityLayer},
    {RateUpDraw, createProbabilityUPActivityLayer},
    {Bargain, createBargainActivityLayer},
    {BoutiqueDiscount, createBoutiqueDiscountActivityLayer},
    {AccumulatedRecharge, createAccumulatedRechargeActivityLayer},
    {ClothingDesign, createLimitClothingActivityLayer},
    {Transformation, createTransformationActivityLayer},
    {FullServerPackages, createFullServerEventActivityLayer},
    {TreasureHunt, createNewFavorPointLayerActivityLayer},
    {TokenShopDiscount, createBoutiqueDiscountActivityLayer},
};

} // namespace

ActivityDialog* ActivityDialog::create(PBase* owner) { return engine::create<ActivityDialog>(owner); }

ActivityDialog* ActivityDialog::open(PBase* owner, int activityId)
{
    ActivityDialog* dialog = create(owner);
    if (!dialog) return nullptr;
    dialog->show(owner);
    dialog->setClickOutsideCloseByTipModalDialog(true);
    dialog->reload(activityId);
    return dialog;
}

bool ActivityDialog::init(PBase* owner)
{
    if (!TipDialog::init(ActivityViewConfig::getActivityView(ScheduleManager::getServerTime()).layout, owner))
        return false;
    // These are only the patterns. What the player sees are clones of them, so the originals stay
    // hidden.
    for (const PageTemplate& page : pageTemplates()) need<Node>(page.name("$_layer"))->setVisible(false);
    initArrow("prev", -1);
    initArrow("next", 1);
    adaptOnResolution();
    setDialogTouchRect("bg");
    return true;
}

void ActivityDialog::adaptOnResolution()
{
    // It only ever shrinks: a layout 1000 high in a view of 800 gets 0.8, while a lower one keeps
    // 1.
    layoutJson->setScale(std::min(1.f, View::get().visibleSize().height / layoutJson->contentSize().height));
}

void ActivityDialog::initArrow(const std::string& side, int step)
{
    // The sign turns the beckoning against the step: +10 for the previous arrow, -10 for the next.
    beckon(need<Node>(side + "_button"), {-10.f * static_cast<float>(step), 0}, 0.6f);
    onTap(side + "_layer", [this, step] {
        // There is no list until reload() has run, so an early tap does nothing.
        if (!pageScroll) return;
        if (step < 0)
            pageScroll->showPrevPage();
        else
            pageScroll->showNextPage();
    })->noClickMoveEffect();
}

// --- the pages ---

ActivityLayerBase* ActivityDialog::createActivityLayer(const QzLayerJson* layout, const ActivityTemplate& row)
{
    const ActivityType type{row.ActivityType};
    // A type without a template or pattern gives null here, before the table of makers is asked.
    QzLayerJson* pageLayout = ActivityLayerBase::cloneActivityLayer(layout, type);
    return pageLayout ? makers.at(type)(pageLayout, row) : nullptr;
}

void ActivityDialog::reload(int activityId)
{
    // This forgets the pointers but deletes no page.
    pages_.clear();
    int selected = 0;
    for (const int id : ActivityHelper::getOpenActivitys()) {
        ActivityLayerBase* page = createActivityLayer(layoutJson, ActivityTemplate::get(id));
        if (!page) continue;
        page->setActivityDialog(this);
        page->firstShowCallback = [this](ActivityLayerBase* built) { bindRewards(built); };
        // The index counts the pages made, not the open events. If 7, 8 and 9 are open and 8 has
        // no page, asking for 9 selects index 1. An event that isn't found leaves 0, the first
        // page.
        if (id == activityId) selected = static_cast<int>(pages_.size());
        pages_.push_back(page);
    }
    pageScroll = PagedList::createIn(need<QzLayer>("activity_scroll_rect"), {pages_.begin(), pages_.end()},
                                     need<Node>("pagechange"));
    fitDots();
    pageScroll->setOnTurned([this](int index) { showPage(index); });
    // The first page is set up directly, and a later one through the callback above. This also
    // covers an empty list, where it hides both arrows and goes no further than the title.
    if (selected == 0) showPage(0);
    if (!pages_.empty()) pageScroll->showPage(static_cast<float>(selected), true, true);
}

// However many there are, they stay between the arrows.
void ActivityDialog::fitDots()
{
    QzTrackBar* dots = pageScroll->getPageChangedTrackbar();
    const float room = need<Node>("dots_layer")->contentSize().width;
    // Dots 400 wide in a room of 200 are scaled to 0.5, and narrow ones stop at 0.7. The lower
    // bound of 1 keeps an empty bar from dividing by zero.
    dots->setScale(std::min(0.7f, room / std::max(1.f, dots->contentSize().width)));
}

void ActivityDialog::showPage(int index)
{
    constexpr int Behind = 1, InFront = 10;
    need<Node>("prev_layer")->setVisible(index > 0);
    // std::ssize is signed, so with no pages this compares 0 with -1 and hides the arrow. An
    // unsigned size would wrap round to a huge number.
    need<Node>("next_layer")->setVisible(index < std::ssize(pages_) - 1);
    if (pages_.empty()) return setSelectedActivity(0);

    ActivityLayerBase* shown = pages_.at(static_cast<std::size_t>(index));
    for (ActivityLayerBase* page : pages_) page->setZOrder(page == shown ? InFront : Behind);
    setSelectedActivity(shown->activityId);
    // Called at every turn: the first call builds the content, later ones refresh it.
    shown->loadData();
    if (auto* map = dynamic_cast<ChapterMap*>(ownerScene)) map->removePopupQueue(MapPopup::Event, shown->activityId);
}

void ActivityDialog::setSelectedActivity(int activityId)
{
    const ActivityTemplate* event = ActivityTemplate::find(activityId);
    write("title_text_label", event ? event->Name : "");
}

ActivityLayerBase* ActivityDialog::currentPage() const
{
    // The test for empty pages also guards the time before reload(), when pageScroll is still
    // null.
    return pages_.empty() ? nullptr : pages_.at(static_cast<std::size_t>(pageScroll->page()));
}

// When a page has led her to another scene, the map opens it again on her return.
void ActivityDialog::onLeave()
{
    TipDialog::onLeave();
    const SceneEntry* below = SceneManager::getInstance()->lastEntry();
    if (currentPage() && below && below->command() == ownerScene->enterCommand())
        openOnReturn(below, currentPage()->activityId);
}
