#pragma once

#include "events/pieces/InfoAndGiftsView.h"

// Tokens that the player has collected are exchanged for rewards, each of them once.
class ExchangeView : public InfoAndGiftsView {
public:
    bool init(const PageRequest& request,
              const std::string& layoutPath = "game/json/UI/System/event/event_01_exchange.json");

protected:
    void initInfoLayer() override;
    void initRewardLayer() override { buildTiers(goods()); }
    void refreshTokenData() override;
    // Two to a row, each with its price.
    TierList::Setup goods();
};
