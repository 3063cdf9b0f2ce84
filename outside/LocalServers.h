#pragma once

#include "outside/Journal.h"
#include "outside/cdn/ContentNetwork.h"
#include "outside/hosts/Neighbours.h"
#include "outside/server/GameServer.h"

#include <string>

struct Settings;

namespace outside {

// Everything that the game reaches through the network, within this program: game server, content delivery network and
// the small hosts. They run from construction to destruction. The engine's files must know the application package by
// then, for the servers read its tables.
class LocalServers {
public:
    // Of the game server where others shall find it; the last that leaves room for its neighbours.
    static constexpr int UsualPort = 8080, LastPort = 65533;

    struct Options {
        std::string progressFile; // where players are kept; empty: nowhere
        std::string startFile = "content/server/start.json";
        std::string host = "127.0.0.1"; // "0.0.0.0" also serves clients on other machines
        int port = 0;                   // of the game server, the others take the next ones; 0: free ones
        unsigned seed = 1;              // of all luck; who plays wants another one with each start
    };

    explicit LocalServers(const Options& options);

    // False when a port could not be taken, or the progress file can't be used.
    bool running() const;

    // Enters the addresses, so that a client with these settings talks to these servers.
    void enterAddresses(Settings& settings) const;
    // The same for servers that another program has started at this port.
    static void enterAddresses(Settings& settings, const std::string& host, int port);

    Journal journal; // what all of them were asked
    ContentNetwork contentNetwork;
    Neighbours neighbours;
    GameServer game;
};

} // namespace outside
