/*
 * Builds the menu over a chapter map out of one JSON layout, fits it to the screen and keeps its
 * top bar current. init loads the layout first, because the later steps look their nodes up in it
 * by name, and moves the bars to the screen's edges before the buttons are set up. onEnter then
 * starts the listeners and four timers that keep amounts, marks and side buttons fresh, and
 * onLeave ends them. The amounts stand still while holdsCurrencies_ is set, and level_ remembers
 * the level last written.
 */
#include "Classes/game/scene/map/ChapterMapMenu.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/rating/Experience.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/ExpConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "engine/animation/Action.h"
#include "engine/core/Events.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr char Layout[] = "game/json/UI/System/level/level_main_menu.json";
constexpr float SlideTime = 0.3f;
constexpr int CountLabelTag = 4848, FewStamina = 10, SparkleZ = 2000;

} // namespace

bool ChapterMapMenu::init(ChapterMap* map)
{
    map_ = map;
    useAnchor(0.5f, 0.5f);
    layout_ = QzLayerJson::create(Layout);
    if (!layout_) return false;
    layout_->useAnchor(0.5f, 0.5f);
    layout_->setPosition(contentSize().width / 2, contentSize().height / 2);
    addChild(layout_);
    // The nodes are moved by an offset from where they stand, so this must run just once. It has
    // to come before initKTPlayButton and initFeatures, which save positions to return to, and
    // before the bottom bar is divided by its width.
    adaptOnResolution();
    initTopBar();
    initLeftSideButtons(sideButtons());
    initRandomBoxBtn();
    initDownloadBtn();
    initFeatures();
    initGetFreeLayer();
    initKTPlayButton();
    setActivityIcon();
    onTap("bonus_bg", [this] {
        BrightmereHelper::trackSingleEvent("mainButton", {"26"});
        map_->showChapterChooseDialog();
    });
    write("bonus_label", ChapterConfigHelper::getChapterName(map_->getChapterId()));
    showLayoutTexts();
    return true;
}

void ChapterMapMenu::adaptOnResolution()
{
    // The layout sits in the middle, so half of the extra room lies on either side. On a screen
    // 200 units wider than the design, wider is 100.
    const float higher = roomBeyondDesign().height / 2, wider = roomBeyondDesign().width / 2;
    const auto move = [this](const char* name, float x, float y) { shift(need<Node>(name), {x, y}); };
    move("top_shadow", 0, higher);
    move("top_layer", 0, higher - map_->marginTop());
    move("left_side_layer", -wider, higher - map_->marginTop());
    move("right_side_menu", wider, higher - map_->marginTop());
    // Minus higher carries these down to the lower edge, and the map's margin lifts them back up
    // by its own amount.
    for (const char* name : {"bonus_layer", "difficulty_menu", "bottom_menu_rect", "bottom_bg"})
        move(name, 0, map_->marginBottom() - higher);
    // The frame goes left by the room of one side and grows by that of both. initBottomMenu later
    // shares out this width among its entries.
    move("bottom_menu_rect", -wider, 0);
    auto* bar = need<QzLayer>("bottom_menu_rect");
    bar->setContentSize({bar->contentSize().width + 2 * wider, bar->contentSize().height});
    move("randombox_layer", wider, map_->marginBottom() - higher);
    move("avatar_layer", -wider, 0);
    // These move only sideways here. difficulty_menu has had its vertical shift in the loop above,
    // and the two add up.
    for (const char* name :
         {"stamina_layer", "gold_layer", "diamond_layer", "mail_layer", "getfree_layer", "difficulty_menu"})
        move(name, wider, 0);
}

// Each currency leads to the store that sells it.
void ChapterMapMenu::initTopBar()
{
    initAvatar();
    refreshCurrencies();
    initSparkles();
    const auto wire = [this](const std::string& currency, std::function<void()> buy) {
        onTap(currency + "_add", buy);
        onTap(currency + "_layer", buy)->noClickMoveEffect();
    };
    wire("stamina", [this] { map_->onBuyStaminaButtonClick(); });
    wire("gold", [this] { map_->onBuyGoldButtonClick(); });
    wire("diamond", [this] { map_->onBuyDiamondButtonClick(); });
}

