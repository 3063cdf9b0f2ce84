#include "desktop/Server.h"

#include "config/Settings.h"
#include "framework/ZvDecryptFileUtils.h"
#include "outside/LocalServers.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>

int runServers(const std::string& host, int port, const std::string& progressFile)
{
    sigset_t ending;
    sigemptyset(&ending);
    sigaddset(&ending, SIGINT);
    sigaddset(&ending, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ending, nullptr); // for the servers' threads as well

    if (!ZvDecryptFileUtils::install(settings().assetScramble)) return EXIT_FAILURE;
    const outside::LocalServers servers({.progressFile = progressFile, .host = host, .port = port});
    if (!servers.running()) return EXIT_FAILURE;
    std::printf("Game server at %s. Ctrl+C ends it.\n", servers.game.listener().address().c_str());
    std::fflush(stdout);

    int signal = 0;
    sigwait(&ending, &signal);
    return EXIT_SUCCESS;
}
