/*
 * Runs the local servers in this process and then sleeps until a signal or the end of the given
 * time. Signals are not handled but blocked and waited for, so the function returns normally and
 * the servers are taken down by their destructor.
 */
#include "desktop/Server.h"

#include "config/Settings.h"
#include "framework/crypto/ZvDecryptFileUtils.h"
#include "outside/LocalServers.h"

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <random>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

// This machine as others on its network see it; empty without a network.
std::string ownAddress()
{
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(9);
    inet_pton(AF_INET, "192.0.2.1", &place.sin_addr); // anywhere outside; nothing is sent
    const int way = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    socklen_t size = sizeof place;
    char text[INET_ADDRSTRLEN] = "";
    // Connecting a datagram socket only picks a route, and getsockname() then overwrites the place
    // with this end's address. If either fails, the text stays empty.
    if (connect(way, reinterpret_cast<sockaddr*>(&place), size) == 0 &&
        getsockname(way, reinterpret_cast<sockaddr*>(&place), &size) == 0)
        inet_ntop(AF_INET, &place.sin_addr, text, sizeof text);
    close(way);
    return text;
}

} // namespace

int runServers(const std::string& host, int port, const std::string& progressFile, double seconds)
{
    sigset_t ending;
    sigemptyset(&ending);
    sigaddset(&ending, SIGINT);
    sigaddset(&ending, SIGTERM);
    // Must come before the servers start, because threads inherit the mask. A thread without it
    // could receive the signal, whose default action ends the process at once.
    pthread_sigmask(SIG_BLOCK, &ending, nullptr); // for the servers' threads as well

    if (!ZvDecryptFileUtils::install(settings().assetScramble)) return EXIT_FAILURE;
    const outside::LocalServers servers(
        {.progressFile = progressFile, .host = host, .port = port, .seed = std::random_device{}()});
    if (!servers.running()) return EXIT_FAILURE;
    const std::string address = host == "0.0.0.0" ? ownAddress() : host;
    std::printf("Play with ./run --connect %s:%d. Ctrl+C ends the server.\n", address.c_str(), port);
    std::fflush(stdout);

    constexpr double forEver = 1e9;
    double whole = 0;
    // 2.5 seconds become 2 whole ones and 500,000,000 nanoseconds.
    const double part = std::modf(seconds > 0 ? std::min(seconds, forEver) : forEver, &whole);
    const timespec patience{static_cast<time_t>(whole), static_cast<long>(part * 1e9)};
    // Running out of time gives EAGAIN and ends the loop; only an interrupted wait starts again.
    while (sigtimedwait(&ending, nullptr, &patience) < 0 && errno == EINTR) {
    }
    return EXIT_SUCCESS;
}
