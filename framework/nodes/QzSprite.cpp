/*
 * Shows pictures from files, sheet frames or textures and can put off, drop or exchange them. The
 * name in fileName_ outlives the picture, loaded_ tells whether it has been asked for, and
 * isFrameName_ whether the name means a frame or a file. Suffix changes and late loads all end in
 * loadSpriteTexture(bool), which acts when loaded_ is false. The image view replaces that path
 * with showPicture(), which builds a new inner nine-slice for each picture, and
 * refreshScale9Sprite(), which fits it to the content size.
 */
#include "framework/nodes/QzSprite.h"

#include "framework/bridge/QzUtils.h"

namespace {

constexpr char Placeholder[] = "base/none.png";

// The cache reads this switch when a picture is asked for.
class Premultiplying {
public:
    explicit Premultiplying(bool on) { TextureCache::get().setPremultiplies(on); }
    // This sets true, not the earlier value, so an inner scope that ends leaves an outer one with
    // true.
    ~Premultiplying() { TextureCache::get().setPremultiplies(true); }
};

} // namespace

QzSprite::QzSprite()
{
    setCascadesOpacity(true);
    setCascadesColor(true);
}

QzSprite* QzSprite::create() { return engine::create<QzSprite>(); }

QzSprite* QzSprite::create(const std::string& file, bool premultiplied)
{
    QzSprite* sprite = create();
    return sprite->initWithFile(file, premultiplied) ? sprite : nullptr;
}

QzSprite* QzSprite::spriteWithoutLoad(const std::string& file)
{
    QzSprite* sprite = create();
    sprite->loadLazySpriteTexture();
    // Only the name is noted here; loadSpriteTexture() needs it to bring the real picture.
    sprite->fileName_ = file;
    return sprite;
}

QzSprite* QzSprite::createWithSpriteFrame(SpriteFrame* frame)
{
    if (!frame) return nullptr;
    QzSprite* sprite = create();
    sprite->isFrameName_ = true;
    return sprite->init(frame) ? sprite : nullptr;
}

QzSprite* QzSprite::createWithSpriteFrameName(const std::string& name)
{
    QzSprite* sprite = createWithSpriteFrame(SpriteFrameCache::get().find(name));
    // The name is kept so that a later load can look the frame up again. A null frame gives a null
    // sprite, hence the test.
    if (sprite) sprite->fileName_ = name;
    return sprite;
}

QzSprite* QzSprite::createWithTexture(Texture* texture, const std::string& name)
{
    QzSprite* sprite = create();
    sprite->init(texture);
    sprite->fileName_ = name;
    return sprite;
}

bool QzSprite::initWithFile(const std::string& file, bool premultiplied)
{
    // The state is set whatever init() returns: loaded_ means that the picture was asked for, not
    // that it was found.
    loaded_ = true;
    isFrameName_ = false;
    fileName_ = file;
    const Premultiplying premultiplying(premultiplied);
    return init(file);
}

bool QzSprite::initWithFile(const std::string& file, const Rect& rect, bool premultiplied)
{
    loaded_ = true;
    isFrameName_ = false;
    fileName_ = file;
    const Premultiplying premultiplying(premultiplied);
    return init(file, rect);
}

bool QzSprite::initWithSpriteFrameName(const std::string& name)
{
    fileName_ = name;
    loaded_ = isFrameName_ = true;
    SpriteFrame* frame = SpriteFrameCache::get().find(name);
    return frame && init(frame);
}

void QzSprite::loadLazySpriteTexture()
{
    init(Placeholder);
    // fileName_ still names the real picture, and the cleared flag lets loadSpriteTexture() fetch
    // it.
    loaded_ = false;
}

void QzSprite::loadSpriteTexture(bool async)
{
    if (loaded_) return;
    // Set before the loading starts, so a second call made while an asynchronous load is pending
    // doesn't ask again.
    loaded_ = true;
    if (isFrameName_) {
        initWithSpriteFrameName(fileName_);
    } else if (async) {
        // The picture may come after another one was asked for, or after this one was unloaded.
        TextureCache::get().loadAsync(fileName_, [self = Ref<QzSprite>(this), file = fileName_](Texture* texture) {
            // The captured reference keeps the sprite alive until the cache answers, so its fields
            // can be read here even if it has left the scene by then.
            if (texture && self->loaded_ && self->fileName_ == file) self->init(texture);
        });
    } else if (Texture* texture = TextureCache::get().load(fileName_)) {
        init(texture);
    }
}

