/*
 * Runs the account deletion inside one dialog whose four pages are sibling nodes of a single
 * layout, one visible at a time. The first two pages go on only once their box is ticked, the
 * third sums up the account, and the last sends the request. page_ only moves forward, and each
 * step goes through showPage. When the request succeeds the dialog closes, and a separate notice
 * on the same scene raises the event that GameSettings answers with logout().
 */
#include "Classes/game/scene/settings/DeleteAccountPopView.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/StoredAccounts.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

enum Button { AfterConditions = 40174, AfterDetails = 40175, AfterSummary = 40176, Delete = 40177, Stay = 40178 };
constexpr int FarewellPopup = 4001;
constexpr const char* Pages[] = {"condition_layer", "detail_layer", "account_confirm_layer", "confirm_again_layer"};

// As the server numbers them; 0 for the device's own account, which can't be deleted.
int platformOf(LoginType type) { return type == MakerLogin ? 3 : type == SocialLogin ? 2 : type == AppleLogin ? 1 : 0; }

void sayFarewell(PBase* scene)
{
    // The callback raises the event only when canClick lets the tap through, so a refused tap does
    // nothing.
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(FarewellPopup, scene, [](TipDialog*) {
        if (QzUtils::canClick("EVENT_LOGOUT_SUCCESS", 5000)) Events::get().dispatch("EVENT_LOGOUT_SUCCESS");
    });
    if (!popup) return;
    popup->show(scene);
    // The notice's button is what raises the logout event, so the close button in the title is
    // hidden.
    popup->need<Node>("title_close")->setVisible(false);
}

class DeleteAccountDialog : public TipDialog {
public:
    bool init(PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/settings/delete_account/deleteaccount_popup.json", scene))
            return false;
        showLayoutTexts();
        initAgreement("condition", "7126050", "next_tips", AfterConditions);
        initAgreement("detail", "7126051", "next2_tips", AfterDetails);
        initSummary();
        putScrollingText(need<QzLayer>("confirm_again_txt_label"), TextHelper::translateEntryById("7126052"), nullptr);
        putButton(Delete, [this] { deleteAccount(); });
        putButton(Stay, [this] { closeDialog(); })->setGrayEnabled(true);
        showPage(0);
        return true;
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    void showPage(int page)
    {
        page_ = page;
        // This compares pointers, not characters. Both sides come from Pages, so the same element
        // has the same address; a name built elsewhere would never match.
        for (const char* name : Pages) need<Node>(name)->setVisible(name == Pages[page]);
    }

    // A text, and a box to tick before the next page.
    void initAgreement(const std::string& name, const char* textId, const char* hint, Button style)
    {
        putScrollingText(need<QzLayer>(name + "_txt_label"), TextHelper::translateEntryById(textId), need<Node>(hint));
        Node* tick = need<Node>(name + "_confirm_icon");
        tick->setVisible(false);
        // The page is worked out at the tap, not at creation: on the conditions page_ is 0, so a
        // ticked box leads to page 1, the details.
        TextButton* next = putButton(style, [this, tick] {
            if (tick->isVisible())
                showPage(page_ + 1);
            else
                ownerScene->tell("400120");
        });
        // Grey is only the look here. The button still has to take taps, since its callback
        // answers an unticked box with text 400120.
        next->setGrayEnabled(true);
        onTap(name + "_confirm_bg", [tick, next] {
            tick->setVisible(!tick->isVisible());
            next->setGrayEnabled(!tick->isVisible());
        })->noClickMoveEffect();
    }

    void initSummary()
    {
        const PlayerData& player = GameManager::getInstance()->playerData;
        const std::string none = TextHelper::translateEntryById("7126053");
        write("id_label", std::to_string(player.userCode));
        write("name_label", player.name);
        if (player.accountId.empty())
            write("mail_none_label", none);
        else
            write("mail_txt_label", shortenedAddress(player.accountId));
        if (player.fbId.empty())
            write("fb_none_label", none);
        else
            write("fb_txt_label", player.fbName);
        putButton(AfterSummary, [this] { showPage(page_ + 1); });
    }

    // Sends the deletion for the login type stored on the device. A type that platformOf maps to 0
    // ends here without a request, and the page stays as it is.
    void deleteAccount()
    {
        const int platform = platformOf(storedLoginType());
        if (platform == 0) return;
        makeDeal({.send = countsOnce("/iosdel", {{"platform", platform}}),
                  .error = GameErrorCode::DeleteAccount,
                  .onShown = whileShown([this] {
                      closeDialog();
                      sayFarewell(ownerScene);
                  })});
    }

    int page_ = 0;
};

} // namespace

void DeleteAccountPopView::showView(PBase* scene)
{
    if (auto* dialog = engine::create<DeleteAccountDialog>(scene)) dialog->show(scene);
}
