#pragma once

#include "engine/nodes/Sprite.h"

namespace engine {

// A picture to draw nodes into. The drawing is done when end() returns. Its texture is upside down; the target itself,
// put into the tree, shows its picture upright through sprite(). The texture outlives the target.
class RenderTarget : public Node {
public:
    RenderTarget() = default;
    ~RenderTarget() override;
    bool init(int width, int height);

    void begin(Color4 clear = {0, 0, 0, 0});
    // The node with its own transform only, whether it is in a scene or not.
    void drawNode(Node* node);
    void end();

    Sprite* sprite() const { return sprite_; }
    Texture* texture() const { return sprite_->texture(); }
    // Upright, with premultiplied alpha. Null without a graphics context.
    Image* readBack() const;

private:
    void makeFrameBuffer();

    Ref<Sprite> sprite_;
    unsigned frameBuffer_ = 0, stencilBuffer_ = 0;
};

} // namespace engine
