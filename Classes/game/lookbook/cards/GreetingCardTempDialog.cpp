/*
 * Offers the card templates in a grid that keeps the choice itself, starting from the given id.
 * The button raises the event before it closes the dialog, so the id is read while the grid still
 * exists. The show function returns null, with nothing shown, if the dialog can't be made.
 */
#include "Classes/game/lookbook/cards/GreetingCardTempDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/lookbook/cards/CardGoods.h"
#include "engine/core/Events.h"

namespace {

class GreetingCardTempDialog : public TipDialog {
public:
    bool init(PBase* scene, int templateId)
    {
        if (!TipDialog::init("game/json/UI/System/cover/cover_popup.json", scene)) return false;
        writeOwnText("title_text_label");
        writeOwnText("letter_choose_txt_label");
        MoneyStrip().init(*this, scene);
        listen("EVENT_LATE_ANSWER", [this](Event&) { grid_.refresh(); });
        grid_.init(*this, scene, cardTemplates(), templateId);
        putButton(40075, [this] {
            Events::get().dispatch("EVENT_SELECTGREETINGCARDTEMP", grid_.chosenId());
            closeAndPlayCloseEffect();
        });
        setDialogTouchRect("choose_popup");
        return true;
    }

private:
    // Closing by a tap outside does not go through the button, so its event isn't raised.
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    CardGoodsGrid grid_;
};

} // namespace

TipDialog* showGreetingCardTempDialog(PBase* scene, int templateId)
{
    TipDialog* dialog = create<GreetingCardTempDialog>(scene, templateId);
    if (dialog) dialog->show(scene);
    return dialog;
}
