/*
 * Lists the reactions to a post and lets the player give it either of two presents. init builds
 * the widgets once, before a post is known; reload then fills them from a reply and can be called
 * again for another post. A present that has been accepted is not read back from the server:
 * showGivenPresent changes the dialog's own copy of the post, adds a row and passes the copy to
 * the page. While the dialog is visible, buttons and countdown are redrawn every second.
 */
#include "Classes/game/lookbook/detail/LookBookCommentDialog.h"

#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/lookbook/LookBookDeals.h"
#include "Classes/game/lookbook/pages/LookBookPageBase.h"
#include "Classes/game/lookbook/rows/LookBookPlayerRows.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/GameTimerManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"

#include <algorithm>

namespace {

using Row = LookBookCommentItem;
using Entry = LookBookCommentItemStruct;

// What differs between the presents, so that one path serves both. The last two are pointers to
// members: post_.*kind.isGiven reads the flag of this kind from whatever post is open.
struct Kind {
    int itemId;
    Entry::Type entry;
    const char *place, *owned; // of its buttons, and of how many she has bought
    int LookBookLogAttribute::*count;
    bool LookBookLogAttribute::*isGiven;
};
// The order matters: index 0 belongs to the layout names that end in 1, index 1 to those that end
// in 2. buttons_ has the same two places and must grow with this table.
constexpr Kind kinds[] = {{Present::Small, Entry::Present1, "button_10044", "mine_pre_01_extra_count_label",
                           &LookBookLogAttribute::present1Count, &LookBookLogAttribute::gavePresent1},
                          {Present::Large, Entry::Present2, "button_10045", "mine_pre_02_owned_count_label",
                           &LookBookLogAttribute::present2Count, &LookBookLogAttribute::gavePresent2}};

constexpr int SendStyle = 10044, BuyStyle = 10045, OtherCurrenciesTab = 2;

ItemDataManager& catalogue() { return *ItemDataManager::getInstance(); }
const PlayerData& me() { return GameManager::getInstance()->playerData; }

} // namespace

bool LookBookCommentDialog::init(LookBookPageBase* page)
{
    if (!TipDialog::init("game/json/UI/System/lookbook/lb_comment.json", page)) return false;
    page_ = page;
    for (const char* name : {"title_text_label", "send_pre_title_label", "mine_pre_01_owned_label",
                             "mine_pre_01_extra_label", "mine_pre_02_owned_label", "comment_empty_label"})
        writeOwnText(name);
    putRichText(need<QzLayer>("pre_tips_label"), TextHelper::translateEntryById("700020"));
    LookBookPageBase::setFlowerActivityView(need<Node>("event_gift1_layer"), need<Node>("event_gift2_layer"));
    list_ = putList<CusTableScroll, Row>(need<Node>("comment_list_rect"), need<QzLayer>("comment_details_layer"));
    list_->setName("giver_list");
    list_->setItemSpace(10, 0, 0);
    for (int kind = 0; kind < std::ssize(kinds); ++kind) initPresent(kind);
    setDialogTouchRect("comment_bg");
    return true;
}

void LookBookCommentDialog::initPresent(int kind)
{
    const std::string number = std::to_string(kind + 1);
    // Both buttons of a kind go into the same placeholder, whatever their style, so they must not
    // show together; initPreLayerData sees to that.
    const auto put = [&](int style, const std::string& name, std::function<void()> action) {
        TextButton* button = TextButton::createFromConfig(style, "game_arial");
        button->setClickCallback([action] { playButtonEffect(), action(); });
        button->addByPlaceHolder(need<QzLayer>(kinds[kind].place));
        button->setName(name + number);
        return button;
    };
    buttons_[kind].send = put(SendStyle, "send_present_", [this, kind] { onPreButtonEvent(kind); });
    buttons_[kind].buy = put(BuyStyle, "buy_present_", [this, item = kinds[kind].itemId] {
        page_->openScene(GameNumber::IapStore, IapStoreCommand::create(OtherCurrenciesTab, item, 1));
    });
    write("send_pre_0" + number + "_count_label", "1");
}

