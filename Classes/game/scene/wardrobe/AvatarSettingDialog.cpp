/*
 * Builds a dialog around a portrait that combines the given outfit with the frame from the
 * player's data, and shows it on the scene. If the layout can't be loaded, nothing is shown.
 */
#include "Classes/game/scene/wardrobe/AvatarSettingDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/text/Label.h"

namespace {

class AvatarSettingDialog : public TipDialog {
public:
    bool init(PBase* scene, const ClothesSet& outfit)
    {
        if (!TipDialog::init("game/json/UI/System/dressup/free/avatar_setting.json", scene)) return false;
        CircleAvatar::createOn(need<Node>("avatar"), outfit, GameManager::getInstance()->playerData.frameId);
        auto* comment = need<QzLayer>("comment_label");
        // The label's user string holds the id of its text, so the layout decides which entry
        // appears; the code only translates and centres it.
        UILabelHelper::reloadWrappedLabel(comment, TextHelper::translateEntryById(comment->getUserString()))
            ->setHAlign(HAlign::Center);
        showLayoutTexts();
        setDialogTouchRect("notice_bg");
        return true;
    }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }
};

} // namespace

void openAvatarSettingDialog(PBase* scene, const ClothesSet& outfit)
{
    if (auto* dialog = engine::create<AvatarSettingDialog>(scene, outfit)) dialog->show(scene);
}
