/*
 * Fills a shop with 3000 goods and an album with 300 outfits, then times opening them, changing
 * category and scrolling, and checks memory over page turns. Both tables are set before the
 * catalogue is built. Each screen is entered and removed once outside the timing, and after the
 * timed entries once more, to stay for the measurements that need it open.
 */
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/store/DressStore.h"
#include "Classes/game/util/items/ItemIds.h"
#include "benches/Bench.h"
#include "benches/Scenes.h"
#include "config/tables/Outfits.h"
#include "config/tables/Shops.h"
#include "engine/data/Files.h"
#include "tests/support/Player.h"

#include <filesystem>

namespace {

// Goods divided by InOneCategory gives 6, which must not exceed the number of kinds below.
constexpr int Goods = 3000, InOneCategory = 500, OutfitsOnPage = 150;

// Of the large game's clothes.
std::string pieceOf(int slot, int number) { return std::to_string(slot * 10000 + 1000 + number); }

void fillShelves()
{
    constexpr std::pair<int, const char*> kinds[] = {{31, "hair"},   {32, "dress"}, {33, "top"},
                                                     {34, "bottom"}, {35, "coat"},  {38, "shoes"}};
    std::vector<FashionshopTemplate> goods;
    for (int i = 0; i < Goods; ++i) {
        // Good 1250 falls into kinds[2], top, as number 250 there, and gets the key 331250.
        const auto& [slot, category] = kinds[i / InOneCategory];
        goods.push_back(
            {.Key = pieceOf(slot, i % InOneCategory), .moneytype = ItemId::Gold, .price = 900, .tag1 = category});
    }
    useTable(goods);
}

void fillAlbum()
{
    std::vector<OutfitsTemplate> outfits;
    // Outfits alternate between pages 1 and 2, so 300 of them put 150 on each. The parts advance
    // together, so no piece is in two outfits.
    for (int i = 0; i < 2 * OutfitsOnPage; ++i)
        outfits.push_back({.Key = std::to_string(1001 + i),
                           .name = "Outfit " + std::to_string(i),
                           .rewardId = ItemId::Diamonds,
                           .rewardNum = 10,
                           .pageID = 1 + i % 2,
                           .part1 = 311000 + i,
                           .part2 = 321000 + i,
                           .part3 = 351000 + i,
                           .part4 = 381000 + i,
                           .part5 = 391000 + i,
                           .isclip = true,
                           .StartTime = 1});
    useTable(outfits);
}

} // namespace

BENCH(store)
{
    Files::get().setPackageRoot(std::filesystem::absolute("build/package-large").string());
    Player player;
    fillShelves();
    fillAlbum();
    ItemDataManager::getInstance()->initConfigData();
    // Some are copies of clothes that come out later.
    for (auto& [id, dress] : ItemDataManager::getInstance()->dressMap) dress.hideUntil = 1;

    const auto enterStore = [&] {
        auto* command = DressStoreCommand::create(1, 321000);
        return static_cast<DressStore*>(enter(player, createDressStore(command), command));
    };
    enterStore()->removeFromParent(); // brings the pictures
    milliseconds("Entering a store of 3 000 goods", 100, [&] { enterStore()->removeFromParent(); });
    DressStore* store = enterStore();
    int turns = 0;
    milliseconds("Opening a category of 500 goods", 100, [&] {
        // Odd runs ask for hair and even runs for a dress, so each run leaves the category of the
        // run before.
        store->setSelectedItemByItemId(++turns % 2 ? 311000 : 321000);
        player.step();
    });
    int listed = 0;
    // turns still tells which category was opened last. Counting its buttons shows whether the
    // time above was for a full list.
    for (int i = 0; i < InOneCategory; ++i) listed += store->getDressBtn(pieceOf(turns % 2 ? 31 : 32, i)) != nullptr;
    figure("Goods that it lists", listed, bench::Goal::AtLeast, InOneCategory);
    measureScrolling(player, "A frame while those goods are scrolled", {500, 250}, {500, 1050});
    store->removeFromParent();

    const auto enterAlbum = [&] { return enter(player, createOutfitPortal(nullptr)); };
    enterAlbum()->removeFromParent();
    milliseconds("Opening the album on a page of 150 outfits", 100, [&] { enterAlbum()->removeFromParent(); });
    enterAlbum();
    player.wait(1);
    measureScrolling(player, "A frame while that page is scrolled", {700, 600}, {60, 600});
    const auto turnPages = [&](int times) {
        // Each round goes to page 2 and back to page 1, so 20 rounds make 40 changes and end where
        // they began.
        for (int i = 0; i < 2 * times; ++i) {
            player.tap(i % 2 ? "page_1" : "page_2");
            player.wait(1);
        }
    };
    // Both pages are shown before the first reading, so what is loaded only once doesn't count as
    // gained.
    turnPages(2);
    const double before = bench::megabytesAllocated();
    turnPages(20);
    figure("Memory gained over 40 changes of page", bench::megabytesAllocated() - before, bench::Goal::AtMost, 1, "MB");
}
