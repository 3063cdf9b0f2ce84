#pragma once

#include <functional>

class ClothesSet;
struct LevelResultRecord;

// What the server judges is booked whether or not the screen that asked is still there. So the callbacks are wrapped in
// whileShown().

// Hands in an outfit for a level.
void submitOutfit(int level, const ClothesSet& outfit, int hintsShown,
                  std::function<void(const LevelResultRecord&)> onJudged);
// Clears a level that is only a story, in what she wears. After the rewards, or without any, `onDone` is called.
void clearStory(int level, std::function<void()> onDone, std::function<void()> onRefused);
