#pragma once

#include <functional>

class PBase;

// The way from any screen to somebody's lookbook.
namespace LookBookVisit {

// Asks the server whether one of the two has blocked the other. If so, or without an answer, the player is told; else
// `go` runs, with the scene's cover still up for the change of scene.
void whenWelcome(PBase* scene, int playerId, std::function<void()> go);

// What a lookbook button beside a shown player does: the offer to download, the question above, then her page. Player 0
// is the player herself.
void openPageOf(PBase* scene, int playerId);

} // namespace LookBookVisit
