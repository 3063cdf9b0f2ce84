/*
 * Runs the dialog a player sees before a level, with best rank, ranking, drops, remaining passes
 * and the buttons to play the level or repeat it without playing. init fills everything from
 * levelId_; later, events and for metered levels a timer call refresh or parts of it, which read
 * the current state again. Starting and repeating each test their conditions in a fixed order and
 * offer more passes when none are left. Work that can end after the dialog has closed captures the
 * scene or the map, not the dialog.
 */
#include "Classes/game/scene/level/LevelSummary.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/GetRewardsDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LabelChange.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/dressup/SuggestionDialog.h"
#include "Classes/game/scene/level/BuyTaskPassTimesDialog.h"
#include "Classes/game/scene/level/EventLevels.h"
#include "Classes/game/scene/level/FastPassDialog.h"
#include "Classes/game/scene/level/LevelRankScroll.h"
#include "Classes/game/scene/level/LevelStars.h"
#include "Classes/game/scene/level/LevelSweep.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Levels.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "engine/text/Label.h"
#include "events/pieces/EventTips.h"
#include "framework/bridge/QzUtils.h"

namespace {

constexpr char GuideName[] = "LevelSummary";
constexpr int DialogZ = 2500, PopupZ = 3001;
// The two tags let updateItemCount find the label and picture of a slot again, so no pointers to
// them are kept. DropSlots is the number of drop places in the layout.
constexpr int CountTag = 4044, PictureTag = 4045, MostRounds = 5, DropSlots = 4;
constexpr int NoPassesStyle = 203;
constexpr float RoomForCount = 12; // below a picture

std::string slotNode(int slot, const char* part) { return "reward00" + std::to_string(slot) + part; }

class Summary : public LevelSummary {
public:
    bool init(PBase* scene, int levelId, bool locked, int activityId)
    {
        if (!TipDialog::init("game/json/UI/System/level/level_in.json", scene, true)) return false;
        // The fields come first, because everything called below reads them.
        levelId_ = levelId;
        activityId_ = activityId;
        locked_ = locked;
        // This sprite is only the model for the marks on drops; addMark makes visible copies of
        // it.
        need<QzSprite>("s_drop")->setVisible(false);
        initSummaryContents();
        initButtons();
        showLayoutTexts();
        setDialogTouchRect("background");
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        // The event name ends in the chapter, so level 305 listens for the one ending in 3.
        listen("99FriendLevelDataUpdate" + std::to_string(levelId_ / 100), [this](Event&) { initRankScroll(); });
        listen("EVENT_FASTTASKCLEAR", [this](Event&) { refresh(); });
        for (const char* event : {"EVENT_BUYTASKPASSTIMES", "EVENT_BUY_AC_CD"})
            listen(event, [this](Event&) {
                // refresh has to come first: it writes the new number while no animation runs.
                // Once countPassesUp has started one, updateDailyPassTimes leaves the label alone.
                refresh();
                countPassesUp();
            });
        // Each second the countdown moves on, and passes that have come back show up in both the
        // label and the button for several rounds.
        if (isMetered())
            schedule(
                "passes",
                [this](float) {
                    updateDailyPassTimes();
                    refreshClear5Btn();
                },
                1);
        GuideModel::viewAppeared(GuideName, this);
    }
    void onLeave() override
    {
        unschedule("passes");
        GuideModel::viewLeft(GuideName, this);
        TipDialog::onLeave();
    }

private:
    bool isChapterLevel() const { return TaskConfigHelper::isStoryTask(levelId_); }
    bool isMetered() const { return LevelSweep::isMetered(levelId_); }
    bool isEventLevel() const { return TaskConfigHelper::isEventTask(levelId_); }
    // Asked anew each time and not stored, so the label, the buttons and the checks before a start
    // agree.
    int passesLeft() const { return GameManager::getInstance()->summaryData.getTaskFreePassTimes(levelId_); }

    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    // --- what the dialog tells ---

    void initSummaryContents()
    {
        write("title_text_label", TaskConfigHelper::getTaskFullName(levelId_));
        showBestRank();
        // The list copies this row from the layout; the model itself stays hidden.
        need<QzLayer>("rank_item_layer")->setVisible(false);
        initRankScroll();

        const int cost = TaskConfigHelper::getTaskStaminaCost(levelId_);
        write("cost_num_label", std::to_string(cost));
        need<QzLayer>("cost_layer")->setVisible(cost > 0);
        need<QzLayer>("daily_pass_layer")->setVisible(!isChapterLevel());
        // Chapter levels have no daily passes, so the cost stands alone and moves to the middle.
        if (isChapterLevel())
            need<QzLayer>("cost_layer")->setX(need<QzLayer>("content_layer")->contentSize().width / 2);
        updateDailyPassTimes();
        initDrops();
        updateItemCount();
    }

