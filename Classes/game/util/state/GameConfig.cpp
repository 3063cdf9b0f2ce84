/*
 * Reads the list of game servers from a JSON file and picks the address to ask.
 */
#include "Classes/game/util/state/GameConfig.h"

#include "config/Settings.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"

GameConfig* GameConfig::getInstance()
{
    static GameConfig config;
    return &config;
}

void GameConfig::load()
{
    // Reset before reading, so that a second load doesn't append to the old list and a failed one
    // leaves an empty list with server 1.
    serverUrls.clear();
    curServer = 1;
    const engine::Bytes file = engine::Files::get().read("version/game_config.json");
    const auto json = engine::Json::parse({reinterpret_cast<const char*>(file.data()), file.size()});
    if (!json) {
        engine::Log::write(engine::Log::Error, "GameConfig", "there is no list of game servers");
        return;
    }
    curServer = json->getInt("CurServer", 1);
    // Entries without an address are skipped, so curServer counts only those that have one.
    for (const engine::Json& server : json->get("ServerInfos"))
        if (std::string url = server.getText("ServerUrl"); !url.empty()) serverUrls.push_back(std::move(url));
}

std::string GameConfig::getServerUrl() const
{
    if (settings().addresses.isGameServerOwn) return settings().addresses.gameServer;
    if (serverUrls.empty()) return {};
    // A curServer of 2 gives index 1. A 0 wraps round to the largest number and so falls back to
    // the first server below.
    const auto index = static_cast<std::size_t>(curServer) - 1;
    return serverUrls[index < serverUrls.size() ? index : 0];
}
