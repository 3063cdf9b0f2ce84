/*
 * Greets the player who is back in a small popup that she can close or leave by a button that runs
 * the caller's `onJump`.
 */
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/returns/ReturnTaskDialog.h"
#include "framework/nodes/ZvToolbar.h"

namespace {

class ReturnTaskTipsDialog : public TipDialog {
public:
    bool init(ChapterMap* map, const std::function<void()>& onJump)
    {
        if (!TipDialog::init("game/json/UI/System/return/return-popu.json", map)) return false;
        showLayoutTexts();
        onTap("return_close_btn", [this] { closeAndPlayCloseEffect(); })->noClickMoveEffect();
        need<Node>("return_close_btn")->setTag(ZvToolbar::CloseButton);
        // The callback is copied, as the tap comes long after `init` has returned. It must leave
        // the popup alive, which is closed only afterwards.
        onTap("jump_btn", [this, onJump] {
            onJump();
            closeAndPlayCloseEffect();
        })->noClickMoveEffect();
        return true;
    }
};

} // namespace

TipDialog* openReturnTaskTipsDialog(ChapterMap* map, const std::function<void()>& onJump)
{
    auto* dialog = engine::create<ReturnTaskTipsDialog>(map, onJump);
    if (dialog) dialog->show(map);
    return dialog;
}
