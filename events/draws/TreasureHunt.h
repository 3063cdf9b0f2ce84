#pragma once

#include <string>

class PBase;
struct ActivityTemplate;

// What the pages of a treasure hunt show and do alike.
namespace treasure_hunt {

// Seconds until new boxes are free; 0 when they are.
int waitOf(int activityId);
// In diamonds.
int refreshPrice(int activityId);
// "3 of 10 left today"
std::string paidRefreshesText();

// True when the player may have new boxes at the present price. Otherwise the scene says why not: the event is over,
// the day's paid refreshes are used up, or diamonds are short.
bool mayRefresh(PBase* scene, const ActivityTemplate& event);
// To the map of the chapter in which the boxes lie, if it is open to her.
void goToChapter(PBase* scene, int activityId);

} // namespace treasure_hunt
