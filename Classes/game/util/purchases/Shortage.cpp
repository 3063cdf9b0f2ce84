#include "Classes/game/util/purchases/Shortage.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/text/TextHelper.h"

bool affordOrShowShortage(PBase* scene, int currency, int64_t price, int zOrder, const char* textId)
{
    if (currency == 0 || owned(currency) >= price) return true;
    if (CommonGameDialog::showShortage(scene, currency, zOrder)) return false;
    const std::string name = ItemConfigHelper::getItemName(currency);
    scene->showTextTip(TextHelper::fillIn(textId, {{"<item>", name}, {"<money>", name}}));
    return false;
}
