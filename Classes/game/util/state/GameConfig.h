#pragma once

#include <string>
#include <vector>

// Where the game asks for its server: the list of "version/game_config.json", read at the first use.
class GameConfig {
public:
    static GameConfig* getInstance();

    std::vector<std::string> serverUrls;
    int curServer = 1; // counts from 1

    // Reads the file again.
    void load();
    // The first one if the chosen one isn't there. Empty without any: requests then fail. A run with servers of its own
    // asks those.
    std::string getServerUrl() const;

private:
    GameConfig() { load(); }
};
