#pragma once

namespace outside {

// The guide stage of a player whom no guide is going to meet.
constexpr int AfterAllGuides = 99999;

} // namespace outside
