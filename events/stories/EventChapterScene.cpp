/*
 * Shows one chapter of an event as a scrolling list of levels, with the day's attempts and the
 * number of event tokens she owns. A command brings the chapter's id; init loads the layout, fits
 * the list's area to the screen and builds a row for each level reached so far. A tap on a row
 * opens the level's summary, and other methods enter the level's story or sweep it. After a sweep
 * or a purchase of attempts, refresh rewrites the numbers in the rows that are there, without
 * building new ones.
 */
#include "events/stories/EventChapterScene.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/level/BuyTaskPassTimesDialog.h"
#include "Classes/game/scene/level/EventLevels.h"
#include "Classes/game/scene/level/FastPassDialog.h"
#include "Classes/game/scene/level/LevelSummary.h"
#include "Classes/game/scene/level/LevelSweep.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr char UsualLayout[] = "game/json/UI/System/eventchapter/event_chapter.json";

int attemptsLeft(int level) { return GameManager::getInstance()->summaryData.getTaskFreePassTimes(level); }

std::string rankPicture(ScoreRank rank)
{
    using enum ScoreRank;
    // Any rank but these four gives F, None included, for which fillRow hides the star picture.
    const char* stars = rank == S ? "5" : rank == A ? "4" : rank == B ? "3" : rank == C ? "2" : "F";
    return std::string("game/ui/system/level/enter/level_enter_star_") + stars + ".png";
}

} // namespace

PBase* createEventChapterScene(SceneEnterCommand* command)
{
    return create<EventChapterScene>(commandAs<ChapterMapCommand>(command)->chapter);
}

bool EventChapterScene::init(int chapterId)
{
    // The other methods use chapter_ without a test, so an unknown id has to end here.
    chapter_ = ActivityChapterTemplate::find(chapterId);
    if (!chapter_ || !PBase::init()) return false;
    // Where an event's own page shows the chapter too, its path leads to pictures.
    initSceneJson(chapter_->scenepath.ends_with(".json") ? chapter_->scenepath : UsualLayout);
    if (!sceneJson()) return false;
    write("title_text_label", chapter_->name);
    write("jump_label", TextHelper::translateEntryById("6107"));
    write("gift_label", TextHelper::translateEntryById("6106"));
    initItemIcon(need<QzSprite>("gift_icon"), ActivityTemplate::get(chapter_->activityId).TokenType);
    onButton("jump_btn", [this] { jumpToMap(); });
    initTopDisplay();
    // Has to precede createScrollItems, which lays its cells out in the area that is resized here.
    adaptOnResolution();
    createScrollItems();
    return true;
}

// The list takes what lies between the title and the lower panel.
void EventChapterScene::adaptOnResolution()
{
    Node *title = need<Node>("title_bg"), *information = need<Node>("information_layer");
    moveWithEdge(title, {0, 1}, *this);
    moveWithEdge(information, {0, -1}, *this);
    Node* area = need<Node>("chapter_enter_rect");
    // Both panels have moved to their edges by now, so their boxes are final. With the lower
    // panel's top at 200 and the title's bottom at 900, the area starts at 205 and is 690 high,
    // which leaves 5 on either side.
    area->setY(information->boundingBox().top() + 5);
    area->setContentSize({area->contentSize().width, title->boundingBox().bottom() - area->y() - 5});
}

void EventChapterScene::playGameBgMusic() { AudioHelper::getInstance()->playGameBgMusic(chapter_->chapterbgm); }

void EventChapterScene::onEnter()
{
    PBase::onEnter();
    askForFriendsIn(chapter_->id());
    // Both events change the attempts that the rows show.
    for (const char* event : {"EVENT_FASTTASKCLEAR", "EVENT_BUYTASKPASSTIMES"})
        listen(event, [this](Event&) { refresh(); });
}

// --- the list ---

