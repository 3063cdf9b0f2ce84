/*
 * Knows a picture's size from the start but uploads its pixels only when name() is first asked for
 * the graphics name. init() parks the image in pending_, name() uploads it and lets it go, and
 * remake() parks another one under the same graphics name. Users form a linked list through the
 * texture, so that remake() can tell each of them.
 */
#include "engine/graphics/Texture.h"

#include "engine/core/Background.h"
#include "engine/core/Scheduler.h"
#include "engine/graphics/DeferredImage.h"
#include "engine/graphics/Renderer.h"

#include <GLES2/gl2.h>

namespace engine {
namespace {

void dropName(unsigned name)
{
    if (Renderer::get().hasContext()) glDeleteTextures(1, &name);
}

} // namespace

// --- who shows a texture ---

void TextureUser::follow(Texture* texture)
{
    // Staying with the same texture must not move the user within the list.
    if (texture == texture_) return;
    if (texture_) {
        (previous_ ? previous_->next_ : texture_->users_) = next_;
        if (next_) next_->previous_ = previous_;
    }
    previous_ = next_ = nullptr;
    if (texture) {
        next_ = texture->users_;
        if (next_) next_->previous_ = this;
        texture->users_ = this;
    }
    // Comes last: letting go of the old texture may destroy it, and the unlinking above still
    // writes to its list.
    texture_ = texture;
}

// --- the texture ---

Texture::~Texture()
{
    if (!name_) return;
    // The last holder may be a worker; graphics names belong to the main thread.
    if (Background::isMainThread())
        dropName(name_);
    else
        Scheduler::get().runOnMainThread([name = name_] { dropName(name); });
}

bool Texture::init(Image* image)
{
    if (const auto* deferred = dynamic_cast<DeferredImage*>(image)) {
        if (!init(deferred->comingWidth(), deferred->comingHeight())) return false;
        premultiplied_ = deferred->comesPremultiplied();
    } else {
        if (!image || !init(image->width(), image->height())) return false;
        premultiplied_ = image->isPremultiplied();
    }
    pending_ = image;
    return true;
}

bool Texture::init(int width, int height)
{
    width_ = width;
    height_ = height;
    return width > 0 && height > 0;
}

unsigned Texture::name()
{
    if (!Renderer::get().hasContext() || (name_ && !pending_)) return name_;
    if (!name_) {
        glGenTextures(1, &name_);
        glBindTexture(GL_TEXTURE_2D, name_);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    }
    // The pixels must be complete before pixels() is read below.
    if (auto* deferred = dynamic_cast<DeferredImage*>(pending_.get())) deferred->finish();
    // After remake() the name exists already and the block above, which binds it, is skipped.
    glBindTexture(GL_TEXTURE_2D, name_);
    // A null pointer reserves the storage without filling it, as for a texture to draw into.
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width_, height_, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 pending_ ? pending_->pixels() : nullptr);
    pending_ = nullptr;
    return name_;
}

void Texture::remake(Image* image)
{
    const Size former = size();
    if (!init(image)) return;
    for (TextureUser* user = users_; user;) {
        // Read before the call, since the user may follow another texture in it.
        TextureUser* next = user->next_;
        user->onTextureRemade(former);
        user = next;
    }
}

void Texture::paste(Image* part, int x, int y)
{
    // Uploads a waiting picture first; done later, that upload would cover the part.
    if (!name()) return;
    glBindTexture(GL_TEXTURE_2D, name_);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, part->width(), part->height(), GL_RGBA, GL_UNSIGNED_BYTE, part->pixels());
}

} // namespace engine
