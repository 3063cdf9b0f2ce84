#include "Classes/GameApplication.h"
#include "Classes/common/PBase.h"
#include "desktop/Server.h"
#include "engine/Audio.h"
#include "engine/Clock.h"
#include "engine/Director.h"
#include "engine/Files.h"
#include "engine/Window.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"

#include <SDL.h>

#include <cstdio>
#include <cstring>

using namespace engine;

namespace {

constexpr char Help[] = R"(Usage: ./run [OPTION]...
  --headless       plays without window and loudspeaker
  --size WxH       size of the window in pixels
  --seconds N      ends by itself after N seconds
  --layout FILE    shows a layout after the splash, "game/json/UI/..."
  --server         runs the servers alone, for clients on this machine
  --server ADDRESS the same, listening at this address: 0.0.0.0 lets other machines in
  --help           shows this
The mouse is the finger, Escape the back key.
)";

struct Options {
    Window::Settings window{.title = "Ribbon Lane"};
    double seconds = 0;
    std::string layout;
    std::string serverAddress; // for the servers alone
    bool help = false;
};

// False when there is something that nobody understands.
bool read(int count, char** arguments, Options& options)
{
    for (int i = 1; i < count; ++i) {
        const std::string_view name = arguments[i];
        const char* value = i + 1 < count ? arguments[i + 1] : "";
        float width = 0, height = 0;
        if (name == "--headless")
            options.window.headless = true;
        else if (name == "--help")
            options.help = true;
        else if (name == "--server")
            options.serverAddress = std::isdigit(value[0]) ? (++i, value) : "127.0.0.1";
        else if (name == "--size" && std::sscanf(value, "%fx%f", &width, &height) == 2 && width >= 1 && height >= 1)
            options.window.pixels = {width, height}, ++i;
        else if (name == "--seconds" && std::atof(value) > 0)
            options.seconds = std::atof(value), ++i;
        else if (name == "--layout" && *value)
            options.layout = value, ++i;
        else
            return false;
    }
    return true;
}

class LayoutScene : public PBase {
public:
    bool init(const std::string& file)
    {
        if (!PBase::init()) return false;
        initSceneJson(file);
        return true;
    }
    GameNumber getGameNumber() const override { return GameNumber::None; }
};

GameApplication::FirstScene firstScene(const Options& options)
{
    if (options.layout.empty()) return {};
    return [file = options.layout] { return create<LayoutScene>(file); };
}

std::string folderOf(char* path)
{
    const std::string folder = path ? path : "";
    SDL_free(path);
    return folder;
}

void play(Window& window, double seconds)
{
    Director& director = Director::get();
    const int64_t start = Clock::milliseconds();
    int64_t last = start;
    while (!director.hasEnded()) {
        window.handleEvents();
        const int64_t now = Clock::milliseconds();
        director.frame(static_cast<float>(now - last) / 1000);
        last = now;
        window.show();
        if (seconds > 0 && static_cast<double>(now - start) >= seconds * 1000) director.end();
        // Where the screen sets no pace, the frame interval does.
        const auto rest = static_cast<int64_t>(director.frameInterval() * 1000) - (Clock::milliseconds() - now);
        if (rest > 0) SDL_Delay(static_cast<Uint32>(rest));
    }
}

// The back key on the title and on the map.
bool wantsToLeave()
{
    const SDL_MessageBoxButtonData buttons[] = {{SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT, 0, "Stay"},
                                                {SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT, 1, "Leave"}};
    SDL_MessageBoxData box{};
    box.window = SDL_GetKeyboardFocus();
    box.title = "Ribbon Lane";
    box.message = "Leave the lane for today?";
    box.numbuttons = static_cast<int>(std::size(buttons));
    box.buttons = buttons;
    int answer = 0;
    return SDL_ShowMessageBox(&box, &answer) != 0 || answer == 1;
}

// Game server, content network and the small hosts, on free ports of this machine.
std::unique_ptr<outside::LocalServers> startServers(const std::string& folder)
{
    auto servers = std::make_unique<outside::LocalServers>(
        outside::LocalServers::Options{.progressFile = folder + "players.json"});
    Settings local = settings();
    servers->enterAddresses(local);
    useSettings(std::move(local));
    return servers;
}

} // namespace

int main(int count, char** arguments)
{
    Options options;
    const bool understood = read(count, arguments, options);
    if (!understood || options.help) {
        std::fputs(Help, understood ? stdout : stderr);
        return understood ? 0 : 2;
    }

    Files::get().setPackageRoot(folderOf(SDL_GetBasePath()) + "../../package");
    const std::string own = folderOf(SDL_GetPrefPath("", "ribbon-lane"));
    if (!options.serverAddress.empty()) return runServers(options.serverAddress, own + "players.json");

    std::unique_ptr<Application> application = std::make_unique<GameApplication>(firstScene(options));
    Files::get().setWritablePath(own + "game/");
    const auto servers = startServers(own);
    outside::Android android(own + "phone/");
    android.setExitQuestion(wantsToLeave);
    const std::unique_ptr<Window> window = Window::open(options.window);
    if (!window) return 1;
    Audio::openDevice();
    if (application->launched()) play(*window, options.seconds);
    Director::get().shutDown();
    application = nullptr; // while there is a window, which its pictures need
    Audio::closeDevice();
    return 0;
}
