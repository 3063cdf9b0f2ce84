#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/dialog/PageTemplates.h"
#include "events/pieces/EventClaim.h"
#include "events/pieces/TierList.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

class ActivityDialog;
class RoomModel;

// The base of the dialog's pages. A page is a copy of its template until it is shown for the first time. Then the base
// builds those common areas that the template has (PageTemplates.h), and the page adds its own in doFristShowEvent().
// Listeners are added in onEnter(), with listen().
class ActivityLayerBase : public QzLayer, public Screen {
public:
    // Null for a type without a template.
    static QzLayerJson* cloneActivityLayer(const QzLayerJson* dialogLayout, ActivityType type);
    bool init(QzLayerJson* layout, const ActivityTemplate& row);
    void setActivityDialog(ActivityDialog* dialog) { activityDialog = dialog; }

    // The page is shown.
    void loadData();

    // --- claims (ActivityLayerBaseRewards.cpp) ---

    // Claims a reward, and redraws the page if it is still there.
    void claim(int rewardId, ClaimManner manner = {});
    // As she stands with it now. One that the event doesn't have is not reached.
    ActivityAwardInfo reward(int rewardId) const;
    const TierList& tierList() const { return rewardItems; }

    void onEnter() override;
    void onLeave() override;

    const ActivityTemplate* activityTemplate = nullptr;
    int activityId = 0;
    ActivityType activityType{};
    std::function<void(ActivityLayerBase*)> firstShowCallback;
    // The dialog's or the page's own.
    std::function<void(int rewardId)> onRewardClicked;

protected:
    // --- building, in this order ---

    virtual void initSwitch();
    virtual void initInfoLayer();
    virtual void initRewardLayer();
    virtual void doFristShowEvent() {}
    // What the figure wears.
    virtual std::vector<int> clothes() const;

    // --- at every show and after every claim, in this order ---

    void refreshAreas();
    virtual void refreshTokenData();
    virtual void refreshRewardsLayer() { rewardItems.refresh(); }
    void refreshSwitchCountView();
    void refreshCollectCountView();
    // Only at a show.
    virtual void doShowEvent() {}

    // --- the switch ---

    virtual void onSwitchLayerClick();
    void showSwitchIcon(bool rewardsAreShown);
    void setSwitchEnabled(bool enabled);
    // The pane comes in from the right of where the template has it, or goes there. The switch rests meanwhile.
    void slidePane(QzLayer* pane, bool comesIn, std::function<void()> onGone);

    // --- for the pages; "$" in a name is the template's prefix ---

    std::string named(std::string_view name) const { return nodes->name(name); }
    // Null when the template has none.
    template <class T = Node>
    T* find(std::string_view name) const
    {
        return pageLayout->getSub<T>(named(name));
    }
    void show(std::string_view name, bool visible) { need<Node>(named(name))->setVisible(visible); }
    void initHelpButton(std::string_view name, const char* textId);
    // Cells of this pattern in the template's list. Their taps go to `onRewardClicked`.
    void buildRewards(const std::string& pattern, TierList::Setup setup);
    void buildGoods(bool isSideways);

    PBase* scene() const;
    static std::string text(std::string_view id);
    // The event's main counter, and how many of its token the player owns.
    int progress() const;
    int tokenCount() const;

    QzLayerJson* screenLayout() const override { return pageLayout; }

    QzLayerJson* pageLayout = nullptr; // child
    const PageTemplate* nodes = nullptr;
    bool dataLoaded = false;
    RoomModel* model = nullptr; // nodes of the layout
    Node *infoLayer = nullptr, *rewardLayer = nullptr;
    TierList rewardItems;

private:
    void createEndInLabel();
    void setModelLayerData();
    void buildReceiveRows();
    void setReceiveItemStatus(const LayoutPart& row, const ActivityAwardInfo& tier) const;

    ActivityDialog* activityDialog = nullptr;
};

// "x20", and nothing for a single one.
std::string countOf(const ActivityAwardInfo& award);
// For a card whose size the layout gives.
void setFramePicture(const LayoutPart& part, std::string_view name, const std::string& file);
// Another text in another style, as wide as its placeholder at most.
void writeInStyle(const LayoutPart& part, std::string_view name, const std::string& text, int style);
// Rich text in the very middle of its placeholder.
void putCentredText(QzLayer* place, const std::string& markup);
// The map's dot for the events, if the map is on stage.
void refreshEventDot();
