/*
 * Takes the player from an event's page to the scene where she can act on it. Shops, lottery and
 * recharge go by a Road, which is given the scene and takes care of the way; toContribute() opens
 * its scenes itself and so does its own checks. The button's sound comes first in each case, even
 * if the way then turns out to be closed.
 */
#include "events/pieces/EventRoads.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/purchases/IapGiftPackageItem.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/store/ShopConfigHelper.h"
#include "config/tables/Events.h"
#include "engine/core/Lookup.h"
#include "framework/bridge/QzUtils.h"

namespace event_roads {

namespace {

void enterShop(PBase* scene, DressStoreType shop, int item)
{
    // These three shops are tied to a function of their own; for any other, valueOr() gives its
    // fallback.
    static const std::map<int, MenuFunctionCode> functionsByShop{
        {3, features::CrownStore}, {4, features::TrophyStore}, {5, features::LookBook}};
    const int store = static_cast<int>(shop);
    Screen::playButtonEffect();
    Road{.scene = GameNumber::DressStore,
         .function = engine::valueOr(functionsByShop, store),
         .command = [store, item] { return DressStoreCommand::create(store, item); }}
        .take(scene);
}

} // namespace

void toMysteryShop(PBase* scene) { enterShop(scene, DressStoreType::Mystery, -2); }

void toDiscountedShop(PBase* scene, ActivityType type)
{
    // Every type but TokenShopDiscount leads to the boutique. Which token shop has the sale is
    // asked anew at each press.
    const bool isTokenShop = type == ActivityType::TokenShopDiscount;
    enterShop(scene, isTokenShop ? ShopConfigHelper::getTokenShopDiscountType() : DressStoreType::Boutique, -1);
}

void toRateUpPool(PBase* scene, const ActivityTemplate& event)
{
    Screen::playButtonEffect();
    // The pool is the number at the start of Para. It is read here, so the command carries a plain
    // number and doesn't need the event later.
    const Road road{.scene = GameNumber::Lottery,
                    .function = features::Lottery,
                    .need = Road::FreeDraws,
                    .command = [pool = leadingInt(event.Para)] { return LotteryCommand::create(pool); }};
    road.take(scene);
}

void toRecharge(PBase* scene, std::function<void()> onLeaving)
{
    constexpr int RechargeTask = 82;
    Screen::playButtonEffect();
    // Borrows the road of a task instead of describing one, so a change to that task's road
    // changes this button too.
    roadOfTask(RechargeTask)->take(scene, std::move(onLeaving));
}

void toContribute(PBase* scene, ActivityType type)
{
    constexpr int PackagesTab = 3, FirstTag = 1;
    Screen::playButtonEffect();
    // Holds back quick repeats, which would open the scene twice. Both branches below share this
    // one check.
    if (!QzUtils::canClick("GOTOLOOKBOOK", 500)) return;
    if (type == ActivityType::FullServerPackages) {
        const auto packages = IapGiftPackageManager::getInstance()->getOpenedGiftPkgItems(false);
        // The store opens at the first open package that adds a contribution; if there is none, it
        // still opens, with 0 for the package.
        const auto one = std::ranges::find_if(packages, [](const auto* package) { return package->contribution > 0; });
        scene->openScene(GameNumber::IapStore,
                         IapStoreCommand::create(PackagesTab, one == packages.end() ? 0 : (*one)->id, FirstTag));
        AppsflyerHelper::trackEvent("iapopen");
    } else if (scene->onLockFunctionButtonClick(features::LookBook)) {
        // Reached only if the check of the lock lets her through; otherwise no scene is opened and
        // no event is tracked.
        scene->openScene(GameNumber::LookBookHomePage);
        BrightmereHelper::trackSingleEvent("lookbook", {"", "1", "6", "", ""});
    }
}

} // namespace event_roads
