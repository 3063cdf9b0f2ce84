#include "engine/platform/Window.h"

#include "engine/core/Application.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/core/Log.h"
#include "engine/core/Touch.h"
#include "engine/graphics/Letterbox.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/View.h"
#include "engine/text/Keyboard.h"

#include <GLES2/gl2.h>
#include <SDL.h>

#include <algorithm>
#include <cmath>

#include <malloc.h>

namespace engine {
namespace {

// After a longer frame the game goes on where it was: animations don't jump, and a tap isn't taken for a long press.
constexpr float LongestStep = 0.1f;

// Without a display SDL falls back on such a driver.
bool drawsIntoMemory()
{
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return driver == "offscreen" || driver == "dummy";
}

} // namespace

std::unique_ptr<Window> Window::open(const Settings& settings)
{
    // With a heap for each thread, every one that decodes or draws would keep room for the largest pictures.
    mallopt(M_ARENA_MAX, 1);
    if (settings.headless) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
        SDL_setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);
    }
    std::unique_ptr<Window> window(new Window);
    window->settings_ = settings;
    const bool hasVideo = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    const bool isUnseen = hasVideo && !settings.headless && drawsIntoMemory();
    if (hasVideo && !isUnseen && window->make()) return window;
    Log::print(Log::Error, "Window", "no window: %s", isUnseen ? "there is no display" : SDL_GetError());
    return nullptr;
}

bool Window::make()
{
    const Application* application = Application::get();
    const auto wanted = application ? application->graphicsAttributes() : Application::GraphicsAttributes();
    const std::pair<SDL_GLattr, int> attributes[] = {{SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES},
                                                     {SDL_GL_CONTEXT_MAJOR_VERSION, 2},
                                                     {SDL_GL_CONTEXT_MINOR_VERSION, 0},
                                                     {SDL_GL_RED_SIZE, wanted.red},
                                                     {SDL_GL_GREEN_SIZE, wanted.green},
                                                     {SDL_GL_BLUE_SIZE, wanted.blue},
                                                     {SDL_GL_ALPHA_SIZE, wanted.alpha},
                                                     {SDL_GL_DEPTH_SIZE, wanted.depth},
                                                     {SDL_GL_STENCIL_SIZE, wanted.stencil}};
    for (const auto& [name, value] : attributes) SDL_GL_SetAttribute(name, value);
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    window_ =
        SDL_CreateWindow(settings_.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                         static_cast<int>(settings_.pixels.width), static_cast<int>(settings_.pixels.height), flags);
    if (!window_) return false;
    if (!context_) context_ = SDL_GL_CreateContext(window_);
    if (!context_ || SDL_GL_MakeCurrent(window_, context_) != 0) return false;
    SDL_GL_SetSwapInterval(1);
    Renderer::get().setContext(true);
    const Size drawable = shape_ = drawableSize();
    if (settings_.widest > 0) shape_.width = std::min(shape_.width, std::round(shape_.height * settings_.widest));
    Letterbox::fit(shape_, drawable);
    return true;
}

Size Window::drawableSize() const
{
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window_, &width, &height);
    return {static_cast<float>(std::max(1, width)), static_cast<float>(std::max(1, height))};
}

Window::~Window()
{
    Renderer::get().setContext(false);
    if (context_) SDL_GL_DeleteContext(context_);
    if (window_) SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::resize(Size pixels)
{
    settings_.pixels = pixels;
    if (!settings_.headless)
        return SDL_SetWindowSize(window_, static_cast<int>(pixels.width), static_cast<int>(pixels.height));
    // What is drawn into memory can't change its size, but a new one can take over the context.
    SDL_Window* former = window_;
    make();
    SDL_DestroyWindow(former);
    SDL_FlushEvent(SDL_WINDOWEVENT); // or the focus that goes with it would put the game into the background
}

void Window::show()
{
    SDL_GL_SwapWindow(window_);
    // Without a screen nothing is swapped, and the driver would pile up frames, with all the pictures they use.
    if (settings_.headless) glFinish();
}

void Window::run(double seconds)
{
    Director& director = Director::get();
    const int64_t start = Clock::milliseconds();
    int64_t last = start;
    while (!director.hasEnded()) {
        handleEvents();
        const int64_t now = Clock::milliseconds();
        director.frame(std::min(LongestStep, static_cast<float>(now - last) / 1000));
        last = now;
        show();
        if (seconds > 0 && static_cast<double>(now - start) >= seconds * 1000) director.end();
        // Where the screen sets no pace, the frame interval does.
        const auto rest = static_cast<int64_t>(director.frameInterval() * 1000) - (Clock::milliseconds() - now);
        if (rest > 0) SDL_Delay(static_cast<Uint32>(rest));
    }
}

void Window::handleEvents()
{
    SDL_Event event;
    while (SDL_PollEvent(&event)) handle(event);
}

void Window::handle(const SDL_Event& event)
{
    Input& input = Input::get();
    // The window's own units may be coarser than its pixels.
    int width = 1, height = 1;
    SDL_GetWindowSize(window_, &width, &height);
    const Size pixels = drawableSize();
    const auto place = [&](int x, int y) {
        const Vec2 pixel{static_cast<float>(x) * pixels.width / static_cast<float>(width),
                         static_cast<float>(y) * pixels.height / static_cast<float>(height)};
        return View::get().fromPixels(pixel - Letterbox::bars());
    };
    switch (event.type) {
    case SDL_QUIT:
        return Director::get().end();
    case SDL_MOUSEBUTTONDOWN:
        // What waits beside the stage can't be touched through the bars.
        if (const Vec2 point = place(event.button.x, event.button.y);
            event.button.button == SDL_BUTTON_LEFT && Rect({}, View::get().designSize()).contains(point))
            input.touchBegan(0, point);
        return;
    case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK) input.touchMoved(0, place(event.motion.x, event.motion.y));
        return;
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) input.touchEnded(0, place(event.button.x, event.button.y));
        return;
    case SDL_TEXTINPUT:
        if (KeyboardUser* user = Keyboard::user()) user->insertText(event.text.text);
        return;
    case SDL_KEYDOWN:
        return handleKey(event.key.keysym.sym, true);
    case SDL_KEYUP:
        return handleKey(event.key.keysym.sym, false);
    case SDL_WINDOWEVENT:
        return handleWindow(event.window.event);
    }
}

// What ends an entry waits for the release, or the game would get the rest of the same stroke.
void Window::handleKey(int key, bool pressed)
{
    const bool back = key == SDLK_ESCAPE || key == SDLK_AC_BACK;
    KeyboardUser* user = Keyboard::user();
    if (pressed) {
        if (user && key == SDLK_BACKSPACE) user->deleteBackward();
    } else if (user) {
        if (key == SDLK_RETURN || key == SDLK_KP_ENTER) user->confirm();
        if (back) user->dismiss();
    } else {
        if (back) Input::get().keyReleased(KeyListener::Back);
        if (key == SDLK_MENU || key == SDLK_APPLICATION) Input::get().keyReleased(KeyListener::Menu);
    }
}

void Window::handleWindow(int event)
{
    Application* application = Application::get();
    switch (event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        return Letterbox::fit(shape_, drawableSize());
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_FOCUS_LOST:
        if (std::exchange(inBackground_, true)) return;
        Input::get().cancelTouches();
        if (application) application->enteringBackground();
        return;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_FOCUS_GAINED:
        if (std::exchange(inBackground_, false) && application) application->backInForeground();
        return;
    }
}

} // namespace engine
