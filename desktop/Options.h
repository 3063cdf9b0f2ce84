#pragma once

#include "engine/platform/Window.h"
#include "outside/LocalServers.h"

#include <optional>
#include <string>

// Where servers are.
struct Address {
    std::string host = "127.0.0.1";
    int port = outside::LocalServers::UsualPort;
};

// What the command line asks for.
struct Options {
    engine::Window::Settings window{.title = "Silk Parade", .widest = 0.75f};
    double seconds = 0;
    std::optional<Address> connect, serve;
    std::string scene, save, layout;
    bool help = false;

    // Nothing of a rehearsal is kept.
    bool isRehearsal() const { return !scene.empty() || !save.empty() || !layout.empty(); }
};

extern const char* const Help;

// None when there is something that nobody understands.
std::optional<Options> readOptions(int count, char** arguments);
