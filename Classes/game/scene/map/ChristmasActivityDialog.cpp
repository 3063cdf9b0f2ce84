/*
 * Shows the popup of the season's event with one of its three pages, closed by its button or by a
 * tap outside. The caller gets the dialog back, or null when it could not be created, which
 * ChapterMap::goOnAfter accepts.
 */
#include "Classes/game/scene/map/ChristmasActivityDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/state/GameManager.h"
#include "engine/graphics/View.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

class ChristmasActivityDialog : public TipDialog {
public:
    bool init(int page, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/activity/activity_popup.json", scene)) return false;
        showLayoutTexts();
        // A page outside 1 to 3 leaves all three layers hidden.
        for (const int each : {1, 2, 3})
            need<Node>("popup0" + std::to_string(each) + "_layer")->setVisible(each == page);
        onTap("close_btn", [this] { closeDialog(); })->noClickMoveEffect();
        if (GameManager::isAdaptOnResolution(false))
            layoutJson->setScale(View::get().visibleSize().height / DesignSize.height);
        return true;
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }
};

} // namespace

TipDialog* openChristmasActivityDialog(PBase* scene, int page)
{
    auto* dialog = engine::create<ChristmasActivityDialog>(page, scene);
    if (dialog) dialog->show(scene);
    return dialog;
}