void LookBookCommentDialog::reload(const Json& json, int eventId)
{
    LookBookCommentInfoStruct info(json);
    post_ = info.attribute;
    eventId_ = eventId;
    std::erase_if(info.items, [](const Entry& entry) { return entry.type > 99; });
    // Newest first. Entries of the same second keep the order of the reply: times 10, 30, 30
    // become 30, 30, 10 with the two 30s as they came.
    std::ranges::stable_sort(info.items, std::greater(), &Entry::giveTime);
    list_->setItems(loadDataOf(info.items), -1);
    for (Row* row : rowsOf<Row>(list_)) {
        const int giver = row->entry.giverId;
        row->setOpeBtnVisible(post_.isSelf());
        // Her own row and the owner's get no visit action.
        if (giver == me().userCode || giver == post_.ownerId) continue;
        row->setVisitBtnEvent([this, giver] { playButtonEffect(), page_->onVisitPlayer(giver); });
    }
    initPreLayerData();
    page_->updateLogAttributeView(post_); // others go on reacting to an open look
}

// Shows one of three for each kind: the mark if she has given it, else the send button if she has
// one at hand, else the buy button. With 2 at hand she sees send, with 0 buy. On her own post
// neither mark nor send shows, which leaves buy.
void LookBookCommentDialog::initPreLayerData()
{
    showReactionCounts(layoutJson, post_);
    need<Node>("comment_empty_layer")->setVisible(list_->getItemCount() == 0);
    for (std::size_t i = 0; i < std::size(kinds); ++i) {
        const Kind& kind = kinds[i];
        const bool isGiven = !post_.isSelf() && post_.*kind.isGiven;
        const bool canGive = !post_.isSelf() && !isGiven && presentsAtHand(kind.itemId) > 0;
        buttons_[i].send->setVisible(canGive);
        buttons_[i].buy->setVisible(!canGive && !isGiven);
        need<Node>("given_mark_" + std::to_string(i + 1))->setVisible(isGiven);
        write(kind.owned, std::to_string(owned(kind.itemId)));
    }
    showFreeStock();
}

void LookBookCommentDialog::showFreeStock()
{
    write("mine_pre_01_owned_count_label", std::to_string(catalogue().getLBRedFreePreCount()) + "/3");
    const LookBookPreItem* stock = catalogue().getFreeLookBookPre();
    // Kept from going below zero when the refill is due but not yet counted: a refill at 1000
    // gives 60 at 940, and 0 rather than -10 at 1010. The label hides when the stock is full or
    // there is none.
    const int wait = stock ? std::max(stock->nextRefillTime - ScheduleManager::getServerTime(), 0) : 0;
    write("mine_pre_01_time_label", TextHelper::formatDuring(wait))
        ->setVisible(stock && stock->count < stock->maxCount);
}

// --- giving ---

void LookBookCommentDialog::onPreButtonEvent(int kind)
{
    // The button shows the state of the last redraw, so the stock is asked again before anything
    // is sent.
    if (presentsAtHand(kinds[kind].itemId) < 1) return;
    // A late answer may find the dialog at another post, or at this one read anew, with the present in it.
    const auto show = [this, kind, key = post_.key] {
        if (post_.key == key && !(post_.*kinds[kind].isGiven)) showGivenPresent(kind);
    };
    givePresent(kinds[kind].itemId, post_.key.logId, eventId_, whileShown(show));
}

// Must run once for a present, or the count rises twice; the callback checks isGiven for that.
// Flag and count change first because initPreLayerData and the page read them from post_.
void LookBookCommentDialog::showGivenPresent(int kind)
{
    post_.*kinds[kind].isGiven = true;
    ++(post_.*kinds[kind].count);

    Entry entry;
    entry.type = kinds[kind].entry;
    entry.giverId = me().userCode;
    entry.giverName = me().name;
    entry.giverLevel = owned(ItemId::PlayerLevel);
    entry.giverOutfit = me().getClothesSet();
    entry.avatarFrameId = me().frameId;
    entry.giveTime = ScheduleManager::getServerTime();
    // On top, where reload's order would put the newest entry.
    list_->insertItem(loadDataOf(std::vector{entry}).front(), 0)->onItemEnter(CusTableItemLoadType::Now);
    list_->updateItemPos();
    initPreLayerData();
    page_->updateLogAttributeView(post_);
}

// --- coming and going ---

void LookBookCommentDialog::onEnter()
{
    TipDialog::onEnter();
    const auto countDown = [this](float) {
        // The page keeps the dialog between posts, so the schedule can run while nobody sees it.
        if (QzUtils::isVisibleInParent(this)) initPreLayerData();
    };
    schedule("onRefrishPre1Update", countDown, 1);
    GameTimerManager::getInstance()->checkOnEnterByType(GameTimerType::LookBookComments);
}

void LookBookCommentDialog::onLeave()
{
    GameTimerManager::getInstance()->checkOnExitByType(GameTimerType::LookBookComments);
    TipDialog::onLeave();
}
