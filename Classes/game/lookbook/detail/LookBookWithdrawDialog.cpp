/*
 * Lets the player tick reasons and hands their numbers to the caller. Each answer toggles its
 * number in chosen_, and chosen_ in turn decides whether the submit button can be pressed.
 */
#include "Classes/game/lookbook/detail/LookBookWithdrawDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/lookbook/LookBookHelper.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/util/text/TextHelper.h"

#include <set>

namespace {

class LookBookWithdrawDialog : public TipDialog {
public:
    bool init(PBase* scene, std::function<void(const std::vector<int>&)> onSubmit)
    {
        if (!TipDialog::init("game/json/UI/System/lookbook/lb_withdraw_popup.json", scene)) return false;
        write("title_text_label", TextHelper::translateEntryById("700150"));
        for (const char* name : {"popup_question_label", "popup_tips_label"}) writeWrapped(need<QzLayer>(name));
        // The tap handlers made here use submitButton_, which is set further down. That works
        // because they run on a tap, after init is done.
        for (const auto& [reason, text] : LookBookHelper::s_lookbookWithDrawResonTextIds) initAnswerItem(reason, text);

        putButton(40093, [this] { closeDialog(); });
        submitButton_ = putButton(40094, [this, onSubmit = std::move(onSubmit)] {
            playButtonEffect();
            onSubmit({chosen_.begin(), chosen_.end()});
        });
        submitButton_->setTouchEnabledGrayEffect(false);
        return true;
    }

private:
    void initAnswerItem(int reason, int textId)
    {
        // Reason 2 leads to answer_02_label, answer_02_layer and answer_02_choose, so a new reason
        // needs three nodes named this way in the layout.
        const std::string name = "answer_0" + std::to_string(reason);
        write(name + "_label", TextHelper::translateEntryById(textId));
        onTap(name + "_layer", [=, this] {
            playButtonEffect();
            // erase tells how many it removed: 0 means the reason was not ticked, so it goes in. A
            // second tap finds it, removes it and adds nothing.
            if (chosen_.erase(reason) == 0) chosen_.insert(reason);
            need<Node>(name + "_choose")->setVisible(chosen_.contains(reason));
            submitButton_->setTouchEnabledGrayEffect(!chosen_.empty());
        })->noClickMoveEffect();
    }

    std::set<int> chosen_;
    TextButton* submitButton_ = nullptr; // in the layout
};

} // namespace

TipDialog* createLookBookWithdrawDialog(PBase* scene, std::function<void(const std::vector<int>&)> onSubmit)
{
    return create<LookBookWithdrawDialog>(scene, std::move(onSubmit));
}
