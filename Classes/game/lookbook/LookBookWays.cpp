/*
 * Holds the steps that lookbook pages and dialogs share: the limit on posts, labels and text
 * fields, popups, and the way a server reply reaches the player. Requests run through awaitReply,
 * which covers the scene, uncovers it when the answer comes and hands on either the data or the
 * code. A code goes to Refusals::tell, where onFailed may turn it into a popup or even a success
 * before a tip is chosen from the tables. telling() offers the same tables to deals, on whatever
 * scene is on stage by then.
 */
#include "Classes/game/lookbook/LookBookWays.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Markup.h"
#include "Classes/game/lookbook/dialogs/LookBookDeleteDialog.h"
#include "Classes/game/lookbook/dialogs/LookBookSlotBuyDialog.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/wardrobe/FreeDressRoom.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Texts.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"
#include "engine/text/Label.h"
#include "gxlib/GXEditBox.h"

bool hasFreeLookSlot()
{
    const GameManager* game = GameManager::getInstance();
    return game->lookbookLogCount < game->lookbookLogLimit;
}

void showLookBookSlotLimitDialog(PBase* scene, int zOrder)
{
    if (hasFreeLookSlot()) return;
    const auto leadTo = [scene, zOrder](auto open) {
        return [=](TipDialog* dialog) {
            dialog->closeDialog();
            open(scene, zOrder);
        };
    };
    const auto deletePosts = leadTo(showLookBookDeleteDialog);
    // At 18 places there is nothing more to buy, so popup 1121 gets deleting as its second action;
    // below that, 2105 has deleting first and buying second.
    PopupDialog* popup =
        GameManager::getInstance()->lookbookLogLimit >= MostLookSlots
            ? CommonGameDialog::createCommonTipsDialog(1121, scene, {}, deletePosts)
            : CommonGameDialog::createCommonTipsDialog(2105, scene, deletePosts, leadTo(showLookBookSlotBuyDialog));
    if (!popup) return;
    popup->setButtonEvent(3, [](TipDialog* dialog) { dialog->closeAndPlayCloseEffect(); });
    popup->show(scene, zOrder);
}

void startNewLook(PBase* scene, int cardTemplateId, int eventId)
{
    constexpr auto ForLookBook = static_cast<int>(FreeDressRoom::Mode::ForLookBook);
    RoomCommand* command = RoomCommand::create({.taskId = ForLookBook, .clothesSet = ClothesSet::getDefaultSet()});
    // The command takes the event first and the card second, the other way round than the
    // parameters.
    command->cardValue1 = eventId;
    command->cardValue2 = cardTemplateId;
    scene->openScene(GameNumber::FreeDressRoom, command, true);
}

bool areLookBookEventsOff() { return valueOr(GameManager::getInstance()->functionSwitches, "lb_spont_atv") != 0; }

void showEventIsOver(PBase* scene, std::function<void()> then)
{
    const auto close = [then = std::move(then)](TipDialog* popup) {
        popup->closeAndPlayCloseEffect();
        then();
    };
    if (PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(1038, scene, close)) popup->show(scene);
}

void writeWrapped(QzLayer* placeholder)
{
    UILabelHelper::reloadWrappedLabel(placeholder, TextHelper::translateEntryById(placeholder->getUserString()))
        ->setHAlign(HAlign::Center);
}

std::optional<std::string> writtenBehind(std::string_view prefix, const std::string& text)
{
    // The whole prefix is tried first, or else the colon would end up in the message. Behind
    // "Reply Ivy:", the text "Reply Ivy:hi" gives "hi"; so does "Reply Ivyhi", while "Reply Ivhi"
    // gives none. Cutting at the last colon keeps a name that has one itself.
    for (const std::string_view start : {prefix, prefix.substr(0, prefix.rfind(':'))})
        if (text.starts_with(start)) return text.substr(start.size());
    return std::nullopt;
}

gxlib::GXEditBox* putEditBox(QzLayer* placeholder, int maxLength)
{
    using Box = gxlib::GXEditBox;
    constexpr int FontStyle = 1059;
    const UILabelTemplate& style = UILabelTemplate::get(UILabelHelper::getLabelFontId(placeholder));
    Box* box = Box::create(placeholder->contentSize(), nullptr);
    box->setName("edit_box");
    box->setFont(UILabelTemplate::get(FontStyle).font, static_cast<int>(style.fontSize));
    box->setFontColor(TextHelper::convertStringToColor4B(style.fontColor));
    box->setLabelDisplayWidth(placeholder->contentSize().width);
    box->setMaxLength(maxLength);
    box->setInputFlag(Box::InputFlag::Sensitive);
    box->setInputMode(Box::InputMode::SingleLine);
    box->setReturnType(Box::KeyboardReturnType::Done);
    box->useAnchor(placeholder->anchor());
    box->setPosition(placeholder->position());
    // The placeholder stays where it is, one layer below the box, and must have a parent by now.
    placeholder->parent()->addChild(box, placeholder->zOrder() + 1);
    return box;
}

