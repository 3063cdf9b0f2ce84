#pragma once

#include "engine/nodes/Node.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Font;

enum class HAlign { Left, Center, Right };
enum class VAlign { Top, Center, Bottom };

// Whatever shows a text that can be changed.
class HasText {
public:
    virtual ~HasText() = default;
    virtual const std::string& text() const = 0;
    virtual void setText(const std::string& text) = 0;
};

// A text. Its content size is right inside the call that changes text, font, size or dimensions, before any frame and
// without a graphics context; the node's scale is left out. Measuring is cheap: letters are drawn when they are seen.
class Label : public Node, public HasText {
public:
    struct TrueType {
        std::string file; // empty for a system font
        int size = 12;
        bool distanceField = false;
        friend bool operator==(const TrueType&, const TrueType&) = default;
    };
    struct Shadow {
        Color4 color{0, 0, 0, 255};
        Vec2 offset{2, -2};
        friend bool operator==(const Shadow&, const Shadow&) = default;
    };
    struct Outline {
        Color4 color;
        int width = 1;
        friend bool operator==(const Outline&, const Outline&) = default;
    };

    Label();
    ~Label() override;
    bool init() { return init("", std::string(), 12.f); }
    // A TrueType file. False when it is missing or broken.
    bool init(const std::string& text, const TrueType& font, Size dimensions = {}, HAlign h = HAlign::Left,
              VAlign v = VAlign::Top);
    // A system font by name: every name gives the built-in face with Latin and Chinese glyphs.
    bool init(const std::string& text, const std::string& fontName, float size, Size dimensions = {},
              HAlign h = HAlign::Left, VAlign v = VAlign::Top);
    bool initWithBitmapFont(const std::string& text, const std::string& fontFile, HAlign h = HAlign::Left);

    const std::string& text() const override { return text_; }
    void setText(const std::string& text) override;

    // Read, change and write back; text, colour and effects stay. A file turns a system-font label into a TrueType
    // label; if that file is missing, the label keeps the font it has.
    const TrueType& trueType() const { return trueType_; }
    bool setTrueType(const TrueType& font);
    // Every name gives the built-in face.
    void setSystemFontName(const std::string& name);
    float systemFontSize() const { return systemSize_; }
    void setSystemFontSize(float size);

    // 0 means free: (w, 0) wraps at w, and the height follows the lines.
    Size dimensions() const { return dimensions_; }
    void setDimensions(Size dimensions);
    void setHAlign(HAlign align);
    void setVAlign(VAlign align);
    int lineCount() const { return lineCount_; }

    // Apart from the node's colour and opacity.
    Color4 textColor() const { return textColor_; }
    void setTextColor(Color4 color);
    const std::optional<Outline>& outline() const { return outline_; }
    void enableOutline(Color4 color, int width = 1);
    void disableOutline();
    const std::optional<Shadow>& shadow() const { return shadow_; }
    void enableShadow(Color4 color = {0, 0, 0, 255}, Vec2 offset = {2, -2});
    void disableShadow();
    BlendFunc blendFunc() const { return blend_; }
    void setBlendFunc(BlendFunc blend) { blend_ = blend; }

    void draw(Renderer& renderer, const Transform& toWorld, bool moved) override;

private:
    struct Letter {
        char32_t code;
        Vec2 pen; // on the base line, in the node's space
    };

    float fontSize() const { return trueType_.file.empty() ? systemSize_ : static_cast<float>(trueType_.size); }
    void layOut();
    void drawLetters(Renderer& renderer, const Transform& toWorld, Color4 color, float outline, Vec2 offset) const;

    std::string text_;
    Ref<Font> font_;
    TrueType trueType_;
    float systemSize_ = 12;
    Size dimensions_;
    HAlign hAlign_ = HAlign::Left;
    VAlign vAlign_ = VAlign::Top;
    Color4 textColor_;
    std::optional<Outline> outline_;
    std::optional<Shadow> shadow_;
    BlendFunc blend_ = PremultipliedBlend;
    std::vector<Letter> letters_;
    int lineCount_ = 0;
};

// Counts characters, not bytes.
int utf8Length(std::string_view text);

} // namespace engine
