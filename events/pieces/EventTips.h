#pragma once

class PBase;
struct ActivityTemplate;

// How the pages of events say no.

// False when the event is over, which the scene then says.
bool isStillOpen(PBase* scene, const ActivityTemplate& event);
// The same for the event that a level or a boss belongs to. Levels of the map are always open.
bool isLevelStillOpen(PBase* scene, int levelId);
// False when the player has fewer of the event's tokens, which the scene then says.
bool hasTokens(PBase* scene, const ActivityTemplate& event, int price);
