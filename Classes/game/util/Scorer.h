#pragma once

#include <string>

class ClothesSet;

enum class ScoreRank : int { None, F, C, B, A, S };

// Ranks and what is checked of an outfit before the server scores it.
class Scorer {
public:
    // Whether the outfit may be submitted: a dress, or a top and a bottom, and not the default ones.
    static bool validate(const ClothesSet& outfit);

    static std::string rankToString(ScoreRank rank);
    // Capital letters only; anything else is no rank.
    static ScoreRank stringToRank(const std::string& letter);
    static std::string rankToStartNum(ScoreRank rank);
    // False as soon as one of both is no rank.
    static bool rankNoLessThan(ScoreRank rank, ScoreRank least);
};

// As Scorer::stringToRank, small letters too.
ScoreRank stringToScoreRank(const std::string& letter);
