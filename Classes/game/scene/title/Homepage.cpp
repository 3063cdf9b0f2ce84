/*
 * Runs the title page: its layout, its moving pictures and the events of updates, permissions and
 * logins. There are two ways in. init() loads the layout, and on entry the logo is animated and
 * getSeverReq() is called; createAsInfoInit() loads none, and on entry the user info is shown
 * instead. The member m_sceneJson tells the two apart. Buttons get their handlers while the layout
 * is loaded, but most stay hidden until a later step shows them.
 */
#include "Classes/game/scene/title/Homepage.h"

#include "Classes/common/Common.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/phone/SDKManager.h"
#include "Classes/game/util/state/GameConfig.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "config/Settings.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "engine/data/Files.h"
#include "engine/text/Label.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

constexpr int ServerStyle = 2016;
// The pictures are numbered from 01 to 08. The path puts a "0" before the number, which fits up to
// nine of them.
constexpr int Backgrounds = 8;
constexpr float BackgroundTime = 10, FadeTime = 1;

enum AndroidAction { WriteMail = 2, MailDetails = 18 };

// The first one may be any, and no two in a row are the same.
int nextBackground()
{
    // No picture has the number -1, so the first pass of the loop always draws. At least two
    // pictures are needed, or the loop would never end after the first call.
    static int last = -1;
    int next = last;
    while (next == last) next = QzUtils::randomInt(Backgrounds);
    return last = next;
}

} // namespace

PBase* createHomepage(SceneEnterCommand*) { return engine::create<Homepage>(); }

Homepage::Homepage() = default;
Homepage::~Homepage() = default;

bool Homepage::init()
{
    if (!PBase::init()) return false;
    m_loginStatus = storedLoginStatus();
    // The folder goes before the layout is loaded, so that the layout can't come from it.
    Files::get().removeFolder(Files::get().writablePath() + "upgrade/initres/");
    Files::get().purgeCachedPaths(); // they may lead there
    initSceneJson("initres/homepage.json");
    if (!m_sceneJson) return false;
    // Needs the layout, whose z-order decides where the label lies.
    nameServer("Init Server : [%s]", GameConfig::getInstance()->getServerUrl(), {180, 50});
    schedule(
        "updateAni", [this](float) { changeBackground(); }, BackgroundTime);
    // The schedule makes its first change only after 10 seconds, so the first picture is set here.
    showNextBackground();
    return true;
}

Homepage* Homepage::createAsInfoInit()
{
    // The Ref owns the page until it is handed over, so a page whose init fails is released here.
    auto title = Ref<Homepage>::adopt(new Homepage);
    return title->initAsInfoInit() ? title.handOver() : nullptr;
}

bool Homepage::initAsInfoInit() { return PBase::init(); }

Scene* Homepage::createInfoInitScene()
{
    Scene* scene = engine::create<Scene>();
    // The scene is returned even when the page can't be made, and is then empty.
    if (Homepage* title = createAsInfoInit()) scene->addChild(title, 0, SceneTag);
    return scene;
}

// --- layout ---

void Homepage::initSceneJson(const std::string& path)
{
    PBase::initSceneJson(path);
    // The base class may fail to load the layout. init() tests the same member afterwards and
    // gives up.
    if (!m_sceneJson) return;
    adaptOnResolution();
    showLayoutTexts();

    onButton("play_btn", withSound([this] { onPlayButtonClick(); }));
    onButton("fb_signin_btn", withSound([this] { onFacebookButtonClick(); }));
    onButton("already_account", withSound([this] { showUserLoginDialog(); }));
    onButton("repair_btn", withSound([this] { onClearClick(); }));
    onButton("support_btn", withSound(sendSupportMail));
    onButton("privacy_policy_btn", withSound([] { QzUtils::openURL(settings().addresses.privacyPolicy); }));
    // These two buttons may be absent from a layout, so they are looked up first.
    if (m_sceneJson->getSubSprite("delete_btn"))
        onButton("delete_btn", withSound([] { SDKManager::openContactUsURL(); }));
    if (m_sceneJson->getSubSprite("logout_btn")) onButton("logout_btn", withSound([this] { askForLogout(); }));

    // All of these start hidden, with their handlers in place. "support_btn" isn't among them and
    // stays as the layout has it.
    for (const char* name : {"play_btn", "fb_signin_btn", "already_account", "repair_btn", "start_label", "delete_btn",
                             "logout_btn", "privacy_policy_btn", "version_update_layer"})
        setButtonVisible(name, false);
}

