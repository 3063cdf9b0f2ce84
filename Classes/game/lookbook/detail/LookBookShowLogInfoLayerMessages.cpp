/*
 * Runs the message panel of a post: sliding it, fetching messages page by page, answering, sending
 * and deleting. Opening the panel for the first time fetches the first page, and reaching the end
 * of the list fetches the next, both through onGetMsgInfoReq and resetMessageLayerByJson. A
 * message she sends is put on top from local data without fetching again, while a deletion reads
 * the list anew. Every row, fetched or sent, gets its buttons in bindMessage.
 */
#include "Classes/game/lookbook/detail/LookBookShowLogInfoLayer.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/widgets/InputField.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/pages/LookBookPageBase.h"
#include "Classes/game/lookbook/rows/LookBookMessageItem.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"

#include <algorithm>

namespace {

using Row = LookBookMessageItem;
using Message = LookBookMessageStruct;

constexpr float SlideTime = 0.5f;

const PlayerData& me() { return GameManager::getInstance()->playerData; }
// Also the mark by which sending recognises an answer, so both uses must build it alike: "Reply
// Ann:" for Ann.
std::string prefixFor(const std::string& name) { return "Reply " + name + ':'; }

} // namespace

// --- the panel ---

void LookBookShowLogInfoLayer::initMessageLayer()
{
    messageBox_ = InputField{.longest = LongestLookBookMessage, .hintId = "7139020"}.putOn(
        need<QzLayer>("diary_message_frame_label"));
    messages_ =
        putList<CusNonstandardScroll, Row>(need<Node>("diary_text_rect"), need<QzLayer>("diary_message_content_layer"));
    messages_->setName("message_list");
    // The number of rows is the position to go on from: with 20 listed, the next page is asked for
    // at 20 and added below.
    messages_->endReachedCallback = [this] { onGetMsgInfoReq(messages_->getItemCount(), false); };
    for (const char* name : {"diary_message_send_label", "diary_message_title_label", "diary_message_empty_label"})
        writeOwnText(name);

    onButton("diary_message_send_btn", [this] { onSendMessageButtonEvent(); });
    onButton("btn_reset", [this] { playButtonEffect(), onGetMsgInfoReq(0, true); });
    onButton("diary_message_close_btn", [this] { playButtonEffect(), hideMessageLayer(true); });
    onButton("comment_icon_comment_icon", [this] {
        playButtonEffect();
        // hasMessages_ tells that a reply has come, even an empty one, so opening the panel again
        // doesn't ask again.
        if (!areMessagesOpen_ && !hasMessages_) onGetMsgInfoReq(0, true);
        slideMessageLayer(!areMessagesOpen_, true);
    });
    // The layout's place is the open one. It has to be saved before the first slide, which
    // measures from it.
    need<QzLayer>("diary_message_layer")->saveCurrentPosition();
    slideMessageLayer(false, false);
}

void LookBookShowLogInfoLayer::showMessageLayer(bool animated)
{
    if (!areMessagesOpen_) slideMessageLayer(true, animated);
}

void LookBookShowLogInfoLayer::hideMessageLayer(bool animated)
{
    if (areMessagesOpen_) slideMessageLayer(false, animated);
}

// Open is the saved place, closed is one panel height below it: saved at y = 300 with a height of
// 500, it closes to -200. The flag changes at once, not on arrival, so a tap during the slide
// turns it round.
void LookBookShowLogInfoLayer::slideMessageLayer(bool opens, bool animated)
{
    areMessagesOpen_ = opens;
    auto* panel = need<QzLayer>("diary_message_layer");
    const Vec2 target = panel->getSavedPosition() - Vec2{0, opens ? 0 : panel->contentSize().height};
    const auto arrive = [panel, target, opens] {
        panel->setPosition(target);
        panel->setVisible(opens);
        panel->setEnabled(true, true);
    };
    // Drops the slide under way together with its arrive, which could otherwise hide a panel that
    // has been opened again.
    panel->stopAllActions();
    if (!animated) return arrive();
    panel->setVisible(true);
    panel->setEnabled(false, true);
    panel->runAction(act::sequence({act::moveTo(SlideTime, target), act::call(arrive)}));
}

// --- the list ---

void LookBookShowLogInfoLayer::onGetMsgInfoReq(int index, bool reload)
{
    const LookBookLogKey& key = post_->attribute.key;
    const auto show = whileShown([this, reload](const Json& reply) { resetMessageLayerByJson(reply, reload); });
    NetworkDataHelper::lbGetMessageInfoReq(index, key.logId, key.logTime, awaitReply(page_, refusalsOfPost(), show));
}

void LookBookShowLogInfoLayer::resetMessageLayerByJson(const Json& reply, bool reload)
{
    hasMessages_ = true;
    updateComCountView(bounded::amount(reply.getInt64("total")));
    if (reload) messages_->removeAllItems();

    // Taken after the clearing, so a reload compares with an empty list and keeps the whole page.
    const std::vector<Row*> listed = rowsOf<Row>(messages_);
    std::vector<Message> batch;
    for (const Json& member : reply.get("msgs")) {
        Message message(member, Message::LogBoard);
        // Pages are asked for by position, so a page can repeat rows if messages were added
        // meanwhile. With ids 5 and 4 listed, a page of 4 and 3 adds only 3.
        if (std::ranges::none_of(listed, [&](const Row* row) { return row->message.id == message.id; }))
            batch.push_back(std::move(message));
    }
    // Sorts this page alone, newest first; rows already listed stay where they are.
    std::ranges::stable_sort(batch, std::greater(), &Message::sentTime);
    for (const CusTableLoadData& data : loadDataOf(batch)) bindMessage(static_cast<Row*>(messages_->insertItem(data)));
    messages_->updateItemPos();
    need<Node>("diary_message_empty_layer")->setVisible(messages_->getItemCount() == 0);
}

