/*
 * Runs the dressing room of a level or event: it builds the scene, applies the level's limits to
 * what may be worn, and handles the buttons and guides. init reads the task from the command, and
 * the menu, buttons and figure are then set up from that task and its limit. Clothes go on through
 * dressClothes or as whole outfits, and onItemChanged refreshes the counts and hints that depend
 * on them. Most handlers branch first for the makeover and the world boss, which have their own
 * themes, memories and ways out.
 */
#include "Classes/game/scene/dressup/Room.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/dressup/SuggestionDialog.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/TaskRoomMenuLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/settings/GameHelpDialog.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/DressingRules.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/GameTimerManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "config/LevelRules.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>

namespace {

constexpr int SubmitButton = 10059;
constexpr float HatHeight = 24; // above her head
constexpr int MenuZOrder = 2000, SuggestionZ = 500;

} // namespace

PBase* createRoom(SceneEnterCommand* command) { return engine::create<Room>(commandAs<RoomCommand>(command)); }

// Shared by all rooms, so the count outlives the room that raised it.
int Room::s_hintShowTimes = 0;

bool Room::init(RoomCommand* command)
{
    if (!command || !RoomBase::init()) return false;
    // A nonzero activity type sends the command's id to m_activityTaskId and leaves m_taskId at 0.
    // The limit, the menu and the tracking below then work with task 0.
    m_activityType = command->activityType;
    (m_activityType != 0 ? m_activityTaskId : m_taskId) = command->taskId;
    m_limit = TaskConfigHelper::getTaskLimit(m_taskId);
    initSceneJson("game/json/UI/System/dressup/UI_Dressup_002.json");
    if (!sceneJson()) return false;

    // The steps build on each other: the layout must be loaded before nodes are looked up in it,
    // and adaptOnResolution comes last because it moves the menu and the submit button and places
    // the figure.
    initBackground();
    m_pRoomModel = RoomModel::create();
    sceneJson()->addChild(m_pRoomModel, need<QzLayer>("model_layer")->zOrder());
    if (!initRoomMenu()) return false;
    initRequirmentLayer();
    initButtons();
    initOfferButton();
    adaptOnResolution();
    return true;
}

bool Room::initRoomMenu()
{
    m_pTaskMenu = TaskRoomMenuLayer::create(this, m_taskId, m_limit);
    if (!addRoomMenu(m_pTaskMenu, MenuZOrder)) return false;

    m_pTaskMenu->openFunction(RoomMenuStatus::Favorites);
    m_pTaskMenu->openFunction(RoomMenuStatus::Skin);
    m_pTaskMenu->openFunction(RoomMenuStatus::Background);
    m_pTaskMenu->openFunction(RoomMenuStatus::Outfit);
    // Whole outfits are switched off when the level restricts the kinds of clothes or lends items
    // of its own.
    if (!m_limit.dressTypes.empty() || !m_limit.itemIds.empty()) m_pTaskMenu->setOutfitFunctionEnabled(false);
    m_pTaskMenu->openFunction(RoomMenuStatus::SpecialModel);
    // Memory needs an earlier result to offer. Rooms that limit accessories open it regardless,
    // but show only the best entry there.
    const bool wasPlayed = GameManager::bestRank(m_taskId) != ScoreRank::None;
    if (wasPlayed || limitsAccessories()) m_pTaskMenu->openFunction(RoomMenuStatus::Memory);
    if (limitsAccessories()) m_pTaskMenu->showOnlyBestMemory();

    m_pTaskMenu->refreshCategories();
    // Without a limit no category is locked. The menu gets a function instead of a list, so
    // m_limit is read each time it asks.
    if (m_limit.type != TaskConfigHelper::TaskLimit::None)
        m_pTaskMenu->lockCategories([this](DressType slot) { return m_limit.allows(slot); });
    m_pTaskMenu->setBuyItemBtnCallBack([this](RoomScrollItem* entry) { buyDressItem(entry->itemId()); });
    return true;
}

