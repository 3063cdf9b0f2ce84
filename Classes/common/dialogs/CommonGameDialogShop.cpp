/*
 * Builds the popup for an item that the player is short of, from a table that names the popup and
 * what its buttons do. createCommonShopItemDialog() finds the item's row and ties each button to
 * go(), which closes the popup or leads to a store, a video, the lottery, the fragments or another
 * scene. When the row's video offer has no free turns left, countDown() greys button 2 and checks
 * once a second whether they are back. showShortage() does the same and puts the popup on the
 * scene.
 */
#include "Classes/common/dialogs/CommonGameDialog.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/purchases/FreeOffer.h"
#include "Classes/game/scene/store/SynthesizeDialog.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/purchases/IapCooldownManager.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/text/Label.h"
#include "events/contests/ContestHelper.h"

namespace {

constexpr int MoneyIsShort = 1050; // tells the scene why it is left
constexpr int PackageTab = 3, LotteryPool = 2;
constexpr int CountdownStyle = 1039;

// None has to stay first, with the value 0: a row that lists fewer than three ways has the rest
// zeroed, so the third button of HeartValue does nothing.
enum Way { None, Close, ToStore, WatchVideo, ToLottery, JoinFragments, ToScene };

// How a player comes to more of an item: what the buttons of its popup do.
struct Shortage {
    int itemId, popup;
    std::array<Way, 3> ways;
    // Read for ToStore. PackageTab makes storeTarget() look for a package instead of the item.
    int storeTab = 0;
    // With 0 the popup gets no countdown.
    int freeOffer = 0; // what a watched video brings
    GameNumber scene = GameNumber::None;
    MenuFunctionCode feature = features::AlwaysOpen; // that the scene belongs to
};
// The fields go by position, and an item's first row is the one found. Gold, for example, uses
// popup 2100: button 1 opens store tab 2, button 2 plays the video for offer 207 and button 3
// closes.
constexpr Shortage shortages[] = {
    {ItemId::Gold, 2100, {ToStore, WatchVideo, Close}, 2, 207},
    {ItemId::Diamonds, 2000, {ToStore, WatchVideo, Close}, 1, 210},
    {ItemId::Stamina, 2001, {ToStore, WatchVideo, Close}, 2, 201},
    {ItemId::Crowns, 2102, {ToLottery, JoinFragments, Close}},
    {ItemId::Trophies,
     2002,
     {ToStore, ToScene, Close},
     PackageTab,
     0,
     GameNumber::ContestList,
     features::FriendsAndContests},
    {ItemId::HeartValue, 1118, {ToScene, Close}, 0, 0, GameNumber::LookBookHomePage, features::LookBook},
    {50004, 2003, {ToStore, Close}, 2},
    {1200001, 2006, {ToStore, Close}, 2},
    {1200002, 2005, {ToStore, Close}, 2},
    {ItemId::ContestTickets,
     2101,
     {ToStore, ToScene, Close},
     2,
     0,
     GameNumber::ContestPortal,
     features::FriendsAndContests},
};

// The offer that the store shows first: the currency itself, or the last package that brings it.
int storeTarget(const Shortage& shortage)
{
    if (shortage.storeTab != PackageTab) return shortage.itemId;
    // Trophies come this way, being on PackageTab. Their target is the id of the last package in
    // the list, or 0 if the list is empty.
    const auto packages = IapGiftPackageManager::getInstance()->getOpenedGiftPkgItemsByRewardId(shortage.itemId, true);
    return packages.empty() ? 0 : packages.back()->id;
}

// The purchase store shows the offer itself. Who is out of breath may want to see more than one there.
void openStore(PBase* scene, const Shortage& shortage, TipDialog* dialog)
{
    // True means that the scene has shown an offer, so the store isn't opened and no event is
    // tracked. The stamina popup then stays up, while the others close.
    if (scene->showCurrencyOffer(shortage.itemId)) {
        if (shortage.itemId != ItemId::Stamina) dialog->closeDialog();
        return;
    }
    const bool isMoney = shortage.itemId == ItemId::Gold || shortage.itemId == ItemId::Diamonds;
    dialog->playButtonEffect();
    // Gold and diamonds pass 1050 as the last argument, other items 0.
    scene->openScene(GameNumber::IapStore, IapStoreCommand::create(shortage.storeTab, storeTarget(shortage), 1), false,
                     isMoney ? MoneyIsShort : 0);
    AppsflyerHelper::trackEvent("iapopen");
}

void openFeature(PBase* scene, const Shortage& shortage, TipDialog* dialog)
{
    // On false the popup stays as it is, and its other buttons can still be used. Rows that name
    // no feature ask about AlwaysOpen.
    if (!scene->onLockFunctionButtonClick(shortage.feature)) return;
    dialog->playButtonEffect();
    scene->openScene(shortage.scene);
}

void go(Way way, PBase* scene, const Shortage& shortage, TipDialog* dialog)
{
    switch (way) {
    case None:
        return;
    case Close:
        return dialog->closeAndPlayCloseEffect();
    case ToStore:
        return openStore(scene, shortage, dialog);
    case WatchVideo:
        watchVideoForOffer(scene, shortage.freeOffer);
        return dialog->closeDialog();
    case ToScene:
        return openFeature(scene, shortage, dialog);
    case ToLottery:
        dialog->playButtonEffect();
        return scene->openScene(GameNumber::Lottery, LotteryCommand::create(LotteryPool));
    case JoinFragments:
        // The fragments can be joined from the DressStore; in another scene the tap leaves the
        // popup open.
        if (scene->getGameNumber() != GameNumber::DressStore) return;
        openSynthesizeDialog(scene);
        return dialog->closeAndPlayCloseEffect();
    }
}

std::string timeToOffer(int offer)
{
    return TextHelper::convertTimeToHourMinuteSecondFormat(IapCooldownManager::getInstance()->getIapCooldown(offer));
}

// All videos of the day are watched: the button counts down to the next ones.
void countDown(PopupDialog* popup, TextButton* button, int offer)
{
    Label* time = UILabelHelper::createLabelWithConfig(timeToOffer(offer), CountdownStyle);
    // The label becomes a sibling of the button, so both positions are in the same parent's
    // coordinates, and its higher z-order draws it in front.
    time->setPosition(button->x(), button->y() + button->contentSize().height / 2 + 14);
    button->parent()->addChild(time, button->zOrder() + 10);
    button->setTouchEnabledGrayEffect(false);
    // The timer belongs to the popup, and PopupDialog::onLeave() stops it. The lambda holds plain
    // pointers to the button and the label, so neither may be removed while it runs.
    popup->playCustomEventUpdate(1, [button, time, offer](PopupDialog*) {
        // The same test against 0 decides in createCommonShopItemDialog() whether a countdown
        // starts, so the two must agree.
        const bool isReady = IapCooldownManager::getInstance()->getIapFreeTimes(offer) != 0;
        if (isReady) button->setTouchEnabledGrayEffect(true);
        time->setVisible(!isReady);
        time->setText(timeToOffer(offer));
    });
}

} // namespace

