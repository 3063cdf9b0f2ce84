/*
 * Keeps the message box, its prefix and the target of the next message in step. Choosing a target
 * writes a prefix into the box; when the text gets shorter than that, the target is dropped.
 */
#include "Classes/game/lookbook/pages/LookBookPageBase.h"

#include "Classes/game/lookbook/LookBookWays.h"

void LookBookPageBase::createMsgInputBox(const std::string& placeholder)
{
    msgInputBox = putEditBox(need<QzLayer>(placeholder), LongestLookBookMessage);
    msgInputBox->setText(msgPrefix);
    msgInputBox->setDelegate(this);
    msgInputBox->setEnabled(false, true);
}

void LookBookPageBase::setPrefix(std::string prefix)
{
    msgPrefix = std::move(prefix);
    if (msgInputBox) msgInputBox->setText(msgPrefix);
}

void LookBookPageBase::setReplyPlayerMsgInfo(int playerId, const std::string& name)
{
    replyPlayerId = playerId;
    // A message has one target, a player or a post, so setting either clears the other.
    revLogKey = {};
    setPrefix(playerId != 0 ? "Reply " + name + ":" : "");
    if (msgInputBox) msgInputBox->setEnabled(playerId != 0, true);
}

void LookBookPageBase::setRevLogMsgInfo(const LookBookLogKey& key)
{
    replyPlayerId = 0;
    revLogKey = key;
    setPrefix("# LOOK :");
}

// Who deletes into the prefix answers nobody.
void LookBookPageBase::editBoxTextChanged(gxlib::GXEditBox*, const std::string& text)
{
    // Only lengths are compared: "Reply Ann:" has 10 bytes, so 9 bytes clear the target and the
    // box.
    if (text.size() >= msgPrefix.size()) return;
    replyPlayerId = 0;
    revLogKey = {};
    setPrefix("");
}

std::string LookBookPageBase::writtenMessage() const
{
    const std::string& text = msgInputBox->getText();
    return writtenBehind(msgPrefix, text).value_or(text);
}
