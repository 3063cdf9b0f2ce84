/*
 * Holds buttons found by their tags and turns the device's back and menu keys into actions. A tap
 * and the back key both end in onMenuButtonClick, which handles the music switch itself and then
 * calls the common click callback. The times of the last key presses are shared by all toolbars,
 * so when several hear the same key, the first to act on it keeps the others quiet for KeyPause.
 */
#include "framework/nodes/ZvToolbar.h"

#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzButton.h"

namespace {

// One release of a key is acted on once.
constexpr int64_t KeyPause = 800;
constexpr int KeyToAndroid = 16;

} // namespace

bool ZvToolbar::s_backKeyEnabled = true;
int64_t ZvToolbar::s_keyBackClickedTime = 0;
int64_t ZvToolbar::s_keyMenuClickedTime = 0;

ZvToolbar* ZvToolbar::create(TouchCallback onClick) { return engine::create<ZvToolbar>(std::move(onClick)); }

ZvToolbar* ZvToolbar::createBackKey(std::function<void()> onBackKey)
{
    ZvToolbar* toolbar = create({});
    toolbar->setOnBackKey(std::move(onBackKey));
    return toolbar;
}

bool ZvToolbar::init(TouchCallback onClick)
{
    onClick_ = std::move(onClick);
    const auto listener = Ref<KeyListener>::adopt(new KeyListener);
    listener->released = [this](int key) { onKeyReleased(key); };
    Input::get().add(listener, this);
    return true;
}

QzButton* ZvToolbar::addButton(const std::string& file, float x, float y, int tag, float scale,
                               const std::string& selectedSuffix, const std::string& selectedReplacement, int zOrder,
                               int touchPriority)
{
    QzButton* button = QzButton::create(file);
    button->setPosition(x, y);
    button->setScale(scale);
    button->setTag(tag);
    if (!selectedSuffix.empty()) button->setSelectedSpriteSuffix(selectedSuffix, selectedReplacement.c_str(), false);
    button->setTouchSwallowsTouches(true);
    button->setTouchPriority(touchPriority);
    // The buttons share one handler; onClick_ can tell them apart by the tag.
    button->setOnClick([this](Node* clicked, QzTouchEvent& event) { onMenuButtonClick(clicked, &event); });
    addChild(button, zOrder, tag);
    return button;
}

QzButton* ZvToolbar::getButtonByTag(int tag) const { return dynamic_cast<QzButton*>(childByTag(tag)); }

void ZvToolbar::setMusicButtonFile(const std::string& onFile, const std::string& offFile)
{
    if (!onFile.empty()) musicOnFile_ = onFile;
    if (!offFile.empty()) musicOffFile_ = offFile;
}

void ZvToolbar::musicButtonStatus()
{
    if (QzButton* button = getButtonByTag(MusicSwitch))
        button->loadSpriteTexture(QzUtils::getIsBGMusicMute() ? musicOffFile_ : musicOnFile_);
}

void ZvToolbar::onEnter()
{
    QzLayer::onEnter();
    // The music may have been switched elsewhere while the toolbar was off the scene.
    musicButtonStatus();
}

void ZvToolbar::onMenuButtonClick(Node* button, QzTouchEvent* event)
{
    if (button->tag() == MusicSwitch) {
        QzUtils::setIsBGMusicMute(!QzUtils::getIsBGMusicMute());
        // Read after the switch, so effects follow the music even if the two differed before.
        QzUtils::setIsEffectMute(QzUtils::getIsBGMusicMute());
        musicButtonStatus();
    }
    if (!onClick_) return;
    // The back key brings no touch, so the callback gets an event that names only the button as
    // its owner.
    QzTouchEvent byKey{.owner = convertToQzBase(button)};
    onClick_(button, event ? *event : byKey);
}

void ZvToolbar::onKeyReleased(int key)
{
    if (!QzUtils::isVisibleInParent(this)) return;
    if (key == KeyListener::Back) return onBackKey();
    const int64_t now = QzUtils::millisecond();
    // After a press at 5000, one at 5800 is still ignored and one at 5801 counts.
    if (key != KeyListener::Menu || now - s_keyMenuClickedTime <= KeyPause) return;
    s_keyMenuClickedTime = now;
    QzUtils::callaction_void(KeyToAndroid, "");
}

void ZvToolbar::onBackKey()
{
    QzButton* button = nullptr;
    // The first one present is taken, in this order, even if it turns out to be disabled or hidden
    // below.
    for (const int tag : {CloseButton, BackButton, NoButton})
        if (!button) button = getButtonByTag(tag);
    const int64_t now = QzUtils::millisecond();
    // A toolbar with neither button nor callback leaves before it writes the time, so that another
    // one can still act on this key.
    if (!s_backKeyEnabled || (!button && !onBackKey_) || now - s_keyBackClickedTime <= KeyPause) return;
    s_keyBackClickedTime = now;
    if (button && button->isEnabled() && (invisibleBackKey_ || QzUtils::isVisibleInParent(button)))
        onMenuButtonClick(button, nullptr);
    // Runs in addition to the button's click. The copy keeps the function alive if it removes this
    // toolbar, as closing a dialog may do.
    if (const auto callback = onBackKey_) callback();
}
