/*
 * Fills the home page with posts and recommended players: hot posts, followed posts, the player's
 * own looks and the Welcome list. chooseFeed() picks between the first two, currentFeed() derives
 * the feed from the tab, and loadCurrentFeed() sends the matching request. Each reply hands its
 * posts to the list from listOf(), which is made on first use and kept in feeds_. Following,
 * blocking and deleting then change lists and counters in place where they can, and load again
 * where they can't.
 */
#include "Classes/game/lookbook/pages/LookBookHomePage.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/lookbook/LookBookDeals.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/rows/LookBookPlayerRows.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "config/LookbookRules.h"
#include "engine/data/UserDefaults.h"
#include "framework/bridge/QzUtils.h"

namespace {

// In the order of FeedKind. Each remembers its number of columns.
struct Feed {
    // The node that holds the list, and the key under which its number of columns is kept.
    const char *area, *showTypeKey;
};
constexpr Feed feeds[] = {{"moment_rect", "hotType1"}, {"follow_rect", "hotType2"}, {"list_rect", "selfType"}};

} // namespace

void LookBookHomePage::initFeeds()
{
    for (const auto& [name, feed] : {std::pair("hot_moment_btn", HotPosts), {"hot_follow_btn", FollowedPosts}}) {
        onTap(name, [this, kind = feed] {
            // The feed in use isn't loaded again by its own button; hot_refresh_btn does that. A
            // real change is forced, as both feeds belong to the same tab.
            if (hotShowType_ == kind) return;
            playButtonEffect();
            chooseFeed(kind);
            changeView(LookBookPageTab::Hot, true);
        })->noClickMoveEffect();
    }
    chooseFeed(HotPosts);
    onTap("hot_refresh_btn", [this] { onRefreshTap(); });
    initColumnSwitch([this](int showType) { changeShowType(showType); });
    // The resting places, from which loadCurrentFeed() works out each shift. Shifting from the
    // current place instead would add up: 70 at the first visit to the diary, 140 at the second.
    for (const char* name : {"lb_switch_layout01", "lb_switch_layout02"}) need<QzSprite>(name)->saveCurrentPosition();

    for (const char* name : {"tag_list_empty_label", "diary_list_empty_label", "welcome_explain_label"})
        writeWrapped(need<QzLayer>(name));
    for (const char* name : {"tag_list_empty_icon", "diary_list_empty_icon"})
        onTap(name, [this] {
            if (hasFreeLookSlot())
                startNewLook(this);
            else
                showLookBookSlotLimitDialog(this);
        });

    writeOwnText("welcome_title_label");
    putButton(10033, [this] {
        playButtonEffect();
        onGetRecommendItemsReq();
    });
    putButton(10035, [this] { followRecommended(); });
}

// Sets state, button pictures and visible areas but loads nothing, so a caller that wants posts
// has to go through changeView(). The note about an empty list is hidden until a reply shows that
// it applies.
void LookBookHomePage::chooseFeed(FeedKind kind)
{
    hotShowType_ = kind;
    const bool isHot = kind == HotPosts;
    need<QzSprite>("hot_moment_btn")
        ->loadSpriteTexture(lookBookPicture(isHot ? "btn/moment_text_choose" : "btn/moment_text"));
    need<QzSprite>("hot_follow_btn")
        ->loadSpriteTexture(lookBookPicture(isHot ? "btn/follow_text" : "btn/follow_text_choose"));
    need<Node>(feeds[HotPosts].area)->setVisible(isHot);
    need<Node>(feeds[FollowedPosts].area)->setVisible(!isHot);
    need<Node>("tag_list_empty_layer")->setVisible(false);
}

// --- the lists of posts ---

std::optional<LookBookHomePage::FeedKind> LookBookHomePage::currentFeed() const
{
    // The diary gives OwnPosts on each of its tabs, so code that means her looks in sight has to
    // test diaryTab_ too. Welcome and None have no feed.
    if (currentTab_ == LookBookPageTab::Hot) return hotShowType_;
    if (currentTab_ == LookBookPageTab::Diary) return OwnPosts;
    return std::nullopt;
}

