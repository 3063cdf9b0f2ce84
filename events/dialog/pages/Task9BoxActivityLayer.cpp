// Nine tasks over a picture, which each finished one uncovers. Rows and columns have a reward, and so have all six.
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"
#include "events/ActivityModel.h"
#include "events/dialog/Motions.h"
#include "events/dialog/pages/Pages.h"
#include "events/pieces/Cells.h"

namespace {

using event_rules::GrandReward, event_rules::GridLines;

// Cells are numbered row by row from 0, so the centre of a grid with a side of 3 is 1 * 3 + 1 = 4.
// NoCell is negative and thus equals no place.
constexpr int Side = 3, Centre = 4, NoCell = -1;
constexpr int CountStyle = 7048, ReachedStyle = 7049;
constexpr char Guide[] = "task9boxguide";

// Cells and prizes are built once at the first show, and later refreshes only change those nodes.
// Prize ids are places in prizes_: 0 to 2 for rows, 3 to 5 for columns, then the whole grid. The
// same ids go to reward(), so the order of building is part of the logic.
class Task9BoxActivityLayer : public ActivityLayerBase {
public:
    void onEnter() override
    {
        ActivityLayerBase::onEnter();
        // Nothing in the game raises the first one yet.
        for (const char* event : {"CUSEADDACTIVITYPLANE", "EVENT_TASK9BOX_REFRESHCD"})
            listen(event, [this](Event&) {
                // The events may come after onEnter but before the first show, when there are no
                // cells or prizes to refresh yet.
                if (!prizes_.empty()) refreshAreas();
            });
    }

private:
    // The three kinds of prize have the same inner nodes under different names: with the prefix
    // "vertical" the icon is "vertical_reward_icon".
    struct Prize {
        LayoutPart part;
        std::string prefix; // of its nodes' names

        QzSprite* icon() const { return part.sprite(prefix + "_reward_icon"); }
    };

    // The cells must exist before the finger is added, because middleOf reads the centre cell with
    // at(), which throws while cellLayers is empty.
    void doFristShowEvent() override
    {
        initHelpButton("$_help_icon", "2452");
        putScrollingText(need<QzLayer>(named("$_story_text_label")), activityTemplate->info1, nullptr);
        if (tasks().empty()) ActivityModel::getInstance()->refreshTask9Box(activityId);
        createBoxLayers();
        initRewardsLayer();
        addGuideFinger();
        // Cells leave their touches to the pages, so the background hears of those as well.
        const auto onBackground = [this](Node*, QzTouchEvent& event) {
            // A touch on a visible cell is left to that cell; otherwise it would select the task
            // and lose the selection again at once. Finished cells are hidden and count as
            // background, so a touch there clears the selection.
            if (!std::ranges::any_of(cellLayers, [&](const LayoutPart& cell) {
                    return cell.root()->isVisible() &&
                           cell.sprite("sudoku_task_bg")->containsTouchLocation(event.touch);
                }))
                select(NoCell);
        };
        LayoutPart(pageLayout).onClick("activity_bg_img", onBackground, false);
    }

    // --- cells ---

    std::vector<const ActivityTaskTemplate*> tasks() const
    {
        return ActivityHelper::getTask9BoxConfigByActivityId(activityId);
    }

    // A cell without a task is finished.
    const ActivityTaskTemplate& taskAt(int place) const
    {
        // Static because a reference to it is returned, and a local object would be gone by then.
        static const ActivityTaskTemplate none{};
        const auto grid = tasks();
        // std::ssize is signed, so the int place is compared without a conversion. A list of 7
        // tasks leaves places 7 and 8 with the blank task.
        return place < std::ssize(grid) ? *grid[static_cast<std::size_t>(place)] : none;
    }

    static int targetOf(const ActivityTaskTemplate& task) { return leadingInt(task.Para3); }
    // Capped at the target, so 7 done out of 5 counts as 5. refrishBoxLayers tests for equality
    // and would otherwise take an exceeded target for an unfinished task.
    int progressOf(const ActivityTaskTemplate& task) const
    {
        return std::min(targetOf(task),
                        GameManager::getInstance()->activityData.getActivityPlane(activityId, task.id()));
    }

    void createBoxLayers()
    {
        if (!activityTemplate->Model.empty())
            LayoutPart(pageLayout).showPicture("sudoku_img", activityTemplate->Model + ".png");
        // Place 5 goes to column 5 % 3 = 2 and row 5 / 3 = 1. The node names count from 1, so this
        // cell is "sudoku_task_6".
        for (int place = 0; place < Side * Side; ++place) {
            const LayoutPart cell = copyBeside(need<QzLayer>("sudoku_task_layer"), place % Side, place / Side);
            cell.root()->setName("sudoku_task_" + std::to_string(place + 1));
            // The handler keeps the place and not the task, so a tap reads the task that the grid
            // holds at that moment.
            onCellTap(cell.sprite("sudoku_task_bg"), [this, place] {
                select(place);
                removeGuideFinger();
            });
            cellLayers.push_back(cell);
        }
    }

