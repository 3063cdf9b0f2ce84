#pragma once

#include "Classes/common/lists/LazyRowList.h"
#include "Classes/game/util/state/ContestData.h"

// The players in a contest's ranking. Rows are copies of a layer like "ranking_player_layer" of the result scene.

// Rank, portrait, level, name and score.
class RankingRow : public LazyRow {
public:
    bool init(QzLayer* model, std::shared_ptr<const RankEntity> entry);
    const RankEntity& entry() const { return *entry_; }
    void setSelectStatus(bool selected) override;

protected:
    void fillRow(const std::string& ownBackground, const std::string& name);

private:
    std::shared_ptr<const RankEntity> entry_;
};

// "Lv.7 Hazel", as far as it fits.
std::string levelAndName(int level, const std::string& name);

// Fills itself when it comes near the screen, and shows the score as a row of hearts.
class ContestResultItem : public RankingRow {
    void fillView() override;
};

class ContestResultScroll : public LazyRowList {
public:
    bool init(QzLayer* model, const ContestData::Ranking& ranking, const Rect& view,
              const std::function<void(int index)>& onTap);
    // Null outside the list.
    ContestResultItem* getItemByIndex(int index) const { return rowAt<ContestResultItem>(index); }
    // -1 is none.
    void setSelectItemByIndex(int index);

private:
    int selected_ = -1;
};

// For short rankings: filled at once, with the score as one picture.
class RankItem : public RankingRow {
    void fillView() override;
};

class RankScroll : public LazyRowList {
public:
    bool init(const ContestData::Ranking& ranking, const Rect& view, QzLayer* model);
    void initByRankEntitys(const ContestData::Ranking& ranking);

    // Nothing in the game calls this.
    RankItem* getRankEntityByIndex(int index) const { return rowAt<RankItem>(index); }

private:
    Ref<QzLayer> model_;
    Rect view_;
};
