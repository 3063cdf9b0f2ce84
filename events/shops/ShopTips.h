#pragma once

#include <string>

class PBase;
struct ActivityTemplate;

// How the pages that sell something say no.

void showTip(PBase* scene, const std::string& textId);
// True, and the player is told, when the event is over.
bool tellsOfEnd(PBase* scene, const ActivityTemplate& event);
// The popup that leads to more of a currency. An event's own token has none, and gets a tip.
void showShortage(PBase* scene, int currency, int zOrder);
