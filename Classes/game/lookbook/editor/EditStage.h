#pragma once

#include "Classes/game/lookbook/editor/EditItem.h"

#include <functional>
#include <vector>

// What stands on the editor's stage, and in which order it is drawn: models, props, an effect, a card frame.
class EditStage {
public:
    static constexpr int MostProps = 5;

    // Things become children of this layer. A model begins where its child "model" stands.
    void init(engine::Node* layer);
    engine::Vec2 modelPlace() const { return modelPlace_; }

    // In place of all that is there. Items that the catalogue doesn't know are left out, and so is what is too much.
    void load(const LookBookComposition& composition);
    // Its nodes, outfits and cards.
    void saveTo(LookBookComposition& composition) const;

    // --- what is there ---

    // A model by its key, a prop or the effect by its item. Null when it isn't there.
    EditItem* find(int id) const;
    // The player's own from her first one downwards, then the partner's upwards.
    std::vector<EditModel*> models() const;
    // In the order in which they came.
    const std::vector<int>& propIds() const { return propIds_; }
    EditOpeItem* effect() const;
    int cardTemplateId() const;

    // --- changing it ---

    // Just before the model that is drawn last.
    EditModel* addModel(int key, const ClothesSet& outfit);
    // Before all else. An effect takes the place of the former one. Null for a sixth prop or an unknown item.
    EditOpeItem* addItem(const LookBookLogNodeInfo& placement);
    // Takes null, too.
    void remove(EditItem* item);
    // 0 for none.
    void setCardTemplate(int templateId);
    // The props go, and models and frame are as they began. Only what is mirrored stays so.
    void reset();
    // Who has stood in the middle of her own picture would be covered by a partner who did so too: if any two are so
    // near, all stand side by side.
    void stepAside();

    bool isLowest(const EditItem* item) const { return items_.front() == item; }
    bool isHighest(const EditItem* item) const { return items_.back() == item; }
    // A step to the front or to the back, but neither behind the card nor before its window.
    void raise(const EditItem* item) { swapWithNeighbour(item, 1); }
    void lower(const EditItem* item) { swapWithNeighbour(item, -1); }

private:
    template <class Kind>
    std::vector<Kind*> all() const;
    void put(EditItem* item);
    void removeIf(const std::function<bool(const EditItem*)>& goes);
    void addCardPieces(int templateId);
    void wrapInCardFrame();
    void swapWithNeighbour(const EditItem* item, int step);
    void updateItemZOrders();

    engine::Node* layer_ = nullptr; // of the editor's layout
    engine::Vec2 modelPlace_;
    engine::ObjectList<EditItem> items_; // from the back to the front
    std::vector<int> propIds_;
};
