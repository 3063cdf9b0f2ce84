#pragma once

// Items that the code knows by their id: currencies, values of the player, tickets and tokens.
namespace ItemId {

inline constexpr int Gold = 10001;
inline constexpr int Diamonds = 20001;
inline constexpr int Stamina = 30001;
inline constexpr int MaxStamina = 30002;
inline constexpr int Experience = 30003;
inline constexpr int PlayerLevel = 30004;
inline constexpr int Crowns = 50001;
inline constexpr int Trophies = 50002;
inline constexpr int HeartValue = 50003;
inline constexpr int PassPoints = 50121; // each counts for the pass that is open
inline constexpr int ContestTickets = 3000002;
inline constexpr int FirstLotteryCard = 3100001, LastLotteryCard = 3100003;

} // namespace ItemId
