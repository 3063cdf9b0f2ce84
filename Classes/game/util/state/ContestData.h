#pragma once

#include "Classes/game/util/items/ClothesSet.h"

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

// A row of a contest's ranking.
struct RankEntity {
    std::string nick, fbName;
    float score = 0;
    ClothesSet contestClothesSet; // what was entered
    ClothesSet imageClothesSet;   // how the player looks
    int playerCode = 0;
    int level = 0;
    int rank = 0;
    int frameId = 0;

    std::string getViewName() const;
};

enum class ContestType : int { Later = 1, Soon, Open, Voting, Finished };

class ContestData {
public:
    ContestData();

    int voteContestId = 0; // voted in today
    int voteCount = 0;
    std::deque<int> votedUsers; // seen in the latest votes, so that the server offers others
    std::map<ContestType, std::vector<int>> contestLists;
    std::vector<int> contestEmailRewards; // contests whose reward waits in a mail
    std::map<int, int> contestUsedDress;  // by item: the contest in which it is worn

    static ContestType getContestType(int contestId);
    // Sorts the contests by where they stand now.
    void initContestListInStatus();

    void insertVotedUser(int userId);

    // An item stays with the first contest.
    void addContestUsedDressData(int itemId, int contestId) { contestUsedDress.try_emplace(itemId, contestId); }
    void removeContestUsedDressData(int contestId);
    void dressUnwarn(int itemId) { contestUsedDress.erase(itemId); }
    // In another contest than this one.
    bool dressIsUsedInContest(int itemId, int contestId) const;
    void clearContestUsedDressData() { contestUsedDress.clear(); }

    void getContestEmailRewarded(int contestId);

    // By contest. Rows live until the contest's ranking is set again or a player leaves.
    using Ranking = std::vector<std::shared_ptr<RankEntity>>;
    void setContestResultRankData(int contestId, Ranking ranking) { worldRankings_[contestId] = std::move(ranking); }
    void setContestResultFriendData(int contestId, Ranking ranking) { friendRankings_[contestId] = std::move(ranking); }
    bool isHaveContestRankData(int contestId) const { return worldRankings_.contains(contestId); }
    const std::map<int, Ranking>& getContestResultRankData() const { return worldRankings_; }
    const std::map<int, Ranking>& getContestResultFriendData() const { return friendRankings_; }
    // For a player who leaves.
    void clear() { *this = {}; }

    // Nothing in the game calls this.
    bool isGetContestEmailReward(int contestId) const;

private:
    std::map<int, Ranking> worldRankings_, friendRankings_;
};
