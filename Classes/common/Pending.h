#pragma once

#include <functional>
#include <string>
#include <vector>

namespace engine {
class Json;
}
class ItemBase;
class LookBookLogInfo;
class PBase;
class TipDialog;
class ZvModalDialog;
enum class ItemBaseAccess : int;

// What scenes ask parts of the game to do that aren't there yet: nothing happens. Whoever builds such a part puts its
// own calls in the place of these. Questions go to GameQuestions.
namespace pending {

// The lookbook's events.
inline void sendVoteLookBook(LookBookLogInfo*, const std::function<void()>&) {}
inline void sendGetEventInfo(int) {}

} // namespace pending