    // Hides the cells of finished tasks to uncover the picture, rewrites the texts and then
    // applies the selection again. It expects createBoxLayers to have made all nine cells.
    void refrishBoxLayers()
    {
        bool isBare = true;
        for (int place = 0; const LayoutPart& cell : cellLayers) {
            const ActivityTaskTemplate& task = taskAt(place);
            const bool isDone = progressOf(task) == targetOf(task);
            // The cell is about to be hidden, and the choice frame must not stay around an empty
            // place.
            if (isDone && place == selectedCell) selectedCell = NoCell;
            // Stays true only if all nine tasks are done; then the frame of the grid goes too and
            // the picture is bare.
            isBare = isBare && isDone;
            cell.root()->setVisible(!isDone);
            cell.write("sudoku_task_title_label", task.Title);
            UILabelHelper::reloadWrappedLabel(cell.find<QzLayer>("sudoku_task_detail_label"), task.DescriptionS)
                ->setHAlign(HAlign::Center);
            cell.write("sudoku_task_count_label", outOf(progressOf(task), targetOf(task)));
            ++place;
        }
        show("sudoku_frame", !isBare);
        // The finger points at the centre cell, so it disappears along with it.
        if (finger_) finger_->setVisible(cellLayers[Centre].root()->isVisible());
        // Also needed when the selection did not change, because the larger text below may show an
        // old count.
        select(selectedCell);
    }

    // Holds the one place where selectedCell, the cells' frames, the choice frame and the lower
    // text change together. With a selection the task's text takes the place of the story.
    void select(int chosen)
    {
        selectedCell = chosen;
        for (int place = 0; const LayoutPart& cell : cellLayers) setTaskBoxState(cell, place++ == chosen);
        show("$_story_text_label", chosen == NoCell);
        show("$_text_task_layer", chosen != NoCell);
        show("sudoku_task_choice_frame", chosen != NoCell);
        // taskAt must not see NoCell: -1 passes its test against the size and would turn into a
        // huge index.
        if (chosen == NoCell) return;

        const ActivityTaskTemplate& task = taskAt(chosen);
        need<Node>("sudoku_task_choice_frame")->setPosition(middleOf(chosen));
        write("text_task_title_label", task.Title);
        write("text_task_count_label", outOf(progressOf(task), targetOf(task)));
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("text_task_detail_label"), task.DescriptionL);
    }

    // Both pictures come in a pair that differs in the ending, "02.png" for the selected cell and
    // "01.png" for the others.
    static void setTaskBoxState(const LayoutPart& cell, bool isSelected)
    {
        const std::string folder = "game/ui/system/activity/template06/", ending = isSelected ? "02.png" : "01.png";
        setFramePicture(cell, "sudoku_task_title_bg", folder + "temple06_tasktitle_frame" + ending);
        setFramePicture(cell, "sudoku_task_bg", folder + "temple06_task_frame" + ending);
    }

    // Adds half the size to the position, which is the middle as long as the position means the
    // lower left corner. A cell at (100, 50) that measures 80 by 60 gives (140, 80).
    Vec2 middleOf(int place) const
    {
        const Node* cell = cellLayers.at(static_cast<std::size_t>(place)).root();
        return cell->position() + Vec2{cell->contentSize().width / 2, cell->contentSize().height / 2};
    }

    void addGuideFinger()
    {
        constexpr int FingerZ = 99;
        bool isFinished = false;
        // The answer comes back through the second argument, which starts as false.
        DataManager::getInstance()->isGuideFinished(Guide, isFinished);
        // No finger for a player who has finished the guide or has already claimed the last line's
        // reward.
        if (isFinished || reward(GridLines - 1).state == RewardState::Claimed) return;
        finger_ = QzSprite::create("game/ui/system/guide/guide_finger.png");
        finger_->setName("guide_finger");
        finger_->useAnchor(0.15f, 0.95f);
        finger_->setScale(PBase::isAdaptOnResolution(true) ? 1 : 0.9f);
        finger_->setRotation(80);
        finger_->setPosition(middleOf(Centre));
        need<Node>(named("$_sudoku_layer"))->addChild(finger_, FingerZ);
        beckon(finger_, {15, 15}, 0.5f);
    }

