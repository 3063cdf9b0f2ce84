/*
 * Carries what dialogs have in common: a centred layout, a closing sprite, yes and no buttons, and
 * texts put in place of layout nodes. show() wraps the dialog in a TipModalDialog, which becomes
 * its parent, animates it and guards taps and the back key. The dialog finds this host through
 * parent(), so the functions that need it do nothing before show(). Closing by button, key or
 * outside tap ends in the host's close(), and the handler set with setOnDialogClose() hears of it.
 */
#include "Classes/common/dialogs/TipDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Dusk.h"
#include "Classes/common/widgets/NaiveRichText.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "engine/graphics/View.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/ZvModalDialog.h"
#include "framework/nodes/ZvToolbar.h"

namespace {

constexpr int LayoutZ = 100, BelowClosingKeyZ = -2;
// Seconds. Shorter than TipDialog::TimeToLeave (0.65), so the mask is dealt with before the next
// dialog may come.
constexpr float GoneAfter = 0.6f;

// Takes all touches while its dialog is there.
class TipModalDialog : public ZvModalDialog {
public:
    bool init(QzBase* content, bool removeOnClose) override
    {
        if (!ZvModalDialog::init(content, removeOnClose)) return false;
        setKeyEscapeClose(false);
        // Also where a tap beside the dialog doesn't close it, the key must not reach what lies below.
        addChild(ZvToolbar::createBackKey([this] { pressCloseButton(); }), BelowClosingKeyZ);
        return true;
    }

private:
    // Values of showType beside the base's Pop. Other numbers take the default branch of
    // doShowAnimation().
    enum { Bounce = 3, Calm = 4, Fly = 5 };

    // A tap beside the dialog and the back key count when it has arrived, waits for no reply and isn't leaving.
    bool takesAnswers() const
    {
        // There may be no scene; then only the state of the dialog itself counts.
        const PBase* scene = PBase::getInstance();
        return isShown() && content()->isEnabled() && !(scene && scene->isCovered());
    }
    void invokeOrClose() override
    {
        if (takesAnswers()) close();
    }
    // As a finger would, but never in a guide.
    void pressCloseButton()
    {
        const PBase* scene = PBase::getInstance();
        // The cast holds because TipDialog::show() alone creates this host, and it passes itself
        // as the content.
        Node* button = static_cast<TipDialog*>(getContentNode())->closingButton();
        if (!button || !takesAnswers() || (scene && scene->guideCommand())) return;
        QzBase* base = convertToQzBase(button);
        // Clicking runs the button's own handler, so whatever a dialog does besides closing
        // happens for the key too. A disabled or hidden button does nothing.
        if (base->isEnabled() && QzUtils::isVisibleInParent(button)) base->click();
    }

    void doShowAnimation(int type) override
    {
        if (type == Pop) return ZvModalDialog::doShowAnimation(type);
        Node* dialog = getContentNode();
        const float scale = content()->getSavedScale();
        // Factors are relative to the dialog's saved scale. At 0.9 a bounce goes from 0 over 1.08
        // and 0.72 to 0.9.
        const auto growTo = [&](float factor, float duration) { return act::scaleTo(duration, scale * factor); };
        dialog->stopAllActions();
        Action* arrival = nullptr;
        switch (type) {
        case Bounce:
            dialog->setScale(0);
            arrival = act::sequence({growTo(1.2f, 0.25f), growTo(0.8f, 0.25f), growTo(1, 0.25f)});
            break;
        case Calm:
            dialog->setScale(0.5f);
            arrival = growTo(1, 0.25f);
            break;
        case Fly: {
            // Travels at 8 percent of its size for half a second and only then grows. The start is
            // wherever the dialog stands, and init() puts it in the middle, so a caller that wants
            // a flight sets another position before show().
            const Size window = View::get().windowSize();
            dialog->setScale(scale * 0.08f);
            arrival = act::sequence({act::moveTo(0.5f, {window.width / 2, window.height / 2}),
                                     act::ease(growTo(1, 0.5f), Easing::BackOut)});
            break;
        }
        default:
            dialog->setScale(scale * 0.5f);
            arrival = act::ease(growTo(1, 0.3f), Easing::BackOut);
        }
        if (type != Fly) content()->runActionFadeInSavedOpacity(0.3f, 0, true, 0, false);
        // The arrival is reported last: after 0.75 seconds for Bounce, 0.25 for Calm and 1 for
        // Fly.
        dialog->runAction(act::sequence({act::show(), arrival, act::call([this] { onDialogShown(); })}));
    }

