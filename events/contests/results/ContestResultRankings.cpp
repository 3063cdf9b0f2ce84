// The rankings of her friends and of everybody, with her own row below them.
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/widgets/RankMedal.h"
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "Classes/game/util/state/GameManager.h"
#include "engine/core/Lookup.h"
#include "events/contests/ContestPieces.h"
#include "events/contests/ContestRequests.h"
#include "events/contests/results/ContestResult.h"
#include "events/contests/results/RankingRows.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

GameManager& game() { return *GameManager::getInstance(); }

} // namespace

// Shows the list held in contestData, or fetches it and calls itself again. The second call looks
// the list up by contest id, so the request has to store it before it reports success. An empty
// list counts as held and is shown as it is.
void ContestResult::showWorldRanking()
{
    if (const auto* held = lookUp(game().contestData.getContestResultRankData(), contestId_))
        return setRankLayerView(*held);
    setRankLayerView({}); // her friends' rows are not these
    showCoverLayer(true);
    ContestRequests::fetchWorldRanking(contestId_, whileShown([this](int code) {
                                           hideCoverLayer();
                                           if (code == ReplyCode::Success) return showWorldRanking();
                                           showTextTipByErrorCode("Get World Rank Data Faill.",
                                                                  GameErrorCode::ContestWorldRanking, code);
                                       }));
}

void ContestResult::showFriendRanking()
{
    const auto* held = lookUp(game().contestData.getContestResultFriendData(), contestId_);
    // A list that came before her own result lacks her.
    const auto isComplete = [this](const ContestData::Ranking& ranking) {
        // Without mail_ she has no result to look for, so a held list of friends is complete as it
        // stands.
        return !mail_ || std::ranges::count(ranking, game().playerData.userCode, &RankEntity::playerCode) > 0;
    };
    if (held && isComplete(*held)) {
        // With mail_ an empty list fails isComplete, so this tip is for a player without one. It
        // returns before showFrameOf(), which leaves the tab and the rows as they were; the same
        // holds while a fetch runs or when it fails.
        if (held->empty()) return tell("1766");
        showFrameOf(FriendsTab);
        return setRankLayerView(*held);
    }
    showCoverLayer(true);
    ContestRequests::fetchFriendRanking(contestId_, ownEntry(), whileShown([this](int code) {
                                            hideCoverLayer();
                                            if (code == ReplyCode::Success) return showFriendRanking();
                                            showTextTipByErrorCode("Get Friend Rank Data Faill.",
                                                                   GameErrorCode::ContestFriendRanking, code);
                                        }));
}

// Empty without mail_. The score is totalScore_, so initResultLayer() has to run before this. The
// contest look comes from the mail, the portrait from her player data, and rank keeps its default,
// as it is read from a fetched list instead.
std::optional<RankEntity> ContestResult::ownEntry() const
{
    if (!mail_) return {};
    const PlayerData& she = game().playerData;
    return RankEntity{.nick = she.name,
                      .fbName = she.name,
                      .score = totalScore_,
                      .contestClothesSet = mail_->clothes,
                      .imageClothesSet = she.getClothesSet(),
                      .playerCode = she.userCode,
                      .level = owned(ItemId::PlayerLevel),
                      .frameId = she.frameId};
}

// Call this only with mail_, since ownEntry() is dereferenced unchecked. It has to come before
// setRankLayerView(), which takes the size of the list from the area that is made smaller here.
void ContestResult::initSelfRankItemLayer()
{
    const RankEntity she = *ownEntry();
    CircleAvatar::createOn(need<QzLayer>("player_self__icon"), she.imageClothesSet, she.frameId);
    write("player_self_info", levelAndName(she.level, she.nick));
    write("player_self_txt", heartsText(she.score));
    putHearts(need<QzSprite>("player_self_result_star"), she.score);

    auto* row = need<QzLayer>("ranking_player_self_layer");
    row->setVisible(true);
    // ownRow_ is read at the tap, because it changes with each list. At -1 chooseRow() clears the
    // selection in the list and shows her own look, and there is no row to scroll to.
    onAreaTap(row, [this] {
        chooseRow(ownRow_);
        if (ownRow_ >= 0) rankScroll_->scrollToRow(ownRow_);
    });
    // The list ends above it.
    auto* list = need<QzLayer>("game_scroll_rect");
    // Raises the lower edge of the list to the top of her row and keeps its upper edge. With the
    // row at 10 and 90 high, and the list at 0 and 600 high, taken is 100: the list moves to 100,
    // is 500 high and still ends at 600.
    const float taken = row->y() + row->contentSize().height - list->y();
    list->setY(list->y() + taken);
    list->setContentSize({list->contentSize().width, list->contentSize().height - taken});
}

// Replaces the whole list and finds her place in it. rankScroll_ and ownRow_ always change
// together here, so an index from the former list must not be used afterwards.
void ContestResult::setRankLayerView(const ContestData::Ranking& ranking)
{
    auto* area = need<QzLayer>("game_scroll_rect");
    area->removeAllChildren();
    rankScroll_ = create<ContestResultScroll>(need<QzLayer>("ranking_player_layer"), ranking,
                                              Rect({}, area->contentSize()), [this](int index) {
                                                  playButtonEffect();
                                                  chooseRow(index);
                                              });
    area->addChild(rankScroll_);

    const auto own = std::ranges::find(ranking, game().playerData.userCode, &RankEntity::playerCode);
    const int rank = own == ranking.end() ? 0 : (*own)->rank;
    // A rank of 0 means none, whether she is missing or listed without one. At index 4 with rank 5
    // ownRow_ is 4; with rank 0 it is -1 and her rank is hidden.
    ownRow_ = rank > 0 ? static_cast<int>(own - ranking.begin()) : -1;
    auto* place = need<QzLayer>("player_self_rank_layer");
    place->setVisible(rank > 0);
    showRank(place, {"player_self_rank123", "player_self_rank_bg", "player_self_rank_label"}, rank);
    // Without rows the look on show and the mark on her own row stay as they were.
    if (ranking.empty()) return;
    chooseRow(std::max(ownRow_, 0));
    rankScroll_->scrollToRow(std::max(ownRow_, 0));
}

// Marks a row and shows what that player wore. An index without a row, such as -1, stands for
// herself. If she is in the list, choosing her there marks her row below it as well.
void ContestResult::chooseRow(int index)
{
    rankScroll_->setSelectItemByIndex(index);
    const ContestResultItem* row = rankScroll_->getItemByIndex(index);
    const bool isOwn = !row || row->entry().playerCode == game().playerData.userCode;
    need<Node>("player_self_selected")->setVisible(isOwn);
    if (!row) return showOwnLook();
    showLook(row->entry().contestClothesSet, row->entry().getViewName(), isOwn ? 0 : row->entry().playerCode);
}
