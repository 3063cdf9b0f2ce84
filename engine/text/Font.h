#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

#include <string>

namespace engine {

class Texture;

// The letters of a font file in any size. Widths are known without drawing; a letter's picture is made when it is first
// seen. Sizes and distances are in design units. Labels are what a game uses; this is what they are made of.
class Font : public Object {
public:
    struct Glyph {
        Texture* page = nullptr; // null for a letter that leaves no mark
        Rect part;               // of the page, 0 to 1, rows from the top
        Rect box;                // where it is drawn, seen from the pen on the base line
    };

    // Shared by all who ask. Null when the file is missing or broken.
    static Font* trueType(const std::string& file);
    static Font* bitmap(const std::string& file);
    // The built-in face with Latin and Chinese letters.
    static Font* system();
    // Drops fonts that no label uses, and all letter pictures once they fill several pages.
    static void removeUnused();

    virtual float advance(char32_t letter, float size) = 0;
    virtual float lineHeight(float size) const = 0;
    // From the top of a line to its base line.
    virtual float ascent(float size) const = 0;
    // With an outline it is the letter made fatter by that much on all sides. Good until the next call.
    virtual const Glyph& glyph(char32_t letter, float size, float outline = 0) = 0;
};

} // namespace engine
