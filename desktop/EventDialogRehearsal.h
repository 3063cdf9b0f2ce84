#pragma once

#include <cstdint>

namespace outside {
struct Player;
}

// The paged dialog of events is no scene. Its rehearsal takes these steps.
namespace event_dialog_rehearsal {

constexpr char Name[] = "ActivityDialog";

// After the opening day. Nearly every kind of page has an event then.
constexpr int Day = 17;
// She has played the story, and has something to spend on every page.
void furnish(outside::Player& player, int64_t now);
// As soon as the map is on stage.
void openOnMap(int activityId);

} // namespace event_dialog_rehearsal
