/*
 * Holds the help text and turns the command line into Options. readOptions() goes through the
 * arguments once from left to right, looks one ahead for a value and skips that value when the
 * option has used it. Whatever fits no branch makes the whole result empty, so a caller never gets
 * half-read options.
 */
#include "desktop/Options.h"

#include <cstdio>
#include <cstdlib>
#include <string_view>

const char* const Help = R"(Usage: ./run [OPTION]...
  --headless          plays without window and loudspeaker
  --size WxH          size of the window in pixels
  --seconds N         ends by itself after N seconds; with --scene, N seconds after that has come
  --connect ADDRESS   plays on the servers of another machine
  --server [ADDRESS]  runs the servers alone; at 0.0.0.0 other machines reach them, too
  --help              shows this
An address may name a port: 192.168.1.5:8080.
The mouse is the finger, Escape the back key.

For whoever works on a screen, and nothing of it is kept:
  --scene NAME        starts in this scene of GameNumber.h, perhaps with its chapter or level: Room:103
                      ActivityScene:ID is the page of an event, on the day on which that begins
                      ActivityDialog is the paged dialog of all events over the map, ActivityDialog:ID at that event
  --save FILE         with what the file says of the player: a progress file, or what differs from a new player,
                      {"items": {"20001": 500}, "levels": {"101": {"score": 900, "level": 50}}}
  --layout FILE       shows a layout: game/json/UI/...)";

namespace {

// None for what is no address.
std::optional<Address> addressOf(const char* text)
{
    char host[256] = "";
    int port = outside::LocalServers::UsualPort, length = 0;
    if (std::sscanf(text, "%255[A-Za-z0-9.-]%n:%d%n", host, &length, &port, &length) < 1) return std::nullopt;
    // Text left over after the scan means a malformed address, as in "host:". The leading dash is
    // refused so that in "--server --headless" the second option isn't taken for a host.
    if (text[length] || host[0] == '-' || port < 1 || port > outside::LocalServers::LastPort) return std::nullopt;
    return Address{host, port};
}

} // namespace

std::optional<Options> readOptions(int count, char** arguments)
{
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string_view name = arguments[i];
        // After the last argument the value is empty, which fails the tests for values below.
        const char* value = i + 1 < count ? arguments[i + 1] : "";
        const auto address = addressOf(value);
        float width = 0, height = 0;
        bool takesValue = true;
        // A known option with a bad value falls through to the last branch, so "--seconds 0" is
        // refused like an unknown name. Only --server does without its value: what is no address
        // is then read as the next option.
        if (name == "--connect" && address)
            options.connect = address;
        else if (name == "--server")
            options.serve = address.value_or(Address()), takesValue = address.has_value();
        else if (name == "--size" && std::sscanf(value, "%fx%f", &width, &height) == 2 && width >= 1 && height >= 1)
            options.window.pixels = {width, height};
        else if (name == "--seconds" && std::atof(value) > 0)
            options.seconds = std::atof(value);
        else if (name == "--layout" && *value)
            options.layout = value;
        else if (name == "--scene" && *value)
            options.scene = value;
        else if (name == "--save" && *value)
            options.save = value;
        else if (name == "--headless")
            options.window.headless = true, takesValue = false;
        else if (name == "--help")
            options.help = true, takesValue = false;
        else
            return std::nullopt;
        if (takesValue) ++i;
    }
    // A rehearsal has a server of its own, which does as it is told.
    if (options.connect && options.isRehearsal()) return std::nullopt;
    return options;
}
