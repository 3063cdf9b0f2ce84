#pragma once

#include <functional>
#include <string>

class PBase;

// Binds the account with which the player has just signed in at the social network, and lifts the scene's cover. A
// refusal is told.
void bindSocialAccount(PBase& scene, std::function<void(const std::string& id)> onBound);
