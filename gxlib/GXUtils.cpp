/*
 * Looks up a node by name and casts it to the wanted kind. The typed lookups go through the plain
 * one, so a null root stays null.
 */
#include "gxlib/GXUtils.h"

#include "framework/nodes/QzLayer.h"
#include "framework/nodes/QzSprite.h"

namespace gxlib {

Node* GXUtils::getSubNode(Node* root, std::string_view name)
{
    if (!root || root->name() == name) return root;
    return root->findByName(name);
}

QzLayer* GXUtils::getSubLayer(Node* root, std::string_view name)
{
    return dynamic_cast<QzLayer*>(getSubNode(root, name));
}

QzSprite* GXUtils::getSubSprite(Node* root, std::string_view name)
{
    return dynamic_cast<QzSprite*>(getSubNode(root, name));
}

} // namespace gxlib