// Null in two cases: the tab has no feed, or the feed's list hasn't been made yet.
LookBookPostList* LookBookHomePage::currentList() const { return currentFeed() ? feeds_[*currentFeed()] : nullptr; }

void LookBookHomePage::loadCurrentFeed()
{
    const std::optional<FeedKind> kind = currentFeed();
    // Each feed has its own saved number of columns; -1 says that there are no posts to arrange.
    showColumnSwitch(kind ? UserDefaults::getInt(feeds[*kind].showTypeKey) : -1);
    // The diary has no refresh button beside it.
    for (const char* name : {"lb_switch_layout01", "lb_switch_layout02"})
        need<QzSprite>(name)->setX(need<QzSprite>(name)->getSavedPosition().x + (kind == OwnPosts ? 70 : 0));

    // An empty optional equals none of the kinds, so on Welcome these three tests fail and the
    // recommended players are asked for.
    if (kind == HotPosts) onGetHotItemsReq();
    if (kind == FollowedPosts) onGetHomeItemsReq(0, true);
    if (kind == OwnPosts) onGetSelfItemsReq();
    if (currentTab_ == LookBookPageTab::Welcome) onGetRecommendItemsReq();
}

// Her messages may lead to the photo, too. Her looks are read anew when she turns to them.
void LookBookHomePage::refreshViewByWithdrawEvent(const std::string&)
{
    if (currentTab_ != LookBookPageTab::Diary || diaryTab_ == DiaryTab::Looks) loadCurrentFeed();
}

LookBookPostList* LookBookHomePage::listOf(FeedKind kind)
{
    // A reference to the slot in feeds_, so that the assignment below keeps the new list for later
    // calls.
    LookBookPostList*& list = feeds_[kind];
    if (list) return list;
    PostActions actions = postActions();
    // Her own posts get a bin, the others a follow button.
    if (kind == OwnPosts)
        actions.remove = [this](LookBookLogItem* row) { onDelLogBtnEvent(*row->post()); };
    else
        actions.follow = [this](LookBookLogItem* row) { onFollowButtonEvent(*row->post()); };
    list = LookBookPostList::createIn(need<Node>(feeds[kind].area), std::move(actions),
                                      UserDefaults::getInt(feeds[kind].showTypeKey));
    return list;
}

void LookBookHomePage::changeShowType(int showType)
{
    if (!currentFeed()) return;
    // Saved even if the list isn't there yet; listOf() reads the value when it makes one.
    UserDefaults::setInt(feeds[*currentFeed()].showTypeKey, showType);
    if (LookBookPostList* list = currentList()) list->setShowType(showType);
}

void LookBookHomePage::onRefreshTap()
{
    playButtonEffect();
    // With nobody followed there is nothing to ask for, so the button isn't locked either.
    if (hotShowType_ == FollowedPosts && followingCount_ < 1) return;
    auto* button = need<QzSprite>("hot_refresh_btn");
    button->setEnabled(false, true);
    button->setGrayEnabled(true);
    // The longest time that the button stays locked. For hot posts the answer sets a second,
    // shorter timer; followed posts set none, so there the 5 seconds run out.
    enableRefreshAfter("tapped", 5);
    loadCurrentFeed();
}

// Timers of different names run side by side, and the first to end unlocks the button. Hot posts
// answered after 2 seconds unlock it at 3, not at 5. The same name starts over, which is why the
// old timer is removed first.
void LookBookHomePage::enableRefreshAfter(const char* timer, float seconds)
{
    const auto enable = [button = need<QzSprite>("hot_refresh_btn")](float) {
        button->setEnabled(true, true);
        button->setGrayEnabled(false);
    };
    unschedule(timer);
    scheduleOnce(timer, enable, seconds);
}

