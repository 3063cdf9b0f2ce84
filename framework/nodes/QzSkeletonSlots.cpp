/*
 * Fades single slots, changes their pictures and works out where a slot's picture sits. Fades wait
 * in fades_ until stepFades() moves them on, writes the new alpha and drops the finished ones.
 * Attachment pictures are written into the atlas page itself, so whatever else draws that region
 * changes too.
 */
#include "framework/nodes/QzSkeletonAnimation.h"

#include "engine/graphics/Image.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// --- fading ---

void QzSkeletonAnimation::slotFadeTo(const std::string& slot, float duration, uint8_t opacity)
{
    // Past this test the duration is positive, so the division below is defined.
    if (data()->slot(slot) < 0 || duration <= 0 || opacity == getSlotOpacity(slot)) return;
    // The old fade goes first, so that a slot has at most one and two rates never pull at the same
    // alpha.
    stopSlotFadeTo(slot);
    const float target = opacity / 255.f;
    // From alpha 1 to opacity 51 in 2 seconds: the target is 0.2 and the rate (0.2 - 1) / 2 = -0.4
    // per second.
    fades_.push_back({slot, (target - slotAlpha(slot)) / duration, target});
}

void QzSkeletonAnimation::stopSlotFadeTo(const std::string& slot)
{
    std::erase_if(fades_, [&](const Fade& fade) { return fade.slot == slot; });
}

void QzSkeletonAnimation::stepFades(float elapsed)
{
    std::erase_if(fades_, [&](const Fade& fade) {
        const float alpha = slotAlpha(fade.slot) + fade.perSecond * elapsed;
        // The sign of the rate tells which side of the target counts as arrived. With alpha 0.3,
        // rate -0.4 and 0.5 seconds the result is 0.1, past the target 0.2, so exactly 0.2 is set.
        const bool done = fade.perSecond > 0 ? alpha >= fade.target : alpha <= fade.target;
        setSlotAlpha(fade.slot, done ? fade.target : alpha);
        return done;
    });
}

// --- other pictures ---

bool QzSkeletonAnimation::setSlotTexture(const std::string& slot, const std::string& file, bool flipped)
{
    Ref<Texture> texture = SkeletonAtlas::registeredPage(file);
    if (!texture) texture = TextureCache::get().load(file);
    return setSlotTexture(slot, texture.get(), flipped);
}

bool QzSkeletonAnimation::setSlotAttachmentTexture(const std::string& slot, const std::string& name, const Image* image)
{
    const skeleton::Attachment* picture = attachment(slot, name);
    const SkeletonAtlas::Region* region = picture ? data()->atlas()->find(picture->region) : nullptr;
    if (!region || !region->page) return false;
    const int width = static_cast<int>(region->rect.width), height = static_cast<int>(region->rect.height);
    // A larger image is accepted and cut: of 100x80 pixels, a 64x64 region takes the first 64
    // pixels of the first 64 rows. A null image clears the region to zero bytes.
    if (image && (image->width() < width || image->height() < height)) return false;

    Image* part = create<Image>(width, height);
    const std::size_t rowBytes = static_cast<std::size_t>(width) * 4;
    for (int y = 0; y < height; ++y) {
        if (image)
            std::copy_n(image->pixels() + static_cast<std::size_t>(y) * image->width() * 4, rowBytes,
                        part->pixel(0, y));
        else
            std::fill_n(part->pixel(0, y), rowBytes, 0);
    }
    region->page->paste(part, static_cast<int>(region->rect.x), static_cast<int>(region->rect.y));
    return true;
}

bool QzSkeletonAnimation::setSlotAttachmentTexture(const std::string& slot, const std::string& name,
                                                   const std::string& file)
{
    const Image* image = create<Image>(file);
    // The null test matters, because a null image passed on would blank the region instead of
    // failing.
    return image && setSlotAttachmentTexture(slot, name, image);
}

// --- places ---

std::string QzSkeletonAnimation::boneOfSlot(const std::string& slot) const
{
    const int index = data()->slot(slot);
    return index < 0 ? std::string() : data()->model().bones[data()->model().slots[index].bone].name;
}

std::optional<QzSkeletonAnimation::SlotInfo> QzSkeletonAnimation::getSlotInfo(const std::string& slot) const
{
    const skeleton::Attachment* picture = attachment(slot);
    if (!picture) return {};
    const float angle = picture->rotation * std::numbers::pi_v<float> / 180, c = std::cos(angle), s = std::sin(angle);
    const Vec2 at = picture->position;
    const std::string name = boneOfSlot(slot);
    // A root bone has a negative parent index; nothing is then taken off its rotation.
    const int above = data()->model().bones[data()->bone(name)].parent;
    const float aboveRotation = above < 0 ? 0 : bone(data()->model().bones[above].name)->rotation;
    // The anchor is the bone's place within the picture: the negated offset, turned back by the
    // picture's rotation, divided by the scaled size and counted from the middle. Unrotated at
    // (10, 0) with width 40 and scale 1, x is -10 / 40 + 0.5 = 0.25 and y is 0.5.
    return SlotInfo{
        .anchor = {(-at.x * c - at.y * s) / (picture->size.width * picture->scale.x) + 0.5f,
                   (at.x * s - at.y * c) / (picture->size.height * picture->scale.y) + 0.5f},
        .position = position() + getSlotPosition(slot),
        .size = picture->size,
        .rotation = bone(name)->rotation - aboveRotation,
    };
}
