#include "Classes/game/scene/dressup/RoomDressPriceLayer.h"

#include "Classes/common/PBase.h"
#include "Classes/game/util/AudioHelper.h"
#include "Classes/game/util/UILabelHelper.h"
#include "engine/Action.h"
#include "framework/QzSprite.h"

namespace {

template <class T>
T* copyChild(QzLayer* source, const char* name, QzLayer* target)
{
    auto* original = dynamic_cast<T*>(source->childByName(name));
    if (!original) return nullptr;
    auto* copy = dynamic_cast<T*>(original->clone(false, true)->nodeInstance());
    copy->noClickMoveEffect();
    target->addChild(copy, original->zOrder());
    return copy;
}

} // namespace

bool RoomDressPriceLayer::init(QzLayer* source)
{
    if (!QzLayer::init() || !source) return false;
    buyButton_ = copyChild<QzSprite>(source, "unget_btn", this);
    pricePanel_ = copyChild<QzLayer>(source, "item_price_layer", this);
    if (!buyButton_ || !pricePanel_) return false;
    setContentSize(source->contentSize());
    setIgnoresAnchor(false);
    setAnchor(0.5f, 0.5f);
    buyButton_->setOnClick([this](Node*, QzTouchEvent&) { onBuyButtonClicked(); });
    return true;
}

void RoomDressPriceLayer::setPrice(int currencyId, int price)
{
    if (auto* icon = dynamic_cast<QzSprite*>(pricePanel_->findByName("item_price_icon"))) {
        icon->setVisible(currencyId != 0);
        PBase::initItemIcon(icon, currencyId);
    }
    if (auto* place = dynamic_cast<QzLayer*>(pricePanel_->findByName("item_price_label")))
        UILabelHelper::reloadLabelWithLayerTemplate(place, std::to_string(price));
}

void RoomDressPriceLayer::initState(RoomScrollItem* owner)
{
    owner_ = owner;
    buyButton_->setVisible(true);
    pricePanel_->setVisible(false);
}

void RoomDressPriceLayer::setComfirmBtnEvent(std::function<void(RoomScrollItem*)> onConfirm)
{
    pricePanel_->setOnClick([this, onConfirm = std::move(onConfirm)](Node*, QzTouchEvent&) { onConfirm(owner_); });
}

void RoomDressPriceLayer::onBuyButtonClicked()
{
    AudioHelper::getInstance()->playGameEffect("Common:button");
    buyButton_->setVisible(false);
    pricePanel_->setVisible(true);
    pricePanel_->setScale(0);
    pricePanel_->runAction(act::scaleTo(0.2f, 1));
}
