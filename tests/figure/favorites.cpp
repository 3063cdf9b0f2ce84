/*
 * Sends favourite requests for a catalogue item and checks both the item's flag and the refresh
 * events, which carry the item id.
 */
#include "Classes/game/util/items/FavoritesModel.h"
#include "tests/support/Home.h"

TEST_F(Home, FavouritesAreMarkedWhenTheServerAgrees)
{
    std::vector<int> refreshed;
    const Ref<Node> listener = create<Node>();
    Events::get().on(listener, "EVENT_FASVORITES_REFRESH",
                     [&](Event& event) { refreshed.push_back(event.valueOr(0)); });
    const ItemBase* dress = ItemDataManager::getInstance()->getItemById(320001);

    FavoritesModel::addToFavoritesReq(320001);
    wait();
    EXPECT_TRUE(dress->isFavorite);
    FavoritesModel::removeFromFavoritesReq(320001);
    wait();
    // Adding and removing each report the id once, hence two equal entries.
    EXPECT_FALSE(dress->isFavorite);
    EXPECT_THAT(refreshed, ElementsAre(320001, 320001));

    // The server doesn't know it.
    events.clear();
    FavoritesModel::addToFavoritesReq(329999);
    wait();
    // A refused request adds no refresh, only a text tip.
    EXPECT_THAT(refreshed, ElementsAre(320001, 320001));
    EXPECT_THAT(events, ElementsAre(testing::StartsWith("EVENT_SHOW_TEXTTIPS")));
}
