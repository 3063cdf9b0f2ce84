/*
 * Shows the player's own posts as cards, lets her mark several and deletes them after a question.
 * OwnPostPages loads the cards and calls the toggle on each tap. The toggle keeps chosen_ in step
 * with the marks, and the delete button, the question and the request all go by chosen_.
 */
#include "Classes/game/lookbook/dialogs/LookBookDeleteDialog.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/lookbook/LookBookDeals.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/dialogs/OwnPostPages.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "framework/nodes/ZvModalDialog.h"

namespace {

class LookBookDeleteDialog : public TipDialog {
public:
    bool init(PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/lookbook/lb_look_clearup.json", scene)) return false;
        for (const char* name : {"title_text_label", "select_txt_label", "note_txt_label", "look_empty_label"})
            writeOwnText(name);
        deleteButton_ = putButton(40080, [this] { onDeleteButtonClicked(); });
        // Nothing is chosen yet, so the button starts grey.
        deleteButton_->setGrayEnabled(true);
        return true;
    }

private:
    using Card = LookBookDeleteLogItem;

    void onShow() override
    {
        const auto toggle = [this](Card* tapped, const std::vector<Card*>& cards) {
            tapped->setChosen(!tapped->isChosen());
            // Rebuilt from the marks on each tap instead of being patched, so the ids follow the
            // order of the cards and none appears twice. With A and C marked, a tap on A leaves
            // just C.
            chosen_.clear();
            for (const Card* card : cards)
                if (card->isChosen()) chosen_.push_back(card->post().attribute.key.logId);
            deleteButton_->setGrayEnabled(chosen_.empty());
        };
        OwnPostPages{.area = "look_img_rect", .onTap = toggle}.loadInto(this, ownerScene);
    }

    void onDeleteButtonClicked()
    {
        // The grey look is set separately from the action, so the empty choice is stopped here
        // too.
        if (chosen_.empty()) return;
        AudioHelper::getInstance()->playGameEffect("Common:button2");
        const auto confirm = whileShown([this](TipDialog* popup) {
            popup->closeAndPlayCloseEffect();
            // The inner whileShown covers the wait for the deletion, the outer one the wait for
            // her answer.
            deletePosts(chosen_, whileShown([this] {
                            BrightmereHelper::trackSingleEvent("lookbook", {"3", "", "", ""});
                            ownerScene->tell("700056");
                            closeAndPlayCloseEffect();
                        }));
        });
        showQuestion(ownerScene, 1122, {{"<num>", std::to_string(chosen_.size())}}, confirm,
                     getTipModalDialog()->zOrder() + 1);
    }

    std::vector<std::string> chosen_;
    TextButton* deleteButton_ = nullptr; // in the layout
};

} // namespace

void showLookBookDeleteDialog(PBase* scene, int zOrder)
{
    if (auto* dialog = create<LookBookDeleteDialog>(scene)) dialog->show(scene, zOrder);
}
