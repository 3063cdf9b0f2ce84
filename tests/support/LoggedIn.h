#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/NetworkHelper.h"
#include "Classes/game/util/purchases/IapCooldownManager.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "config/ConfigTableWriter.h"
#include "config/Settings.h"
#include "engine/data/Files.h"
#include "outside/LocalServers.h"
#include "outside/server/Guides.h"
#include "tests/support/Player.h"
#include "tests/support/Wire.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

// Stands in the place of another scene.
class Neighbour : public PBase {
public:
    bool init(GameNumber number)
    {
        // Set before the base class starts, so that getGameNumber() gives the right answer even if
        // it is asked during PBase::init().
        number_ = number;
        return PBase::init();
    }
    GameNumber getGameNumber() const override { return number_; }

private:
    GameNumber number_{};
};

// A player of the sample game with what she owns at its beginning, and with the game server in reach. The stage is
// empty.
class LoggedIn : public testing::Test {
protected:
    explicit LoggedIn(Size screen = {768, 1363}) : player(screen)
    {
        server.begin();
        // Client and server get the same guide position; if only one had it, the two would
        // disagree about what she has seen.
        GuideModel::getInstance()->guideIndex = outside::AfterAllGuides;
        servers.game.change(
            [this](outside::World& world) { world.find(server.code)->guideStage = outside::AfterAllGuides; });
        // The singletons outlive a test, so old data is wiped first. The user code has to follow,
        // or the wipe would take it along.
        GameManager::getInstance()->playerData = {};
        GameManager::getInstance()->summaryData = {};
        GameManager::getInstance()->playerData.userCode = server.code;
        DataManager* data = DataManager::getInstance();
        data->setFormalAppCode(server.code);
        data->setFormalToken(server.token);
        data->createPersonalTablesInLocalDB();
        Settings local = former_;
        servers.enterAddresses(local);
        useSettings(local);
        NetworkHelper::s_server = local.addresses.gameServer;

        // The configuration is read only while dressMap is empty, which spares later tests the
        // work. Restoring happens each time and comes before the counts, which belong to this
        // player.
        if (catalogue.dressMap.empty()) catalogue.initConfigData();
        catalogue.restoreToConfigData();
        // The copy needs a name: the loop refers to items inside it, and an unnamed one could be
        // gone before the first round.
        const outside::World world = servers.game.snapshot();
        for (const auto& [itemId, count] : world.players.at(server.code).items)
            catalogue.setItemCountById(itemId, count);
        // After the loop, so that these values win over whatever the server holds for the same
        // items.
        catalogue.setItemCountById(ItemId::Stamina, 30);
        catalogue.setItemCountById(ItemId::MaxStamina, 30);
        catalogue.setItemCountById(ItemId::PlayerLevel, 1);
    }
    ~LoggedIn() override
    {
        PBase::logout();
        for (const SceneRow& row : scenes_) exchangeSceneRow(row);
        NetworkHelper::s_server.clear();
        useSettings(former_);
        IapCooldownManager::destroyInstance();
        IapGiftPackageManager::destroyInstance();
        DataManager::destroyInstance();
        // The folder leaves the search paths before the tables are released, so that their next
        // reading can't find the test's rows again.
        if (!changedTables_.empty()) engine::Files::get().setSearchPaths({});
        for (ConfigTable* table : changedTables_) table->release();
    }

    // With a scene that only bears the number, as long as the test runs.
    template <GameNumber Number>
    void replace()
    {
        // The copy keeps the rest of the row as it was. What exchangeSceneRow() returns is the
        // former row, kept for the destructor.
        SceneRow row = sceneRow(Number);
        row.create = [](SceneEnterCommand*) -> PBase* { return engine::create<Neighbour>(Number); };
        row.preload = nullptr;
        scenes_.push_back(exchangeSceneRow(row));
    }
    // In place of the sample game's rows.
    template <class Record>
    void table(const std::vector<Record>& rows)
    {
        // This lies in the Player's own folder, which is deleted with the Player.
        const std::string folder = engine::Files::get().writablePath() + "tables/";
        const std::filesystem::path file = folder + Record::table.file();
        std::filesystem::create_directories(file.parent_path());
        const auto bytes = writeConfigTable(rows);
        // The stream is a temporary and closes at the end of this statement, so the file is
        // complete before the table is released and read anew.
        std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        engine::Files::get().addSearchPath(folder, true);
        Record::Release();
        changedTables_.push_back(&Record::table);
    }
    void open(GameNumber number, SceneEnterCommand* command)
    {
        SceneManager::getInstance()->pushScene(number, command);
        SceneManager::getInstance()->showTopEntryScene(false);
        // A failed assertion leaves open() but not the test that called it.
        ASSERT_TRUE(player.waitUntil([number] { return shown() == number; }));
        player.step(2);
    }
    static GameNumber shown()
    {
        return PBase::getInstance() ? PBase::getInstance()->getGameNumber() : GameNumber::None;
    }

    // The order of these members matters: the Player sets up clock, folders and window, then the
    // servers start, and the account's connection needs their port.
    Player player;
    outside::LocalServers servers{{}};
    wire::Player server{servers.game.listener().port()};
    ItemDataManager& catalogue = *ItemDataManager::getInstance();

private:
    std::vector<SceneRow> scenes_;
    std::vector<ConfigTable*> changedTables_;
    // Initialised before the constructor's body runs, so it holds the settings from before the
    // local addresses were entered.
    const Settings former_ = settings();
};
