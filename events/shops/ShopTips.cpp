/*
 * Tells the player why a sale can't go on: a line of text when the event is over, and for a
 * lacking currency a popup or, where none can be made, a tip with its name.
 */
#include "events/shops/ShopTips.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "events/ActivityHelper.h"

void showTip(PBase* scene, const std::string& textId) { scene->showTextTip(TextHelper::translateEntryById(textId)); }

bool tellsOfEnd(PBase* scene, const ActivityTemplate& event)
{
    // An open event shows nothing and gives false, so a caller can simply leave on true.
    if (ActivityHelper::isOpen(&event)) return false;
    showTip(scene, "2412");
    return true;
}

void showShortage(PBase* scene, int currency, int zOrder)
{
    PopupDialog* popup = CommonGameDialog::createCommonShopItemDialog(currency, scene);
    if (!popup)
        return scene->showTextTip(TextHelper::fillIn("2415", {{"<money>", ItemConfigHelper::getItemName(currency)}}));
    popup->show(scene, zOrder);
    popup->setClickOutsideCloseByTipModalDialog(true);
}
