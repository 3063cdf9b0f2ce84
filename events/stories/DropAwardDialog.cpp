/*
 * Shows the contents of a drop group as a grid of cells in a popup. A parameter row leads to the
 * group, the group to its drops, and each drop that the catalogue knows gets a cell. The grid is
 * filled once, in init.
 */
#include "events/stories/DropAwardDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/General.h"
#include "framework/nodes/QzSprite.h"

namespace {

void fillCell(const LayoutPart& cell, const ItemBase& item, int count)
{
    cell.root()->setName("drop_" + std::to_string(item.id));
    QzSprite* icon = cell.sprite("item_icon");
    PBase::initItemIcon(icon, &item);
    if (icon && isSpecialItem(item.id)) icon->setScale(0.7f);
    // The item's own count is what the player has; the parameter is what the drop gives. Only
    // clothes show the mark.
    cell.show("item_get", item.count > 0 && isDressItem(item.id));
    // A single item gets an empty label, three get a 3.
    cell.write("item_count_label", count > 1 ? std::to_string(count) : "");
    // Measured in characters and not in bytes: a name of 10 stays whole, one of 11 is cut with a
    // limit of 8.
    cell.write("item_name_label",
               TextHelper::getUTF8StringLength(item.name) > 10 ? TextHelper::subLongString(item.name, 8) : item.name);
}

class DropsDialog : public TipDialog {
public:
    bool init(int parameterKey, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/popup/popup_common022.json", scene)) return false;
        setDialogTouchRect("drop_bg");
        writeOwnText("title_text_label");
        putRichText(need<QzLayer>("drop_label"), TextHelper::translateEntryById("2213"), RichTextAlign::Left);

        ItemDataManager* items = ItemDataManager::getInstance();
        auto drops = TaskConfigHelper::getRewardPackageItemList(ParaConfigTemplate::get(parameterKey).para);
        // Must come before the cells are made: it keeps their number right and lets the loop below
        // dereference each item without a test.
        std::erase_if(drops, [items](const auto& drop) { return !items->getItemById(drop.itemId); });
        const Cells made = putCells(
            {.area = need<Node>("scroll_rect"), .pattern = need<QzLayer>("item_layer"), .columns = 4}, drops.size());
        for (std::size_t i = 0; i < drops.size(); ++i)
            fillCell(LayoutPart(made.cells[i]), *items->getItemById(drops[i].itemId), drops[i].count);
        return true;
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }
};

} // namespace

void DropAwardDialog::showView(int parameterKey, PBase* scene)
{
    if (auto* dialog = engine::create<DropsDialog>(parameterKey, scene)) dialog->show(scene);
}
