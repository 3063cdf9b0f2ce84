/*
 * Shows one lucky board as a pop-up: the goals on top, the grid of cells below, and a button to
 * the next board. A cell's place in the grid is also its index in the activity data and in the
 * request that opens it. A tap on a closed cell only sends that request; the cell turns when the
 * answering event makes the pop-up read the data again.
 */
#include "events/draws/JiugonggePopView.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/DrawRules.h"
#include "config/tables/Draws.h"
#include "config/tables/Events.h"
#include "events/ActivityModel.h"
#include "events/LatticeConfig.h"
#include "events/draws/DrawPieces.h"
#include "framework/nodes/QzSprite.h"

namespace {

ActivityData& progress() { return GameManager::getInstance()->activityData; }

class BoardPopup : public TipDialog {
public:
    bool init(const ActivityTemplate& event, int boardId, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/event/event_34_luckylotto_popup.json", scene)) return false;
        event_ = &event;
        boardId_ = boardId;
        nextId_ = LatticeConfig::getNextLatticeId(event.id(), boardId);
        setDialogTouchRect("popup_bg");
        showLayoutTexts();
        onTap("popup_close_icon", [this] { leave(); })->noClickMoveEffect();
        onTap("lottery_btn", [this] {
            leave();
            JiugonggePopView::showView(*event_, nextId_, ownerScene);
        })->noClickMoveEffect();
        // The order matters: refresh() walks the cells that initItemScroll() makes, and marks
        // goals in the map that initGoal() fills.
        initBg();
        initGoal();
        initItemScroll();
        refresh();
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        listen("EVENT_JIUGONGGE_OPEN", [this](Event&) { refresh(); });
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    const LatticeTemplat& board() const { return LatticeTemplat::get(boardId_); }
    // An item id of 0 means that the cell is still face down. The access is checked, so an index
    // beyond the board's data throws.
    ItemCount prizeIn(std::size_t cell) const { return progress().getJiugonggeData(boardId_).at(cell); }

    // --- building ---

    void initBg()
    {
        auto* panel = need<QzSpriteImageView>("popup_bg");
        // Set before the picture is loaded, so that the panel keeps the size it has in the layout.
        panel->keepContentSize(true);
        if (!board().PopupBG.empty()) panel->loadSpriteTexture(board().PopupBG);
        if (!board().BackCard.empty()) need<QzSprite>("item01_bg")->loadSpriteTexture(board().BackCard);
    }

    void initGoal()
    {
        constexpr float Step = 160;
        const std::vector<int> goals = draw_rules::goalsOf(board());
        auto* pattern = need<QzLayer>("items01_bg");
        // Centres the row of goals on the pattern: three goals stand at -160, 0 and 160, two at
        // -80 and 80. The signed size keeps the subtraction from wrapping round when there are
        // none.
        float x = -Step * static_cast<float>(std::ssize(goals) - 1) / 2;
        for (const int item : goals) {
            // The exchange hands the present x to the copy and moves on by one step for the next
            // goal.
            const LayoutPart goal = copyBeside(pattern, {std::exchange(x, x + Step), 0});
            PBase::initItemIcon(goal.sprite("items01_icon"), item);
            // Hidden until refreshItem() meets this goal in an open cell.
            goal.show("collected_icon", false);
            goals_[item] = goal;
        }
    }

    void initItemScroll()
    {
        // The number of cells is fixed here from the data of this board; later refreshes fill the
        // same cells and add none.
        cells_ = putCells({.area = need<Node>("item_rect"),
                           .pattern = need<QzLayer>("item_layer"),
                           .arrow = need<Node>("receive_dropdown"),
                           .columns = 3},
                          progress().getJiugonggeData(boardId_).size())
                     .cells;
        for (std::size_t cell = 0; cell < cells_.size(); ++cell)
            onCellTap(cells_[cell], [this, cell] { onCellClicked(cell); });
    }

    // --- refreshing ---

    void refresh()
    {
        for (std::size_t cell = 0; cell < cells_.size(); ++cell) refreshItem(LayoutPart(cells_[cell]), prizeIn(cell));
        showBalance(*this, event_->TokenType, "cost_icon", "popup_cost_label");
        // The way to the next board appears as soon as that one is unlocked, which can happen
        // while this pop-up is open.
        need<Node>("lottery_layer")->setVisible(progress().isJiugonggeUnlock(nextId_));
    }

    void refreshItem(const LayoutPart& cell, ItemCount prize)
    {
        // A goal must be face up and in the map. Asking with contains() keeps the lookup below
        // from adding an empty entry for an ordinary prize.
        const bool isFaceUp = prize.itemId != 0, isGoal = isFaceUp && goals_.contains(prize.itemId);
        // Exactly one of the three layers is visible: closed, open with an ordinary prize, or open
        // with a goal.
        cell.show("state1_layer", !isFaceUp);
        cell.show("state2_layer", isFaceUp && !isGoal);
        cell.show("state3_layer", isGoal);
        cell.show("items_dress_icon", isFaceUp);
        if (isGoal) goals_[prize.itemId].show("collected_icon", true);
        if (isFaceUp) {
            PBase::initItemIcon(cell.sprite("items_dress_icon"), prize.itemId);
            cell.write("item_text_label", std::to_string(prize.count));
        } else {
            // A closed cell shows its price in tokens instead of a prize.
            PBase::initItemIcon(cell.sprite("item_icon"), board().TokenId);
            cell.write("item_count_label", std::to_string(board().TokenNum));
        }
    }

    // --- taps ---

    void onCellClicked(std::size_t cell)
    {
        // An open cell only shows its prize in detail. For a closed one the event must still run
        // and the tokens must suffice before anything is sent; the tokens are not deducted here.
        if (const ItemCount prize = prizeIn(cell); prize.itemId != 0) {
            playButtonEffect();
            ownerScene->showItemDetail(prize.itemId, prize.count, PBase::ItemZ, PBase::PopsIn, RibbonType::Rarity,
                                       ButtonType::None);
        } else if (isStillOpen(ownerScene, *event_) && hasTokens(ownerScene, *event_, board().TokenNum)) {
            ActivityModel::sendJiugonggeOpen(event_->id(), boardId_, static_cast<int>(cell));
        }
    }

    void leave()
    {
        playButtonEffect();
        closeDialog();
    }

    const ActivityTemplate* event_ = nullptr;
    int boardId_ = 0, nextId_ = 0;
    std::map<int, LayoutPart> goals_; // by item
    std::vector<QzLayer*> cells_;     // nodes of the layout
};

} // namespace

void JiugonggePopView::showView(const ActivityTemplate& event, int boardId, PBase* scene)
{
    if (auto* dialog = engine::create<BoardPopup>(event, boardId, scene)) dialog->show(scene);
}
