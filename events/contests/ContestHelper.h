#pragma once

#include "Classes/game/util/levels/LevelLimitConfig.h"
#include "config/ItemCount.h"

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

class ClothesSet;
class QzLayer;
class QzSprite;

// What the tables say of a contest, by its id. One that they don't have reads as empty.
class ContestHelper {
public:
    static constexpr int Series = 10, DailyVotes = 30; // votes in one contest at a time, and those that bring gifts

    // --- the schedule, in seconds ---

    enum Status { Unannounced, Coming, Open, Voting, Closed };
    static Status getContestStatus(int contestId);
    // The tutorial contest always does.
    static bool takesEntries(int contestId) { return isTutorial(contestId) || getContestStatus(contestId) == Open; }

    static int64_t getContestStartDate(int contestId);
    // How long it takes entries, and how long votes after that.
    static int64_t getContestOpenTime(int contestId);
    static int64_t getContestVoteTime(int contestId);
    static int64_t getContestCloseTime(int contestId);
    // Since it began; below 0 before.
    static int64_t getContestCountDownTime(int contestId);
    // How long the present phase goes on. Empty before it is announced and after it has closed.
    static std::string getContestCountDownStr(int64_t elapsed, int64_t openTime, int64_t voteTime);
    static std::string getContestCountDownStr(int contestId);

    // The event to whose ranking an entry counts; 0 for none, also in a competition's last hours.
    static int getCompetition(int contestId);

    // --- where the player stands ---

    // As the phone stores it with her outfit.
    enum Commitment { Untouched = 0, Dressed = 1, Entered = 2 };
    // Ordinary contests open later than those that the game recommends.
    static bool isLocked(int contestId);
    // Open ones that she may enter and hasn't dressed for.
    static std::vector<int> getOpeningContestList();
    // Those of them that she hasn't seen today.
    static int getContestHintCountNumber();
    static bool isShowHint() { return getContestHintCountNumber() > 0; }
    static void resetContestHintData();
    // Any that takes votes, and this one only when there is no other. -1 for none.
    static int getNextVotingContest(int avoided);

    // --- the theme ---

    enum Recommendation { Ordinary, Recommended, OfEvent, Tutorial };
    static int getReconmmendContest(int contestId);
    static bool isTutorial(int contestId) { return getReconmmendContest(contestId) == Tutorial; }
    static std::string getContestName(int contestId);
    static std::string getContestDescription(int contestId);
    static std::string getContestVoteInfo(int contestId);
    static std::string getContestBackgroundPath(int contestId);
    static std::string getContestSoundKey(int contestId);
    static int getContestTicketCost(int contestId);

    // Nothing in the game calls this.
    static bool isReconmmendContest(int contestId) { return getReconmmendContest(contestId) == Recommended; }

    // --- requirements and bonuses (ContestHelperRules.cpp); progress is in percent ---

    static std::vector<DressLimitStruct> getContestDressLimit(int contestId);
    // A style's code and the points to reach, or a tag and the number of pieces.
    static std::pair<std::string, int> getContestBonusRequirement(int contestId);
    static float getContestBonusRequirementProgress(int contestId, const ClothesSet& outfit);
    // The stars of pieces that were in no other contest count.
    static float getContestUnusedDressMaxScore(int contestId);
    static float getContestUnusedDressProgress(int contestId, const ClothesSet& outfit);

    // --- scores, in hearts; the server counts the votes, and the bonuses in hundredths ---

    static float getContestPlayerRankingScore(int vote);
    static float getContestPlayerScore(int vote, int styleBonus, int unwornBonus);

    // --- rewards ---

    static ItemCount getContestEnterReward(int contestId);
    static std::vector<ItemCount> getContestLowScoreReward(int contestId);
    static std::vector<ItemCount> getContestMediumScoreReward(int contestId);
    static std::vector<ItemCount> getContestHighScoreReward(int contestId);
    struct Tier {
        float hearts = 0;
        std::vector<ItemCount> rewards;
    };
    // All three, the lowest first.
    static std::vector<Tier> getContestRewardTiers(int contestId);
    static ItemCount getContestVoteRewardInfo(int step, int level);
    static int getContestVoteRewardRequirement(int step, int level);

    // --- pictures (ContestHelperPictures.cpp) ---

    // Five hearts, filled as far as the score goes.
    static std::string getContestScoreStarFile(float hearts);
    // A row of whole hearts and perhaps a half one, added nowhere. With a pattern they are copies of that sprite.
    static QzLayer* createContestScoreStarLayer(float hearts, QzSprite* pattern = nullptr);
    // A style shows as its icon, a tag as its name: on the icon, or on a plate that takes the icon's place.
    static void loadBonusRequirementSprite(QzSprite* icon, const std::string& bonusType);
    static void loadBonusRequirementSprite(QzSprite* icon, const std::string& bonusType, QzSprite* tagPlate,
                                           QzLayer* tagLabel);
    // "Cool", "Garden"
    static std::string getBonusName(const std::string& bonusType);
};
