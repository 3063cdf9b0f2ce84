/*
 * Opens a dialog with a letter that taps move on step by step. The envelope itself decides when it
 * is done and then closes the dialog through its callback.
 */
#include "events/stories/EnvelopeAniView.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/story/Envelope.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

class LetterDialog : public TipDialog {
public:
    bool init(PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/event/event_44_order_start.json", scene)) return false;
        showLayoutTexts();
        auto* text = need<QzLayer>("text_layer");
        UILabelHelper::reloadWrappedLabel(text, TextHelper::translateEntryById(text->getUserString()))
            ->setHAlign(HAlign::Center);
        // The dialog holds the envelope by a counted reference, while the callback points back
        // with a bare this, so the two don't keep each other alive.
        envelope_ = engine::create<Envelope>(need<Node>("letter_layer"), 1.f, [this] { closeDialog(); });

        layoutJson->setEnabled(true, false);
        layoutJson->setInvisibleTouchAble(true);
        layoutJson->noClickMoveEffect();
        // The touch area is as large as the scene, so a tap beside the letter counts too.
        layoutJson->setCustomizeTouchRect({{}, scene->contentSize()}, false);
        layoutJson->setOnClick([this](Node*, QzTouchEvent&) { envelope_->showNextEnvelopeStep(); });
        return true;
    }

private:
    Ref<Envelope> envelope_;
};

} // namespace

void EnvelopeAniView::showView(PBase* scene)
{
    if (auto* dialog = engine::create<LetterDialog>(scene)) dialog->show(scene);
}
