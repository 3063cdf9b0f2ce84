#pragma once

#include "Classes/common/scene/Screen.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "framework/nodes/QzLayer.h"

#include <functional>
#include <string>

class PBase;
class TextButton;
class ZvModalDialog;

// The base of every dialog: a layout in the middle of the screen, with the scene dimmed behind it. Its nodes are found
// and its taps handled by the operations of Screen; a sprite "close" or "title_close" closes it. A dialog that only one
// place opens is a class in a source file of its own, and the header shows a function that opens it:
//
//     #include "Classes/common/dialogs/TipDialog.h"
//     #include "Classes/common/scene/PBase.h"
//
//     class WelcomeDialog : public TipDialog {
//     public:
//         bool init(PBase* scene)
//         {
//             if (!TipDialog::init("game/json/UI/System/return/return-popu.json", scene)) return false;
//             showLayoutTexts();
//             onButton("jump_btn", [this] { closeDialog(); });
//             return true;
//         }
//     };
//     void welcome(PBase* scene) { engine::create<WelcomeDialog>(scene)->show(scene); }
//
// While it is shown it sits in a modal host, its parent, which takes all touches and animates it. Operations that end
// in ByTipModalDialog concern the host: they need a dialog that has been shown.
class TipDialog : public QzLayer, public Screen {
public:
    static constexpr int ZOrder = 2000;         // a dialog above another one takes a higher one
    static constexpr float TimeToLeave = 0.65f; // from closeDialog() on; then the next one may come

    static TipDialog* create(const std::string& layout, PBase* scene, bool closeOnYes = false);
    // False without the layout.
    bool init(const std::string& layout, PBase* scene, bool closeOnYes = false);

    // --- showing and closing ---

    // Without `removeOnClose` the hidden dialog stays, to be shown again by showByTipModalDialog(). Show types: 2 pops
    // in, 4 does so more calmly, 3 bounces, 5 flies to the middle first.
    void show(Node* parent, int zOrder = ZOrder, bool removeOnClose = true, uint8_t maskOpacity = 127, int showType = 2,
              bool playSound = true);
    // Does nothing before the dialog has been hidden.
    void showByTipModalDialog(int showType = 2, bool playSound = true);
    // Without a sound; the other is for buttons.
    virtual void closeDialog();
    void closeAndPlayCloseEffect();
    // What the back key presses; null for nothing.
    virtual Node* closingButton();
    // Null for a dialog that was never shown.
    ZvModalDialog* getTipModalDialog() const;

    // A tap beside it closes the dialog, and so does the back key outside guides. Drops a callback that was set before.
    void setClickOutsideCloseByTipModalDialog(bool closes, bool playCloseSound = true);
    // Runs whenever the dialog starts to close, whatever closes it.
    void setOnDialogCloseByTipModalDialog(std::function<void(ZvModalDialog*)> callback, bool playCloseSound = true);
    void removeOnDialogCloseByTipModalDialog();
    // What lies outside this sprite counts as beside the dialog.
    void setDialogTouchRect(const std::string& spriteName);

    // --- yes and no ---

    // For a dialog that asks yes or no; all others take putButton().
    void initButton(bool yes, int buttonStyle, const std::string& font = {});
    // No always closes the dialog first, yes only a dialog that was made with `closeOnYes`.
    void setOnYesButtonCallBack(std::function<void(TipDialog*)> callback) { onYes_ = std::move(callback); }
    void hideNoButtonAndPutYesButtonInCenter();

    // Nothing in the game calls this.
    void setOnNoButtonCallBack(std::function<void(TipDialog*)> callback) { onNo_ = std::move(callback); }

    // --- texts and pictures in place of a layout's nodes; a second one replaces the first ---

    // In a style of its own, wrapped at this width or else at that of the placeholder. A single line is for write().
    void setDialogText(const std::string& name, const std::string& text, UILabelConfig style, float width = 0);
    void setDialogRichText(const std::string& name, const std::string& text, UILabelConfig style, float width = 0);

    void playCloseEffect();

    void onLeave() override;

    // Nothing in the game calls this.
    void replaceButtonTexture(bool yes, const std::string& picture);

protected:
    // Each time the dialog is about to appear: the place for setClickOutsideCloseByTipModalDialog() and its like.
    virtual void onShow() {}
    virtual void onClickYesButton();
    virtual void onClickNoButton();

    QzLayerJson* screenLayout() const override { return layoutJson; }
    void putOnPlaceholder(const std::string& name, Node* node);
    // Makes the dialog's panel smaller, at its sides and its lower end. The dialog stays in the middle of the screen.
    void shrinkPanel(const std::string& panel, Size by);

    QzLayerJson* layoutJson = nullptr; // children
    TextButton *yesButton = nullptr, *noButton = nullptr;
    PBase* ownerScene = nullptr;

private:
    bool closeOnYes_ = false;
    std::function<void(TipDialog*)> onYes_, onNo_;
};
