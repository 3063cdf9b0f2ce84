/*
 * Switches a layout between a dressed figure and a picture of the reward. show() creates the model
 * when a figure is first wanted and from then on only shows or hides it. While it is hidden
 * model() gives null, so dress() does nothing; a page has to call show() first. The model belongs
 * to the layout's nodes, and the pointer here doesn't keep it alive.
 */
#include "events/pieces/EventFigure.h"

#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "framework/nodes/QzSprite.h"

void EventFigure::show(const Node* layout, bool asFigure, const std::string& picture)
{
    Node* place = layout->findByName("event_model");
    if (place) place->setVisible(false);
    asFigure = asFigure && place;
    if (asFigure && !model_) model_ = putModel(place);
    if (model_) model_->setVisible(asFigure);

    auto* image = dynamic_cast<QzSprite*>(layout->findByName("event_img"));
    if (!image) return;
    image->setVisible(!asFigure && !picture.empty());
    if (image->isVisible()) image->loadSpriteTexture(picture + ".png");
}

RoomModel* EventFigure::model() const { return model_ && model_->isVisible() ? model_ : nullptr; }

void EventFigure::dress(const std::vector<int>& itemIds) const
{
    if (model()) dress(model_, itemIds);
}

RoomModel* EventFigure::putModel(Node* place)
{
    RoomModel* model = RoomModel::create();
    copyNodeTransform(model, place);
    place->parent()->addChild(model, place->zOrder());
    place->setVisible(false);
    return model;
}

void EventFigure::dress(RoomModel* model, const std::vector<int>& itemIds)
{
    model->resetToDefault();
    // Of several pieces for one slot only the last would stay on.
    std::vector<std::pair<DressType, int>> pieces;
    for (const int id : itemIds) {
        // The last six digits of a recipe's id are its piece: 5120034 would give 120034, whose
        // type is then 120034 / 10000 = 12.
        const int piece = isRecipe(id) ? id % 1000000 : id;
        if (!isDressItem(piece)) continue;
        const DressType slot = ItemTypeToDressType(piece / 10000);
        // A later piece drops the earlier one for its slot, so the order of itemIds decides who
        // wins.
        std::erase_if(pieces, [slot](const auto& earlier) { return earlier.first == slot; });
        pieces.emplace_back(slot, piece);
    }
    for (const auto& [slot, piece] : pieces) {
        model->onModelItemChange(slot, piece, slot == DressType::Top || slot == DressType::Bottom, true);
    }
}
