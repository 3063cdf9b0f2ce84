/*
 * Builds the three servers around one journal and points a client's settings at them. Whether they
 * run here or in another program, three base addresses go through enter, so the settings are
 * filled alike.
 */
#include "outside/LocalServers.h"

#include "config/Settings.h"

namespace outside {

namespace {

void enter(Settings& settings, const std::string& game, const std::string& contentNetwork, const std::string& others)
{
    auto& addresses = settings.addresses;
    addresses.gameServer = addresses.upgradeServer = game;
    addresses.isGameServerOwn = true;
    addresses.releasedServers = {game};
    // This address and noticePage end in "/", the others don't.
    addresses.contentNetwork = contentNetwork + '/';
    addresses.analytics = addresses.regionService = addresses.failureReports = addresses.website = others;
    addresses.noticePage = others + '/';
}

} // namespace

// Port 8080 puts the others at 8081 and 8082. Port 0 is passed on as 0, since 1 and 2 would be
// real ports.
LocalServers::LocalServers(const Options& options)
    : contentNetwork(journal, options.host, options.port ? options.port + 1 : 0),
      neighbours(journal, options.host, options.port ? options.port + 2 : 0),
      game({.progressFile = options.progressFile,
            .startFile = options.startFile,
            .host = options.host,
            .port = options.port,
            .seed = options.seed},
           contentNetwork, journal)
{
}

bool LocalServers::running() const
{
    return contentNetwork.listener().port() && neighbours.listener().port() && game.running();
}

void LocalServers::enterAddresses(Settings& settings) const
{
    enter(settings, game.listener().address(), contentNetwork.listener().address(), neighbours.listener().address());
}

void LocalServers::enterAddresses(Settings& settings, const std::string& host, int port)
{
    // Relies on the constructor's port order, so it doesn't fit servers started with port 0.
    const auto address = [&](int next) { return "http://" + host + ':' + std::to_string(port + next); };
    enter(settings, address(0), address(1), address(2));
}

} // namespace outside
