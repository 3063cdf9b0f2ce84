/*
 * Reads one ranking out of a server reply and draws it into the dialog that owns the layout.
 * read() turns the fields named by its keys into sorted players with ranks; showOwnLine and
 * putRows then show the player's own line and the list of the others' rows. putRewards needs no
 * reply, as it fills its rows from the reward table. Ranks come as text, which may be empty, a
 * number or a percentage, and the drawing code tells these apart.
 */
#include "Classes/game/lookbook/dialogs/WeeklyRanking.h"

#include "Classes/common/lists/LazyRowList.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/RankMedal.h"
#include "Classes/game/lookbook/rows/LookBookRow.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "engine/data/Json.h"
#include "engine/text/Label.h"
#include "events/pieces/Ranks.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

// It has two uses: as the player's own rank it means unranked, and as the rank of a reward it is
// replaced by a translated text.
constexpr char Everybody[] = "100%";

const PlayerData& me() { return GameManager::getInstance()->playerData; }

// All but the rank, in nodes whose names begin so.
void showPlayer(const LayoutPart& line, const std::string& prefix, const LookBookHotRankItemInfo& player)
{
    putAvatar(line.find(prefix + "head_icon"), player.outfit, player.avatarFrameId);
    line.write(prefix + "character_label", TextHelper::subLongString(player.name, 20));
    line.write(prefix + "level_label", std::to_string(player.level));
    line.write(prefix + "hotvalue_label", TextHelper::getCurrencyDisplay(player.score));
}

class RankRow : public LazyRow {
public:
    bool init(QzLayer* model, const LookBookHotRankItemInfo& player, std::function<void(int)> onVisit)
    {
        // A copy, because the row is filled by fillView later on and the ranking it came from may
        // have been replaced by then.
        player_ = player;
        onVisit_ = std::move(onVisit);
        setName("player_" + std::to_string(player.playerId));
        return LazyRow::init(model);
    }

private:
    void fillView() override
    {
        showPlayer(LayoutPart(this), "rank_line_", player_);
        showRank(this, {.medal = "rank_line_icon", .plate = "rank_line_plate", .number = "rank_line_ranking_label"},
                 player_.rank);
        onCellTap(parts().sprite("rank_line_bg"), [this] { choose(); });
        // Her own row gets no visit tap on the head.
        if (player_.playerId != me().userCode) onPartTap("rank_line_head_icon", [this] { onVisit_(player_.playerId); });
    }

    void choose()
    {
        // One row is marked at a time. The rows know nothing of each other, so the tapped one goes
        // through the children of their common parent and switches the mark on for itself and off
        // for the rest.
        for (const Ref<Node>& sibling : parent()->children())
            if (const auto* row = dynamic_cast<RankRow*>(sibling.get()))
                row->parts().show("rank_line_choose", row == this);
    }

    LookBookHotRankItemInfo player_;
    std::function<void(int)> onVisit_;
};

// A digit a picture, from the place of the first one on.
void showDigits(QzSprite* first, const std::string& number)
{
    for (float x = first->x(); const char digit : number) {
        auto* sprite = QzSprite::create(lookBookPicture(std::string("num/pink/") + digit));
        // A character without a picture is left out and takes up no width.
        if (!sprite) continue;
        copyNodeTransform(sprite, first);
        // x is where this digit begins and then moves on by its width, taken after the transform
        // is copied so that scaling counts. From 100 with digits 20 wide, "12" is drawn at 100 and
        // 120.
        sprite->setX(std::exchange(x, x + sprite->boundingBox().width));
        first->parent()->addChild(sprite);
    }
}

void fillReward(const LayoutPart& row, const RankRewardTemplate& reward, const WeeklyRanking::RewardTable& table)
{
    // The last two digits of the id decide. Id 203 gives 3, a single rank drawn in pictures, and
    // with ranksByKey it reads 4; id 215 gives 15 and shows RankStr as text.
    const bool isSingleRank = reward.id() % 100 < 10;
    row.show("rank_text_img", isSingleRank);
    // The digit in the layout is only the model for place and scale, so it stays hidden while its
    // copies are added beside it.
    row.show(table.digit, false);
    if (isSingleRank)
        showDigits(row.sprite(table.digit), table.ranksByKey ? std::to_string(reward.id() % 100 + 1) : reward.RankStr);
    else
        row.write(table.share, reward.RankStr == Everybody ? TextHelper::translateEntryById("700088") : reward.RankStr);

    // Items and counts are parallel lists, and index 0 belongs to the nodes that begin with
    // "rank_item_1".
    for (std::size_t i = 0; i < reward.RewardItemRun().size(); ++i) {
        const std::string name = "rank_item_" + std::to_string(i + 1);
        const int item = reward.RewardItemRun()[i];
        row.show(name + "_layer", item > 0);
        // An item id of 0 or less marks an unused place, whose layer has just been hidden.
        if (item <= 0) continue;
        PBase::initItemIcon(row.sprite(name + "_icon"), item);
        row.write(name + "_count", std::to_string(reward.RewardCountRun()[i]));
        if (table.onItem)
            onCellTap(row.find<QzLayer>(name + "_layer"), [onItem = table.onItem, item] { onItem(item); });
    }
}

} // namespace

