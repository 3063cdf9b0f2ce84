#pragma once

#include <string>

class QzLayer;
namespace gxlib {
class GXEditBox;
}

// What a field asks for.
struct InputField {
    enum Kind { Line, Word, Address, Password }; // a word is a name or a code
    Kind kind = Line;
    int longest = 0;         // in characters
    const char* hintId = ""; // the text that it shows while it is empty

    static constexpr InputField address() { return {Address, 120, "1501"}; }
    static constexpr InputField password(const char* hintId = "1502") { return {Password, 16, hintId}; }

    // In the place and the font of a layout's label. It is called like that one, with "_field" behind it.
    gxlib::GXEditBox* putOn(QzLayer* place) const;
};
