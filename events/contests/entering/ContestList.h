#pragma once

#include "Classes/common/widgets/LayoutPart.h"
#include "events/contests/ContestScene.h"

#include <map>
#include <vector>

class ContestColumn;
enum class ContestType : int;

// The contests that are open, those that come, and those that take votes.
class ContestList : public ContestScene {
public:
    GameNumber getGameNumber() const override { return GameNumber::ContestList; }
    bool init();

    // For guides. Null for a contest that isn't listed.
    QzBase* getCompetitionBtn(int contestId) const;
    // Its scripted guide (ContestGuides.cpp).
    void checkGuideLayerStatus() override;
    void showGuideLayer() override;

    void onEnter() override;
    void onLeave() override;

private:
    void showContests();
    void addBlock(ContestColumn& column, ContestType type, const std::string& title);
    void fillEntry(const LayoutPart& entry, int contestId, ContestType type);
    void onEntryClick(int contestId, ContestType type);
    void updateContestCountDown();

    std::map<ContestType, std::vector<int>> listed_;
    std::map<int, LayoutPart> entries_; // by contest
};
