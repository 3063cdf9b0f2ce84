#pragma once

#include "Classes/GameApplication.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/NetworkHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "config/Settings.h"
#include "engine/data/Files.h"
#include "framework/bridge/QzUtils.h"
#include "framework/crypto/ZvDecryptFileUtils.h"
#include "gxlib/GXRemoteTextureManager.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "tests/support/EndOfGame.h"
#include "tests/support/Player.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

// Stands where the map is, and notes what the title wants it to show.
class Arrival : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::ChapterMap; }
};

// The whole game from its start, with its servers and its phone. It ends on the map.
class Town {
public:
    explicit Town(Size screen = {768, 1363}) : player(screen)
    {
        SceneRow row = sceneRow(GameNumber::ChapterMap);
        row.create = [](SceneEnterCommand*) -> PBase* { return engine::create<Arrival>(); };
        row.preload = nullptr;
        map_ = exchangeSceneRow(row);
        Settings local = settings();
        servers.enterAddresses(local);
        useSettings(std::move(local));
    }
    ~Town()
    {
        stop();
        exchangeSceneRow(map_);
        useSettings(former_);
    }

    void start() { player.start(std::make_unique<GameApplication>()); }
    void stop() { endGame(player); }
    // Up to the buttons; the news are put away.
    void open()
    {
        start();
        EXPECT_TRUE(player.waitUntil([this] { return player.find("repair_btn") != nullptr; }, 30));
        closeNews();
    }
    void closeNews()
    {
        if (player.waitUntil([this] { return player.find("notice_close") != nullptr; }, 1)) player.tap("notice_close");
        player.wait(1.1);
    }
    // A new player chooses the first look.
    void becomePlayer()
    {
        player.tap("play_btn");
        player.tap("confirm_btn");
        arrive();
    }
    ChapterMapCommand* arrive()
    {
        auto* map = player.waitForScene<Arrival>(30);
        return map ? commandAs<ChapterMapCommand>(map->enterCommand()) : nullptr;
    }
    bool shows(const std::string& name) { return player.find(name) != nullptr; }
    // What the server was asked last at this path; "" for nothing.
    std::string sent(const char* path)
    {
        const auto entry = servers.journal.last(path);
        return entry ? entry->sent : "";
    }
    // The next replies from this path.
    void answer(const char* path, int rt, int times = 1)
    {
        servers.game.listener().addFault({.path = path, .times = times, .rt = rt});
    }

    Player player;
    const Settings former_ = settings();
    const bool scrambled_ = ZvDecryptFileUtils::install(former_.assetScramble);
    outside::Android android{Files::get().writablePath() + "phone/"};
    outside::LocalServers servers{{}};

private:
    SceneRow map_;
};

class Title : public testing::Test, public Town {};
