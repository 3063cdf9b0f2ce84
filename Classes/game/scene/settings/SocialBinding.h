#pragma once

#include <functional>
#include <string>

class PBase;

// Binding the account with which the player has just signed in at the social network: settings and friends offer it.

void requestSocialBinding(std::function<void(int code, const std::string& id, const std::string& profile)> onReply);
// Lifts the scene's cover and books the binding. False for a refusal, which the scene then says.
bool finishSocialBinding(PBase& scene, int code, const std::string& id, const std::string& profile);
