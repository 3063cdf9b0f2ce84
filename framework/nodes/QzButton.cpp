/*
 * Runs a button's idle, click, press and jump animations as tagged actions, and makes its title
 * label when one is first needed. Entering the stage saves the current scale and then starts the
 * idle animation; the scaling animations aim at multiples of that saved scale, so the save has to
 * come first. The touch handlers change the animations and hand the event on to QzBase, except for
 * a click during a running pulse. The pulse of a click and the wobble after a touch both end by
 * starting the idle animation again.
 */
#include "framework/nodes/QzButton.h"

#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"

namespace {

enum AnimationTag { ClickPulse = 6387, IdleAnimation, Jump, PressSquash, ReleaseWobble };

// Pairs of scale factor and seconds. The swells get smaller and the last factor is 1, so the pulse
// takes 0.6 seconds and ends at the saved scale.
constexpr std::initializer_list<std::pair<float, float>> Pulse = {{1.2f, .1f}, {1, .1f},    {1.15f, .1f},
                                                                  {1, .1f},    {1.1f, .1f}, {1, .1f}};

} // namespace

std::string QzButton::s_defaultClickSoundName;
QzButton::ClickAniType QzButton::s_defaultClickAniType = NoClickAni;
QzButton::NormalAniType QzButton::s_defaultNormalAniType = NoNormalAni;

QzButton::QzButton() { keepContentSize(true); }

QzButton* QzButton::create() { return engine::create<QzButton>(); }

QzButton* QzButton::create(const std::string& file)
{
    QzButton* button = create();
    return button->initWithFile(file) ? button : nullptr;
}

void QzButton::setClickAniType(ClickAniType type)
{
    clickAniType_ = type;
    // Off stage this is left to onEntered, which makes the same call.
    if (type == SquashWhilePressed && isRunning()) setMoveAble(true);
}

void QzButton::setNormalAniType(NormalAniType type)
{
    normalAniType_ = type;
    if (isRunning()) playNormalAni();
}

void QzButton::onEntered()
{
    QzSpriteImageView::onEntered();
    saveCurrentScale();
    playNormalAni();
    if (clickAniType_ == SquashWhilePressed) setMoveAble(true);
}

// --- animations ---

Action* QzButton::bounce(std::initializer_list<std::pair<float, float>> scalesAndDurations) const
{
    std::vector<Action*> steps;
    // The targets don't depend on the scale of the moment: with a saved scale of 0.5, a factor of
    // 1.2 leads to 0.6 whatever ran before. Repeats therefore don't add up.
    for (const auto& [scale, duration] : scalesAndDurations)
        steps.push_back(act::scaleTo(duration, getSavedScaleX() * scale, getSavedScaleY() * scale));
    return act::sequence(steps);
}

void QzButton::playNormalAni()
{
    // The old idle animation goes first, also when the new type is none: the default case below
    // then returns with nothing in its place.
    stopActionsByTag(IdleAnimation);
    const float x = getSavedScaleX(), y = getSavedScaleY();
    Action* idle = nullptr;
    switch (normalAniType_) {
    case PulseEvery5Seconds:
        idle = act::sequence({act::delay(5), bounce(Pulse)});
        break;
    case Breathe:
        idle = bounce({{0.8f, 1}, {1, 1}});
        break;
    case Squash:
        // Width and height shrink in turn: at a saved scale of 1 the button swings between 0.95 by
        // 1 and 1 by 0.95, a second each way.
        idle = act::sequence({act::scaleTo(1, x * 0.95f, y), act::scaleTo(1, x, y * 0.95f)});
        break;
    default:
        return;
    }
    runAction(act::repeatForever(idle)->setTag(IdleAnimation));
}

bool QzButton::playClickAniScale()
{
    // On this false doEventClick drops the click, sound and base handling included, so quick taps
    // count once per pulse.
    if (actionByTag(ClickPulse)) return false;
    stopActionsByTag(IdleAnimation);
    stopActionsByTag(Jump);
    runAction(act::sequence({bounce(Pulse), act::call([this] { playNormalAni(); })})->setTag(ClickPulse));
    return true;
}

void QzButton::playJumpAni()
{
    stopActionsByTag(IdleAnimation);
    // The moves are relative and must add up to zero, or the button would drift with every round:
    // y goes to 5, 0, -5 and 0 in 1.2 seconds. Three hops and the pause make a round of 6.6
    // seconds.
    Action* hop = act::sequence(
        {act::moveBy(.3f, {0, 5}), act::moveBy(.3f, {0, -5}), act::moveBy(.3f, {0, -5}), act::moveBy(.3f, {0, 5})});
    runAction(act::repeatForever(act::sequence({act::repeat(hop, 3), act::delay(3)}))->setTag(Jump));
}

