/*
 * Shows a message, either on a player's board or under a post, with node names that differ by a
 * prefix. setLoadData builds the content at once and stretches the cell to the height of the text;
 * fill and showState write the sender, the time and the buttons. The actions are cleared with each
 * new message, so they have to be set after it is loaded.
 */
#include "Classes/game/lookbook/rows/LookBookMessageItem.h"

#include "Classes/common/widgets/CusTomRichText.h"
#include "Classes/common/widgets/Markup.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "Classes/game/util/text/TextHelper.h"

namespace {

// In display units, well above what the server takes.
constexpr std::size_t LongestMessage = 200, LongestName = 30;

// The markup goes in as it is, so text written by players has to be escaped before.
std::string coloured(const char* color, const std::string& markup)
{
    return std::string(" <font color=\"") + color + "\">" + markup + "</font>";
}

} // namespace

// For "label" this gives "diary_mes_label" on a board and "diary_message_label" under a post.
std::string LookBookMessageItem::named(const char* ending) const
{
    return (isOnBoard() ? "diary_mes_" : "diary_message_") + std::string(ending);
}

std::string LookBookMessageItem::markupOfMessage() const
{
    // Cut first and escaped after, or the cut could split an escape sequence and break the markup.
    const std::string text = markup::escape(TextHelper::subLongString(message.messageText, LongestMessage));
    // A message that answers nobody is plain text, with a tag before it if it stands on a board
    // but belongs to a post. An answer starts with the addressee's name, or with "YOU" if she is
    // the player.
    if (message.addresseeId == 0)
        return isOnBoard() && !message.post.logId.empty() ? coloured("#1da1f2", "# LOOK : ") + text : text;

    const std::string name = markup::escape(TextHelper::subLongString(message.addresseeName, LongestName));
    const bool isForHer = message.addresseeId == GameManager::getInstance()->playerData.userCode;
    return TextHelper::translateEntryById("700053") +
           (isForHer ? coloured("#00902f", "YOU") : coloured("#897fc8", name)) + " : " + text;
}

// The text is set at once: the list has to know the height.
void LookBookMessageItem::setLoadData(const CusTableLoadData& data)
{
    dropContent();
    message = data.as<LookBookMessageStruct>();
    onDelete_ = onReply_ = onVisit_ = onText_ = nullptr;
    // Starts from the pattern each time, so a reused row doesn't keep the extra height of its
    // former message.
    cellSize = pattern_->contentSize();
    makeContent();

    auto* place = parts().find<QzLayer>(named("label"));
    if (!place) return;
    const Node* text = CusTomRichTextHelper::createCustomRichText(place, markupOfMessage(), nullptr,
                                                                  place->contentSize().width, RichTextAlign::Left);
    // Text 90 high in a place of 60 gives 30 extra: the cell grows by 30 and the line moves down
    // by 30. The tap area grows by 30 too and, with its anchor at half height, moves down by 15,
    // so its upper edge stays. Shorter text gives 0, so a cell is never lower than its pattern.
    const float extra = std::max(text->contentSize().height - place->boundingBox().height, 0.f);
    cellSize.height += extra;
    content->nodeInstance()->setY(cellSize.height);
    if (Node* line = parts().find(named("line"))) line->setY(line->y() - extra);
    if (Node* area = parts().find(named("text_rect"))) {
        area->setContentSize({area->contentSize().width, area->contentSize().height + extra});
        area->setY(area->y() - extra * (1 - area->anchor().y));
    }
}

void LookBookMessageItem::fill()
{
    showAvatar("diary_player_head_bg", message.senderOutfit, message.avatarFrameId);
    parts().write("diary_text_name_label", TextHelper::subLongString(message.senderName, LongestName));
    parts().write(isOnBoard() ? "diary_text_level_bg" : "diary_text_level_label", std::to_string(message.senderLevel));
    writeAge(named("time_label"), message.sentTime);
}

void LookBookMessageItem::showState()
{
    parts().show(named("delete_btn"), static_cast<bool>(onDelete_));
    // On a board, only messages that belong to a post can be answered, and only if an action is
    // set.
    parts().show(named("withdraw_btn"), onReply_ && (!isOnBoard() || !message.post.logId.empty()));
    onTap(named("delete_btn"), onDelete_);
    onTap(named("withdraw_btn"), onReply_);
    onAreaTap(named("text_rect"), onText_);
    onTap("diary_player_head_bg", onVisit_);
}
