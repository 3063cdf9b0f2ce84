/*
 * Draws nodes into a texture through a frame buffer. begin() makes the frame buffer at its first
 * call with a graphics context and pushes it onto the renderer's targets, drawNode() visits nodes
 * into it, and end() pops it, so each begin() needs its end(). A child sprite shows the texture,
 * flipped to stand upright.
 */
#include "engine/nodes/RenderTarget.h"

#include "engine/graphics/Renderer.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

namespace engine {

RenderTarget::~RenderTarget()
{
    // Both buffers are made together, so one test covers them. Their names mean nothing once the
    // context is gone.
    if (!frameBuffer_ || !Renderer::get().hasContext()) return;
    glDeleteFramebuffers(1, &frameBuffer_);
    glDeleteRenderbuffers(1, &stencilBuffer_);
}

bool RenderTarget::init(int width, int height)
{
    Texture* texture = create<Texture>(width, height);
    if (!texture) return false;
    sprite_ = create<Sprite>(texture);
    sprite_->setFlippedY(true);
    // The sprite is anchored at its middle; half the size puts its lower left corner at the
    // target's origin.
    sprite_->setPosition(texture->size().width / 2, texture->size().height / 2);
    setContentSize(texture->size());
    setAnchor(0.5f, 0.5f);
    setCascadesOpacity(true);
    setCascadesColor(true);
    addChild(sprite_);
    return true;
}

void RenderTarget::makeFrameBuffer()
{
    const int width = texture()->pixelWidth(), height = texture()->pixelHeight();
    glGenRenderbuffers(1, &stencilBuffer_);
    glBindRenderbuffer(GL_RENDERBUFFER, stencilBuffer_);
    // One storage serves depth and stencil and is attached twice below, as OpenGL ES 2 has no
    // joint attachment point. Its size must equal the texture's in pixels, or the frame buffer is
    // incomplete.
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8_OES, width, height);
    glGenFramebuffers(1, &frameBuffer_);
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture()->name(), 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, stencilBuffer_);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, stencilBuffer_);
}

void RenderTarget::begin(Color4 clear)
{
    Renderer& renderer = Renderer::get();
    if (renderer.hasContext() && !frameBuffer_) makeFrameBuffer();
    renderer.pushTarget({frameBuffer_, texture()->size(), Rect({}, texture()->size())});
    renderer.clear(clear);
}

void RenderTarget::drawNode(Node* node)
{
    // Starts from the identity transform, so the node's ancestors don't count.
    node->visit(Renderer::get(), {}, true);
    // Its place on stage is another one.
    node->markMoved();
    Renderer::get().flush();
}

void RenderTarget::end() { Renderer::get().popTarget(); }

// Null until a begin() with a context has made the frame buffer. The image is measured in pixels,
// the pushed target in the texture's own size.
Image* RenderTarget::readBack() const
{
    if (!frameBuffer_) return nullptr;
    Image* image = create<Image>(texture()->pixelWidth(), texture()->pixelHeight());
    Renderer& renderer = Renderer::get();
    renderer.pushTarget({frameBuffer_, texture()->size(), Rect({}, texture()->size())});
    renderer.read(image);
    renderer.popTarget();
    return image;
}

} // namespace engine
