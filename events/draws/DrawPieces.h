#pragma once

#include "Classes/common/dialogs/TipDialog.h"
#include "events/pieces/Cells.h"
#include "events/pieces/EventTips.h"
#include "events/pieces/TierList.h"

// What the pages of draws and designs share.

// An item's icon and how many the player owns: "12", or with its name "Daisies :12". Nothing changes for an item that
// the catalogue doesn't know.
enum class Balance { Bare, Named };
void showBalance(Screen& screen, int itemId, const std::string& icon, const std::string& label,
                 Balance form = Balance::Bare);
// The piece that a recipe makes.
constexpr int pieceOf(int recipeId) { return recipeId % 1000000; }

// A pop-up that lists rewards of an event, and follows their claims.
class EventGoodsDialog : public TipDialog {
public:
    void onEnter() override;

protected:
    bool init(const std::string& layout, const std::string& background, const ActivityTemplate& event, PBase* scene);
    // The cells are copies of "item_layer" in "item_rect".
    void initItemScroll(TierList::Setup setup);
    virtual void refreshToken() = 0;
    // Claims it, or says why not.
    virtual void onReceiveItemClicked(int rewardId);

    const ActivityTemplate* activityTemplate = nullptr;

private:
    void refreshItem();

    TierList goods_;
};
