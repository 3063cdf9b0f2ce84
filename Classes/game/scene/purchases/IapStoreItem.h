#pragma once

#include "Classes/game/menu/MenuItemBase.h"

// An offer in the lists of the purchase store. It keeps its count and its countdown up to date by itself.
class IapStoreItem : public MenuItemBase {
public:
    enum Kind { ForGameMoney, ForRealMoney, ForVideo };

    // As a copy of the template in the store's layout.
    bool init(const QzLayerJson* templates, int offerId);
    int offerId() const { return offerId_; }
    Kind kind() const { return kind_; }
    // Whether it takes taps.
    bool isEligible() const { return eligible_; }

    void updateCooldown();

private:
    void showGoods();
    void showPrice();
    void showEventToken();
    std::string limitText() const;
    template <class T>
    T* part(std::string_view name) const
    {
        return dynamic_cast<T*>(card_->findByName(name));
    }

    int offerId_ = 0;
    Kind kind_ = ForGameMoney;
    bool eligible_ = true;
    Node* card_ = nullptr; // child
};
