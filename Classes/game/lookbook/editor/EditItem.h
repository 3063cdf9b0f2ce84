#pragma once

#include "Classes/game/lookbook/post/LookBookComposition.h"
#include "engine/core/Object.h"

class QzSpriteImageView;

// Something that stands on the editor's stage. It is drawn by what draws it in a post, and its node holds its values.
class EditItem : public engine::Object {
public:
    // An item, the key of a model, or a card template.
    int getItemId() const { return itemId_; }
    engine::Node* node() const { return node_; }

    virtual void setFlipX(bool) {}
    virtual bool isFlipX() const { return false; }
    // In whole percent, so that what the editor shows is what the post keeps.
    int getItemScale() const;
    void setItemScale(int percent);
    // A selected item has a frame, and only then does it follow a finger.
    void setSelected(bool selected);
    bool isSelected() const;

    LookBookLogNodeInfo placement() const;

protected:
    // False without a node.
    bool init(int itemId, engine::Node* node);
    void makeSelectable();

private:
    int itemId_ = 0;
    engine::Ref<engine::Node> node_;
    QzSpriteImageView* frame_ = nullptr; // child of the node
};

// A prop or an effect.
class EditOpeItem : public EditItem {
public:
    // False for an item that the catalogue doesn't know.
    bool init(const LookBookLogNodeInfo& placement);
    void setFlipX(bool flipped) override;
    bool isFlipX() const override;
    bool isEffect() const;
};

class EditModel : public EditItem {
public:
    bool init(const LookBookLogNodeInfo& placement, const ClothesSet& outfit);
    void setFlipX(bool flipped) override;
    bool isFlipX() const override;
    bool isOwn() const { return getItemId() <= LookBookComposition::FirstModel; }
    // Also while its pictures are still on their way.
    const ClothesSet& outfit() const { return outfit_; }

private:
    ClothesSet outfit_;
};

// A piece of a card frame. It is never selected.
class EditGreetingCard : public EditItem {
public:
    bool init(QzSprite* piece, int templateId, int part, const engine::Node& models);

    int part = 0;
    // Its place in the template: among the pieces, and before or behind the models.
    int templateOrder = 0;
    bool isInFront = false;
};
