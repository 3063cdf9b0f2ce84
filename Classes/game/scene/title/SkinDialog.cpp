/*
 * A popup with three skins, of which one carries the mark. Tapping a skin only moves the mark; the
 * marked number leaves through the callback when button 1 is tapped, and the dialog closes after
 * that. In the settings, button 1 is enabled only while the marked skin differs from the one the
 * dialog was opened with.
 */
#include "Classes/game/scene/title/SkinDialog.h"

#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"

namespace {

constexpr int Popup = 1009;
constexpr int Skins = 3;

class SkinDialog : public PopupDialog {
public:
    bool init(PBase* scene, int skin, std::function<void(int)> chosen)
    {
        if (!initWithConfig(Popup, scene, false)) return false;
        former_ = skin;
        for (int number = 1; number <= Skins; ++number)
            onTap(layerName(number), [this, number] { select(number); })->noClickMoveEffect();
        setButtonEvent(1, [this, chosen = std::move(chosen)](TipDialog*) {
            playButtonEffect();
            chosen(selected_);
            closeDialog();
        });
        // former_ has to be set by now, because showSelected compares with it: opened with skin 2
        // in the settings, the dialog starts with button 1 off, and tapping skin 3 turns it on.
        showSelected(skin);
        return true;
    }

private:
    static std::string layerName(int number) { return "color_button_00" + std::to_string(number); }

    void select(int number)
    {
        playButtonEffect();
        showSelected(number);
    }

    void showSelected(int number)
    {
        selected_ = number;
        for (int each = 1; each <= Skins; ++each)
            if (Node* mark = need<QzLayer>(layerName(each))->findByName("selected")) mark->setVisible(each == number);
        if (ownerScene->getGameNumber() == GameNumber::GameSettings)
            getButtonByIndex(1)->setTouchEnabledGrayEffect(selected_ != former_);
    }

    int former_ = 0, selected_ = 0;
};

} // namespace

PopupDialog* createSkinDialog(PBase* scene, int skin, std::function<void(int)> chosen)
{
    return engine::create<SkinDialog>(scene, skin, std::move(chosen));
}
