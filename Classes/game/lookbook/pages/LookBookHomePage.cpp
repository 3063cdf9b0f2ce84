/*
 * Builds the player's own lookbook page and steers it: the header with its counters, the tabs, the
 * side buttons, the tally of look slots, and what is noted for coming back. init() prepares the
 * layout without loading posts; onEnter() asks for the counters, and their reply opens the first
 * tab through changeView(). From there control goes to loadCurrentFeed() or, in the diary, to
 * onDiaryLayerTabEvent(). The state they share is currentTab_, diaryTab_, hotShowType_ and
 * followingCount_, the last of which decides whether followed posts or recommended players are
 * shown. entryTab_ has to be set before the first counters arrive.
 */
#include "Classes/game/lookbook/pages/LookBookHomePage.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/common/widgets/LabelScale9Layer.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/cards/GreetingCardTempBuyView.h"
#include "Classes/game/lookbook/dialogs/LookBookBlockListDialog.h"
#include "Classes/game/lookbook/dialogs/LookBookFollowDialog.h"
#include "Classes/game/lookbook/dialogs/LookBookHotRankDialog.h"
#include "Classes/game/lookbook/dialogs/LookBookSlotBuyDialog.h"
#include "Classes/game/lookbook/pages/ScreenFit.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

using Tab = LookBookPageTab;

// What a tab shows and what it is tapped by. The picture is only the start of a name: changeView()
// adds "_01" for a tab at rest and "_02" for the chosen one.
struct LookBookTabInfo {
    Tab tab;
    const char *button, *icon, *content, *picture;
};
// Welcome has no button, since changeView() puts it in the place of Hot, and it shares Hot's icon.
constexpr LookBookTabInfo tabs[] = {
    {Tab::Hot, "tab_hot_layer", "tab_hot_icon", "hot_layer", "icon/lb_icon_hot"},
    {Tab::Diary, "tab_diary_layer", "tab_diary_icon", "diary_layer", "icon/lb_icon_diary"},
    {Tab::Welcome, nullptr, "tab_hot_icon", "welcome_layer", "icon/lb_icon_hot"},
};

// In the order of DiaryTab.
struct DiaryTabInfo {
    const char *button, *sprite, *content, *picture;
};
constexpr DiaryTabInfo diaryTabs[] = {
    {"diary_tab_diary_layer", "diary_tab_diary_btn", "diary_list_layer", "mine_tab_looks"},
    {"diary_tab_message_layer", "diary_tab_message_btn", "diary_mes_layer", "mine_tab_mes"},
    {"diary_tab_notifications_layer", "diary_tab_notifications_btn", "diary_inf_layer", "mine_tab_notic"},
};

const PlayerData& me() { return GameManager::getInstance()->playerData; }
void playTabEffect() { AudioHelper::getInstance()->playGameEffect("Common:button2"); }

// Unless it is shown already.
void showFor(Node* node, float seconds)
{
    // A second run on a node in sight would overlap the first, whose hide() would then cut the new
    // showing short.
    if (!node->isVisible()) node->runAction(act::sequence({act::show(), act::delay(seconds), act::hide()}));
}

} // namespace

PBase* createLookBookHomePage(SceneEnterCommand*) { return create<LookBookHomePage>(); }

// The layout comes first because the later steps look up its nodes. Fitting to the screen has to
// precede initFeeds(), which saves the positions of the column switches: saved earlier, they would
// be those of the unfitted layout. The header shows zeros until the counters arrive.
bool LookBookHomePage::init()
{
    if (!LookBookPageBase::init()) return false;
    initSceneJson("game/json/UI/System/lookbook/lb_main.json");
    adaptOnResolution();
    initBackButton();
    initHeader();
    initTabs();
    initSideButtons();
    initSlotTipsLayer();
    initFeeds();
    initMessages();
    initNotifyEditLayer();
    return true;
}

int LookBookHomePage::getPlayerId() const { return me().userCode; }

