/*
 * Describes the buttons of the map's hub in one table: where each sits, how it is tracked, what
 * unlocks it, which scene it opens and what may wait there. A row can name a function that
 * replaces plain opening, for roads that first choose a tab, a pool or an outfit. Another function
 * answers with the mark to show, read from the managers at each call, so nothing is stored here.
 * hubFeatures hands out the table, and isUnlocked tells whether a row's button may be used.
 */
#include "Classes/game/scene/map/HubFeatures.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/mail/MailListDialog.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/OutfitConfigHelper.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/store/ShopConfigHelper.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "config/tables/Outfits.h"
#include "events/contests/ContestHelper.h"
#include "mail/MailManager.h"

namespace {

HubMark dotIf(bool waits) { return waits ? HubMark::Dot : HubMark::None; }

// --- roads that need more than a scene ---

void openMails(ChapterMap* map)
{
    // The mailbox is made in the reply to the request and not before, so tabWithNews chooses the
    // tab after the mails were asked for.
    const auto show = [map](int) {
        if (auto* mailbox = engine::create<MailListDialog>(map, MailListDialog::tabWithNews())) mailbox->show(map);
    };
    MailManager::getInstance()->reqGetMails(map->whileShown(show), false);
}

void openFriends(ChapterMap* map)
{
    map->openScene(GameNumber::FriendScene, nullptr, true);
    AppsflyerHelper::trackEvent("enter_friend");
}

void openFitting(ChapterMap* map)
{
    BrightmereHelper::trackSingleEvent("fitting", {"0"});
    map->openScene(GameNumber::FreeDressRoom);
}

void openContests(ChapterMap* map)
{
    BrightmereHelper::trackSingleEvent("clickButton", {"", "16"});
    map->openScene(GameNumber::ContestPortal);
}

void openLookBook(ChapterMap* map)
{
    const Road road{.scene = GameNumber::LookBookHomePage, .need = Road::AllClothes};
    // The event is handed to `take` and not sent here, so it depends on the road being taken.
    road.take(map, [] { BrightmereHelper::trackSingleEvent("lookbook", {"", "1", "1"}); });
}

// At the outfit whose reward waits.
void openOutfits(ChapterMap* map)
{
    // Given as a function, so the search runs only when the road asks for its command. The pages
    // are tried in their listed order, and the first outfit with a waiting reward wins. With none
    // the command is null.
    const auto command = []() -> SceneEnterCommand* {
        for (const OutfitsNameTemplate* page : OutfitConfigHelper::getOutfitPageList()) {
            const auto outfits = ItemDataManager::getInstance()->getAllCanGetRewardOutfitByPage(page->id(), true);
            if (!outfits.empty()) return OutfitPortalCommand::create(outfits.front()->id);
        }
        return nullptr;
    };
    Road{.scene = GameNumber::OutfitPortal, .need = Road::AllClothes, .withLoading = true, .command = command}.take(
        map);
}

// In the store where there is a sale.
void openShop(ChapterMap* map)
{
    // Both checks must hold; a sale outside the token shop still opens the boutique.
    const bool tokenSale = ShopConfigHelper::isInDiscountActivity(DressStoreType::Any) &&
                           ShopConfigHelper::isInTokenShopDiscountActivity();
    const DressStoreType store = tokenSale ? ShopConfigHelper::getTokenShopDiscountType() : DressStoreType::Boutique;
    map->openScene(GameNumber::DressStore, DressStoreCommand::create(static_cast<int>(store)));
}

// At the best pool with a free draw.
void openLottery(ChapterMap* map)
{
    const auto command = []() -> SceneEnterCommand* {
        int chosen = 3;
        for (const int pool : {1, 2, 3})
            if (GameManager::getInstance()->summaryData.getLotteryFreeTimes(pool) > 0) chosen = pool;
        return LotteryCommand::create(chosen);
    };
    Road{.scene = GameNumber::Lottery, .need = Road::FreeDraws, .command = command}.take(map);
}

// Opens the store at its packages. Without a pending package, the tab is the limited one if
// something is free there and the clothes one otherwise. A pending package overrides that choice
// with its own tab.
void openPackages(ChapterMap* map)
{
    constexpr int Packages = 3;
    BrightmereHelper::trackSingleEvent("clickButton", {"", "17"});
    IapGiftPackageManager& packages = *IapGiftPackageManager::getInstance();
    PackageTagType tab = packages.hasFreePkg() ? PackageTagType::Limited : PackageTagType::Clothes;
    // Read and cleared in one step, so the package left by pushLevelPackage steers a single visit
    // and later ones open normally.
    int target = std::exchange(map->pendingPackage, 0);
    if (target != 0) {
        IapGiftPackageItem* package = packages.getIapGiftPkgItemById(target);
        // A package that is unknown or has no purchases left is no longer a target, and the junior
        // tab opens instead. `package` is read below only while target is not 0, which rules out
        // null.
        if (!package || !package->isHavaBuyCount()) target = 0;
        tab = target != 0 ? package->tagType : PackageTagType::Junior;
    }
    map->openScene(GameNumber::IapStore, IapStoreCommand::create(Packages, target, static_cast<int>(tab)));
}

// At the calendar when only the sign-in waits.
void openTasks(ChapterMap* map)
{
    constexpr int TaskTab = 1, SignInTab = 2;
    GameManager* game = GameManager::getInstance();
    // The calendar is chosen only when no daily task is available and a sign-in reward is; if both
    // wait, the tasks come first.
    const bool onlySignIn = game->getAvailDailyTaskCount() <= 0 && game->summaryData.isSignInRewardAvail();
    map->showDailyTaskDialog(onlySignIn ? SignInTab : TaskTab, [game] {
        // Closing the dialog runs the same guide check that showPopupQueue makes when its queue is
        // empty.
        GuideModel::getInstance()->checkWeak(WeakTriggerType::MapIsClear, game->maxMainTask);
    });
}

void openCommunity(ChapterMap* map) { map->showCommunity(); }

void openChapters(ChapterMap* map) { map->showChapterChooseDialog(); }

// --- what waits ---

HubMark tasks()
{
    GameManager* game = GameManager::getInstance();
    // Energy is asked first because a button carries one mark: when energy and a finished task
    // both wait, the energy mark wins over the dot.
    if (game->canReceiveEnergyReward()) return HubMark::Energy;
    return dotIf(game->getAvailDailyTaskCount() > 0 || game->getAvailWeeklyTaskCount() > 0 ||
                 game->summaryData.isSignInRewardAvail());
}
// Unread mail shakes the button, where most others show a dot.
HubMark mails() { return MailManager::getInstance()->getNoReadedMailCount() > 0 ? HubMark::Shake : HubMark::None; }
HubMark requests() { return dotIf(!FriendManager::instance()->getFriendsByFriendType(FriendType::Asking).empty()); }
HubMark contests() { return dotIf(ContestHelper::isShowHint()); }
HubMark achievements() { return dotIf(AchievementManager::getInstance()->isHaveCanRewardAchievementTask()); }
HubMark outfits() { return dotIf(ItemDataManager::getInstance()->isHaveCanGetOutfitReward(0)); }
HubMark freeDraws() { return dotIf(GameManager::getInstance()->summaryData.getLotteryAllFreeTimes() > 0); }
HubMark freePackages() { return dotIf(IapGiftPackageManager::getInstance()->hasFreePkg()); }
HubMark newGoods() { return dotIf(ShopConfigHelper::hasNewItemByShop(DressStoreType::Any)); }
HubMark lookBookNews() { return dotIf(!GameManager::getInstance()->lookbookNotifies.empty()); }

} // namespace

