#pragma once

#include "engine/nodes/Sprite.h"
#include "framework/nodes/QzBase.h"

#include <string>

// The framework's sprite. It remembers its picture file, so the picture can be loaded late, unloaded to a placeholder,
// and exchanged for a variant while the sprite is pressed, selected or disabled.
class QzSprite : public Sprite, public QzBase {
public:
    QzSprite();

    static QzSprite* create();
    // Null when the picture is missing.
    static QzSprite* create(const std::string& file, bool premultiplied = true);
    static QzSprite* createWithSpriteFrame(SpriteFrame* frame);
    static QzSprite* createWithTexture(Texture* texture, const std::string& name = {});

    virtual bool initWithFile(const std::string& file, bool premultiplied = true);
    virtual bool initWithFile(const std::string& file, const Rect& rect, bool premultiplied = true);
    virtual bool initWithSpriteFrameName(const std::string& name);

    const std::string& getSpriteFileName() const { return fileName_; }
    void setSpriteFileName(std::string file) { fileName_ = std::move(file); }
    bool hasProtectedNode() const { return hasInnerNode(); }
    Node* getProtectedNode() { return innerNode(); }

    virtual void loadLazySpriteTexture();
    void loadSpriteTexture(bool async) override;
    virtual void loadSpriteTexture(const std::string& file, bool async = false, bool premultiplied = true);
    void loadSpriteTexture(const char* file) { loadSpriteTexture(std::string(file)); }
    void unloadSpriteTexture() override;
    void loadSpriteTextureAddSuffix(const std::string& suffix, const std::string& replacement, bool async) override;
    void loadSpriteTextureRemoveSuffix(const std::string& suffix, bool async) override;

    Size getContentScaleSize() override { return contentSize() * scaleX(); }
    Rect getContentRectInWorld() override { return toWorldTransform().apply(getContentRectInNode()); }
    Rect getContentRectInNode() override { return {{}, contentSize()}; }
    using QzBase::setEnabled;
    void setEnabled(bool enabled, bool withChildren) override;
    QzBase* clone(bool withTouch, bool cloneOthers) override;

    void onEnter() override;
    void onLeave() override;

    // Nothing in the game calls these.
    static QzSprite* createWithSpriteFrameName(const std::string& name);
    bool isSpriteLoaded() const { return loaded_; }
    // Shows the placeholder; loadSpriteTexture() brings the picture.
    static QzSprite* spriteWithoutLoad(const std::string& file);

protected:
    std::string fileName_;
    bool loaded_ = true;
    bool isFrameName_ = false;
};

// A picture that can be stretched: a nine-slice sprite inside a QzSprite that draws nothing itself. A missing file
// leaves it empty.
class QzSpriteImageView : public QzSprite {
public:
    bool init();
    static QzSpriteImageView* create(const std::string& file, bool premultiplied = true);

    bool initWithFile(const std::string& file, bool premultiplied = true) override;
    bool initWithFile(const std::string& file, const Rect& rect, bool premultiplied = true) override;
    void loadLazySpriteTexture() override;
    using QzSprite::loadSpriteTexture;
    void loadSpriteTexture(bool async) override;

    void setScale9Enabled(bool enabled);
    void setCapInsets(const Rect& insets);
    // The view keeps the size it has, whatever picture comes.
    void keepContentSize(bool keep) { keepsSize_ = keep; }

    void setContentSize(Size size) override;
    void setBlendFunc(BlendFunc blend) override;
    void setGrayEnabled(bool gray, bool withChildren = true) override;
    QzBase* clone(bool withTouch, bool cloneOthers) override;

    // Nothing in the game calls these.
    bool isScale9Enabled() const { return sliced_; }
    const Rect& getCapInsets() const { return capInsets_; }

protected:
    void copyPictureTo(QzSpriteImageView* copy) const;

private:
    bool showPicture(const std::string& file, const Rect* rect, bool premultiplied);
    void refreshScale9Sprite();

    Ref<NineSlice> picture_;
    bool sliced_ = false, keepsSize_ = false;
    Rect capInsets_;
    Size keptSize_;
};
