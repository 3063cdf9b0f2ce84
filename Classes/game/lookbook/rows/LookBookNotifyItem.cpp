/*
 * Shows one notification, either as player news with a picture and a line shrunk to its room, or
 * as a system text without a picture. An editors' notice gets its content and text as soon as its
 * record is set, because its height depends on them; the other rows wait for LookBookRow to load
 * them. fill() picks the form from notify.type, and showState() then lays the edit view, the
 * selection and the read mark over it.
 */
#include "Classes/game/lookbook/rows/LookBookNotifyItem.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/CusTomRichText.h"
#include "Classes/common/widgets/Markup.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int FirstPresent = 1200001;
constexpr std::size_t LongestNotice = 600; // in display units

// Cuts before escaping, so that the cut can't fall inside an escape sequence and the limit counts
// the text itself, not the markup.
std::string safe(const std::string& text, std::size_t longest)
{
    return markup::escape(TextHelper::subLongString(text, longest));
}

} // namespace

// What the editors write is read here and nowhere else. The list has to know how high it is.
void LookBookNotifyItem::setLoadData(const CusTableLoadData& data)
{
    dropContent();
    notify = data.as<LookBookNotifyStruct>();
    editView_ = false;
    cellSize = pattern_->contentSize();
    if (notify.type != System && notify.type != OtherSystem) return;

    makeContent();
    auto* place = parts().find<QzLayer>("inf_list_system_text_label");
    auto* plate = parts().sprite("diary_inf_list_bg");
    if (!place || !plate) return;
    const Size room = place->contentSize();
    const Node* text = CusTomRichTextHelper::createCustomRichText(place, safe(notify.content, LongestNotice), nullptr,
                                                                  room.width, RichTextAlign::Left);
    // Only the overhang is added: a text 200 high in a room of 80 gives 120, while one of 60 gives
    // 0 and leaves the row at its pattern's height.
    const float extra = std::max(text->contentSize().height - room.height, 0.f);
    cellSize.height += extra;
    // makeContent() placed the content by the old height; as it hangs from its upper edge, it has
    // to follow the new one.
    content->nodeInstance()->setY(cellSize.height);
    plate->setContentSize({plate->contentSize().width, plate->contentSize().height + extra});
    // Going down by half the growth, 60 for 120, keeps the upper edge where it was if the plate is
    // anchored at its middle.
    plate->setY(plate->y() - extra / 2);
}

void LookBookNotifyItem::fill()
{
    const std::string name = safe(notify.name, 12);
    const std::string level = TextHelper::translateEntryById("500012") + ' ' + std::to_string(notify.level);
    const auto about = [&](const char* textId) {
        return TextHelper::fillIn(textId, {{"<name>", name + "  " + level}});
    };
    parts().show("inf_list_player_item", false);
    parts().show("inf_list_player_item_bg", false);
    writeAge("inf_list_player_time_label", notify.notifyTime);

    switch (notify.type) {
    case Present1:
    case Present2:
        if (auto* icon = parts().sprite("inf_list_player_item")) {
            // Present1 (3) gives item 1200001 and Present2 (4) gives 1200002, so the two types
            // must stay consecutive.
            PBase::initItemIcon(icon, FirstPresent + notify.type - Present1);
            icon->setScale(0.6f);
        }
        return showPlayerForm("700106", about("700025"));
    case BoardMessage:
        return showSystemForm(TextHelper::fillIn("700028", {{"<name>", name}}));
    case GroupPhoto:
        showIcon(lookBookPicture("btn/lb_btn_groupphoto"));
        return showPlayerForm("700126", about("700125"));
    case System:
    case OtherSystem:
        // The text is put in by setLoadData(). With empty markup putText() returns early, so no
        // second text is laid over it.
        return showSystemForm("");
    case PostMessage:
        showIcon("game/ui/common/item/icon/comment_icon.png");
        return showPlayerForm(
            "700319", (notify.content.empty() ? TextHelper::translateEntryById("700331") : safe(notify.content, 16)) +
                          about("700320"));
    }
}

void LookBookNotifyItem::showIcon(const std::string& file)
{
    parts().showPicture("inf_list_player_item", file);
    if (Node* icon = parts().find("inf_list_player_item")) icon->setScale(0.7f);
}

void LookBookNotifyItem::showPlayerForm(const char* titleId, const std::string& markup)
{
    parts().show("inf_list_player_item", true);
    parts().show("inf_list_player_item_bg", true);
    parts().write("inf_list_player_name_label", TextHelper::translateEntryById(titleId));
    putText("inf_list_player_text_label", markup);
}

void LookBookNotifyItem::showSystemForm(const std::string& markup)
{
    parts().write("inf_list_player_name_label", TextHelper::translateEntryById("500511"));
    putText("inf_list_system_text_label", markup);
}

void LookBookNotifyItem::putText(const char* name, const std::string& markup)
{
    auto* place = parts().find<QzLayer>(name);
    if (!place || markup.empty()) return;
    const Size room = place->contentSize();
    Node* text = CusTomRichTextHelper::createCustomRichText(place, markup, nullptr, room.width, RichTextAlign::Left);
    // Shrinks but never enlarges: a text 120 high in a room of 60 gets scale 0.5, one of 40 keeps
    // scale 1. The lower bound of 1 avoids a division by zero.
    text->setScale(std::min(room.height / std::max(text->contentSize().height, 1.f), 1.f));
}

void LookBookNotifyItem::showState()
{
    const auto shift = [this](const char* name, float by) {
        // Counts from the pattern's x, not the node's own, since showState() runs again and again:
        // 20 becomes 80 for a shift of 60 however often it is called, and 20 again outside the
        // edit view.
        if (Node* node = parts().find(name)) node->setX(pattern_->findByName(name)->x() + (editView_ ? by : 0));
    };
    shift("inf_detail_layer", 60);
    shift("delete_choice_btn", 78);
    parts().show("delete_choice_btn", editView_);
    parts().showPicture("delete_choice_btn",
                        lookBookPicture(selected ? "btn/lb_btn_choice_02" : "btn/lb_btn_choice_01"));
    parts().show("inf_list_visit_btn",
                 !editView_ && notify.informer != GameManager::getInstance()->playerData.userCode);
    parts().show("diary_inf_new", !notify.read);
    onAreaTap("diary_inf_list_bg", onTap_);
    onTap("inf_list_visit_btn", onTap_);
}
