// The lucky boards of an event, which open one after the other.
#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/DrawRules.h"
#include "config/tables/Draws.h"
#include "config/tables/Events.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/LatticeConfig.h"
#include "events/draws/DrawPieces.h"
#include "events/draws/JiugonggePopView.h"

namespace {

const ActivityData& boards() { return GameManager::getInstance()->activityData; }

// The page lists the boards of the event as rows and opens a board's pop-up on a tap. The rows are
// made once and kept by board id; the refresh methods then only rewrite them from the activity
// data.
class JiugonggeView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_34_luckylotto.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        // An opened cell can change the balance, the collected goals and the state of the rows
        // together, so the page as a whole is shown anew.
        listen("EVENT_JIUGONGGE_OPEN", [this](Event&) { doShowEvent(); });
    }

private:
    // --- building ---

    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        for (const char* panel : {"activity02_title_layer", "activity02_content_layer", "activity02_consumption_layer"})
            keepToEdge(panel, {1, 0});
    }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        writeOwnText("activity02_title_hint_label");
        write("activity02_title_label", activityTemplate->info2);
        onTap("activity02_title_bg", [this] { goToPackages(); })->noClickMoveEffect();
    }

    // Cells and boards run in the same order, so cell i belongs to board i of the list. From here
    // on the rows are found by board id, and the index is no longer needed.
    void initRewardLayer() override
    {
        const std::vector<const LatticeTemplat*> all = LatticeConfig::getLatticeConfigsByActivityId(activityId);
        const Cells made = putCells({.area = need<Node>("activity02_receive_rect"),
                                     .pattern = need<QzLayer>("activity02_list_layer"),
                                     .arrow = need<Node>("activity02_receive_dropdown"),
                                     .rowGap = 6,
                                     .topGap = 2},
                                    all.size());
        for (std::size_t i = 0; i < all.size(); ++i) {
            const int id = all[i]->id();
            rows_[id] = LayoutPart(made.cells[i]);
            // A board without an icon keeps the picture of the layout.
            if (!all[i]->Icon.empty()) rows_[id].showPicture("activity02_list_bg", all[i]->Icon);
            // The id is copied into the handler, which runs long after the loop.
            onCellTap(made.cells[i], [this, id] { onItemClicked(id); });
        }
    }

    // The figure wears the goals of all the event's boards, whether or not the player has them.
    void refreshModel() override { figure.dress(goals()); }

    // Of all boards.
    std::vector<int> goals() const
    {
        std::vector<int> items;
        // Boards are simply strung together: two boards with three goals each give six entries. A
        // goal that two boards share is listed twice, and so counts twice in both numbers of
        // refreshCollectCountView().
        for (const LatticeTemplat* board : LatticeConfig::getLatticeConfigsByActivityId(activityId))
            std::ranges::copy(draw_rules::goalsOf(*board), std::back_inserter(items));
        return items;
    }

    // --- refreshing ---

    void refreshTokenData() override
    {
        showBalance(*this, activityTemplate->TokenType, "activity02_consumption_icon", "activity02_consumption_label");
    }

    void refreshCollectCountView() override
    {
        ItemDataManager& catalogue = *ItemDataManager::getInstance();
        std::vector<int> known = goals();
        // Goals that the catalogue doesn't know are left out of both numbers. Of six goals with
        // one unknown and four owned, the page shows four of five.
        std::erase_if(known, [&](int item) { return !catalogue.getItemById(item); });
        showCollected(std::ranges::count_if(known, owns), std::ssize(known));
    }

    void refreshRewardsLayer() override
    {
        // The text's id is the user string of the pattern's label. It is translated once for all
        // rows, and each row puts its own count behind it.
        const std::string caption =
            TextHelper::translateEntryById(need<QzLayer>("activity02_list_text01_label")->getUserString());
        for (const auto& [id, row] : rows_) {
            const int turned = boards().getJiugonggeCollectedNum(id), all = boards().getJiugonggeCollectedTotleNum(id);
            // A board is done when as many cells are turned as it has: 8 of 9 is still open, 9 of
            // 9 is done.
            const bool isLocked = !boards().isJiugonggeUnlock(id), isDone = turned >= all;
            row.write("activity02_list_text01_label", caption + outOf(turned, all));
            // The cover lies over locked and finished boards alike; the two icons tell them apart.
            // A finished board can still be opened, since onItemClicked() refuses only locked
            // ones.
            row.show("activity02_list01_bg", isLocked || isDone);
            row.show("activity02_lock_icon", isLocked);
            row.show("activity02_collected_icon", isDone);
        }
    }

    // --- taps ---

    void onItemClicked(int boardId)
    {
        // The lock is read at the tap and not taken from the row, so a board that has just been
        // unlocked opens at once.
        if (!boards().isJiugonggeUnlock(boardId)) return ownerScene->tell("2673");
        // The board is reported as its id plus one, so board 3 is sent as 4.
        BrightmereHelper::trackSingleEvent("luckyLotto", {activityId, 2, boardId + 1});
        JiugonggePopView::showView(*activityTemplate, boardId, ownerScene);
    }

    // Reached from the title's background. The tap is tracked before the scene changes.
    void goToPackages()
    {
        playButtonEffect();
        AppsflyerHelper::trackEvent("iapopen");
        ownerScene->openScene(GameNumber::IapStore, IapStoreCommand::create({.tab = 3, .tagType = 2}));
    }

    // Filled in initRewardLayer() and not changed afterwards; refreshRewardsLayer() relies on it
    // and does nothing while it is empty.
    std::map<int, LayoutPart> rows_; // by board
};

} // namespace

ActivityViewBase* createJiugonggeView(const PageRequest& request) { return create<JiugonggeView>(request); }
