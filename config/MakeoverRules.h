#pragma once

// What client and server both reckon with in the makeover event.
namespace makeover_rules {

constexpr int AttemptsADay = 3;
constexpr int StaminaCost = 4;   // of an attempt
constexpr int AttemptPrice = 25; // in diamonds, for one more

} // namespace makeover_rules
