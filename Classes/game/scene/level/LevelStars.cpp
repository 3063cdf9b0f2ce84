/*
 * Sets the star sprites of a layout from the number behind a rank, skipping stars the layout
 * lacks.
 */
#include "Classes/game/scene/level/LevelStars.h"

#include "Classes/game/util/levels/Scorer.h"
#include "framework/nodes/QzLayer.h"
#include "framework/nodes/QzSprite.h"

void showLevelStars(const QzLayer* layout, ScoreRank rank)
{
    // A rank value of 3 gives two stars, 5 is capped at three, and 0 or 1 give none.
    const int count = std::min(static_cast<int>(rank) - 1, 3);
    if (Node* stars = layout->findByName("appraise_star_layer")) stars->setVisible(count > 0);
    for (int i = 1; i <= 3; ++i) {
        auto* star = dynamic_cast<QzSprite*>(layout->findByName("appraise_star" + std::to_string(i)));
        if (!star) continue;
        star->setVisible(i <= count);
        const bool isHalf = i == 3 && rank == ScoreRank::A;
        star->loadSpriteTexture(std::string("game/ui/system/level/enter/star_") + (isHalf ? "half" : "full") + ".png");
    }
}
