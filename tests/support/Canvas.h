#pragma once

#include "engine/nodes/RenderTarget.h"
#include "tests/support/Player.h"

#include <string>

// Draws nodes into a small picture and says what came out, one letter for each pixel: r, g, b, w(hite), k (black), '.'
// for nothing, '?' for any other colour. Rows from the top.
class Canvas {
public:
    Canvas(int width, int height) : target_(engine::create<engine::RenderTarget>(width, height)) {}

    Canvas& draw(engine::Node* node)
    {
        target_->begin();
        target_->drawNode(node);
        target_->end();
        return *this;
    }
    engine::Color4 at(int x, int y) const
    {
        const unsigned char* c = target_->readBack()->pixel(x, y);
        return {c[0], c[1], c[2], c[3]};
    }
    std::string rows() const;

    // A texture from such rows, as rows() writes them.
    static engine::Texture* picture(const std::string& rows);
    static engine::Image* image(const std::string& rows);

private:
    engine::Ref<engine::RenderTarget> target_;
};