    void doCloseAnimation(int type) override
    {
        // Bounce and Calm exist only for arriving, so they leave with the base's BackOut; other
        // types are passed on unchanged.
        ZvModalDialog::doCloseAnimation(type == Bounce || type == Calm ? BackOut : type);
    }

    // The scene stays dim until the dialog has gone.
    void doHideMaskLayer() override
    {
        maskLayer()->stopAllActions();
        // Parent and z-order are read when the delay is over, not when closing starts.
        runAction(
            act::sequence({act::delay(GoneAfter), act::call([this] { leaveDusk(maskLayer(), parent(), zOrder()); })}));
    }
};

} // namespace

TipDialog* TipDialog::create(const std::string& layout, PBase* scene, bool closeOnYes)
{
    return engine::create<TipDialog>(layout, scene, closeOnYes);
}

bool TipDialog::init(const std::string& layout, PBase* scene, bool closeOnYes)
{
    layoutJson = QzLayerJson::create(layout);
    if (!layoutJson || !QzLayer::init()) return false;
    ownerScene = scene;
    closeOnYes_ = closeOnYes;

    // The dialog takes the layout's size and the layout is centred in it: at 600 by 400 the
    // layout's middle lies at 300, 200, and the dialog's own middle is that of the window.
    const Size size = layoutJson->contentSize(), window = View::get().windowSize();
    layoutJson->useAnchor(0.5f, 0.5f);
    layoutJson->setPosition(size.width / 2, size.height / 2);
    addChild(layoutJson, LayoutZ);
    setContentSize(size);
    useAnchor(0.5f, 0.5f);
    setPosition(window.width / 2, window.height / 2);

    QzSprite* close = layoutJson->getSubSprite("close");
    if (!close) close = layoutJson->getSubSprite("title_close");
    if (close) {
        close->setTag(ZvToolbar::CloseButton); // for the back key
        close->setTouchSwallowsTouches(true);
        // closeDialog() is virtual, so a dialog that overrides it also gets the taps on its
        // closing sprite.
        PBase::setDressUpButtonTouchEvents(close, [this](Node*, QzTouchEvent&) { closeDialog(); });
    }
    return true;
}

void TipDialog::onLeave()
{
    QzLayer::onLeave();
    dropCallbacks();
}

// --- showing and closing ---

void TipDialog::show(Node* parent, int zOrder, bool removeOnClose, uint8_t maskOpacity, int showType, bool playSound)
{
    // Each call makes a new host. A dialog that was kept with removeOnClose false is shown again
    // by showByTipModalDialog(), which uses the host it has.
    auto* host = engine::create<TipModalDialog>(this, removeOnClose);
    host->setMaskOpacity(maskOpacity);
    parent->addChild(host, zOrder);
    showByTipModalDialog(showType, playSound);
}

void TipDialog::showByTipModalDialog(int showType, bool playSound)
{
    if (playSound) AudioHelper::getInstance()->playGameEffect("Common:popup");
    ZvModalDialog* host = getTipModalDialog();
    if (!host) return;
    host->show(showType);
    // Comes after the host is found, so overrides may use the ByTipModalDialog functions. It runs
    // at each showing, and handlers set there are set anew.
    onShow();
}

ZvModalDialog* TipDialog::getTipModalDialog() const { return dynamic_cast<ZvModalDialog*>(parent()); }

void TipDialog::closeDialog()
{
    if (ZvModalDialog* host = getTipModalDialog()) host->close();
}

Node* TipDialog::closingButton() { return QzUtils::findChildByTag(this, ZvToolbar::CloseButton); }

void TipDialog::closeAndPlayCloseEffect()
{
    playCloseEffect();
    closeDialog();
}

void TipDialog::setClickOutsideCloseByTipModalDialog(bool closes, bool playCloseSound)
{
    ZvModalDialog* host = getTipModalDialog();
    if (!host) return;
    if (closes) setOnDialogCloseByTipModalDialog({}, playCloseSound);
    host->setClickOutsideClose(closes);
    // The guide is asked about only at this moment; one that starts later doesn't switch the key
    // off here.
    host->setKeyEscapeClose(closes && !(ownerScene && ownerScene->guideCommand()));
}

void TipDialog::setOnDialogCloseByTipModalDialog(std::function<void(ZvModalDialog*)> callback, bool playCloseSound)
{
    ZvModalDialog* host = getTipModalDialog();
    if (!host) return;
    // The host gets one handler for both sound and callback, and the sound comes first. Setting
    // another replaces both, and removing it silences the closing as well.
    host->setOnDialogClose([this, callback = std::move(callback), playCloseSound](ZvModalDialog* closing) {
        if (playCloseSound) playCloseEffect();
        if (callback) callback(closing);
    });
}

