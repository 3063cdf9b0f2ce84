/*
 * Collects quads and triangles in one list of vertices and one of indices, and sends them as a
 * single indexed call when the texture, blending or shader changes. The setters, pushes and pops
 * flush first, so that what was collected before them is still drawn under the old state. A stack
 * holds target, scissor and stencil depth, with the window at its bottom; applyState() and
 * applyStencil() bring OpenGL in line with its top. Pushes and pops must pair up within a frame,
 * since beginFrame() starts the stack anew.
 */
#include "engine/graphics/Renderer.h"

#include "engine/graphics/Letterbox.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/View.h"

#include <GLES2/gl2.h>

namespace engine {
namespace {

// Indices have 16 bits and reach vertices 0 to 65535.
constexpr std::size_t MaxVertices = 65536;
constexpr int MaxStencils = 8;

// A single white pixel, for what has no picture.
Texture* white()
{
    static const Ref<Texture> texture = [] {
        Image* image = create<Image>(1, 1);
        std::fill_n(image->pixels(), 4, static_cast<unsigned char>(255));
        return Ref<Texture>(create<Texture>(image));
    }();
    return texture;
}

// The view is asked again at each beginFrame(), so a new frame size holds from the next frame on.
Renderer::Target window()
{
    const View& view = View::get();
    return {0, view.frameSize(), {{}, view.designSize()}};
}

// Where a target begins in its frame buffer.
std::pair<GLint, GLint> originOf(const Renderer::Target& target)
{
    const Vec2 origin = target.frameBuffer == 0 ? Letterbox::bars() : Vec2();
    return {static_cast<GLint>(origin.x), static_cast<GLint>(origin.y)};
}

} // namespace

Renderer& Renderer::get()
{
    static Renderer& renderer = *new Renderer; // lives as long as the process
    return renderer;
}

Renderer::Renderer()
{
    vertices_.reserve(MaxVertices);
    // A quad has six indices to four vertices, hence three halves.
    indices_.reserve(MaxVertices * 3 / 2);
    states_.push_back({window(), {}, 0});
}

void Renderer::prepare(Texture* texture, BlendFunc blend, ShaderState* shader, int vertexCount)
{
    // A batch also ends when the new vertices don't fit: 65533 and 4 more would pass 65536. This
    // has to happen before they are added, since flush() empties the lists.
    if (texture == texture_.get() && blend == blend_ && shader == shader_.get() &&
        vertices_.size() + vertexCount <= MaxVertices)
        return;
    flush();
    texture_ = texture;
    blend_ = blend;
    shader_ = shader;
}

void Renderer::quad(const Vertex* vertices, Texture* texture, BlendFunc blend, ShaderState* shader)
{
    prepare(texture, blend, shader, 4);
    // Taken after prepare(), which may have emptied the list. The two triangles share the edge
    // from lower right to upper left.
    const auto first = static_cast<uint16_t>(vertices_.size());
    vertices_.insert(vertices_.end(), vertices, vertices + 4);
    const uint16_t indices[] = {first,
                                static_cast<uint16_t>(first + 1),
                                static_cast<uint16_t>(first + 2),
                                static_cast<uint16_t>(first + 2),
                                static_cast<uint16_t>(first + 1),
                                static_cast<uint16_t>(first + 3)};
    indices_.insert(indices_.end(), indices, indices + 6);
}

void Renderer::triangles(const Vertex* vertices, int vertexCount, const uint16_t* indices, int indexCount,
                         Texture* texture, BlendFunc blend, ShaderState* shader)
{
    prepare(texture, blend, shader, vertexCount);
    const std::size_t first = vertices_.size();
    vertices_.insert(vertices_.end(), vertices, vertices + vertexCount);
    // The caller's indices count from its own first vertex: after 100 collected vertices, its
    // index 2 becomes 102.
    for (int i = 0; i < indexCount; ++i) indices_.push_back(static_cast<uint16_t>(first + indices[i]));
}

void Renderer::run(const std::function<void()>& step)
{
    // What was collected earlier must lie beneath what the step draws. The step itself runs even
    // when nothing is sent to the graphics card.
    flush();
    step();
}

void Renderer::flush()
{
    if (!indices_.empty()) {
        ++drawCalls_;
        drawnVertices_ += static_cast<int>(vertices_.size());
        // Counted above in either case, so the numbers are the same without a context.
        if (draws()) send();
        vertices_.clear();
        indices_.clear();
    }
    texture_ = nullptr;
    shader_ = nullptr;
}

void Renderer::send()
{
    // Maps the target's part of the world to -1 to 1 on both axes. With x from 0 and a width of
    // 800, 0 becomes -1, 400 becomes 0 and 800 becomes 1.
    const Target& target = state().target;
    const Transform projection{2 / target.world.width,
                               0,
                               0,
                               2 / target.world.height,
                               -1 - 2 * target.world.x / target.world.width,
                               -1 - 2 * target.world.y / target.world.height};
    Texture* texture = texture_ ? texture_.get() : white();
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, texture->name());
    // While a stencil is being marked, the alpha test takes the place of the batch's own shader.
    if (alphaThreshold_) {
        ShaderProgram* program = ShaderProgram::alphaTest();
        if (!program->use(projection)) return;
        glUniform1f(program->location("u_threshold"), *alphaThreshold_);
    } else {
        ShaderProgram* program = shader_ ? shader_->program() : ShaderProgram::standard();
        if (!program->use(projection)) return;
        // Uniforms go to the program in use, so this must follow use(). It may leave another
        // texture unit active, which is why unit 0 is chosen anew for each batch.
        if (shader_) shader_->apply();
    }
    glEnable(GL_BLEND);
    glBlendFunc(blend_.source, blend_.destination);