    void showBestRank()
    {
        const ScoreRank rank = GameManager::bestRank(levelId_);
        // No rank shows the sign for a new level, F the one for a failure, and anything above F
        // the background for the stars.
        need<QzSprite>("appraise_new")->setVisible(rank == ScoreRank::None);
        need<QzSprite>("appraise_fail")->setVisible(rank == ScoreRank::F);
        need<QzSprite>("appraise_star_bg")->setVisible(rank > ScoreRank::F);
        showLevelStars(layoutJson, rank);
    }

    void initRankScroll()
    {
        auto* area = need<QzLayer>("scroll_layer");
        // The list is rebuilt from scratch each time. The old one goes first and the pointer is
        // cleared, because the early return below leaves no list at all.
        if (rankList_) rankList_->removeFromParent();
        rankList_ = nullptr;
        if (TaskConfigHelper::isStoryOnly(levelId_)) return; // nobody is judged there
        rankList_ = LevelRankScroll::create(levelId_, {{}, area->contentSize()}, layoutJson);
        if (rankList_) area->addChild(rankList_);
    }

    void initDrops()
    {
        const std::vector<TaskConfigHelper::RewardInfo> drops = TaskConfigHelper::getTaskRewardInfo(levelId_);
        const int used = std::min(static_cast<int>(drops.size()), DropSlots);
        if (TaskConfigHelper::isStoryOnly(levelId_)) { // in the place of the ranking
            auto* caption = need<QzLayer>("drop_caption_label");
            const auto* ranking = need<QzLayer>("scroll_layer");
            caption->setY(ranking->y() + ranking->contentSize().height / 2);
            write("drop_caption_label", TextHelper::translateEntryById("805016"));
        }
        // The distance between slots is measured before the loop starts moving them.
        const float step = need<QzLayer>(slotNode(2, "_layer"))->x() - need<QzLayer>(slotNode(1, "_layer"))->x();
        for (int slot = 1; slot <= DropSlots; ++slot) {
            const bool isUsed = slot <= used;
            auto* place = need<QzLayer>(slotNode(slot, "_layer"));
            place->setVisible(isUsed);
            // With slots at 0, 100, 200 and 300 and two drops, each moves by 100 * (4 - 2) / 2 =
            // 100, so the two stand at 100 and 200. The shift adds to the present position, so
            // this may run only once per dialog.
            place->setX(place->x() + step * (DropSlots - used) / 2); // they stand in the middle
            if (isUsed) initDrop(slot, drops[slot - 1]);
        }
    }

    void initDrop(int slot, const TaskConfigHelper::RewardInfo& drop)
    {
        auto* frame = need<QzSprite>(slotNode(slot, "_bg"));
        // A drop is either one item or, without an item id, a package with a picture of its own.
        QzSprite* icon = drop.itemId > 0
                             ? PBase::createItemIcon(drop.itemId)
                             : QzSprite::create(TaskConfigHelper::getRewardPackageIconFilename(drop.packageId));
        if (icon) {
            const Size size = icon->contentSize(), room = frame->contentSize();
            icon->setPosition(room.width / 2, room.height / 2);
            // Pictures are only ever made smaller: one of 200 by 84 is scaled to 0.5, one of 50 by
            // 42 keeps its size.
            icon->setScale(std::min({1.f, 100 / size.width, 84 / size.height}));
            frame->addChild(icon, 100, PictureTag);
        }
        // updateItemCount reads the item id back from here. A package leaves no positive id and so
        // never shows a count.
        frame->setUserTag(static_cast<float>(drop.itemId));
        // The drop is captured by value, since the list it comes from is gone by the time of a
        // tap.
        PBase::setDressUpButtonTouchEvents(frame, [this, drop](Node*, QzTouchEvent&) { onDropClick(drop); });
        // A drop can get both marks. An empty picture name keeps the one the model sprite already
        // has.
        if (drop.rank == ScoreRank::S) addMark(slot, {});
        if (drop.isTimeLimited) addMark(slot, "game/ui/system/level/enter/rating_event.png");
    }

