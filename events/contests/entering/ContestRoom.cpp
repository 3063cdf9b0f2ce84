/*
 * Runs the dressing room of one contest on the layout of the ordinary wardrobe. Setting up adds
 * figure, menu, bars and buttons; the enter command then supplies the outfit and decides whether a
 * requirement's search or the plain menu opens. A change of outfit comes through onItemChanged and
 * moves the two bars. When the scene's command is updated, the outfit and an open search are
 * written into a new one, which executeEnterCommand can read back later.
 */
#include "events/contests/entering/ContestRoom.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "engine/animation/Action.h"
#include "engine/nodes/ProgressNode.h"
#include "events/contests/ContestPieces.h"
#include "events/contests/ContestRequests.h"
#include "events/contests/entering/ContestDialogs.h"
#include "events/contests/entering/ContestMenuLayer.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>

namespace {

constexpr int SubmitButton = 10059, MenuZOrder = 2000, ShortageZOrder = 2101;

// The room of the wardrobe that has this picture.
int backgroundItemOf(const std::string& picture)
{
    const std::vector<RoomBgItem*> rooms = ItemDataManager::getInstance()->getRoomBgVec();
    // Rooms are compared by picture path and the first match counts. A picture that belongs to no
    // room gives the default background.
    const auto same = std::ranges::find(rooms, picture, &RoomBgItem::modelFile);
    return same == rooms.end() ? RoomBase::DefaultBackground : (*same)->id;
}

} // namespace

PBase* createContestRoom(SceneEnterCommand* command)
{
    return create<ContestRoom>(commandAs<ContestRoomCommand>(command)->contestId);
}

bool ContestRoom::init(int contestId)
{
    if (!RoomBase::init()) return false;
    initSceneJson("game/json/UI/System/dressup/UI_Dressup_002.json");
    if (!m_sceneJson) return false;
    contestId_ = contestId;
    // Positions in this list matter: the enter command names a requirement by its index here, and
    // the submit button checks the outfit against the whole list.
    m_taskRequirment = ContestHelper::getContestDressLimit(contestId);
    // Zero means that the contest belongs to no competition. The search button then stays hidden
    // and the menu sets no event marks.
    eventId_ = ContestHelper::getCompetition(contestId);

    auto* background = need<QzSprite>("dressup_bg");
    background->loadSpriteTexture(ContestHelper::getContestBackgroundPath(contestId));
    background->noClickMoveEffect();
    background->setOnClick([this](Node*, QzTouchEvent& event) { onBackgroundClick(event); });
    m_pRoomModel = RoomModel::create();
    m_sceneJson->addChild(m_pRoomModel, need<QzLayer>("model_layer")->zOrder());
    if (!initRoomMenu()) return false;
    initBars();
    // Comes after initRoomMenu, because it moves menu_, and before initButtons, which puts the
    // submit button at a placeholder that is moved here.
    adaptOnResolution();
    initButtons();
    return true;
}

bool ContestRoom::initRoomMenu()
{
    menu_ = create<ContestMenuLayer>(this, contestId_, eventId_ != 0);
    if (!addRoomMenu(menu_, MenuZOrder)) return false;
    using enum RoomMenuStatus;
    for (const RoomMenuStatus function : {Favorites, Skin, Outfit, SpecialModel}) menu_->openFunction(function);
    // One refresh is enough for the four functions, so it waits until they have been opened.
    menu_->refreshCategories();
    menu_->setBuyUnwornBtnCallBack([this](int itemId) { onBuyUnwornButtonClicked(itemId); });
    return true;
}

void ContestRoom::initBars()
{
    need<QzLayer>("hint_requirment_layer")->setVisible(false);
    need<QzLayer>("competition_task_layer")->setVisible(true);
    const std::string bonus = ContestHelper::getContestBonusRequirement(contestId_).first;
    auto* icon = need<QzSprite>("bonus_icon");
    ContestHelper::loadBonusRequirementSprite(icon, bonus, need<QzSprite>("bonus_tag"), need<QzLayer>("tag_label"));
    // The name goes with the icon: if the icon is hidden after loading, nothing is written to the
    // label.
    if (icon->isVisible()) write("bonus_name_label", ContestHelper::getBonusName(bonus));
    writeOwnText("unused_label");
}

