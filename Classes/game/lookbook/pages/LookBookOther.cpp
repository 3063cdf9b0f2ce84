// Another player's page of the lookbook: who she is, and her posts.
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/lookbook/LookBookVisit.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/pages/LookBookPageBase.h"
#include "Classes/game/lookbook/pages/ScreenFit.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/data/UserDefaults.h"

namespace {

// Keeps the chosen column layout in UserDefaults, so it carries over to the next player's page.
constexpr char ShowTypeKey[] = "otherType";

// Entering sets the player's id and asks for her header, and only the header's reply asks for the
// posts, because they take her frame, outfit and follow state from it. Popups noted in the enter
// command wait until the posts are listed.
class LookBookOther : public LookBookPageBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::LookBookOther; }
    int getPlayerId() const override { return playerId_; }
    LookBookPostList* currentList() const override { return logScroll_; }

    bool init()
    {
        if (!LookBookPageBase::init()) return false;
        initSceneJson("game/json/UI/System/lookbook/lb_checkothers_diary.json");
        moveShadesToEdges(*this);
        ScreenFit{.top = {"avatar_layer", "btn_back", "diary_tab_layer", "diary_list_empty_layer", "lb_switch_layout01",
                          "lb_switch_layout02"},
                  .left = {"btn_back"},
                  .areas = {"list_rect"},
                  .centred = {"bg"}}
            .apply(*this, *this);

        initBackButton();
        onTap("follow_btn", [this] { follow(true); });
        onTap("unfollowing_btn", [this] { follow(false); });
        onTap("copy_btn_layer", [this] { askForFriendship(); });
        onTap("block_btn", [this] { confirmBlock(); });
        // initColumnSwitch has already swapped the buttons when this runs; what remains is to
        // store the choice and lay out the list anew.
        initColumnSwitch([this](int showType) {
            UserDefaults::setInt(ShowTypeKey, showType);
            logScroll_->setShowType(showType);
        });
        writeOwnText("copy_btn_label");
        writeWrapped(need<QzLayer>("diary_list_empty_label"));

        PostActions actions = postActions();
        // The row isn't needed: the posts here belong to the player of this page, so following
        // from a post is the same as following from the header.
        actions.follow = [this](LookBookLogItem*) { follow(true); };
        actions.visit = nullptr; // she is here already
        logScroll_ = LookBookPostList::createIn(need<Node>("list_rect"), actions, UserDefaults::getInt(ShowTypeKey));
        return true;
    }

    // The id has to be set before the friend button and the request, which both read it. The
    // popups are only put aside here; executeEnterInfo opens them after the posts have arrived.
    void executeEnterCommand() override
    {
        PBase::executeEnterCommand();
        auto* command = commandAs<LookBookHomePageCommand>(enterCommand());
        playerId_ = command->pageValue;
        readOverlays(*command);
        refreshCopyIdBtn();
        onGetPlayerInfoReq();
    }

    // Counterpart of executeEnterCommand: it replaces the page's entry with a command that holds
    // the same player and the popups now open, so that coming back can restore them.
    void updateEnterCommand(int) override
    {
        auto* command = LookBookHomePageCommand::create({.pageValue = playerId_});
        noteOverlays(*command);
        SceneManager::getInstance()->updateTopEntryCommand(getGameNumber(), command);
    }

    void updateLogFollowView(int playerId, bool followed) override
    {
        LookBookPageBase::updateLogFollowView(playerId, followed);
        // The count moves only when the state really changes. At 120 followers, a repeated
        // "followed" leaves 120, while a change to "not followed" gives 119.
        if (playerId != playerId_ || followed == isFollowed_) return;
        isFollowed_ = followed;
        followerCount_ += followed ? 1 : -1;
        showFollowing();
    }

