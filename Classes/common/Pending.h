#pragma once

#include <functional>
#include <string>
#include <vector>

namespace engine {
class Json;
}
class ItemBase;
class PBase;
class TipDialog;
class ZvModalDialog;
enum class ItemBaseAccess : int;

// What scenes ask parts of the game to do that aren't there yet: nothing happens. Whoever builds such a part puts its
// own calls in the place of these. Questions go to GameQuestions.
namespace pending {

} // namespace pending
