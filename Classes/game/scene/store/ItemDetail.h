#pragma once

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/SceneEvents.h"

class DressItem;
class ItemBase;
class QzSkeletonAnimation;

// One item, large: picture, name, stars, what a piece of clothing is like, and its description. Above it a ribbon may
// say why it is shown; below it a button leads to where it can be got, or shares it. A tap on it closes it.
//
// Scenes open it with PBase::showItemDetail().
class ItemDetail : public TipDialog {
public:
    // Null for an item that the catalogue doesn't know.
    static ItemDetail* create(PBase* scene, int itemId, int count, RibbonType ribbon, ButtonType button);
    bool init(PBase* scene, const ItemBase* item, int count, RibbonType ribbon, ButtonType button);

    // Another item. Ribbon and button stay unless they are given.
    void reload(int itemId, int count, RibbonType ribbon = {}, ButtonType button = {});
    void reload(const ItemBase* item, int count, RibbonType ribbon = {}, ButtonType button = {});
    // In place of the item's picture.
    void reloadImage(const std::string& file);
    // Flies from a point to the middle of the screen.
    void showByPoint(Node* parent, int zOrder, Vec2 position, bool removeOnClose = true);
    // The next share brings something else.
    void refreshShareButton();
    int itemId() const;

    // For guides.
    QzBase* getAccessBtn() const;
    Vec2 getColsePosByGuide();

    void onEnter() override;
    void onLeave() override;

    // Nothing in the game calls this.
    void playRewardGetSound() const;

private:
    void onShow() override;
    void showContents(int count);
    void showAttributes(const DressItem* dress);
    void showRibbon();
    void showAni();
    void showEventPoints();
    void initShareBonus();
    void onGetButtonClick();
    void onShareButtonClick();

    const ItemBase* item_ = nullptr;
    RibbonType ribbon_ = RibbonType::None;
    ButtonType button_ = ButtonType::Share;
    TextButton* getButton_ = nullptr; // children
    QzSkeletonAnimation* shine_ = nullptr;
};