    void addMark(int slot, const std::string& picture)
    {
        QzSprite* mark = PBase::copyJsonSprite(layoutJson, "s_drop");
        if (!mark) return;
        if (!picture.empty()) mark->loadSpriteTexture(picture);
        mark->setVisible(true);
        need<QzLayer>(slotNode(slot, "_layer"))->addChild(mark, 200);
    }

    void onDropClick(const TaskConfigHelper::RewardInfo& drop)
    {
        if (drop.itemId > 0)
            return ownerScene->showItemDetail(drop.itemId, 1, PBase::ItemZ, PBase::PopsInCalmly, RibbonType::None,
                                              ButtonType::Get);
        std::vector<ItemCount> items;
        // A package has no item details to open, so its contents are listed in a rewards dialog
        // under another title.
        for (const TaskConfigHelper::PackageItem& item : TaskConfigHelper::getRewardPackageItemList(drop.packageId))
            items.push_back({item.itemId, item.count});
        GetRewardsDialog* dialog = GetRewardsDialog::create(ownerScene, items);
        if (!dialog) return;
        dialog->setTitleStr(TextHelper::translateEntryById("2742"));
        dialog->show(ownerScene, PopupZ, true, 96);
    }

    // How many the player has of each drop.
    void updateItemCount()
    {
        for (int slot = 1; slot <= DropSlots; ++slot) {
            auto* frame = need<QzSprite>(slotNode(slot, "_bg"));
            const int itemId = static_cast<int>(frame->getUserTag());
            const int count = itemId > 0 ? owned(itemId) : 0;
            // The height is set from the frame and not added to the old one, so repeated updates
            // don't push the picture further up.
            if (Node* picture = frame->childByTag(PictureTag); picture && count > 0)
                picture->setY(frame->contentSize().height / 2 + RoomForCount);
            auto* label = dynamic_cast<Label*>(frame->childByTag(CountTag));
            // The label is made when a count first appears and is found by its tag afterwards. If
            // the count falls back to 0, it is only hidden.
            if (!label && count > 0) {
                label = UILabelHelper::createLabel(need<QzLayer>("count_label"), "", frame);
                label->setTag(CountTag);
                label->setZOrder(200);
            }
            if (!label) continue;
            label->setVisible(count > 0);
            // A recipe shows 1 however many the player owns.
            label->setText(TextHelper::translateEntryById("1325") + std::to_string(isRecipe(itemId) ? 1 : count));
        }
    }

    // --- rounds of the day ---

    void refresh()
    {
        // These are the parts that a sweep or a purchase can change; the drops themselves stay as
        // init placed them.
        showBestRank();
        initRankScroll();
        updateDailyPassTimes();
        updateItemCount();
        refreshClear5Btn();
    }

    void updateDailyPassTimes()
    {
        if (isChapterLevel()) return;
        const int passes = passesLeft();
        auto* place = need<QzLayer>("daily_pass_num_label");
        const auto* shown = place->userObjectAs<Label>();
        // While countPassesUp animates the label, its text is left alone, or the count would jump
        // to the end. On the first call there is no label yet and write makes it.
        if (!shown || shown->runningActionCount() == 0) { // it may be counting up
            const std::string text = outOf(passes, TaskConfigHelper::getTaskDailyFreeTimes(levelId_));
            UILabelHelper::reloadLabelWithConfig(write("daily_pass_num_label", text), text,
                                                 passes > 0 ? UILabelHelper::getLabelFontId(place) : NoPassesStyle);
        }
        auto* add = need<QzSprite>("daily_pass_add");
        // Event levels offer more passes at any time, the others only when none are left.
        add->setVisible(passes == 0 || isEventLevel());
        add->setGrayEnabled(!canBuyTaskPassTimes(levelId_, activityId_));

        const int seconds = ScheduleManager::getInstance()->getNextDailyTimesCD();
        // A negative time means there is no countdown to show. Otherwise the text is written
        // first, so that the label exists when its visibility is set; it shows only without
        // passes.
        if (!isMetered() || seconds < 0) return;
        write("daily_pass_limit", TextHelper::convertTimeToHourMinuteSecondFormat(seconds));
        if (auto* label = need<QzLayer>("daily_pass_limit")->userObjectAs<Label>()) label->setVisible(passes == 0);
    }