void LookBookHomePage::adaptOnResolution()
{
    moveShadesToEdges(*this);
    ScreenFit{.top = {"avatar_layer", "btn_back", "btn_camera", "welcome_title_label", "welcome_explain_label",
                      "mylook_check_layer", "hot_refresh_btn", "lb_switch_layout01", "lb_switch_layout02",
                      "hot_moment_btn", "hot_follow_btn", "diary_tab_layer", "diary_list_empty_layer",
                      "diary_inf_empty_layer", "diary_inf_edit_label", "inf_checkall_layer", "inf_delete_layer"},
              .bottom = {"tab_layer", "button_10033", "button_10035", "heartshop_layer", "hotrank_layer",
                         "greetingcard_layer", "lbevent_layer", "diary_mes_text_layer", "diary_mes_tips_label",
                         "diary_inf_explain_label"},
              .left = {"btn_back"},
              .right = {"lbevent_layer", "greetingcard_layer", "hotrank_layer", "heartshop_layer"},
              .areas = {"welcome_list_player_rect", "follow_rect", "moment_rect", "list_rect", "diary_mes_rect",
                        "diary_inf_rect"},
              .centred = {"bg"}}
        .apply(*this, *this);
}

// --- the header ---

void LookBookHomePage::initHeader()
{
    putAvatar(need<Node>("avatar_img"), me().getClothesSet(), me().frameId);
    write("avatar_playname_label", me().name);
    write("avatar_level_label", std::to_string(owned(ItemId::PlayerLevel)));
    showCounters();

    onTap("btn_camera", [this] { onCameraTap(); });
    onTap("hot_icon", [this] { showHelpTipsLayer(TextHelper::translateEntryById("700089"), 10000); });
    onTap("hot_label", [this] { showExactPopularity(); });
    onTap("avatar_followingnum_layer",
          [this] { showLookBookFollowDialog(this, FollowList::Followings, getPlayerId()); });
    onTap("avatar_followersnum_layer",
          [this] { showLookBookFollowDialog(this, FollowList::Followers, getPlayerId()); });
    onTap("blocklist_btn", [this] { showLookBookBlockListDialog(this); });
}

void LookBookHomePage::onCameraTap()
{
    if (!QzUtils::canClick("btn_camera", 1000)) return;
    // Without a free slot she gets the dialog about the limit, and no new look is started.
    if (!hasFreeLookSlot()) return showLookBookSlotLimitDialog(this);
    playButtonEffect();
    startNewLook(this);
}

// Asks for the counters before anything else is loaded, because changeView() needs followingCount_
// to choose between followed posts and Welcome. A failure offers to try again, which runs this
// method anew; until it succeeds, no tab is opened from here.
void LookBookHomePage::onGetPlayerInfoReq()
{
    const auto offerRetry = [this](int) {
        CommonGameDialog::showNetRetryDialog(this, whileShown([this] { onGetPlayerInfoReq(); }));
        return false;
    };
    const auto show = [this](const Json& reply) {
        readCounters(reply);
        if (entryTab_ == Tab::Diary) changeView(Tab::Diary, false);
        // Welcome isn't opened as such but worked out again from Hot. If she left it while
        // following nobody and now follows 3, she gets the followed posts; with 0 she gets Welcome
        // once more. An entry tab not named in these two lines opens nothing.
        if (entryTab_ == Tab::None || entryTab_ == Tab::Hot || entryTab_ == Tab::Welcome) changeView(Tab::Hot, false);
    };
    NetworkDataHelper::lbGetFiFeCountReq(
        getPlayerId(), awaitReply(this, {.error = GameErrorCode::LookBookCounters, .onFailed = offerRetry}, show));
}

// The quiet counterpart of onGetPlayerInfoReq(): when it fails, the old numbers simply stay. The
// code is tested before data is touched. A changed count may swap followed posts and Welcome under
// her.
void LookBookHomePage::refreshCounters()
{
    NetworkDataHelper::lbGetFiFeCountReq(getPlayerId(), whileShown([this](int code, const Json* data) {
                                             if (code != ReplyCode::Success) return;
                                             readCounters(*data);
                                             followFollowingCount();
                                         }));
}

void LookBookHomePage::readCounters(const Json& reply)
{
    followingCount_ = bounded::amount(reply.getInt64("ficount"));
    followerCount_ = bounded::amount(reply.getInt64("fecount"));
    hotCount_ = bounded::amount(reply.getInt("hotcount"));
    showCounters();
}

void LookBookHomePage::showCounters()
{
    writeCount("avatar_followingnum_label", followingCount_);
    writeCount("avatar_followersnum_label", followerCount_);
    write("hot_label", TextHelper::getCurrencyDisplay(hotCount_));
}

