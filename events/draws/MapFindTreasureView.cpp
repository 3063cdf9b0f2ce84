// The treasure hunt: where its boxes lie on the map, new boxes, and goods for the tokens in them.
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/draws/AdsLotteryHelper.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "engine/text/Label.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/draws/DrawPieces.h"
#include "events/draws/TreasureHunt.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

// The page and its exchange dialog have nodes of the same names, so one function keeps both
// balances alike.
void showTokens(Screen& screen, const ActivityTemplate& event)
{
    showBalance(screen, event.TokenType, "activity04_giftboxes_count_icon", "activity04_giftboxes_count_name_label",
                Balance::Named);
}

class MapFindTreasureExchangeView : public EventGoodsDialog {
public:
    bool init(const ActivityTemplate& event, PBase* scene)
    {
        if (!EventGoodsDialog::init("game/json/UI/System/event/event_06_exchange_popup.json", "exchange_bg", event,
                                    scene))
            return false;
        initItemScroll({.grid = {.columns = 4, .rowGap = 20},
                        .names = {.icon = "item_icon",
                                  .tokenCount = "exchange_count_label",
                                  .tokenIcon = "exchange_item_icon",
                                  .background = "item_bg",
                                  .claimed = "item_claimed_icon",
                                  .available = "item_exchange_ok"},
                        .fill = [](QzLayer* cell, const ActivityAwardInfo& good) {
                            // The fill step adds only the number of items in the good. Its price
                            // in tokens and its marks are found through the names above.
                            LayoutPart(cell).write("item_count_label", std::to_string(good.itemCount));
                        }});
        return true;
    }

private:
    void refreshToken() override { showTokens(*this, *activityTemplate); }
};

// The page shows the boxes of the hunt and asks for new ones. A request moves it from Idle to
// Waiting, and one of two events ends the wait: success draws the new boxes and returns to Idle,
// an error leads to Failed with a button to try again. The request itself returns nothing here, so
// the page depends on these events to leave Waiting.
class MapFindTreasureView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_06_hunt.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        listen("EVENT_FINDTREATURE_REFRISH_SUCCESS", [this](Event&) {
            // The reply counts as a tap and starts the 500 milliseconds anew. A hasty tap as the
            // new boxes appear is thus ignored and does not ask for another set.
            QzUtils::countAsClicked(treasure_hunt::RefreshClick);
            // The boxes are filled while their layer is still hidden, so the old ones do not flash
            // up when it returns.
            refreshTreasureLayer();
            setRefreshTipsLayerView(Refresh::Idle);
        });
        listen("EVENT_FINDTREATURE_REFRISH_ERROR", [this](Event&) { setRefreshTipsLayerView(Refresh::Failed); });
        // Runs once a second, as the waiting time is written out as text and has to count down.
        schedule(
            "cool-down", [this](float) { mapFindTreasureCdUpdate(); }, 1);
    }

    void doShowEvent() override
    {
        ActivityViewBase::doShowEvent();
        need<Node>("exchange_tips")->setVisible(ActivityHelper::isHaveCanGetActivityReward(activityTemplate));
        refreshTreasureLayer();
    }

