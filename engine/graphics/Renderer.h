#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

namespace engine {

class Image;
class ShaderState;
class Texture;

struct Vertex {
    Vec2 position; // world space
    Color4 color;  // premultiplied where the blending asks for it
    Vec2 texture;  // 0 to 1, rows from the top
};

// Draws what the tree hands it, in that order. Neighbours with the same texture, blending and program become one call.
// Without a graphics context it only counts.
class Renderer {
public:
    static Renderer& get();

    // The window tells when a graphics context is there and when it goes.
    void setContext(bool exists) { context_ = exists; }
    bool hasContext() const { return context_; }

    // Four vertices: lower left, lower right, upper left, upper right. Null textures draw plain colour.
    void quad(const Vertex* vertices, Texture* texture, BlendFunc blend, ShaderState* shader = nullptr);
    void triangles(const Vertex* vertices, int vertexCount, const uint16_t* indices, int indexCount, Texture* texture,
                   BlendFunc blend, ShaderState* shader = nullptr);
    // A drawing step of one's own. State that it sets holds for what comes after it, up to the next step.
    void run(const std::function<void()>& step);
    // Sends what has been collected.
    void flush();

    // In pixels of the target, from its lower left corner. None = everything.
    std::optional<Rect> scissor() const { return state().scissor; }
    void setScissor(std::optional<Rect> box);
    // The rectangle of world space, cut with the present one; pop brings the former state back.
    void pushClip(const Rect& world);
    void popClip();

    // Clipping by a picture. What is drawn after beginStencil() is not seen: it marks where drawing shows, or,
    // inverted, where it doesn't, from useStencil() to endStencil(). Pixels count whose alpha lies above the threshold;
    // at 1 the whole rectangles do. Can be nested eight deep.
    void beginStencil(float alphaThreshold, bool inverted);
    void useStencil();
    void endStencil();

    // Where drawing goes; at first, and after the last pop, the window.
    struct Target {
        unsigned frameBuffer = 0;
        Size pixels;
        Rect world; // the part of world space that fills it
    };
    void pushTarget(const Target& target);
    void popTarget();
    const Target& target() const { return state().target; }

    void setBlendEquation(unsigned equation);
    void clear(Color4 color);
    // What the target shows, upright, from its lower left corner on.
    void read(Image* image);
    void beginFrame();
    void endFrame();

    // Collects and counts, but sends nothing to the graphics card.
    void setDropsCalls(bool drop) { dropsCalls_ = drop; }
    // Since the frame began.
    int drawCalls() const { return drawCalls_; }
    int drawnVertices() const { return drawnVertices_; }

private:
    struct State {
        Target target;
        std::optional<Rect> scissor;
        int stencils = 0;
    };

    Renderer();
    const State& state() const { return states_.back(); }
    bool draws() const { return context_ && !dropsCalls_; }
    void prepare(Texture* texture, BlendFunc blend, ShaderState* shader, int vertexCount);
    void send();
    void applyState();
    void applyStencil();

    std::vector<Vertex> vertices_;
    std::vector<uint16_t> indices_;
    Ref<Texture> texture_;
    BlendFunc blend_;
    Ref<ShaderState> shader_;
    std::vector<State> states_;
    std::vector<std::optional<Rect>> clips_;
    std::optional<float> alphaThreshold_;
    bool context_ = false, dropsCalls_ = false;
    int drawCalls_ = 0, drawnVertices_ = 0;
};

} // namespace engine
