#pragma once

#include "config/tables/Draws.h"
#include "config/tables/General.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "config/tables/Outfits.h"
#include "config/tables/Purchases.h"
#include "config/tables/Shops.h"
#include "config/tables/Story.h"
#include "outside/LocalServers.h"
#include "tests/support/ConfigWorld.h"
#include "tests/support/Wire.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

// All servers with a small world to play in: level 101 wants A1 and B2, item by item one has them. Everything is owned
// by the player "ann" except the items ending in 9.
class Town : public testing::Test {
protected:
    Town() : servers({.startFile = folder.path / "start.json"}), ann(port()) {}

    int port() { return servers.game.listener().port(); }
    // The server's own picture of ann.
    outside::Player known() { return servers.game.snapshot().players.at(ann.code); }
    void change(const std::function<void(outside::Player&)>& change)
    {
        servers.game.change([&](outside::World& world) { change(world.players.at(ann.code)); });
    }

    struct Folder {
        Folder()
        {
            std::filesystem::create_directories(path / "content");
            std::ofstream(path / "start.json")
                << R"({"start":{"10001":2000,"20001":100,"310001":1,"320001":1,"330001":1,"340001":1,"380001":1,"510001":1},)"
                   R"("levels":{"2":{"390001":1}},"ageSurvey":{"20001":10}})";
        }
        ~Folder() { std::filesystem::remove_all(path); }
        std::filesystem::path path = std::filesystem::temp_directory_path() / ("town-" + std::to_string(getpid()));
    } folder;
    struct Tables {
        Tables();
        ConfigWorld world;
    } tables;
    outside::LocalServers servers;
    wire::Player ann;
};