void LookBookHomePage::onGetHotItemsReq()
{
    const auto show = [this](const Json& reply) {
        const auto posts = LookBookLogInfoVector::createWithJson(reply.get("lblogs"));
        listOf(HotPosts)->setPosts(posts);
        need<Node>("tag_list_empty_layer")->setVisible(posts.empty());
        executeEnterInfo();
    };
    const ReplyCallback reply = awaitReply(this, {GameErrorCode::HotPosts}, show);
    // Wrapped once more so that the button is unlocked after a failure as well as after a success;
    // show() runs only for the latter.
    NetworkDataHelper::lbGetHotLogsReq(0, 0, whileShown([this, reply](int code, const Json* data) {
                                           reply(code, data);
                                           enableRefreshAfter("answered", 1);
                                       }));
}

// index tells how many posts the list has already. The first call is (0, true) and replaces them;
// at the end of a list of 20 the next is (20, false) and appends.
void LookBookHomePage::onGetHomeItemsReq(int index, bool refresh)
{
    const auto show = [this, refresh](const Json& reply) {
        const auto posts = LookBookLogInfoVector::createWithJson(reply.get("lblogs"));
        // Set here because these are posts of players whom she follows.
        for (const auto& post : posts) post->attribute.isFollowed = true;
        LookBookPostList* list = listOf(FollowedPosts);
        if (refresh) {
            list->setPosts(posts);
            // Set again at each refresh, since reaching the last post removes it.
            list->endReachedCallback = [this, list] { onGetHomeItemsReq(list->getItemCount(), false); };
            need<Node>("tag_list_empty_layer")->setVisible(posts.empty());
        } else if (!list->append(posts)) {
            // Nothing more was added, so she is told and the callback goes; otherwise each touch
            // of the end would ask again.
            tell("700051");
            list->endReachedCallback = nullptr;
        }
        executeEnterInfo();
    };
    NetworkDataHelper::lbGetFollowPlayerLogsReq(index, awaitReply(this, {GameErrorCode::FollowedPosts}, show));
}

void LookBookHomePage::onGetSelfItemsReq()
{
    const auto show = [this](const Json& reply) {
        const PlayerData& me = GameManager::getInstance()->playerData;
        auto posts = LookBookLogInfoVector::createWithJson(reply.get("lblogs"));
        posts.setUserId(me.userCode);
        // Frame and outfit of the owner are taken from her own current data rather than from the
        // reply.
        for (const auto& post : posts) {
            post->attribute.avatarFrameId = me.frameId;
            post->attribute.ownerOutfit = me.getClothesSet();
        }
        listOf(OwnPosts)->setPosts(posts);
        setPostCount(static_cast<int>(posts.size()));
        need<Node>("diary_list_empty_layer")->setVisible(posts.empty());
        executeEnterInfo();
    };
    // On a failure diaryRefusals() resets the diary tab, so that tapping it asks again.
    NetworkDataHelper::lbGetSelfLogsReq(getPlayerId(),
                                        awaitReply(this, diaryRefusals(GameErrorCode::PlayersPosts), show));
}

// --- following, blocking and deleting ---

void LookBookHomePage::trackPostAction(const char* action, const std::string& playerId)
{
    BrightmereHelper::trackSingleEvent("lookbook", {std::to_string(followingCount_), action, "", playerId, ""});
}

void LookBookHomePage::onFollowButtonEvent(const LookBookLogInfo& post)
{
    playButtonEffect();
    if (followingCount_ >= lookbook_rules::MostFollowed) return tell("700067");
    // Copied out of the post, which may have left its list by the time the answer comes.
    const int ownerId = post.attribute.ownerId;
    setFollowing(ownerId, true, [this, ownerId] { trackPostAction("4", std::to_string(ownerId)); });
}

// Removes the player's posts at once from those lists that exist, without waiting for a reply. The
// counters are asked for anew, as blocking may have changed both, and their answer may turn
// followed posts into Welcome.
void LookBookHomePage::onPlayerBlocked(int playerId)
{
    refreshCounters();
    for (const FeedKind kind : {HotPosts, FollowedPosts})
        if (feeds_[kind]) feeds_[kind]->removePostsOf(playerId);
    // Removing posts can leave the shown list empty. A list that isn't made yet doesn't count as
    // empty: its reply is still to come.
    if (currentTab_ == LookBookPageTab::Hot)
        need<Node>("tag_list_empty_layer")->setVisible(currentList() && currentList()->getItemCount() == 0);
    // She is in a photo there no more, and what she has written has gone.
    if (diaryTab_ == DiaryTab::Looks) loadCurrentFeed();
    if (diaryTab_ == DiaryTab::Messages) onGetMsgReq(0, true);
}

