#include "Classes/game/util/text/TextureClipHelper.h"

#include "engine/graphics/Texture.h"
#include "engine/nodes/RenderTarget.h"

using namespace engine;

Texture* TextureClipHelper::getTriangleTextureByFile(const std::string& file, const Rect& part)
{
    const Ref<Texture> picture = TextureCache::get().load(file);
    if (!picture) return nullptr;
    // The whole picture is large and not needed again.
    TextureCache::get().remove(file);
    return getTriangleTexture(picture, part);
}

Texture* TextureClipHelper::getTriangleTexture(Texture* picture, const Rect& part)
{
    auto* sprite = create<Sprite>(picture);
    sprite->setAnchor(0, 0);
    sprite->setPosition(-part.x, -part.y);
    auto* target = create<RenderTarget>(static_cast<int>(part.width), static_cast<int>(part.height));
    if (!target) return nullptr;
    target->begin();
    target->drawNode(sprite);
    target->end();
    return target->texture();
}
