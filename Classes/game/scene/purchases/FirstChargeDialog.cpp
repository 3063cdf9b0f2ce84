/*
 * Shows the dialog of the first purchase, with one of two buttons: to the store, or to claim the
 * present. Which one follows from the state in FirstChargeModel, read when the dialog is built and
 * again at each refresh event. Neither button changes the dialog directly; that is left to the
 * event.
 */
#include "Classes/game/scene/purchases/FirstChargeDialog.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/purchases/IapStore.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/purchases/FirstChargeModel.h"
#include "config/tables/Events.h"
#include "framework/nodes/QzSprite.h"

namespace {

// The event whose icon becomes the dialog's background; if the table has no such event, the
// layout's picture stays.
constexpr int FirstRechargeEvent = 100002;

class FirstChargeDialog : public TipDialog {
public:
    bool init(PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/iap/iap_first_recharge.json", scene)) return false;
        if (const auto* event = ActivityTemplate::find(FirstRechargeEvent))
            need<QzSprite>("popup_bg")->loadSpriteTexture(event->Icon + ".png");
        showLayoutTexts();
        onTap("close_btn", [this] { closeDialog(); });
        onTap("claim_button", [] { onBtnClaimClick(); });
        onTap("recharge_button", [this] { onBtnGoChargeClick(); });
        setCustomizeTouchRect(need<QzLayer>("item_layer")->boundingBox(), true);
        refreshBtnShow();
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        listen("EVENT_FIRST_CHARGE_REFRESH", [this](Event&) { refreshBtnShow(); });
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    void refreshBtnShow()
    {
        // Anything but Recharged and Received shows the way to the store, so the two buttons are
        // never visible together. Received closes the dialog, which is how it ends after a claim.
        const int state = FirstChargeModel::getInstance()->state;
        if (state == FirstChargeModel::Received) return closeDialog();
        need<Node>("recharge_button")->setVisible(state != FirstChargeModel::Recharged);
        need<Node>("claim_button")->setVisible(state == FirstChargeModel::Recharged);
    }

    static void onBtnClaimClick()
    {
        playButtonEffect();
        BrightmereHelper::trackSingleEvent("extraValue", {"2"});
        FirstChargeModel& offer = *FirstChargeModel::getInstance();
        // Asked again at the tap, because the state may have changed since the buttons were set.
        if (offer.canReceiveFirstChargeReward()) offer.receiveFirstChargeRewardReq();
    }

    void onBtnGoChargeClick()
    {
        playButtonEffect();
        // The dialog isn't closed here, so onClosed doesn't run on the way to the store.
        ownerScene->openScene(
            GameNumber::IapStore,
            IapStoreCommand::create(
                {.tab = IapStore::Diamond, .targetId = ItemId::Diamonds, .tagType = 1, .firstChargeMark = 1}));
    }
};

} // namespace

TipDialog* openFirstChargeDialog(PBase* scene, std::function<void()> onClosed)
{
    constexpr uint8_t MaskOpacity = 96;
    auto* dialog = engine::create<FirstChargeDialog>(scene);
    // When init fails nothing is shown, and onClosed is never called.
    if (!dialog) return nullptr;
    dialog->show(scene, TipDialog::ZOrder, true, MaskOpacity);
    // The callback is moved into the handler, which outlives this function; an empty one is
    // allowed.
    dialog->setOnDialogCloseByTipModalDialog([onClosed = std::move(onClosed)](ZvModalDialog*) {
        if (onClosed) onClosed();
        BrightmereHelper::trackSingleEvent("extraValue", {"3"});
    });
    return dialog;
}