void Room::initButtons()
{
    onTap("back_button", [this] {
        // The first tap only closes the background purchase layer if that is open, and isn't
        // tracked as leaving.
        if (hideBuyBgEntryLayer()) return;
        if (!isHeldByGuide()) track("8");
        onBackButtonClick();
    });
    onTap("hint_button", [this] {
        if (isMakeover()) return showMakeoverTheme();
        if (isWorldBoss()) return showBossTheme(); // only a level's hints are counted
        track("9");
        showTaskHintDialog();
    });
    auto* submit = TextButton::createFromConfig(SubmitButton);
    submit->setClickCallback([this] { onModelOKButtonClick(); });
    submit->addByPlaceHolder(need<QzLayer>("button_10059"));
    // adaptOnResolution and getSaveBtn find the button by this name. It isn't part of the layout
    // file's own names, so it must be set before either runs.
    submit->setName("submit_button");

    onTap("diy_button", [this] { onDiyButtonClick(); });
    // The button stays visible while its function is locked; onDiyButtonClick asks again on each
    // tap and then goes no further.
    lockFunctionButton(MenuFunctionCode::DesignStudio, need<QzSprite>("diy_button"), 1);
    onTap("shop_button", [this] { onDressStoreButtonClick(); });

    // Task 105 opens topic 300 and task 209 topic 301. Any other task gives 0, which hides the
    // icon.
    const int helpTopic = m_taskId == 105 ? 300 : m_taskId == 209 ? 301 : 0;
    need<Node>("help_icon")->setVisible(helpTopic != 0);
    onButton("help_icon", [this, helpTopic] { GameHelpDialog::open(helpTopic, this); });
    onTap("lookbook_button", [this] { onLookBookButtonEvent(); });
    need<Node>("lookbook_button")->setVisible(leadsToLookBook());
    auto* tips = need<QzSprite>("suggestion_tips_button");
    tips->setVisible(!limitsAccessories() && FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::Suggestions));
    tips->loadSpriteTexture(suggestionButtonPicture(m_taskId));
    onTap("suggestion_tips_button", [this] {
        track("1");
        // The outfit is stored before the dialog opens, so it is there for a player who goes on to
        // another scene and comes back.
        keepOutfit();
        if (TipDialog* dialog = createSuggestionDialog(m_taskId, this)) dialog->show(this, SuggestionZ);
    });
    need<QzLayer>("boss_access_limit_layer")->setVisible(limitsAccessories());
    need<Node>("diy_button")->setVisible(true);
    showLayoutTexts();
}

void Room::onDiyButtonClick()
{
    if (!onLockFunctionButtonClick(MenuFunctionCode::DesignStudio)) return;
    track("3");
    playButtonEffect();
    openScene(GameNumber::DesignStudio);
}

void Room::adaptOnResolution()
{
    // Half of the spare room lies on each side of the layout, less the margin at top and bottom. A
    // layout 640 high in a view of 720 with a top margin of 10 gives above = 40 - 10 = 30, so
    // nodes at the top move up by 30. In a view just as high as the layout it is -10, and they
    // move down, clear of the margin.
    const Size layout = sceneJson()->contentSize();
    const float above = (m_visibleSize.height - layout.height) / 2 - m_marginTop;
    const float below = (m_visibleSize.height - layout.height) / 2 - m_marginBottom;
    const float aside = (m_visibleSize.width - layout.width) / 2;
    const auto shiftAll = [this](std::initializer_list<const char*> names, Vec2 by) {
        for (const char* name : names) shift(need<Node>(name), by);
    };
    shiftAll(
        {"back_button", "hint_button", "shop_button", "diy_button", "hint_requirment_layer", "boss_access_limit_layer"},
        {-aside, above});
    shiftAll({"special_offer_layer", "suggestion_tips_button", "lookbook_button"}, {-aside, -below});
    sceneJson()->findByName("submit_button")->setY(sceneJson()->findByName("submit_button")->y() - below);
    m_pTaskMenu->setX(m_pTaskMenu->x() + aside);
    m_pTaskMenu->adaptOnResolution(above, below);

    // The figure fills what buttons, requirements and wardrobe leave her.
    const auto* area = need<QzLayer>("model_layer");
    // The lower of two edges wins. With the area at y 100, 500 high, and above at 30, its top is
    // 630; requirements that end at 600 leave 600 - 24 = 576, so 576 is used. If below is 20, the
    // bottom is 80 and the figure gets a height of 496.
    const float top = std::min(area->y() + area->contentSize().height + above, requirementsBottom() - HatHeight);
    const float bottom = area->y() - below;
    placeFigure({area->x(), bottom, area->contentSize().width, top - bottom});
}

// --- rules of the level ---

bool Room::limitsAccessories() const { return isWorldBoss() || isMakeover(); }

