/*
 * Draws the players of a ranking as copies of a model layer. Each row shares ownership of its
 * entry, so it can be filled later than it was made, and fillRow() does what both kinds of rows
 * have in common. ContestResultScroll makes rows that are filled on demand and handles taps and
 * the selection by index, while RankScroll fills all of its rows while it is built.
 */
#include "events/contests/results/RankingRows.h"

#include "Classes/common/widgets/RankMedal.h"
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "events/contests/ContestPieces.h"

namespace {

std::string levelText(int level) { return TextHelper::translateEntryById("500012") + std::to_string(level) + ' '; }

} // namespace

std::string levelAndName(int level, const std::string& name)
{
    return levelText(level) + TextHelper::subLongString(name, 8);
}

// --- rows ---

bool RankingRow::init(QzLayer* model, std::shared_ptr<const RankEntity> entry)
{
    entry_ = std::move(entry);
    return LazyRow::init(model);
}

void RankingRow::setSelectStatus(bool selected)
{
    LazyRow::setSelectStatus(selected);
    parts().show("ranking_player_selected", selected);
}

void RankingRow::fillRow(const std::string& ownBackground, const std::string& name)
{
    // Only her own row gets another background; the others keep that of the model.
    if (entry_->playerCode == GameManager::getInstance()->playerData.userCode)
        parts().showPicture("ranking_player_bg", "game/ui/system/friends/" + ownBackground + ".png");
    showRank(this, {"ranking_player_rank123", "ranking_player_rank_bg", "ranking_player_label"}, entry_->rank);
    CircleAvatar::createOn(parts().find("ranking_player_icon"), entry_->imageClothesSet, entry_->frameId);
    parts().write("ranking_player_info", name);
    parts().write("ranking_player_result_txt", heartsText(entry_->score));
    // A row can be chosen before it is filled, so the mark is set from the stored status here too.
    parts().show("ranking_player_selected", getSelectStatus());
}

void ContestResultItem::fillView()
{
    fillRow("mine_bg", levelAndName(entry().level, entry().getViewName()));
    putHearts(parts().sprite("ranking_player_result_star"), entry().score);
}

void RankItem::fillView()
{
    // The limit of 12 goes for level and name together, while levelAndName() limits the name
    // alone.
    fillRow("friend_frame_mine", TextHelper::subLongString(levelText(entry().level) + entry().getViewName(), 12));
    parts().showPicture("ranking_player_result_star", ContestHelper::getContestScoreStarFile(entry().score));
}

// --- lists ---

bool ContestResultScroll::init(QzLayer* model, const ContestData::Ranking& ranking, const Rect& view,
                               const std::function<void(int)>& onTap)
{
    std::vector<LazyRow*> items;
    // One row for each entry, in the same order, so that an index means the same in the list and
    // in the ranking. ContestResult relies on this for ownRow_.
    for (const auto& entry : ranking) items.push_back(engine::create<ContestResultItem>(model, entry));
    if (!LazyRowList::init(items, view)) return false;
    for (int i = 0; i < getItemCount(); ++i)
        onAreaTap(
            getItemByIndex(i), [onTap, i] { onTap(i); }, false);
    return true;
}

// The former row is cleared before the new one is marked, so choosing the same row twice leaves it
// marked. An index outside the list, such as -1, only clears.
void ContestResultScroll::setSelectItemByIndex(int index)
{
    if (ContestResultItem* former = getItemByIndex(std::exchange(selected_, index))) former->setSelectStatus(false);
    if (ContestResultItem* row = getItemByIndex(index)) row->setSelectStatus(true);
}

bool RankScroll::init(const ContestData::Ranking& ranking, const Rect& view, QzLayer* model)
{
    if (!model || !QzVScrollLayer::init()) return false;
    model_ = model;
    view_ = view;
    // Reads model_ and view_, so both have to be set by now.
    initByRankEntitys(ranking);
    return true;
}

void RankScroll::initByRankEntitys(const ContestData::Ranking& ranking)
{
    constexpr float Margin = 20;
    ObjectList<QzScrollItem> items;
    for (const auto& entry : ranking) {
        auto* row = engine::create<RankItem>(model_, entry);
        // Filled before it is wrapped, as the list is given finished rows and their sizes.
        row->loadView();
        items.emplace_back(QzScrollItem::create(row, row->contentSize().width, row->contentSize().height));
    }
    initWithItems(std::move(items), view_, {.effectOpacity = 180, .effectColor = Gray, .startOffset = Margin});
    setScrollFirstLastSpace(0, Margin);
}
