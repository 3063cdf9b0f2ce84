/*
 * Builds ready-made popups on top of PopupDialog: a plain question, a purchase, received items and
 * a failed network. The other three start from createCommonTipsDialog(), which fetches the popup
 * by its id and sets the actions of buttons 1 and 2, and they then change what differs. A popup
 * that can't be made comes back as null, and they stop there. showNetRetryDialog() also puts its
 * popup on the scene.
 */
#include "Classes/common/dialogs/CommonGameDialog.h"

#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/text/TextHelper.h"

namespace {

enum Popup { NetworkFailed = 1006, ItemsReceived = 1007, Buy = 1105 };
constexpr std::size_t MostItems = 3;
constexpr float BetweenItems = 40;

} // namespace

PopupDialog* CommonGameDialog::createCommonTipsDialog(int popupId, PBase* scene, Answer first, Answer second)
{
    PopupDialog* popup = PopupDialog::createWithConifg(popupId, scene);
    if (!popup) return nullptr;
    if (!first) first = [](TipDialog* dialog) { dialog->closeAndPlayCloseEffect(); };
    popup->setButtonEvent(1, std::move(first));
    // An empty answer does no harm: PopupDialog runs a button's action only if there is one.
    popup->setButtonEvent(2, std::move(second));
    return popup;
}

PopupDialog* CommonGameDialog::createCommonBuyDialog(PBase* scene, int itemId, int count, int currencyItemId, int price)
{
    PopupDialog* popup = createCommonTipsDialog(Buy, scene);
    if (!popup) return nullptr;
    popup->setContentTextNow(TextHelper::getBuyItemText(itemId, count, currencyItemId, price));
    // She may have paid for it elsewhere, and hears only now that this has worked. Stamina grows by itself.
    if (itemId != ItemId::Stamina) popup->asksAbout([itemId] { return owned(itemId); });
    return popup;
}

PopupDialog* CommonGameDialog::createGetItemDialog(const std::vector<ItemCount>& items, PBase* scene)
{
    PopupDialog* popup = createCommonTipsDialog(ItemsReceived, scene);
    if (!popup) return nullptr;
    auto* first = popup->need<QzLayer>("item_layer");
    auto* icon = popup->need<QzSprite>("item_icon");
    auto* background = popup->need<QzSpriteImageView>("item_bg");
    auto* countPlace = popup->need<QzLayer>("item_count_label");
    first->setVisible(false);

    const std::size_t shown = std::min(items.size(), MostItems);
    const float step = first->contentSize().width + BetweenItems;
    // Centres the row on the model's own place. With three items and a step of 140 they stand at x
    // - 140, x and x + 140; a single item stands at x.
    float x = first->x() - step * (static_cast<float>(shown) - 1) / 2;
    for (std::size_t i = 0; i < shown; ++i, x += step) {
        auto* place = engine::create<QzLayer>();
        place->setContentSize(first->contentSize());
        place->useAnchor(first->anchor());
        place->setPosition(x, first->y());
        place->addChild(background->clone(false, true)->nodeInstance());
        // Without a picture the place still shows its background and count.
        if (QzSprite* picture = PBase::createItemIcon(items[i].itemId)) {
            copyNodeTransform(picture, icon);
            place->addChild(picture);
        }
        UILabelHelper::createLabel(countPlace, "x" + std::to_string(items[i].count), place);
        first->parent()->addChild(place, first->zOrder());
    }
    return popup;
}

void CommonGameDialog::showNetRetryDialog(PBase* scene, std::function<void()> retry, bool showCover, int zOrder,
                                          float delay)
{
    PopupDialog* popup = createCommonTipsDialog(NetworkFailed, scene);
    if (!popup) return;
    // This replaces the closing action that createCommonTipsDialog() gave button 1, so the new one
    // has to close the popup itself. The cover goes up before the wait, and this function doesn't
    // take it down again. With a delay of 0 the retry runs within the tap.
    popup->setButtonEvent(1, [scene, retry = std::move(retry), showCover, delay](TipDialog* dialog) {
        dialog->closeAndPlayCloseEffect();
        if (showCover) scene->showCoverLayer(true);
        if (delay > 0)
            scene->runActionDelay(delay, retry);
        else
            retry();
    });
    popup->need<QzSprite>("title_close")->setVisible(false);
    popup->show(scene, zOrder);
}