void QzSprite::loadSpriteTexture(const std::string& file, bool async, bool premultiplied)
{
    fileName_ = file;
    // Clearing the flag gets the request past the early return, even for the same name.
    // isFrameName_ stays as it is, so a frame sprite looks the new name up as a frame.
    loaded_ = false;
    // The switch goes back when this method returns, which may be before an asynchronous picture
    // is read. Such loads therefore use true, and a false from the caller counts for synchronous
    // ones only.
    const Premultiplying premultiplying(premultiplied || async);
    loadSpriteTexture(async);
}

void QzSprite::unloadSpriteTexture()
{
    // A sprite that is already unloaded keeps its placeholder without setting it again.
    if (loaded_) loadLazySpriteTexture();
}

void QzSprite::loadSpriteTextureAddSuffix(const std::string& suffix, const std::string& replacement, bool async)
{
    // A suffix that begins with '|' makes the replacement a whole file name: "|" with "b.png"
    // loads b.png whatever the current name is.
    if (suffix.starts_with('|')) return loadSpriteTexture(replacement, async);
    const std::string file = QzUtils::addFileSuffix(fileName_, suffix, replacement);
    if (!fileName_.empty() && file != fileName_) loadSpriteTexture(file, async);
}

void QzSprite::loadSpriteTextureRemoveSuffix(const std::string& suffix, bool async)
{
    const bool wholeFile = suffix.starts_with('|');
    // A whole-file exchange left no suffix to strip, so the way back is the normal file name.
    const std::string file = wholeFile ? getNormalFileName() : QzUtils::removeFileSuffix(fileName_, suffix);
    if (!fileName_.empty() && file != fileName_) loadSpriteTexture(file, async);
}

void QzSprite::setEnabled(bool enabled, bool withChildren)
{
    QzBase::setEnabled(enabled, withChildren);
    if (!disabledSuffix_) return;
    if (enabled)
        loadSpriteTextureRemoveSuffix(disabledSuffix_->suffix, false);
    else
        loadSpriteTextureAddSuffix(disabledSuffix_->suffix, disabledSuffix_->replacement, false);
}

QzBase* QzSprite::clone(bool withTouch, bool cloneOthers)
{
    QzSprite* copy = create();
    // The copy takes over the texture at hand instead of loading it again, and the rectangle with
    // it, so that a part of a sheet stays that part. An unloaded original yields a copy that shows
    // the placeholder and can still be loaded by name.
    if (texture()) {
        copy->init(texture());
        copy->setTextureRect(textureRect());
    }
    copy->fileName_ = fileName_;
    copy->loaded_ = loaded_;
    copy->isFrameName_ = isFrameName_;
    copyProperties(this, copy, withTouch);
    copy->setOpacity(opacity());
    copy->setColor(color());
    copy->setBlendFunc(blendFunc());
    copy->setFlippedX(isFlippedX());
    copy->setFlippedY(isFlippedY());
    if (hasProtectedNode()) cloneSubNodes(getProtectedNode(), copy->getProtectedNode(), withTouch, cloneOthers);
    cloneSubNodes(this, copy, withTouch, cloneOthers);
    return copy;
}

void QzSprite::onEnter()
{
    doOnEnter();
    Sprite::onEnter();
}

void QzSprite::onLeave()
{
    doOnExit();
    Sprite::onLeave();
}

// --- image view ---

bool QzSpriteImageView::init()
{
    if (!QzSprite::init()) return false;
    // Makes an empty nine-slice at once; clone() relies on picture_ being there.
    return showPicture({}, nullptr, true);
}

QzSpriteImageView* QzSpriteImageView::create(const std::string& file, bool premultiplied)
{
    auto* view = engine::create<QzSpriteImageView>();
    // The result needs no test, since showPicture() returns true in every case.
    view->initWithFile(file, premultiplied);
    return view;
}

// Puts a new nine-slice sprite in place of the old one; an empty name gives an empty one.
bool QzSpriteImageView::showPicture(const std::string& file, const Rect* rect, bool premultiplied)
{
    const Premultiplying premultiplying(premultiplied);
    // Blend mode, slicing and grayness belong to the inner node, so they have to be carried over
    // to each new one. The first gets the premultiplied blend.
    const BlendFunc blend = picture_ ? picture_->blendFunc() : PremultipliedBlend;
    if (picture_) picture_->removeFromParent();
    picture_ = engine::create<NineSlice>();
    picture_->setAnchor(0, 0);
    picture_->setCascadesColor(true);
    picture_->setCascadesOpacity(true);
    getProtectedNode()->addChild(picture_);
    if (rect)
        picture_->init(file, *rect, capInsets_);
    else if (!file.empty())
        picture_->init(file, capInsets_);
    picture_->setSliced(sliced_);
    picture_->setBlendFunc(blend);
    picture_->setGray(isGrayEnabled());
    // An empty name stops here and leaves fileName_, loaded_ and the content size alone.
    if (file.empty()) return true;

    loaded_ = true;
    fileName_ = file;
    const bool hasKeptSize = keepsSize_ && keptSize_ != Size();
    // The base method is called on purpose: the override would record the natural size in
    // keptSize_ as if a caller had chosen it.
    if (!hasKeptSize) QzSprite::setContentSize(picture_->naturalSize());
    refreshScale9Sprite();
    return true;
}

