// The store, the studios, purchases and draws.
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/studios/DesignStudio.h"
#include "outside/server/shops/Store.h"
#include "tests/replies/Tour.h"

namespace {

// Materials for the studios. The Studios tour starts with 20 of Thread, 5 of Lace and one RoseDye.
constexpr int Thread = 1002801, Lace = 1002802, RoseDye = 1102801, CrownFragments = 3000001;
// These ids are used twice, once in the stock that a tour starts with and once in the command that
// opens the studio, so she owns what she is about to work on.
constexpr int FirstRecipe = 1320019, Canvas = 380011, Apron = 322802, Ponytail = 310007, Cardigan = 350001;
constexpr int Casket = 62903;

// Sets the offers of the second shop by hand, because the tour buys one of them by its id.
void hasOffers(outside::Player& her)
{
    // The row for /mysbuy taps good_2205, so 2205 has to stay in this list.
    her.state<outside::StoreRecord>().offers = {2201, 2202, 2203, 2205, 2207, 2208};
    // The offers hold for 3,600 seconds, one hour from the time she was created.
    her.state<outside::StoreRecord>().offersUntil = her.created + 3600;
}

// Makes the item for free through the studio itself. The next row uses make_button instead and so
// sends /makeitem.
void makeForFree(Tourist&)
{
    // The studio must be the current scene, which the scene() move earlier in the same row sees
    // to. Here DesignStudio is the class.
    auto* studio = dynamic_cast<DesignStudio*>(PBase::getInstance());
    ASSERT_TRUE(studio);
    // The true chooses the free way, which is what makes this row send /makefreeitem.
    studio->make(true);
}

} // namespace

// clang-format off
std::vector<Tour> shopTours()
{
    using enum GameNumber;
    // Because of the using enum above, DesignStudio and its like mean the scene numbers in this
    // function and hide the class of that name. At file level it would clash with makeForFree,
    // which needs the class. The amounts in each Start pay for the whole tour, so a row that
    // spends more may need a larger stock. The path /giftbuy stands in three rows because it is
    // sent from three different tabs, and /draw in two, for a single draw and for ten.
    return {
    {"Store", Start{.items = {{Gold, 9000}, {Diamonds, 100}, {ItemId::Crowns, 90}, {CrownFragments, 149}},
                    .prepare = hasOffers}, {
        {"/buy", {"shop_button good_462201/item_icon good_462201/item_buy_mask button_002"}},
        {"/mysbuy", {popups, "shop_2 good_2205/item_icon good_2205/item_buy_mask button_002"}},
        {"/refreshmys", {popups, "mysteryshop_offers_button"}},
        {"/refreshmys /gettransaction", {"@2 mysteryshop_offers_button"}},
        {"/tokenbuy", {"shop_3 good_322202/item_icon good_322202/item_buy_mask button_002"}},
        {"/synthesize", {popups, "crown_add button_70006"}},
        {"", {popups}}}},
    {"Album", Start{.items = {{320001, 1}, {360001, 1}, {320002, 1}, {400002, 1}, {380004, 1}, {430001, 1}}}, {
        {"/getsuitreward", {"outfit_button claim_1001"}},
        {"", {popups}}}},
    {"Studios", Start{.items = {{Gold, 5000}, {Thread, 20}, {Lace, 5}, {Canvas, 1}, {RoseDye, 1}, {Apron, 5},
                                {Ponytail, 5}, {Cardigan, 5}}}, {
        {"/makefreeitem", {scene(DesignStudio, [] { return DesignStudioCommand::create(FirstRecipe); }), makeForFree}},
        {"/makeitem", {"10,10@3", popups, "make_button@3"}},
        {"/dye", {popups, scene(DyeingStudio, [] { return DyeingStudioItemCommand::create(Canvas, 0); }),
                  "dye_button@3"}},
        {"/syndraw", {popups, scene(SyntheticDrawStudio, [] { return SyntheticStudioCommand::create(2, 2); }),
                      "fill_button exchange_button@3"}},
        {"/dressUpgrade", {popups, scene(UpgradeScene, [] { return UpgradeCommand::create(Apron); }),
                           "level_button@3"}},
        {"", {popups}}}},
    {"Purchases", Start{.items = {{Gold, 5000}, {Diamonds, 1000}}}, {
        {"/mallbuy", {"gold_add offer_205 button_002"}},
        {"/giftbuy", {popups, "tab_sale_layer limit_tab_layer package_100003 button_10024"}},
        {"/giftbuy", {popups, "cloth_tab_layer package_102901 buy_btn@2"}},
        {"/preparecashbuy /cashbuyreport", {rewards, popups, "junior_tab_layer package_100004 sale_iap_button@3"}},
        {"/giftbuy", {popups, "daily_tab_layer package_102402 sale_iap_button@3"}},
        {"/cashbuyreport", {popups, "tab_diamond_layer offer_101@3"}},
        {"/getfirstcashbuyreward", {popups, toMap, "First_recharge_button claim_button"}},
        {"", {popups}}}},
    {"Draws", Start{.items = {{Gold, 9000}, {Casket, 4}}}, {
        {"/opentreasurebox", {"randombox_button button_40110@2"}},
        {"/getdrawstatus", {rewards, popups, "lottery_button"}},
        {"/draw", {"page_01_bg draw_button@4"}},
        {"/draw", {rewards, "10,300@2 draw10_button button_002@4"}},
        {"", {"skip_button@2 10,300@2"}}}},
    {"Wheel", Start{}, {
        {"/adsdraw", {"free_spin_button roll@12"}},
        {"", {popups}}}},
    };
}
// clang-format on
