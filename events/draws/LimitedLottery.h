#pragma once

#include "config/ItemCount.h"

#include <functional>

class PBase;
struct ActivityTemplate;

// The draws of the limited lottery, for whatever page offers them.
namespace limited_lottery {

enum class Kind { Single = 1, Tenfold = 2 };
// Only the event's own page reports each step of a draw.
enum class Page { OfEvent, OfDialog };

// In tickets.
ItemCount priceOf(Kind kind);

// Offers the tickets that are missing. Or it draws, books and shows the prizes, and then tells what has become of
// surplus points. `onBooked` also runs when the page has gone: wrap it in whileShown().
void draw(PBase* scene, const ActivityTemplate& event, Kind kind, Page page, std::function<void()> onBooked);
// The album is full and the last milestone is reached.
bool hasNothingLeft(const ActivityTemplate& event);

} // namespace limited_lottery
