#include "Classes/game/util/text/TextureClipHelper.h"

#include "engine/core/TaskPool.h"
#include "engine/data/Files.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "engine/nodes/RenderTarget.h"

#include <algorithm>

using namespace engine;

namespace {

// What lies outside the picture is left out.
Ref<Image> cut(const std::string& path, const Rect& part)
{
    const auto whole = Ref<Image>::adopt(new Image), piece = Ref<Image>::adopt(new Image);
    if (!whole->init(path)) return nullptr;
    const auto within = [](float place, int length) { return std::clamp(static_cast<int>(place), 0, length); };
    const int left = within(part.x, whole->width()), right = within(part.x + part.width, whole->width());
    const int bottom = within(part.y, whole->height()), top = within(part.y + part.height, whole->height());
    if (left >= right || bottom >= top || !piece->init(right - left, top - bottom)) return nullptr;
    for (int row = 0; row < piece->height(); ++row)
        std::copy_n(whole->pixel(left, whole->height() - top + row), piece->width() * 4, piece->pixel(0, row));
    return piece;
}

} // namespace

Texture* TextureClipHelper::getTriangleTextureByFile(const std::string& file, const Rect& part)
{
    const Ref<Texture> picture = TextureCache::get().load(file);
    if (!picture) return nullptr;
    // The whole picture is large and not needed again.
    TextureCache::get().remove(file);
    auto* sprite = create<Sprite>(picture.get());
    sprite->setAnchor(0, 0);
    sprite->setPosition(-part.x, -part.y);
    auto* target = create<RenderTarget>(static_cast<int>(part.width), static_cast<int>(part.height));
    if (!target) return nullptr;
    target->begin();
    target->drawNode(sprite);
    target->end();
    return target->texture();
}

void TextureClipHelper::cutInBackground(const std::string& file, const Rect& part, std::function<void(Texture*)> done)
{
    const auto piece = std::make_shared<Ref<Image>>();
    TaskPool::enqueue(
        "cutouts", [piece, part, path = Files::get().fullPath(file)] { *piece = cut(path, part); },
        [piece, done = std::move(done)] { done(create<Texture>(piece->get())); });
}
