#pragma once

#include "Classes/common/lists/CusScrollLayer.h"
#include "Classes/common/widgets/LayoutPart.h"

#include <functional>

class OutfitBase;
class TextButton;

// An outfit in a list: a figure who wears it, how much of it the player has, and its reward. Its design is
// outfits/outfit_entry.part. It gets its nodes when it first comes near the view, and may be told everything before.
class OutfitScrollMenuItem : public CusScrollLayerItem {
public:
    enum ClaimStatus : int { Incomplete, Claimable, Claimed };
    using Handler = std::function<void(OutfitScrollMenuItem*)>;

    bool init(QzLayer* design);
    OutfitScrollMenuItem* clone() override { return engine::create<OutfitScrollMenuItem>(design_.get()); }
    void setLoadData(const CusLoadData& record) override;
    void onItemEnter() override;

    OutfitBase* getOutfitBase() const { return loadData.as<OutfitBase*>(); }
    ClaimStatus getRewardClaimStatus() const { return status_; }
    void setRewardClaimStatus(ClaimStatus status);
    void initProgress(bool animated);
    // She has got or lost pieces of it.
    void refresh();

    // They hear of taps within the list's view.
    void setEvents(Handler onClick, Handler onRewardClick);
    // For designs with a button to wish for the outfit.
    void setLuckEvent(Handler onWish) { onWish_ = std::move(onWish); }
    void setLuck(bool isWishedFor);

private:
    TouchCallback calls(const Handler& handler);
    ClaimStatus presentStatus() const;
    void showReward();
    void showMarks();
    void loadModelUpdate();

    Ref<QzLayer> design_;
    LayoutPart face_;
    TextButton* rewardButton_ = nullptr; // child
    ClaimStatus status_ = Incomplete;
    bool isWishedFor_ = false;
    Handler onClick_, onRewardClick_, onWish_;
};

// Outfits side by side.
class OutfitScrollMenu : public CusScrollLayer {
public:
    // Fills a layer of a layout, and is added to it.
    static OutfitScrollMenu* in(QzLayer* area, QzLayer* design);

    void setOutfits(const std::vector<OutfitBase*>& outfits);
    std::vector<OutfitScrollMenuItem*> rows() const;
    // Null for an outfit that isn't listed.
    OutfitScrollMenuItem* getRowById(int outfitId) const;
    // Those in view fly in from the right; no touch counts meanwhile.
    void playEnterAni();
};

// An outfit's reward, or that it was taken, in the nodes that list and detail have in common.
void showOutfitReward(const LayoutPart& part, const OutfitBase& outfit, bool isClaimed);