private:
    // Compares with the id in playerData, because getPlayerId() returns the shown player on this
    // page and would always match.
    bool isOwnPage() const { return playerId_ == GameManager::getInstance()->playerData.userCode; }

    // --- the header and the posts ---

    void onGetPlayerInfoReq()
    {
        // What the server has decided won't change by trying again, and the retry popup has no other way out.
        Refusals refusals{.plain = LookBookVisit::WhyClosed};
        // Only a code that counts as a failure opens the retry dialog. Trying again repeats the
        // whole header request, so a later success still goes on to the posts.
        refusals.onFailed = [this](int code) {
            if (!ReplyCode::isFailure(code)) return false;
            CommonGameDialog::showNetRetryDialog(this, whileShown([this] { onGetPlayerInfoReq(); }));
            return true;
        };
        NetworkDataHelper::lbGetFiFeCountReq(playerId_, awaitReply(this, refusals, [this](const Json& reply) {
                                                 showHeader(reply);
                                                 // Must follow showHeader, which fills the fields
                                                 // copied into each post.
                                                 onGetSelfItemsReq("");
                                             }));
    }

    void showHeader(const Json& reply)
    {
        playerName_ = reply.getText("uname");
        avatarFrameId_ = reply.getInt("frame_id");
        NetworkDataHelper::parseClothesSet(reply.get("image"), avatarOutfit_);
        // Arrives as a 64-bit number and is brought into range before it goes into the int field.
        followerCount_ = bounded::amount(reply.getInt64("fecount"));
        isFollowed_ = reply.getInt("bfollow") == 1;

        putAvatar(need<Node>("avatar_img"), avatarOutfit_, avatarFrameId_);
        // Only the label is shortened; playerName_ keeps the full name for the question before
        // blocking.
        write("avatar_playname_label", TextHelper::subLongString(playerName_, 20));
        write("avatar_level_label", std::to_string(reply.getInt("ulv")));
        write("avatar_id_label", "ID: " + std::to_string(playerId_));
        writeCount("avatar_followingnum_label", reply.getInt("ficount"));
        showFollowing();
        showColumnSwitch(UserDefaults::getInt(ShowTypeKey));
        need<Node>("block_btn")->setVisible(!isOwnPage());
    }

    void showFollowing()
    {
        writeCount("avatar_followersnum_label", followerCount_);
        // On the player's own page the follow button stays hidden even though she doesn't follow
        // herself.
        need<Node>("follow_btn")->setVisible(!isFollowed_ && !isOwnPage());
        need<Node>("unfollowing_btn")->setVisible(isFollowed_);
    }

    // The list scrolls to that post.
    void onGetSelfItemsReq(const std::string& logId)
    {
        const auto show = [this, logId](const Json& reply) {
            const auto posts = LookBookLogInfoVector::createWithJson(reply.get("lblogs"));
            // Filled in from the header before setPosts, so that the list gets posts that already
            // carry the owner's frame, outfit and follow state.
            for (const auto& post : posts) {
                post->attribute.avatarFrameId = avatarFrameId_;
                post->attribute.ownerOutfit = avatarOutfit_;
                post->attribute.isFollowed = isFollowed_;
            }
            logScroll_->setPosts(posts);
            // A post that is no longer in the list has no row, and the list then isn't scrolled to
            // it.
            if (const LookBookLogItem* row = logScroll_->rowOf(logId)) logScroll_->scrollToItemByIndex(row->index);
            need<Node>("diary_list_empty_layer")->setVisible(posts.empty());
            // Comes after setPosts, since a pending post detail is looked up among the rows.
            executeEnterInfo(true);
        };
        NetworkDataHelper::lbGetSelfLogsReq(playerId_, awaitReply(this, {.otherwise = ""}, show));
    }

    // Loads all posts again rather than changing the one row, then goes back to the given post if
    // it is still listed.
    void refreshViewByWithdrawEvent(const std::string& logId) override { onGetSelfItemsReq(logId); }

    // --- following, friendship, blocking ---

    void follow(bool on)
    {
        playButtonEffect();
        const auto track = [this, on] {
            BrightmereHelper::trackSingleEvent("lookbook", {"", on ? "4" : "5", "", std::to_string(playerId_), ""});
        };
        // Neither isFollowed_ nor the count is touched here. They change in updateLogFollowView,
        // which also keeps repeated notices from counting twice.
        setFollowing(playerId_, on, track, texts::KeepsItToHerself);
    }

    void refreshCopyIdBtn()
    {
        const bool isFriend = FriendManager::instance()->isInFriendListByFriendType(playerId_, FriendType::Game);
        // Offered only to someone who isn't a friend yet, and not on the player's own page.
        need<Node>("copy_btn_layer")->setVisible(!isFriend && !isOwnPage());
    }

    void askForFriendship()
    {
        playButtonEffect();
        FriendManager* friends = FriendManager::instance();
        // With no place left in the friend list the player is told so and no request goes out.
        if (friends->roomForFriends() < 1) return tell("1659");
        // Even if loading the friend list fails, the button is set again from the list at hand,
        // after the player has been told.
        const auto refreshed = whileShown([this](int code) {
            if (code != ReplyCode::Success) Refusals{GameErrorCode::FriendList}.tell(this, code);
            refreshCopyIdBtn();
        });
        // The friend list is loaded again whatever the answer says, and the button follows that
        // list. This callback holds only the wrapped handler and not the page itself.
        friends->askPlayers({playerId_}, [refreshed](const FriendManager::Answer&) {
            FriendManager::instance()->resetRefreshTimes();
            FriendManager::instance()->refreshFriendList(FriendType::Game, false, refreshed);
        });
    }

    void confirmBlock()
    {
        // The question closes before the request starts, and the page goes back once the block is
        // through.
        const auto block = [this](TipDialog* dialog) {
            dialog->closeDialog();
            blockPlayer(this, playerId_, playerName_, [this] { onBackButtonClick(); });
        };
        // The popup can be null, in which case there is nothing to set.
        if (PopupDialog* popup = showQuestion(this, 1123, {{"<name>", playerName_}}, block))
            popup->setClickOutsideCloseByTipModalDialog(true);
    }

    LookBookPostList* logScroll_ = nullptr; // in the layout
    // 0 until executeEnterCommand takes the id from the command.
    int playerId_ = 0;
    std::string playerName_;
    // Outfit, frame and follow state come with the header and are handed on to the posts.
    ClothesSet avatarOutfit_;
    int avatarFrameId_ = 0, followerCount_ = 0;
    bool isFollowed_ = false;
};

} // namespace

// The command isn't used here; the page reads it through enterCommand() in executeEnterCommand.
PBase* createLookBookOther(SceneEnterCommand*) { return create<LookBookOther>(); }