bool QzSpriteImageView::initWithFile(const std::string& file, bool premultiplied)
{
    return showPicture(file, nullptr, premultiplied);
}

bool QzSpriteImageView::initWithFile(const std::string& file, const Rect& rect, bool premultiplied)
{
    return showPicture(file, &rect, premultiplied);
}

// The flag is ignored: the view loads its picture before returning.
void QzSpriteImageView::loadSpriteTexture(bool)
{
    // A frame of a sheet is shown by the sprite itself.
    if (isFrameName_) return QzSprite::loadSpriteTexture(false);
    if (!loaded_) showPicture(fileName_, nullptr, true);
}

void QzSpriteImageView::loadLazySpriteTexture()
{
    const std::string file = fileName_;
    showPicture(Placeholder, nullptr, true);
    // showPicture() has just stored the placeholder's name and set loaded_, so both are put right
    // after it, not before.
    fileName_ = file;
    loaded_ = false;
}

void QzSpriteImageView::setScale9Enabled(bool enabled)
{
    sliced_ = enabled;
    if (picture_) picture_->setSliced(enabled);
    refreshScale9Sprite();
}

void QzSpriteImageView::setCapInsets(const Rect& insets)
{
    // Stored as well as passed on, because showPicture() gives the insets to each later
    // nine-slice.
    capInsets_ = insets;
    if (picture_) picture_->setCapInsets(insets);
}

void QzSpriteImageView::setContentSize(Size size)
{
    // With keepsSize_ on, the first size that isn't the default one stays. After 200x100, a call
    // with 50x50 changes nothing.
    if (!keepsSize_ || keptSize_ == Size()) {
        keptSize_ = size;
        QzSprite::setContentSize(size);
    }
    refreshScale9Sprite();
}

void QzSpriteImageView::refreshScale9Sprite()
{
    if (!picture_) return;
    const Size natural = picture_->naturalSize(), size = contentSize();
    // Sliced, the node itself gets the content size at scale 1. Otherwise it keeps its natural
    // size and is scaled: 50x50 shown at 100x25 gets 2 and 0.5. An empty picture is skipped, which
    // avoids dividing by zero.
    if (sliced_) {
        picture_->setScale(1);
        picture_->setContentSize(size);
    } else if (natural.width > 0 && natural.height > 0) {
        picture_->setContentSize(natural);
        picture_->setScale(size.width / natural.width, size.height / natural.height);
    }
}

void QzSpriteImageView::setBlendFunc(BlendFunc blend)
{
    if (picture_) picture_->setBlendFunc(blend);
}

void QzSpriteImageView::setGrayEnabled(bool gray, bool withChildren)
{
    if (picture_) picture_->setGray(gray);
    QzSprite::setGrayEnabled(gray, withChildren);
}

void QzSpriteImageView::copyPictureTo(QzSpriteImageView* copy) const
{
    // Insets and slicing come first, since showPicture() reads them when it builds the copy's
    // nine-slice.
    copy->capInsets_ = capInsets_;
    copy->sliced_ = sliced_;
    if (isFrameName_) {
        copy->initWithSpriteFrameName(fileName_);
        copy->setContentSize(contentSize());
    } else if (loaded_ && !fileName_.empty()) {
        copy->showPicture(fileName_, nullptr, true);
        // The size follows the picture, because showPicture() has set the natural one.
        copy->setContentSize(keptSize_ == Size() ? contentSize() : keptSize_);
    } else {
        // Nothing is read for an unloaded view; the copy gets the name and flag it needs to load
        // later.
        copy->fileName_ = fileName_;
        copy->loaded_ = loaded_;
        copy->keptSize_ = keptSize_;
    }
}

QzBase* QzSpriteImageView::clone(bool withTouch, bool cloneOthers)
{
    auto* copy = engine::create<QzSpriteImageView>();
    copyPictureTo(copy);
    copy->keepsSize_ = keepsSize_;
    copyProperties(this, copy, withTouch);
    copy->setOpacity(opacity());
    copy->setColor(color());
    // Read from the inner picture, as setBlendFunc() doesn't pass the mode to the view itself.
    copy->setBlendFunc(picture_->blendFunc());
    cloneSubNodes(this, copy, withTouch, cloneOthers);
    return copy;
}
