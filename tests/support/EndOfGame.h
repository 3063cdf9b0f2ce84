#pragma once

#include "Classes/common/PBase.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/DataManager.h"
#include "Classes/game/util/GameManager.h"
#include "Classes/game/util/GdprManager.h"
#include "Classes/game/util/ItemDataManager.h"
#include "Classes/game/util/NetworkHelper.h"
#include "engine/UserDefaults.h"
#include "gxlib/GXRemoteTextureManager.h"
#include "tests/support/Player.h"

// Ends the game as the end of its process does: what it remembers lies in the player's folder alone.
inline void endGame(Player& player)
{
    player.stop();
    PBase::logout();
    SceneManager::s_inServerLogoutProcess = false;
    gxlib::GXRemoteTextureManager::destoryInstance();
    GdprManager::destroyInstance();
    ItemDataManager::destroyInstance();
    GameManager::destroyInstance();
    DataManager::destroyInstance();
    NetworkHelper::s_server.clear();
    engine::UserDefaults::reload();
}
