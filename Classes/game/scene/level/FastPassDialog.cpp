/*
 * Shows what a sweep of a level has brought: a row for each round, appearing one after the other,
 * and then a mark that it is complete. If the rounds were played for a material, a panel shows how
 * much of it there is and has buttons to go again. Such a repeat starts another sweep and hands
 * its result to initContents, which replaces the rows in the same dialog. What the sweep earned is
 * already among the player's items by then, so earlier amounts are found by subtracting.
 */
#include "Classes/game/scene/level/FastPassDialog.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/level/BuyTaskPassTimesDialog.h"
#include "Classes/game/scene/level/LevelStars.h"
#include "Classes/game/scene/level/LevelSweep.h"
#include "Classes/game/scene/rating/Experience.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Levels.h"
#include "engine/animation/Action.h"
#include "engine/text/Label.h"
#include "events/pieces/EventTips.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/lists/QzScrollLayer.h"

#include <cmath>

namespace {

constexpr int DialogZ = 3000, ItemPictureTag = 100, Slots = 4, CountZ = 200;
// Shared by the fading rows, the moving list and the final mark, which keeps them in step.
constexpr float RowTime = 0.5f;

// Nearly equal parts, none of them empty unless there is too little.
std::vector<int> splitGold(int gold, int parts)
{
    std::vector<int> result;
    const int average = gold / parts;
    for (int left = parts - 1; left > 0; --left) {
        // The upper bound keeps one gold for each part still to come.
        const int part = average > 10 ? std::min(average + QzUtils::randomInt(20) - 10, gold - left) : average;
        result.push_back(part);
        gold -= part;
    }
    result.push_back(gold);
    return result;
}

std::string ordinal(int number) { return std::to_string(number) + TextHelper::getNumberRankSuffix(number); }

void showLevelUp(PBase* scene, const LevelSweep& sweep)
{
    if (sweep.result.newMaxStamina <= 0) return;
    const int experience = owned(ItemId::Experience);
    // The experience gained is already in, so this gives the state before the sweep: 1250 owned
    // with 50 gained makes 1200.
    Experience::congratulate(scene, experience - sweep.result.expGained);
}

class FastPassDialog : public TipDialog {
public:
    bool init(PBase* scene, const LevelSweep& sweep, int materialId)
    {
        if (!TipDialog::init("game/json/UI/System/level/level_result_fast.json", scene)) return false;
        levelId_ = sweep.result.levelId;
        materialId_ = materialId;
        write("title_text_label", TaskConfigHelper::getTaskFullName(levelId_));
        need<QzLayer>("material_clear_layer")->setVisible(materialId > 0);
        // Comes before initContents, so the panel starts with "+0"; the rows then count the
        // material, and the new sum appears along with the final mark.
        if (materialId > 0) initMaterialClearLayer(sweep);
        initContents(sweep);
        setDialogTouchRect("background");
        return true;
    }

