// An event's story: its chapters along the lower edge, and the levels of one of them.
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/level/BuyTaskPassTimesDialog.h"
#include "Classes/game/scene/level/EventLevels.h"
#include "Classes/game/scene/level/LevelRewardDialog.h"
#include "Classes/game/scene/level/LevelSummary.h"
#include "Classes/game/scene/level/LevelSweep.h"
#include "Classes/game/scene/purchases/GiftPushDialog.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/StoryRules.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "engine/core/Random.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/pieces/EventTips.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSprite.h"

namespace {

using Chapter = ActivityChapterTemplate;

constexpr int Wobbling = 550;

// Level ids are built from the chapter id: the last two digits number the levels from 1, so
// chapter 7 starts at level 701. isUnlocked(int) and initLevel count on the same scheme.
int firstLevelOf(const Chapter& chapter) { return chapter.id() * 100 + 1; }

// Positive while the chapter's start is still ahead, zero or negative once it has begun. The
// server's time is used, so the clock of the device plays no part.
int64_t secondsUntil(const Chapter& chapter)
{
    return TextHelper::configTimeToUTCTime(chapter.StartTime) - ScheduleManager::getServerTime();
}

// Two locks have to be open: the start time has passed, and the level that story_rules names as
// the forerunner of the chapter's first level is cleared. A forerunner of 0 means that nothing has
// to be cleared before.
bool isUnlocked(const Chapter& chapter)
{
    const int before = story_rules::forerunnerOf(firstLevelOf(chapter));
    return secondsUntil(chapter) <= 0 && (before == 0 || TaskConfigHelper::isCleared(before));
}

// Level 701 is open by itself, since 701 % 100 is 1, while 703 needs 702 cleared. The lock of the
// chapter isn't looked at here; that is the other overload's business.
bool isUnlocked(int level) { return level % 100 == 1 || TaskConfigHelper::isCleared(level - 1); }
bool isCurrent(int level) { return isUnlocked(level) && !TaskConfigHelper::isCleared(level); }

std::string rankPicture(ScoreRank rank)
{
    using enum ScoreRank;
    const std::map<ScoreRank, std::string> pictures{
        {S, "story_star05"}, {A, "story_star04"}, {B, "story_star03"}, {C, "story_star01"}};
    // F and whatever ranks below it get the fail picture. A rank above F must have its entry in
    // the map, because at() throws for a key that isn't there.
    return "game/ui/system/activity/41_story/" + (rank > F ? pictures.at(rank) : "level_star_fail") + ".png";
}

// Those that can still be bought.
std::vector<IapGiftPackageItem*> packagesOnOffer()
{
    std::vector<IapGiftPackageItem*> packages;
    for (const char* key : {"1201", "1202", "1203"}) {
        // The ids of the packages come from the parameter table, and an id unknown to the manager
        // gives null. The next line therefore tests the pointer before it asks anything of the
        // package.
        auto* package = IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(ParaConfigTemplate::get(key).para);
        if (package && package->isOpen() && package->isHavaBuyCount()) packages.push_back(package);
    }
    return packages;
}

// Cells of several kinds, from the top down.
QzScrollLayer* putList(Node* area, const std::vector<QzLayer*>& cells)
{
    ObjectList<QzScrollItem> items;
    // Each item takes the size of its own cell, because story cells and dress cells may differ in
    // height within one list.
    for (QzLayer* cell : cells)
        items.push_back(QzScrollItem::create(cell, cell->contentSize().width, cell->contentSize().height));
    QzScrollLayer* list = QzScrollLayer::create(false);
    // The list takes the size that the area has at this moment and doesn't follow later changes,
    // so the area must be stretched before the list is made. Its items aren't clickable; initLevel
    // puts the tap handlers on the cells themselves.
    list->initWithItems(std::move(items), Rect({}, area->contentSize()), {.clickable = false});
    area->addChild(list);
    return list;
}

// Keeps two rows of state together: the chapter cells, built once in initChapter, and the level
// list, thrown away and rebuilt by initLevel whenever another chapter is chosen. A schedule runs
// refreshTimes each second, which updates countdowns and locks of the chapters but leaves the
// level cells alone.
class EventChapterView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        // Stored ahead of the base's init, so that initChapter finds the wanted chapter even if
        // the layout is filled from in there. With 0, refreshChapter picks the chapter.
        chapterId_ = request.number;
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_41_story.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        // Goes over the presents of the chapter on show only; those of an earlier chapter were
        // dropped from the map together with their cells.
        listen("EVENT_GET_EVENT_CHAPTER_REWARD", [this](Event&) {
            for (const auto& [level, present] : presents_) refreshLevelReward(level, present);
        });
        for (const char* event : {"EVENT_BUY_AC_CD", "EVENT_FASTTASKCLEAR"})
            listen(event, [this](Event&) { refreshTokenData(); });
        listen("EVENT_REFRESHPACKAGEBTN", [this](Event&) { refreshPackage(); });
        schedule(
            "LIMIT_SCHEDULE", [this](float) { refreshTimes(); }, 1);
    }