void ChapterMapMenu::initAvatar()
{
    const PlayerData& player = GameManager::getInstance()->playerData;
    auto* place = need<QzSprite>("avatar_bg");
    // The picture from the layout only marks the place: it is hidden, but its position, parent and
    // depth are still read for the portrait and the particles.
    place->setVisible(false);
    CircleAvatar* avatar = CircleAvatar::create(player.getClothesSet(), player.frameId, true, true);
    avatar->useAnchor(0.5f, 0.5f);
    avatar->setPosition(place->position());
    // The portrait is fitted by its width alone: one 264 wide is scaled by 0.5, and its height
    // follows.
    avatar->setScale(132 / avatar->contentSize().width);
    place->parent()->addChild(avatar, place->zOrder() - 1); // below her name and level
    // The first new name is for free.
    need<QzSprite>("rename_pen")->setVisible(GameManager::getInstance()->summaryData.nicknameEditCount <= 0);
    avatar->setName("avatar");
    avatar->noClickMoveEffect();
    avatar->setOnClick([this](Node*, QzTouchEvent&) {
        BrightmereHelper::trackSingleEvent("mainButton", {"22"});
        playButtonEffect();
        map_->openScene(GameNumber::GameSettings);
    });

    need<Node>("avatar_name_bg")->setVisible(!player.name.empty());
    if (!player.name.empty()) write("avatar_name", player.name);
    setPlayerLevelLabelView();
    map_->playParticle("particles/common002.plist", place->parent(), place->position(), SparkleZ);
}

// Each icon glitters from time to time, one after the other.
void ChapterMapMenu::initSparkles()
{
    constexpr float pause = 6, between = 2;
    // The delays handed on are 0, 2 and 4 for stamina, gold and diamonds. The pause is the same
    // for all three, so they stay out of step.
    float delay = 0;
    for (const char* currency : {"stamina", "gold", "diamond"}) {
        auto* layer = need<QzLayer>(std::string(currency) + "_layer");
        const auto* icon = need<QzSprite>(std::string(currency) + "_icon");
        map_->repeatPlayParticle("particles/common001.plist", layer, icon->position(), delay, pause, SparkleZ);
        delay += between;
    }
}

void ChapterMapMenu::setPlayerLevelLabelView()
{
    level_ = owned(ItemId::PlayerLevel);
    write("avatar_level", std::to_string(level_));
}

void ChapterMapMenu::holdCurrencies(bool areHeld)
{
    // The flag is set before the refresh: a hold makes the refresh return at once, a release lets
    // it catch up with what changed meanwhile.
    holdsCurrencies_ = areHeld;
    refreshCurrencies();
}

void ChapterMapMenu::refreshCurrencies()
{
    if (holdsCurrencies_) return;
    updateStamina();
    PBase::initGoldDisplay(need<QzLayer>("gold_layer"));
    PBase::initDiamondDisplay(need<QzLayer>("diamond_layer"));
}

void ChapterMapMenu::updateStamina()
{
    // The timer calls this method directly, past the check in refreshCurrencies, so the hold has
    // to be tested here too.
    if (holdsCurrencies_) return;
    auto* layer = need<QzLayer>("stamina_layer");
    const int stamina = owned(ItemId::Stamina);
    auto* label = dynamic_cast<Label*>(layer->childByTag(CountLabelTag));
    // The countdown needs a label to write on. Without one, or with ten points or more, the common
    // display is used.
    if (stamina >= FewStamina || !label) return PBase::initStaminaDisplay(layer);
    const int gone = ScheduleManager::getServerTime() - ScheduleManager::getInstance()->staminaTime();
    const int left = ScheduleManager::StaminaPeriod - gone;
    // gone is negative when the server's time lies before the stored one, and left is negative
    // once the period is over. In both cases the old text stays rather than showing a senseless
    // time.
    if (left < 0 || gone < 0) return;
    char text[32];
    // With 4 points and 245 seconds left this gives "4 (04:05)".
    std::snprintf(text, sizeof text, "%d (%02d:%02d)", stamina, left / 60, left % 60);
    label->setText(text);
}

