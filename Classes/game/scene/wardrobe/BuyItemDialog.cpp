/*
 * Offers an item for its price and reports the outcome through one callback. init chooses between
 * two forms: a background that isn't for sale gets a notice with a close button, anything else
 * gets the price with cancel and buy. The ways out all lead through finish, which closes the
 * dialog and then tells the caller.
 */
#include "Classes/game/scene/wardrobe/BuyItemDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/PriceRow.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/wardrobe/WardrobeDeals.h"
#include "engine/text/Label.h"

namespace {

constexpr int CancelButton = 40040, BuyButton = 40039, CloseButton = 40059;

} // namespace

BuyItemDialog* BuyItemDialog::createByItemBase(const ItemBase* item, PBase* scene, Result onResult)
{
    return engine::create<BuyItemDialog>(item, scene, std::move(onResult));
}

BuyItemDialog* BuyItemDialog::createByItemId(int itemId, PBase* scene, Result onResult)
{
    return createByItemBase(ItemDataManager::getInstance()->getItemById(itemId), scene, std::move(onResult));
}

bool BuyItemDialog::init(const ItemBase* item, PBase* scene, Result onResult)
{
    // The item is checked before anything reads it, since createByItemId passes on whatever the
    // lookup returns.
    if (!item || !TipDialog::init("game/json/UI/System/lookbook/lb_competition_buybg_popup.json", scene)) return false;
    itemId_ = item->id;
    onResult_ = std::move(onResult);
    PBase::initItemIcon(need<QzSprite>("background_icon"), item);
    onTap("title_close", [this] { finish(false); });

    const auto* background = dynamic_cast<const RoomBgItem*>(item);
    // For an item of another type the cast gives null, which leads to the offer; only a background
    // can be turned down here.
    if (background && !background->isForSale()) {
        showTexts("1177", "700131");
        need<Node>("price_layer")->setVisible(false);
        putButton(CloseButton, [this] { finish(false); });
    } else {
        showOffer(*item);
    }
    return true;
}

void BuyItemDialog::showOffer(const ItemBase& item)
{
    showTexts("700130", "700129");
    PriceRow{.icon = "money_icon", .amount = "money_count_label"}.show(layoutJson,
                                                                       {item.currency, std::to_string(item.price)});
    putButton(CancelButton, [this] { finish(false); });
    putButton(BuyButton, [this] { onBuyItemReq(); });
}

void BuyItemDialog::showTexts(const char* title, const char* body)
{
    write("title_text_label", TextHelper::translateEntryById(title));
    const std::string text = TextHelper::fillIn(body, {{"<br>", "\n"}});
    UILabelHelper::reloadWrappedLabel(need<QzLayer>("txt_label"), text)->setHAlign(HAlign::Center);
}

void BuyItemDialog::onBuyItemReq()
{
    playButtonEffect();
    // If the id isn't that of a background, the tap only makes its sound. finish(true) hangs on
    // the purchase's callback, so the dialog stays open until that comes.
    if (const RoomBgItem* background = ItemDataManager::getInstance()->getRoomBgById(itemId_))
        buyBackground(*background, whileShown([this] { finish(true); }));
}

void BuyItemDialog::finish(bool isBought)
{
    // Taking the callback out of the member means that a second call of finish reports nothing.
    // The local copy also stays valid if closing destroys the dialog.
    const Result onResult = std::exchange(onResult_, {});
    closeAndPlayCloseEffect();
    if (onResult) onResult(isBought);
}
