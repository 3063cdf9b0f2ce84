/*
 * Sets up the scene of a closed contest and decides what is visible in it. Whether there is a mail
 * about the contest settles much at the start: without one there is no result tab and no result of
 * her own. Every change of tab goes through changeTabView, and showFrameOf keeps tab_ and the
 * visible parts in step. showLook dresses the figure and remembers the outfit and player for the
 * list of clothes and the lookbook button. Taps on tabs, share button and background go to
 * interrupt first, which may use them up.
 */
#include "events/contests/results/ContestResult.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/LabelScale9Layer.h"
#include "Classes/game/lookbook/LookBookVisit.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/dressup/LookPiecesList.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "events/contests/ContestPieces.h"
#include "framework/nodes/QzSprite.h"
#include "mail/MailManager.h"

namespace {

constexpr int FirstRobot = 1000000000; // they have no lookbook
// Indexed by Tab, so the order must be that of the enum. The names are the beginnings of node
// names, as in result_tab_layer and result_bg.
const std::string TabNames[] = {"result", "friends", "high_rank"};
constexpr const char* hiddenInPictures[] = {"top_layer", "share_button_layer", "lookbook_btn"};

} // namespace

// Only for a ContestIdCommand: contest id and way of entry are read from it without a check.
PBase* createContestResult(SceneEnterCommand* command)
{
    const auto* contest = commandAs<ContestIdCommand>(command);
    return create<ContestResult>(contest->contestId, contest->enterType);
}

bool ContestResult::init(int contestId, int enterType)
{
    if (!initFrame("competition_result")) return false;
    contestId_ = contestId;
    // Looked up before the tabs and the figure are set up, because both depend on whether it is
    // there.
    mail_ = dynamic_cast<ContestMail*>(MailManager::getInstance()->getMail(contestId, MailBase::Contest));
    need<QzSprite>("dressup_bg")->loadSpriteTexture(ContestHelper::getContestBackgroundPath(contestId));
    adaptOnResolution();
    initTabLayers();
    initShowLayer();
    if (mail_) {
        initResultLayer();
        initSelfRankItemLayer();
    }
    onAreaTap(need<QzLayer>("content_layer"), [this] { interrupt(); });
    onButton("common_share", [this] { onShareBtnClicked(); });
    // Her own result comes first only if there is one and she doesn't come from the ranking.
    // Otherwise just the frame of the world ranking is shown here, and the ranking itself follows
    // in onEntered.
    if (mail_ && enterType != FromRanking)
        changeTabView(ResultTab);
    else
        showFrameOf(HighRankTab);
    return true;
}

// Not earlier: the scene before this one drops all requests when it leaves.
void ContestResult::onEntered()
{
    ContestScene::onEntered();
    if (tab_ == HighRankTab) showWorldRanking();
}

void ContestResult::adaptOnResolution()
{
    moveWith({"title_layer"}, {0, 1});
    shift(need<Node>("model_name_layer"), {0, -pushedFromAbove(*this, 40)});
    moveWith({"share_button_layer", "player_look", "lookbook_btn"}, {-1, -1});
    moveWith({"info_layer"}, {1, 0});
    moveWith({"ranking_info_layer", "dressup_frame"}, {1, -1});
    heighten({"ranking_bg", "game_scroll_rect", "dressup_frame", "scroll_rect_layer"});
}

void ContestResult::playGameBgMusic()
{
    AudioHelper::getInstance()->playGameBgMusic(ContestHelper::getContestSoundKey(contestId_), false);
}

// --- tabs ---

void ContestResult::initTabLayers()
{
    const auto button = [this](Tab tab) { return need<QzLayer>(TabNames[tab] + "_tab_layer"); };
    for (const Tab tab : {ResultTab, FriendsTab, HighRankTab})
        onAreaTap(button(tab), [this, tab] { onTabBtnEvent(tab); });
    // Without a result its tab goes, and the other two close the gap. If tabs 100 wide stand at 0,
    // 100 and 200, the last two move to 50 and 150, and the plate behind them shrinks by 100.
    if (mail_) return;
    const float width = button(ResultTab)->contentSize().width;
    button(ResultTab)->setVisible(false);
    for (const Tab tab : {FriendsTab, HighRankTab}) button(tab)->setX(button(tab)->x() - width / 2);
    auto* plate = need<QzSprite>("top_tab_bg");
    plate->setContentSize({plate->contentSize().width - width, plate->contentSize().height});
}

void ContestResult::onTabBtnEvent(Tab tab)
{
    // Normally a tap on the open tab does nothing. While the world ranking isn't held, such a tap
    // goes through and asks for it again.
    const bool hasFailed =
        tab == HighRankTab && !GameManager::getInstance()->contestData.isHaveContestRankData(contestId_);
    // interrupt has to be called first, even for the open tab. If it used the tap to end
    // something, the tab doesn't change.
    if (interrupt() || (tab == tab_ && !hasFailed)) return;
    AudioHelper::getInstance()->playGameEffect("Common:button2");
    changeTabView(tab);
}

bool ContestResult::interrupt()
{
    // Skipping the animation must not skip the reward, so it is claimed right here after the final
    // view is set. The list of clothes is looked at only when nothing plays, so one tap ends one
    // thing.
    if (isPlaying_) {
        setResultView();
        onGetRewardReq();
    } else if (need<Node>("dressup_frame")->isVisible()) {
        showClothesList(false);
    } else {
        return false;
    }
    playButtonEffect();
    return true;
}

