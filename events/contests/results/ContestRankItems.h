#pragma once

#include "Classes/common/lists/LazyRowList.h"
#include "Classes/game/util/state/ContestData.h"

class LabelScale9Layer;

// What the world ranking shows of a closed contest.

// A page: the contest's scenery, and in front of it one, two or three of its best fifty.
class ContestRankTopItem : public QzLayer {
public:
    // The page adopts the layer with the captions, which is that for so many figures.
    bool init(QzLayer* pictureLayer, int contestId, Size size, int figures);
    // The ranking is there. With too few entries the page goes on waiting.
    void loadModel();

    static std::string getTopViewContestName(std::string name);
    // Empty after the third.
    static std::string getTopViewContestCrownPath(int rank);
    // Up to so many different numbers below n.
    static std::vector<int> getTopViewContestRandomRanks(int count, int n);

private:
    void draw(const ContestData::Ranking& shown);

    int contestId_ = 0, figures_ = 0;
    QzLayer* captions_ = nullptr; // children
    LabelScale9Layer* loading_ = nullptr;
};

// A row: banner, name, when it closed, and her own score if she has one.
class ContestRankBlockItem : public LazyRow {
public:
    bool init(QzLayer* model, int contestId);
    std::string getEndTime() const;

private:
    void fillView() override;

    int contestId_ = 0;
};
