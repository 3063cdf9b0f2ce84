#pragma once

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/LazyRowList.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "config/ItemCount.h"

// What the screens of camps, competition, guessing and the world boss have in common.

// A dialog that a tap beside its panel closes.
class PanelDialog : public TipDialog {
protected:
    // With the words of its layout.
    bool init(const std::string& layout, const std::string& panel, PBase* scene);
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }
};

// Makes a dialog, whose init() takes the scene last, and shows it there. Null when it can't be made.
template <class Dialog, class... Arguments>
Dialog* openDialog(PBase* scene, Arguments&&... arguments)
{
    auto* dialog = engine::create<Dialog>(std::forward<Arguments>(arguments)..., scene);
    if (dialog) dialog->show(scene);
    return dialog;
}

// A copy of a layer, filled in when it comes near the screen. What fills it holds copies of what it shows.
struct RankRow {
    QzLayer* pattern = nullptr;
    std::function<void(const LayoutPart& row)> fill;
};
// In the place of the list that the area had before.
LazyRowList* putRankList(Node* area, std::vector<RankRow> rows);

// Numbered places for rewards, from 1 on; "#" in the names stands for the number. Those left over are hidden.
struct RewardSlots {
    int places = 3;
    std::string layer, icon, count;
};
void showRewardSlots(const LayoutPart& part, const RewardSlots& slots, const std::vector<ItemCount>& rewards);
// Its details, without a word of having got it.
void previewItem(PBase* scene, int itemId);

// Shows or hides the label of a placeholder, which is made with the layout's words if there is none yet.
void showLabel(const LayoutPart& part, std::string_view name, bool visible);
