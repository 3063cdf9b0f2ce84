#pragma once

#include "framework/nodes/QzLayer.h"

#include <functional>
#include <vector>

class ZvToolbar;

// Turns a node into a modal popup: a dark mask behind it, no touch passes beside it, the device's back key closes it.
// Add the dialog to a parent, then show it.
class ZvModalDialog : public QzLayer {
public:
    using Callback = std::function<void(ZvModalDialog*)>;
    // Subclasses add further types in their own animation operations.
    enum AnimationType { ShowType = -1, Pop = 1, BackOut = 2 };

    ZvModalDialog();
    ~ZvModalDialog() override;
    static ZvModalDialog* create(QzBase* content, bool removeOnClose);
    virtual bool init(QzBase* content, bool removeOnClose);

    // Nothing happens while it is visible already.
    virtual void show(int type);
    // Closes once; ShowType takes the animation that fits the last show.
    virtual void close(int type = ShowType);
    // Visible, and visible with its show animation over.
    bool isShowing() const { return isVisible(); }
    bool isShown() const { return isVisible() && shown_; }
    Node* getContentNode() const { return contentNode_; }

    void setMaskOpacity(uint8_t opacity) { maskOpacity_ = opacity; }
    // When it starts to close.
    void setOnDialogClose(Callback callback) { onClose_ = std::move(callback); }
    // A tap beside the content does nothing unless one of these is set; the later one rules.
    void setOnClickOutside(TouchCallback callback);
    void setClickOutsideClose(bool closes);
    void setKeyEscapeClose(bool closes);

    bool touchBegan(const Touch& touch) override;

    // Nothing in the game calls these.
    void setMaskDuration(float seconds) { maskDuration_ = seconds; }
    // When the show animation has ended.
    void setOnDialogShown(Callback callback) { onShown_ = std::move(callback); }

protected:
    virtual void doEventClosed();
    // Presses the content's close or no button if it has one, else closes.
    virtual void invokeOrClose();
    virtual void doCloseHide();
    virtual void doShowAnimation(int type);
    virtual void doCloseAnimation(int type);
    virtual void onDialogShown();
    virtual void doShowMaskLayer();
    virtual void doHideMaskLayer();

    QzBase* content() const { return convertToQzBase(contentNode_); }
    ColorLayer* maskLayer() const { return mask_; }
    bool removesOnClose_ = false;

private:
    // While it isn't shown, nothing in it is enabled.
    void rest();
    void wake();
    void fadeMask(uint8_t opacity);

    Ref<Node> contentNode_;
    std::vector<Weak<Node>> enabled_; // what wakes when it is shown again
    Ref<ColorLayer> mask_;
    Ref<ZvToolbar> backKey_;
    int showType_ = 0;
    uint8_t maskOpacity_ = 150;
    float maskDuration_ = 0.5f;
    bool shown_ = false;
    Callback onShown_, onClose_;
};
