#pragma once

#include "Classes/common/widgets/LayoutPart.h"

#include <functional>
#include <string>

struct LBEventInfo;

// What the pages and dialogs of the lookbook's events show alike.
namespace lbevent {

std::string layoutPath(const std::string& name);
// The action with the sound of a button, unless any such action has run within half a second.
std::function<void()> guarded(std::function<void()> action);

// What a player has typed, as it is. It shrinks until it fits its placeholder.
void writeLine(const LayoutPart& part, const std::string& name, const std::string& text);
void writeParagraph(const LayoutPart& part, const std::string& name, const std::string& text);

// The time that is left until then, as long as it is in sight.
void countDown(const LayoutPart& part, const std::string& name, int endTime);

// A tier's picture and its price. One that the table lacks shows neither.
struct TierNodes {
    std::string picture = "item_icon", token = "item_s_icon", amount = "item_num_label";
};
void showTier(const LayoutPart& part, int tier, const TierNodes& nodes = {});

// Icons and chips in rows that begin in the middle of their containers. It may be repeated.
struct ChoiceNodes {
    const char *styles = "style_icon", *tags = "tag_icon";
    const char* chip;            // the pattern of a tag
    const char *noStyle, *noTag; // labels
    float direction = 1;         // -1: the rows grow to the left
};
void showStyleAndTag(const LayoutPart& part, const std::string& style, const std::string& tag,
                     const ChoiceNodes& nodes);

// A row of a list, as far as it has the nodes; their names begin with the prefix.
struct RowActions {
    std::function<void()> open, visit;
};
void showEventRow(const LayoutPart& row, const std::string& prefix, const LBEventInfo& event,
                  const RowActions& actions);

} // namespace lbevent
