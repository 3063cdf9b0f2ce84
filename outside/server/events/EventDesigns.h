#pragma once

namespace outside {

struct Call;

// The sender has made this recipe: it counts in every open event of designs or sketches that lists it.
void countForDesignEvents(Call& call, int recipe);

} // namespace outside
