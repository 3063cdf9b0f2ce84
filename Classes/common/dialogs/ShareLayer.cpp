/*
 * Draws a node into a picture, shows it over the screen and offers to share or save it.
 * showSnapshot() captures, showTexture() displays, and after a pause showShareMenu() slides the
 * menu in. A tap beside the menu or the back key leads through hideShareMenu() to close(), which
 * hides the page and tells the owner. Sharing and saving don't use the sprite on the page but ask
 * QzUtils for its last screenshot.
 */
#include "Classes/common/dialogs/ShareLayer.h"

#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "engine/graphics/View.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/ZvToolbar.h"

namespace {

constexpr int BackgroundZ = 500, PictureZ = 1000, MenuZ = 1500;
constexpr float MenuDelay = 0.5f, SlideTime = 0.2f, LogoScale = 0.4f, LogoMargin = 12;
constexpr int StoragePermission = 4;
constexpr int64_t BetweenTaps = 2000;

Vec2 middle() { return {View::get().windowSize().width / 2, View::get().windowSize().height / 2}; }

} // namespace

ShareLayer::ShareLayer() = default;
ShareLayer::~ShareLayer() = default;

ShareLayer* ShareLayer::create(const std::string& background) { return engine::create<ShareLayer>(background); }

bool ShareLayer::init(const std::string& background)
{
    layout_ = QzLayerJson::create("game/json/UI/System/share/share.json");
    if (!layout_) return false;
    layout_->useAnchor(0.5f, 0.5f);
    layout_->setPosition(middle());
    addChild(layout_, MenuZ);
    setBgSprite(background);
    adaptOnResolution();
    showLayoutTexts();

    onTap("share_facebook", [this] { sharePicture(); });
    onTap("share_camera", [this] { keepPicture(); });
    for (const std::string icon : {"share_facebook", "share_camera"})
        takeTapsOn(need<Node>(icon + "_label"), need<QzSprite>(icon));
    // Leaves only while the menu rests. hideShareMenu() moves it by its height from wherever it
    // is, so a tap during the slide would put it in the wrong place, and a second one would run
    // close() twice.
    const auto leave = [this] {
        if (menuRests_) hideShareMenu();
    };
    layout_->setCustomizeTouchRect({{}, View::get().visibleSize()}, false);
    layout_->setTouchSwallowsTouches(true);
    layout_->noClickMoveEffect();
    // The layout takes touches on the whole visible screen, so the menu's own area has to be told
    // apart here.
    layout_->setOnClick([this, leave](Node*, QzTouchEvent& event) {
        if (!need<QzLayer>("share_layer")->containsTouchLocation(event.touch)) leave();
    });
    addChild(ZvToolbar::createBackKey(leave));
    return true;
}

void ShareLayer::adaptOnResolution()
{
    QzLayer* menu = need<QzLayer>("share_layer");
    const float below = roomBeyondDesign().height / 2;
    // The slide in showShareMenu() covers just the menu's height, so the rest of the way stays as
    // an offset. With 200 of extra height, a menu 150 high and placed at 0 hides at -250 and comes
    // to rest at -100.
    hiddenPlace_ = menu->position() - Vec2{0, below + menu->contentSize().height};
    menu->setPosition(hiddenPlace_);
}

void ShareLayer::setBgSprite(const std::string& file)
{
    // showSnapshot() uses the background up and empties background_, so each picture that needs
    // one takes a new call, even with the same file.
    if (background_ && background_->getSpriteFileName() == file) return;
    if (background_) background_->removeFromParent();
    background_ = file.empty() ? nullptr : QzSprite::create(file);
    if (!background_) return;
    background_->setPosition(middle());
    addChild(background_, BackgroundZ);
}

// --- the picture ---

