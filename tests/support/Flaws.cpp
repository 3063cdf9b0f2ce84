/*
 * Walks the visible nodes below a scene and gathers what is wrong with them in a few words each.
 * The walk hands down whether a node lies in something that moves, because a button there may
 * rightly be off the screen for now. Lines from the log are added at the end. The words are kept
 * in a set, so the same flaw on many nodes is told once and the result is sorted.
 */
#include "tests/support/Flaws.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/View.h"
#include "engine/nodes/Clipping.h"
#include "engine/text/Label.h"
#include "framework/lists/QzCellList.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSprite.h"

#include <set>

namespace {

using Flaws = std::set<std::string>;

std::string nameOf(const Node* node)
{
    if (!node) return "the scene";
    // Climbs until a name is found: a nameless node in a nameless node in "shop" becomes "a part
    // of a part of shop".
    return node->name().empty() ? "a part of " + nameOf(node->parent()) : node->name();
}

bool isMissing(const std::string& picture)
{
    // A picture in the frame cache needs no file of its own, so the cache is asked first.
    if (picture.empty() || SpriteFrameCache::get().find(picture)) return false;
    Files& files = Files::get();
    // This one name counts as missing even if there is such a file. Others are present if they or
    // their WebP form are found.
    return picture == "default.png" ||
           (files.fullPath(picture).empty() && files.fullPath(Files::asWebp(picture)).empty());
}

bool hasGap(const std::string& text)
{
    for (auto at = text.find('<'); at != std::string::npos; at = text.find('<', at + 1)) {
        const auto end = text.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_", at + 1);
        // At least one character has to stand between the brackets, all of them small letters,
        // digits or underscores. So "<name>" is a gap, while "<>", "<Name>" and "a < b" are not.
        if (end != std::string::npos && end > at + 1 && text[end] == '>') return true;
    }
    return false;
}

// Even what shrinks to fit stays larger than this. Far smaller letters belong to what has just begun to grow.
bool isTooSmall(const Label& label)
{
    constexpr float SmallestLetters = 16, Growing = 2;
    const float size =
        label.trueType().file.empty() ? label.systemFontSize() : static_cast<float>(label.trueType().size);
    const auto toWorld = label.toWorldTransform();
    // Measured in the world, so the scales of all parents count. Letters of size 24 at half scale
    // are 12 high and too small; at a twentieth they are 1.2 and pass as growing.
    const float height = toWorld.apply(Vec2{}).distance(toWorld.apply(Vec2{0, size}));
    return !label.text().empty() && height > Growing && height < SmallestLetters;
}

// What lies on it can be brought into view.
bool moves(Node* node)
{
    const QzBase* base = QzBase::convertToQzBase(node);
    return (base && base->isMoveAble()) || dynamic_cast<QzScrollLayer*>(node) || dynamic_cast<QzCellList*>(node) ||
           dynamic_cast<ClippingNode*>(node);
}

// Its rim may be cut, but not the middle that a finger aims at.
bool isOutOfReach(Node* node)
{
    const QzBase* button = QzBase::convertToQzBase(node);
    // A node with running actions may still be on its way to its place, so it isn't judged yet.
    if (!button || !button->hasOnClick() || !button->isEnabled() || node->runningActionCount() > 0) return false;
    const Rect place = node->toWorldTransform().apply(Rect({}, node->contentSize()));
    const Size screen = View::get().visibleSize();
    if (place.width >= screen.width || place.height >= screen.height) return false; // a backdrop
    // The middle half of the button has to be on the screen in both directions. If it is 100 wide,
    // its centre may come as near as 25 to the edge.
    const Vec2 middle = place.center(), reach{place.width / 4, place.height / 4};
    return middle.x < reach.x || middle.y < reach.y || middle.x + reach.x > screen.width ||
           middle.y + reach.y > screen.height;
}

void inspect(Node* node, bool movable, Flaws& flaws)
{
    // What is hidden hides its children too, so the walk ends here for the whole branch.
    if (!node->isVisible()) return;
    if (const auto* sprite = dynamic_cast<QzSprite*>(node); sprite && isMissing(sprite->getSpriteFileName()))
        flaws.insert("no picture: " + sprite->getSpriteFileName());
    if (const auto* label = dynamic_cast<HasText*>(node); label && hasGap(label->text()))
        flaws.insert("not filled in: " + label->text());
    if (const auto* label = dynamic_cast<Label*>(node); label && isTooSmall(*label))
        flaws.insert("too small to read: " + label->text());
    // The flag is a copy, so it holds for what lies below this node but not for its siblings.
    movable = movable || moves(node);
    if (!movable && isOutOfReach(node)) flaws.insert("outside the screen: " + nameOf(node));
    for (const Ref<Node>& child : node->children()) inspect(child, movable, flaws);
}

} // namespace

std::vector<std::string> flawsOf(Node* scene)
{
    Flaws flaws;
    // Without a scene the log is still read.
    if (scene) inspect(scene, false, flaws);
    // These leave nothing on stage.
    for (const Log::Line& line : Log::recent())
        if (line.text.starts_with("no picture: ") || line.text.starts_with("no text: ")) flaws.insert(line.text);
    return {flaws.begin(), flaws.end()};
}