// The newest level comes first.
void EventChapterScene::createScrollItems()
{
    // Levels are numbered from the chapter's id: chapter 12 begins with 1201.
    const int first = chapter_->id() * 100 + 1;
    // The first level is always listed if the chapter has any, and each cleared one adds the next.
    // With 1201 and 1202 cleared out of five, the count goes from 1 to 3 and stops at the
    // uncleared 1203.
    int count = std::min(1, chapter_->levelcount);
    while (count < chapter_->levelcount && TaskConfigHelper::isCleared(first + count - 1)) ++count;
    const CellGrid grid{
        .area = need<Node>("chapter_enter_rect"), .pattern = need<QzLayer>("chapter_enter_layer"), .rowGap = 10};
    // Starts one past the last listed level and is lowered before each use: from 1204 the rows
    // become 1203, 1202, 1201.
    int level = first + count;
    for (QzLayer* row : putCells(grid, static_cast<std::size_t>(count)).cells) fillRow(row, --level);
    refresh();
}

void EventChapterScene::fillRow(QzLayer* row, int level)
{
    // refresh goes through this map, so a row has to be entered here for its attempts to be
    // written.
    rows_[level] = row;
    row->setName("level_" + std::to_string(level));
    const LayoutPart parts(row);
    const ScoreRank rank = GameManager::bestRank(level);
    // The last two digits of the level choose the picture: 1203 takes chapter_bg_03.
    parts.showPicture("enter_bg",
                      "game/ui/system/eventchapter/lovechapter/chapter_bg_0" + std::to_string(level % 100) + ".png");
    parts.write("chapter_name_label", TaskConfigHelper::getTaskName(level));
    // New means without any rank yet; the star and the new mark exclude each other.
    parts.show("chapter_new_icon", rank == ScoreRank::None);
    parts.show("chapter_star_icon", rank != ScoreRank::None);
    parts.showPicture("chapter_star_icon", rankPicture(rank));
    parts.write("cost_label", TextHelper::translateEntryById("1402"));
    parts.write("cost_num_label", std::to_string(TaskConfigHelper::getTaskStaminaCost(level)));
    parts.write("daily_times_txt_label", TextHelper::translateEntryById("1172"));

    onCellTap(row, [this, level] {
        playButtonEffect();
        openLevelSummary(this, level, false);
    });
    // The button has a handler of its own within the row, whose other parts open the summary.
    if (QzSprite* add = parts.sprite("daily_times_add"))
        setDressUpButtonTouchEvents(add, [this, level](Node*, QzTouchEvent&) { onDailyPassAddButtonClick(level); });
}

// All levels share their attempts.
void EventChapterScene::refresh()
{
    for (const auto& [level, row] : rows_) {
        const LayoutPart parts(row);
        parts.write("daily_times_num_label", std::to_string(attemptsLeft(level)) + "/" +
                                                 std::to_string(TaskConfigHelper::getTaskDailyFreeTimes(level)));
        // The button appears only when no attempts are left, and is grey when no more can be
        // bought.
        parts.show("daily_times_add", attemptsLeft(level) <= 0);
        if (QzSprite* add = parts.sprite("daily_times_add")) add->setGrayEnabled(!canBuyTaskPassTimes(level));
    }
    // Written here and not just in init, so that the number of tokens is up to date after a sweep
    // too.
    const int gift = ActivityTemplate::get(chapter_->activityId).TokenType;
    setCountOnButton(nullptr, need<Node>("gift_count_label"), owned(gift), 0.85f);
}

// --- what the player does ---

void EventChapterScene::onDailyPassAddButtonClick(int level)
{
    // The attempts are counted again at the tap and not taken from the button's being visible.
    if (attemptsLeft(level) <= 0) offerTaskPassTimes(this, level);
}

void EventChapterScene::enterDialogueScene(int level)
{
    // Without stamina for one run the story isn't entered and nothing is tracked.
    if (!LevelSweep::hasStamina(this, level, 1)) return;
    enterEventStory(this, level);
    BrightmereHelper::trackSingleEvent("cilckLevel", {BrightmereHelper::brightmereLevel(level), "1"});
}

void EventChapterScene::clearLevelTask(int level)
{
    // One run. The dialog opens from the callback, which hands it the sweep.
    LevelSweep::start(this, level, 1, [this](const LevelSweep& sweep) { openFastPassDialog(this, sweep); });
}

void EventChapterScene::jumpToMap()
{
    playButtonEffect();
    returnToMap(this, chapter_->activityId);
}
