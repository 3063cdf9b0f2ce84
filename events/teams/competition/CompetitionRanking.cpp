/*
 * Fills the competition's ranking page from one set of standings: a list of all players, a list of
 * friends and a bar with the player's own rank. The entry point keeps the page, the scene and the
 * visit callback before anything else, because the list builders, the tabs and the row buttons
 * read them through `this`. Rows are described as a pattern layer plus a fill function, and those
 * functions hold `this`, so the object has to outlive the lists that use them. The lists are made
 * before the buttons are wired, since the range buttons scroll the list of all players.
 */
#include "events/teams/competition/CompetitionRanking.h"

#include "Classes/common/lists/Scrolling.h"
#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "events/ActivityModel.h"
#include "events/teams/TeamPieces.h"

namespace {

bool isOwn(const CompetitionEventRank& entry)
{
    return entry.playerId == GameManager::getInstance()->playerData.userCode;
}

// The best few have a place instead.
void showShare(const LayoutPart& part, const std::string& prefix, const CompetitionEventRank& entry)
{
    // A percent sign is what marks a share: "5%" shows the background and the text, while "7"
    // hides the one and blanks the other.
    const bool hasShare = entry.rankString.find('%') != std::string::npos;
    part.show(prefix + "_range_bg", hasShare);
    part.write(prefix + "_range_label", hasShare ? entry.rankString : "");
}

// There are three outcomes: a friend gets neither button nor icon, an asked player gets the icon,
// anyone else the add button. Both are set on each call, because the row is updated again once a
// request has been answered.
void setFriendState(const LayoutPart& row, int player)
{
    FriendManager& friends = *FriendManager::instance();
    const bool isFriend = friends.getFriendByIdInGameAndFaceList(player);
    const bool isAsked = !isFriend && friends.relationTo(player) == FriendType::Asked;
    row.show("rank_line_add_btn", !isFriend && !isAsked);
    row.show("rank_line_sent_icon", isAsked);
}

void askForFriendship(PBase* scene, const LayoutPart& row, int player)
{
    // With no room for another friend nothing is sent; the scene's message takes the place of the
    // request.
    if (FriendManager::instance()->roomForFriends() == 0) return scene->tell("1685");
    // The answer comes after this function has returned, so the handler keeps the row's root in a
    // Ref instead of pointing at `row`. It ignores the answer's content and reads the friend's
    // state anew.
    const auto onAnswer = [kept = Ref<Node>(row.root()), player](const FriendManager::Answer&) {
        setFriendState(LayoutPart(kept), player);
    };
    FriendManager::instance()->askPlayers({player}, scene->whileShown(onAnswer));
}

void fillPlayerRow(const LayoutPart& row, const CompetitionEventRank& entry)
{
    // A name over the limit is cut to 5, not to 10: by getInputTextLength()'s count, a name of 10
    // stays whole and one of 11 is shortened to 5.
    constexpr std::size_t LongestName = 10, CutTo = 5;
    const bool isLong = TextHelper::getInputTextLength(entry.playerName) > LongestName, isTopTen = entry.rank <= 10;
    CircleAvatar::createOn(row.find("rank_line_avatar_icon"), entry.clothesSet, entry.avatarFrameId);
    row.write("rank_line_character_label",
              isLong ? TextHelper::subLongString(entry.playerName, CutTo) : entry.playerName);
    row.write("rank_line_point_label", std::to_string(entry.score));
    row.show("rank_line_num_bg", isTopTen);
    // Rank 10 is still written plainly on its background; rank 11 goes to the other label, in the
    // form numTransformRank() gives it.
    if (isTopTen)
        row.write("rank_line_num_label", std::to_string(entry.rank));
    else
        row.write("rank_line_num2_label", ActivityModel::numTransformRank(entry.rank));
    showShare(row, "rank_line", entry);
    row.show("rank_line_visit_btn", !isOwn(entry));
    if (!isOwn(entry)) setFriendState(row, entry.playerId);
}

void fillFriendRow(const LayoutPart& row, const CompetitionEventRank& entry, std::size_t place)
{
    constexpr const char* Wreaths[] = {"champion_bg", "secondplace_bg", "thirdplace_bg"};
    // `place` counts from 1 within this list and is not entry.rank. Place 3 takes Wreaths[2];
    // place 4 is beyond the array, so the background is hidden and the index below stays in range.
    const bool hasWreath = place <= std::size(Wreaths);
    row.show("ranking_list_number01_bg", hasWreath);
    if (hasWreath)
        row.showPicture("ranking_list_number01_bg",
                        std::string("game/ui/system/activity/36_competition/") + Wreaths[place - 1] + ".png");
    row.write("ranking_list_number01_label", std::to_string(place));
    CircleAvatar::createOn(row.find("ranking_list_first_avatar"), entry.clothesSet, entry.avatarFrameId);
    row.write("rank_list_character_label", entry.playerName);
    row.write("rank_list_point_label", std::to_string(entry.score));
    row.write("rank_list_num_label", ActivityModel::numTransformRank(entry.rank));
    showShare(row, "rank_list", entry);
    row.show("rank_list_visit_btn", !isOwn(entry));
}

} // namespace