void ContestRoom::adaptOnResolution()
{
    for (const char* name : {"back_button", "hint_button", "shop_button", "diy_button", "competition_task_layer"})
        moveWithEdge(need<Node>(name), {-1, 1}, *this);
    for (const char* name : {"search_button", "lookbook_button"}) moveWithEdge(need<Node>(name), {-1, -1}, *this);
    for (const char* name : {"button_10059", "model_layer"}) moveWithEdge(need<Node>(name), {0, -1}, *this);
    moveWithEdge(menu_, {1, 0}, *this);
    // Half of the extra height goes to each end, less the margin there. With 200 extra, a top
    // margin of 40 and a bottom margin of 20, the menu gets 60 above and 80 below.
    const float more = roomBeyondDesign().height / 2;
    menu_->adaptOnResolution(more - m_marginTop, more - m_marginBottom);

    // The figure fills what the bars and the wardrobe leave her.
    constexpr float HatHeight = 24;
    const auto* area = need<QzLayer>("model_layer");
    // Read after the task layer has been moved, so that the figure's box ends below its new place.
    // With that layer at y 900 and the area beginning at 100, the top is 876 and the box 776 high.
    const float top = need<Node>("competition_task_layer")->y() - HatHeight;
    placeFigure({area->x(), area->y(), area->contentSize().width, top - area->y()});
}

void ContestRoom::initButtons()
{
    const auto wire = [this](const char* name, bool isThere, std::function<void()> action) {
        onButton(name, std::move(action))->setVisible(isThere);
    };
    wire("back_button", true, [this] { onBackButtonClick(); });
    wire("hint_button", true, [this] {
        // A tap while the menu slides is dropped, and the dialog stays closed.
        if (!menu_->isSliding()) showContestInfoDialog(this, contestId_);
    });
    wire("shop_button", true, [this] {
        playButtonEffect();
        openScene(GameNumber::DressStore, DressStoreCommand::create(1, -1));
    });
    wire("diy_button", true, [this] {
        playButtonEffect();
        openScene(GameNumber::DesignStudio);
    });
    wire("search_button", eventId_ != 0, [this] { onActivitySearchButtonClick(); });
    wire("lookbook_button", leadsToLookBook(), [this] { onLookBookButtonEvent(); });

    submitButton_ = TextButton::createFromConfig(SubmitButton);
    submitButton_->setClickCallback([this] { onModelOkButtonClick(); });
    submitButton_->addByPlaceHolder(need<QzLayer>("button_10059"));
    submitButton_->setName("submit_button");
}

// --- dressing ---

int ContestRoom::getRoomModelDressLimitStatisfied(const DressLimitStruct& requirement) const
{
    return m_pRoomModel->outfit().getDressLimitStatisfied(requirement);
}

void ContestRoom::dressClothes(int itemId)
{
    RoomBase::dressClothes(itemId);
    // The layer moves along to the piece just put on. If that piece is unworn, this call merely
    // clears the layer from the previous one.
    menu_->showUnwornLayer(itemId);
}

void ContestRoom::onDressEntryTouchEnded(RoomScrollItem* entry, QzTouchEvent& event)
{
    // Read before the base class handles the touch, which can change it. The layer goes only if
    // the piece was worn before and is no longer part of the outfit afterwards; a touch that
    // leaves it on keeps the layer.
    const bool wasWorn = entry->getSelectStatus();
    RoomBase::onDressEntryTouchEnded(entry, event);
    if (wasWorn && !m_pRoomModel->outfit().isItemInClothesSetByItemId(entry->itemId())) menu_->hideUnwornLayer();
}

void ContestRoom::onItemChanged()
{
    RoomBase::onItemChanged();
    updateBars();
}

void ContestRoom::updateBars()
{
    const auto fill = [this](const char* name, float percent) {
        ProgressNode* bar = LayoutPart(need<QzLayer>("competition_task_layer")).bar(name);
        // Pieces can be changed faster than a bar moves. Without this, an older progress action
        // would still run beside the new one and pull the bar towards an outdated value.
        bar->stopAllActions();
        bar->runAction(act::progressTo(0.1f, percent));
    };
    fill("bonus_bar", ContestHelper::getContestBonusRequirementProgress(contestId_, m_pRoomModel->outfit()));
    fill("unused_bar", ContestHelper::getContestUnusedDressProgress(contestId_, m_pRoomModel->outfit()));
}