// Counts by itself instead of asking again, and never below 0: an unfollow at 0 stays at 0. The
// swap comes last, as it goes by the new number.
void LookBookHomePage::updateLogFollowView(int playerId, bool followed)
{
    LookBookPageBase::updateLogFollowView(playerId, followed);
    followingCount_ = std::max(followingCount_ + (followed ? 1 : -1), 0);
    showCounters();
    followFollowingCount();
}

void LookBookHomePage::updateFollowerLabelView(bool added)
{
    followerCount_ = std::max(followerCount_ + (added ? 1 : -1), 0);
    showCounters();
}

// With nobody followed, Hot is out of date; with somebody followed, Welcome is. Example: she
// unfollows the last player on the followed posts, the count goes from 1 to 0, and changeView()
// turns Hot into Welcome. Force is needed for that, since Hot is already the current tab and the
// call would otherwise return at once. Hot posts don't depend on the count and stay.
void LookBookHomePage::followFollowingCount()
{
    const bool isOutdated = followingCount_ < 1 ? currentTab_ == Tab::Hot : currentTab_ == Tab::Welcome;
    if (isOutdated && hotShowType_ == FollowedPosts) changeView(Tab::Hot, true);
}

// The header shows it in thousands from a million on.
void LookBookHomePage::showExactPopularity()
{
    Node* bubble = need<Node>("hot_value_label");
    if (hotCount_ <= 999999 || bubble->isVisible()) return;
    // The label of the last showing is still in the hidden bubble; without this they would pile
    // up.
    bubble->removeAllChildren();
    bubble->addChild(
        LabelScale9Layer::create("game/ui/common/ui/popup_bg/popup_bg.png", std::to_string(hotCount_), 1113, {10, 2}));
    showFor(bubble, 3);
}

// --- tabs ---

void LookBookHomePage::initTabs()
{
    for (const LookBookTabInfo& info : tabs) {
        // Done for Welcome too, before the test for a button, so that no content is in sight until
        // changeView() picks one.
        need<Node>(info.content)->setVisible(false);
        if (!info.button) continue;
        onTap(info.button, [this, tab = info.tab] {
            playTabEffect();
            // The hot tab's button leads to the hot posts, also from the followed ones or from
            // Welcome. The tab may be Hot already at that point, so the change has to be forced.
            const bool leavesFollowed = tab == Tab::Hot && hotShowType_ != HotPosts;
            if (leavesFollowed) chooseFeed(HotPosts);
            if (tab == Tab::Diary) refreshCounters();
            // The diary is forced when diaryTab_ is None, as diaryRefusals() leaves it after a
            // failure; a tap then asks once more. Otherwise a tap on the open diary only renews
            // the counters.
            changeView(tab, leavesFollowed || (tab == Tab::Diary && diaryTab_ == DiaryTab::None));
        })->noClickMoveEffect();
    }
    onTap("tab_comingsoon_layer", [this] { tell("700317"); });

    // The numbers start at 1 because DiaryTab::None is 0: the first row becomes Looks, the third
    // Notifications.
    for (int number = 1; const DiaryTabInfo& info : diaryTabs) {
        onTap(info.button, [this, tab = DiaryTab{number++}] {
            playTabEffect();
            onDiaryLayerTabEvent(tab);
        })->noClickMoveEffect();
    }
}

