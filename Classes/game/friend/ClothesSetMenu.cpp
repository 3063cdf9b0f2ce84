/*
 * Borrows the dressing room's layout, hides all of it but the menu frame, and fills the frame's
 * list with an outfit. Creation fails when the layout, the frame or the list can't be had, so
 * loadClothesSet() can rely on pieces_.
 */
#include "Classes/game/friend/ClothesSetMenu.h"

#include "Classes/game/scene/dressup/LookPiecesList.h"
#include "engine/graphics/View.h"
#include "framework/layouts/QzLayerJson.h"

ClothesSetMenu* ClothesSetMenu::create(const std::string& layout, const ClothesSet& outfit, PBase* scene)
{
    return engine::create<ClothesSetMenu>(layout, outfit, scene);
}

bool ClothesSetMenu::init(const std::string& layout, const ClothesSet& outfit, PBase* scene)
{
    QzLayerJson* room = QzLayerJson::create(layout);
    QzSprite* frame = room ? room->getSubSprite("menu_frame") : nullptr;
    if (!frame || !QzLayer::init()) return false;
    setContentSize(room->contentSize());
    useAnchor(0.5f, 0.5f);
    addChild(room);

    for (Node* part : room->children()) part->setVisible(part == frame);
    // The layer is anchored at its middle, so half the difference in width is added: 200 for a
    // screen of 1400 and a layout of 1000.
    frame->setX(frame->x() + (View::get().visibleSize().width - contentSize().width) / 2);
    frameWidth_ = frame->getContentScaleSize().width;
    LayoutPart(frame).writeOwnText("menu_title_label");

    pieces_ =
        LookPiecesList::create(scene, room->getSubLayer("scroll_item_layer"), room->getSubNode("menu_scroll_rect"));
    if (pieces_) loadClothesSet(outfit);
    return pieces_;
}

void ClothesSetMenu::loadClothesSet(const ClothesSet& outfit) { pieces_->showLook(outfit); }
