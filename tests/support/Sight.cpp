/*
 * Works out where a finger can reach things, from the scene tree as it stands. The constructor
 * walks the tree once and gathers the visible nodes, those that listen for touches, and the last
 * dialog; then it sorts the listeners so that the end of the list is the top. spots() and
 * pointOn() rely on that order through freePointOf(), which looks for a point that no later
 * listener swallows. The pointers are plain and nothing is refreshed, so make a new object after
 * the tree has changed.
 */
#include "tests/support/Sight.h"

#include "Classes/game/scene/SceneTable.h"
#include "engine/core/Director.h"
#include "engine/graphics/View.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/lists/QzCellList.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/ZvModalDialog.h"

#include <filesystem>

namespace {

// Only for nodes that are known to convert; look() checks this before it lists a listener.
QzBase& baseOf(const Node* node) { return *QzBase::convertToQzBase(node); }

// A node is within itself, and null is within nothing.
bool isWithin(const Node* node, const Node* around)
{
    while (node && node != around) node = node->parent();
    return node;
}

// The touch area in world coordinates. A custom rectangle counts only if it has a width, otherwise
// the content rectangle does.
Rect areaOf(Node* node)
{
    if (const auto* list = dynamic_cast<QzCellList*>(node)) return node->toWorldTransform().apply(list->getViewRect());
    const Rect custom = baseOf(node).getCustomizeTouchRect();
    if (dynamic_cast<QzScrollLayer*>(node)) return node->parent()->toWorldTransform().apply(custom); // its window stays
    return node->toWorldTransform().apply(custom.width > 0 ? custom : baseOf(node).getContentRectInNode());
}

// Whether a touch at this point would be the node's own. A modal dialog feels only what is outside
// its content, so it doesn't hide its own buttons.
bool feels(Node* node, Vec2 point)
{
    if (dynamic_cast<QzCellList*>(node)) return areaOf(node).contains(point);
    const Touch touch(0, point);
    if (!baseOf(node).containsTouchLocation(touch)) return false;
    if (const auto* dialog = dynamic_cast<ZvModalDialog*>(node))
        return !baseOf(dialog->getContentNode()).containsTouchLocation(touch);
    // A layer further up can cut its children off, so a row that has left its window isn't felt
    // there.
    for (const Node* above = node->parent(); above; above = above->parent())
        if (const auto* layer = dynamic_cast<const QzLayer*>(above); layer && !layer->showsPoint(point)) return false;
    return true;
}

// Small buttons follow a finger only to let go of it.
bool slides(Node* node)
{
    if (dynamic_cast<QzCellList*>(node) || dynamic_cast<QzScrollLayer*>(node)) return true;
    // The shorter side decides: 600 by 200 doesn't slide, 600 by 300 does.
    return baseOf(node).isMoveAble() && std::min(areaOf(node).width, areaOf(node).height) > 250;
}

// What can be moved but is too small to slide counts as tappable even when it isn't clickable.
bool takesTaps(Node* node) { return baseOf(node).isClickAble() || !slides(node); }

} // namespace

Sight::Sight()
{
    if (Scene* scene = Director::get().runningScene()) look(scene);
    // The largest priority number goes first and the smallest last: 0, -5, 0 becomes 0, 0, -5. The
    // sort must be stable, since equal priorities keep their drawing order that way.
    std::ranges::stable_sort(listeners_, std::greater{}, [](Node* node) { return baseOf(node).getTouchPriority(); });
}

// Goes from back to front: children with a negative z-order, the node, its inner node, then the
// other children. An invisible node takes everything below it out of sight.
void Sight::look(Node* node)
{
    if (!node->isVisible()) return;
    for (const Ref<Node>& child : node->children())
        if (child->zOrder() < 0) look(child);
    nodes_.push_back(node);
    if (const QzBase* base = QzBase::convertToQzBase(node); base && base->isEnabled())
        if (base->isClickAble() || base->isMoveAble() || dynamic_cast<QzCellList*>(node)) listeners_.push_back(node);
    if (auto* dialog = dynamic_cast<ZvModalDialog*>(node)) dialog_ = dialog;
    if (node->hasInnerNode()) look(node->innerNode());
    for (const Ref<Node>& child : node->children())
        if (child->zOrder() >= 0) look(child);
}

