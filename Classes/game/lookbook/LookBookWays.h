#pragma once

#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "Classes/game/util/text/CommonTexts.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class PBase;
class PopupDialog;
class QzLayer;
class TipDialog;
enum class GameErrorCode : int;
namespace engine {
class Json;
}
namespace gxlib {
class GXEditBox;
}

// What the lookbook's pages, its dialogs and the rooms that lead to it share.

// --- places for posts ---

constexpr int FreeLookSlots = 12, MostLookSlots = 18;

bool hasFreeLookSlot();
// Offers to delete posts, and to buy slots while there are more. Nothing while a slot is free.
void showLookBookSlotLimitDialog(PBase* scene, int zOrder = 2000);
// To the free dressing room, from which the editor follows. It doesn't look at the slots.
void startNewLook(PBase* scene, int cardTemplateId = 0, int eventId = 0);

// The server has switched them off.
bool areLookBookEventsOff();
// Says that an event has ended. The action follows when that has been read.
void showEventIsOver(PBase* scene, std::function<void()> then);

// --- writing ---

constexpr int LongestLookBookMessage = 80;
// What she has written behind "Reply Ivy:", which may have lost its colon to one backspace too many. None if she has
// changed more of it.
std::optional<std::string> writtenBehind(std::string_view prefix, const std::string& text);

// The words that the layout has for this label, in as many lines as its width asks for.
void writeWrapped(QzLayer* placeholder);
// A field for so many characters in place of a label of a layout, in its size and colour.
gxlib::GXEditBox* putEditBox(QzLayer* placeholder, int maxLength);

// A popup with words in the place of its patterns, which show as they are, whoever wrote them. Its first button closes
// it; what a second one does is up to `onYes`. Null when there is no such popup.
PopupDialog* showQuestion(PBase* scene, int popupId, const std::vector<std::pair<std::string_view, std::string>>& words,
                          std::function<void(TipDialog*)> onYes = {}, int zOrder = 2000);

// --- requests ---

// How the player is told of a reply's code.
struct Refusals {
    GameErrorCode error{};                     // that a tip names; without one all tips are plain
    std::map<int, std::string> numbered;       // by code
    std::map<int, std::string> plain;          // by code, without the numbers; "" says nothing
    std::string otherwise = texts::DidNotWork; // "" says nothing
    std::function<bool(int)> onFailed;         // comes first; true when it has told the player itself

    void tell(PBase* scene, int code) const;
};

// For a deal: tells her on the scene that is on stage.
std::function<bool(int, const engine::Json*)> telling(Refusals refusals);

// To open somebody's post, or to read what stands under it. That it is gone, or a block, won't change by trying again.
Refusals refusalsOfPost();
// To like a post, to vote for it or to give it a present.
Refusals refusalsOfPraise(GameErrorCode error);

// Puts up the scene's cover, and gives the callback that takes it down again:
//
//     NetworkDataHelper::lbGetSelfLogsReq(id, awaitReply(this, {GameErrorCode::PlayersPosts}, [this](const Json& data)
//     {
ReplyCallback awaitReply(PBase* scene, Refusals refusals, std::function<void(const engine::Json&)> onSuccess);

// Puts that player on the block list, or tells why not, in a popup at this z-order. `onDone` comes when she is on it,
// also if she was before; in that case the player has read so.
void blockPlayer(PBase* scene, int playerId, const std::string& name, std::function<void()> onDone, int zOrder = 2000);

// `reload` comes when the message is gone, whoever of the two sides was quicker.
void deleteLookBookMessage(PBase* scene, const std::string& messageId, std::function<void()> reload);
