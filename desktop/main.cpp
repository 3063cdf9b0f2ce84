#include "Classes/GameApplication.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Markup.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/Settings.h"
#include "desktop/Options.h"
#include "desktop/Rehearsal.h"
#include "desktop/Server.h"
#include "engine/core/Clock.h"
#include "engine/core/Director.h"
#include "engine/core/Scheduler.h"
#include "engine/data/Files.h"
#include "engine/platform/Audio.h"
#include "outside/android/Android.h"
#include "outside/cdn/Preinstall.h"

#include <SDL.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <random>

#include <fcntl.h>
#include <netdb.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <unistd.h>

using namespace engine;
using outside::LocalServers;

namespace {

// As the game asks its phone for it, and as the phone ends the game.
constexpr int AdvertisingIdentifier = 105, Exit = 16;
enum Popup { LeaveQuestion = 1190, Notice = 1191 };
constexpr int BoxZ = 10000;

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

// What a phone shows over the game stands in popups of the game here.
PopupDialog* createBox(int popupId, CommonGameDialog::Answer second = {})
{
    PBase* scene = PBase::getInstance();
    return scene ? CommonGameDialog::createCommonTipsDialog(popupId, scene, {}, std::move(second)) : nullptr;
}

// The back key on the title and on the map. True when nobody can be asked; else she ends the game by the popup's
// button.
bool leavesAtOnce(outside::Android& android)
{
    PopupDialog* question = createBox(LeaveQuestion, [&android](TipDialog*) { android.raise({Exit}); });
    if (question) question->show(PBase::getInstance(), BoxZ);
    return !question;
}

void showNotice(std::string text)
{
    PopupDialog* notice = createBox(Notice);
    if (!notice) return;
    text = markup::escape(text);
    TextHelper::replacePattern(text, "\n", "<br>");
    notice->fillIn({{"<notice>", text}});
    notice->show(PBase::getInstance(), BoxZ);
}

std::string folderOf(char* path)
{
    const std::string folder = path ? path : "";
    SDL_free(path);
    return folder;
}

// Takes a place in the data folder until this program ends. Answers what is in the way; empty when nothing is.
std::string occupy(const std::filesystem::path& place, const char* whenTaken)
{
    const std::filesystem::path folder = place.parent_path();
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (error) return "The folder " + folder.string() + " can't be made: " + error.message();
    const int lock = open((place.string() + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (lock < 0 || access(folder.c_str(), W_OK) != 0)
        return "Nothing can be written in " + folder.string() + ": " + std::strerror(errno);
    return flock(lock, LOCK_EX | LOCK_NB) == 0 ? "" : whenTaken;
}

// Servers know a device by its identifier and its owner by her id in the social network: installations that shared one
// would share a player.
struct Installation {
    std::string identifier, socialId;
};

Installation readInstallation(const std::string& file)
{
    Installation found;
    if (std::ifstream(file) >> found.identifier >> found.socialId && found.identifier.size() == 36 &&
        found.identifier.find_first_not_of("0123456789abcdef-") == std::string::npos)
        return found;
    std::ifstream("/proc/sys/kernel/random/uuid") >> found.identifier;
    std::random_device random;
    found.socialId =
        std::to_string(std::uniform_int_distribution<int64_t>(1'000'000'000'000'000, 8'999'999'999'999'999)(random));
    std::ofstream(file) << found.identifier << '\n' << found.socialId << '\n';
    return found;
}

// Only at an address of this machine can one listen.
bool isHere(const std::string& host)
{
    addrinfo wanted{}, *found = nullptr;
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_STREAM;
    if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) != 0) return false;
    const int probe = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const bool isBound = bind(probe, found->ai_addr, found->ai_addrlen) == 0;
    close(probe);
    freeaddrinfo(found);
    return isBound;
}

// Whoever runs a server could log in as her wherever she goes by the same: others never learn what her own server knows
// her by. They share a second one, for a server may change its address.
Installation installationFor(const Options& options, const std::string& folder, const std::string& own)
{
    if (options.connect && !isHere(options.connect->host)) return readInstallation(own + "elsewhere/installation");
    return readInstallation((options.isRehearsal() ? folder : own) + "installation");
}

int complain(const std::string& what)
{
    std::fprintf(stderr, "%s\n", what.c_str());
    return EXIT_FAILURE;
}

// Where this game writes: there is a folder for each server that is played on.
std::string folderFor(const Options& options, const std::string& own)
{
    if (options.isRehearsal()) return newTemporaryFolder();
    if (!options.connect) return own;
    return own + "elsewhere/" + options.connect->host + '-' + std::to_string(options.connect->port) + '/';
}

// The servers that the game talks to: those of another machine, or its own, which live as long as the result.
std::unique_ptr<LocalServers> reachServers(const std::optional<Address>& elsewhere, const std::string& players)
{
    std::unique_ptr<LocalServers> own;
    Settings reached = settings();
    if (elsewhere) {
        LocalServers::enterAddresses(reached, elsewhere->host, elsewhere->port);
    } else {
        own = std::make_unique<LocalServers>(
            LocalServers::Options{.progressFile = players, .seed = std::random_device{}()});
        own->enterAddresses(reached);
    }
    useSettings(std::move(reached));
    return own;
}

// The seconds count from when the scene is on stage, however slow the machine is. False when it never comes.
bool rehearse(Window& window, const Rehearsal& rehearsal, double seconds)
{
    constexpr double patience = 120;
    int64_t since = -1;
    const auto watch = [&](float) {
        if (since < 0 && rehearsal.isOnStage()) since = Clock::milliseconds();
        if (since >= 0 && static_cast<double>(Clock::milliseconds() - since) >= seconds * 1000) Director::get().end();
    };
    Scheduler::get().schedule(&watch, "rehearsal", watch, 0);
    window.run(patience + seconds);
    Scheduler::get().unschedule(&watch, "rehearsal");
    return since >= 0;
}

int play(const Options& options, const std::string& folder, const std::string& players,
         const Installation& installation)
{
    const Rehearsal rehearsal{options.scene, options.save};
    if (const std::string objection = rehearsal.objection(); !objection.empty()) return complain(objection);

    std::unique_ptr<LocalServers> servers;
    std::unique_ptr<Application> application = std::make_unique<GameApplication>([&]() -> PBase* {
        if (!options.layout.empty()) return create<LayoutScene>(options.layout);
        return options.isRehearsal() ? rehearsal.entrance(servers->game) : createHomepage(nullptr);
    });
    Files::get().setWritablePath(folder + "game/");
    if (options.isRehearsal()) outside::preinstallClothes();
    servers = reachServers(options.connect, players);
    if (servers && !servers->running()) return complain("The game's own server can't start.");
    outside::Android android(folder + "phone/");
    android.setAnswer(AdvertisingIdentifier, installation.identifier);
    android.setSocialId(installation.socialId);
    android.setExitQuestion([&android] { return leavesAtOnce(android); });
    android.setNotices(showNotice);

    const std::unique_ptr<Window> window = Window::open(options.window);
    if (!window) return complain("No window can be opened. --headless plays without one.");
    Audio::openDevice();
    bool hasCome = true;
    if (application->launched()) {
        if (!options.scene.empty() && options.seconds > 0)
            hasCome = rehearse(*window, rehearsal, options.seconds);
        else
            window->run(options.seconds);
    }
    Director::get().shutDown();
    application = nullptr; // while there is a window, which its pictures need
    Audio::closeDevice();
    return hasCome ? EXIT_SUCCESS : complain(options.scene + " has not come on stage.");
}

} // namespace

int main(int count, char** arguments)
{
    const std::optional<Options> options = readOptions(count, arguments);
    if (!options) return complain(Help);
    if (options->help) return std::puts(Help), EXIT_SUCCESS;

    Files::get().setPackageRoot(folderOf(SDL_GetBasePath()) + "../../package");
    // Another name would leave the players behind that are there already.
    const std::string own = folderOf(SDL_GetPrefPath("", "ribbon-lane"));
    if (own.empty() && !options->isRehearsal())
        return complain(std::string("There is no data folder: ") + SDL_GetError());
    const std::string players = options->connect || options->isRehearsal() ? "" : own + "players.db";
    if (!players.empty()) {
        const std::string obstacle =
            occupy(players, "The game is running already, or its server alone, which says how to play on it.");
        if (!obstacle.empty()) return complain(obstacle);
    }
    if (options->serve) return runServers(options->serve->host, options->serve->port, players, options->seconds);

    const std::string folder = folderFor(*options, own);
    if (const std::string obstacle = occupy(folder + "game", "The game is running already."); !obstacle.empty())
        return complain(obstacle);
    const int result = play(*options, folder, players, installationFor(*options, folder, own));
    if (options->isRehearsal()) std::filesystem::remove_all(folder);
    return result;
}