private:
    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        keepToEdge("challenge_count_bg", {-1, 1});
        keepToEdge("event_btn_layer", {-1, -1});
        keepToEdge("chapter_layer", {-1, -1});
        keepToEdge("level_layer", {1, -1});
        const Size room = roomBeyondDesign();
        // The part of the extra height that the scene's margins don't use goes to the level list.
        // With 200 to spare and margins of 60 and 40, the list grows by 100.
        const float higher = room.height - ownerScene->marginTop() - ownerScene->marginBottom();
        Node *chapters = need<Node>("chapter_enter_rect"), *levels = need<Node>("level_enter_rect");
        chapters->setContentSize({chapters->contentSize().width + room.width, chapters->contentSize().height});
        levels->setContentSize({levels->contentSize().width, levels->contentSize().height + higher});
    }

    std::string helpText() override { return TextHelper::translateEntryById("2719"); }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        onTap("challenge_add_btn", [this] {
            // The dialog wants a level, and the first one of the first chapter stands for the
            // whole event. An event without chapters passes 0, as front() must not be called on an
            // empty vector.
            offerTaskPassTimes(ownerScene, chapters_.empty() ? 0 : firstLevelOf(*chapters_.front().row), activityId);
        })->noClickMoveEffect();
        onTap("btn_exchange", [this] { ownerScene->showActivityView(linkedEvent()); })->noClickMoveEffect();
        onTap("btn_package", [this] { offerPackages(); })->noClickMoveEffect();
        for (const char* caption : {"btn_exchange_label", "btn_package_label"}) writeOwnText(caption);
        // The chapter cells have to exist before refreshTimes, which walks through them and, if no
        // chapter is chosen yet, opens the last unlocked one.
        initChapter();
        refreshTimes();
    }

    // --- around the lists ---

    int linkedEvent() const { return leadingInt(activityTemplate->Para); }

    void refreshTokenData() override
    {
        refreshPassCount();
        // The dot needs both: the linked event is open, and it has a reward to collect. The open
        // check comes first, so a closed event isn't searched for rewards.
        need<Node>("event_reddot")
            ->setVisible(ActivityHelper::isOpen(linkedEvent()) &&
                         ActivityHelper::isHaveCanGetActivityReward(ActivityTemplate::find(linkedEvent())));
    }

    void refreshPassCount()
    {
        // The id of the prefix is read from the label's user string and not from its visible text.
        // The text is rewritten every second, so reading it back would pile up the counts. With 3
        // attempts left of 5 the label ends in "3/5".
        const std::string prefix =
            TextHelper::translateEntryById(need<QzLayer>("challenge_count_label")->getUserString());
        write("challenge_count_label", prefix + std::to_string(ActivityModel::getInstance()->chapterLastNum) + "/" +
                                           std::to_string(ParaConfigTemplate::get("1204").para));
    }

    void refreshTimes()
    {
        const bool isLinked = ActivityHelper::isOpen(linkedEvent());
        // A closed linked event counts as 0 seconds left, which hides the button.
        showTimedButton("btn_exchange", "btn_limit_limit_layer",
                        isLinked ? ActivityHelper::getActivityCD(ActivityTemplate::get(linkedEvent())) : 0);
        refreshPackage();
        refreshPassCount();
        refreshChapter();
    }

    void refreshPackage()
    {
        // The button counts down to the end of the package that lasts longest, so it stays while
        // at least one can be bought. With none on offer the maximum remains 0 and the button
        // disappears.
        int longest = 0;
        for (const IapGiftPackageItem* package : packagesOnOffer())
            longest = std::max(longest, package->getCooldownTime());
        showTimedButton("btn_package", "btn_package_limit_layer", longest);
    }

    void showTimedButton(const char* button, const char* label, int secondsLeft)
    {
        need<Node>(button)->setVisible(secondsLeft > 0);
        if (secondsLeft > 0) write(label, TextHelper::formatDuring(secondsLeft));
    }

    void offerPackages()
    {
        // The offers are gathered anew on the tap, because one may have run out or been bought
        // since the last refresh. Without an id left, or if reload returns false, no dialog is
        // shown.
        std::vector<int> ids;
        for (const IapGiftPackageItem* package : packagesOnOffer()) ids.push_back(package->id);
        GiftPushDialog* dialog = GiftPushDialog::create(ownerScene);
        if (dialog && !ids.empty() && dialog->reload(0, false, 0, ids)) dialog->show(ownerScene);
    }

    // --- chapters ---

    void initChapter()
    {
        const std::vector<const Chapter*> chapters = story_rules::chaptersOf(activityId);
        const Cells made = putCellsSideways(
            {.area = need<Node>("chapter_enter_rect"), .pattern = need<QzLayer>("chapter_enter_layer")},
            chapters.size());
        // Cells and chapters are walked in step, which relies on one cell having been made for
        // each chapter.
        for (auto cell = made.cells.begin(); const Chapter* chapter : chapters) {
            askForFriendsIn(chapter->id());
            (*cell)->setName("chapter_" + chapter->Key);
            onCellTap(*cell, [this, chapter] { onChapterTap(*chapter); });
            // The iterator moves on here, so whatever needs the cell itself, like its name and its
            // tap handler, has to come before this line. After it, only `parts` still refers to
            // this chapter's cell.
            const LayoutPart parts(*cell++);
            parts.showPicture("chapter_bg", chapter->chapterpath + ".png");
            parts.write("chapter_name_label", chapter->name);
            parts.show("chapter_choose_frame", false);
            chapters_.push_back({chapter, parts});
        }
        // The two patterns stay in the layout as hidden originals; createLevel clones them and
        // makes each copy visible.
        for (const char* pattern : {"level_story_layer", "level_dress_layer"}) need<Node>(pattern)->setVisible(false);
        // Opens the chapter that the page was asked for. If none was named, the search finds
        // nothing and the choice is left to refreshChapter.
        const auto chosen = std::ranges::find(chapters, chapterId_, &Chapter::id);
        if (chosen != chapters.end()) initLevel(**chosen);
    }

    void refreshChapter()
    {
        const Chapter* lastUnlocked = nullptr;
        for (const auto& [chapter, parts] : chapters_) {
            const bool unlocked = isUnlocked(*chapter), isFirst = chapter == chapters_.front().row;
            // Overwritten by each later unlocked chapter, so after the loop it holds the last one
            // in the order of chaptersOf.
            if (unlocked) lastUnlocked = chapter;
            // A chapter counts as new while its first level has no rank yet. The first chapter
            // never gets the mark.
            parts.show("chapter_new_icon",
                       unlocked && !isFirst && GameManager::bestRank(firstLevelOf(*chapter)) == ScoreRank::None);
            parts.show("chapter_unlock_bg", !unlocked);
            parts.show("chapter_unlock_icon", !unlocked);
            const int64_t wait = secondsUntil(*chapter);
            parts.show("chapter_time_bg", wait > 0);
            parts.write("chapter_time_label",
                        wait > 0 ? TextHelper::fillIn("2649", {{"<surplus_time>", TextHelper::formatDuring(wait)}})
                                 : "");
        }
        // Works once at most: initLevel sets chapterId_, and from then on the refresh of each
        // second can't pull the player away from the chapter on show, even when a later one
        // unlocks.
        if (chapterId_ == 0 && lastUnlocked) initLevel(*lastUnlocked);
    }

    void onChapterTap(const Chapter& chapter)
    {
        if (chapter.id() == chapterId_) return;
        // The start time is named as the reason first. Only when it has passed does the message
        // about the uncleared forerunner appear.
        if (!isUnlocked(chapter)) return ownerScene->tell(secondsUntil(chapter) > 0 ? "2718" : "2717");
        playButtonEffect();
        initLevel(chapter);
    }

    // --- levels ---

    void initLevel(const Chapter& chapter)
    {
        chapterId_ = chapter.id();
        // Rows are compared by address, so `chapter` must be one of the rows held in chapters_,
        // not a copy of one.
        for (const auto& [row, parts] : chapters_) parts.show("chapter_choose_frame", row == &chapter);
        need<QzSprite>("event_bg")->loadSpriteTexture(chapter.scenepath + ".png");
        if (levelList_) levelList_->removeFromParent();
        // The sprites in the map belonged to the list just removed. They must be forgotten before
        // the new cells are made, since createDressLevel enters the new ones as it goes.
        presents_.clear();

        std::vector<QzLayer*> cells;
        // `end` is one past the last level: chapter 7 with a levelcount of 12 runs from 701 to
        // 712, and `end` is 713.
        const int first = firstLevelOf(chapter), end = first + chapter.levelcount;
        for (int level = first; level < end; ++level)
            cells.push_back(TaskConfigHelper::isStoryOnly(level) ? createStoryLevel(level) : createDressLevel(level));
        levelList_ = putList(need<Node>("level_enter_rect"), cells);

        const QzLayer* current = nullptr;
        for (int level = first; QzLayer * cell : cells) {
            // The handler copies `level` before the increment two lines on, so each cell keeps its
            // own number.
            onCellTap(cell, [this, level] { onLevelTap(level); });
            if (isCurrent(level++)) current = cell;
        }
        // A cell at or above 0 is in view already, and a chapter with no current level stays at
        // its top. A current cell at -240 raises the list by 240, which brings its lower edge to
        // the bottom of the area.
        if (!current || current->y() >= 0) return;
        // Lists begin at their top when they come on stage.
        levelList_->runActionDelay(0.01f, [list = levelList_, current] { list->setY(list->y() - current->y()); });
    }

    // What both kinds of cells show. Their nodes begin with `kind`.
    QzLayer* createLevel(const std::string& kind, int level)
    {
        auto* cell = dynamic_cast<QzLayer*>(need<QzLayer>(kind + "_layer")->clone(false, true));
        cell->setVisible(true);
        cell->setName("level_" + std::to_string(level));
        const LayoutPart parts(cell);
        if (QzSprite* picture = parts.sprite(kind + "_pass")) picture->setGrayEnabled(!isUnlocked(level));
        parts.show(kind + "_open", isCurrent(level));
        parts.write(kind + "_name_label", TaskConfigHelper::getTaskName(level));
        return cell;
    }

    QzLayer* createStoryLevel(int level)
    {
        QzLayer* cell = createLevel("level_story", level);
        const LayoutPart parts(cell);
        // Since a current level is one that is open but not cleared, this comes down to open and
        // cleared. Such a level shows the read icon in place of its reward and cost.
        const bool isPassed = isUnlocked(level) && !isCurrent(level);
        const std::vector<ItemCount> rewards = TaskConfigHelper::getTaskOneTimeRewardInfo(level);
        const int cost = TaskConfigHelper::getTaskStaminaCost(level);
        parts.show("level_story_read_icon", isPassed);
        parts.show("level_story_reward_layer", !isPassed && !rewards.empty());
        parts.show("level_story_cost_layer", !isPassed && cost != 0);
        if (!rewards.empty()) {
            // There is room for one reward, so only the last of the list is shown. The check
            // around it matters, because back() on an empty vector is undefined.
            PBase::initItemIcon(parts.sprite("level_story_reward_icon"), rewards.back().itemId);
            parts.write("level_story_reward_num_label", "x" + std::to_string(rewards.back().count));
        }
        // The wording with its <num> comes from the label's user string, which stays as it is when
        // the visible text is replaced.
        if (const auto* place = parts.find<QzLayer>("level_cost_label"))
            parts.write("level_cost_label",
                        TextHelper::fillIn(place->getUserString(), {{"<num>", std::to_string(cost)}}));
        return cell;
    }

    QzLayer* createDressLevel(int level)
    {
        QzLayer* cell = createLevel("level_dress", level);
        const LayoutPart parts(cell);
        const ScoreRank rank = GameManager::bestRank(level);
        parts.show("level_dress_rank", rank != ScoreRank::None);
        parts.showPicture("level_dress_rank", rankPicture(rank));
        if (QzSprite* present = parts.sprite("level_dress_reward")) {
            PBase::setDressUpButtonTouchEvents(
                present, [this, level](Node*, QzTouchEvent&) { openLevelRewardDialog(ownerScene, level, {}); });
            // The sprite is entered in the map in the same step, so that the reward event can find
            // it later and refresh it without rebuilding the list.
            refreshLevelReward(level, presents_[level] = present);
        }
        return cell;
    }

    // Sorts a present into one of four cases: no one-time reward, hidden; not claimable yet, left
    // standing still; claimable but no longer ready, hidden; claimable and ready, wobbling.
    static void refreshLevelReward(int level, QzSprite* present)
    {
        if (TaskConfigHelper::getTaskOneTimeRewardInfo(level).empty()) return present->setVisible(false);
        if (!GameManager::getInstance()->canClaimTaskReward(level)) return;
        if (!DataManager::getInstance()->isOnetimeRewardReady(level)) return present->setVisible(false);
        // A random start in tenths of a second, for example 17 for 1.7 seconds, keeps several
        // presents from wobbling in step.
        present->runActionDelay(static_cast<float>(engine::Random::between(0, 30)) / 10,
                                [present] { PBase::runRewardAction(present, Wobbling); });
    }

    void onLevelTap(int level)
    {
        if (!isUnlocked(level)) return ownerScene->tell("401000");
        if (!isStillOpen(ownerScene, *activityTemplate)) return;
        playButtonEffect();
        // The scene may have been opened with another chapter or none, so it is given the one on
        // show before the level opens.
        ownerScene->updateEnterCommand(chapterId_);
        // Dress levels go through the summary, story levels start directly. For a story level the
        // stamina is asked about only if it isn't cleared, as the || stops at the first true.
        if (!TaskConfigHelper::isStoryOnly(level))
            openLevelSummary(ownerScene, level, false, activityId);
        else if (TaskConfigHelper::isCleared(level) || LevelSweep::hasStamina(ownerScene, level, 1))
            enterEventStory(ownerScene, level); // reading it again is free
    }

    struct ChapterCell {
        // Points to the row that chaptersOf returned, and is also what initLevel compares to find
        // the chosen cell.
        const Chapter* row;
        LayoutPart parts;
    };
    int chapterId_ = 0; // that is shown; 0 for none
    std::vector<ChapterCell> chapters_;
    QzScrollLayer* levelList_ = nullptr; // nodes of the layout
    std::map<int, QzSprite*> presents_;  // by level
};

} // namespace

ActivityViewBase* createEventChapterView(const PageRequest& request) { return create<EventChapterView>(request); }
