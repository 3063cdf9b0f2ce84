/*
 * Takes down the state that would otherwise outlive a test within one process. The player is
 * stopped first, so that no frame runs while the singletons go one after another; Journey calls
 * this from its destructor, while its server and settings still stand.
 */
#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/NetworkHelper.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "engine/data/UserDefaults.h"
#include "gxlib/GXModelTextureUpdateManager.h"
#include "gxlib/GXRemoteTextureManager.h"
#include "mail/MailManager.h"
#include "tests/support/Player.h"

// Ends the game as the end of its process does: what it remembers lies in the player's folder alone.
inline void endGame(Player& player)
{
    player.stop();
    PBase::logout();
    // A static flag has no instance to go down with, so it is put back by hand.
    SceneManager::s_inServerLogoutProcess = false;
    gxlib::GXModelTextureUpdateManager::destoryInstance();
    gxlib::GXRemoteTextureManager::destoryInstance();
    MailManager::destroyInstance();
    GdprManager::destroyInstance();
    ItemDataManager::destroyInstance();
    GameManager::destroyInstance();
    DataManager::destroyInstance();
    NetworkHelper::s_server.clear();
    engine::UserDefaults::reload();
}
