/*
 * Runs the message board of the player's own lookbook page and the sliding panel in which a
 * message is written. onGetMsgReq asks for messages from an index on and hands the reply to
 * showMessages, which adds the rows not yet listed and wires each through bindMessage. A tap on a
 * row's reply button notes whom and which post the next message answers, and onSendMsgEvent sends
 * that along with the text. The panel goes through Hidden, Moving and Shown, and a slide starts
 * only from a resting state. initMessages has to run first, since the rest uses the list and the
 * panel position saved there.
 */
#include "Classes/game/lookbook/pages/LookBookHomePage.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/rows/LookBookMessageItem.h"
#include "Classes/game/util/net/Attempts.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"

namespace {

constexpr float SlideTime = 0.25f;

// One panel height plus 50 below the saved position: a panel 300 high, saved at y 0, parks at y
// -350. The position must have been saved before the first call.
Vec2 parkingPlace(const QzLayer* panel)
{
    return panel->getSavedPosition() - Vec2{0, panel->contentSize().height + 50};
}

} // namespace

void LookBookHomePage::initMessages()
{
    messageScroll_ = putList<CusNonstandardScroll, LookBookMessageItem>(need<Node>("diary_mes_rect"),
                                                                        need<QzLayer>("diary_mes_list_layer"));
    messageScroll_->setItemSpace(16, 0, 0);
    for (const char* name : {"diary_mes_tips_label", "diary_mes_empty_label"}) writeWrapped(need<QzLayer>(name));

    createMsgInputBox("diary_mes_frame_label");
    writeOwnText("diary_mes_send_label");
    onTap("diary_mes_send_btn", [this] { onSendMsgEvent(); });
    onTap("diary_mes_text_bg", [] {})->noClickMoveEffect(); // the rows below it take no taps
    auto* panel = need<QzLayer>("diary_mes_text_layer");
    // Saved before the panel is moved away, because both slides work from this position. Saved
    // afterwards, the parking place itself would become the target of the slide in.
    panel->saveCurrentPosition();
    panel->setPosition(parkingPlace(panel));
    panel->setVisible(false);
}

// --- the board ---

void LookBookHomePage::onGetMsgReq(int index, bool reload)
{
    const ReplyCallback reply =
        awaitReply(this, diaryRefusals(GameErrorCode::MessageBoard),
                   [this, reload](const Json& data) { showMessages(data.get("msgs"), reload); });
    showMastLayer(19999, {0, 0, 0, 130});
    // The mast layer goes before the reply is handled, so a refusal doesn't leave the page covered
    // either.
    NetworkDataHelper::lbGetMessagesReq(getPlayerId(), index, whileShown([this, reply](int code, const Json* data) {
                                            hideMastLayer();
                                            reply(code, data);
                                        }));
}

void LookBookHomePage::showMessages(const Json& messages, bool reload)
{
    // A list that ran out has dropped its end callback, so a reload sets it again. The row count
    // serves as the next index: with 20 rows listed, the next request asks from 20 on.
    if (reload) {
        messageScroll_->removeAllItems();
        messageScroll_->endReachedCallback = [this] { onGetMsgReq(messageScroll_->getItemCount(), false); };
    }
    // emplace returns false for an id that is already known, so a message repeated in a later
    // reply, or twice within one, gets a single row.
    std::set<std::string> listed;
    for (const auto* row : rowsOf<LookBookMessageItem>(messageScroll_)) listed.insert(row->message.msgId);

    std::vector<LookBookMessageStruct> fresh;
    for (const Json& row : messages)
        if (listed.emplace(row.name()).second) fresh.emplace_back(row, LookBookMessageStruct::PlayerBoard);
    // Newest first, and equal times keep the order of the reply. Only the new batch is sorted;
    // rows already listed stay where they are.
    std::ranges::stable_sort(fresh, std::greater(), &LookBookMessageStruct::sentTime);
    for (const CusTableLoadData& data : loadDataOf(fresh))
        bindMessage(static_cast<LookBookMessageItem*>(messageScroll_->insertItem(data)));

    // A further request that brings nothing new means the end of the board. Without the callback,
    // scrolling to the end asks no more until the next reload.
    if (fresh.empty() && !reload) {
        tell("700051");
        messageScroll_->endReachedCallback = nullptr;
    }
    // Judged by the rows and not by the new messages, as an empty further batch may follow a full
    // list.
    need<Node>("diary_mes_empty_layer")->setVisible(messageScroll_->getItemCount() == 0);
    executeEnterInfo();
}

