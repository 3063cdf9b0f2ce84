/*
 * Lets the player choose the piece that a dyeing starts from. init collects the colors of the
 * target's group, leaves out the target and what isn't offered, and sets one entry for each side
 * by side. A tap on an entry gives its item to onChosen_ and closes the dialog. The dialog keeps
 * no choice of its own: sourceId only marks the present one.
 */
#include "Classes/game/scene/studios/ChooseDyeingDressDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/studios/StudioParts.h"
#include "Classes/game/util/studios/DyeingConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/StudioRules.h"
#include "config/tables/Studios.h"

#include <algorithm>

using namespace studios;

namespace {

class ChooseDyeingDressDialog : public TipDialog {
public:
    bool init(PBase* scene, int targetId, int sourceId, std::function<void(int)> onChosen)
    {
        if (!TipDialog::init("game/json/UI/System/dyeStudio/dye_popup.json", scene)) return false;
        onChosen_ = std::move(onChosen);
        showLayoutTexts();
        setDialogTouchRect("dialog_bg");

        const DyeingTemplate& target = DyeingTemplate::get(targetId);
        std::vector<ItemCount> colors = DyeingConfigHelper::getDyeingItemByGroupId(target.groupId);
        // The target can't be its own source, so it is taken out even when owned.
        std::erase_if(colors, [targetId](ItemCount color) {
            return color.itemId == targetId || !DyeingConfigHelper::isOffered(color.itemId);
        });
        std::ranges::reverse(colors);

        Node* area = need<Node>("item_rect");
        const float step = need<Node>("item_layer")->contentSize().width;
        // Centers the row. In an area of 600, three entries of 150 start at 75, 225 and 375. A row
        // wider than the area starts at a negative x and sticks out equally on both sides.
        float x = (area->contentSize().width - step * static_cast<float>(colors.size())) / 2;
        for (const ItemCount color : colors) {
            QzLayer* entry = createItemLayer(color, color.itemId == studio_rules::undyedOf(target));
            LayoutPart(entry).show("item_choose", color.itemId == sourceId);
            // Gives the entry the present x and moves x on by one width for the next.
            entry->setX(std::exchange(x, x + step));
            area->addChild(entry);
        }
        return true;
    }

private:
    // Closing by a tap outside doesn't call onChosen_, so the caller hears nothing.
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    // The undyed piece can be chosen without being owned: the studio then shows where to get it.
    QzLayer* createItemLayer(ItemCount color, bool isUndyed)
    {
        // Each entry is a copy of the layout's "item_layer", whose width init also takes as the
        // step between entries.
        QzLayer* entry = copyOf(need<QzLayer>("item_layer"));
        entry->setName("source_" + std::to_string(color.itemId));
        LayoutPart(entry).show("item_bg", color.count > 0);
        LayoutPart(entry).show("item_unlock", color.count < 1);
        PBase::initItemIcon(LayoutPart(entry).sprite("item_icon"), color.itemId);
        LayoutPart(entry).write("owned_label", TextHelper::getItemCountText(color.count));
        // Other colors that aren't owned are still listed, with "item_unlock" showing, but get no
        // handler.
        if (color.count > 0 || isUndyed)
            onCellTap(entry, [this, id = color.itemId] {
                onChosen_(id);
                closeDialog();
            });
        return entry;
    }

    std::function<void(int)> onChosen_;
};

} // namespace

void openChooseDyeingDressDialog(PBase* scene, int targetId, int sourceId, std::function<void(int)> onChosen)
{
    constexpr int DialogZ = 1980;
    // When init fails, for instance because the layout isn't there, nothing is shown and onChosen
    // is never called.
    if (auto* dialog = engine::create<ChooseDyeingDressDialog>(scene, targetId, sourceId, std::move(onChosen)))
        dialog->show(scene, DialogZ, true, 0);
}
