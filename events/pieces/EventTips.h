#pragma once

class PBase;
struct ActivityTemplate;

// How the pages of events say no.

// False when the event is over, which the scene then says.
bool isStillOpen(PBase* scene, const ActivityTemplate& event);
// False when the player has fewer of the event's tokens, which the scene then says.
bool hasTokens(PBase* scene, const ActivityTemplate& event, int price);