private:
    // Idle shows the boxes. Waiting and Failed share the layer that covers for them and differ in
    // picture, title and the button to retry.
    enum class Refresh { Idle, Waiting, Failed };
    // The layout has this many places, from giftrefresh_item01 to giftrefresh_item03. Boxes beyond
    // them would not be shown.
    static constexpr std::size_t Boxes = 3;

    // --- building ---

    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        keepToEdge("activity04_txt_layer", {1, 0});
        keepToEdge("activity04_content_layer", {1, 0});
        keepToEdge("collect_layer", {1, 0});
    }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        putRichText(need<QzLayer>("activity04_text_title_label"), activityTemplate->info1);
        putScrollingText(need<QzLayer>("activity04_text_label"), activityTemplate->info2,
                         need<Node>("activity04_txt_next_button"));
        showLayoutTexts();
        onTap("exchange_btn", [this] {
            if (auto* dialog = create<MapFindTreasureExchangeView>(*activityTemplate, ownerScene))
                dialog->show(ownerScene);
        });
        initMapFindRefrishLayer();
    }

    void initMapFindRefrishLayer()
    {
        onButton("chapter_icon", [this] { treasure_hunt::goToChapter(ownerScene, activityId); });
        onButton("giftrefresh_button", [this] { onRefreshClicked(); });
        // The button has to exist before setRefreshTipsLayerView() is called below, since that
        // method uses the pointer without a test.
        retryButton_ = putButton(40060, [this] { onRefreshClicked(); });
        initDecoration();
        setRefreshTipsLayerView(Refresh::Idle);
    }

    void initDecoration()
    {
        const std::vector<ItemCount> drops = AdsLotteryHelper::getDorpRewards(ParaConfigTemplate::get("4001").para);
        // Without drops there is no decoration to present, and the nodes stay as the layout has
        // them. Otherwise the first drop stands for the whole list.
        if (drops.empty()) return;
        const int item = drops.front().itemId;
        PBase::initItemIcon(need<QzSprite>("decors_icon"), item);
        ItemMarks::showStars(need<QzSprite>("decors_star_icon"), ItemConfigHelper::getItemStar(item));
        onTap("decors_item_layer", [this, item] {
            ownerScene->showItemDetail(item, 1, PBase::ItemZ, PBase::PopsIn, RibbonType::Rarity, ButtonType::None);
        })->noClickMoveEffect();
    }

    // --- refreshing ---

    void refreshTokenData() override { showTokens(*this, *activityTemplate); }

    void refreshTreasureLayer()
    {
        const FindTreasureActivityData& hunt =
            GameManager::getInstance()->activityData.getFindTreasureActivityData(activityId);
        // The chapter is shown on each refresh along with the boxes, so that the two match.
        treasure_hunt::showChapter(LayoutPart(layout), activityId, "game/ui/system/activity/common/icon_normal.png",
                                   "game/ui/system/activity/common/icon_master.png");
        for (std::size_t place = 0; place < Boxes; ++place) showBox(hunt, place);
        showLuck(hunt);
        mapFindTreasureCdUpdate();
    }

    void showBox(const FindTreasureActivityData& hunt, std::size_t place)
    {
        // Place 0 has the nodes that start with giftrefresh_item01. The layer, the frame, the icon
        // and the mark for a claimed box all share this start.
        const std::string name = "giftrefresh_item0" + std::to_string(place + 1);
        const LayoutPart slot(need<Node>(name + "_layer"));
        // With two boxes the places 0 and 1 show and place 2 is hidden. The return has to stay
        // before the access to the vector, which does not check the index.
        slot.root()->setVisible(place < hunt.treasures.size());
        if (place >= hunt.treasures.size()) return;
        const FindTreasureActivityData::Treasure& box = hunt.treasures[place];
        slot.show(name + "_get_icon", box.claimed);
        slot.showPicture(name + "_frame", box.claimed ? "game/ui/system/lookbook/frame/event_ranklist02_bg.png"
                                                      : "game/ui/system/lookbook/frame/event_ranklist_bg.png");
        slot.showPicture(name + "_icon", TaskConfigHelper::getRewardPackageIconFilename(box.packId));
    }

    void showLuck(const FindTreasureActivityData& hunt)
    {
        // Once the lucky drop is found, the bar is full and its numbers are hidden, whatever the
        // luck value says. Before that, the bar follows luckPercent().
        const bool isFound = hunt.luckDropFlag > 0;
        const int target = ParaConfigTemplate::get("4003").para;
        need<Node>("decors_owned_icon")->setVisible(isFound);
        showProgress(need<QzSprite>("decors_rateup_progress"), isFound ? 100 : hunt.luckPercent(), 100);
        // The value is cut to the target, so 130 of 100 is written as 100 of 100 and does not run
        // past its goal.
        write("decors_rateup_label", outOf(std::min(hunt.luckValue, target), target))->setVisible(!isFound);
    }

    // The day may turn under the page, too.
    void mapFindTreasureCdUpdate()
    {
        // The wait is asked for anew each time and not counted down here, so a missed tick does no
        // harm.
        const int wait = treasure_hunt::waitOf(activityId);
        write("giftrefresh_progress_time_label",
              TextHelper::fillIn("2654", {{"<surplus_time>", TextHelper::formatDuring(wait)}}))
            ->setVisible(wait > 0 && ActivityHelper::outlasts(*activityTemplate, wait));
        // Price and limit are written along with the countdown, as they may change while the page
        // is open and no event tells of it here.
        write("giftrefresh_button_count_label", std::to_string(treasure_hunt::refreshPrice(activityId)));
        write("giftrefresh_limit_label", treasure_hunt::paidRefreshesText());
    }

    // --- new boxes ---

    void onRefreshClicked()
    {
        playButtonEffect();
        // The tap is tested before mayRefresh(), so a double tap does not run that check twice.
        // Both the refresh button and the one to retry come through here and share this limit.
        if (!QzUtils::canClick(treasure_hunt::RefreshClick, 500) ||
            !treasure_hunt::mayRefresh(ownerScene, *activityTemplate))
            return;
        // The wait is shown before the request goes out. In the other order, a failure reported at
        // once would be covered by Waiting, and the button to retry would be hidden.
        setRefreshTipsLayerView(Refresh::Waiting);
        // The price is worked out at the tap by the same function that fills the label, and not
        // read back from the label.
        ActivityModel::sendRefreshTreatureReq(activityId, treasure_hunt::refreshPrice(activityId));
    }

    void setRefreshTipsLayerView(Refresh state)
    {
        // The boxes and the waiting layer are never visible together. In Idle the picture nodes
        // and the retry button are switched off as well, so nothing is left over from an earlier
        // failure.
        need<Node>("activity04_content_inf_layer")->setVisible(state == Refresh::Idle);
        need<Node>("activity04_preparegift_layer")->setVisible(state != Refresh::Idle);
        need<Node>("activity04_preparegift_wait_img")->setVisible(state == Refresh::Waiting);
        need<Node>("activity04_preparegift_failed_img")->setVisible(state == Refresh::Failed);
        retryButton_->setVisible(state == Refresh::Failed);
        // Only a failure has its own title. Idle gets the same one as Waiting, which is not seen
        // because its layer is hidden.
        write("activity04_preparegift_title_label",
              TextHelper::translateEntryById(state == Refresh::Failed ? "7137090" : "7137009"));
    }

    // Null until initMapFindRefrishLayer() has run, so the state must not be set before that.
    TextButton* retryButton_ = nullptr; // a node of the layout
};

} // namespace

ActivityViewBase* createMapFindTreasureView(const PageRequest& request) { return create<MapFindTreasureView>(request); }
