#pragma once

#include "Classes/common/lists/Scrolling.h"
#include "events/ActivityAwardInfo.h"

#include <map>
#include <string_view>

class PBase;
struct ActivityTemplate;

// The nodes of a cell that show a reward. What has no name is left out.
struct TierNames {
    std::string_view icon;       // a sprite, scaled for a picture of 135 x 135
    std::string_view name;       // placeholders: the item's name, ...
    std::string_view count;      // ... its count when it is more than 1, ...
    std::string_view tokenCount; // ... and the price or goal
    std::string_view tokenIcon;
    std::string_view background;         // an image, lit while the reward can be claimed
    std::string_view state;              // one sprite for both marks, or ...
    std::string_view claimed, available; // ... a node for each
};

// For cells that a page places itself, as along a bar.
void showTier(Node* cell, const ActivityTemplate& event, const ActivityAwardInfo& tier, const TierNames& names);
void showTierState(const Node* cell, RewardState state, const TierNames& names);

struct TierTips {
    std::string claimed = "2413"; // a text id
    // Without it: too few tokens, or that the goal isn't reached.
    std::function<std::string(const ActivityAwardInfo&)> notReached;
};
// True when the reward can be claimed now. Otherwise the scene says why not: over, claimed or not reached.
bool mayClaim(PBase* scene, const ActivityTemplate& event, int rewardId, const TierTips& tips = {});

// The rewards of an event as cells that scroll. They are those of ActivityHelper::getRewards(), asked anew whenever the
// list is refreshed.
class TierList {
public:
    struct Setup {
        CellGrid grid;
        TierNames names;
        bool isSideways = false;
        // Without it all are listed.
        std::function<bool(const ActivityAwardInfo&)> isListed;
        // What else a cell shows. Runs at each refresh.
        std::function<void(QzLayer* cell, const ActivityAwardInfo&)> fill;
        std::function<void(int rewardId)> onTap;
    };

    // May be repeated.
    void build(const ActivityTemplate& event, Setup setup);
    void refresh() const;

    std::vector<ActivityAwardInfo> tiers() const;
    // Null for a reward that isn't listed.
    QzLayer* cell(int rewardId) const;
    QzScrollLayer* list() const { return list_; }

private:
    int activityId_ = 0;
    Setup setup_;
    QzScrollLayer* list_ = nullptr; // nodes of the layout
    std::map<int, QzLayer*> cells_; // by reward
};