PopupDialog* CommonGameDialog::createCommonShopItemDialog(int itemId, PBase* scene, std::function<void(int)> onButton)
{
    const auto* shortage = std::ranges::find(shortages, itemId, &Shortage::itemId);
    if (shortage == std::end(shortages)) return nullptr;
    PopupDialog* popup = PopupDialog::createWithConifg(shortage->popup, scene);
    if (!popup) return nullptr;
    // Buttons count from 1 and ways from 0, so ways[0] belongs to button 1. The lambda may keep
    // the pointer to the row because the table lives as long as the program.
    for (int i = 0; i < static_cast<int>(shortage->ways.size()); ++i)
        popup->setButtonEvent(i + 1, [way = shortage->ways[i], i, scene, shortage, onButton](TipDialog* dialog) {
            // The caller hears of the tap first, since go() may close the popup or leave the
            // scene.
            if (onButton) onButton(i + 1);
            go(way, scene, *shortage, dialog);
        });
    // Null if the popup has no second button, which both checks below allow for.
    TextButton* free = popup->getButtonByIndex(2); // a video, or votes
    if (free && shortage->freeOffer != 0 &&
        IapCooldownManager::getInstance()->getIapFreeTimes(shortage->freeOffer) == 0)
        countDown(popup, free, shortage->freeOffer);
    // Only the first votes of a day bring a ticket.
    if (free && itemId == ItemId::ContestTickets &&
        GameManager::getInstance()->contestData.voteCount >= ContestHelper::DailyVotes)
        free->setTouchEnabledGrayEffect(false);
    // The popup isn't on stage yet, so this changes the stored text, which is drawn when the popup
    // enters.
    popup->fillIn({{"<money_name>", GameQuestions::get().itemName(itemId)}});
    if (itemId != ItemId::Stamina) popup->asksAbout([itemId] { return owned(itemId); });
    return popup;
}

bool CommonGameDialog::showShortage(PBase* scene, int itemId, int zOrder, std::function<void(int)> onButton)
{
    PopupDialog* popup = createCommonShopItemDialog(itemId, scene, std::move(onButton));
    if (!popup) return false;
    popup->show(scene, zOrder);
    popup->setClickOutsideCloseByTipModalDialog(true);
    return true;
}
