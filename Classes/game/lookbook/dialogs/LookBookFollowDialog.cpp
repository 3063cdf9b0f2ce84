/*
 * Shows whom a player follows or who follows her, and in the player's own followings also finds
 * others to follow. mode_ decides which parts of the layout are visible, and setMode empties the
 * list at each change. Requests go out through awaitList, which dims the scene until the reply,
 * and the players found end up in setScrollItems, which fills and wires the rows. count_ comes
 * from the list replies and stays while she searches, so that follow can hold to the limit there
 * too.
 */
#include "Classes/game/lookbook/dialogs/LookBookFollowDialog.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/widgets/InputField.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/dialogs/PageTurner.h"
#include "Classes/game/lookbook/pages/LookBookPageBase.h"
#include "Classes/game/lookbook/rows/LookBookPlayerRows.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/StringUtils4Me.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/LookbookRules.h"
#include "engine/text/Label.h"

#include <algorithm>

namespace {

using Row = LookBookFollowItem;
using Players = std::vector<LookBookPlayerStruct>;

constexpr int LongestSearch = 32, MaskOrder = 19999;
// The label promises one fewer than follow allows. If MostFollowed were 100, it would read out of
// 99, yet a player with 99 could follow one more and be refused at 100.
constexpr int PromisedFollowings = lookbook_rules::MostFollowed - 1; // she may follow one more

int ownId() { return GameManager::getInstance()->playerData.userCode; }
std::string text(const char* id) { return TextHelper::translateEntryById(id); }

Players playersIn(const Json& reply)
{
    Players players;
    for (const Json& row : reply.get("lbplayers")) players.emplace_back(row);
    return players;
}

class LookBookFollowDialog : public TipDialog {
public:
    bool init(FollowList kind, int playerId, LookBookPageBase* page)
    {
        if (!TipDialog::init("game/json/UI/System/lookbook/lb_follow_popup.json", page)) return false;
        page_ = page;
        playerId_ = playerId;
        isFollowings_ = kind == FollowList::Followings;
        write("title_text_label", text(isFollowings_ ? "500092" : "500094"));
        // The list, the turner and the boxes must be there before setMode, which empties the list
        // and both boxes.
        list_ = putList<CusTableScroll, Row>(need<Node>("popup_list_rect"), need<QzLayer>("list_layer"));
        list_->setName("player_list");
        turner_.init(*this, "uppage_btn", "nextpage_btn", [this](int number) { askForPage(number); });
        initSearch();
        setMode(Mode::List);
        return true;
    }

    void closeDialog() override
    {
        // Dragging stops before the closing effect, so the list cannot be moved while it plays.
        list_->setDragEnabled(false);
        playCloseEffect();
        TipDialog::closeDialog();
    }

private:
    // The two kinds of search have the numbers by which the server knows them.
    enum class Mode { List = 0, ById = 1, ByName = 2, Friends, Choice };

    void onShow() override { askForPage(1); }

    void setMode(Mode mode)
    {
        mode_ = mode;
        const auto show = [this](const char* name, bool visible) { need<Node>(name)->setVisible(visible); };
        const bool isTyping = mode == Mode::ById || mode == Mode::ByName;
        for (const char* name : {"count_layer", "page_layer"}) show(name, mode == Mode::List);
        show("add_player_btn", mode == Mode::List && isFollowings_);
        show("add_type_choice_layer", mode == Mode::Choice);
        show("search_layer", isTyping || mode == Mode::Friends);
        show("search_cancel_layer", mode != Mode::List);
        for (const char* name : {"search_btn_layer", "search_field_layer"}) show(name, isTyping);
        writeOwnText("search_sync_label")->setVisible(mode == Mode::Friends);
        // Both boxes are emptied, not just the hidden one, so each change of mode starts with no
        // text.
        for (const auto& [box, boxMode] : {std::pair(nameBox_, Mode::ByName), {idBox_, Mode::ById}}) {
            box->setVisible(mode == boxMode);
            box->setText("");
        }
        // No text is given for the empty list, so the tips stay hidden until a reply has come.
        setScrollItems({}, nullptr);
    }

    // The scene is dimmed meanwhile.
    ReplyCallback awaitList(Refusals refusals, std::function<void(const Json&)> show)
    {
        page_->showMastLayer(MaskOrder, {0, 0, 0, 120});
        // Two guards with different owners: lifting the mask hangs on the page, showing the result
        // on the dialog. If she closes the dialog while waiting, the page must still lose its
        // mask.
        return page_->whileShown(
            [page = page_, reply = awaitReply(page_, refusals, whileShown(show))](int code, const Json* data) {
                page->hideMastLayer();
                reply(code, data);
            });
    }

    // --- the list ---

    // Above 0 the index names the last row of the page before.
    void askForPage(int number)
    {
        const auto show = [this, number](const Json& reply) {
            count_ = bounded::amount(reply.getInt64(isFollowings_ ? "ficount" : "fecount"));
            showCount();
            turner_.show(number, count_);
            Players players = playersIn(reply);
            // Sorts within this page only, most followers first. Players with equal counts keep
            // the order in which the server sent them.
            std::ranges::stable_sort(players, std::greater(), &LookBookPlayerStruct::followersCount);
            // An empty page of a list that has players gets no text, since "none" would be wrong
            // there.
            setScrollItems(players, count_ > 0 ? nullptr : isFollowings_ ? "700072" : "700005");
        };
        (isFollowings_ ? NetworkDataHelper::lbGetFollowingsReq : NetworkDataHelper::lbGetFollowersReq)(
            playerId_, std::max(PageTurner::PageSize * (number - 1) - 1, 0),
            awaitList({isFollowings_ ? GameErrorCode::Followings : GameErrorCode::Followers}, show));
    }