// --- on stage ---

void ChapterMapMenu::onEnter()
{
    QzLayer::onEnter();
    listen("EVENT_ZIP_DOWNLOAD", [this](Event&) { refreshDownloadBtn(); });
    listen("EVENT_RANDOM_BOX_REFRESH", [this](Event&) { refreshRandomBoxBtn(); });
    listen("EVENT_LEVLE_UP", [this](Event&) { setPlayerLevelLabelView(); });
    listen("EVENT_LATE_ANSWER", [this](Event&) {
        // The old level must be read first, as the next call overwrites level_. Going from 7 to 8
        // congratulates her with the total for 7; an unchanged level only rewrites the label.
        const int before = level_;
        setPlayerLevelLabelView();
        if (level_ > before) Experience::congratulate(map_, ExpConfigHelper::totalExpToLastLevel(before));
    });
    for (const char* event : {"EVENT_NEW_MAIL_NOTIFY", "99Recipe", "99ReqFriendUpdate", "LookBookNotify", "99Outfit",
                              "99DailyUpdate", "99HourlyUpdate", "EVENT_DAILYTASK_CLAIMED", "EVENT_LATE_ANSWER"})
        listen(event, [this](Event&) { refreshMarks(); });
    refreshMarks(); // a poll may have been answered since the menu was built
    for (const char* event : {"EVENT_GETLIMITTASKREWARD", "EVENT_FIRST_CHARGE_REFRESH", "EVENT_REFRESHDAILYGOAL"})
        listen(event, [this](Event&) { refreshSideButtons(); });
    schedule(
        "refreshSideButtons", [this](float) { refreshSideButtons(); }, 1);
    // Called once by hand so that the bubbles need not wait for the first tick of the five-second
    // timer.
    onGetFreeUpdate();
    schedule(
        "onGetFreeUpdate", [this](float) { onGetFreeUpdate(); }, 5);
    schedule(
        "updateStamina", [this](float) { updateStamina(); }, 1);
    schedule(
        "refreshMarks", [this](float) { refreshMarks(); }, 20);
}

void ChapterMapMenu::onEntered()
{
    QzLayer::onEntered();
    pointAtFreeSpin();
}

void ChapterMapMenu::onLeave()
{
    // Counterpart of onEnter: a timer added there needs its name here as well, or it is not ended
    // with the others.
    dropCallbacks();
    unschedule("refreshSideButtons");
    unschedule("onGetFreeUpdate");
    unschedule("updateStamina");
    unschedule("refreshMarks");
    QzLayer::onLeave();
}

void ChapterMapMenu::showMenu(bool animated)
{
    // The bar's present position is taken as its goal, so it must be at rest in its place when
    // this is called.
    const auto comeFrom = [this](const char* name, Vec2 edge) {
        auto* bar = need<Node>(name);
        const Vec2 place = bar->position();
        bar->setPosition(place + edge);
        bar->runAction(act::ease(act::moveTo(SlideTime, place), Easing::SineOut));
    };
    comeFrom("top_layer", {0, need<QzLayer>("top_layer")->contentSize().height});
    if (animated) {
        const float barHeight = need<QzLayer>("bottom_menu_rect")->contentSize().height;
        comeFrom("left_side_layer", {-need<QzLayer>("left_side_layer")->contentSize().width, 0});
        comeFrom("right_side_menu", {need<QzLayer>("right_side_menu")->contentSize().width, 0});
        comeFrom("bottom_menu_rect", {0, -barHeight});
        comeFrom("bottom_bg", {0, -barHeight});
    }
    // Hidden while the bars slide, then shown again. The test for visibility matters: without it,
    // act::show would reveal a menu that initDifficultyMenu had hidden.
    if (auto* modes = need<QzLayer>("difficulty_menu"); animated && modes->isVisible())
        modes->runAction(act::sequence({act::hide(), act::delay(SlideTime), act::show()}));
    auto* chapter = need<QzLayer>("bonus_layer");
    chapter->setOpacity(0);
    chapter->runAction(act::fadeIn(SlideTime));
}
