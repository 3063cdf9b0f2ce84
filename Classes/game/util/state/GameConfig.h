#pragma once

#include <string>
#include <vector>

// The game servers of "version/game_config.json", read at the first use.
class GameConfig {
public:
    static GameConfig* getInstance();

    std::vector<std::string> serverUrls;
    int curServer = 1; // counts from 1

    // Reads the file again.
    void load();
    // The first one if the chosen one isn't there. Empty without any: requests then fail.
    std::string getServerUrl() const;

private:
    GameConfig() { load(); }
};
