/*
 * Fills the nodes that event pages and dialogs have in common: texts, tiers, countdowns, style and
 * tag rows, and whole list rows. The functions keep no state of their own; they look nodes up by
 * name in the part they are given, and several skip what a layout lacks. showEventRow is the
 * largest and puts a row together from the smaller ones.
 */
#include "Classes/game/lookbook/events/LBEventPieces.h"

#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/RankMedal.h"
#include "Classes/game/lookbook/LBEventModel.h"
#include "Classes/game/util/items/ParaType.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/StringUtils4Me.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Events.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace lbevent {

namespace {

using namespace lookbook_events;

// Places the children one after another from the middle of the container. In one 200 wide, the
// first child is centred at 100; if it is 40 wide, the next is centred at 144, or at 56 when the
// direction is -1. The step counts the full width of the child just placed, so neighbours of equal
// width lie exactly Gap apart.
void lineUp(Node* container, float direction)
{
    constexpr float Gap = 4;
    const Size room = container->contentSize();
    for (float x = room.width / 2; const Ref<Node>& child : container->children()) {
        child->useAnchor(0.5f, 0.5f);
        child->setPosition(x, room.height / 2);
        x += direction * (child->boundingBox().width + Gap);
    }
}

// A status from 1 to LastPlace is a place and gets the medal. The three marks are switched on or
// off at each call, so Void shows event_invalid and hides the other two.
void showPlace(const LayoutPart& marks, int status)
{
    marks.root()->setVisible(true);
    if (status >= 1 && status <= LastPlace)
        showRank(marks.root(), {"event_ranking_first", "event_ranking_plate", "event_ranking_label"}, status);
    for (const auto& [name, meaning] :
         {std::pair("event_settlement", Unsettled), {"evnet_ranking_fail", NoPlace}, {"event_invalid", Void}})
        marks.show(name, status == meaning);
}

} // namespace

std::string layoutPath(const std::string& name) { return "game/json/UI/System/lookbook/lb_event/" + name + ".json"; }

std::function<void()> guarded(std::function<void()> action)
{
    return [action = std::move(action)] {
        // Asked before the sound, so a tap that is dropped is silent too.
        if (!QzUtils::canClick("LBEventCLICK", 500)) return;
        Screen::playButtonEffect();
        action();
    };
}

void writeLine(const LayoutPart& part, const std::string& name, const std::string& text)
{
    if (Label* label = part.write(name, text)) TextHelper::shrinkInto(label, part.find(name)->contentSize());
}

// Unlike writeLine it breaks the text into lines within the placeholder's size. Without that node
// it does nothing.
void writeParagraph(const LayoutPart& part, const std::string& name, const std::string& text)
{
    if (auto* place = part.find<QzLayer>(name))
        TextHelper::wrapInto(UILabelHelper::reloadWrappedLabel(place, text), place->contentSize());
}

void showTier(const LayoutPart& part, int id, const TierNodes& nodes)
{
    const SponsorTemplate* tier = SponsorTemplate::find(id);
    part.show(nodes.picture, tier);
    part.show(nodes.token, tier);
    // An id without a tier ends here, after its picture and token are hidden and before the tier
    // is read.
    if (!tier) return;
    part.showPicture(nodes.picture, tier->Icon);
    PBase::initItemIcon(part.sprite(nodes.token), tier->TokenType1);
    part.write(nodes.amount, std::to_string(tier->TokenNum1));
}

void countDown(const LayoutPart& part, const std::string& name, int endTime)
{
    auto* place = part.find<QzLayer>(name);
    if (!place) return;
    const auto show = [place, endTime](float) {
        // Widened before the subtraction, so that the difference is not worked out in int. The
        // server's clock counts, not the device's.
        const int64_t left = int64_t{endTime} - ScheduleManager::getServerTime();
        UILabelHelper::reloadLabelWithLayerTemplate(place, TextHelper::formatDuring(left));
    };
    show(0);
    // The timer belongs to the node that it writes to, so it needs no stopping by the page.
    place->schedule("timeLeft", show, 1);
}

// Codes that mean nothing are left out, and so is what goes beyond the rules.
void showStyleAndTag(const LayoutPart& part, const std::string& style, const std::string& tag, const ChoiceNodes& nodes)
{
    Node *icons = part.find(nodes.styles), *chips = part.find(nodes.tags);
    auto* pattern = part.find<QzLayer>(nodes.chip);
    if (!icons || !chips || !pattern) return;
    icons->removeAllChildren();
    chips->removeAllChildren();

    for (const std::string& code : StringUtils4Me::split(style, ',')) {
        // The limit compares with the icons already added, so a code that is skipped, or whose
        // icon can't be created, doesn't use up a place.
        if (!isParaString(code) || icons->children().size() == MostStyles) continue;
        QzSprite* icon = QzSprite::create(getParaIconFileByParaType(stringToParaType(code)));
        if (!icon) continue;
        icon->setName(code);
        icons->addChild(icon);
    }
    for (const std::string& name : StringUtils4Me::split(tag, ',')) {
        if (name.empty() || chips->children().size() == MostTags) continue;
        // A tag without a translation is shown as it was written.
        const std::string known = TextHelper::translateEntryByParamName(name);
        writeLine(LayoutPart::copy(pattern, chips), "tag_label", known.empty() ? name : known);
    }
    // Only now are the rows complete: lineUp needs the children's widths, and the label for "none"
    // depends on whether any child was added.
    for (const auto& [container, label] : {std::pair(icons, nodes.noStyle), {chips, nodes.noTag}}) {
        lineUp(container, nodes.direction);
        if (Label* none = part.writeOwnText(label)) none->setVisible(container->children().empty());
    }
}

// The prefix decides what event_name_label means. Without one, the title goes to event_label and
// event_name_label takes the sponsor's name; with one, the prefixed event_name_label takes the
// title. The ranking layer and visit_btn are looked up without the prefix in either case.
void showEventRow(const LayoutPart& row, const std::string& prefix, const LBEventInfo& event, const RowActions& actions)
{
    // Rows without a prefix name the sponsor.
    writeLine(row, prefix + (prefix.empty() ? "event_label" : "event_name_label"), event.title);
    if (prefix.empty()) writeLine(row, "event_name_label", event.name);
    for (const char* name : {"event_end_title_label", "event_participant_title_label", "event_name_title_label"})
        row.writeOwnText(prefix + name);
    countDown(row, prefix + "event_end_time_label", event.endTime);
    row.write(prefix + "event_participant_label", std::to_string(event.attendCount));
    row.show(prefix + "event_attending_icon", event.flagAttend == 1);
    showTier(row, event.rewardsId, {prefix + "item_icon", prefix + "item_s_icon", prefix + "item_num_label"});
    if (Node* marks = row.find("event_ranking_layer")) showPlace(LayoutPart(marks), event.rankStatus);

    // A row without an open action gets no tap on its card.
    if (QzSprite* card = row.sprite(prefix + "event_bg"); card && actions.open) onCellTap(card, guarded(actions.open));
    row.show("visit_btn", event.uid != GameManager::getInstance()->playerData.userCode);
    // The visit action is called unchecked, so a caller whose row has this button must supply one:
    // an empty std::function throws. The button is hidden on the player's own events.
    row.onClick(
        "visit_btn", [visit = actions.visit](Node*, QzTouchEvent&) { visit(); }, true);
}

} // namespace lbevent