// Needs a row that is already in the list and holds its message. The actions copy the ids and the
// name they need, so they don't depend on the row's data later.
void LookBookShowLogInfoLayer::bindMessage(Row* row)
{
    const Message& message = row->message;
    row->onItemEnter(CusTableItemLoadType::Now);
    row->setVisitBtnEvent([this, sender = message.senderId] { visitPlayer(sender); });
    row->setReplyBtnEvent([this, sender = message.senderId, name = message.senderName] {
        playButtonEffect();
        setReplyPlayerMsgInfo(sender, name);
    });
    // She may delete what she wrote herself, and anything under her own post.
    if (message.senderId == me().userCode || post_->attribute.isSelf())
        row->setDelBtnEvent([this, id = message.msgId] { deleteMessage(id); });
}

// --- writing and deleting ---

void LookBookShowLogInfoLayer::setReplyPlayerMsgInfo(int playerId, const std::string& name)
{
    replyPlayerId_ = playerId;
    replyPlayerName_ = name;
    // Replaces whatever was typed, also when another person is picked.
    messageBox_->setText(playerId != 0 ? prefixFor(name) : "");
}

void LookBookShowLogInfoLayer::onSendMessageButtonEvent()
{
    playButtonEffect();
    const std::string &written = messageBox_->getText(), prefix = prefixFor(replyPlayerName_);
    // Who has deleted into the name answers nobody.
    const auto answer = replyPlayerId_ > 0 ? writtenBehind(prefix, written) : std::nullopt;
    Message message;
    message.messageText = answer.value_or(written);
    if (answer) {
        message.addresseeId = replyPlayerId_;
        message.addresseeName = replyPlayerName_;
    }
    // Refuses an answer with nothing after the name, and text made of spaces.
    if (written == prefix || TextHelper::isAllSpaceString(message.messageText)) return page_->tell("700060");

    const Refusals refusals{.error = GameErrorCode::SendMessage,
                            .numbered = {{1, "700058"}, {10, "700143"}, {11, texts::KeepsItToHerself}, {18, "700016"}},
                            .plain = {{7, "700146"}, {9, ""}},
                            .otherwise = "700062"};
    const LookBookLogAttribute& about = post_->attribute;
    // Decided now, while about is still the post she writes under. Comments on her own post or
    // addressed to herself don't count for the task.
    const auto countIt = [isForOthers = !about.isSelf() && message.addresseeId != me().userCode](const Json&) {
        if (isForOthers) GameTaskUtils::addGameTaskPlane(GameTaskSource::LookbookComment, 1);
    };
    // Tied to the layer being shown, unlike countIt, so the task can be counted even when there is
    // no list left to show the message in.
    const std::function<void(const Json&)> show =
        whileShown([this, message](const Json& reply) { showSentMessage(message, reply); });
    const auto sent = [countIt, show](const Json& reply) { countIt(reply), show(reply); };
    NetworkDataHelper::lbAddMessageReq(about.ownerId, message.addresseeId, message.messageText, about.key.logId,
                                       about.key.logTime, {awaitReply(page_, refusals, sent), {.book = countIt}});
}

// Takes only the two ids from the reply and fills in the rest from the player's own data. id is
// what later pages are compared by, msgId what deleting needs.
void LookBookShowLogInfoLayer::showSentMessage(Message message, const Json& reply)
{
    message.source = Message::LogBoard;
    message.id = reply.getInt("id");
    message.msgId = reply.getText("msgid");
    message.senderId = me().userCode;
    message.senderName = me().name;
    message.senderLevel = owned(ItemId::PlayerLevel);
    message.senderOutfit = me().getClothesSet();
    message.avatarFrameId = me().frameId;
    message.sentTime = ScheduleManager::getServerTime();
    message.post = post_->attribute.key;
    bindMessage(static_cast<Row*>(messages_->insertItem(loadDataOf(std::vector{message}).front(), 0)));
    messages_->updateItemPos();
    messages_->scrollToItemByIndex(0);
    need<Node>("diary_message_empty_layer")->setVisible(false);

    const bool isAnswer = message.addresseeId != 0;
    BrightmereHelper::trackSingleEvent("playerInteract", {isAnswer ? "2" : "1"});
    page_->tell(isAnswer ? "700061" : "700018");
    setReplyPlayerMsgInfo(0, {});
    // Counts on from the number last shown, say 7 to 8; the next page that arrives sets it to the
    // server's total.
    updateComCountView(commentCount_ + 1);
}

void LookBookShowLogInfoLayer::deleteMessage(const std::string& messageId)
{
    playButtonEffect();
    // Starts again from the first page, so pages loaded by scrolling have to be fetched anew.
    deleteLookBookMessage(page_, messageId, whileShown([this] { onGetMsgInfoReq(0, true); }));
}