void LookBookHomePage::onDelLogBtnEvent(const LookBookLogInfo& post)
{
    // Nothing brings a look back, and the next one moves up under a finger that may go on tapping.
    constexpr int64_t Pause = 1000;
    const int64_t now = QzUtils::millisecond();
    // Each tap restarts the pause, refused ones too. Of taps at 0, 600 and 1200 milliseconds only
    // the first counts, because the third comes just 600 after the second.
    if (now - std::exchange(binTouched_, now) < Pause) return;

    playButtonEffect();
    // A copy, since post belongs to the row that the answer removes.
    const std::string logId = post.attribute.key.logId;
    const auto show = [this, logId] {
        // The pause starts anew when the row goes, for that is the moment when the next look moves
        // under her finger.
        binTouched_ = QzUtils::millisecond();
        listOf(OwnPosts)->remove(logId);
        need<Node>("diary_list_empty_layer")->setVisible(GameManager::getInstance()->lookbookLogCount == 0);
        tell("700056");
        trackPostAction("3", "");
    };
    deletePosts({logId}, whileShown(show), "700057");
}

// --- recommended players ---

void LookBookHomePage::onGetRecommendItemsReq()
{
    const auto show = [this](const Json& reply) {
        // Made with the first reply and filled again by later ones.
        if (!recommendScroll_)
            recommendScroll_ = putList<CusTableScroll, LookBookRecommendItem>(
                need<Node>("welcome_list_player_rect"), need<QzLayer>("welcome_list_player_layer"));
        std::vector<LookBookPlayerStruct> players;
        for (const Json& row : reply.get("lbplayers")) players.emplace_back(row);
        recommendScroll_->setItems(loadDataOf(players), -1);
    };
    NetworkDataHelper::lbRefrishRecFollowPlayersReq(GameManager::getInstance()->getLookbookTags(),
                                                    awaitReply(this, {GameErrorCode::RecommendedToFollow}, show));
}

void LookBookHomePage::followRecommended()
{
    playButtonEffect();
    const auto rows = rowsOf<LookBookRecommendItem>(recommendScroll_);
    // With no players on offer there is nothing to tick, so she is let through; with rows but none
    // ticked she is told to choose.
    if (rows.empty()) return finishWelcome();
    std::vector<int> ids;
    for (const LookBookRecommendItem* row : rows)
        if (row->selected) ids.push_back(row->player.playerId);
    if (ids.empty()) return tell("700063");

    // The number is fixed when the request goes out and added without asking the server: 3 ticked
    // players take the count from 0 to 3. It has to be raised before finishWelcome(), which goes
    // by it.
    const auto done = [this, count = static_cast<int>(ids.size())](const Json&) {
        followingCount_ += count;
        showCounters();
        finishWelcome();
    };
    // Codes 10 and 11 get the same text.
    const Refusals refusals{.error = GameErrorCode::FollowRecommended,
                            .plain = {{10, texts::OneHasBlockedTheOther}, {11, texts::OneHasBlockedTheOther}}};
    NetworkDataHelper::lbFollowRecPlayersReq(ids, awaitReply(this, refusals, done));
}

void LookBookHomePage::finishWelcome()
{
    // With nobody to follow, the followed posts would only lead back here.
    if (followingCount_ < 1) chooseFeed(HotPosts);
    // No force is needed: the current tab is Welcome, so Hot counts as a change. With somebody
    // followed, the followed posts appear if they were the chosen feed.
    changeView(LookBookPageTab::Hot, false);
    // The player's number is part of the key, so players who share a device each have their own
    // mark.
    UserDefaults::setInt("NEED_SHOW_LOOKBOOKTAG_" + std::to_string(getPlayerId()), 1);
}