// Background and logo belong to the node just as long as it takes to draw it.
void ShareLayer::showSnapshot(Node* node, const Rect& rect, bool withLogo, bool inFrameSize)
{
    // This reference keeps the sprite alive while it changes parents and until it is taken off the
    // node again.
    const Ref<QzSprite> background = std::exchange(background_, nullptr);
    if (background) {
        background->moveTo(node, -1);
        background->setPositionWorld(middle());
    }
    Ref<QzSprite> logo = withLogo ? QzSprite::create("game/ui/system/login/title.png") : nullptr;
    if (logo) {
        // Right above the menu, beside the legs of a figure and not across her skirt.
        const Size size = logo->contentSize() * LogoScale;
        const float left = roomBeyondDesign().width / 2;
        logo->setScale(LogoScale);
        logo->setAnchor(1, 1);
        node->addChild(logo, 10000);
        // The anchor is the upper right corner. A logo that measures 200 by 80 after scaling, over
        // a menu 150 high, gets its corner at 12 + 80 + 150 = 242 and so ends 12 above the menu.
        logo->setPosition(node->toNode(
            {left + size.width, LogoMargin + size.height + need<QzLayer>("share_layer")->contentSize().height}));
    }
    Texture* texture = QzUtils::captureScreen(node, rect, inFrameSize);
    if (background) background->removeFromParent();
    if (logo) logo->removeFromParent();
    if (!texture) return runActionDelay(0, [this] { close(); });
    showTexture(texture);
    runActionDelay(MenuDelay, [this] { showShareMenu(); });
}

void ShareLayer::showTexture(Texture* texture)
{
    if (picture_) picture_->removeFromParent();
    picture_ = QzSprite::createWithTexture(texture);
    picture_->setPosition(middle());
    addChild(picture_, PictureZ);
    // close() only hides the page, so a further picture has to bring it back.
    setVisible(true);
}

// --- the menu ---

void ShareLayer::showShareMenu()
{
    menuRests_ = false;
    initShareBonus();
    QzLayer* menu = need<QzLayer>("share_layer");
    // The slide is relative: it ends in the right place only if it starts from here.
    menu->setPosition(hiddenPlace_);
    menu->setVisible(true);
    menu->runAction(act::sequence(
        {act::moveBy(SlideTime, {0, menu->contentSize().height}), act::call([this] { menuRests_ = true; })}));
}

void ShareLayer::hideShareMenu()
{
    menuRests_ = false;
    QzLayer* menu = need<QzLayer>("share_layer");
    menu->runAction(
        act::sequence({act::moveBy(SlideTime, {0, -menu->contentSize().height}), act::call([this] { close(); })}));
}

// The page stays with its parent. What becomes of it is up to the owner's callback, which finds it
// hidden already.
void ShareLayer::close()
{
    setVisible(false);
    if (onClosed_) onClosed_();
}

void ShareLayer::initShareBonus()
{
    QzLayer* place = need<QzLayer>("share_bonus_label");
    auto* label = place->userObjectAs<Label>();
    if (!label) label = UILabelHelper::createLabel(place);
    PBase::showShareBonus(need<QzSprite>("share_bonus_icon"), label);
}

void ShareLayer::sharePicture()
{
    // Each button has a key of its own, so saving right after sharing isn't held back. A tap that
    // comes too soon makes no sound either.
    if (!QzUtils::canClick("share_fb", BetweenTaps)) return;
    playButtonEffect();
    const std::string file = QzUtils::saveLastScreenShot(true);
    if (!file.empty()) QzUtils::sharePhoto(file, TextHelper::translateEntryById("2009"));
}

void ShareLayer::keepPicture()
{
    if (!QzUtils::canClick("save_photos", BetweenTaps)) return;
    playButtonEffect();
    QzUtils::saveLastScreenShotToSystemAlbum("Wardrobia", true);
}

// --- on stage ---

void ShareLayer::onEnter()
{
    QzLayer::onEnter();
    listen("zvAndroidPermissionNotif", [](Event& event) {
        const auto granted = QzUtils::str2Permission(event.valueOr(std::string()));
        if (std::ranges::find(granted, AndroidPermission(StoragePermission)) == granted.end())
            QzUtils::showMessage("Please Grant the Permission to Enable the Save Functionality.");
    });
}

void ShareLayer::onLeave()
{
    QzLayer::onLeave();
    dropCallbacks();
}