void Homepage::setButtonVisible(const std::string& name, bool visible)
{
    // A name that the layout lacks is ignored, as is a call without a layout.
    if (Node* node = m_sceneJson ? m_sceneJson->getSubNode(name) : nullptr) node->setVisible(visible);
}

// Nearly everything lies on "content_layer", which stands on the lower edge. What shall not move with it moves back.
void Homepage::adaptOnResolution()
{
    // Say the screen is 200 higher and 40 wider than the design, with margins of 50 at the top and
    // 30 at the bottom. Then above is 100, beside 20, down 70 and toTop 120. The content layer
    // sinks by 70, and the backgrounds on it rise by 70 and so stay in place. The corner buttons
    // rise by 120 - 70 = 50 in the end, which is the 100 of room above less the top margin.
    const float above = roomBeyondDesign().height / 2, beside = roomBeyondDesign().width / 2;
    const float down = above - m_marginBottom, toTop = 2 * above - m_marginTop - m_marginBottom;
    const auto move = [this](std::initializer_list<const char*> names, float x, float y) {
        for (const char* name : names)
            if (Node* node = m_sceneJson->getSubNode(name)) shift(node, {x, y});
    };
    move({"top_blackbg"}, 0, above);
    move({"buttom_blackbg"}, 0, -above);
    move({"content_layer"}, 0, -down);
    move({"bg", "bg_people", "download_bg", "title_logo"}, 0, down);
    move({"repair_btn", "support_btn", "logout_btn", "delete_btn"}, beside, toTop);
    move({"version_label", "privacy_policy_btn"}, -beside, toTop);
}

// Developers see which server they talk to; players of a released one don't.
void Homepage::nameServer(const std::string& format, const std::string& address, Vec2 position)
{
    const auto& released = settings().addresses.releasedServers;
    if (std::ranges::find(released, address) != released.end()) return;
    // The format also serves as the name of the label. A second call with the same format replaces
    // the first label, while another format gets one of its own.
    if (Node* former = childByName(format)) former->removeFromParent();
    std::string text = format;
    TextHelper::replacePattern(text, "%s", address);
    Label* label = UILabelHelper::createLabelWithConfig(text, ServerStyle);
    label->setName(format);
    label->setAnchor(0, 0);
    label->setPosition(m_visibleOrigin + position);
    addChild(label, m_sceneJson->zOrder() + 1);
}

// --- on stage ---

void Homepage::playGameBgMusic() { AudioHelper::getInstance()->playGameBgMusic("BG:homepage"); }

void Homepage::defEnterEvent()
{
    PBase::defEnterEvent();
    listen("QzVersionManager", [this](Event& event) {
        // An event that carries no UpdateInfo is ignored.
        if (const auto* info = event.get<const UpdateInfo>()) onGameUpdateEvent(*info);
    });
    listen("zvAndroidPermissionNotif", [this](Event&) {
        // The answer counts only while this page waits for the storage permission.
        if (m_asksForStorage) checkStorage();
    });
    // The login events may answer a request from elsewhere, so the handlers that test
    // hasAskedSocialNetwork() act only if this page has asked. A failure shows a message, while a
    // cancelled login just lifts the cover.
    listen("99FacebookAuthSuccess", [this](Event&) {
        if (hasAskedSocialNetwork()) onFacebookAuthSuccess();
    });
    listen("99FacebookAuthFail", [this](Event&) {
        if (!hasAskedSocialNetwork()) return;
        tell("1527");
        hideCoverLayer();
    });
    listen("99FacebookCancel", [this](Event&) {
        if (hasAskedSocialNetwork()) hideCoverLayer();
    });
    listen("EVENT_LOGIN_SUCCESS", [this](Event&) {
        if (hasAskedSocialNetwork()) onSDKLoginSuccess();
    });
    listen("EVENT_LOGIN_FAILED", [this](Event&) { showDefaultForSDKLogin(); });
}