bool HubFeature::isUnlocked() const
{
    // AlwaysOpen is compared first, so such rows never reach the lookup of unlocked functions.
    return function == features::AlwaysOpen || FunctionConfigHelper::isFunctionUnlocked(function);
}

// The table is static, so the span stays valid after the return and callers may keep pointers into
// it. Fields left off at the end of a row take their defaults: the closet row has no function of
// its own and no mark. The order of the fields is that of the heading inside the table, and a null
// stands where a later field is needed but an earlier one is not.
std::span<const HubFeature> hubFeatures()
{
    using enum GameNumber;
    using enum HubFeature::Place;
    using enum HubFeature::Echo;
    using features::AlwaysOpen;
    // clang-format off
    static constexpr HubFeature features[] = {
        // button, place, tracking, unlocked by, scene, in place of just opening it, what waits there, its echo
        {"mail_button", TopBar, "21", AlwaysOpen, None, openMails, mails, Silent},

        {"package_button", RightColumn, "5", AlwaysOpen, IapStore, openPackages, freePackages},
        {"achievement_button", RightColumn, "6", AlwaysOpen, Achievement, nullptr, achievements},
        {"fitting_button", RightColumn, "7", AlwaysOpen, FreeDressRoom, openFitting},
        {"community_button", RightColumn, "", AlwaysOpen, None, openCommunity, nullptr, Silent},
        {"task_button", RightColumn, "9", features::Tasks, None, openTasks, tasks, Silent},
        {"friend_button", RightColumn, "10", features::Friends, FriendScene, openFriends, requests},
        {"activity_button", RightColumn, "11", features::FriendsAndContests, ContestPortal, openContests, contests, TrackedWhenOpen},
        {"lookbook_button", RightColumn, "12", features::LookBook, LookBookHomePage, openLookBook, lookBookNews, WhenOpen},

        {"closet_button", BottomBar, "13", AlwaysOpen, Cloakroom},
        {"outfit_button", BottomBar, "14", AlwaysOpen, OutfitPortal, openOutfits, outfits},
        {"shop_button", BottomBar, "15", AlwaysOpen, DressStore, openShop, newGoods},
        {"lottery_button", BottomBar, "16", features::Lottery, Lottery, openLottery, freeDraws},
        {"studio_button", BottomBar, "17", features::DesignStudio, DesignStudio},
        {"update_button", BottomBar, "50", features::DressUpgrade, UpgradeScene},
        {"dyeing_button", BottomBar, "19", features::DyeingStudio, DyeingStudio},
        {"exchange_button", BottomBar, "18", features::ExchangeStudio, SyntheticDrawStudio},
        {"address_button", BottomBar, "26", AlwaysOpen, None, openChapters, nullptr, Silent},
    };
    // clang-format on
    return features;
}
