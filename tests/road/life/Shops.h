/*
 * Describes spending and making as errands: the paths that the server must grant and the touches
 * from the map that lead there. Life::run performs them one at a time and clears the journal
 * before each, so two errands with the same path, such as buysAPackage and buysDiamonds, each need
 * a grant of their own. buys makes its errand from a drawer and a piece, while the others are
 * fixed.
 */
#pragma once

#include "tests/road/life/Life.h"

// The store, the studios, purchases and draws.
namespace shops {

using Errand = Life::Errand;

inline Errand buys(const std::string& drawer, int piece)
{
    // Piece 322802 gives good_322802/item_icon and then good_322802/item_buy_mask, so both touches
    // name the same good.
    const std::string good = "good_" + std::to_string(piece);
    return {"/buy", {"shop_button", drawer, good + "/item_icon", good + "/item_buy_mask", "button_002"}};
}
inline const Errand buysAMysteryOffer{
    "/mysbuy", {"shop_button", "shop_2", "good_*/item_icon", "good_*/item_buy_mask", "button_002"}};
inline const Errand seesNewMysteryOffers{"/refreshmys", {"shop_button", "shop_2", "mysteryshop_offers_button"}};
inline const Errand mendsCrowns{"/synthesize", {"shop_button", "shop_3", "crown_add", "button_70006"}};
// Granted at another path than the one in buys, so that function can't make this errand.
inline const Errand paysWithCrowns{
    "/tokenbuy", {"shop_button", "shop_3", "good_412201/item_icon", "good_412201/item_buy_mask", "button_002"}};

// --- purchases ---

inline const Errand takesTheFreePackage{"/giftbuy", {"package_button", "limit_tab_layer", "package_100001"}};
inline const Errand buysAPackage{"/cashbuyreport",
                                 {"package_button", "junior_tab_layer", "package_100004", "sale_iap_button"}};
inline const Errand looksAtTheOffers{"", {"special_offer_button"}};
inline const Errand buysDiamonds{"/cashbuyreport", {"First_recharge_button", "recharge_button", "offer_101"}};
inline const Errand isThanked{"/getfirstcashbuyreward", {"First_recharge_button", "claim_button"}};
inline const Errand buysStamina{"/mallbuy", {"stamina_add", "offer_202", "button_002"}};

// --- draws ---

inline const Errand spinsTheWheel{"/adsdraw", {"free_spin_button", "roll"}};
inline const Errand opensACasket{"/opentreasurebox", {"randombox_button", "button_40110"}};

inline const Errand draws{"/draw", {"lottery_button", "draw_button"}};

// --- studios ---

inline const Errand sewsADress{"/makeitem", {"studio_button", "tab_dress", "make_button"}};
inline const Errand dyesABraid{"/dye", {"dyeing_button", "swatch_310003", "dye_button"}};
// exchange_button stands twice: the first touch comes from the map, the second after the box has
// been filled.
inline const Errand exchangesSpares{"/syndraw", {"exchange_button", "box_001", "fill_button", "exchange_button"}};
inline const Errand upgradesAnApron{"/dressUpgrade", {"update_button", "tab_dress", "level_button"}};
inline const Errand choosesAGoal{"", {"design_guide_button"}};

} // namespace shops
