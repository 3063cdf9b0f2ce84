/*
 * Brings a logged-in player onto the chapter map, either by loading a save or by letting a new
 * player choose looks and creating one. Both ways meet in startGame, which reads the save and
 * starts the services that depend on a running game; the map is pushed only when it returns true.
 * A reply that took too long, or over which the day may have turned, isn't used: the save is
 * fetched again. m_newPlayerLayer is set while the choice of looks is open, and failSave uses it
 * to decide whether to offer that choice again.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/Loading.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/title/DefaultAvatarDialog.h"
#include "Classes/game/scene/title/Homepage.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/net/StoredAccounts.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/phone/SocialManager.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "engine/core/Clock.h"
#include "engine/data/Json.h"
#include "engine/nodes/RenderTarget.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

constexpr char FirstMap[] = "game/scene/level/chapter1/mainmap_001.png";
constexpr int NewPlayerZ = 200;
// The server's answer when there is a save already. showSkinDialog also puts it in place of a
// success that came too late, so both cases go through getSave.
constexpr int SaveExists = 1;
constexpr float WhileDayTurns = 1;

// What the analytics want to know at every start of the game.
void trackArrival(const std::vector<BrightmereEvent>& creation)
{
    // Sent in one call, in the order currency, creation, login, map.
    std::vector<BrightmereEvent> events{BrightmereHelper::genCurrencyEvent()};
    events.insert(events.end(), creation.begin(), creation.end());
    events.push_back(BrightmereHelper::genLoginEvent(0, true));
    events.push_back(BrightmereEvent("enterMap"));
    BrightmereHelper::trackEvent(events);
    BrightmereHelper::s_loginTime = ScheduleManager::getServerTime();
}

// The picture drawn anew at another size.
Sprite* redrawn(Sprite* picture, float scale)
{
    const Size size = picture->contentSize() * scale;
    auto* target = engine::create<RenderTarget>(static_cast<int>(size.width), static_cast<int>(size.height));
    // Without a target the picture comes back as it was, so the caller has a sprite to show in
    // either case.
    if (!target) return picture;
    picture->setScale(scale);
    // The target has the scaled size, so centring the scaled picture fills it exactly.
    picture->setPosition(size.width / 2, size.height / 2);
    target->begin();
    target->drawNode(picture);
    target->end();
    auto* result = engine::create<Sprite>(target->texture());
    // The target's texture has its rows the other way up, so the sprite is flipped to stand
    // upright.
    result->setFlippedY(true);
    return result;
}

// Out of focus: halved and doubled again and again, each time with a mean of what lies side by side.
Sprite* blurred(Sprite* picture)
{
    // Five halvings and three doublings leave a quarter of the size, and the scale of 4 below
    // makes up for it. A width of 1024 goes down to 32, up to 256 and is shown at 1024 again. If
    // this list changes, the last scale has to change with it.
    for (const float scale : {0.5f, 0.5f, 0.5f, 0.5f, 0.5f, 2.f, 2.f, 2.f}) picture = redrawn(picture, scale);
    picture->setScale(4);
    return picture;
}

} // namespace

// --- a new player ---

void Homepage::showUserInfoInitScene()
{
    closeAccountDialog();
    // There is one pointer for the backdrop, so an earlier one has to go before it is overwritten.
    leaveUserInfoInitScene();

    // The first map, out of focus. A tap on it brings back the choice.
    auto* backdrop = engine::create<QzLayer>();
    backdrop->setContentSize(m_visibleSize);
    backdrop->setCustomizeTouchRect({{}, m_visibleSize}, true);
    backdrop->noClickMoveEffect();
    // Keeps taps from reaching the title's buttons, which lie underneath.
    backdrop->setTouchSwallowsTouches(true);
    backdrop->setOnClick([this](Node*, QzTouchEvent&) { showSkinDialog(); });
    const auto hideTitle = [this] {
        if (m_sceneJson) m_sceneJson->setVisible(false);
    };
    if (auto* map = engine::create<Sprite>(FirstMap)) {
        Sprite* picture = blurred(map);
        picture->setPosition(m_visibleSize.width / 2, m_visibleSize.height / 2);
        picture->setOpacity(0);
        // The title is hidden after the fade, so that it stays visible behind the picture while
        // that comes in.
        picture->runAction(act::sequence({act::fadeIn(0.3f), act::call(hideTitle)}));
        backdrop->addChild(picture);
    } else {
        // With no picture there is no fade to wait for.
        hideTitle();
    }
    addChild(backdrop, NewPlayerZ);
    m_newPlayerLayer = backdrop;

    showSkinDialog();
    AudioHelper::getInstance()->playGameBgMusic("BG:001_1");
}

// Back to the title, when the session ends before there is a save.
void Homepage::leaveUserInfoInitScene()
{
    // getSeverReq and showUserInfoInitScene call this whether or not a choice is open, so it must
    // do nothing without a backdrop.
    if (!m_newPlayerLayer) return;
    m_newPlayerLayer->removeFromParent();
    m_newPlayerLayer = nullptr;
    if (m_skinDialog) m_skinDialog->closeDialog();
    if (m_sceneJson) m_sceneJson->setVisible(true);
    // Read anew from what is stored, because the login that led here may have stored another
    // account than the one the title started with.
    m_loginStatus = storedLoginStatus();
}

void Homepage::showSkinDialog()
{
    // m_looks holds the last choice, so a dialog opened again after a failure starts from it.
    TipDialog* dialog = createDefaultAvatarDialog(m_looks, this, [this](const Looks& looks) {
        m_looks = looks;
        showCoverLayer(true);
        const auto onReply = [this, asked = Clock::uptime()](int code, const Json* data) {
            // The save has been created, but the reply may belong to yesterday; as SaveExists it
            // makes onInitSaveCallback load a fresh one. Failures keep their own code.
            onInitSaveCallback(code == ReplyCode::Success && isOutdated(asked) ? SaveExists : code, data);
        };
        NetworkDataHelper::initSave("", looks.skin, looks.makeup, looks.hair, looks.dress, whileShown(onReply));
        BrightmereHelper::trackSingleEvent("adjustRole", {"1", "1", looks.makeup, looks.skin, looks.hair, looks.dress});
    });
    if (!dialog) return;
    m_skinDialog = dialog;
    dialog->show(this);
    BrightmereHelper::trackSingleEvent("adjustRole", {"1", "1"});
}

void Homepage::onInitSaveCallback(int code, const Json* data)
{
    hideCoverLayer();
    if (code == SaveExists) return getSave();
    if (code != ReplyCode::Success) return failSave(texts::DidNotWork, GameErrorCode::CreateSave, code);
    // On false startGame has already told the player and offered the choice again, so nothing may
    // be added here.
    if (!startGame(data, GameErrorCode::CreateSave)) return;
    SceneManager::getInstance()->pushScene(GameNumber::ChapterMap,
                                           ChapterMapCommand::create(ChapterMapCommand::Visit, 1, 0));
    SceneManager::getInstance()->showTopEntryScene(true);
    // How often each skin was tried; the present dialog doesn't count that.
    trackArrival({BrightmereEvent("createRole", {GameManager::getInstance()->playerData.getSkin(), "0", "0", "0"})});
}

// True if the wait was longer than allowed or if the day may have turned meanwhile. The server
// time now, less the wait, is the moment of asking: at 1000 after a wait of 5, the day is checked
// from 995 on.
bool Homepage::isOutdated(int64_t asked, int longest)
{
    const int64_t waited = Clock::uptime() - asked;
    return waited > longest ||
           ScheduleManager::mayDayHaveTurnedSince(static_cast<int>(ScheduleManager::getServerTime() - waited));
}

// --- a player who comes back ---

void Homepage::getSave(int longest)
{
    // Needed for the repeated call too, and after onInitSaveCallback, which has just lowered the
    // cover.
    showCoverLayer(true);
    // A late reply is dropped and the limit doubled, say from 10 to 20 to 40, so a line that is
    // slow but steady gets through in the end. The check for a new day isn't loosened by this. A
    // reply without data isn't asked for again here but goes to onGetSaveCallback.
    NetworkDataHelper::getSave(whileShown([this, longest, asked = Clock::uptime()](int code, const Json* data) {
        // It may also have been a slow line, which would need as long again.
        if (data && isOutdated(asked, longest))
            return runActionDelay(WhileDayTurns, [this, longest] { getSave(2 * longest); });
        onGetSaveCallback(code, data);
    }));
}

void Homepage::onGetSaveCallback(int code, const Json* data)
{
    hideCoverLayer();
    // Both 0 and 1 bring a save that can be read; anything else is a failure.
    if (code != 0 && code != 1) return failSave(texts::DidNotWork, GameErrorCode::LoadSave, code);
    if (!startGame(data, GameErrorCode::LoadSave)) return;
    // Asked after startGame, once the save has been read.
    const bool hasTasks = FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::Tasks);
    const int arrival = hasTasks ? ChapterMapCommand::Login : ChapterMapCommand::Visit;
    const int last = DataManager::getInstance()->getLastChapterEntered(); // an event may be over
    // Falls back to chapter 1 if the last chapter can't be entered any more.
    const int chapter = ChapterConfigHelper::isChapterAccessible(last) ? last : 1;
    SceneManager::getInstance()->pushScene(GameNumber::ChapterMap, ChapterMapCommand::create(arrival, chapter, 0));
    SceneManager::getInstance()->showTopEntryScene(true);
    trackArrival({});
}

// The title still has its buttons; a new player is asked for the look once more.
void Homepage::failSave(const char* textId, GameErrorCode error, int code)
{
    showTextTipByErrorCode(TextHelper::translateEntryById(textId), error, code);
    if (m_newPlayerLayer) showSkinDialog();
}

// False, and the player is told, for a save that can't be read.
bool Homepage::startGame(const Json* data, GameErrorCode error)
{
    closeAccountDialog();
    // Everything below relies on a save that has been read, so a failure leaves before any service
    // starts.
    if (!NetworkDataHelper::parseSaveInHttpResponse(data->find("save"))) {
        // The request itself succeeded, so there is no error code from the server to show and
        // Failed stands in for it.
        failSave("400004", error, ReplyCode::Failed);
        return false;
    }
    ScheduleManager::getInstance()->startBackgroundUpdate();
    IapManager::getInstance()->start();
    std::string account, info;
    DataManager::getInstance()->getFormalUserAccountInfo(SocialAccount, account, info);
    // Friends are refreshed only for players with a stored social account.
    if (!account.empty()) SocialManager::getInstance()->refreshesFriends = true;
    return true;
}
