#pragma once

#include "engine/core/Geometry.h"

#include <memory>
#include <string>

struct SDL_Window;
union SDL_Event;

namespace engine {

// The window with its graphics context. The mouse is finger 0, Escape the back key; losing the screen puts the
// application into the background. Headless there is nothing to see and to hear, but everything is drawn and played.
class Window {
public:
    struct Settings {
        std::string title;
        Size pixels{540, 960};
        bool headless = false;
        // Width to height of the widest screen that scenes are made for: a wider window has bars beside it. 0 for none.
        float widest = 0;
    };

    // Null, and a line in the log, when the machine has no screen or no graphics.
    static std::unique_ptr<Window> open(const Settings& settings);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    void resize(Size pixels);
    // Hands on what the player has done since the last call. Closing the window ends the director's loop.
    void handleEvents();
    // Shows what has been drawn.
    void show();
    // The main loop, at the director's pace and until that ends; with seconds, no longer than those.
    void run(double seconds = 0);

private:
    Window() = default;
    bool make();
    void handle(const SDL_Event& event);
    void handleKey(int key, bool pressed);
    void handleWindow(int event);
    Size drawableSize() const;

    Settings settings_;
    Size shape_; // the view keeps it, whatever the player does to the window
    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    bool inBackground_ = false;
};

} // namespace engine