    void removeGuideFinger()
    {
        // Runs on every tap of a cell. The pointer is cleared as the finger goes, so the guide is
        // marked finished once and refrishBoxLayers does not touch a removed node.
        if (!finger_) return;
        std::exchange(finger_, nullptr)->removeFromParent();
        DataManager::getInstance()->setGuideFinished(Guide);
    }

    // --- rewards ---

    void initRewardsLayer()
    {
        // The order of these three steps gives the prizes their ids. GrandReward has to be the
        // place of the last one, and swapping rows and columns would tie icons to the wrong
        // rewards.
        for (int i = 0; i < Side; ++i)
            prizes_.push_back({copyBeside(need<QzLayer>("horizontal_reward_layer"), 0, i), "horizontal"});
        for (int i = 0; i < Side; ++i)
            prizes_.push_back({copyBeside(need<QzLayer>("vertical_reward_layer"), i, 0), "vertical"});
        prizes_.push_back({LayoutPart(need<Node>("reward_idx_7_layer")), "sudoku"});
        for (int id = 0; const Prize& prize : prizes_) {
            // The prize for the whole grid keeps the name from the layout, by which it was found.
            if (id != GrandReward) prize.part.root()->setName("line_reward_" + std::to_string(id));
            onCellTap(prize.icon(), [this, id] { onPrizeClicked(id); });
            ++id;
        }
    }

    // Those of a grid that has been put away were all claimed.
    int claimedLines() const
    {
        if (ActivityModel::getInstance()->task9BoxGrandStatus != 0) return GridLines;
        int claimed = 0;
        // The comparison adds 0 or 1, so four claimed lines give 4.
        for (int line = 0; line < GridLines; ++line) claimed += reward(line).state == RewardState::Claimed;
        return claimed;
    }

    bool rewardCanClaimed(int id) const
    {
        // The grand reward needs more than its own state: all the lines' rewards must have been
        // claimed as well.
        return reward(id).state == RewardState::Available && (id != GrandReward || claimedLines() == GridLines);
    }

    void refreshRewardsLayer() override
    {
        refrishBoxLayers();
        for (int id = 0; const Prize& prize : prizes_) {
            const bool isClaimed = reward(id).state == RewardState::Claimed;
            prize.part.show(prize.prefix + "_reward_claim_icon", isClaimed);
            // Only the lines change to another gift picture once claimed; the grand prize keeps
            // its own and just gets the claimed icon.
            if (id != GrandReward)
                prize.icon()->loadSpriteTexture(isClaimed ? "game/ui/common/button/activity_gift_02.png"
                                                          : "game/ui/system/activity/dialog/gift.png");
            // The last use of id in this pass, since it moves on to the next prize here.
            const bool isDue = rewardCanClaimed(id++);
            showSparkles(prize.icon(), isDue);
            showWobble(prize.icon(), isDue);
        }
        refrishAllRewardClaimedView();
    }

    void refrishAllRewardClaimedView()
    {
        const bool isClaimed = reward(GrandReward).state == RewardState::Claimed;
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("sudoku_reward_text_label"), text(isClaimed ? "2453" : "2451"));
        writeInStyle(LayoutPart(pageLayout), "sudoku_reward_count_label", outOf(claimedLines(), GridLines),
                     isClaimed ? ReachedStyle : CountStyle);
    }

    // A prize that is due is claimed, a claimed one ignores the tap, and otherwise the contents
    // are previewed.
    void onPrizeClicked(int id)
    {
        constexpr int PointsDown = 1, PointsRight = 3;
        if (rewardCanClaimed(id)) return onRewardClicked(id);
        if (reward(id).state == RewardState::Claimed) return;
        QzSprite* icon = prizes_.at(static_cast<std::size_t>(id)).icon();
        const std::vector<ItemCount> items = event_rules::gridPrize(*activityTemplate, id);
        // The columns' prizes, ids 3 to 5, get the preview above the icon, pointing down. Rows and
        // the grand prize get it to the left, pointing right.
        if (id >= Side && id != GrandReward) return previewPresent(icon, items, pageLayout, {0, 115}, PointsDown);
        previewPresent(icon, items, pageLayout, {-60, 0}, PointsRight, {1, 0.5f});
    }

    std::vector<LayoutPart> cellLayers; // nodes of the layout
    std::vector<Prize> prizes_;         // by reward
    // Null when there is no finger. The layer it was added to holds it as a child.
    Node* finger_ = nullptr;
    int selectedCell = NoCell;
};

} // namespace

ActivityLayerBase* createTask9BoxActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<Task9BoxActivityLayer>(layout, row);
}
