#pragma once

#include "engine/text/Label.h"
#include "framework/nodes/QzSprite.h"

#include <string>

// A button: an image view with a title, a click sound, and animations for the click and for idling. Without settings it
// is silent and still.
class QzButton : public QzSpriteImageView {
public:
    enum ClickAniType { NoClickAni, PulseOnClick, SquashWhilePressed };
    enum NormalAniType { NoNormalAni, PulseEvery5Seconds, Breathe, Squash };

    QzButton();
    static QzButton* create();
    static QzButton* create(const std::string& file);

    void playNormalAni();
    // False while the last pulse still runs.
    bool playClickAniScale();

    // An empty text hides the title.
    void setTitle(const std::string& text);
    // These two make a title; one that exists stays as it is.
    void setTitle(const std::string& text, const std::string& fontFile, float fontSize, Color3 color);
    void setTitleSystemFont(const std::string& text, const std::string& fontName, float fontSize, Color3 color);
    void setTitleColor(Color3 color);
    void setTitleFontSize(float size);

    void onEntered() override;

    // Nothing in the game calls these.
    void setClickAniType(ClickAniType type);
    ClickAniType getClickAniType() const { return clickAniType_; }
    void setNormalAniType(NormalAniType type);
    NormalAniType getNormalAniType() const { return normalAniType_; }
    void setClickSoundName(std::string name) { clickSound_ = std::move(name); }
    const std::string& getClickSoundName() const { return clickSound_; }
    void playJumpAni();
    Label* getTitleControl() const { return title_; }
    void setTitleFont(const std::string& fontFile);
    // For buttons made afterwards.
    static void setDefaultClickSoundName(const std::string& name) { s_defaultClickSoundName = name; }
    static void setDefaultClickAniType(ClickAniType type) { s_defaultClickAniType = type; }
    static void setDefaultNormalAniType(NormalAniType type) { s_defaultNormalAniType = type; }

protected:
    bool doEventTouchAble(Node* node, QzTouchEvent& event) override;
    void doEventClick(Node* node, QzTouchEvent& event) override;
    bool doEventWillMoveTo(Node* node, QzTouchEvent& event) override;
    void doEventTouchEnded(Node* node, QzTouchEvent& event) override;

private:
    void checkLabelControl();
    void placeTitle(Label* title);
    // Scales to these multiples of the saved scale, one after the other.
    Action* bounce(std::initializer_list<std::pair<float, float>> scalesAndDurations) const;
    void squash();

    static std::string s_defaultClickSoundName;
    static ClickAniType s_defaultClickAniType;
    static NormalAniType s_defaultNormalAniType;

    Ref<Label> title_;
    std::string clickSound_ = s_defaultClickSoundName;
    ClickAniType clickAniType_ = s_defaultClickAniType;
    NormalAniType normalAniType_ = s_defaultNormalAniType;
    bool pressed_ = false;
};
