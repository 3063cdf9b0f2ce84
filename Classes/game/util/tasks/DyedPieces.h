#pragma once

#include "engine/data/Value.h"

class ClothesSet;

// What tasks ask of an outfit that is shown to others: how many pieces come from the dyeing studio, and their colours.
engine::ValueList dyedPiecesOf(const ClothesSet& outfit);