    const auto* start = reinterpret_cast<const char*>(vertices_.data());
    // With no buffer bound, the pointers below are addresses in vertices_, which must stay
    // unchanged until the draw call returns.
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    for (unsigned attribute : {0u, 1u, 2u}) glEnableVertexAttribArray(attribute);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), start + offsetof(Vertex, position));
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), start + offsetof(Vertex, color));
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), start + offsetof(Vertex, texture));
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(indices_.size()), GL_UNSIGNED_SHORT, indices_.data());
}

// --- scissor ---

void Renderer::setScissor(std::optional<Rect> box)
{
    flush();
    states_.back().scissor = box;
    applyState();
}

void Renderer::pushClip(const Rect& world)
{
    const Target& target = state().target;
    // Pixels per unit of world space: a target 1600 pixels wide that shows 800 units has a factor
    // of 2, so x = 100 lies at pixel 200.
    const float x = target.pixels.width / target.world.width, y = target.pixels.height / target.world.height;
    Rect box{(world.x - target.world.x) * x, (world.y - target.world.y) * y, world.width * x, world.height * y};
    // The former box is kept uncut, so that popClip() can restore it exactly.
    clips_.push_back(state().scissor);
    if (state().scissor) box = box.intersection(*state().scissor);
    setScissor(box);
}

void Renderer::popClip()
{
    // Needs a matching pushClip() on the same target, since the box goes to the top state.
    const std::optional<Rect> former = clips_.back();
    clips_.pop_back();
    setScissor(former);
}

// --- stencil: each level of nesting owns one bit ---

void Renderer::beginStencil(float alphaThreshold, bool inverted)
{
    flush();
    const int level = states_.back().stencils++;
    // Set after the flush, so that earlier drawings aren't tested. At 1 it stays unset and whole
    // rectangles are marked.
    if (alphaThreshold < 1) alphaThreshold_ = alphaThreshold;
    if (!draws()) return;
    // Level 0 owns bit 1, level 2 owns bit 4. Beyond eight levels the bit is 0 and nothing is
    // marked.
    const int bit = level < MaxStencils ? 1 << level : 0;
    glEnable(GL_STENCIL_TEST);
    glStencilMask(bit);
    glClearStencil(inverted ? bit : 0);
    // Clearing obeys the mask, so the marks of the outer levels survive.
    glClear(GL_STENCIL_BUFFER_BIT);
    // The test always fails, so no colour is written, but failing puts the reference value into
    // this level's bit: 1 normally, 0 when inverted.
    glStencilFunc(GL_NEVER, inverted ? 0 : bit, bit);
    glStencilOp(GL_REPLACE, GL_KEEP, GL_KEEP);
}

