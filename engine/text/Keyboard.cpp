/*
 * Remembers the one user who is typed to and tells users when they gain or lose the keyboard.
 */
#include "engine/text/Keyboard.h"

#include "engine/graphics/View.h"

namespace engine {
namespace {

KeyboardUser* current = nullptr;

// A keyboard made of keys covers nothing.
KeyboardNotice notice()
{
    const Rect edge{0, 0, View::get().windowSize().width, 0};
    return {edge, edge, 0};
}

} // namespace

KeyboardUser::~KeyboardUser()
{
    if (current == this) current = nullptr;
}

void Keyboard::open(KeyboardUser* user)
{
    if (current == user) return;
    close(current);
    current = user;
    current->keyboardWillShow(notice());
}

void Keyboard::close(KeyboardUser* user)
{
    if (!user || current != user) return;
    // Cleared before the call, so a user who asks while hiding no longer finds itself current.
    current = nullptr;
    user->keyboardWillHide(notice());
}

KeyboardUser* Keyboard::user() { return current; }

} // namespace engine
