#pragma once

#include "Classes/game/scene/store/StoreTable.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/store/ShopConfigHelper.h"

// The tab of a shop. Its record's id is the DressStoreType.
class DressStoreTabItem : public StoreCell {
public:
    static std::string getDressStoreTabIconFile(DressStoreType shop, bool selected);
    static std::string getDressStoreTabName(DressStoreType shop);
    static std::string getDressStoreTitle(DressStoreType shop);

    DressStoreTabItem* clone() override { return engine::create<DressStoreTabItem>(design()); }
    void loadItemData() override;
    void setIsSelected(bool on) override;

    DressStoreType shop() const { return static_cast<DressStoreType>(getItemId()); }
    // The player has seen the shop's new goods.
    void hideReddot();
};

// The button of a category. Its record's id is the SideDressType, and "type" the shop. That of the sale counts down.
class DressStoreCategoryItem : public StoreCell {
public:
    DressStoreCategoryItem* clone() override { return engine::create<DressStoreCategoryItem>(design()); }
    void loadItemData() override;
    void setIsSelected(bool on) override;

    SideDressType category() const { return static_cast<SideDressType>(getItemId()); }

private:
    void showSaleTime();
};
