#pragma once

#include <map>
#include <string>
#include <vector>

enum class ScoreRank : int;

// The chapters of the map: which levels they have, when they open and what they ask of the player. Chapters from 101 to
// 999 are advanced ones, each the harder form of its base chapter, its number modulo 100. From 1000 on they belong to
// events.
class ChapterConfigHelper {
public:
    static bool isAdvancedChapter(int chapterId) { return chapterId > 100; }
    // No chapter follows this one.
    static bool isLastChapter(int chapterId);
    // In numeric order.
    static std::vector<int> getChapterList(bool advanced);

    // --- Levels of a chapter: first the main line, then the side levels ---

    static int getChapterFirstSideLevel(int chapterId);
    static int getChapterTaskCount(int chapterId);
    // The numbers of the levels that give something for the first clear.
    static std::vector<int> getTaskWithOnetimeRewardInChapter(int chapterId);

    // How many levels have a best result of this rank or better.
    static int getChapterTaskCountWithRankNoLessThan(int chapterId, ScoreRank rank);
    static int getChapterTaskTotalStar(int chapterId);
    // How many levels of the main line were played, from the first without a gap.
    static int getChapterProgress(int chapterId);
    // The number of the last side level that was played, from the first without a gap; -1 for none.
    static int getChapterSideProgress(int chapterId);

    // --- What opens ---

    enum OpenState : int {
        Open,
        PreviousChapterUnfinished,
        PreviousGoalsUnmet,
        AdvancedChaptersLocked,
        BaseChapterUnfinished,
        NotAccessible,
    };
    // With the flag set, a chapter whose first level was played stays open whatever its neighbour says.
    static OpenState isChapterOpen(int chapterId, bool acceptFirstTaskRecord);
    static bool isNextChapterOpen(int chapterId);
    static bool isChapterAccessible(int chapterId);
    static bool isChapterMainLineFinished(int chapterId);
    static bool isAdvancedChapterPreConditionFinished();

    struct SideLevelLimit {
        int taskId = 0;    // to be cleared
        int bestRanks = 0; // so many levels of the chapter with rank S
    };
    static SideLevelLimit getChapterSideLevelLimit(int chapterId);
    static bool isSideLevelsUnlocked(int chapterId);

    // --- Goals that open the next chapter ---

    enum GoalKind : int { NoGoal, StarGoal, DressGoal, OutfitGoal };
    struct Goal {
        int kind = NoGoal;
        int target = 0; // a number, or an outfit

        bool operator==(const Goal&) const = default;
    };
    static int chapterTaskTypeToInt(const std::string& goalType);
    // The first goal, of whatever kind, and the second one if there is any.
    static std::vector<Goal> getChapterLimitVec(int chapterId);

    struct GoalProgress {
        int target = 0, current = 0;
        int outfitId = 0; // for an outfit goal

        bool isMet() const { return current >= target; }
        bool operator==(const GoalProgress&) const = default;
    };
    // By kind of goal.
    static std::map<int, GoalProgress> getChapterTaskPlane(int chapterId);
    static bool isChapterSpecialConditionFinished(int chapterId);

    // Nothing in the game calls these.
    static Goal getChapterLimit(int chapterId) { return getChapterLimitVec(chapterId).front(); }
    // Stricter: a goal of unknown kind is never met.
    static bool chapterTaskPlaneIsDone(int chapterId);

    // --- Looks and music ---

    static std::string getChapterName(int chapterId);
    static std::string getChapterShortName(int chapterId);
    static std::string getChapterJsonFilename(int chapterId);

    struct MusicChange {
        int taskId = -1; // clearing it changes the music; -1 for none
        std::string soundKey;
    };
    static MusicChange getChapterBgMusicChangeTask(int chapterId);
    // With the flag set, the change comes one level later.
    static std::string getChapterBgMusic(int chapterId, bool checkNextTask = false);
};
