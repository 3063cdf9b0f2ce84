#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"
#include "engine/nodes/Node.h"

#include <array>
#include <string>

namespace engine {

// A node with a picture. It can be initialised again and again to change the picture: it then takes the new picture's
// size and keeps everything else, its shader and a blend function that was set included. An empty or missing file name
// leaves it as it is and answers false.
class Sprite : public Node, private TextureUser {
public:
    Sprite();
    bool init() { return init(static_cast<Texture*>(nullptr)); }
    bool init(const std::string& file);
    bool init(const char* file) { return init(std::string(file)); }
    bool init(const std::string& file, const Rect& rect);
    bool init(SpriteFrame* frame);
    bool init(Texture* texture);
    bool init(Texture* texture, const Rect& rect) { return init(texture, rect, false); }
    // All forms end here. A null texture gives an empty rectangle.
    virtual bool init(Texture* texture, const Rect& rect, bool rotated);
    bool initWithFrameName(const std::string& name);

    Texture* texture() const { return followed(); }
    virtual void setTexture(Texture* texture);
    // Counted from the top of the texture. It may reach outside: only the part inside shows, the size stays whole.
    const Rect& textureRect() const { return rect_; }
    void setTextureRect(const Rect& rect, bool rotated = false) { setTextureRect(rect, rotated, rect.size()); }
    void setTextureRect(const Rect& rect, bool rotated, Size untrimmed);
    void setSpriteFrame(SpriteFrame* frame);

    bool isFlippedX() const { return flippedX_; }
    bool isFlippedY() const { return flippedY_; }
    void setFlippedX(bool on);
    void setFlippedY(bool on);

    BlendFunc blendFunc() const { return blend_; }
    virtual void setBlendFunc(BlendFunc blend);
    // Whether the opacity is worked into the colour, as premultiplied pictures need it.
    bool opacityModifiesColor() const { return opacityModifiesColor_; }

    // The picture's corners in the node's own space: lower left, lower right, upper left, upper right.
    const std::array<Vertex, 4>& corners();
    void draw(Renderer& renderer, const Transform& toWorld, bool moved) override;

protected:
    void onDisplayedColorChanged() override { cornersDirty_ = true; }
    void onTextureRemade(Size formerSize) override;

private:
    Rect rect_;
    Size untrimmed_;
    Vec2 offset_;
    bool rotated_ = false, flippedX_ = false, flippedY_ = false;
    bool blendSet_ = false, opacityModifiesColor_ = true, cornersDirty_ = true;
    BlendFunc blend_ = PremultipliedBlend;
    std::array<Vertex, 4> corners_;
};

// A picture whose corners keep their size while its middle stretches. The cap insets are the middle, in picture points
// from the upper left; without them it is the middle third.
// A missing file leaves it empty without failing; an empty one is a legal background.
class NineSlice : public Node, private TextureUser {
public:
    NineSlice();
    bool init() { return true; }
    bool init(const std::string& file, const Rect& capInsets = {});
    bool init(const std::string& file, const Rect& rect, const Rect& capInsets);
    bool init(Sprite* sprite, const Rect& rect, const Rect& capInsets);
    bool initWithFrameName(const std::string& name, const Rect& capInsets = {});

    Texture* texture() const { return followed(); }
    const Rect& textureRect() const { return rect_; }
    Rect capInsets() const { return capInsets_; }
    void setCapInsets(const Rect& insets);
    // Off draws the picture stretched as a whole.
    bool isSliced() const { return sliced_; }
    void setSliced(bool on);
    // Of the unstretched picture; (0, 0) without one.
    Size naturalSize() const { return rect_.size(); }

    bool isGray() const { return gray_; }
    void setGray(bool on);
    BlendFunc blendFunc() const { return blend_; }
    void setBlendFunc(BlendFunc blend) { blend_ = blend; }
    bool isFlippedX() const { return flippedX_; }
    bool isFlippedY() const { return flippedY_; }
    void setFlippedX(bool on);
    void setFlippedY(bool on);

    void draw(Renderer& renderer, const Transform& toWorld, bool moved) override;

protected:
    void onTextureRemade(Size formerSize) override;

private:
    bool show(Texture* texture, const Rect& rect, const Rect& capInsets, bool rotated = false);

    Rect rect_, capInsets_;
    bool rotated_ = false;
    bool sliced_ = true, gray_ = false, flippedX_ = false, flippedY_ = false;
    BlendFunc blend_ = PremultipliedBlend;
};

} // namespace engine
