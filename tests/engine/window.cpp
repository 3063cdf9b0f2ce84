/*
 * Pushes SDL events and checks how a window turns them into touches, in stage units, and into
 * keys. Events wait in SDL's queue until the player steps. The fixture's helpers fill in the part
 * of the event union that goes with its type. One test reshapes the window, and the last shows
 * that an open text entry takes keys before the game's listeners.
 */
#include "engine/core/Director.h"
#include "engine/core/Touch.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/View.h"
#include "engine/nodes/Layer.h"
#include "engine/text/TextEntry.h"
#include "tests/support/Player.h"

#include <GLES2/gl2.h>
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

    // A motion carries the held buttons as a mask, a click the one button that changed. Both name
    // the left one, so a motion counts as dragging.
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
        // Press and release go together, since a listener may wait for the release.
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

    // SDL counts y from the top and the stage from the bottom: row 0 becomes 1363, and 681, the
    // lower edge, becomes 0.
    mouse(SDL_MOUSEBUTTONDOWN, 10, 0);
    mouse(SDL_MOUSEMOTION, 20, 681);
    mouse(SDL_MOUSEBUTTONUP, 20, 681);
    player.step();
    EXPECT_THAT(seen, ElementsAre("down 20,1363", "move 40,0", "up 40,0"));

    seen.clear();
    mouse(SDL_MOUSEBUTTONDOWN, 10, 0);
    // Losing the focus takes the finger away: the touch is cancelled where it was last, not ended.
    change(SDL_WINDOWEVENT_FOCUS_LOST);
    player.step();
    EXPECT_THAT(seen, ElementsAre("down 20,1363", "lost 20,1363"));
    change(SDL_WINDOWEVENT_FOCUS_GAINED);
    player.step();
}

TEST_F(Windows, OfAnotherShapeShowTheWholeStageBetweenBars)
{
    const Size stage = View::get().designSize();
    std::vector<Vec2> touches;
    const auto listener = Ref<TouchListener>::adopt(new TouchListener);
    // Notes the place and returns false, so the touch isn't claimed.
    listener->began = [&](const Touch& touch) { return touches.push_back(touch.location()), false; };
    Input::get().add(listener, player.scene());
    player.scene()->addChild(create<ColorLayer>(Color4{255, 0, 0}));

    // A third as high, so the stage is 128 pixels wide.
    SDL_SetWindowSize(SDL_GL_GetCurrentWindow(), 384, 227);
    // The left bar covers the pixel columns 0 to 127, so this touch is dropped.
    mouse(SDL_MOUSEBUTTONDOWN, 100, 100);
    // 32 of the stage's 128 pixels are a quarter of its width, and one pixel down is 1363 / 227,
    // about 6 units.
    mouse(SDL_MOUSEBUTTONDOWN, 128 + 32, 1);
    player.step();
    EXPECT_EQ(View::get().designSize(), stage);
    ASSERT_EQ(touches.size(), 1u) << "the bars take none";
    EXPECT_NEAR(touches[0].x, stage.width / 4, 1);
    EXPECT_NEAR(touches[0].y, stage.height - 6, 1);

    EXPECT_EQ(player.colorAt({3, 3}).r, 255);
    const auto redAt = [](int x, int y) {
        unsigned char pixel[4] = {};
        glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
        return int{pixel[0]};
    };
    // The columns lie on both sides of each edge: 127 and 128 at the left, 255 and 256 at the
    // right. OpenGL counts rows from the bottom, so 0 and 226 are the lowest and the highest.
    EXPECT_THAT((std::array{redAt(127, 0), redAt(128, 0), redAt(255, 226), redAt(256, 226)}),
                ElementsAre(0, 255, 255, 0));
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
    // Return keeps the edit, Escape gives back the text as opened. The entry swallows the whole
    // stroke, press and release, so the listener hears of Escape once no entry is open.
    key(SDLK_BACKSPACE);
    key(SDLK_ESCAPE);
    player.step(2);
    EXPECT_THAT(answers, ElementsAre("a", "ab"));
    EXPECT_EQ(backs, 0);
    key(SDLK_ESCAPE);
    player.step();
    EXPECT_EQ(backs, 1);
}
