/*
 * Builds a dialog that lays out the whole upgrade chain of an item as a row of panels. showView
 * creates the dialog and shows it over the scene. On creation the dialog loads its layout, copies
 * one pattern layer for each member of the chain and hands the copies to a scroll layer.
 */
#include "Classes/game/scene/studios/UpgradeChainView.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/studios/StudioParts.h"
#include "Classes/game/util/studios/UpgradeModel.h"
#include "framework/lists/QzScrollLayer.h"

using namespace studios;

namespace {

class ChainDialog : public TipDialog {
public:
    bool init(int itemId, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/dressUpgrade/dress_upgrade_popup.json", scene)) return false;
        showLayoutTexts();
        setDialogTouchRect("dialog_bg");

        auto *pattern = need<QzLayer>("info_layer"), *area = need<QzLayer>("item_scroll_rect");
        const Size size = pattern->contentSize();
        const std::vector<int> chain = UpgradeModel::getUpgradeChain(itemId);
        ObjectList<QzScrollItem> panels;
        for (const int member : chain) {
            QzLayer* panel = copyOf(pattern);
            showOutcome(panel, member, "text_label");
            // The arrow leads on to the next member, so the last panel hides it.
            LayoutPart(panel).show("Arrow_icon", member != chain.back());
            panels.push_back(QzScrollItem::create(panel, size.width, size.height));
        }
        // Centres a chain that is narrower than the area: 600 of width and three panels of 150
        // leave 150 spare, so the row starts at 75. A longer chain makes this negative, and the
        // start is then held at 0.
        const float spare = area->contentSize().width - size.width * static_cast<float>(chain.size());
        QzScrollLayer* list = QzScrollLayer::create(true);
        list->initWithItems(panels, {{}, area->contentSize()},
                            {.clickable = false, .startOffset = std::max(0.f, spare / 2)});
        area->addChild(list);
        return true;
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }
};

} // namespace

void UpgradeChainView::showView(int itemId, PBase* scene)
{
    if (auto* dialog = engine::create<ChainDialog>(itemId, scene)) dialog->show(scene);
}
