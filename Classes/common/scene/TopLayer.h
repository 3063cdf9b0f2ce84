#pragma once

#include "config/ItemCount.h"
#include "framework/nodes/QzBase.h"

#include <string>
#include <vector>

class PBase;
class QzLayerJson;

// The strip across the top of a scene: the back button and up to three currencies, each with a button that leads to the
// store. It is no node itself; it puts its layout on the scene that it is bound to.
class TopLayer : public engine::Object {
public:
    static TopLayer* create();
    TopLayer();
    ~TopLayer() override;
    bool init();

    // Once. Wires the buttons to the scene's handlers.
    void bindScene(PBase* scene);
    void adaptOnResolution();
    // The whole strip.
    void setShown(bool shown);

    // Up to three items in place of the usual currencies.
    void showCurrencyList(const std::vector<int>& itemIds);
    void refreshCurrency(int itemId);
    // Prizes that are hers but still to be shown: the amounts leave them out until the next call.
    void holdBack(std::vector<ItemCount> prizes);

    void initGoldData();
    void initDiamondData();
    void initStaminaData();
    void initCrownData();
    void initTrophyData();
    void initHeartValueData();
    void initLotteryCardData(int itemId);
    void setTokenLayerIconView(int itemId);
    void setOnTokenClick(const QzBase::TouchCallback& onClick) { wire("crown", onClick); }

    void setGoldLayerVisible(bool visible);
    void setDiamondLayerVisible(bool visible);
    void setStaminaLayerVisible(bool visible);
    void setCrownLayerVisible(bool visible);
    void setLotteryCardLayerVisible(bool visible);
    QzBase* getBackBtn() const;
    QzLayerJson* layout() const;

private:
    void wire(const std::string& slot, const QzBase::TouchCallback& onClick);
    void onCurrencyAddButtonClick(int itemId);
    int shownCount(int itemId) const;
    std::string amount(int itemId) const;
    void setLabel(const std::string& slot, const std::string& text);
    void setVisible(const std::string& name, bool visible);

    PBase* scene_ = nullptr; // which owns this
    engine::Ref<QzLayerJson> layout_;
    std::vector<int> currencies_;
    std::vector<ItemCount> heldBack_;
};
