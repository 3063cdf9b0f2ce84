/*
 * Builds a dialog about one item, with its icon, stars, count, name and description. A material
 * also gets a button that closes the dialog and asks the scene beneath for the ways to the item;
 * for other items the panel is shrunk by the height of the button's row. An id without an item
 * makes init fail.
 */
#include "Classes/game/scene/wardrobe/KnapsackDetail.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/nodes/QzSprite.h"

namespace {

class KnapsackDetail : public TipDialog {
public:
    bool init(PBase* scene, int itemId)
    {
        constexpr int GetButton = 40027;
        constexpr float ButtonRow = 100;
        const ItemBase* item = ItemDataManager::getInstance()->getItemById(itemId);
        if (!item || !TipDialog::init("game/json/UI/System/closet/knapsack_detail.json", scene)) return false;
        PBase::initItemIcon(need<QzSprite>("image"), item);
        ItemMarks::showStars(need<QzSprite>("star"), item->star);
        write("got_label", TextHelper::getItemCountText(item->count));
        write("name_label", item->name);
        UILabelHelper::reloadWrappedLabel(need<QzLayer>("desp_label"), item->description);
        if (dynamic_cast<const MaterialItem*>(item))
            putButton(GetButton, [this, itemId] { onGetButtonClick(itemId); })->setName("get_button");
        else
            shrinkPanel("popup_bg", {0, ButtonRow});
        return true;
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    void onGetButtonClick(int itemId)
    {
        // The dialog goes first, so that what the scene opens does not come up under it.
        // ownerScene is still read afterwards, so the dialog has to outlive this call.
        closeDialog();
        ownerScene->showItemAccess(itemId);
    }
};

} // namespace

void openKnapsackDetail(PBase* scene, int itemId)
{
    constexpr uint8_t LightMask = 96;
    if (auto* dialog = engine::create<KnapsackDetail>(scene, itemId))
        dialog->show(scene, TipDialog::ZOrder, true, LightMask);
}
