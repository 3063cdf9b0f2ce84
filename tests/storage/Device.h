#pragma once

#include "Classes/game/util/storage/DataManager.h"
#include "tests/support/WritableFolder.h"

#include <gtest/gtest.h>

// A phone on which the game is installed for the first time.
class Device : public testing::Test {
protected:
    Device();
    ~Device() override { DataManager::destroyInstance(); }

    static DataManager& data() { return *DataManager::getInstance(); }
    static void restart() { DataManager::destroyInstance(); }

    static void logIn(int appCode)
    {
        ASSERT_EQ(data().setFormalAppCode(appCode), 0);
        ASSERT_EQ(data().createPersonalTablesInLocalDB(), 0);
    }

    // Runs SQL on "local.db" behind the game's back. Gives the first column of the rows.
    static std::vector<std::string> tamper(const std::string& sql);

    WritableFolder folder;
};
