// What follows every purchase, however it was paid: the goods are booked and counted, and the player sees them.
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "Classes/game/util/purchases/IapCooldownManager.h"
#include "Classes/game/util/purchases/IapGiftPackageManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/purchases/IapPurchaseListener.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/tasks/DailyTaskConfigHelper.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/StringUtils4Me.h"
#include "engine/core/Events.h"
#include "engine/core/Scheduler.h"
#include "engine/data/Json.h"
#include "events/shops/OptionalPackagePopView.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr int CardZ = 3000, ArrivalZ = 9999;
enum Popup { CardBegins = 1020, GoodsHaveArrived = 3000 };

// Between two scenes it waits for the next one, and for the end of a guide, as long as the player stays logged in. A
// guide that shows nothing may only be on its way to its next step.
void onStage(const std::function<void(PBase&)>& show, int session = NetworkMsgQueue::session(), int idle = 0)
{
    // In rounds of 0.2 seconds: a guide that runs but shows nothing holds the goods back for ten
    // of them, about 2 seconds.
    constexpr int GuideIsStuck = 10;
    // The default argument is taken at the first call and then handed on, so this compares with
    // the session in which the goods were booked. After a change they are no longer shown, but
    // stay booked.
    if (session != NetworkMsgQueue::session()) return;
    PBase* scene = PBase::getInstance();
    const GuideModel* guides = GuideModel::getInstance();
    const bool isFree = scene && !scene->guideLayer() && !guides->isShowing();
    if (isFree && (!guides->isRunning() || idle == GuideIsStuck)) return show(*scene);
    // A round without a free stage starts the count again, so only idle rounds in a row add up.
    // The capture copies `show` itself, though it came as a reference, and so keeps it alive until
    // the next round.
    Scheduler::get().runLater(0.2f, [=] { onStage(show, session, isFree ? idle + 1 : 0); });
}

bool isCard(const IapGiftPackageItem* package)
{
    return package && package->packageClass == IapGiftPackageItem::MonthlyCard;
}

IapGiftPackageItem* addPurchases(int packageId, int count)
{
    // Null for a package that isn't there; nothing is counted then, and callers have to check the
    // result.
    IapGiftPackageItem* package = IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(packageId);
    if (package) package->buyedCount = package->getBuyedCount() + count;
    return package;
}

void beginCard(const IapGiftPackageItem& card, int count)
{
    // The days add up: two cards of 30 days bought at once give 60. The task below still counts a
    // single purchase.
    GameManager::getInstance()->monthlyCardData.onBuyMonthlyCard(
        card.id, count * DailyTaskConfigHelper::getMonthlyCardDays(card.taskId));
    GameTaskUtils::addGameTaskPlane(GameTaskSource::MonthlyCard, 1);
}

void showCardBegins(PBase& scene)
{
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(CardBegins, &scene);
    if (!popup) return;
    popup->show(&scene, CardZ);
    popup->setClickOutsideCloseByTipModalDialog(true, false);
}

// Whether the purchase was begun in this scene, or may have been.
bool awaitsGoods(PBase& scene, int source)
{
    // On the chapter map only a pushed offer counts as begun there, even if that scene is a
    // listener. Elsewhere the source plays no part.
    if (scene.getGameNumber() == GameNumber::ChapterMap && source != IapManager::PushedOffer) return false;
    return scene.getGameNumber() == GameNumber::ActivityScene || dynamic_cast<IapPurchaseListener*>(&scene);
}

void tell(PBase& scene, int goodsId, int count, bool isPackage)
{
    // A scene can be both a listener and the activity scene; then it gets the call and the events.
    if (auto* listener = dynamic_cast<IapPurchaseListener*>(&scene)) listener->onBuyedGiftPackageEnd(0, goodsId, count);
    if (scene.getGameNumber() != GameNumber::ActivityScene) return;
    Events::get().dispatch("EVENT_GETACTIVITYREWARD");
    if (isPackage) Events::get().dispatch("EVENT_REFRESHPACKAGEBTN", goodsId);
}

} // namespace

// --- booking ---

std::vector<ItemCount> IapManager::receive(const Json& reply, const char* furtherItems)
{
    // These come first in the list, and the order matters: after a video, showGoods() shows only
    // the first item.
    std::vector<ItemCount> received = receiveItems(reply.find("bitems"));
    std::ranges::copy(receiveItems(reply.find(furtherItems)), std::back_inserter(received));
    // One purchase for the task, however much stamina came and in however many entries.
    if (std::ranges::find(received, ItemId::Stamina, &ItemCount::itemId) != received.end())
        GameTaskUtils::addGameTaskPlane(GameTaskSource::StaminaPurchase, 1);
    return received;
}

