#pragma once

#include "Classes/common/dialogs/TipDialog.h"

#include <functional>

// What guides know of the dialog.
class LevelRewardDialog : public TipDialog {
public:
    TextButton* getClaimButton() const { return claim_; }
    void onEnter() override;
    void onLeave() override;

protected:
    TextButton* claim_ = nullptr; // child
};

// The presents that the levels of a chapter give once, a page for each; this level's comes first. Tells whose present
// the player has taken.
TipDialog* openLevelRewardDialog(PBase* scene, int taskId, std::function<void(int taskId)> onTaken);
// Claims the present of a level. The callback comes when it is booked, also after the screen has gone.
void claimLevelReward(int level, std::function<void()> onTaken);
