#pragma once

#include <cstdint>

namespace outside {
class GameServer;
struct Player;
} // namespace outside

// The paged dialog of events is no scene. Its rehearsal takes these steps.
namespace event_dialog_rehearsal {

constexpr char Name[] = "ActivityDialog";

// From a new world's opening day to one on which nearly every kind of page has an event, or to the beginning of this
// one if that is later.
void setDate(outside::GameServer& server, int activityId);
// She has played the story, and has something to spend on every page.
void furnish(outside::Player& player, int64_t now);
// As soon as the map is on stage.
void openOnMap(int activityId);

} // namespace event_dialog_rehearsal