void TipDialog::removeOnDialogCloseByTipModalDialog()
{
    if (ZvModalDialog* host = getTipModalDialog()) host->setOnDialogClose({});
}

void TipDialog::setDialogTouchRect(const std::string& spriteName)
{
    // The rectangle is kept in the dialog's own coordinates, worked out from where the sprite is
    // now. After shrinkPanel() or another change to the sprite it has to be set again.
    const Transform fromWorld = toWorldTransform().inverse();
    setCustomizeTouchRect(fromWorld.apply(need<QzSprite>(spriteName)->getContentRectInWorld()), true);
}

void TipDialog::playCloseEffect() { AudioHelper::getInstance()->playGameEffect("Common:close"); }

// --- yes and no ---

void TipDialog::initButton(bool yes, int buttonStyle, const std::string& font)
{
    // A reference to the member itself, so that a second call removes the former button and stores
    // the new one in its place.
    TextButton*& button = yes ? yesButton : noButton;
    if (button) button->removeFromParent();
    button = PBase::createTextButton(buttonStyle, layoutJson, font);
    if (!button) return;
    button->setClickEffectType(TextButton::Highlight);
    button->setClickCallback([this, yes] {
        if (yes)
            onClickYesButton();
        else
            onClickNoButton();
    });
}

void TipDialog::onClickYesButton()
{
    playButtonEffect();
    // Closing starts before the callback, which therefore gets a dialog that is already leaving.
    // Without closeOnYes_ the callback has to close it.
    if (closeOnYes_) closeDialog();
    if (onYes_) onYes_(this);
}

void TipDialog::onClickNoButton()
{
    // The close sound takes the place of the button sound that yes plays.
    closeAndPlayCloseEffect();
    if (onNo_) onNo_(this);
}

void TipDialog::hideNoButtonAndPutYesButtonInCenter()
{
    if (noButton) noButton->setVisible(false);
    if (yesButton) yesButton->setX(layoutJson->contentSize().width / 2);
}

// --- texts and pictures ---

void TipDialog::shrinkPanel(const std::string& panel, Size by)
{
    auto* picture = need<QzSprite>(panel);
    const Size size = picture->contentSize();
    picture->setContentSize({size.width - by.width, size.height - by.height});
    // For a panel anchored in its middle: one 400 high at y 300 spans 100 to 500. Less 60 it is
    // 340 high at y 330 and spans 160 to 500, so only the lower end moved. Lowering the layout by
    // 30 gives 130 to 470, centred on 300 again.
    picture->setY(picture->y() + by.height / 2);
    layoutJson->setY(layoutJson->y() - by.height / 2);
}

void TipDialog::putOnPlaceholder(const std::string& name, Node* node)
{
    QzLayer* place = need<QzLayer>(name);
    // The placeholder stays in the layout and remembers the node that stands in for it, so a
    // further call can find and remove that one. The node becomes its sibling, which is why
    // anchor, position and z-order can be copied as they are.
    if (auto* former = place->userObjectAs<Node>()) former->removeFromParent();
    place->setUserObject(node);
    node->useAnchor(place->anchor());
    node->setPosition(place->position());
    place->parent()->addChild(node, place->zOrder());
}

void TipDialog::setDialogText(const std::string& name, const std::string& text, UILabelConfig style, float width)
{
    Label* label = UILabelHelper::createLabelWithConfig(text, style);
    // A width of 1 or less counts as not given.
    TextHelper::setLabelDisplayWidth(label, width > 1 ? width : need<QzLayer>(name)->contentSize().width);
    putOnPlaceholder(name, label);
}

void TipDialog::setDialogRichText(const std::string& name, const std::string& text, UILabelConfig style, float width)
{
    if (width <= 1) width = need<QzLayer>(name)->contentSize().width;
    // The width is cut to whole units: 320.7 becomes 320.
    putOnPlaceholder(name, RichTextHelper::createNaiveRichTextWithConfig(text, style, static_cast<int>(width), false));
}

void TipDialog::replaceButtonTexture(bool yes, const std::string& picture)
{
    // Works on the layout's sprites named yes and no, not on yesButton and noButton; a layout
    // without them is left as it is.
    if (QzSprite* button = layoutJson->getSubSprite(yes ? "yes" : "no")) button->loadSpriteTexture(picture);
}
