#pragma once

#include "Classes/common/dialogs/TipDialog.h"

#include <vector>

class ActivityLayerBase;
class PagedList;
struct ActivityTemplate;

// The events of the list over a scene, a page each. The map opens it at one that has its page only here.
class ActivityDialog : public TipDialog {
public:
    // Null without its layout. It has no pages before reload().
    static ActivityDialog* create(PBase* owner);
    bool init(PBase* owner);
    // Makes it and shows it at the page of this event.
    static ActivityDialog* open(PBase* owner, int activityId = 0);

    // Makes all pages anew. It is the first that shows when this event has none.
    void reload(int activityId);
    // Null for a type without a page.
    static ActivityLayerBase* createActivityLayer(const QzLayerJson* layout, const ActivityTemplate& row);

    PBase* owner() const { return ownerScene; }
    const std::vector<ActivityLayerBase*>& pages() const { return pages_; }

    // Null when there is none.
    ActivityLayerBase* currentPage() const;

    void onLeave() override;

private:
    void adaptOnResolution();
    void initArrow(const std::string& side, int step);
    void fitDots();
    void showPage(int index);
    void setSelectedActivity(int activityId);

    // --- the claims of the simple pages (ActivityDialogClaims.cpp) ---

    void bindRewards(ActivityLayerBase* page);
    void onExchangeItemClicked(ActivityLayerBase* page, int rewardId);
    void onReceiveItemClicked(ActivityLayerBase* page, int rewardId);
    void onRechargeRewardOfOneClaimButtonEventClicked(ActivityLayerBase* page);
    static void onGetActivityRewardReq(ActivityLayerBase* page, int rewardId);

    PagedList* pageScroll = nullptr; // nodes of the layout
    std::vector<ActivityLayerBase*> pages_;
};
