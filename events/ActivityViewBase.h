#pragma once

#include "Classes/common/scene/Screen.h"
#include "config/ActivityType.h"
#include "events/pieces/EventFigure.h"
#include "events/pieces/TierList.h"

class ActivityScene;

// What a page is made for.
struct PageRequest {
    const ActivityTemplate& event;
    ActivityScene* scene;
    // What the scene's command says of this event: a tab, a chapter, a selection.
    int number = 0;
    std::string text;
};

// The base of the pages that the event scene shows, one class for each type of event. Its steps do by themselves what
// nearly all pages do, as far as the layout has the nodes (event/page, help, figure): background, title,
// countdown, help, the figure in the rewards or the picture, the count of claims. A page overrides what is its own:
//
//     class HarvestView : public ActivityViewBase {
//     public:
//         bool init(const PageRequest& request) { return ActivityViewBase::init(request, "game/.../harvest.json"); }
//
//     private:
//         void initRewardLayer() override
//         {
//             buildTiers({.grid = {need<Node>("reward_rect"), need<QzLayer>("reward_layer"), need<Node>("arrow")},
//                         .names = {.icon = "item_icon", .tokenCount = "goal_label", .state = "state_icon"}});
//         }
//     };
//     ActivityViewBase* createHarvestView(const PageRequest& request) { return create<HarvestView>(request); }
//
// and has a row in ActivityPages.def. It lives as long as the scene, hidden while another page shows. Listeners are
// added in onEnter(), with listen().
class ActivityViewBase : public QzLayer, public Screen {
public:
    // The page comes on stage, is shown again, or a reward has been claimed.
    virtual void doShowEvent();

    const TierList& tierList() const { return rewardItems; }

    void onEnter() override;
    void onLeave() override;

protected:
    // False without the layout.
    bool init(const PageRequest& request, const std::string& layoutPath);

    // --- building, in this order ---

    // "title_layer" and "help_layer" keep to the upper edge.
    virtual void adaptOnResolution();
    virtual void initView();
    virtual void initTokenLayer() {}
    virtual void initCollectLayer() {}
    // "event_title_label", "time_label", and "help_btn" with helpText().
    virtual void initInfoLayer();
    virtual void initRewardLayer() {}
    // Figure or picture, as the event's row says; then refreshModel().
    virtual void initModelLayer();
    // Dresses the figure in the rewards of the row.
    virtual void refreshModel();
    // That of the text id in the button's data, or else the row's `info1`.
    virtual std::string helpText();

    // --- refreshing, in this order ---

    virtual void refreshTokenData() {}
    // "collect_label" tells how many rewards are claimed.
    virtual void refreshCollectCountView();
    virtual void refreshRewardsLayer() { rewardItems.refresh(); }

    // A tap on a reward: claims it, or says why not with `tierTips`.
    virtual void onReceiveItemClicked(int rewardId);

    // --- for the pages ---

    // The list in `rewardItems`, whose taps go to onReceiveItemClicked().
    void buildTiers(TierList::Setup setup);
    void addTimeUpdate();
    // A button that shows a text on the help panel.
    void initHelpButton(const std::string& name, const std::string& text);
    // Moves a node of the layout with the edges of the screen: {0, 1} with the upper one, {-1, 0} with the left one,
    // {1, -1} with the lower right corner.
    void keepToEdge(const std::string& name, Vec2 edge);
    // "Collected: 2/5" in "collect_label"
    void showCollected(std::ptrdiff_t collected, std::ptrdiff_t all);
    // The event's main counter, and how many of its token the player owns.
    int progress() const;
    int tokenCount() const;

    QzLayerJson* screenLayout() const override { return layout; }

    const ActivityTemplate* activityTemplate = nullptr;
    int activityId = 0;
    ActivityType activityType{};
    QzLayerJson* layout = nullptr; // child
    ActivityScene* ownerScene = nullptr;
    EventFigure figure;
    TierList rewardItems;
    TierTips tierTips;

private:
    float raisedBy_ = 0; // what hangs at the upper edge
};
