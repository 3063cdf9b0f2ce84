/*
 * Sets up the game's data managers for a test without a running game, with a clock that stands
 * still until the test moves it. A test collects items through `add` and `addDress`, and `build`
 * then hands all of them to the tables and the item manager. The destructor takes the shared
 * managers down again, so that the next test starts without this one's state.
 */
#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "config/ConfigLanguageSetting.h"
#include "config/tables/Items.h"
#include "engine/core/Clock.h"
#include "engine/core/Events.h"
#include "tests/support/ConfigWorld.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::Clock::advance;
using testing::ElementsAre;
using testing::IsEmpty;

// A player without anything, in a game with a few items: values, and whatever a test adds.
class World : public testing::Test {
protected:
    static constexpr int Noon = 1'767'268'800; // the first of January 2026, 12:00 UTC: an hour into the game's day
    static constexpr int Hour = 3600, Day = 24 * Hour;

    // The clock is switched first, because `setTime` ties the server's time to the uptime of that
    // moment.
    World()
    {
        engine::Clock::useManual();
        ConfigLanguageSetting::instance()->setCurLanguage(0);
        setTime(Noon);
        DataManager::getInstance()->setFormalAppCode(1);
        DataManager::getInstance()->createPersonalTablesInLocalDB();
        for (const int id : {10001, 20001, 30001, 30002, 30003, 30004, 50121, 1200003, 3000001, 3000002, 3100001})
            add({.Key = std::to_string(id), .limit = 999});
    }
    // The counting receivers come back here, which also drops those a test has put in with
    // references to itself. `tables` is a member and so still exists while the managers go.
    ~World() override
    {
        GameTaskUtils::receivers() = receivers_;
        PBase::logout();
        GameManager::destroyInstance();
        ItemDataManager::destroyInstance();
        DataManager::destroyInstance();
        engine::Clock::useMachine();
    }

    // Only collects the row; the game sees it after `build`. The type is the id without its last
    // four digits: 50121 gives 5 and 1200003 gives 120. A zero in `hide` or `star` becomes 1.
    void add(ItemTemplate row)
    {
        row.type = row.id() / 10000;
        row.hide = row.hide == 0 ? 1 : row.hide;
        if (row.star == 0) row.star = 1;
        rows_.push_back(std::move(row));
    }
    // The item takes its key from the looks, whatever key it came with, and a limit of 99 unless
    // it has one.
    void addDress(DressTemplate looks, ItemTemplate item = {})
    {
        item.Key = looks.Key;
        if (item.limit == 0) item.limit = 99;
        add(std::move(item));
        looks_.push_back(std::move(looks));
    }
    // The lists are kept, so a second call passes on the earlier rows together with those added
    // since.
    void build()
    {
        tables.set(rows_);
        tables.set(looks_);
        items().initConfigData();
    }

    static void setTime(int time)
    {
        ScheduleManager::getInstance()->setServerTime(time, static_cast<int>(engine::Clock::uptime()));
    }
    static ItemDataManager& items() { return *ItemDataManager::getInstance(); }
    static GameManager& game() { return *GameManager::getInstance(); }

    template <class Item>
    static std::vector<int> idsOf(const std::vector<Item*>& list)
    {
        std::vector<int> ids;
        for (const Item* item : list) ids.push_back(item->id);
        return ids;
    }

    ConfigWorld tables;

private:
    // Nobody counts what isn't asked for.
    const GameTaskUtils::Receivers receivers_ = std::exchange(GameTaskUtils::receivers(), {});
    std::vector<ItemTemplate> rows_;
    std::vector<DressTemplate> looks_;
};
