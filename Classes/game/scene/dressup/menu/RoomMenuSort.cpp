/*
 * Lets the player switch between order by stars and latest first. The sort button toggles a small
 * menu, and a choice there is stored in DataManager, applied to the present list if there is one,
 * and shown on the label. Label and choice both ask sortMethodFor with the Search type for the
 * present order.
 */
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"

// The order of the lists: a button that names the present one and unfolds the choice.
namespace {

constexpr float FoldTime = 0.2f;

} // namespace

void RoomMenuLayer::initSortLayer()
{
    onButton("sort_button", [this] {
        AudioHelper::getInstance()->playGameEffect("Common:button2");
        foldSortMenu(!m_isSortMenuFolded);
    });
    onTap("star_btn", [this] { chooseSortMethod(ItemSortMethod::ByStar); });
    onTap("latest_btn", [this] { chooseSortMethod(ItemSortMethod::Latest); });
    // Starts without height, so that the first unfolding grows from nothing.
    need<QzLayer>("sort_menu_layer")->setScaleY(0);
    refreshSortStatus();
}

void RoomMenuLayer::refreshSortStatus()
{
    const bool latest = sortMethodFor(RoomScrollType::Search) == ItemSortMethod::Latest;
    write("sort_status_label", TextHelper::translateEntryById(latest ? "1014" : "1013"));
}

void RoomMenuLayer::chooseSortMethod(ItemSortMethod method)
{
    AudioHelper::getInstance()->playGameEffect("Common:button2");
    // Choosing the present order again only folds the menu. Sorting would throw the list back to
    // its start for no gain.
    if (method != sortMethodFor(RoomScrollType::Search)) {
        DataManager::getInstance()->setItemSortMethod(static_cast<int>(method));
        if (m_pScroll) m_pScroll->sortItems(method);
        refreshSortStatus();
    }
    foldSortMenu(true);
}

void RoomMenuLayer::foldSortMenu(bool folded)
{
    m_isSortMenuFolded = folded;
    auto* menu = need<QzLayer>("sort_menu_layer");
    // After a quick second tap two scalings would otherwise pull the menu in opposite directions.
    menu->stopAllActions();
    // Switched at once rather than after the animation, so a menu that is folding takes no further
    // choice.
    menu->setEnabled(!folded, true);
    menu->runAction(act::scaleTo(FoldTime, 1, folded ? 0 : 1));
}
