/*
 * Shows the button for random boxes with the number she owns and hides its layer at zero; building
 * the button and the refresh event share one method that counts afresh.
 */
#include "Classes/game/scene/draws/RandomBoxDialogs.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "Classes/game/util/draws/RandomBoxModel.h"
#include "engine/animation/Action.h"
#include "framework/nodes/QzSprite.h"

void ChapterMapMenu::initRandomBoxBtn()
{
    onButton("randombox_button", [this] { RandomBoxDialog::showView(map_); });
    // It pulses between scales 0.45 and 0.5, 1.5 seconds for a full round.
    need<Node>("randombox_effect")
        ->runAction(act::repeatForever(act::sequence({act::scaleTo(0.75f, 0.45f), act::scaleTo(0.75f, 0.5f)})));
    refreshRandomBoxBtn();
}

void ChapterMapMenu::refreshRandomBoxBtn()
{
    const int boxes = RandomBoxModel::getOwnedBoxItemTotal();
    need<Node>("randombox_layer")->setVisible(boxes > 0);
    PBase::setCountOnButton(need<QzSprite>("randombox_button"), nullptr, boxes, 0.85f, true);
}
