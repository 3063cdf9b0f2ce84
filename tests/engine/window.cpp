#include "engine/core/Director.h"
#include "engine/core/Touch.h"
#include "engine/text/TextEntry.h"
#include "tests/support/Player.h"

#include <SDL.h>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;
using testing::ElementsAre;

namespace {

class Windows : public testing::Test {
protected:
    // Half as large as the stage, so a pixel is two units.
    Player player{{384, 681}};

    void mouse(Uint32 type, int x, int y)
    {
        SDL_Event event{};
        event.type = type;
        if (type == SDL_MOUSEMOTION) {
            event.motion.state = SDL_BUTTON_LMASK;
            event.motion.x = x;
            event.motion.y = y;
        } else {
            event.button.button = SDL_BUTTON_LEFT;
            event.button.x = x;
            event.button.y = y;
        }
        SDL_PushEvent(&event);
    }
    void key(SDL_Keycode code)
    {
        for (const Uint32 type : {SDL_KEYDOWN, SDL_KEYUP}) {
            SDL_Event event{};
            event.type = type;
            event.key.keysym.sym = code;
            SDL_PushEvent(&event);
        }
    }
    void change(SDL_WindowEventID what)
    {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = static_cast<Uint8>(what);
        SDL_PushEvent(&event);
    }
};

} // namespace

TEST_F(Windows, TurnTheMouseIntoAFinger)
{
    std::vector<std::string> seen;
    const auto note = [&](const char* what) {
        return [&seen, what](const Touch& touch) {
            seen.push_back(what + std::to_string(std::lround(touch.location().x)) + "," +
                           std::to_string(std::lround(touch.location().y)));
            return true;
        };
    };
    const auto listener = Ref<TouchListener>::adopt(new TouchListener);
    listener->began = note("down ");
    listener->moved = note("move ");
    listener->ended = note("up ");
    listener->cancelled = note("lost ");
    Input::get().add(listener, player.scene());

    mouse(SDL_MOUSEBUTTONDOWN, 10, 0);
    mouse(SDL_MOUSEMOTION, 20, 681);
    mouse(SDL_MOUSEBUTTONUP, 20, 681);
    player.step();
    EXPECT_THAT(seen, ElementsAre("down 20,1363", "move 40,0", "up 40,0"));

    seen.clear();
    mouse(SDL_MOUSEBUTTONDOWN, 10, 0);
    change(SDL_WINDOWEVENT_FOCUS_LOST);
    player.step();
    EXPECT_THAT(seen, ElementsAre("down 20,1363", "lost 20,1363"));
    change(SDL_WINDOWEVENT_FOCUS_GAINED);
    player.step();
}

TEST_F(Windows, GiveKeysToTheEntryFirst)
{
    int backs = 0;
    const auto listener = Ref<KeyListener>::adopt(new KeyListener);
    listener->released = [&](int code) { backs += code == KeyListener::Back; };
    Input::get().add(listener, player.scene());

    std::vector<std::string> answers;
    const auto open = [&] {
        TextEntry::open({.text = "ab"}, [&](const std::string& text) { answers.push_back(text); });
    };
    open();
    key(SDLK_BACKSPACE);
    key(SDLK_RETURN);
    player.step(2);
    open();
    key(SDLK_ESCAPE);
    player.step(2);
    EXPECT_THAT(answers, ElementsAre("a", ""));
    EXPECT_EQ(backs, 0);
    key(SDLK_ESCAPE);
    player.step();
    EXPECT_EQ(backs, 1);
}
