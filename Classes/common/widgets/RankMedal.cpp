/*
 * Shows a place in a ranking either as a medal picture or as a number on a plate, and skips
 * whichever of these nodes the row lacks.
 */
#include "Classes/common/widgets/RankMedal.h"

#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzLayer.h"
#include "framework/nodes/QzSprite.h"

void showRank(const Node* row, const RankParts& parts, int place)
{
    // Place 0 and negative ones count as without a medal, so they get plate and number too.
    const bool hasMedal = place >= 1 && place <= 3;
    if (auto* medal = dynamic_cast<QzSprite*>(row->findByName(parts.medal))) {
        medal->setVisible(hasMedal);
        if (hasMedal) medal->loadSpriteTexture("game/ui/common/icon/ranking_" + std::to_string(place) + ".png");
    }
    if (Node* plate = row->findByName(parts.plate)) plate->setVisible(!hasMedal);
    if (auto* number = dynamic_cast<QzLayer*>(row->findByName(parts.number)))
        UILabelHelper::reloadLabelWithLayerTemplate(number, std::to_string(place))->setVisible(!hasMedal);
}