void Renderer::useStencil()
{
    // The marking shapes must be sent while the threshold still holds; only then is it dropped.
    flush();
    alphaThreshold_.reset();
    applyStencil();
}

void Renderer::endStencil()
{
    flush();
    --states_.back().stencils;
    applyStencil();
}

void Renderer::applyStencil()
{
    if (!draws()) return;
    const int levels = std::min(state().stencils, MaxStencils);
    if (levels == 0) return glDisable(GL_STENCIL_TEST);
    // Three levels give 7: a pixel shows only where all three bits are set. The mask of 0 keeps
    // the drawings from changing the marks.
    const int bits = (1 << levels) - 1;
    glEnable(GL_STENCIL_TEST);
    glStencilMask(0);
    glStencilFunc(GL_EQUAL, bits, bits);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
}

// --- targets and frames ---

void Renderer::pushTarget(const Target& target)
{
    flush();
    // Starts without scissor or stencil, so the clipping of the outer target doesn't cut into this
    // one. popTarget() brings it back.
    states_.push_back({target, {}, 0});
    applyState();
    applyStencil();
}

void Renderer::popTarget()
{
    flush();
    states_.pop_back();
    applyState();
    applyStencil();
}

void Renderer::applyState()
{
    if (!draws()) return;
    const auto& [target, scissor, stencils] = state();
    glBindFramebuffer(GL_FRAMEBUFFER, target.frameBuffer);
    const auto [x, y] = originOf(target);
    glViewport(x, y, static_cast<GLsizei>(std::lround(target.pixels.width)),
               static_cast<GLsizei>(std::lround(target.pixels.height)));
    if (!scissor) return glDisable(GL_SCISSOR_TEST);
    // The edges are rounded, not the size, so neighbouring boxes meet: one from 10.4 to 30.8
    // covers 10 to 31, and the next begins at 31.
    const auto left = std::lround(scissor->x), bottom = std::lround(scissor->y);
    const auto right = std::lround(scissor->right()), top = std::lround(scissor->top());
    glEnable(GL_SCISSOR_TEST);
    // glScissor() counts from the corner of the frame buffer, so the bars are added. It rejects
    // negative sizes, which become 0.
    glScissor(x + static_cast<GLint>(left), y + static_cast<GLint>(bottom),
              static_cast<GLsizei>(std::max(0l, right - left)), static_cast<GLsizei>(std::max(0l, top - bottom)));
}

void Renderer::setBlendEquation(unsigned equation)
{
    flush();
    if (draws()) glBlendEquation(equation);
}

void Renderer::clear(Color4 color)
{
    flush();
    if (!draws()) return;
    // The colour comes in straight and is stored premultiplied. A scissor limits the clearing too.
    const float alpha = color.a / 255.f;
    glClearColor(color.r / 255.f * alpha, color.g / 255.f * alpha, color.b / 255.f * alpha, alpha);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Renderer::read(Image* image)
{
    flush();
    if (!draws()) return;
    const std::size_t row = static_cast<std::size_t>(image->width()) * 4;
    const auto [x, y] = originOf(state().target);
    glReadPixels(x, y, image->width(), image->height(), GL_RGBA, GL_UNSIGNED_BYTE, image->pixels());
    // OpenGL delivers the lowest row first, while Image has the top row first. The middle row of
    // an odd height stays in place.
    for (int bottom = 0, top = image->height() - 1; bottom < top; ++bottom, --top)
        std::swap_ranges(image->pixel(0, bottom), image->pixel(0, bottom) + row, image->pixel(0, top));
}

void Renderer::beginFrame()
{
    drawCalls_ = drawnVertices_ = 0;
    states_.assign(1, {window(), {}, 0});
    clips_.clear();
    // This lifts the scissor before clear(), which then covers the whole window, bars included.
    applyState();
    applyStencil();
    clear({0, 0, 0});
}

void Renderer::endFrame() { flush(); }

} // namespace engine