void ContestResult::changeTabView(Tab tab)
{
    // Returns before showFrameOf, so the current tab and its frame aren't changed here.
    if (tab == FriendsTab) return showFriendRanking();
    showFrameOf(tab);
    if (tab == HighRankTab) return showWorldRanking();
    // After showFrameOf, because showLook goes by tab_. It needs the mail, and without one the
    // result tab is neither opened by init nor visible.
    showOwnLook();
    // exchange returns the old value, so the result is presented on the first visit to the tab and
    // left as it is on later ones.
    if (!std::exchange(isResultShown_, true)) showResult();
}

void ContestResult::showFrameOf(Tab tab)
{
    tab_ = tab;
    for (const Tab each : {ResultTab, FriendsTab, HighRankTab})
        need<Node>(TabNames[each] + "_bg")->setVisible(each == tab);
    for (const char* name : {"info_layer", "share_button_layer"}) need<Node>(name)->setVisible(tab == ResultTab);
    need<Node>("ranking_info_layer")->setVisible(tab != ResultTab);
    // Until a look has been chosen, the button for the list of clothes stays hidden. Its handler
    // relies on shownLook_ having a value.
    for (const char* name : {"player_look", "model_name_layer"})
        need<Node>(name)->setVisible(tab != ResultTab && shownLook_);
    refrishShareReward();
}

// --- sharing ---

void ContestResult::onShareBtnClicked()
{
    if (interrupt()) return;
    playButtonEffect();
    showShareLayer(nullptr, "", 0);
}

void ContestResult::onShareLayerBefore(Node* node)
{
    ContestScene::onShareLayerBefore(node);
    for (const char* name : hiddenInPictures) {
        QzBase* button = convertToQzBase(need<Node>(name));
        // Saved before hiding, or the saved state would be hidden as well. Simply showing
        // everything afterwards would be wrong: the share button, for one, doesn't belong on the
        // ranking tabs.
        button->saveCurrentVisible();
        button->nodeInstance()->setVisible(false);
    }
    BrightmereHelper::trackSingleEvent("share", {"4", "0"});
}

void ContestResult::onShareLayerClosed(Node* node)
{
    ContestScene::onShareLayerClosed(node);
    for (const char* name : hiddenInPictures) convertToQzBase(need<Node>(name))->restoreSavedVisible();
}

// --- the figure ---

void ContestResult::initShowLayer()
{
    figure_ = RoomModel::create();
    figure_->setVisible(false);
    need<QzLayer>("model")->addChild(figure_);
    write("contest_title_label", mail_ ? mail_->title : ContestHelper::getContestName(contestId_));

    auto* picture = need<QzSprite>("player_name_bg");
    // Takes the place of the plain picture: same image, same transform and same parent, with the
    // font of the name label in the layout.
    namePlate_ = LabelScale9Layer::create(picture->getSpriteFileName(), "",
                                          UILabelHelper::getLabelFontId(need<QzLayer>("player_name_label")), {15, 0});
    namePlate_->setMinSizeBySelfBgSprite();
    copyNodeTransform(namePlate_, picture);
    picture->parent()->addChild(namePlate_);
    // tab_ is still ResultTab here, so the name and the button stay hidden for now. showFrameOf
    // shows them later if a ranking tab is opened, and her own outfit is then the first one seen.
    if (mail_) showOwnLook();

    auto* frame = need<QzSprite>("dressup_frame"); // taps in the list aren't meant for what lies behind it
    frame->noClickMoveEffect();
    frame->setOnClick([](Node*, QzTouchEvent&) {});

    onButton("player_look", [this] { onSelectDressBtnClicked(); });
    onButton("lookbook_btn", [this] {
        playButtonEffect();
        // The code is read at the time of the tap, so the lookbook is that of the figure then
        // shown.
        LookBookVisit::openPageOf(this, shownPlayerCode_);
    });
}

void ContestResult::showLook(const ClothesSet& look, const std::string& name, int playerCode)
{
    // Kept because the list of clothes is filled only when she asks for it.
    shownLook_ = look;
    shownPlayerCode_ = playerCode;
    figure_->setVisible(true);
    figure_->loadClothesSet(look, true, true);
    namePlate_->setLabelText(name);
    for (const char* part : {"player_look", "model_name_layer"}) need<Node>(part)->setVisible(tab_ != ResultTab);
    // Code 999999999 still has the button, 1000000000 doesn't. Her own code 0 passes too, so for
    // her it depends only on the lookbook being unlocked.
    need<Node>("lookbook_btn")
        ->setVisible(playerCode < FirstRobot && FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::LookBook));
}

// Requires mail_, which both callers make sure of.
void ContestResult::showOwnLook() { showLook(mail_->clothes, GameManager::getInstance()->playerData.name, 0); }

void ContestResult::onSelectDressBtnClicked()
{
    playButtonEffect();
    // Made at the first tap and used again for later outfits.
    if (!clothesList_)
        clothesList_ =
            LookPiecesList::create(this, need<QzLayer>("scroll_item_layer"), need<QzLayer>("scroll_rect_layer"));
    clothesList_->showLook(*shownLook_);
    showClothesList(true);
    // Her own look counts only if she has a row in the ranking, that of another player in any
    // case.
    if (shownPlayerCode_ != 0 || ownRow_ >= 0) AppsflyerHelper::trackEvent("cresultlook");
}

void ContestResult::showClothesList(bool isShown)
{
    need<Node>("dressup_frame")->setVisible(isShown);
    // Showing the ranking again is right on closing, because the list can be opened only from a
    // ranking tab. The tab can't change in the meantime either, as a tap on another one just
    // closes the list.
    need<Node>("ranking_info_layer")->setVisible(!isShown);
}
