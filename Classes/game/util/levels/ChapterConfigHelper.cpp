/*
 * Answers what chapters contain, how far the player is in them and what opens them, from the level
 * tables and the player's records. A level id is the chapter times 100 plus a serial from 1; the
 * main line comes first and the side levels start at FirstSubline. Nothing is stored here, so each
 * answer follows the records of the moment. isChapterOpen brings most of it together: access, the
 * main line of the chapter before and that chapter's goals.
 */
#include "Classes/game/util/levels/ChapterConfigHelper.h"

#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "config/ItemCount.h"
#include "config/LevelRules.h"
#include "config/tables/Events.h"
#include "config/tables/Levels.h"
#include "config/tables/Outfits.h"
#include "config/tables/Sounds.h"

#include <algorithm>

namespace {

// Chapters from this id on have their level count in ActivityChapterTemplate.
constexpr int firstEventChapter = 1000;

bool isInAdvancedRange(int chapterId) { return chapterId >= 101 && chapterId <= 999; }

// Advanced chapter 103 belongs to chapter 3.
int baseChapter(int chapterId) { return chapterId % 100; }

// Any result on record is enough; whether the level was cleared is asked of TaskConfigHelper.
bool wasPlayed(int taskId) { return GameQuestions::get().bestResult(taskId).has_value(); }

ChapterConfigHelper::GoalProgress progressOf(const ChapterConfigHelper::Goal& goal, int chapterId)
{
    const GameQuestions& game = GameQuestions::get();
    switch (goal.kind) {
    case ChapterConfigHelper::StarGoal:
        return {goal.target, ChapterConfigHelper::getChapterTaskTotalStar(chapterId)};
    case ChapterConfigHelper::DressGoal:
        return {goal.target, game.activatedDresses()};
    case ChapterConfigHelper::OutfitGoal: {
        // The target of this goal is an outfit id, so the number needed is that of its pieces.
        const auto pieces = itemsOf(OutfitsTemplate::get(goal.target).partRun());
        return {static_cast<int>(pieces.size()), game.outfitProgress(goal.target), goal.target};
    }
    default:
        return {goal.target};
    }
}

} // namespace

// Relies on chapter ids that follow each other without gaps.
bool ChapterConfigHelper::isLastChapter(int chapterId) { return !ChapterTemplate::find(chapterId + 1); }

std::vector<int> ChapterConfigHelper::getChapterList(bool advanced)
{
    std::vector<int> chapters;
    for (const ChapterTemplate& chapter : ChapterTemplate::all())
        if (chapter.access != 0 && isInAdvancedRange(chapter.id()) == advanced) chapters.push_back(chapter.id());
    std::ranges::sort(chapters);
    return chapters;
}

int ChapterConfigHelper::getChapterFirstSideLevel(int chapterId)
{
    return ChapterTemplate::get(chapterId).FirstSubline;
}

int ChapterConfigHelper::getChapterTaskCount(int chapterId)
{
    if (chapterId >= firstEventChapter) return ActivityChapterTemplate::get(chapterId).levelcount;
    const ChapterTemplate& chapter = ChapterTemplate::get(chapterId);
    // With FirstSubline 13 and SublineNum 5 the last serial is 17. With both at 0 the sum is -1,
    // which the lower bound turns into no levels.
    return std::max(chapter.FirstSubline + chapter.SublineNum - 1, 0);
}

// Returns serials within the chapter, not level ids.
std::vector<int> ChapterConfigHelper::getTaskWithOnetimeRewardInChapter(int chapterId)
{
    std::vector<int> serials;
    for (int serial = 1; serial <= getChapterTaskCount(chapterId); ++serial)
        if (!TaskConfigHelper::getTaskOneTimeRewardInfo(chapterId * 100 + serial).empty()) serials.push_back(serial);
    return serials;
}

int ChapterConfigHelper::getChapterTaskCountWithRankNoLessThan(int chapterId, ScoreRank rank)
{
    int count = 0;
    for (int serial = 1; serial <= getChapterTaskCount(chapterId); ++serial) {
        // Levels without a result don't count, whatever the rank asked for.
        const auto result = GameQuestions::get().bestResult(chapterId * 100 + serial);
        if (result && Scorer::rankNoLessThan(result->rank, rank)) ++count;
    }
    return count;
}

