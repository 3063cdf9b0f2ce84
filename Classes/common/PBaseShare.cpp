/*
 * Takes sharing requests without effect: getShareLayer() returns null, so it needs a check, and
 * the callback of showShareLayer() is never called.
 */
#include "Classes/common/PBase.h"

void PBase::showShareLayer(Node*, const std::string&, int, std::function<void()>) {}
void PBase::onShareLayerBefore(Node*) {}
void PBase::onShareLayerClosed(Node*) {}
void PBase::onSharePhotoComplete() {}
void PBase::trackShareEvent(int) {}
ShareLayer* PBase::getShareLayer() const { return nullptr; }
void PBase::showShareBonus(QzSprite*, Label*, QzSprite*) {}
void PBase::refrishShareReward() {}
void PBase::setShareRewardVisible(bool) {}
void PBase::openFaceBookURL() {}
void PBase::openDiscordURL() {}
void PBase::openCommunityURL() {}
