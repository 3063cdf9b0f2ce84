/*
 * Asks for one last yes or no in a popup whose title and body text depend on whether the post is a
 * group photo. init fills the layout once and hands the callback to the yes button, so nothing is
 * kept in members. For a group photo, question() also looks up the price and fills it into the
 * sentence.
 */
#include "Classes/game/lookbook/editor/LookBookEidtLogSubmitDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/CusTomRichText.h"
#include "Classes/game/lookbook/LookBookDeals.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "Classes/game/util/text/TextHelper.h"

namespace {

class LookBookEidtLogSubmitDialog : public TipDialog {
public:
    bool init(PBase* scene, bool isGroupPhoto, std::function<void()> onConfirm)
    {
        if (!TipDialog::init("game/json/UI/System/lookbook/groupphoto/groupphoto_popup.json", scene)) return false;
        write("title_text_label", TextHelper::translateEntryById(isGroupPhoto ? "700111" : "700132"));
        writeOwnText("notification_txt_label");
        need<Node>("notification_select_layer")->setVisible(isGroupPhoto);
        auto* body = need<QzLayer>("text_label");
        // The notification layer is hidden for an ordinary post, so the text sits 24 units lower
        // there.
        if (!isGroupPhoto) body->setY(body->y() - 24);
        CusTomRichTextHelper::createCustomRichText(body, question(isGroupPhoto), nullptr, body->contentSize().width,
                                                   RichTextAlign::Center);

        putButton(70039, [this] { closeAndPlayCloseEffect(); });
        // The callback runs first and the dialog closes after it. It is called without a test for
        // empty, so the caller must pass a callable one.
        putButton(70040, [this, onConfirm = std::move(onConfirm)] {
            onConfirm();
            closeAndPlayCloseEffect();
        });
        return true;
    }

private:
    static std::string question(bool isGroupPhoto)
    {
        if (!isGroupPhoto) return TextHelper::translateEntryById("700127");
        // An item id that isn't in the tables leaves the name blank; the count is still written.
        const ItemBase* money = ItemDataManager::getInstance()->getItemById(GroupPhotoPrice.itemId);
        return TextHelper::fillIn("700123", {{"<money_count>", std::to_string(GroupPhotoPrice.count)},
                                             {"<money_name>", money ? money->name : ""}});
    }
};

} // namespace

void showLookBookSubmitDialog(PBase* scene, bool isGroupPhoto, std::function<void()> onConfirm)
{
    if (auto* dialog = create<LookBookEidtLogSubmitDialog>(scene, isGroupPhoto, std::move(onConfirm)))
        dialog->show(scene);
}
