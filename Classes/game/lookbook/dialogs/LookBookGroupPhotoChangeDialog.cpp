/*
 * Lets the player pick one of her posts as her side of a group photo. One init begins a photo: it
 * shows the price and a way to dress a new look, and leads on to the editor. The other serves an
 * editor already open and swaps the look there. Both build on initChoice and putNextButton, and in
 * both onShow loads the cards, whose taps set chosenView_ and switch the next button.
 */
#include "Classes/game/lookbook/dialogs/LookBookGroupPhotoChangeDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/lookbook/LookBookDeals.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/dialogs/OwnPostPages.h"
#include "Classes/game/lookbook/editor/LookBookEdit.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/wardrobe/FreeDressRoom.h"
#include "Classes/game/util/state/GameManager.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int AboveDialog = 2002;
constexpr auto ForLookBook = static_cast<int>(FreeDressRoom::Mode::ForLookBook);

class LookBookGroupPhotoChangeDialog : public TipDialog {
public:
    // To begin a photo.
    bool init(PBase* scene, LookBookEditFields photo)
    {
        if (!initChoice(scene)) return false;
        PBase::initItemIcon(need<QzSprite>("cost_money_icon"), GroupPhotoPrice.itemId);
        write("cost_count_label", 'x' + std::to_string(GroupPhotoPrice.count));
        putButton(40077, [this] { closeAndPlayCloseEffect(); });
        // mutable, because the handler fills the view into its own copy of photo. The rest of the
        // fields stay as the caller gave them.
        putNextButton(40072, [this, photo]() mutable {
            photo.view = chosenView_;
            // The price is checked at the tap, so it goes by what she has then and not by what she
            // had when the dialog opened.
            if (affordsGroupPhoto(ownerScene))
                ownerScene->openScene(GameNumber::LookBookEdit, LookBookEditCommand::create(photo), true);
        });

        newLook_ = need<QzLayer>("newlook_layer");
        writeOwnText("newlook_label");
        auto* add = need<QzSprite>("newlook_add_btn");
        onCellButton(add, [this, photo] { dressNewLook(photo); });
        // Lets the whole entry serve as the button, not just the small add picture.
        takeTapsOn(newLook_, add);
        return true;
    }

    // Swapping costs nothing here, so the price is hidden. newLook_ stays null, which leaves the
    // cards without an extra first entry.
    bool init(LookBookEdit* editor)
    {
        if (!initChoice(editor)) return false;
        need<Node>("cost_layer")->setVisible(false);
        putNextButton(40075, [this, editor] {
            editor->changeModelViewByLogString(chosenView_);
            closeAndPlayCloseEffect();
        });
        return true;
    }

private:
    using Card = LookBookDeleteLogItem;

    bool initChoice(PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/lookbook/groupphoto/lookchoice_popup.json", scene)) return false;
        for (const char* name : {"title_text_label", "look_choose_txt_label", "cost_label", "look_empty_label"})
            writeOwnText(name);
        writeWrapped(need<QzLayer>("note_txt_label"));
        setDialogTouchRect("choose_popup");
        return true;
    }

    // The button starts disabled, since chosenView_ is still empty. Only a tap on a card enables
    // it.
    void putNextButton(int style, std::function<void()> action)
    {
        nextButton_ = putButton(style, std::move(action));
        nextButton_->setTouchEnabledGrayEffect(false);
    }

    void onShow() override
    {
        const auto choose = [this](Card* tapped, const std::vector<Card*>& cards) {
            // At most one card is chosen. With A chosen, a tap on B clears A and marks B; another
            // tap on B clears it too. isChosen is read before setChosen changes it, so the tapped
            // card toggles.
            for (Card* card : cards) card->setChosen(card == tapped && !card->isChosen());
            // Written even when the tap has cleared the card. The view left behind is not used,
            // because the next line disables the button.
            chosenView_ = tapped->post().toString();
            nextButton_->setTouchEnabledGrayEffect(tapped->isChosen());
        };
        setClickOutsideCloseByTipModalDialog(true);
        OwnPostPages{.area = "look_thumbnail_rect", .firstEntry = newLook_, .onTap = choose}.loadInto(this, ownerScene);
    }

    void dressNewLook(const LookBookEditFields& photo)
    {
        // A new look needs a free slot, so this is asked before she dresses and not after the work
        // is done.
        if (!hasFreeLookSlot()) return showLookBookSlotLimitDialog(ownerScene, AboveDialog);
        playButtonEffect();
        const int skin = GameManager::getInstance()->playerData.getSkin();
        // The photo travels along as the follow-up command, so the dressing room can lead on to
        // the editor with the partner's view, owner and key still known.
        ownerScene->openScene(GameNumber::FreeDressRoom,
                              RoomCommand::create({.taskId = ForLookBook,
                                                   .clothesSet = ClothesSet::getDefaultSet(skin),
                                                   .followUpCommand = LookBookEditCommand::create(photo)}),
                              true);
    }

    std::string chosenView_;
    QzLayer* newLook_ = nullptr; // both in the layout
    TextButton* nextButton_ = nullptr;
};

} // namespace

// Returns the dialog so that the caller can go on working with it, or null when it could not be
// created; then nothing is shown.
TipDialog* showGroupPhotoStartDialog(PBase* scene, const std::string& otherView, int otherOwnerId,
                                     const LookBookLogKey& otherKey)
{
    TipDialog* dialog =
        create<LookBookGroupPhotoChangeDialog>(scene, LookBookEditFields{.enterMode = LookBookEditFields::ForGroupPhoto,
                                                                         .otherView = otherView,
                                                                         .otherUserId = otherOwnerId,
                                                                         .otherLogKey = otherKey});
    if (dialog) dialog->show(scene);
    return dialog;
}

void showGroupPhotoSwapDialog(LookBookEdit* editor)
{
    if (auto* dialog = create<LookBookGroupPhotoChangeDialog>(editor)) dialog->show(editor);
}
