#pragma once

#include "engine/nodes/ProgressNode.h"

enum class BarGrows { Rightwards, Upwards };

// An empty bar of a sprite's picture, in the place of the sprite, which is hidden. Asked again, it gives the same bar.
engine::ProgressNode* barOf(engine::Sprite* sprite, BarGrows direction = BarGrows::Rightwards);
// Fills that bar. A goal of 0 is reached.
void showProgress(engine::Sprite* sprite, int64_t done, int64_t goal);