    void onLeave() override
    {
        // The target lasts as long as the dialog, so the next one doesn't show progress towards an
        // old wish.
        GameManager::getInstance()->materialCollectTips.clear();
        TipDialog::onLeave();
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    // --- rounds ---

    void initContents(const LevelSweep& sweep)
    {
        AudioHelper::getInstance()->playGameEffect("Common:coin");
        showRows(createRows(sweep));
        auto* complete = need<QzSprite>("complete_icon");
        // After a repeat the previous sequence may still be running, and it would show the mark
        // too early.
        complete->stopAllActions();
        complete->setOpacity(0);
        // Five rounds wait 2.5 seconds, which is when the last row has finished fading in.
        complete->runAction(act::sequence({act::delay(static_cast<float>(sweep.rounds.size()) * RowTime),
                                           act::fadeIn(RowTime), act::call([this] { refreshMaterialClearLayer(); })}));
    }

    ObjectList<QzScrollItem> createRows(const LevelSweep& sweep)
    {
        auto* model = need<QzLayer>("result_layer");
        // The layer is only the pattern for the rows. It stays in the dialog, hidden, because a
        // repeat copies it again.
        model->setVisible(false);
        const int count = static_cast<int>(sweep.rounds.size());
        const std::vector<int> gold = splitGold(sweep.result.gold, count);
        ObjectList<QzScrollItem> rows;
        for (int i = 0; i < count; ++i) {
            auto* row = dynamic_cast<QzLayer*>(model->clone(false, true)->nodeInstance());
            row->useAnchor(0, 0);
            row->setPosition(0, 0);
            row->setVisible(true);
            // Whole numbers: 50 experience in 3 rounds shows as 16 in each row.
            initResult(row, i + 1, sweep.result.score.rank, sweep.result.expGained / count, gold[i], sweep.rounds[i]);
            row->setOpacity(0);
            row->runAction(act::sequence({act::delay(static_cast<float>(i) * RowTime), act::fadeIn(RowTime)}));
            rows.push_back(QzScrollItem::create(row, model->contentSize().width, model->contentSize().height));
        }
        return rows;
    }

    // Once the view is full, the rows move up as they appear.
    void showRows(const ObjectList<QzScrollItem>& rows)
    {
        auto* area = need<QzLayer>("result_rect");
        const Size room = area->contentSize();
        const float height = need<QzLayer>("result_layer")->contentSize().height;
        const auto count = static_cast<float>(rows.size()), fitting = std::floor(room.height / height);
        const float hidden = count * height - room.height;
        // A repeat brings a new list, and the old one would otherwise lie beneath it.
        if (list_) list_->removeFromParent();
        list_ = engine::create<QzVScrollLayer>();
        list_->initWithItems(rows, {{}, room}, {.clickable = false, .startOffset = std::max(0.f, -hidden / 2)});
        area->addChild(list_);
        if (hidden > 0)
            list_->runAction(
                act::sequence({act::delay(fitting * RowTime), act::moveBy((count - fitting) * RowTime, {0, hidden})}));
    }

    template <class T>
    static T* in(const Node* row, const std::string& name)
    {
        // Names recur in each copied row, so the search starts from the row. The result is null if
        // the node is missing or of another type.
        return dynamic_cast<T*>(row->findByName(name));
    }

    // There is room for few items. The one that the rounds are for comes first.
    void initResult(QzLayer* row, int number, ScoreRank rank, int experience, int gold, std::vector<ItemCount> items)
    {
        // The others keep their order: with material 7, the items 11, 7, 12 become 7, 11, 12. As
        // showItem counts the material and only four places are filled, coming first also keeps it
        // in the count.
        std::ranges::stable_partition(items, [this](const ItemCount& item) { return item.itemId == materialId_; });
        LayoutPart(row).write("result_txt", TextHelper::fillIn("1193", {{"<num>", ordinal(number)}}));
        showLevelStars(row, rank > ScoreRank::C ? rank : ScoreRank::None);
        const auto showAmount = [row](const std::string& kind, int amount) {
            in<Node>(row, kind + "_icon")->setVisible(amount > 0);
            if (amount > 0) LayoutPart(row).write(kind + "_label", "+" + std::to_string(amount));
        };
        showAmount("exp", experience);
        showAmount("gold", gold);
        for (int slot = 1; slot <= Slots; ++slot) {
            auto* place = in<QzLayer>(row, "reward00" + std::to_string(slot) + "_layer");
            const bool isUsed = slot <= static_cast<int>(items.size());
            place->setVisible(isUsed);
            if (isUsed) showItem(place, "reward00" + std::to_string(slot) + "_bg", items[slot - 1]);
        }
    }

    void showItem(QzLayer* place, const std::string& frameName, const ItemCount& item)
    {
        // Goes on adding over repeats, so the sum covers all sweeps shown in this dialog.
        if (item.itemId == materialId_) gained_ += item.count;
        if (auto* count = in<QzLayer>(place, "count_label"); count && item.count > 1)
            UILabelHelper::reloadLabelWithLayerTemplate(count, std::to_string(item.count))->setZOrder(CountZ);
        // Marked as new when this find makes up all that the player owns: 2 found and 2 owned, but
        // not 2 found and 5 owned.
        in<Node>(place, "new_tag")->setVisible(item.count >= owned(item.itemId));
        auto* frame = in<QzSprite>(place, frameName);
        QzSprite* picture = PBase::createItemIcon(item.itemId);
        if (!picture) return;
        const Size room = frame->contentSize(), size = picture->contentSize();
        picture->setPosition(room.width / 2, room.height / 2);
        // Large pictures shrink to nine tenths of the frame, small ones are never enlarged: in a
        // frame of 100, a picture of 150 gets 0.6 and one of 60 stays at 1.
        picture->setScale(std::min({1.f, 0.9f * room.width / size.width, 0.9f * room.height / size.height}));
        frame->addChild(picture, 100, ItemPictureTag);
    }

    // --- the material that the rounds are for ---

    void initMaterialClearLayer(const LevelSweep& sweep)
    {
        PBase::initItemIcon(need<QzSprite>("material_item_icon"), materialId_);
        const ItemMaterialCollectTipsInfo& wanted = GameManager::getInstance()->materialCollectTips;
        // A target for some other item is ignored, and the panel then shows the plain amount.
        const bool hasTarget = wanted.isCollected() && wanted.itemId == materialId_;
        need<QzLayer>("material_progress_layer")->setVisible(hasTarget);
        need<QzLayer>("material_owned_layer")->setVisible(!hasTarget);
        // The label gives what was owned before this sweep, 7 if there are 10 now and 3 were
        // earned; the gain stands beside it as "+N".
        int gainedNow = 0;
        for (const EarnedItem& item : sweep.result.rewardItems)
            if (item.itemId == materialId_) gainedNow += item.count;
        if (hasTarget)
            initProgress();
        else
            write("material_owned_label",
                  TextHelper::translateEntryById("1403") + " " + std::to_string(owned(materialId_) - gainedNow));

        UILabelHelper::createLabel(need<QzLayer>("cost_txt_label"));
        write("cost_num_label", std::to_string(TaskConfigHelper::getTaskStaminaCost(levelId_)));
        putButton(40000, [this] { onRepeatButtonClick(1); });
        const bool isChapterLevel = TaskConfigHelper::isStoryTask(levelId_);
        // The count is read at the time of the tap, so the button does what
        // refreshMaterialClearLayer last wrote on it.
        repeatMany_ = putButton(isChapterLevel ? 40097 : 40098, [this] { onRepeatButtonClick(offeredRounds_); });
        // Must follow the lines above, as it writes on repeatMany_ and tells from progress_ which
        // of the two layouts is in use.
        refreshMaterialClearLayer();
    }

    void initProgress()
    {
        progress_ = barOf(need<QzSprite>("material_progress_bar"));
        UILabelHelper::createLabel(need<QzLayer>("material_collected_tips_label"));
    }

    void refreshMaterialClearLayer()
    {
        // The final mark calls this without a material as well, and then the buttons were never
        // made.
        if (materialId_ == 0) return;
        if (progress_) {
            // At least 1, because the share is divided by it. 7 of 20 gives 35 percent, and
            // anything above the target stops at 100.
            const int target = std::max(1, GameManager::getInstance()->materialCollectTips.needCount);
            write("material_progress_count_label", outOf(owned(materialId_), target));
            progress_->stopAllActions();
            progress_->runAction(
                act::progressTo(0.5f, static_cast<float>(std::min(100, owned(materialId_) * 100 / target))));
            if (auto* label = need<QzLayer>("material_collected_tips_label")->userObjectAs<Node>())
                label->setVisible(owned(materialId_) >= target);
        } else {
            write("material_new_add_label", "+" + std::to_string(gained_));
        }
        // Story levels keep the 5 that offeredRounds_ starts with.
        if (TaskConfigHelper::isStoryTask(levelId_)) return;
        const int limit = LevelScoreTemplate::get(levelId_).limitTimes;
        const int left = LevelSweep::possibleRounds(levelId_, limit);
        // With no rounds left the button still names the full limit, and a tap on it leads to the
        // offer of more.
        offeredRounds_ = left > 0 ? left : limit;
        repeatMany_->setText(TextHelper::fillIn("1194", {{"<num>", std::to_string(offeredRounds_)}}));
    }

    void onRepeatButtonClick(int wanted)
    {
        if (!QzUtils::canClick("RepeatButton", 500) || !isLevelStillOpen(ownerScene, levelId_)) return;
        // Asked again at the tap, since fewer rounds may be possible now than the button says.
        // None at all leads to the purchase, and stamina is checked for the rounds that remain.
        const int rounds = LevelSweep::possibleRounds(levelId_, wanted);
        if (rounds < 1) return offerTaskPassTimes(ownerScene, levelId_);
        if (!LevelSweep::hasStamina(ownerScene, levelId_, rounds)) return;
        BrightmereHelper::trackSingleEvent("cilckLevel", {BrightmereHelper::brightmereLevel(levelId_), "2"});
        // The sweep may end after the dialog has closed; whileShown then keeps the callback from
        // touching it.
        LevelSweep::start(ownerScene, levelId_, rounds, whileShown([this](const LevelSweep& sweep) {
                              initContents(sweep);
                              showLevelUp(ownerScene, sweep);
                          }));
    }

    int levelId_ = 0, materialId_ = 0, gained_ = 0;
    int offeredRounds_ = 5;         // what the button for several says is what it does
    QzScrollLayer* list_ = nullptr; // children
    ProgressNode* progress_ = nullptr;
    TextButton* repeatMany_ = nullptr;
};

} // namespace

void openFastPassDialog(PBase* scene, const LevelSweep& sweep, int materialId)
{
    if (auto* dialog = engine::create<FastPassDialog>(scene, sweep, materialId))
        dialog->show(scene, DialogZ, true, 96, 2, false);
    // Runs after the dialog is shown, and also when it couldn't be created, so a level-up is
    // congratulated either way.
    showLevelUp(scene, sweep);
}