void ContestRoom::onBuyUnwornButtonClicked(int itemId)
{
    if (!isStillOpen()) return;
    // Gold equal to the price is enough: at a price of 500, 500 passes, while 499 shows the
    // shortage and sends no request.
    if (ItemConfigHelper::getItemPrice(itemId) > owned(ItemId::Gold)) return showShortage(ItemId::Gold, ShortageZOrder);
    // Mark and bars change in the callback, not when the request is sent. The callback uses this
    // scene and its menu, which is why it is wrapped in whileShown.
    ContestRequests::resetUnworn(itemId, whileShown([this, itemId] {
                                     menu_->markUnworn(itemId);
                                     updateBars();
                                 }));
}

// --- buttons ---

void ContestRoom::onActivitySearchButtonClick()
{
    // The -1 stands where executeEnterCommand passes the index of a requirement, since this search
    // belongs to none of them.
    showSearchMenu({.text = TextHelper::translateEntryById("6107"), .flag = true}, -1, 0);
}

void ContestRoom::onLookBookButtonEvent()
{
    playButtonEffect();
    // The order counts: if the offer for missing clothes returns true, the outfit isn't checked
    // and the look book stays closed.
    if (InitZipManager::offerMissingClothes(this) || !mayPostOutfit()) return;
    const ClothesSet& outfit = m_pRoomModel->outfit();
    // The contest knows its background by picture path, but the look book's command takes the id
    // of a room item, so the path is translated here.
    const int background = backgroundItemOf(ContestHelper::getContestBackgroundPath(contestId_));
    openScene(GameNumber::LookBookEdit,
              LookBookEditCommand::create(
                  {.enterMode = LookBookEditCommand::FromDressingRoom, .outfit = outfit, .backgroundId = background}),
              true);
    BrightmereHelper::trackSingleEvent("lookbook", {"", "1", "4", "", ""});
}

QzBase* ContestRoom::getSaveBtn() const { return submitButton_; }
QzBase* ContestRoom::getMenuBtn(const std::string& category) const { return menu_->getMenuBtn(category); }
QzBase* ContestRoom::getMenuItem(int itemId) const { return menu_->getMenuItem(itemId); }

// --- coming and going ---

void ContestRoom::executeEnterCommand()
{
    RoomBase::executeEnterCommand();
    const auto* command = commandAs<ContestRoomCommand>(enterCommand());
    // A copy, so that whatever happens to the outfit on arrival leaves the one in the command as
    // it was.
    ClothesSet outfit = command->outfit;
    const bool isComplete = checkClothesSet(outfit, {});
    arriveIn(outfit, isComplete);
    // The index comes from outside and is checked at both ends. With three requirements, 0 to 2
    // open a search, while -1 or 3 lead to the default menu at the command's item. The signed size
    // keeps -1 from turning into a huge number in the comparison.
    if (command->requirement >= 0 && command->requirement < std::ssize(m_taskRequirment))
        showSearchMenu(m_taskRequirment[command->requirement], command->requirement, command->searchItemId);
    else
        menu_->showDefaultItemMenu(command->itemId);
}

void ContestRoom::updateEnterCommand(int)
{
    keepDraft(); // she may reach this contest again by another way
    ContestRoomCommand* command = ContestRoomCommand::create(contestId_, m_pRoomModel->outfit());
    // The requirement and item are noted only while the search list is showing. Otherwise the new
    // command carries the contest and outfit, and these two fields stay as create left them.
    if (menu_->curScrollType() == RoomScrollType::Search) {
        command->requirement = m_searchIndex;
        command->searchItemId = m_lastItemId;
    }
    SceneManager::getInstance()->updateTopEntryCommand(getGameNumber(), command);
}

void ContestRoom::playGameBgMusic()
{
    AudioHelper::getInstance()->playGameBgMusic(ContestHelper::getContestSoundKey(contestId_), false);
}

void ContestRoom::onEntered()
{
    RoomBase::onEntered();
    int wasHere = 0;
    // The answer comes back through wasHere. The contest is marked as entered right after the
    // event is sent, so later visits that find the mark don't report it again.
    DataManager::getInstance()->isContestEntered(contestId_, wasHere);
    if (!wasHere) {
        AppsflyerHelper::trackEvent("com_enter", {{"competition", contestId_}});
        DataManager::getInstance()->setContestEntered(contestId_);
    }
    GuideModel::viewAppeared("ContestRoom", this);
}

void ContestRoom::onLeave()
{
    // The reverse order of onEntered: the guides hear that the view is going before the base class
    // does its part of leaving.
    GuideModel::viewLeft("ContestRoom", this);
    RoomBase::onLeave();
}
