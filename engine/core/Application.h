#pragma once

namespace engine {

// What the desktop or the phone runs. It is built before any file is read.
class Application {
public:
    struct GraphicsAttributes {
        int red = 8, green = 8, blue = 8, alpha = 8, depth = 24, stencil = 8;
    };

    Application();
    virtual ~Application();
    // Null when none exists.
    static Application* get();

    virtual GraphicsAttributes graphicsAttributes() const { return {}; }
    // False ends the program.
    virtual bool launched() = 0;
    virtual void enteringBackground() = 0;
    virtual void backInForeground() = 0;
};

} // namespace engine
