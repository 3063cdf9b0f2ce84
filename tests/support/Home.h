/*
 * Brings up a local server with one registered player and fills in the login by hand, so that
 * requests can be tested without a title or a map. Settings are switched to the local addresses
 * before the account is made, and its code and token are then given to the data classes. Events
 * and reply codes are noted in vectors for the tests to compare. The destructor undoes all this,
 * since the settings and managers are shared by the whole process.
 */
#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "config/Settings.h"
#include "engine/core/Clock.h"
#include "engine/core/Events.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "framework/bridge/QzUtils.h"
#include "framework/crypto/ZvDecryptFileUtils.h"
#include "outside/LocalServers.h"
#include "outside/android/Android.h"
#include "tests/support/Player.h"
#include "tests/support/Wire.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

// A player who is logged in at the local game server, on an empty stage.
class Home : public testing::Test {
protected:
    Home()
    {
        // Only a copy gets the local addresses; former_ keeps the settings that the destructor
        // puts back.
        Settings local = former_;
        servers.enterAddresses(local);
        useSettings(local);
        NetworkHelper::s_server = local.addresses.gameServer;

        // Has to come before the code and the token are read below, as the server hands them out
        // here.
        EXPECT_TRUE(ann.begin());
        DataManager& data = *DataManager::getInstance();
        data.setFormalAppCode(ann.code);
        data.setFormalToken(ann.token);
        data.createPersonalTablesInLocalDB();
        ItemDataManager::getInstance()->initConfigData();
        GameManager::getInstance()->playerData.userCode = ann.code;
        for (const char* name : {"zvServerLogout", "zvServerMaintenance", "EVENT_SHOW_TEXTTIPS"})
            listeners_.emplace_back(Events::get().on(name, [this, name](Event& event) {
                // An event without a text is noted with its name and a bare colon and space, as in
                // "zvServerLogout: ".
                events.push_back(name + (": " + event.valueOr<std::string>("")));
            }));
    }
    ~Home() override
    {
        // The listeners hold a pointer to this fixture, so they go before anything else is taken
        // down.
        for (EventListener* listener : listeners_) Events::get().remove(listener);
        // The queues are static; what is still waiting in them would otherwise be there for the
        // next test.
        NetworkMsgQueue::clearQueue();
        NetworkMsgQueue::clearAutoQueue();
        PBase::logout();
        GameManager::destroyInstance();
        ItemDataManager::destroyInstance();
        DataManager::destroyInstance();
        QzUtils::stop();
        NetworkHelper::s_server.clear();
        useSettings(former_);
    }

    // Notes the code of a reply.
    ReplyCallback note()
    {
        // The callback keeps a pointer to the fixture and must not be called after its end.
        return [this](int code, const Json*) { codes.push_back(code); };
    }
    // Until what was sent has been answered.
    void wait() { player.step(3); }
    // What a request carried as "data", in the order of the keys.
    std::string dataOf(const std::string& path) const
    {
        const auto entry = servers.journal.last(path);
        if (!entry) return "nothing was sent";
        const std::string& sent = entry->sent;
        // The search starts behind the first character to skip the outer brace. From
        // {"data":{"id":5},"response-auth":"x"} this cuts {"id":5}.
        const std::size_t begin = sent.find('{', 1);
        return sent.substr(begin, sent.find(",\"response-auth\"") - begin);
    }

    // The first member, so the unscrambling of assets is installed before the player and the
    // others are built.
    struct GameFiles {
        GameFiles() { ZvDecryptFileUtils::install(settings().assetScramble); }
    } files;
    Player player;
    outside::Android android{Files::get().writablePath() + "phone/"};
    outside::LocalServers servers{{}};
    // Declared after the servers, because it needs the port that they listen on.
    wire::Player ann{servers.game.listener().port()};
    std::vector<std::string> events;
    std::vector<int> codes;

private:
    // Taken when the members are built, which is before the constructor's body changes the
    // settings.
    const Settings former_ = settings();
    std::vector<Ref<EventListener>> listeners_;
};
