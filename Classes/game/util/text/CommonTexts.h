#pragma once

// The texts that many screens use. One that stands only once is a number beside its dialog.
namespace texts {

inline constexpr char DidNotWork[] = "400002", OfferHasChanged[] = "400006", NothingLeft[] = "1222";
inline constexpr char EventIsOver[] = "2412", HadThisPresent[] = "2418";
inline constexpr char OneHasBlockedTheOther[] = "700145", KeepsItToHerself[] = "700144";
inline constexpr char WardrobeIsFull[] = "500556";

} // namespace texts