std::optional<Vec2> Sight::freePointOf(std::size_t listener) const
{
    // Shares of the visible area, the middle first. Those near the edges find a rim that shows
    // when the middle is covered.
    constexpr Vec2 tries[] = {{0.5f, 0.5f},  {0.5f, 0.8f},  {0.5f, 0.2f},   {0.2f, 0.5f},  {0.8f, 0.5f},
                              {0.02f, 0.3f}, {0.98f, 0.7f}, {0.02f, 0.02f}, {0.98f, 0.98f}};
    const Rect area = areaOf(listeners_[listener]);
    const Size screen = View::get().windowSize();
    // Cuts the area to the screen, so an area from -100 to 300 across is tried at 150, not at 100.
    const Vec2 low{std::max(area.left(), 0.f), std::max(area.bottom(), 0.f)};
    const Vec2 size = Vec2{std::min(area.right(), screen.width), std::min(area.top(), screen.height)} - low;
    // Also catches what is wholly off the screen, where the size comes out negative.
    if (size.x < 8 || size.y < 8) return {};
    for (const Vec2 part : tries) {
        const Vec2 point = low + Vec2{size.x * part.x, size.y * part.y};
        const auto hides = [&](Node* above) {
            if (slides(listeners_[listener]) && isWithin(above, listeners_[listener]))
                return false; // it hands drags on
            return baseOf(above).isTouchSwallowsTouches() && feels(above, point);
        };
        // The reversed range stops just before the listener itself: for number 2 of 5 it asks 4
        // and 3.
        if (feels(listeners_[listener], point) &&
            std::none_of(listeners_.rbegin(), listeners_.rend() - listener - 1, hides))
            return point;
    }
    return {};
}

std::vector<Sight::Spot> Sight::spots() const
{
    std::vector<Spot> spots;
    for (std::size_t i = 0; i < listeners_.size(); ++i) {
        Node* node = listeners_[i];
        if (const auto point = freePointOf(i)) spots.push_back({node, *point, takesTaps(node), slides(node)});
    }
    return spots;
}

// Prefers a tappable listener at or below the node. If none has a free point, the node's middle is
// tried, and the topmost listener there must have to do with the node.
std::optional<Vec2> Sight::pointOn(const Node* node) const
{
    for (std::size_t i = 0; i < listeners_.size(); ++i)
        if (isWithin(listeners_[i], node) && takesTaps(listeners_[i]))
            if (const auto point = freePointOf(i)) return point;
    if (std::ranges::find(nodes_, node) == nodes_.end()) return {};
    const Vec2 middle = node->toWorldTransform().apply(Rect({}, node->contentSize())).center();
    if (!Rect({}, View::get().windowSize()).contains(middle)) return {};
    const auto top =
        std::find_if(listeners_.rbegin(), listeners_.rend(), [&](Node* one) { return feels(one, middle); });
    if (top == listeners_.rend() || slides(*top)) return {};
    // Accepts a node that shares a parent with the button on top, such as a label beside it. The
    // dialog and areas 400 or more high are left out, or they would claim whatever lies around
    // them.
    const bool belongsToIt = *top != dialog_ && isWithin(node, (*top)->parent()) && areaOf(*top).height < 400;
    return belongsToIt || isWithin(node, *top) ? std::optional(middle) : std::nullopt;
}

bool Sight::isAtRest() const
{
    const PBase* scene = PBase::getInstance();
    if (!scene || scene->isCovered() || Input::get().touchesBlocked()) return false;
    // With a dialog open the scene's own state isn't asked.
    return dialog_ ? dialog_->isShown() && baseOf(dialog_->getContentNode()).isEnabled() : scene->isEnabled();
}

GameNumber Sight::scene() { return PBase::getInstance() ? PBase::getInstance()->getGameNumber() : GameNumber::None; }

std::string Sight::place() const
{
    std::string name = sceneName(scene());
    if (const auto* events = dynamic_cast<ActivityScene*>(PBase::getInstance()); events && events->currentView())
        name += " " + layoutIn(events->currentView()) + " " + std::to_string(events->currentEvent());
    return dialog_ ? name + ": " + layoutIn(dialog_) : name;
}

// Searches depth first, and a node's own file comes before its children's. "ui/level_in.json"
// gives "level_in".
std::string Sight::layoutIn(const Node* node)
{
    if (const auto* layout = dynamic_cast<const QzLayerJson*>(node))
        return std::filesystem::path(layout->getJsonFileName()).stem();
    for (const Ref<Node>& child : node->children())
        if (std::string found = layoutIn(child); !found.empty()) return found;
    return {};
}
