#pragma once

#include "events/ActivityRecords.h"

#include <functional>
#include <optional>

class LazyRowList;
class PBase;
class Screen;

// One page's own copy of a ranking reply.
struct CompetitionStandings {
    std::vector<CompetitionEventRank> all, friends;
    std::optional<CompetitionEventRank> own;
};

// The ranking tab of the competition's page: all players, or the friends. Each row leads to that player's lookbook.
class CompetitionRanking {
public:
    // May be repeated. `visit` is given a player's code.
    void build(Screen& page, PBase* scene, const CompetitionStandings& standings, std::function<void(int)> visit);

private:
    void initAllRankLayer(const std::vector<CompetitionEventRank>& entries);
    void initFriendRankLayer(const std::vector<CompetitionEventRank>& entries);
    void showOwnRank(const CompetitionEventRank& own) const;
    void showTab(bool friends) const;
    void showRange(bool end) const;

    Screen* page_ = nullptr;
    PBase* scene_ = nullptr;
    std::function<void(int)> visit_;
    LazyRowList* allList_ = nullptr; // in the page's layout
    bool isRanked_ = false;
};
