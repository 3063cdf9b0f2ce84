/*
 * Asks for the player's age with a keypad of ten digits and sends it to the server. The digit keys
 * and the delete button both go through setAge, which keeps the number, its label and the submit
 * button in step. submit hands the number to makeDeal, and when that is granted the dialog closes
 * and the caller's callback runs.
 */
#include "Classes/game/scene/map/AgeSurveyDialog.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/data/Json.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr char Layout[] = "game/json/UI/System/level/ask_popup.json";
constexpr int SubmitStyle = 40035, DigitStyle = 7013, TextStyle = 9003;
constexpr int DigitsInRow = 5;
// From the middle of one key to the next, both across and down.
constexpr float DigitStep = 120;

class AgeSurveyDialog : public TipDialog {
public:
    bool init(PBase* scene, std::function<void()> answered)
    {
        if (!TipDialog::init(Layout, scene)) return false;
        answered_ = std::move(answered);
        showLayoutTexts();
        setDialogText("text_label", TextHelper::translateEntryById("1960"), TextStyle);
        write("commit_bonus_label", "+15");
        initNumberButtons();
        // Clears the whole number, not just its last digit.
        onButton("delete", withSound([this] { setAge(0); }));
        submit_ = putButton(SubmitStyle, [this] { submit(); });
        // setAge uses submit_, so the button has to exist by now. This first call empties the
        // label and turns the button off.
        setAge(0);
        return true;
    }

private:
    void initNumberButtons()
    {
        // The layout has a single key. It is hidden and serves as the model for the ten copies,
        // which take their places from it.
        auto* model = need<QzSprite>("number_bg");
        model->setVisible(false);
        for (int digit = 0; digit < 10; ++digit) {
            QzSprite* key = PBase::copyJsonSprite(layoutJson, "number_bg");
            if (!key) return;
            // Rows go downwards, hence the minus. Digit 7 is in column 2 of row 1, so it stands
            // 240 points to the right of the model and 120 below it.
            const Vec2 cell(static_cast<float>(digit % DigitsInRow), static_cast<float>(-(digit / DigitsInRow)));
            key->setName("number_" + std::to_string(digit));
            key->setPosition(model->position() + cell * DigitStep);
            key->setVisible(true);
            PBase::setDressUpButtonTouchEvents(key, [this, digit](Node*, QzTouchEvent&) { onNumberClick(digit); });
            Label* label = UILabelHelper::createLabelWithConfig(std::to_string(digit), DigitStyle);
            label->setPosition(key->contentSize().width / 2, key->contentSize().height / 2 + 3);
            key->addChild(label);
            // The key's position was derived from the model's, so it needs the same parent.
            model->parent()->addChild(key, model->zOrder());
        }
    }

    // Two digits at most, and none of them a leading 0.
    void onNumberClick(int digit)
    {
        AudioHelper::getInstance()->playGameEffect("Common:button3");
        // From 0, typing 2 and 7 gives 2 and then 27; a further digit is ignored, as 27 isn't
        // below 10. A 0 typed first leaves the age at 0.
        if (age_ < 10) setAge(age_ * 10 + digit);
    }

    void setAge(int age)
    {
        age_ = age;
        // 0 stands for nothing typed: the label is empty and the button is off, so 0 can't be
        // submitted.
        write("age_label", age > 0 ? std::to_string(age) : "");
        submit_->setTouchEnabledGrayEffect(age > 0);
    }

    void submit()
    {
        playButtonEffect();
        // This callback uses the dialog itself, so it is passed through whileShown below. The
        // others capture just the number and don't depend on the dialog.
        const auto close = [this](const Receipt&) {
            closeDialog();
            answered_();
        };
        // The age is copied when the button is pressed, so digits typed while the answer is
        // awaited don't change what is sent, stored or reported.
        const auto report = [age = age_](const Receipt& receipt) {
            AppsflyerHelper::trackEvent("agesurvey", {{"age", age}});
            auto events = BrightmereHelper::genRewardItemEvents(receipt.rewards, BrightmereSource::AgeSurvey);
            // The answer itself is put ahead of the events for its rewards.
            events.insert(events.begin(), BrightmereEvent("gotAge", {std::to_string(age)}));
            BrightmereHelper::trackEvent(events);
        };
        makeDeal({.send = [age = age_](ReplyCallback reply) { NetworkDataHelper::ageSurvey(age, std::move(reply)); },
                  .error = GameErrorCode::AgeSurvey,
                  .book = [age = age_](const Json&, Receipt&) { GameManager::getInstance()->playerAge = age; },
                  .report = report,
                  .onGranted = whileShown(close)});
    }

    int age_ = 0;
    TextButton* submit_ = nullptr; // child
    std::function<void()> answered_;
};

} // namespace

TipDialog* openAgeSurveyDialog(PBase* scene, std::function<void()> answered)
{
    auto* dialog = engine::create<AgeSurveyDialog>(scene, std::move(answered));
    if (!dialog) return nullptr;
    dialog->show(scene, TipDialog::ZOrder, false);
    dialog->setClickOutsideCloseByTipModalDialog(true);
    return dialog;
}
