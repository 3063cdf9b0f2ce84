#pragma once

#include "Classes/game/util/storage/DataManager.h"
#include "config/Settings.h"
#include "engine/core/Clock.h"
#include "engine/core/Events.h"
#include "engine/data/Files.h"
#include "engine/data/UserDefaults.h"
#include "engine/graphics/View.h"
#include "framework/bridge/QzUtils.h"
#include "framework/crypto/ZvDecryptFileUtils.h"
#include "outside/android/Android.h"
#include "tests/support/Player.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

using namespace engine;
using outside::Android;
using testing::ElementsAre;
using testing::IsEmpty;

// Reads the scrambled files of the package, as the game does.
struct GameFiles {
    GameFiles() { ZvDecryptFileUtils::install(settings().assetScramble); }
};

// The client with an empty stage and an Android side.
class Phone : public testing::Test {
protected:
    Phone() { UserDefaults::reload(); }
    ~Phone() override
    {
        for (EventListener* listener : listeners_) Events::get().remove(listener);
        QzUtils::stop();
        DataManager::destroyInstance();
    }

    // Notes an event, with its text or number, whenever it comes.
    void listenTo(const std::string& name)
    {
        if (!heard_.insert(name).second) return;
        listeners_.push_back(Events::get().on(name, [this, name](Event& event) {
            std::string note = name;
            if (event.has<std::string>()) note += ":" + *event.get<std::string>();
            if (event.has<int>()) note += "=" + std::to_string(*event.get<int>());
            events.push_back(note);
        }));
    }

    const GameFiles files;
    Player player;
    Android android{Files::get().writablePath() + "phone/"};
    std::vector<std::string> events;

private:
    std::vector<Ref<EventListener>> listeners_;
    std::set<std::string> heard_;
};
