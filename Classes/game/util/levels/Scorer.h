#pragma once

#include <string>

class ClothesSet;
struct LevelScoreTemplate;

enum class ScoreRank : int { None, F, C, B, A, S };

// Ranks and what is checked of an outfit before the server scores it.
class Scorer {
public:
    // Whether the outfit may be submitted: a dress, or a top and a bottom, and not the default ones.
    static bool validate(const ClothesSet& outfit);

    static std::string rankToString(ScoreRank rank);
    // Capital letters only; anything else is no rank.
    static ScoreRank stringToRank(const std::string& letter);
    // The server counts ranks in tens: 20 is C, 50 is S, anything else F.
    static ScoreRank levelToRank(int level);
    static std::string rankToStartNum(ScoreRank rank);
    // False as soon as one of both is no rank.
    static bool rankNoLessThan(ScoreRank rank, ScoreRank least);

    // What an item is worth for a style parameter ("A1" to "E2").
    static int getItemParamater(int itemId, const std::string& parameter);

    // By how much its style tags raise or lower its worth in a level.
    // Nothing in the game calls this.
    static float getItemStyleRatio(const LevelScoreTemplate& level, int itemId);
};

// As Scorer::stringToRank, small letters too.
ScoreRank stringToScoreRank(const std::string& letter);
