#pragma once

#include "framework/nodes/QzLayer.h"

#include <functional>
#include <string>

class QzButton;

// Answers the device's back and menu keys, and may hold a row of buttons with one shared handler, among them the music
// switch. Of many toolbars on stage only the topmost visible one acts on a key.
class ZvToolbar : public QzLayer {
public:
    enum ButtonTag { MusicSwitch = 3102, CloseButton = 3103, NoButton = 3104, BackButton = 3105 };

    static ZvToolbar* create(TouchCallback onClick);
    // No buttons: calls the function when the back key is released.
    static ZvToolbar* createBackKey(std::function<void()> onBackKey);
    virtual bool init(TouchCallback onClick);

    void setOnBackKey(std::function<void()> callback) { onBackKey_ = std::move(callback); }

    QzButton* addButton(const std::string& file, float x, float y, int tag, float scale,
                        const std::string& selectedSuffix, const std::string& selectedReplacement, int zOrder,
                        int touchPriority);
    QzButton* getButtonByTag(int tag) const;
    void musicButtonStatus();

    void onEnter() override;

    // Nothing in the game calls these.
    void setMusicButtonFile(const std::string& onFile, const std::string& offFile);
    void resetMusicButtonStatus() { musicButtonStatus(); }
    // Lets the back key click a button that can't be seen.
    void setInvisibleBackKey(bool on) { invisibleBackKey_ = on; }
    // For all toolbars.
    static void setBackKeyEnabled(bool enabled) { s_backKeyEnabled = enabled; }

protected:
    // `event` is null when a key pressed the button.
    virtual void onMenuButtonClick(Node* button, QzTouchEvent* event);
    virtual void onKeyReleased(int key);

private:
    void onBackKey();

    static bool s_backKeyEnabled;
    static int64_t s_keyBackClickedTime, s_keyMenuClickedTime;

    std::string musicOnFile_ = "button/music_def_on.png", musicOffFile_ = "button/music_def_off.png";
    TouchCallback onClick_;
    std::function<void()> onBackKey_;
    bool invisibleBackKey_ = false;
};