int ChapterConfigHelper::getChapterTaskTotalStar(int chapterId)
{
    // Summed in halves to stay with whole numbers, as some ranks are worth half a star. The total
    // is rounded down once at the end: 6 + 5 halves give 5 stars.
    int halfStars = 0;
    for (int serial = 1; serial <= getChapterTaskCount(chapterId); ++serial) {
        constexpr int worth[] = {0, 0, 2, 4, 5, 6}; // by rank
        if (const auto result = GameQuestions::get().bestResult(chapterId * 100 + serial))
            halfStars += worth[static_cast<int>(result->rank)];
    }
    return halfStars / 2;
}

// Counts the main levels played without a gap from the first: with 1, 2 and 4 played it is 2.
int ChapterConfigHelper::getChapterProgress(int chapterId)
{
    int serial = 1;
    while (serial < getChapterFirstSideLevel(chapterId) && wasPlayed(chapterId * 100 + serial)) ++serial;
    return serial - 1;
}

// The serial of the last side level in an unbroken run, not a count: if they start at 13 and 13
// and 14 were played, it is 14. If the first wasn't played, it is -1.
int ChapterConfigHelper::getChapterSideProgress(int chapterId)
{
    const int first = getChapterFirstSideLevel(chapterId);
    int serial = first;
    while (serial <= getChapterTaskCount(chapterId) && wasPlayed(chapterId * 100 + serial)) ++serial;
    return serial > first ? serial - 1 : -1;
}

// --- What opens ---

ChapterConfigHelper::OpenState ChapterConfigHelper::isChapterOpen(int chapterId, bool acceptFirstTaskRecord)
{
    // The order of the checks matters, because the caller is told the first obstacle found.
    if (!isChapterAccessible(chapterId)) return NotAccessible;
    if (isInAdvancedRange(chapterId)) {
        if (!isAdvancedChapterPreConditionFinished()) return AdvancedChaptersLocked;
        if (!isChapterMainLineFinished(baseChapter(chapterId))) return BaseChapterUnfinished;
    }
    // The first chapter of each range has none before it to finish.
    if (chapterId == 1 || chapterId == 101) return Open;
    // A result in the chapter's first level stands in for the conditions of the previous chapter,
    // but not for the access and advanced checks above.
    if (acceptFirstTaskRecord && wasPlayed(chapterId * 100 + 1)) return Open;
    if (!isChapterMainLineFinished(chapterId - 1)) return PreviousChapterUnfinished;
    return isChapterSpecialConditionFinished(chapterId - 1) ? Open : PreviousGoalsUnmet;
}

bool ChapterConfigHelper::isNextChapterOpen(int chapterId)
{
    // The test for a last chapter comes first, so that isChapterOpen is asked only about a chapter
    // in the table.
    return !isLastChapter(chapterId) && isChapterOpen(chapterId + 1, true) == Open;
}

bool ChapterConfigHelper::isChapterAccessible(int chapterId) { return ChapterTemplate::get(chapterId).access > 0; }

bool ChapterConfigHelper::isChapterMainLineFinished(int chapterId)
{
    // The last main level stands just before the first side level: in chapter 3 with side levels
    // from 13 it is 312.
    return TaskConfigHelper::isCleared(chapterId * 100 + getChapterFirstSideLevel(chapterId) - 1);
}

bool ChapterConfigHelper::isAdvancedChapterPreConditionFinished()
{
    return TaskConfigHelper::isCleared(level_rules::opensAdvancedChapters());
}

ChapterConfigHelper::SideLevelLimit ChapterConfigHelper::getChapterSideLevelLimit(int chapterId)
{
    const ChapterTemplate& chapter = ChapterTemplate::get(chapterId);
    return {.taskId = chapter.sublineStart, .bestRanks = chapter.sublinePara};
}

bool ChapterConfigHelper::isSideLevelsUnlocked(int chapterId)
{
    const SideLevelLimit limit = getChapterSideLevelLimit(chapterId);
    if (!TaskConfigHelper::isCleared(limit.taskId)) return false;
    // Counts S ranks over the whole chapter, side levels included.
    if (getChapterTaskCountWithRankNoLessThan(chapterId, ScoreRank::S) < limit.bestRanks) return false;
    if (!isInAdvancedRange(chapterId)) return true;
    const int base = baseChapter(chapterId);
    // An advanced chapter also needs the first side level of its base chapter cleared: for 103,
    // with side levels from 13 in chapter 3, that is 313.
    return TaskConfigHelper::isCleared(base * 100 + getChapterFirstSideLevel(base));
}