WeeklyRanking WeeklyRanking::read(const Json& reply, const Keys& keys)
{
    WeeklyRanking ranking{reply.getInt(keys.phase), bounded::amount(reply.getInt64(keys.ownScore)),
                          reply.getText(keys.ownRank)};
    for (const Json& row : reply.get(keys.players)) {
        // The players come as an object with the player id as the key, so the id is read from the
        // entry's name.
        ranking.players.push_back({.playerId = leadingInt(row.name()),
                                   .name = row.getText("name"),
                                   .level = row.getInt("lvl", 1),
                                   .score = bounded::amount(row.getInt64("hot_num")),
                                   .avatarFrameId = row.getInt("avatar_frame_id")});
        // Parsed after push_back, straight into the stored entry.
        NetworkDataHelper::parseClothesSet(row.get("user_info"), ranking.players.back().outfit);
    }
    // Highest score first; players with equal scores keep the order of the reply. The sort has to
    // come before rankWithTies, which gives out the ranks from the finished order.
    std::ranges::stable_sort(ranking.players, std::greater(), &LookBookHotRankItemInfo::score);
    rankWithTies(ranking.players);
    return ranking;
}

void WeeklyRanking::showOwnLine(Screen& screen) const
{
    const LayoutPart line(screen.need<Node>("selfrank_line_layer"));
    showOwnRank(line, "selfrank_line_icon", "selfrank_line_ranking_label", "selfrank_line_ranking_text_label");
    // An empty rank means there is nothing to show; showOwnRank has already hidden the line.
    if (ownRank.empty()) return;
    showPlayer(line, "selfrank_line_",
               {.name = me().name,
                .level = owned(ItemId::PlayerLevel),
                .score = ownScore,
                .avatarFrameId = me().frameId,
                .outfit = me().getClothesSet()});
}

void WeeklyRanking::showOwnRank(const LayoutPart& line, const char* medal, const char* number,
                                const char* unranked) const
{
    // "12" is shown as rank 12, while "35%" passes 0 as the rank and is written as text. "100%"
    // ends with the sign too, but leaves the number blank and shows the label for unranked
    // players.
    const bool isShare = ownRank.ends_with('%'), isUnranked = ownRank == Everybody;
    line.root()->setVisible(!ownRank.empty());
    showRank(line.root(), {.medal = medal, .plate = "-", .number = number}, isShare ? 0 : leadingInt(ownRank));
    // Has to follow showRank, which is given the same number label and could otherwise overwrite
    // the text.
    if (isShare) line.write(number, isUnranked ? "" : ownRank);
    if (Label* label = line.writeOwnText(unranked)) label->setVisible(isUnranked);
}

Node* WeeklyRanking::putRows(Screen& screen, Node* area, std::function<void(int)> onVisit) const
{
    std::vector<LazyRow*> rows;
    for (const LookBookHotRankItemInfo& player : players)
        rows.push_back(create<RankRow>(screen.need<QzLayer>("rank_line_layer"), player, onVisit));
    auto* list = create<LazyRowList>(rows, Rect{{}, area->contentSize()});
    list->setName("rank_list");
    area->addChild(list);
    // The area owns the list; the caller keeps the pointer just to remove it before putting
    // another in its place.
    return list;
}

void WeeklyRanking::putRewards(Screen& screen, const RewardTable& table)
{
    const auto rewards = rank_rewards::rowsOf(table.rewards);
    const Cells rows = putCells({.area = screen.need<Node>(table.area),
                                 .pattern = screen.need<QzLayer>("rank_layer"),
                                 .arrow = screen.need<Node>("rank_rules_down_icon"),
                                 .rowGap = 5},
                                rewards.size());
    // There is one cell for each reward, so the same index fits both.
    for (std::size_t i = 0; i < rewards.size(); ++i) fillReward(LayoutPart(rows.cells[i]), *rewards[i], table);
}
