#pragma once

class QzLayer;
enum class ScoreRank : int;

// The three stars of a layout that stand for a rank: "appraise_star1" to "appraise_star3" somewhere in this node. Ranks
// without stars hide "appraise_star_layer".
void showLevelStars(const QzLayer* layout, ScoreRank rank);