// --- Goals ---

int ChapterConfigHelper::chapterTaskTypeToInt(const std::string& goalType)
{
    if (goalType == "starcollect") return StarGoal;
    if (goalType == "clothnum") return DressGoal;
    return goalType == "suitcollect" ? OutfitGoal : NoGoal;
}

std::vector<ChapterConfigHelper::Goal> ChapterConfigHelper::getChapterLimitVec(int chapterId)
{
    const ChapterTemplate& chapter = ChapterTemplate::get(chapterId);
    // The first goal is listed even when its kind is NoGoal, so the list is never empty; the
    // second only when it has a kind.
    std::vector<Goal> goals = {{chapterTaskTypeToInt(chapter.targetType), chapter.targetPara}};
    const Goal second = {chapterTaskTypeToInt(chapter.targetType2), chapter.targetPara2};
    if (second.kind != NoGoal) goals.push_back(second);
    return goals;
}

std::map<int, ChapterConfigHelper::GoalProgress> ChapterConfigHelper::getChapterTaskPlane(int chapterId)
{
    std::map<int, GoalProgress> goals;
    // One entry per kind: if both goals are of the same kind, try_emplace keeps the first.
    for (const Goal& goal : getChapterLimitVec(chapterId))
        if (goal.kind != NoGoal) goals.try_emplace(goal.kind, progressOf(goal, chapterId));
    return goals;
}

// Goes by the map of getChapterTaskPlane, where NoGoal is left out, so a chapter without goals
// passes.
bool ChapterConfigHelper::isChapterSpecialConditionFinished(int chapterId)
{
    return std::ranges::all_of(getChapterTaskPlane(chapterId), [](const auto& goal) { return goal.second.isMet(); });
}

// Goes by the full list instead, so two goals of one kind are both checked and a first goal of
// kind NoGoal is asked, too.
bool ChapterConfigHelper::chapterTaskPlaneIsDone(int chapterId)
{
    return std::ranges::all_of(getChapterLimitVec(chapterId),
                               [&](const Goal& goal) { return progressOf(goal, chapterId).isMet(); });
}

// --- Looks and music ---

std::string ChapterConfigHelper::getChapterName(int chapterId) { return ChapterTemplate::get(chapterId).name; }

std::string ChapterConfigHelper::getChapterShortName(int chapterId)
{
    return ChapterTemplate::get(chapterId).shortname;
}

std::string ChapterConfigHelper::getChapterJsonFilename(int chapterId)
{
    return ChapterTemplate::get(chapterId).scenepath;
}

ChapterConfigHelper::MusicChange ChapterConfigHelper::getChapterBgMusicChangeTask(int chapterId)
{
    constexpr int chapterMusic = 1;
    for (const BgmTemplate& rule : BgmTemplate::all()) {
        const int taskId = leadingInt(rule.bgmpara);
        // The rule's text starts with a level id, and 512 / 100 puts it in chapter 5. The first
        // fitting rule in the table wins.
        if (rule.bgmtype == chapterMusic && taskId / 100 == chapterId) return {taskId, rule.bgmkey};
    }
    return {};
}

std::string ChapterConfigHelper::getChapterBgMusic(int chapterId, bool checkNextTask)
{
    const std::string& usual = ChapterTemplate::get(chapterId).bgmkey;
    const int nextChapter = chapterId + 1;
    // Once the next chapter's first level has been played, this chapter goes back to its usual
    // music.
    if (ChapterTemplate::find(nextChapter) && wasPlayed(nextChapter * 100 + 1)) return usual;
    const MusicChange change = getChapterBgMusicChangeTask(chapterId);
    if (change.taskId < 0) return usual;
    // With checkNextTask the change comes one level later: for a rule at 512, level 513 must be
    // cleared.
    return TaskConfigHelper::isCleared(change.taskId + (checkNextTask ? 1 : 0)) ? change.soundKey : usual;
}
