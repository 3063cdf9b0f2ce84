#pragma once

#include "Classes/game/util/store/ShopConfigHelper.h"

#include <functional>
#include <map>
#include <vector>

class PBase;

// All that is bought, drawn and claimed in the store and the album. Each asks the server under the busy cover, books
// what it grants, shows that, and tells the player of a refusal. Callbacks may come when their screen has gone.

// One piece a line.
using PurchaseLines = std::vector<DressStoreItemPriceStruct>;

// The sum in each currency.
std::map<int, int> getAllPrice(const PurchaseLines& lines);
// False when the player has too little of a currency. She is then shown where to get more, of diamonds before all
// others (Shortage.h).
bool affordOrShowShortage(PBase* scene, const PurchaseLines& lines, int zOrder = 2000, const char* textId = "1111");

// Of the boutique or a token shop; all lines or none.
struct ClothesPurchase {
    DressStoreType shop = DressStoreType::Boutique;
    PurchaseLines lines;
    bool isForRoom = false; // bought in the dressing room, or on a way from it
    bool isBag = false;     // and leaves it
    std::function<void()> onBought, onRefused;
};
void buyClothes(ClothesPurchase purchase);

namespace MysteryStore {

inline constexpr char VideoKey[] = "ads_mys_refresh", VideoSource[] = "4";
// The client's wait is so much longer than the server's, and these last seconds are free.
inline constexpr int Grace = 10;

enum Refresh { Free = 1, Paid, AfterVideo };
// In diamonds.
int getNextMysteryRefreshPrice(int countdown);
// When the reply is lost the player is offered to try again, and neither callback runs until there is one.
void refresh(Refresh kind, int price, std::function<void()> onRefreshed, std::function<void()> onRefused);
void buy(int offerId, const DressStoreItemPriceStruct& line, std::function<void()> onBought);

} // namespace MysteryStore

inline constexpr int CrownFragment = 3000001, FragmentsForCrown = 50;
void synthesizeCrowns(std::function<void(int crowns)> onMade);

void claimOutfitReward(int outfitId, std::function<void()> onClaimed);
