#include "outside/LocalServers.h"

#include "config/Settings.h"

namespace outside {

LocalServers::LocalServers(const Options& options)
    : contentNetwork(options.contentFolder, journal, options.host, options.port ? options.port + 1 : 0),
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
    return contentNetwork.listener().port() && neighbours.listener().port() && game.listener().port();
}

void LocalServers::enterAddresses(Settings& settings) const
{
    const std::string others = neighbours.listener().address();
    auto& addresses = settings.addresses;
    addresses.gameServer = game.listener().address();
    addresses.releasedServers = {addresses.gameServer};
    addresses.upgradeServer = game.listener().address();
    addresses.contentNetwork = contentNetwork.listener().address() + '/';
    addresses.analytics = others;
    addresses.regionService = others;
    addresses.failureReports = others;
    addresses.website = others;
    addresses.noticePage = others + '/';
}

} // namespace outside
