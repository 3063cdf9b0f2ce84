/*
 * Shows players page by page, either those already blocked or those who could be, with a button on
 * each row that asks before it acts. PlayerPagesDialog runs the shared round: askForPage calls the
 * subclass's send, the reply goes to setScrollData, a row's button puts the question, and a yes
 * reaches onConfirmed. The subclass then tells the server, and onRowGone loads the list afresh.
 * The search dialog adds a state that picks which request send makes, while the block list has a
 * single source.
 */
#include "Classes/game/lookbook/dialogs/LookBookBlockListDialog.h"

#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/InputField.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/dialogs/PageTurner.h"
#include "Classes/game/lookbook/pages/LookBookHomePage.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ConfigTable.h"
#include "engine/text/Label.h"

namespace {

constexpr int QuestionOrder = 2001;

// A row as the server tells it. The number comes from the row's key in the reply, not from a
// field.
struct BlockListUserInfo {
    int playerId = 0, level = 1;
    std::string nickname;
};

// Pages of players, each with a button that asks a question.
class PlayerPagesDialog : public TipDialog {
protected:
    // What differs between the two dialogs: layout, node names and the number of the question. It
    // holds bare pointers, so the strings must outlive the dialog, as literals do.
    struct Form {
        const char *layout, *area, *emptyLayer, *button;
        int question;
    };

    // Must come first in a subclass's init, since it loads the layout in which the other nodes are
    // looked up.
    bool initPages(LookBookHomePage* page, const Form& form)
    {
        if (!TipDialog::init(form.layout, page)) return false;
        page_ = page;
        form_ = form;
        turner_.init(*this, "up_btn", "down_btn", [this](int number) { askForPage(number); });
        setDialogTouchRect("bg");
        return true;
    }

    // The index counts rows from 0 and is that of the page's first row.
    virtual void send(int index, ReplyCallback reply) = 0;
    // She has said yes to the question about that player.
    virtual void onConfirmed(const BlockListUserInfo& user, TipDialog* question) = 0;

    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    void askForPage(int number)
    {
        // Bound to the dialog by whileShown, since the reply comes later and the handler uses
        // this.
        const auto show = whileShown([this, number](const Json& reply) {
            std::vector<BlockListUserInfo> users;
            for (const Json& row : reply.get("lbblplayers"))
                users.push_back({leadingInt(row.name()), row.getInt("level", 1), row.getText("nick")});
            setScrollData(users, number, bounded::amount(reply.getInt64("sum")));
        });
        // Pages count from 1, rows from 0: with a page size of 10, page 1 would ask from 0 and
        // page 3 from 20.
        send((number - 1) * PageTurner::PageSize, awaitReply(page_, {}, show));
    }

    // Replaces what is listed. The total covers all pages, whereas users holds one page, and
    // listed_ keeps the size of that page for onRowGone.
    virtual void setScrollData(const std::vector<BlockListUserInfo>& users, int number, int total)
    {
        listed_ = users.size();
        turner_.show(number, total);
        need<Node>(form_.emptyLayer)->setVisible(users.empty());
        need<Node>("pagenum_layer")->setVisible(!users.empty());
        const Cells rows = putCells({need<Node>(form_.area), need<QzLayer>("palyer_layer")}, users.size());
        // Relies on putCells giving a cell for each user, in the same order.
        for (std::size_t i = 0; i < users.size(); ++i) fillRow(LayoutPart(rows.cells[i]), users[i]);
    }

    // A player has left the list: the same page again, unless she was its only one.
    void onRowGone(TipDialog* question)
    {
        question->closeAndPlayCloseEffect();
        // With one player listed on page 3 it asks for page 2, as page 3 would now be empty. On
        // page 1 the result would be 0, so max keeps it at 1. With two or more listed the page
        // stays.
        askForPage(listed_ < 2 ? std::max(turner_.page() - 1, 1) : turner_.page());
        GameManager::getInstance()->onGetLookBookNotifysReq();
    }

    LookBookHomePage* page_ = nullptr; // holds the dialog

private:
    void fillRow(const LayoutPart& row, const BlockListUserInfo& user)
    {
        row.root()->setName("player_" + std::to_string(user.playerId));
        // The name is shortened for the row alone; the question below gets it in full.
        row.write("playername_label",
                  TextHelper::subLongString(user.nickname, 20) + " Lv." + std::to_string(user.level));
        // The user is captured by value, because the vector she comes from is gone once the reply
        // has been handled.
        onCellButton(row.sprite(form_.button), [this, user] {
            const auto confirm = whileShown([this, user](TipDialog* question) { onConfirmed(user, question); });
            if (PopupDialog* question =
                    showQuestion(page_, form_.question, {{"<name>", user.nickname}}, confirm, QuestionOrder))
                question->setClickOutsideCloseByTipModalDialog(true);
        });
    }

    Form form_{};
    PageTurner turner_;
    std::size_t listed_ = 0;
};

// Finds players to block by name, among those followed or among the followers. It opens with an
// empty list and asks the server nothing until a list button or the search is used.
class SearchBlockListDialog : public PlayerPagesDialog, public gxlib::GXEditBoxDelegate {
public:
    bool init(LookBookHomePage* page)
    {
        if (!initPages(page, {"game/json/UI/System/lookbook/lb_addblocklist.json", "contactlist_rect",
                              "contacttips_layer", "block_btn", 1123}))
            return false;
        for (const char* name : {"title_text_label", "contacts_label", "following_label", "follower_label"})
            writeOwnText(name);
        input_ = InputField{.longest = 20, .hintId = "1651"}.putOn(need<QzLayer>("search_enter_label"));
        input_->setDelegate(this);
        onTap("search_btn", [this] { onSearchButtonClicked(); })->noClickMoveEffect();
        for (const auto& [name, state] : Lists) {
            onTap(name, [this, to = state] {
                AudioHelper::getInstance()->playGameEffect("Common:button2");
                changeStateView(to);
            })->noClickMoveEffect();
        }
        showTips("700142");
        return true;
    }

