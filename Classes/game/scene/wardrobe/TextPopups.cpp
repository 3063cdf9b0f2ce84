/*
 * Two popups share a text field with a button to cancel and one to confirm. The base fills the
 * field and hands its text to confirm, and the subclass decides whether the text will do and when
 * the popup closes. The greeting is passed on as it is and the popup closes at once, while an
 * outfit's name must not be blank and the popup stays until the renaming has finished.
 */
#include "Classes/game/scene/wardrobe/TextPopups.h"

#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/InputField.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/wardrobe/WardrobeDeals.h"
#include "gxlib/GXEditBox.h"

namespace {

// A popup with a text field. Its first button closes it.
class TextPopup : public PopupDialog {
protected:
    bool initWithField(int popupId, PBase* scene, const char* place, const InputField& kind, const std::string& text)
    {
        if (!initWithConfig(popupId, scene, false)) return false;
        gxlib::GXEditBox* field = kind.putOn(need<QzLayer>(place));
        field->setLabelDisplayWidth(field->contentSize().width);
        field->setText(text);
        setButtonEvent(1, [](TipDialog* dialog) { dialog->closeAndPlayCloseEffect(); });
        // The text is read at the tap and not before, so confirm gets what the field holds by
        // then.
        setButtonEvent(2, [this, field](TipDialog*) { confirm(field->getText()); });
        return true;
    }

    // The second button does not close the popup by itself; an override has to do that.
    virtual void confirm(const std::string& text) = 0;
};

class EditGreetingDialog : public TextPopup {
public:
    bool init(PBase* scene, const std::string& greeting, std::function<void(const std::string&)> onConfirmed)
    {
        onConfirmed_ = std::move(onConfirmed);
        return initWithField(1112, scene, "mood_input_label", {.longest = 34, .hintId = "600026"}, greeting);
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    void confirm(const std::string& text) override
    {
        // Called before the dialog closes, because the callback is a member of it.
        onConfirmed_(text);
        closeDialog();
    }

    std::function<void(const std::string&)> onConfirmed_;
};

class UpdateOutfitNameDialog : public TextPopup {
public:
    bool init(PBase* scene, int box, std::function<void()> onRenamed)
    {
        const CustomOutfitBase* record = ItemDataManager::getInstance()->getCustomOutfitByIndex(box);
        // A box without an outfit ends here, before any popup is built; its record is also needed
        // for the name that the field starts with.
        if (!record || !initWithField(1110, scene, "nickname_input_label", {.longest = 20}, record->name)) return false;
        box_ = box;
        onRenamed_ = std::move(onRenamed);

        // The popup is that of the player's own name, which has a price.
        write("title_text_label", TextHelper::translateEntryById("7127001"));
        // The visible note hangs on the layer as its user object, and there may be none.
        if (auto* note = need<QzLayer>("free_label")->userObjectAs<Node>()) note->setVisible(false);
        need<Node>("price_icon")->setVisible(false);
        return true;
    }

private:
    void confirm(const std::string& name) override
    {
        // The popup stays open after the message, so that she can try another name.
        if (TextHelper::isAllSpaceString(name)) return ownerScene->tell("600041");
        playButtonEffect();
        const auto finish = [this] {
            onRenamed_();
            closeAndPlayCloseEffect();
        };
        // Only finish closes the popup, so a renaming that never calls it leaves her text in the
        // field.
        OutfitBoxes::rename(box_, name, whileShown(finish));
    }

    int box_ = 0;
    std::function<void()> onRenamed_;
};

} // namespace

void openEditGreetingDialog(PBase* scene, const std::string& greeting,
                            std::function<void(const std::string&)> onConfirmed)
{
    if (auto* dialog = engine::create<EditGreetingDialog>(scene, greeting, std::move(onConfirmed))) dialog->show(scene);
}

void openUpdateOutfitNameDialog(PBase* scene, int box, int zOrder, std::function<void()> onRenamed)
{
    if (auto* dialog = engine::create<UpdateOutfitNameDialog>(scene, box, std::move(onRenamed)))
        dialog->show(scene, zOrder);
}
