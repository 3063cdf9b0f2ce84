#pragma once

#include <functional>
#include <string>
#include <vector>

class ClothesSet;
class RoomBgItem;

// What the player asks of the server for her look. The scene on stage is covered meanwhile and tells her of a refusal.
// `onDone` runs when all is booked: screens wrap it in whileShown().

// Pays, grants, says so and reports it. Whether she can afford it is the caller's question.
void buyBackground(const RoomBgItem& background, std::function<void()> onDone);
// As other players see her.
void saveUserImage(const ClothesSet& outfit, int backgroundId, std::function<void()> onDone);
void saveGreeting(const std::string& greeting, std::function<void()> onDone);

// The boxes in which she keeps outfits of her own, by their index from 0 on. ItemDataManager holds them.
namespace OutfitBoxes {

constexpr int Most = 10;
constexpr int Price = 100; // diamonds

int count();
// Of a box that she hasn't named: "Outfit 01"
std::string defaultName(int box);

void buyNext(std::function<void()> onDone);
void fill(int box, const std::vector<int>& itemIds, std::function<void()> onDone);
void rename(int box, const std::string& name, std::function<void()> onDone);

} // namespace OutfitBoxes
