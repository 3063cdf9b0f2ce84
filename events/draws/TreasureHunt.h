#pragma once

#include <string>

class LayoutPart;
class PBase;
struct ActivityTemplate;

// What the pages of a treasure hunt show and do alike.
namespace treasure_hunt {

// What its pages ask QzUtils::canClick() for before they ask for new boxes.
inline constexpr char RefreshClick[] = "REFRESHTREASURE";

// Seconds until new boxes are free; 0 when they are.
int waitOf(int activityId);
// In diamonds.
int refreshPrice(int activityId);
// "3 of 10 left today"
std::string paidRefreshesText();

// True when the player may have new boxes at the present price. Otherwise the scene says why not: the event is over,
// the day's paid refreshes are used up, or diamonds are short.
bool mayRefresh(PBase* scene, const ActivityTemplate& event);
// Name and picture of the chapter with the boxes, in "chapter_name_label" and "chapter_icon"; "normal_icon" tells its
// kind by one of two pictures. A chapter that isn't out yet changes nothing.
void showChapter(const LayoutPart& part, int activityId, const char* normalMark, const char* masterMark);
// To the map of the chapter in which the boxes lie, if it is open to her.
void goToChapter(PBase* scene, int activityId);

} // namespace treasure_hunt
