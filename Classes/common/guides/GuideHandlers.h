#pragma once

#include <functional>
#include <string>

class GuideModel;

namespace guides {

// Shows a step of the tables, given its "arg". False when what it needs isn't on stage.
using Handler = std::function<bool(GuideModel&, const std::string&)>;
// By its name in "callFunc"; null for another name.
const Handler* findHandler(const std::string& name);

} // namespace guides
