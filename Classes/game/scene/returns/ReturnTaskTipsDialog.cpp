#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/returns/ReturnTaskDialog.h"

namespace {

class ReturnTaskTipsDialog : public TipDialog {
public:
    bool init(ChapterMap* map)
    {
        if (!TipDialog::init("game/json/UI/System/return/return-popu.json", map)) return false;
        showLayoutTexts();
        onTap("return_close_btn", [this] { closeAndPlayCloseEffect(); })->noClickMoveEffect();
        onTap("jump_btn", [this, map] {
            map->showReturnTaskDialog(1);
            closeAndPlayCloseEffect();
        })->noClickMoveEffect();
        return true;
    }
};

} // namespace

void openReturnTaskTipsDialog(ChapterMap* map)
{
    if (auto* dialog = engine::create<ReturnTaskTipsDialog>(map)) dialog->show(map);
}