void Homepage::onEntered()
{
    PBase::onEntered();
    // Without a layout there is no logo to animate, so this path ends here.
    if (!m_sceneJson) return showUserInfoInitScene();
    playEntrance();
    getSeverReq();
}

void Homepage::onLeave()
{
    PBase::onLeave();
    // Keeps the version manager from calling a page that has left the stage.
    VersionManager::getInstance()->removeListener();
}

// The name of the game floats down and stays in motion.
void Homepage::playEntrance()
{
    Node* logo = need<QzSprite>("title_logo");
    // Read after the layout has been adapted, so the logo lands in its shifted place.
    const Vec2 place = logo->position();
    logo->setOpacity(0);
    logo->setPosition(place + Vec2{0, 60});
    logo->runAction(act::fadeIn(0.8f));
    // Each round goes 10 down and 10 up in 2.4 seconds each. The two cancel out, so the logo
    // doesn't wander however long it runs.
    const auto drift = [](float by) { return act::ease(act::moveBy(2.4f, {0, by}), Easing::SineInOut); };
    logo->runAction(act::sequence({act::ease(act::moveTo(1, place), Easing::SineOut),
                                   act::repeatForever(act::sequence({drift(-10), drift(10)}))}));
}

// --- the pictures behind the loading bar ---

void Homepage::showNextBackground()
{
    const std::string picture = "initres/bg/0" + std::to_string(nextBackground() + 1) + ".png";
    need<QzSprite>("download_bg")->loadSpriteTexture(picture);
}

// Through black.
void Homepage::changeBackground()
{
    // Twice the visible size and moved back by half of it, so that it covers the screen even if
    // its parent is somewhat shifted. For 640 x 1136 it is 1280 x 2272 and starts at -320, -568.
    auto* black = engine::create<ColorLayer>(Color4{0, 0, 0, 0}, m_visibleSize * 2);
    black->setPosition(-m_visibleSize.width / 2, -m_visibleSize.height / 2);
    need<QzLayer>("download_layer")->addChild(black, 1000);
    // The picture is changed after one second, when the black is opaque, so the switch isn't seen.
    // The cover is gone after two seconds, well before the next change at 10.
    black->runAction(act::sequence({act::fadeTo(FadeTime, 255), act::call([this] { showNextBackground(); }),
                                    act::fadeOut(FadeTime), act::removeSelf()}));
}

// --- what all stretches of the way use ---

PopupDialog* Homepage::showPopup(int popupId, std::function<void(TipDialog*)> first,
                                 std::function<void(TipDialog*)> second, ShowClose close)
{
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(popupId, this, std::move(first), std::move(second));
    // Null is passed on, so callers that keep the popup have to test for it.
    if (!popup) return nullptr;
    popup->need<QzSprite>("title_close")->setVisible(close == ShowClose::Yes);
    popup->show(this);
    return popup;
}

void Homepage::showRetry(std::function<void()> retry) { CommonGameDialog::showNetRetryDialog(this, std::move(retry)); }

// A mail in the phone's own application, which says who writes.
void Homepage::sendSupportMail()
{
    const CommonTemplate* address = CommonTemplate::find("Google:EMAIL_FEEDBACK");
    // All parts travel in one string: the address and the phone's details, then "|", then the text
    // with the device id at its end. If the address isn't configured, that part is empty and the
    // mail is still opened.
    QzUtils::callaction_void(WriteMail, (address ? address->Value : "") + QzUtils::callaction_retstr(MailDetails) +
                                            '|' + TextHelper::translateEntryById("1963") + "\n\n\n" +
                                            TextHelper::translateEntryById("1964") + QzUtils::getDeviceId());
}