// Deleting and answering read the message from the row at the time of the tap, while the post key
// and the sender's id are copied here. A message that belongs to no post gets no background event,
// and the player's own messages get no visit event.
void LookBookHomePage::bindMessage(LookBookMessageItem* row)
{
    const LookBookMessageStruct& message = row->message;
    row->setDelBtnEvent([this, row] { deleteMessage(row->message); });
    row->setReplyBtnEvent([this, row] { answer(row->message); });
    if (!message.post.logId.empty()) row->setBgEvent([this, key = message.post] { showLogInfoDialog(key); });
    if (message.senderId == getPlayerId()) return;
    row->setVisitBtnEvent([this, id = message.senderId] {
        playButtonEffect();
        onVisitPlayer(id);
    });
}

void LookBookHomePage::deleteMessage(const LookBookMessageStruct& message)
{
    playButtonEffect();
    // Loading from index 0 again keeps the row count, and with it the next index, in step with the
    // board after the deletion.
    deleteLookBookMessage(this, message.msgId, [this] { onGetMsgReq(0, true); });
}

// --- answering ---

void LookBookHomePage::answer(const LookBookMessageStruct& message)
{
    playButtonEffect();
    // Does nothing if the panel is already out, so answering another message then only changes
    // whom the text goes to.
    showTextMessageLayer();
    setReplyPlayerMsgInfo(message.senderId, message.senderName);
    setReplyLogMsgInfo(message.post);
}

void LookBookHomePage::onSendMsgEvent()
{
    playButtonEffect();
    const std::string text = writtenMessage();
    if (TextHelper::isAllSpaceString(text)) return tell("700060");

    const auto sent = [this](const Json&) {
        // Has to come before the resets below: replyPlayerId still tells an answer, "2", from a
        // message of its own, "1".
        BrightmereHelper::trackSingleEvent("playerInteract", {replyPlayerId != 0 ? "2" : "1"});
        need<Node>("diary_mes_empty_layer")->setVisible(false);
        setReplyPlayerMsgInfo(0, "");
        setReplyLogMsgInfo({});
        hideTextMessageLayer();
        tell("700061");
    };
    // The addressee and the panel are reset only in the success handler, so after a refusal the
    // player can try again with both unchanged.
    const Refusals refusals{.error = GameErrorCode::SendMessage,
                            .numbered = {{1, "700058"}, {10, texts::KeepsItToHerself}, {11, texts::KeepsItToHerself}},
                            .plain = {{7, "700146"}, {9, ""}},
                            .otherwise = "700062"};
    NetworkDataHelper::lbAddMessageReq(getPlayerId(), replyPlayerId, text, replyLogKey.logId, replyLogKey.logTime,
                                       withoutBooking(awaitReply(this, refusals, sent)));
}

// A slide that has begun always ends.
void LookBookHomePage::showTextMessageLayer()
{
    if (textMessageState_ != Slide::Hidden) return;
    textMessageState_ = Slide::Moving;
    auto* panel = need<QzLayer>("diary_mes_text_layer");
    // Taps are off during the slide and come back just before the state turns to Shown.
    panel->setEnabled(false, true);
    panel->runAction(
        act::sequence({act::show(), act::moveTo(SlideTime, panel->getSavedPosition()), act::call([=, this] {
                           panel->setEnabled(true, true);
                           textMessageState_ = Slide::Shown;
                       })}));
}

void LookBookHomePage::hideTextMessageLayer()
{
    if (textMessageState_ != Slide::Shown) return;
    textMessageState_ = Slide::Moving;
    auto* panel = need<QzLayer>("diary_mes_text_layer");
    panel->setEnabled(false, true);
    // Hiding comes after the move, or the slide out wouldn't be seen. Taps stay off until the next
    // slide in has ended.
    panel->runAction(act::sequence({act::moveTo(SlideTime, parkingPlace(panel)), act::hide(),
                                    act::call([this] { textMessageState_ = Slide::Hidden; })}));
}
