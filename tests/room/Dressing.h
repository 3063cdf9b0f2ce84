#pragma once

#include "Classes/game/scene/LevelResultRecord.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/dressup/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/RoomScrollItem.h"
#include "Classes/game/scene/dressup/RoomScrollLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/DataManager.h"
#include "Classes/game/util/GameManager.h"
#include "Classes/game/util/ItemDataManager.h"
#include "Classes/game/util/ItemIds.h"
#include "Classes/game/util/NetworkHelper.h"
#include "config/Settings.h"
#include "engine/Events.h"
#include "outside/LocalServers.h"
#include "tests/support/Player.h"
#include "tests/support/Wire.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

// Stands in the place of another scene.
class Neighbour : public PBase {
public:
    bool init(GameNumber number)
    {
        number_ = number;
        return PBase::init();
    }
    GameNumber getGameNumber() const override { return number_; }

private:
    GameNumber number_{};
};

// A player of the sample game before her wardrobe, with the game server in reach.
class Dressing : public testing::Test {
protected:
    explicit Dressing(Size screen = {768, 1363}) : player(screen)
    {
        server.begin();
        GameManager::getInstance()->playerData = {};
        GameManager::getInstance()->playerData.userCode = server.code;
        DataManager* data = DataManager::getInstance();
        data->setFormalAppCode(server.code);
        data->setFormalToken(server.token);
        data->createPersonalTablesInLocalDB();
        Settings local = former_;
        servers.enterAddresses(local);
        useSettings(local);
        NetworkHelper::s_server = local.addresses.gameServer;

        if (catalogue.dressMap.empty()) catalogue.initConfigData();
        catalogue.restoreToConfigData();
        const outside::World world = servers.game.snapshot();
        for (const auto& [itemId, count] : world.players.at(server.code).items)
            catalogue.setItemCountById(itemId, count);
        catalogue.setItemCountById(ItemId::Stamina, 30);
        catalogue.setItemCountById(ItemId::MaxStamina, 30);
        for (auto& [id, dress] : catalogue.dressMap) dress.setIsNewItem(false, false);
        replace<GameNumber::ChapterMap>();
        replace<GameNumber::RatingNewScene>();
    }
    ~Dressing() override
    {
        SceneManager::getInstance()->clear();
        for (const SceneRow& row : scenes_) exchangeSceneRow(row);
        NetworkHelper::s_server.clear();
        useSettings(former_);
        DataManager::destroyInstance();
    }

    void enter(RoomFields fields)
    {
        SceneManager::getInstance()->clear();
        SceneManager::getInstance()->pushScene(GameNumber::ChapterMap, ChapterMapCommand::create(0, 1, 101));
        SceneManager::getInstance()->showTopEntryScene(false);
        player.waitUntil([] { return shown() == GameNumber::ChapterMap; });
        SceneManager::getInstance()->pushScene(GameNumber::Room, RoomCommand::create(std::move(fields)));
        SceneManager::getInstance()->showTopEntryScene(false);
        room = player.waitForScene<Room>();
        ASSERT_TRUE(room);
        menu = room->getRoomMenu();
        player.wait(1);
    }
    void enter(int level) { enter({.taskId = level, .clothesSet = ClothesSet("")}); }

    // Opens a category by its name in layouts, and waits until the menu stands still.
    void open(const std::string& category) { tapAndSettle(category + "_icon"); }
    void tapAndSettle(const std::string& name)
    {
        player.tap(name);
        settle();
    }
    void settle()
    {
        player.step(2);
        player.waitUntil([this] { return !menu->isSliding(); });
        player.step(2);
    }
    RoomScrollItem* entry(int itemId)
    {
        RoomScrollLayer* list = menu->getCurViewRoomScrollLayer();
        RoomScrollItem* found = list ? list->getRoomItemByItemId(itemId) : nullptr;
        if (!found) ADD_FAILURE() << "no entry of " << itemId;
        return found;
    }
    void tapItem(int itemId)
    {
        if (RoomScrollItem* found = entry(itemId)) {
            menu->getCurViewRoomScrollLayer()->scrollToItemById(itemId);
            player.step(2);
            player.tap(found);
            player.step(2);
        }
    }
    int worn(DressType slot) const { return room->getRoomModel()->outfit().getItem(slot); }
    // As the clothes' text, without the looks.
    std::string worn() const
    {
        std::string text;
        for (const auto& [slot, itemId] : room->getRoomModel()->outfit().clothesMap())
            text += (text.empty() ? "" : " ") + std::to_string(itemId);
        return text;
    }
    static GameNumber shown()
    {
        return PBase::getInstance() ? PBase::getInstance()->getGameNumber() : GameNumber::None;
    }

    Player player;
    outside::LocalServers servers{{}};
    wire::Player server{servers.game.listener().port()};
    ItemDataManager& catalogue = *ItemDataManager::getInstance();
    Room* room = nullptr;
    RoomMenuLayer* menu = nullptr;

private:
    template <GameNumber Number>
    void replace()
    {
        SceneRow row = sceneRow(Number);
        row.create = [](SceneEnterCommand*) -> PBase* { return engine::create<Neighbour>(Number); };
        row.preload = nullptr;
        scenes_.push_back(exchangeSceneRow(row));
    }
    std::vector<SceneRow> scenes_;
    const Settings former_ = settings();
};
