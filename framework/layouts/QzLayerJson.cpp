/*
 * Holds what the two layout formats have in common: choosing the class for a file, parsing it, the
 * list of named nodes and the making of plain nodes. create and initFromJsonFile both parse the
 * file and hand it to the virtual initFromJson, whose base version empties the layout before a
 * subclass fills it. The list keeps plain pointers beside the tree that holds the nodes, so
 * whoever takes a node out of the tree has to update its entry too.
 */
#include "framework/layouts/QzLayerJson.h"

#include "engine/core/Log.h"
#include "engine/nodes/Particles.h"
#include "framework/layouts/QzLayerJson1x.h"
#include "framework/layouts/QzLayerJson2x.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSkeletonAnimation.h"

#include <algorithm>

QzLayerJson* QzLayerJson::create(const std::string& file)
{
    const std::unique_ptr<Json> root = readJsonFromFile(file);
    if (!root) return nullptr;
    QzLayerJson* layout = isJson1x(root.get()) ? static_cast<QzLayerJson*>(engine::create<QzLayerJson1x>())
                                               : engine::create<QzLayerJson2x>();
    return layout->initFromJson(root.get(), file) ? layout : nullptr;
}

Bytes QzLayerJson::readJsonFileData(const std::string& file) { return Files::get().read(file); }

std::unique_ptr<Json> QzLayerJson::readJsonFromFile(const std::string& file)
{
    const Bytes bytes = readJsonFileData(file);
    std::unique_ptr<Json> root = Json::parse({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    if (!root) Log::write(Log::Error, "layout", (bytes.empty() ? "missing: " : "not readable: ") + file);
    return root;
}

// --- nodes by name ---

int QzLayerJson::getSubNodeIndexByKey(std::string_view name) const
{
    const auto found = std::ranges::find(nodes_, name, &Entry::name);
    return found == nodes_.end() ? -1 : static_cast<int>(found - nodes_.begin());
}

const std::string* QzLayerJson::getSubKeyByNode(const Node* node) const
{
    const auto found = std::ranges::find(nodes_, node, &Entry::node);
    return found == nodes_.end() ? nullptr : &found->name;
}

Node* QzLayerJson::getSubNodeByIndex(int index) const
{
    // The -1 of an unknown name ends up here and gives null, so a lookup by name can be passed
    // straight on.
    return index < 0 || index >= getSubNodeCount() ? nullptr : nodes_[index].node;
}

QzSkeletonAnimation* QzLayerJson::getSubSkeleton(std::string_view name) const
{
    // Stands here and not in the header, because the cast needs the complete class.
    return getSub<QzSkeletonAnimation>(name);
}
QzScrollLayer* QzLayerJson::getSubScrollLayer(std::string_view name) const { return getSub<QzScrollLayer>(name); }
Particles* QzLayerJson::getSubParticle(std::string_view name) const { return getSub<Particles>(name); }

void QzLayerJson::setSubNode(const std::string& name, Node* node)
{
    const int index = getSubNodeIndexByKey(name);
    if (index < 0) return addSubNode(name, node);
    nodes_[index].node = node;
}

void QzLayerJson::replaceSubNode(const std::string& name, Node* node, bool copyProperties)
{
    const int index = getSubNodeIndexByKey(name);
    Node* old = getSubNodeByIndex(index);
    if (!old || old == node) return;
    node->setName(old->name());
    if (copyProperties) {
        node->setPosition(old->position());
        node->setScale(old->scale());
        node->setRotation(old->rotation());
        node->setOpacity(old->opacity());
        node->setColor(old->color());
    }
    // The old node must still be in the tree. Its parent, order and tag are read before it is
    // removed, and only then does its entry turn to the new node.
    old->parent()->addChild(node, old->zOrder(), old->tag());
    old->removeFromParent();
    nodes_[index].node = node;
}

void QzLayerJson::removeSubNode(const std::string& name, bool cleanup)
{
    const int index = getSubNodeIndexByKey(name);
    if (index < 0) return;
    nodes_[index].node->removeFromParent(cleanup);
    // Later entries move up by one: after removing entry 2, the former entry 6 is number 5, and
    // indexes kept from before are out of date.
    nodes_.erase(nodes_.begin() + index);
}

QzBase* QzLayerJson::setSubNodeOnClick(const std::string& name, TouchCallback onClick, int effectType,
                                       int touchPriority, bool swallowsTouches)
{
    QzBase* base = getSubBase(name);
    if (!base) return nullptr;
    base->setOnClick(std::move(onClick));
    if (effectType == 0) base->noClickMoveEffect();
    if (effectType == 1) base->defaultClickMoveEffect();
    base->setTouchSwallowsTouches(swallowsTouches);
    base->setTouchPriority(touchPriority);
    return base;
}

// --- building ---

bool QzLayerJson::initFromJsonFile(const std::string& file)
{
    // Shared by all layouts, because each nested one is an object of its own. If a contains b and
    // b names a again, the list holds a and b when the second a arrives, and that one is refused.
    static std::vector<std::string> unfinished; // each is nested in the one before
    if (std::ranges::count(unfinished, file) > 0) {
        Log::write(Log::Error, "layout", "nested in itself: " + file);
        return false;
    }
    unfinished.push_back(file);
    const std::unique_ptr<Json> root = readJsonFromFile(file);
    const bool isFilled = root && initFromJson(root.get(), file);
    // Leaves the list after a failure too, so that the file can be tried again.
    unfinished.pop_back();
    return isFilled;
}

bool QzLayerJson::initFromJson(const Json*, const std::string& file)
{
    fileName_ = file;
    removeAllChildren();
    nodes_.clear();
    return true;
}

Node* QzLayerJson::createJsonNodeByType(const std::string&, JsonNodeType type, const std::string& file,
                                        const std::string& atlasFile, bool horizontal)
{
    // File and atlas matter to skeletons only, the direction to the scrolling kinds. Kinds without
    // a case, such as particles, give null and are left to a subclass.
    switch (type) {
    case JsonNodeType::Layer:
        return engine::create<QzLayer>();
    case JsonNodeType::Sprite:
        return QzSprite::create();
    case JsonNodeType::Button:
        return QzButton::create();
    case JsonNodeType::Label:
    case JsonNodeType::BitmapFontLabel:
        return engine::create<engine::Label>();
    case JsonNodeType::Skeleton:
        return QzSkeletonAnimation::createWithFile(file, atlasFile);
    case JsonNodeType::ScrollView:
    case JsonNodeType::ListView:
    case JsonNodeType::PageView:
        return QzScrollLayer::create(horizontal);
    default:
        return nullptr;
    }
}