// Switches the page to a tab, or loads it anew with force. It empties the lists, sets contents and
// icons, and starts the request that fills the new tab.
void LookBookHomePage::changeView(Tab tab, bool force)
{
    // Compares the tab that was asked for, before Hot may become Welcome. So an unforced call for
    // Hot goes through while Welcome is shown, which finishWelcome() relies on.
    if (!force && (tab == currentTab_ || tab == Tab::None)) return;
    if (tab == Tab::Hot && hotShowType_ == FollowedPosts && followingCount_ < 1) tab = Tab::Welcome;
    // The first tab after entering keeps the enter info, which the feeds use through
    // executeEnterInfo() when their posts arrive. Each later change drops it, so it isn't applied
    // to another list.
    if (std::exchange(currentTab_, tab) != Tab::None) forgetEnterInfo();

    hideTextMessageLayer();
    const auto showIcon = [this](const LookBookTabInfo& info, const char* state) {
        need<QzSprite>(info.icon)->loadSpriteTexture(lookBookPicture(info.picture + std::string(state)));
    };
    for (const LookBookTabInfo& info : tabs) {
        need<Node>(info.content)->setVisible(info.tab == tab);
        showIcon(info, "_01");
    }
    // Only after the loop: Hot and Welcome share an icon, and the row of Welcome would set it back
    // to "_01" if Hot had been marked on the way.
    if (const auto* info = std::ranges::find(tabs, tab, &LookBookTabInfo::tab); info != std::end(tabs))
        showIcon(*info, "_02");
    // Lists of posts are made when first needed, so a slot may still be null. Emptying them keeps
    // old posts out of sight until the reply comes.
    for (LookBookPostList* list : feeds_)
        if (list) list->removeAllItems();
    messageScroll_->removeAllItems();

    // Without this a forced reload of the diary would end at once in onDiaryLayerTabEvent(), which
    // ignores the tab that is already chosen. Coming from None also spares the enter info there.
    diaryTab_ = DiaryTab::None;
    if (tab == Tab::Diary) {
        updateLookBookNotifyTips();
        // The diary opens on her looks, and that call loads them itself; going on to
        // loadCurrentFeed() would ask twice.
        return onDiaryLayerTabEvent(DiaryTab::Looks);
    }
    loadCurrentFeed();
}

void LookBookHomePage::onDiaryLayerTabEvent(DiaryTab tab)
{
    // The new tab is noted before the request goes out, as a refusal sets diaryTab_ back to None
    // and mustn't be overwritten afterwards.
    const DiaryTab before = std::exchange(diaryTab_, tab);
    if (before == tab) return;
    if (before != DiaryTab::None) forgetEnterInfo();
    messageScroll_->removeAllItems();
    for (int number = 1; const DiaryTabInfo& info : diaryTabs) {
        const bool isChosen = DiaryTab{number++} == tab;
        const std::string picture = std::string("btn/mydairy_tab/") + info.picture + (isChosen ? "_choose" : "");
        need<Node>(info.content)->setVisible(isChosen);
        need<QzSprite>(info.sprite)->loadSpriteTexture(lookBookPicture(picture));
    }
    hideTextMessageLayer();
    if (tab == DiaryTab::Looks) return loadCurrentFeed();
    // Messages and notifications have no columns; loadCurrentFeed() passes -1 as well when no
    // posts are shown.
    showColumnSwitch(-1);
    if (tab == DiaryTab::Messages)
        onGetMsgReq(0, true);
    else
        setNotifyScrollView();
}

// Sets the tab back to None on a failure. The next tap on it then no longer counts as a repeat in
// onDiaryLayerTabEvent(), and the diary's main button forces a reload.
Refusals LookBookHomePage::diaryRefusals(GameErrorCode error)
{
    return {.error = error, .onFailed = [this](int) {
                diaryTab_ = DiaryTab::None;
                return false;
            }};
}

// --- the buttons that lead elsewhere ---

void LookBookHomePage::initSideButtons()
{
    constexpr int HeartShop = 5, EventsMainPage = 1;
    for (const char* name : {"tab_hot_label", "tab_diary_label", "tab_comingsoon_label", "hotrank_label",
                             "heartshop_label", "greetingcard_label", "lbevent_label"})
        writeOwnText(name);

    onTap("btn_hotrank", [this] {
        refreshCounters();
        showLookBookHotRankDialog(this);
    });
    onTap("btn_heartshop", [this] { openScene(GameNumber::DressStore, DressStoreCommand::create({HeartShop, -1})); });
    onTap("greetingcard_bg", [this] {
        // The view opens before the command is noted, so that templateViewOpen_ is already true in
        // it and coming back opens the view again.
        showTemplateView();
        updateEnterCommand(0);
        BrightmereHelper::trackSingleEvent("lookbook", {"", "10", "", "", ""});
    });
    onTap("lbevent_bg", [this] {
        if (areLookBookEventsOff()) return tell("1154");
        openScene(GameNumber::LBEventScene, LBEventCommand::create({EventsMainPage}));
    });
    for (const char* name : {"btn_hotrank", "btn_heartshop", "greetingcard_bg", "lbevent_bg"})
        takeTapsOn(need<Node>(name)->parent(), need<QzSprite>(name));
}

void LookBookHomePage::showTemplateView()
{
    Node* view = createGreetingCardTempBuyView(this);
    // Without a view the page stays visible and the flag stays false, so nothing is noted that
    // couldn't be reopened.
    if (!view) return;
    m_sceneJson->setVisible(false);
    templateViewOpen_ = true;
    addChild(view);
}

