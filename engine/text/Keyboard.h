#pragma once

#include "engine/core/Geometry.h"

#include <string>

// The keyboard writes to one user at a time. On the desktop it is always there, on a phone opening it covers a part of
// the screen.
namespace engine {

struct KeyboardNotice {
    Rect begin, end; // what the keyboard covers, in world space
    float duration = 0;
};

class KeyboardUser {
public:
    virtual void insertText(const std::string& text) = 0;
    virtual void deleteBackward() = 0;
    // The return key, and the back key.
    virtual void confirm() {}
    virtual void dismiss() {}
    virtual void keyboardWillShow(const KeyboardNotice&) {}
    virtual void keyboardWillHide(const KeyboardNotice&) {}

protected:
    KeyboardUser() = default;
    ~KeyboardUser();
};

namespace Keyboard {

void open(KeyboardUser* user);
// Harmless for one that doesn't use it.
void close(KeyboardUser* user);
// Null while nobody is typed to.
KeyboardUser* user();

} // namespace Keyboard
} // namespace engine