void IapManager::countOffer(int offerId)
{
    // A negative number means that the offer has no such limit. With -1 free times and 3 limited
    // ones the second branch runs; an offer that has free times never touches its limited ones.
    IapCooldownManager& offers = *IapCooldownManager::getInstance();
    if (offers.getIapFreeTimes(offerId) >= 0)
        offers.consumeFreeTimes(offerId);
    else if (offers.getIapLimitTimes(offerId) >= 0)
        offers.consumeLimitTimes(offerId);
}

// For tasks the packages that were chosen with it count in its place.
void IapManager::countPackage(int packageId, int count, const std::string& indexs)
{
    // The package itself takes the full count even if others were chosen with it; only for tasks
    // do those replace it.
    const IapGiftPackageItem* package = addPurchases(packageId, count);
    if (isCard(package)) beginCard(*package, count);
    const std::vector<std::string> chosen = StringUtils4Me::split(indexs, ";");
    if (!chosen.empty()) forgetChoiceFor(packageId);
    // Three bought at once raise the package's purchases by 3, but the task by 1.
    if (chosen.empty()) GameTaskUtils::addGameTaskPlane(GameTaskSource::GiftPackage, 1, {packageId});
    // With "100012;100015" each of the two gets one purchase and one step for tasks, whatever
    // `count` is. Pieces that name no package are passed over.
    for (const std::string& piece : chosen)
        if (const IapGiftPackageItem* part = addPurchases(std::atoi(piece.c_str()), 1))
            GameTaskUtils::addGameTaskPlane(GameTaskSource::GiftPackage, 1, {part->id});
}

// --- showing ---

void IapManager::showGoods(const Goods& goods)
{
    // Worked out before any waiting, and kept as a plain bool: a pointer to the package wouldn't
    // outlast the next save.
    const bool beginsCard =
        goods.isPackage && isCard(IapGiftPackageManager::getInstance()->getIapGiftPkgItemById(goods.id));
    const auto showList = [goods, beginsCard](PBase& scene) {
        const std::vector<ItemCount>& items = goods.items;
        const auto onPutAway = [&scene, beginsCard] {
            Events::get().dispatch("EVENT_GOODS_PUT_AWAY");
            if (beginsCard) showCardBegins(scene);
        };
        // Without items there is no list to close, so the end is announced at once and a card
        // still gets its notice.
        if (items.empty()) return onPutAway();
        if (goods.isForVideo)
            return scene.showItemDetail(items[0].itemId, items[0].count, PBase::ItemZ, PBase::PopsIn,
                                        RibbonType::Reward, ButtonType::Share);
        // Only a package with two or more items; an offer never is, however much it brings.
        const bool isLong = goods.isPackage && items.size() > 1;
        scene.showItemPurchaseDetailListWithSkipBtn(items, isLong, isLong, 0, PBase::ItemZ, onPutAway);
    };
    // The source is copied now, since another purchase may have begun before the stage is free.
    onStage([goods, showList, source = m_purchaseSource](PBase& scene) {
        const bool isAwaited = awaitsGoods(scene, source);
        if (!isAwaited) Events::get().dispatch("EVENT_LATE_ANSWER"); // she is at something else by now
        if (goods.isForRealMoney && !isAwaited) {
            // Out of the blue: the player is told first what this is about.
            const auto unpack = [&scene, showList](TipDialog* dialog) {
                dialog->closeDialog();
                scene.afterRewards([&scene, showList] { showList(scene); });
            };
            if (PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(GoodsHaveArrived, &scene, unpack))
                popup->show(&scene, ArrivalZ);
            // The scene isn't told, and the list waits for the dialog's button. If no dialog could
            // be made nothing is shown, but the goods are booked already.
            return;
        }
        // Gold or stamina that she was short of elsewhere doesn't end what she was doing there.
        const bool concernsScene = goods.isPackage || goods.isForRealMoney ||
                                   scene.getGameNumber() == GameNumber::IapStore ||
                                   scene.getGameNumber() == GameNumber::ChapterMap;
        if (!goods.isPackage) showList(scene);
        // Diamonds swapped for gold in an activity scene are awaited but don't concern it: the
        // list is shown, the scene isn't told. An offer's list opens before the scene hears of it,
        // a package's only afterwards.
        if (isAwaited && concernsScene) tell(scene, goods.id, goods.count, goods.isPackage);
        if (goods.isPackage) showList(scene);
    });
}

void IapManager::showTip(const std::string& text)
{
    // Unlike goods, a text doesn't wait: without a scene it is dropped.
    if (PBase* scene = PBase::getInstance()) scene->showTextTip(text);
}
