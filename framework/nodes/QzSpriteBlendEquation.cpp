/*
 * Draws a sprite and its children with the chosen blend equation, then sets Add again so that
 * nodes drawn later aren't affected.
 */
#include "framework/nodes/QzSpriteBlendEquation.h"

#include "engine/graphics/Renderer.h"

QzSpriteBlendEquation* QzSpriteBlendEquation::create(const std::string& file)
{
    auto* sprite = engine::create<QzSpriteBlendEquation>();
    sprite->initWithFile(file);
    return sprite;
}

void QzSpriteBlendEquation::visit(Renderer& renderer, const Transform& parentToWorld, bool parentMoved)
{
    if (mode_ == Add) return QzSprite::visit(renderer, parentToWorld, parentMoved);
    renderer.setBlendEquation(mode_);
    QzSprite::visit(renderer, parentToWorld, parentMoved);
    renderer.setBlendEquation(Add);
}
