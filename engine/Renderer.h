#pragma once

#include "engine/Geometry.h"
#include "engine/Object.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

namespace engine {

class ShaderState;
class Texture;

struct Vertex {
    Vec2 position; // world space
    Color4 color;  // premultiplied where the blending asks for it
    Vec2 texture;  // 0 to 1, rows from the top
};

// Draws what the tree hands it, in that order. Neighbours with the same texture, blending and program become one call.
class Renderer {
public:
    static Renderer& get();

    // Four vertices: lower left, lower right, upper left, upper right. Null textures draw plain colour.
    void quad(const Vertex* vertices, Texture* texture, BlendFunc blend, ShaderState* shader = nullptr);
    void triangles(const Vertex* vertices, int vertexCount, const uint16_t* indices, int indexCount, Texture* texture,
                   BlendFunc blend, ShaderState* shader = nullptr);
    // A drawing step of one's own. State that it sets holds for what comes after it, up to the next step.
    void run(const std::function<void()>& step);
    // Sends what has been collected.
    void flush();

    // In pixels of the target, from its lower left corner. None = everything.
    std::optional<Rect> scissor() const { return scissor_; }
    void setScissor(std::optional<Rect> box);
    // The rectangle of world space, cut with the present one; pop brings the former state back.
    void pushClip(const Rect& world);
    void popClip();

    // Where drawing goes. Null = the window.
    struct Target {
        unsigned frameBuffer = 0;
        Size pixels;
        Rect world; // the part of world space that fills it
    };
    void pushTarget(const Target& target);
    void popTarget();
    const Target& target() const { return targets_.back(); }

    void setBlendEquation(unsigned equation);
    unsigned blendEquation() const { return blendEquation_; }
    void clear(Color4 color);
    void beginFrame();
    void endFrame();

    // Collects and counts, but sends nothing to the graphics card.
    void setDropsCalls(bool drop) { dropsCalls_ = drop; }
    int drawCalls() const { return drawCalls_; }
    int drawnVertices() const { return drawnVertices_; }

private:
    Renderer() = default;
    void switchTo(Texture* texture, BlendFunc blend, ShaderState* shader);
    void applyScissor();

    std::vector<Vertex> vertices_;
    std::vector<uint16_t> indices_;
    Ref<Texture> texture_;
    BlendFunc blend_;
    Ref<ShaderState> shader_;
    std::optional<Rect> scissor_;
    std::vector<std::optional<Rect>> clips_;
    std::vector<Target> targets_{Target{}};
    unsigned blendEquation_ = 0x8006;
    bool dropsCalls_ = false;
    int drawCalls_ = 0, drawnVertices_ = 0;
};

} // namespace engine
