/*
 * Builds and opens a dialog that compares the owned fragments with the price of a crown and offers
 * to turn them into crowns. The counts are written once, in init; a tap counts again, then
 * synthesizeCrowns reports how many were made, and the dialog gives way to a tip on its owner
 * scene.
 */
#include "Classes/game/scene/store/SynthesizeDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/store/StoreDeals.h"
#include "Classes/game/util/text/TextHelper.h"

namespace {

constexpr int SynthesizeButton = 70006;
constexpr UILabelConfig Enough = 254, TooFew = 204;

int fragments() { return owned(CrownFragment); }

class SynthesizeDialog : public TipDialog {
public:
    bool init(PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/lottery/synthesize_popup.json", scene)) return false;
        const int owned = fragments();
        const bool isEnough = owned >= FragmentsForCrown;
        showLayoutTexts();
        setDialogTouchRect("popup_bg");
        setDialogText("fragment_owned_label", std::to_string(owned), isEnough ? Enough : TooFew);
        write("fragment_total_label", "/" + std::to_string(FragmentsForCrown));
        // Whole crowns only: if one took 10 fragments, 25 would give 2, and the remainder isn't
        // mentioned.
        write("synthesize_label", TextHelper::fillIn("1556", {{"<count>", std::to_string(owned / FragmentsForCrown)}}));
        putButton(SynthesizeButton, [this] { onSyntheSizeButtonClick(); })->setGrayEnabled(!isEnough);
        return true;
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    void onSyntheSizeButtonClick()
    {
        // The count may have changed since init, so the grey button isn't relied on.
        if (fragments() < FragmentsForCrown)
            return ownerScene->showTextTip(TextHelper::getItemNotEnoughFeedback(CrownFragment));
        playButtonEffect();
        synthesizeCrowns(whileShown([this](int crowns) {
            closeDialog();
            ownerScene->showTextTip(TextHelper::fillIn("1558", {{"<count>", std::to_string(crowns)}}));
        }));
    }
};

} // namespace

void openSynthesizeDialog(PBase* scene)
{
    constexpr uint8_t MaskOpacity = 96;
    // Without its layout init fails, and there is nothing to show.
    if (auto* dialog = engine::create<SynthesizeDialog>(scene))
        dialog->show(scene, TipDialog::ZOrder, true, MaskOpacity);
}