// --- places for posts ---

void LookBookHomePage::initSlotTipsLayer()
{
    const auto buy = [this] {
        // Tested at each tap, because only extraslot_add_btn is disabled at the limit while
        // mylook_check_layer goes on taking taps.
        if (GameManager::getInstance()->lookbookLogLimit >= MostLookSlots) return;
        if (TipDialog* dialog = showLookBookSlotBuyDialog(this, TipDialog::ZOrder))
            dialog->setClickOutsideCloseByTipModalDialog(true);
    };
    onTap("mylook_check_layer", buy)->noClickMoveEffect();
    onTap("extraslot_add_btn", buy);
    onTap("mylook_btn", [this] { showFor(need<Node>("mylook_check_layer"), 5); });
    writeOwnText("freeslot_name_label");
    writeOwnText("extraslot_name_label");
    refreshSlotTipsLayerView();
}

// Free slots count as used first, and the extra label tells how many were bought, not how many are
// filled. If 10 were free, with 12 looks and a limit of 15, the free label would read 10 of 10 and
// the extra one 5 of those that can be bought.
void LookBookHomePage::refreshSlotTipsLayerView()
{
    const int used = GameManager::getInstance()->lookbookLogCount, slots = GameManager::getInstance()->lookbookLogLimit;
    write("mylook_count_label", TextHelper::translateEntryById("700008") + ' ' + outOf(used, slots));
    write("freeslot_count_label", outOf(std::min(used, FreeLookSlots), FreeLookSlots));
    write("extraslot_count_label", outOf(slots - FreeLookSlots, MostLookSlots - FreeLookSlots));
    auto* add = need<QzSprite>("extraslot_add_btn");
    add->setEnabled(slots < MostLookSlots);
    add->setGrayEnabled(slots >= MostLookSlots);
}

// --- coming and going ---

void LookBookHomePage::onEnter()
{
    LookBookPageBase::onEnter();
    listen("LookBookNotify", [this](Event&) {
        // The list is renewed only while it is in sight; the tips are updated on whichever tab she
        // is.
        if (diaryTab_ == DiaryTab::Notifications) setNotifyScrollView();
        updateLookBookNotifyTips();
    });
    listen("lb_refresh_slot_count_event", [this](Event&) {
        refreshSlotTipsLayerView();
        refreshCounters(); // a look takes its popularity along
        // With as many rows as looks, the list is left alone. With 5 rows and 6 looks, one is
        // missing and her posts are asked for again, provided that the diary is open.
        const bool isComplete = listOf(OwnPosts)->getItemCount() == GameManager::getInstance()->lookbookLogCount;
        if (currentFeed() == OwnPosts && !isComplete) onGetSelfItemsReq();
    });
    listen("EVENT_CLOSEGREETINGCARDTEMPBUYVIEW", [this](Event&) {
        // Cleared before the command is noted again, or the closed view would open at the next
        // return.
        templateViewOpen_ = false;
        updateEnterCommand(0);
    });
    onGetPlayerInfoReq();
    GameManager::getInstance()->onGetLookBookNotifysReq();
}

void LookBookHomePage::executeEnterCommand()
{
    PBase::executeEnterCommand();
    auto* command = commandAs<LookBookHomePageCommand>(enterCommand());
    // Without a command of this type the defaults stand, and a None entry tab leads to the hot
    // posts.
    if (!command) return;
    entryTab_ = Tab{command->pageValue};
    // Only sets the feed; nothing is loaded until the counters have come and changeView() runs.
    if (command->showsFollowedPosts) chooseFeed(FollowedPosts);
    readOverlays(*command);
    if (command->templateViewOpen) showTemplateView();
}

// Notes the state for the way back; executeEnterCommand() reads the same fields, so the two have
// to be changed together. The tab goes in as its number: from the diary, pageValue is 2.
void LookBookHomePage::updateEnterCommand(int)
{
    auto* command = LookBookHomePageCommand::create({.pageValue = static_cast<int>(currentTab_)});
    noteOverlays(*command);
    command->templateViewOpen = templateViewOpen_;
    command->showsFollowedPosts = hotShowType_ == FollowedPosts;
    SceneManager::getInstance()->updateTopEntryCommand(getGameNumber(), command);
}
