#include "Classes/common/PBase.h"

#include "Classes/game/scene/SceneManager.h"

void PBase::onBackButtonClick()
{
    if (m_isBackClicked) return;
    m_isBackClicked = true;
    setEnabled(false, true);
    SceneManager::getInstance()->popSceneEntry();
    SceneManager::getInstance()->showTopEntryScene(false);
}

void PBase::stay()
{
    m_isBackClicked = false;
    restoreSavedEnabled(true);
}

void PBase::logout() { SceneManager::getInstance()->clear(); }

void PBase::onServerLogoutMsg(const std::string&) { logout(); }

void PBase::onServerMaintenance(const std::string&, const std::string&) { logout(); }
