/*
 * Asks for the present of the first purchase three times and follows the diamonds, the model's
 * state and the messages shown.
 */
#include "tests/support/Home.h"

#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/purchases/FirstChargeModel.h"

TEST_F(Home, TheFirstPurchaseIsThankedForOnce)
{
    std::vector<std::string> said;
    const auto onError = [&said](Event& event) { said.push_back(event.get<ErrorTip>()->message); };
    const Ref<EventListener> errors = Events::get().on("EVENT_SHOW_ERROR_TIPS", onError);
    FirstChargeModel& model = *FirstChargeModel::getInstance();
    const auto ask = [&] {
        model.receiveFirstChargeRewardReq();
        wait();
        return ItemDataManager::getInstance()->getItemCountById(ItemId::Diamonds);
    };
    // Only the client believes in a purchase at this point. The server knows of none and refuses,
    // so neither the state nor the diamonds change.
    model.state = FirstChargeModel::Recharged;
    const int diamonds = ask();
    EXPECT_EQ(model.state, FirstChargeModel::Recharged);

    servers.game.change([this, now = servers.game.now()](outside::World& world) {
        outside::Player& known = world.players.at(ann.code);
        known.firstRecharge = 2;
        known.eventStarts[100002] = now;
    });
    EXPECT_EQ(ask(), diamonds + 60);
    EXPECT_EQ(model.state, FirstChargeModel::Received);
    EXPECT_EQ(ask(), diamonds + 60);
    EXPECT_THAT(said, ElementsAre("This present comes with your first purchase.", "You've already had this present."));
    // The listener writes to said, a local, so it must be gone before the test returns.
    Events::get().remove(errors);
}