int Room::accessoryCount() const
{
    // Counts the worn entries themselves, so lent accessories count too.
    return static_cast<int>(std::ranges::count_if(m_pRoomModel->outfit().clothesMap(),
                                                  [](const auto& worn) { return isAccessoriesItem(worn.second); }));
}

bool Room::isLent(int itemId) const { return std::ranges::find(m_limit.itemIds, itemId) != m_limit.itemIds.end(); }

bool Room::canBorrow(RoomScrollItem* entry) { return m_pTaskMenu->showPriceLayer(entry); }

void Room::dressClothes(int itemId)
{
    // The type is the item id without its last four digits: 120034 / 10000 gives 12. An accessory
    // for a slot already in use doesn't raise the count, so it may go on even at the limit; only
    // one for an empty slot is turned away.
    const bool isReplacement = m_pRoomModel->outfit().isItemInClothesSet(ItemTypeToDressType(itemId / 10000));
    if (limitsAccessories() && isAccessoriesItem(itemId) && !isReplacement &&
        accessoryCount() >= level_rules::MostAccessories)
        return tell("2542");
    RoomBase::dressClothes(itemId);
}

ClothesSet Room::withLentItems(ClothesSet outfit) const
{
    // The outfit is a copy, so the caller's stays as it was. Lent items go on last, over whatever
    // was chosen before, and this is how they survive clearing or loading an outfit.
    for (const int itemId : m_limit.itemIds)
        DressingRules::changeItem(outfit, ItemTypeToDressType(itemId / 10000), itemId, true);
    return outfit;
}

void Room::onItemChanged()
{
    RoomBase::onItemChanged();
    // The requirement rows and the accessory display depend on what is worn, and would show old
    // counts if a change didn't reload them.
    reloadRequirementSatisfiedStatus();
    reloadBossLimitLayer();
    showGuideHint();
    hideGuideBubble();
}

void Room::onChangeScrollType(RoomScrollType, RoomScrollType) { hideGuideBubble(); }

void Room::showItemTipLayer(int itemId)
{
    RoomBase::showItemTipLayer(itemId);
    ++s_hintShowTimes;
}

// --- buttons ---

void Room::track(const char* clickCode) const
{
    // In level 101 the back button sends "101" and "8"; a room with an activity type sends "0" as
    // its task.
    BrightmereHelper::trackSingleEvent("clickButton", {std::to_string(m_taskId), clickCode});
}

void Room::onLookBookButtonEvent()
{
    playButtonEffect();
    // The checks run from left to right and the first that stops the player ends the chain, so the
    // later ones don't add their own offers or messages.
    if (InitZipManager::offerMissingClothes(this) || offerMissingItems() || !mayPostOutfit()) return;
    BrightmereHelper::trackEvent(
        {BrightmereEvent("lookbook", {"1", "3"}), BrightmereEvent("clickButton", {std::to_string(m_taskId), "15"})});
    openScene(GameNumber::LookBookEdit,
              LookBookEditCommand::create({.enterMode = LookBookEditCommand::FromDressingRoom,
                                           .outfit = m_pRoomModel->outfit(),
                                           .backgroundId = roomBackground()}),
              true);
}

void Room::onClearButtonClicked()
{
    playButtonEffect();
    // Clearing goes back to the default set plus the level's lent items, not to an empty figure.
    m_pRoomModel->loadClothesSet(withLentItems(ClothesSet::getDefaultSet()), false, true);
    followOutfit(true);
}

void Room::onMemoryEntryClicked(const std::string& name)
{
    RoomBase::onMemoryEntryClicked(name);
    if (isMakeover()) return wearBestMakeover();
    if (isWorldBoss()) return askForBestAgainstBoss();
    ClothesSet outfit;
    // Any name other than "last" loads the best set.
    if (name == "last")
        DataManager::getInstance()->getTaskLastSet(m_taskId, outfit);
    else
        DataManager::getInstance()->getTaskBestSet(m_taskId, outfit);
    // With nothing stored the outfit stays empty, and the figure keeps what she wears.
    if (!outfit.clothesMap().empty()) wearOutfit(std::move(outfit));
}

