/*
 * Builds the two pop-ups of a contest's dressing room. The first lists the requirements with how
 * much of each the worn outfit meets; a search button closes it and opens the room's search for
 * that requirement. The second shows the entered outfit on a figure, with the reward if there is
 * one. Each show function creates its dialog, whose init() may fail, and then lets a tap outside
 * close it.
 */
#include "events/contests/entering/ContestDialogs.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "events/contests/ContestPieces.h"
#include "framework/bridge/QzUtils.h"

namespace {

class ContestInfoDialog : public TipDialog {
public:
    bool init(RoomBase* room, int contestId)
    {
        if (!TipDialog::init(contestLayout("competition_commit_popup"), room)) return false;
        room_ = room;
        showLayoutTexts();
        write("title_text_label", ContestHelper::getContestName(contestId));
        putBanner(need<QzLayer>("summary_scene"), contestId);

        const std::vector<DressLimitStruct>& requirements = room->getTaskRequirment();
        ContestColumn column;
        column.addIntro(*this, contestId);
        const std::vector<LayoutPart> rows =
            column.addRequirements(*this, contestId, requirements, [this](int index) { search(index); });
        // Row i belongs to requirement i, and the buttons pass the same index to search(), so rows
        // and requirements have to keep one order.
        for (std::size_t i = 0; i < rows.size(); ++i) showStatus(rows[i], requirements[i]);
        column.putInto(need<QzLayer>("info_scroll_rect"), need<QzSprite>("page"));
        setDialogTouchRect("dialog_bg_image");
        return true;
    }

private:
    void showStatus(const LayoutPart& row, const DressLimitStruct& requirement)
    {
        constexpr UILabelConfig Missing = 203, Met = 253;
        const int worn = room_->getRoomModelDressLimitStatisfied(requirement);
        const std::string status = outOf(worn, requirement.count);
        // With 1 of 2 pieces worn the label gets config 203, with 2 of 2 or more it gets 253.
        UILabelHelper::reloadLabelWithConfig(row.write("requirement_entry_count", status), status,
                                             worn < requirement.count ? Missing : Met);
    }

    void search(int index)
    {
        // A tap is dropped while the room's menu slides or when canClick() refuses it; the dialog
        // then stays open.
        if (room_->getRoomMenu()->isSliding() || !QzUtils::canClick("search_button_dialog", 500)) return;
        closeDialog();
        room_->showSearchMenu(room_->getTaskRequirment()[index], index, 0);
    }

    RoomBase* room_ = nullptr;
};

class ContestFinishDialog : public TipDialog {
public:
    bool init(PBase* room, int contestId, ItemCount reward, const ClothesSet& outfit)
    {
        if (!TipDialog::init(contestLayout("competition_submit_popup"), room)) return false;
        auto* place = need<QzLayer>("submit__model");
        RoomModel* figure = RoomModel::create();
        figure->loadClothesSet(outfit, true, true);
        place->addChild(figure);

        const int64_t left =
            ContestHelper::getContestOpenTime(contestId) - ContestHelper::getContestCountDownTime(contestId);
        auto* hint = need<QzLayer>("hint_text_label");
        // At least 1 goes into the text, even if the difference is 0 or below.
        const std::string time = TextHelper::convertTimeToContestCountDownString(std::max<int64_t>(left, 1));
        // The hint's user string is the pattern for its text. The tutorial gets no time filled in,
        // and the pattern is emptied in both cases before showLayoutTexts() runs.
        if (!ContestHelper::isTutorial(contestId))
            putRichText(hint, TextHelper::fillIn(hint->getUserString(), {{"<time>", time}}));
        hint->setUserString({});

        showLayoutTexts();
        write("title_text_label", TextHelper::translateEntryById(reward.itemId > 0 ? "1737" : "1738"));
        need<QzLayer>("submit_text_layer")->setVisible(reward.itemId > 0);
        if (reward.itemId > 0) {
            write("gold_num_label", std::to_string(reward.count));
            PBase::initItemIcon(need<QzSprite>("gold_icon"), reward.itemId);
        }
        onTap("save_btn", [this] { closeDialog(); });
        setDialogTouchRect("submit_popup_bg");
        return true;
    }
};

} // namespace

void showContestInfoDialog(RoomBase* room, int contestId)
{
    constexpr uint8_t LightMask = 96;
    auto* dialog = engine::create<ContestInfoDialog>(room, contestId);
    if (!dialog) return;
    dialog->show(room, TipDialog::ZOrder, true, LightMask);
    dialog->setClickOutsideCloseByTipModalDialog(true);
}

void showContestFinishDialog(PBase* room, int contestId, ItemCount reward, const ClothesSet& outfit,
                             std::function<void()> onClosed)
{
    auto* dialog = engine::create<ContestFinishDialog>(room, contestId, reward, outfit);
    // Without a dialog there is nothing to close, so the callback runs at once and the caller
    // isn't left waiting.
    if (!dialog) return onClosed();
    dialog->show(room);
    dialog->setClickOutsideCloseByTipModalDialog(true);
    dialog->setOnDialogCloseByTipModalDialog([onClosed = std::move(onClosed)](ZvModalDialog*) { onClosed(); });
}
