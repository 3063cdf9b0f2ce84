#pragma once

#include "Classes/game/util/text/CommonTexts.h"

#include <functional>
#include <map>
#include <string>

class PBase;

// The way from any screen to somebody's lookbook.
namespace LookBookVisit {

// What the player is told when there is nothing to visit, by the server's code: she has deleted her account, or one of
// the two has blocked the other. Trying again changes none of it.
inline const std::map<int, std::string> WhyClosed{{1, "700333"}, {10, "700143"}, {11, texts::KeepsItToHerself}};

// Asks the server whether that page is open to her. If not, or without an answer, the player is told; else `go` runs,
// with the scene's cover still up for the change of scene.
void whenWelcome(PBase* scene, int playerId, std::function<void()> go);

// What a lookbook button beside a shown player does: the offer to download, the question above, then her page. Player 0
// is the player herself.
void openPageOf(PBase* scene, int playerId);

} // namespace LookBookVisit