    // Typing begins a search, so a list that was open is cleared and its button loses the mark.
    void editBoxEditingDidBegin(gxlib::GXEditBox*) override { changeStateView(State::Search); }
    void editBoxReturn(gxlib::GXEditBox*) override {}

    void onLeave() override
    {
        // The box holds a pointer to this dialog, which must be taken back before the dialog goes.
        input_->setDelegate(nullptr);
        PlayerPagesDialog::onLeave();
    }

private:
    enum class State { Nothing, Search, Followings, Followers };
    static constexpr std::pair<const char*, State> Lists[] = {{"following_btn", State::Followings},
                                                              {"follower_btn", State::Followers}};

    void showTips(const char* textId)
    {
        std::string tips = TextHelper::translateEntryById(textId);
        TextHelper::replaceLineBreak(tips);
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("contacttips_label"), tips)->setHAlign(HAlign::Center);
    }

    void changeStateView(State state)
    {
        // exchange stores the new state and returns the old one, so a second tap on the open list
        // neither clears nor reloads it.
        if (std::exchange(state_, state) == state) return;
        for (const auto& [name, ofButton] : Lists) {
            auto* button = need<QzSpriteImageView>(name);
            button->keepContentSize(true);
            button->loadSpriteTexture(lookBookPicture(state == ofButton ? "frame/main_count_bg" : "btn/lb_search_btn"));
        }
        // Goes through the override, which writes the hint for an empty result. The neutral hint
        // must therefore be written after it.
        setScrollData({}, 1, 0);
        showTips("700142");
        // A search waits for the search button and keeps what is typed. The two lists empty the
        // box and load at once.
        if (state == State::Search) return;
        input_->setText("");
        askForPage(1);
    }

    void onSearchButtonClicked()
    {
        // The size must be at least 3: "ab" is turned down, "abc" is sent.
        if (input_->getText().size() <= 2) return page_->tell("1655");
        // Kept apart from the box, so that turning pages goes on with the text that was searched
        // even if the box has been edited since.
        searched_ = input_->getText();
        askForPage(1);
    }

    void send(int index, ReplyCallback reply) override
    {
        if (state_ == State::Search) return NetworkDataHelper::lbSearchPlayerForBlackList(index, searched_, reply);
        (state_ == State::Followings ? NetworkDataHelper::lbGetFollowingPlayersForBlackList
                                     : NetworkDataHelper::lbGetFollowerPlayersForBlackList)(index, reply);
    }

    void setScrollData(const std::vector<BlockListUserInfo>& users, int number, int total) override
    {
        // Set before the rows, as the base method decides whether the layer with this hint is
        // visible.
        showTips(state_ == State::Search ? "700097" : "700085");
        PlayerPagesDialog::setScrollData(users, number, total);
    }

    void onConfirmed(const BlockListUserInfo& user, TipDialog* question) override
    {
        // Ref holds on to the question until the server has answered, since onRowGone closes it
        // only then.
        const auto done = whileShown([this, user, question = Ref(question)] {
            page_->showTextTip(TextHelper::fillIn("700149", {{"<name>", user.nickname}}));
            // The page is told as well, so that it can act on the block itself.
            page_->onPlayerBlocked(user.playerId);
            onRowGone(question);
        });
        blockPlayer(page_, user.playerId, user.nickname, done, QuestionOrder);
    }

    State state_ = State::Nothing;
    std::string searched_;
    gxlib::GXEditBox* input_ = nullptr; // in the layout
};

class LookBookBlockListDialog : public PlayerPagesDialog {
public:
    bool init(LookBookHomePage* page)
    {
        if (!initPages(page, {"game/json/UI/System/lookbook/lb_blocklist.json", "blocklist_rect", "empty_layer",
                              "unblock_btn", 1124}))
            return false;
        for (const char* name : {"title_text_label", "blocklist_label"}) writeOwnText(name);
        for (const char* name : {"note_label", "blocklist_empty_label"}) writeWrapped(need<QzLayer>(name));
        onButton("addblock_btn", [this] { onAddBlackListButtonClicked(); });
        return true;
    }

private:
    // The first page is requested here and not in init, so nothing is sent for a dialog that is
    // created but not shown.
    void onShow() override
    {
        PlayerPagesDialog::onShow();
        askForPage(1);
    }

    void send(int index, ReplyCallback reply) override { NetworkDataHelper::lbGetPlayersForBlackList(index, reply); }

    void onConfirmed(const BlockListUserInfo& user, TipDialog* question) override
    {
        // The question stays open until the server has agreed, and is closed together with the
        // reload.
        const auto done = whileShown([this, question = Ref(question)](const Json&) { onRowGone(question); });
        NetworkDataHelper::lbDelPlayerToBlackList(user.playerId, awaitReply(page_, {}, done));
    }

    void onAddBlackListButtonClicked()
    {
        if (auto* search = engine::create<SearchBlockListDialog>(page_)) search->show(page_);
        // Hidden at once, so that it is not seen beside the search dialog while it closes.
        setVisible(false);
        closeDialog();
    }
};

} // namespace

void showLookBookBlockListDialog(LookBookHomePage* page)
{
    if (auto* dialog = create<LookBookBlockListDialog>(page)) dialog->show(page);
}