    // New ones are worth watching.
    void countPassesUp()
    {
        auto* label = need<QzLayer>("daily_pass_num_label")->userObjectAs<Label>();
        if (!label) return;
        const std::string limit = std::to_string(TaskConfigHelper::getTaskDailyFreeTimes(levelId_));
        // With 3 passes and a daily limit of 5 this runs from 0/5 to 3/5 after a short wait. The
        // limit is put into the format string beforehand, so only the first number changes.
        label->runAction(act::sequence({act::delay(0.3f), LabelChange::create(0.5f, 0, static_cast<float>(passesLeft()),
                                                                              ("%.0f/" + limit).c_str())}));
    }

    void onDailyPassAddButtonClick()
    {
        // The same rule that shows the button in updateDailyPassTimes; the start and repeat
        // buttons come through here as well.
        if (passesLeft() > 0 && !isEventLevel()) return;
        offerTaskPassTimes(ownerScene, levelId_, activityId_);
    }

    // --- buttons ---

    void initButtons()
    {
        start_ = putButton(40001, [this] { onStartButtonClick(); });
        const bool canRepeat = LevelSweep::isAllowed(levelId_);
        // Gray is only the look here: onRepeatButtonClick tests again whether repeating is allowed
        // and tells the player if not.
        putButton(40000, [this] { onRepeatButtonClick(1); })->setGrayEnabled(!canRepeat);
        // offeredRounds_ is read at the tap, not when the button is made, so it matches the text
        // the button has by then.
        repeatMany_ = putButton(isChapterLevel() ? 40097 : 40098, [this] { onRepeatButtonClick(offeredRounds_); });
        repeatMany_->setGrayEnabled(!canRepeat);
        // Needs repeatMany_, so it can't move above the creation of that button.
        refreshClear5Btn();
        if (!canRepeat)
            write("clear_explain_text_layer",
                  TextHelper::translateEntryById(TaskConfigHelper::isStoryOnly(levelId_) ? "805018" : "805014"));
        if (isMetered()) onButton("daily_pass_add", [this] { onDailyPassAddButtonClick(); });

        auto* tips = need<QzSprite>("suggestion_tips_button");
        tips->setVisible(FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::Suggestions) &&
                         !TaskConfigHelper::isStoryOnly(levelId_));
        tips->loadSpriteTexture(suggestionButtonPicture(levelId_));
        onTap("suggestion_tips_button", [this] {
            if (TipDialog* dialog = createSuggestionDialog(levelId_, ownerScene))
                dialog->show(ownerScene, DialogZ + 100);
        });
    }

    int roundsOfRepeatMany() const
    {
        if (isChapterLevel()) return MostRounds;
        // With 3 passes the button offers 3, with 8 it offers 5. Without passes an event level
        // offers 5 and any other the limit from its table, again at most 5.
        const int left = passesLeft() > 0 ? passesLeft()
                         : isEventLevel() ? MostRounds
                                          : LevelScoreTemplate::get(levelId_).limitTimes;
        return std::min(left, MostRounds);
    }

    void refreshClear5Btn()
    {
        const int rounds = roundsOfRepeatMany();
        // The new number is stored even when the function returns here, which chapter levels rely
        // on: their button keeps its text but still needs the count. An unchanged number skips the
        // text, since this runs every second for metered levels.
        if (std::exchange(offeredRounds_, rounds) == rounds || isChapterLevel()) return;
        repeatMany_->setText(TextHelper::fillIn("1194", {{"<num>", std::to_string(offeredRounds_)}}));
    }

    void onStartButtonClick()
    {
        playButtonEffect();
        // The order decides which message the player gets. Event levels are tested for passes
        // before stamina and ignore the lock; for the others the lock and the stamina come before
        // the passes.
        if (!isLevelStillOpen(ownerScene, levelId_)) return closeDialog();
        if (isEventLevel() && passesLeft() < 1) return onDailyPassAddButtonClick();
        if (locked_ && !isEventLevel()) return ownerScene->showTextTip(reasonOfLock());
        if (!LevelSweep::hasStamina(ownerScene, levelId_, 1)) return;
        if (isMetered() && passesLeft() < 1) return onDailyPassAddButtonClick();
        if (isEventLevel()) {
            enterDialogueEventScene();
        } else if (auto* map = dynamic_cast<ChapterMap*>(ownerScene)) {
            noteEntered();
            map->leave();
            // The dialog closes below while this delay still runs, so the lambda holds the map and
            // the level's serial and not this.
            map->runActionDelay(0.5f, [map, level = levelId_ % 100] { map->enterPreludeDialogue(level); });
        } else {
            // An ordinary level can only be started from the chapter map; from elsewhere the
            // dialog just closes, and nothing is tracked.
            return closeDialog();
        }
        track("1");
        closeDialog();
    }