PopupDialog* showQuestion(PBase* scene, int popupId, const TextHelper::Words& words,
                          std::function<void(TipDialog*)> onYes, int zOrder)
{
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(popupId, scene, {}, std::move(onYes));
    if (!popup) return nullptr;
    std::string text = popup->contentText();
    // Shortening comes before escaping; the other way round, the cut could fall inside an escape
    // sequence and leave broken markup.
    for (const auto& [pattern, word] : words)
        TextHelper::replacePattern(text, pattern, markup::escape(TextHelper::subLongString(word, 20)));
    popup->setContentTextNow(text);
    popup->show(scene, zOrder);
    return popup;
}

void Refusals::tell(PBase* scene, int code) const
{
    if (onFailed && onFailed(code)) return;
    const bool isPlain = plain.contains(code) || error == GameErrorCode{};
    // `plain` wins over `numbered`, and `otherwise` catches the rest. With refusalsOfPraise, code
    // 10 gives a plain tip, code 1 gives "700016" with error and code, and code 5 gives
    // DidNotWork, also with both.
    const std::string textId = valueOr(plain, code, valueOr(numbered, code, otherwise));
    if (textId.empty()) return;
    const std::string text = TextHelper::translateEntryById(textId);
    if (isPlain)
        scene->showTextTip(text);
    else
        scene->showTextTipByErrorCode(text, error, code);
}

std::function<bool(int, const Json*)> telling(Refusals refusals)
{
    return [refusals = std::move(refusals)](int code, const Json*) {
        // Looked up when the reply comes, since the stage may have changed after the request. The
        // answer is true even when no scene was there to tell.
        if (PBase* scene = PBase::getInstance()) refusals.tell(scene, code);
        return true;
    };
}

Refusals refusalsOfPost()
{
    return {GameErrorCode::LookBookMessages,
            {{2, "700318"}},
            {{1, "700329"}, {10, "700143"}, {11, texts::KeepsItToHerself}}};
}

Refusals refusalsOfPraise(GameErrorCode error)
{
    return {error, {{1, "700016"}}, {{10, texts::OneHasBlockedTheOther}, {11, texts::OneHasBlockedTheOther}}};
}

ReplyCallback awaitReply(PBase* scene, Refusals refusals, std::function<void(const Json&)> onSuccess)
{
    scene->showCoverLayer(true);
    return scene->whileShown([=](int code, const Json* data) {
        // The cover goes first, so that either path may put it up again. A success without data
        // takes the path of a failure, which lets onSuccess rely on its reference.
        scene->hideCoverLayer();
        if (code == ReplyCode::Success && data)
            onSuccess(*data);
        else
            refusals.tell(scene, code);
    });
}

void blockPlayer(PBase* scene, int playerId, const std::string& name, std::function<void()> onDone, int zOrder)
{
    enum { BlockedAlready = 2, ListIsFull = 3 };
    const auto explain = [=](int code) {
        // Other codes answer false, which leaves them to the plain tip of Refusals::tell; so does
        // a popup that couldn't be made. A full list is explained without calling onDone.
        if (code != BlockedAlready && code != ListIsFull) return false;
        PopupDialog* popup =
            showQuestion(scene, code == BlockedAlready ? 1041 : 1042, {{"<playername>", name}}, {}, zOrder);
        // The answer to an earlier try had got lost. What she wanted is done.
        if (popup && code == BlockedAlready)
            popup->setOnDialogCloseByTipModalDialog([onDone](ZvModalDialog*) { onDone(); }, false);
        return popup != nullptr;
    };
    NetworkDataHelper::lbAddPlayerToBlackList(
        playerId, awaitReply(scene, {.onFailed = explain}, [onDone](const Json&) { onDone(); }));
}

void deleteLookBookMessage(PBase* scene, const std::string& messageId, std::function<void()> reload)
{
    constexpr int GoneAlready = 1;
    // Shared by both outcomes: code 1 means that the message had gone before, which shows the same
    // tip and reloads too. Only a deletion by this request is tracked.
    const auto done = [=] {
        scene->tell("700330");
        reload();
    };
    const Refusals refusals{.error = GameErrorCode::DeleteMessage, .onFailed = [done](int code) {
                                if (code == GoneAlready) done();
                                return code == GoneAlready;
                            }};
    NetworkDataHelper::lbDelMessageReq(messageId, awaitReply(scene, refusals, [done](const Json&) {
                                           BrightmereHelper::trackSingleEvent("playerInteract", {"3"});
                                           done();
                                       }));
}