void QzButton::squash()
{
    pressed_ = true;
    // The wobble from doEventTouchEnded would otherwise go on scaling and restart the idle
    // animation under the finger.
    stopActionsByTag(ReleaseWobble);
    runAction(act::scaleTo(.1f, getSavedScaleX() * 1.1f, getSavedScaleY() * 0.8f)->setTag(PressSquash));
}

// --- touches ---

void QzButton::doEventClick(Node* node, QzTouchEvent& event)
{
    if (clickAniType_ == PulseOnClick && !playClickAniScale()) return;
    if (!clickSound_.empty()) QzUtils::playEffect(clickSound_, false, 1);
    QzBase::doEventClick(node, event);
}

bool QzButton::doEventTouchAble(Node* node, QzTouchEvent& event)
{
    if (clickAniType_ == SquashWhilePressed) {
        // The idle animation repeats forever and would fight the squash over the scale.
        stopActionsByTag(IdleAnimation);
        squash();
    }
    return QzBase::doEventTouchAble(node, event);
}

bool QzButton::doEventWillMoveTo(Node* node, QzTouchEvent& event)
{
    if (clickAniType_ != SquashWhilePressed) return QzBase::doEventWillMoveTo(node, event);
    const bool inside = containsTouchLocation(event.touch);
    // The flag holds which side of the edge the finger was on, so squash and wobble start when it
    // crosses the edge and not on every move between.
    if (inside && !pressed_) {
        squash();
    } else if (!inside && pressed_) {
        pressed_ = false;
        stopActionsByTag(ReleaseWobble);
        runAction(
            bounce({{1.2f, .1f}, {1, .1f}, {1.12f, .1f}, {1, .1f}, {1.05f, .1f}, {1, .1f}})->setTag(ReleaseWobble));
    }
    QzBase::doEventWillMoveTo(node, event);
    // For this click type the base still gets the move, but its answer is dropped.
    return false;
}

void QzButton::doEventTouchEnded(Node* node, QzTouchEvent& event)
{
    // Reads and clears the flag in one step. A finger that slid off has already cleared it and had
    // its wobble in doEventWillMoveTo, so none starts here.
    if (std::exchange(pressed_, false)) {
        stopActionsByTag(ReleaseWobble);
        Action* wobble = bounce({{1.2f, .07f}, {1, .1f}, {1.1f, .08f}, {1, .1f}, {1.05f, .09f}, {1, .1f}});
        runAction(act::sequence({wobble, act::call([this] { playNormalAni(); })})->setTag(ReleaseWobble));
    }
    QzBase::doEventTouchEnded(node, event);
}

// --- title ---

void QzButton::placeTitle(Label* title)
{
    title_ = title;
    title->setAnchor(0.5f, 0.5f);
    // Worked out once, from the size at this moment: 200 by 80 gives (100, 40).
    title->setPosition(contentSize().width / 2, contentSize().height / 2);
    getProtectedNode()->addChild(title, 1);
}

// Makes an empty, hidden label, so that font, size and colour can be set before there is a text.
// Showing it is left to setTitle.
void QzButton::checkLabelControl()
{
    if (title_) return;
    placeTitle(engine::create<Label>());
    title_->setVisible(false);
}

void QzButton::setTitle(const std::string& text)
{
    checkLabelControl();
    title_->setText(text);
    title_->setVisible(!text.empty());
}

void QzButton::setTitle(const std::string& text, const std::string& fontFile, float fontSize, Color3 color)
{
    if (title_) return;
    auto* title = engine::create<Label>(text, Label::TrueType{fontFile, static_cast<int>(fontSize)});
    // Without a TrueType label the same name is tried as a system font. The title is still null
    // here, so that function doesn't return early.
    if (!title) return setTitleSystemFont(text, fontFile, fontSize, color);
    title->setTextColor(Color4(color));
    placeTitle(title);
}

void QzButton::setTitleSystemFont(const std::string& text, const std::string& fontName, float fontSize, Color3 color)
{
    if (title_) return;
    auto* title = engine::create<Label>(text, fontName, fontSize);
    title->setTextColor(Color4(color));
    placeTitle(title);
}

void QzButton::setTitleFont(const std::string& fontFile)
{
    checkLabelControl();
    Label::TrueType font = title_->trueType();
    font.file = fontFile;
    title_->setTrueType(font);
}

void QzButton::setTitleColor(Color3 color)
{
    checkLabelControl();
    title_->setColor(color);
}

void QzButton::setTitleFontSize(float size)
{
    checkLabelControl();
    Label::TrueType font = title_->trueType();
    // A label without a font file uses a system font, whose size may have a fraction. The TrueType
    // size is cut to a whole number, 24.7 to 24.
    if (font.file.empty()) return title_->setSystemFontSize(size);
    font.size = static_cast<int>(size);
    title_->setTrueType(font);
}