void Room::wearOutfit(ClothesSet outfit)
{
    const PlayerData& player = GameManager::getInstance()->playerData;
    // Makeup, hair and dress types come from the player's present settings, not from the time when
    // the outfit was stored.
    outfit.makeupType = player.getMakeup();
    outfit.hairType = player.getHair();
    outfit.dressType = player.getDress();
    // A failed check only brings up the message; the outfit is loaded either way.
    if (!outfit.checkAvailable(m_taskId)) tell("1016");
    m_pRoomModel->loadClothesSet(withLentItems(std::move(outfit)), false, true);
}

void Room::stopTimers() const
{
    // For other kinds of task the two exit checks are left out.
    if (!TaskConfigHelper::isStoryTask(m_taskId) && !TaskConfigHelper::isAdvancedTask(m_taskId)) return;
    GameTimerManager::getInstance()->checkOnExitByType(GameTimerType::Level);
    GameTimerManager::getInstance()->checkOnExitByType(GameTimerType::LevelRoom);
}

void Room::onBackButtonClick()
{
    // The button's handler has already asked about the layer, but this method is public and can be
    // called without it. While a guide holds the player, the call ends here.
    if (hideBuyBgEntryLayer() || isHeldByGuide()) return;
    // A world boss room leaves by its own way, without the timer checks or the levelEnd event.
    if (isWorldBoss()) return goBackToBoss();
    stopTimers();
    const auto count = [](int itemId) { return std::to_string(owned(itemId)); };
    // Reading the duration also resets it, so it is taken once and kept for the event.
    const int seconds = GameTimerManager::getInstance()->getDurationAndReset(GameTimerType::LevelRoom);
    // Stamina and gold share one field, joined by a dot: 50 and 1200 become "50.1200".
    BrightmereHelper::trackSingleEvent(
        "levelEnd", {BrightmereHelper::brightmereLevel(m_taskId), count(ItemId::Stamina) + "." + count(ItemId::Gold),
                     count(ItemId::Diamonds), "0", "2", "0", "", std::to_string(seconds)});
    RoomBase::onBackButtonClick();
}

// --- guides ---

void Room::startGuides()
{
    // viewAppeared is asked first, and the entry trigger is checked only when it returns false and
    // the task lies beyond the player's furthest main task. With that at 105, task 106 triggers
    // the check and 105 doesn't.
    if (!GuideModel::viewAppeared("Room", this) && m_taskId > GameManager::getInstance()->maxMainTask)
        GuideModel::getInstance()->check(GuideTriggerType::RoomEntered, m_taskId);
}

void Room::showGuideHint()
{
    GuideModel* guides = GuideModel::getInstance();
    const ClothesSet& outfit = m_pRoomModel->outfit();
    // The slot name comes from getSaveBtn; until a guide has passed one, nothing is shown. After
    // that the outfit must be valid as a whole and also fill that slot.
    if (m_guideSlotName.empty() || !guides->needShowWeakGuideView() || !Scorer::validate(outfit) ||
        !outfit.isItemInClothesSet(StringTypeToDressType(m_guideSlotName)))
        return;
    guides->showWeakGuideView();
}

// It lies on her. What she does after its guide has ended shows that she has read it.
void Room::hideGuideBubble()
{
    if (!GuideModel::getInstance()->isRunning()) hideTipsBubbleFrame();
}

// The first two levels are played to their end.
bool Room::isHeldByGuide() const
{
    const std::string& guide = GuideModel::getInstance()->guideKey;
    // Under any other guide key these two tasks can be left like the rest.
    return (m_taskId == 101 && guide == "10100") || (m_taskId == 102 && guide == "10300");
}

QzBase* Room::getSaveBtn(const std::string& slotName)
{
    // The lookup also records the slot that showGuideHint waits for. An empty name keeps the one
    // recorded before.
    if (!slotName.empty()) m_guideSlotName = slotName;
    return convertToQzBase(sceneJson()->findByName("submit_button"));
}

QzBase* Room::getHintBtn() const { return sceneJson()->getSubBase("hint_button"); }

QzBase* Room::getBoutiqueBtn() const { return sceneJson()->getSubBase("shop_button"); }

QzBase* Room::getBgSprite() const { return sceneJson()->getSubBase("dressup_bg"); }

QzBase* Room::getRequirmentLayer() const { return sceneJson()->getSubBase("requirment_bg"); }

QzBase* Room::getRequirmentSearchBtn() const
{
    // The guide points at the first requirement's button; without requirements there is no row to
    // take it from.
    return m_requirmentRows.empty() ? nullptr : m_requirmentRows.front().searchButton;
}