    std::string reasonOfLock() const
    {
        const int chapter = levelId_ / 100;
        // The first side level has its own explanation for the lock. Any other names the level
        // before it, which has to be done first.
        if (levelId_ % 100 == ChapterConfigHelper::getChapterFirstSideLevel(chapter))
            return TextHelper::getSideLevelsLockedText(chapter);
        const int needed = TaskConfigHelper::getPrevTaskId(levelId_);
        return TextHelper::fillIn("1162", {{"<level>", TaskConfigHelper::getTaskSerial(needed)}});
    }

    void noteEntered() const
    {
        DataManager* data = DataManager::getInstance();
        data->setLastTaskEntered(levelId_);
        // Besides the last level of all, chapter levels and the others each remember their own
        // last one.
        if (isChapterLevel())
            data->setLastNormalTaskEntered(levelId_);
        else
            data->setLastAdvancedTaskEntered(levelId_);
    }

    void track(const char* road) const
    {
        BrightmereHelper::trackSingleEvent("cilckLevel", {BrightmereHelper::brightmereLevel(levelId_), road});
    }

    void enterDialogueEventScene()
    {
        constexpr int OnlyDressing = 2;
        // A level of this type has no story to enter, so the dressing room opens directly with a
        // default set of clothes.
        if (TaskConfigHelper::getLevelType(levelId_) != OnlyDressing) return enterEventStory(ownerScene, levelId_);
        SceneManager* scenes = SceneManager::getInstance();
        ownerScene->leave();
        scenes->pushScene(GameNumber::Room, RoomCommand::create({.taskId = levelId_,
                                                                 .clothesSet = ClothesSet::getDefaultSet(0, 0, 0, 0)}));
        scenes->showTopEntryScene(false);
    }

    // --- once more, without playing ---

    void onRepeatButtonClick(int wanted)
    {
        // Both repeat buttons use the same key, so a quick tap on one also holds back the other.
        if (!QzUtils::canClick("RepeatButton", 500)) return;
        if (!LevelSweep::isAllowed(levelId_)) {
            playButtonEffect();
            return ownerScene->tell("1165");
        }
        if (!isLevelStillOpen(ownerScene, levelId_)) return closeDialog();
        // The number wanted may be more than is possible. When not even one round is left, the
        // player is offered passes instead.
        const int rounds = LevelSweep::possibleRounds(levelId_, wanted);
        if (rounds < 1) return onDailyPassAddButtonClick();
        if (!LevelSweep::hasStamina(ownerScene, levelId_, rounds)) return;
        const bool onMap = ownerScene->getGameNumber() == GameNumber::ChapterMap;
        // Ordinary levels are swept only from the chapter map; elsewhere the tap ends here without
        // a message.
        if (!isEventLevel() && !onMap) return;
        if (!isEventLevel()) {
            // On a detour she keeps her place in the story.
            if (!SceneManager::getInstance()->lastEntry()) noteEntered();
            track("2");
        }
        // The rounds may end after this dialog has closed, so the callback keeps the scene and the
        // event flag by value and doesn't touch this.
        LevelSweep::start(ownerScene, levelId_, rounds,
                          [scene = ownerScene, isEvent = isEventLevel()](const LevelSweep& sweep) {
                              openFastPassDialog(scene, sweep);
                              if (isEvent) Events::get().dispatch("EVENT_EVENTCHAPTER_REFRISH_ITEM");
                          });
    }

    int levelId_ = 0, activityId_ = 0;
    bool locked_ = false;
    int offeredRounds_ = 0;       // what the button for several says is what it does
    // Null for levels that are only story, and whenever the list couldn't be made.
    QzLayer* rankList_ = nullptr; // children
    TextButton* repeatMany_ = nullptr;
};

} // namespace

TipDialog* openLevelSummary(PBase* scene, int taskId, bool locked, int activityId)
{
    auto* dialog = engine::create<Summary>(scene, taskId, locked, activityId);
    // When init fails there is nothing to show, and the caller gets null.
    if (dialog) dialog->show(scene, DialogZ);
    return dialog;
}
