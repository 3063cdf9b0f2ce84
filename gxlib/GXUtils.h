#pragma once

#include <string_view>

namespace engine {
class Node;
}
class QzLayer;
class QzSprite;

// Finds the parts of a copied layout: a node itself, then its children in their order, each with all below it. Null for
// an unknown name or another kind of node.
namespace gxlib::GXUtils {

engine::Node* getSubNode(engine::Node* root, std::string_view name);
QzLayer* getSubLayer(engine::Node* root, std::string_view name);
QzSprite* getSubSprite(engine::Node* root, std::string_view name);

} // namespace gxlib::GXUtils