void CompetitionRanking::build(Screen& page, PBase* scene, const CompetitionStandings& standings,
                               std::function<void(int)> visit)
{
    page_ = &page;
    scene_ = scene;
    visit_ = std::move(visit);
    // showTab() reads this on each switch, so it has to be set before the first tab is shown.
    isRanked_ = standings.own.has_value();
    initAllRankLayer(standings.all);
    initFriendRankLayer(standings.friends);
    if (standings.own) showOwnRank(*standings.own);

    // The reference captures serve only during build(). The handler that the page keeps owns its
    // action by move, so it holds nothing from this call's stack.
    const auto onButton = [&](const char* name, std::function<void()> action) {
        page.onTap(name,
                   [action = std::move(action)] {
                       Screen::playButtonEffect();
                       action();
                   })
            ->noClickMoveEffect();
    };
    onButton("activity_rank_layer", [this] { showTab(false); });
    onButton("activity_friend_rank_layer", [this] { showTab(true); });
    onButton("range01_layer", [this] { showRange(false); });
    onButton("range02_layer", [this] { showRange(true); });
    // The page starts with all players, at the top. showRange() uses allList_ without a null test,
    // so both calls stay below initAllRankLayer().
    showTab(false);
    showRange(false);
}

void CompetitionRanking::initAllRankLayer(const std::vector<CompetitionEventRank>& entries)
{
    auto* pattern = page_->need<QzLayer>("rank_line_layer");
    std::vector<RankRow> rows;
    // Each fill function copies its entry, because the standings belong to the caller and a row
    // may be filled after build() has returned.
    for (const CompetitionEventRank& entry : entries)
        rows.push_back({pattern, [this, entry](const LayoutPart& row) {
                            const int player = entry.playerId;
                            fillPlayerRow(row, entry);
                            onCellTap(row.sprite("rank_line_visit_btn"), [this, player] { visit_(player); });
                            onCellTap(row.sprite("rank_line_add_btn"),
                                      [this, row, player] { askForFriendship(scene_, row, player); });
                        }});
    // Only this list is kept, as the range buttons scroll no other.
    allList_ = putRankList(page_->need<Node>("rank_rect"), std::move(rows));
}

void CompetitionRanking::initFriendRankLayer(const std::vector<CompetitionEventRank>& entries)
{
    auto* pattern = page_->need<QzLayer>("ranking_first_layer");
    std::vector<RankRow> rows;
    for (const CompetitionEventRank& entry : entries)
        rows.push_back({pattern, [this, entry, place = rows.size() + 1](const LayoutPart& row) {
                            fillFriendRow(row, entry, place);
                            onCellTap(row.sprite("rank_list_visit_btn"),
                                      [this, player = entry.playerId] { visit_(player); });
                        }});
    putRankList(page_->need<Node>("rank_list_rect"), std::move(rows));
    showLabel(LayoutPart(page_->need<Node>("friend_ranking_layer")), "nofriends_label", entries.empty());
}

void CompetitionRanking::showOwnRank(const CompetitionEventRank& own) const
{
    const LayoutPart bar(page_->need<Node>("my_rank_layer"));
    bar.write("rank_point_label", std::to_string(own.score));
    bar.write("rank_num_label", ActivityModel::numTransformRank(own.rank));
    showShare(bar, "rank", own);
}

void CompetitionRanking::showTab(bool friends) const
{
    // One name yields all the parts: "friend_rank" finds activity_friend_rank_layer and in it
    // friend_rank_choose_frame, friend_rank_frame and the two labels.
    const auto showButton = [this](const std::string& name, bool isChosen) {
        const LayoutPart button(page_->need<Node>("activity_" + name + "_layer"));
        button.show(name + "_choose_frame", isChosen);
        button.show(name + "_frame", !isChosen);
        showLabel(button, name + "_choose_label", isChosen);
        showLabel(button, name + "_label", !isChosen);
    };
    showButton("rank", !friends);
    showButton("friend_rank", friends);
    page_->need<Node>("all_ranking_layer")->setVisible(!friends);
    page_->need<Node>("friend_ranking_layer")->setVisible(friends);
    // The own bar belongs to the tab of all players. It also stays hidden when the standings have
    // no own entry, since showOwnRank() was not called for them.
    page_->need<Node>("my_rank_layer")->setVisible(!friends && isRanked_);
}

void CompetitionRanking::showRange(bool end) const
{
    // `light` is passed separately because its names follow no common pattern: range01 goes with
    // range_choose_bg, but range02 with range02_choose_bg.
    const auto showButton = [this](const std::string& name, const char* light, bool isChosen) {
        const LayoutPart button(page_->need<Node>(name + "_layer"));
        button.show(light, isChosen);
        showLabel(button, name + "_choose_label", isChosen);
        showLabel(button, name + "_label", !isChosen);
    };
    showButton("range01", "range_choose_bg", !end);
    showButton("range02", "range02_choose_bg", end);
    // Rows count from 0, so the end of 100 rows is row 99. An empty list is not scrolled, as its
    // last row would be -1.
    if (const int rows = allList_->getItemCount(); rows > 0) allList_->scrollToRow(end ? rows - 1 : 0);
}