    void showCount()
    {
        write("following_count_label", isFollowings_ ? text("700003") + ' ' + outOf(count_, PromisedFollowings)
                                                     : text("700004") + ' ' + std::to_string(count_));
    }

    // textForNone may be null and then no text is written. It is shown only when there are no
    // players as well.
    void setScrollItems(const Players& players, const char* textForNone)
    {
        need<Node>("tips_layer")->setVisible(players.empty() && textForNone);
        if (textForNone)
            UILabelHelper::reloadWrappedLabel(need<QzLayer>("search_failed_label"), text(textForNone))
                ->setHAlign(HAlign::Center);
        list_->setItems(loadDataOf(players), -1);
        need<Node>("popup_list_rect")->setVisible(!players.empty());
        // The rows exist only after setItems, so names and handlers are given afresh each time.
        for (Row* row : rowsOf<Row>(list_)) {
            row->setName("player_" + std::to_string(row->player.playerId));
            row->setHeadEvent([this, row] { page_->onVisitPlayer(row->player.playerId); });
            // The buttons change the player's own followings, so they are hidden in anyone else's
            // lists.
            if (playerId_ == ownId())
                row->setItemEvent([this, row] { follow(row, true); }, [this, row] { follow(row, false); });
            else
                row->hideFollowButtons();
        }
    }

    void follow(Row* row, bool on)
    {
        playButtonEffect();
        // In the followers list count_ counts followers, so it says nothing about this limit and
        // is not compared.
        if (on && isFollowings_ && count_ >= lookbook_rules::MostFollowed) return page_->showTextTip(text("700067"));
        const int playerId = row->player.playerId;
        // The row, the count and the label change only once the following has been set. Ref keeps
        // the row for that moment, as the list may have been refilled by then.
        page_->setFollowing(playerId, on, whileShown([=, this, row = Ref(row)] {
                                row->setFollowButtonStatus(on);
                                // Follows the change without a new request. The number of
                                // followers is not altered by whom she follows.
                                if (isFollowings_) count_ += on ? 1 : -1;
                                showCount();
                                BrightmereHelper::trackSingleEvent("lookbook", {std::to_string(count_), on ? "4" : "5",
                                                                                "", std::to_string(playerId), ""});
                            }));
    }

    // --- finding players ---

    void initSearch()
    {
        for (const char* name : {"add_type_search_label", "add_type_searchid_label", "add_type_sync_label",
                                 "add_type_title_label", "search_cancel_label"})
            writeOwnText(name);
        nameBox_ = InputField{.longest = LongestSearch, .hintId = "700099"}.putOn(need<QzLayer>("search_name_label"));
        idBox_ = InputField{.longest = LongestSearch, .hintId = "700156"}.putOn(need<QzLayer>("search_id_label"));

        onButton("add_player_btn", [this] { setMode(Mode::Choice); });
        onTap("add_type_search_layer", [this] { setMode(Mode::ByName); });
        onTap("add_type_searchid_layer", [this] { setMode(Mode::ById); });
        onTap("add_type_sync_layer", [this] { listFriends(); });
        onTap("search_btn_layer", [this] { search(); });
        onTap("search_cancel_btn", [this] {
            // The mode goes first, as it empties the list that the first page then fills.
            setMode(Mode::List);
            askForPage(1);
        })->noClickMoveEffect();
    }

    void listFriends()
    {
        // Set before the request, so the old rows are gone while the friends are awaited.
        setMode(Mode::Friends);
        NetworkDataHelper::lbQueryFriendsFollows(
            awaitList({.otherwise = ""}, [this](const Json& reply) { setScrollItems(playersIn(reply), "700098"); }));
    }

    // Null when it can be looked for.
    const char* objectionTo(const std::string& wanted) const
    {
        // A name needs a size of at least 3. A number may be shorter, but it has to be numeric and
        // not her own.
        if (mode_ == Mode::ByName) return wanted.size() > 2 ? nullptr : "1655";
        if (wanted.empty() || !StringUtils4Me::isNumber(wanted)) return "700157";
        return wanted == std::to_string(ownId()) ? "700158" : nullptr;
    }

    void search()
    {
        // Reads the box of the current mode; the search button is visible only in the two modes
        // that have one.
        const std::string wanted = (mode_ == Mode::ByName ? nameBox_ : idBox_)->getText();
        if (const char* objection = objectionTo(wanted)) return page_->showTextTip(text(objection));
        const auto show = [this](const Json& reply) {
            Players players = playersIn(reply);
            // Highest level first, unlike the pages of the list, which go by followers.
            std::ranges::stable_sort(players, std::greater(), &LookBookPlayerStruct::level);
            setScrollItems(players, "700097");
        };
        NetworkDataHelper::lbQueryPlayersFollows(wanted, static_cast<int>(mode_), awaitList({.otherwise = ""}, show));
    }

    LookBookPageBase* page_ = nullptr; // holds the dialog
    int playerId_ = 0, count_ = 0;
    bool isFollowings_ = false;
    Mode mode_ = Mode::List;
    PageTurner turner_;
    CusTableScroll* list_ = nullptr; // in the layout, as are the boxes
    gxlib::GXEditBox *nameBox_ = nullptr, *idBox_ = nullptr;
};

} // namespace

void showLookBookFollowDialog(LookBookPageBase* page, FollowList list, int playerId)
{
    if (auto* dialog = create<LookBookFollowDialog>(list, playerId, page)) dialog->show(page);
}
