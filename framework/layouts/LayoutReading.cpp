/*
 * Reads the small values that layout files share, giving a default where a member is absent, and
 * fits the entries of a vertical list under its top edge.
 */
#include "framework/layouts/LayoutReading.h"

#include "engine/data/Json.h"
#include "framework/lists/QzScrollLayer.h"

std::string layout::fileOf(const Json& json, std::string_view key) { return json.get(key).getText("Path"); }

Color3 layout::colorOf(const Json& json, const std::string& prefix)
{
    const auto part = [&](const char* name) { return static_cast<uint8_t>(json.getInt(prefix + name, 255)); };
    return {part("R"), part("G"), part("B")};
}

int layout::frameOf(const Json& json, std::string_view key)
{
    constexpr int most = 1'000'000;
    return std::clamp(json.getInt(key), -most, most);
}

std::string layout::withEnding(std::string file, std::string_view ending, std::string_view newEnding)
{
    // Only the first match is replaced, wherever it stands; a name without it comes back
    // unchanged.
    const std::size_t place = file.find(ending);
    if (place != std::string::npos) file.replace(place, ending.size(), newEnding);
    return file;
}

void layout::alignFirstEntry(Node* list)
{
    const auto* scroll = dynamic_cast<QzScrollLayer*>(list);
    if (!scroll || scroll->isHorizontal() || list->children().empty()) return;
    const Node* first = list->children().front();
    // Upper edge of the entry in the list: y 90, height 40 and anchor 0.5 give 110, which in a
    // list 100 high moves all entries down by 10.
    const float top = first->y() + first->contentSize().height * (1 - first->anchor().y);
    const float overflow = top - list->contentSize().height;
    if (overflow <= 0) return;
    for (const Ref<Node>& child : list->children()) {
        child->setY(child->y() - overflow);
        if (QzBase* base = QzBase::convertToQzBase(child)) base->saveCurrentPosition();
    }
}
