/*
 * Draws a node's children through a mask made by another node, the stencil. The stencil is not
 * among the children, so every step of entering, leaving and cleaning up is passed on to it by
 * hand.
 */
#include "engine/nodes/Clipping.h"

#include "engine/graphics/Renderer.h"

namespace engine {

bool ClippingNode::init(Node* stencil)
{
    setStencil(stencil);
    return true;
}

void ClippingNode::setStencil(Node* stencil)
{
    // The old stencil must leave before it is let go, and the new one enters only if this node is
    // running already.
    if (stencil_ && stencil_->isRunning()) {
        stencil_->onLeaving();
        stencil_->onLeave();
    }
    stencil_ = stencil;
    if (!stencil_ || !isRunning()) return;
    stencil_->onEnter();
    stencil_->onEntered();
}

void ClippingNode::onEnter()
{
    Node::onEnter();
    if (stencil_) stencil_->onEnter();
}

void ClippingNode::onEntered()
{
    Node::onEntered();
    if (stencil_) stencil_->onEntered();
}

void ClippingNode::onLeaving()
{
    Node::onLeaving();
    if (stencil_) stencil_->onLeaving();
}

void ClippingNode::onLeave()
{
    Node::onLeave();
    if (stencil_) stencil_->onLeave();
}

void ClippingNode::cleanup()
{
    Node::cleanup();
    if (stencil_) stencil_->cleanup();
}

void ClippingNode::visit(Renderer& renderer, const Transform& parentToWorld, bool parentMoved)
{
    if (!isVisible()) return;
    // Nothing is inside a stencil that isn't there, everything is outside of it.
    if (!stencil_ || !stencil_->isVisible()) {
        if (inverted_) Node::visit(renderer, parentToWorld, parentMoved);
        return;
    }
    bool moved;
    // Node::visit() is not called on this path, so the transform is brought up to date here.
    const Transform toWorld = updateWorldTransform(parentToWorld, parentMoved, moved);
    // The order matters: what is drawn before useStencil() forms the mask, what follows is clipped
    // by it until endStencil().
    renderer.beginStencil(threshold_, inverted_);
    stencil_->visit(renderer, toWorld, moved);
    renderer.useStencil();
    visitChildren(renderer, toWorld, moved, true);
    draw(renderer, toWorld, moved);
    visitChildren(renderer, toWorld, moved, false);
    renderer.endStencil();
}

} // namespace engine
