/*
 * Runs the dressing room that has no level: it builds the scene, dresses the figure and passes her
 * outfit on to the saved look, a box or the lookbook editor. She arrives either in the player's
 * saved look or in the outfit of a RoomCommand. updateEnterCommand() writes the mode, outfit,
 * background and lookbook values into a new command, and executeEnterCommand() reads them back, so
 * the two must agree on every field. m_mode decides what a return restores and is set before
 * another scene opens. m_chosenBox follows the outfit list and controls the name above the figure.
 */
#include "Classes/game/scene/wardrobe/FreeDressRoom.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/lookbook/LBEventModel.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/wardrobe/AvatarSettingDialog.h"
#include "Classes/game/scene/wardrobe/CustomOutfitDialog.h"
#include "Classes/game/scene/wardrobe/TextPopups.h"
#include "Classes/game/util/items/DressingRules.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/phone/GameTimerManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "Classes/game/util/wardrobe/WardrobeDeals.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"

namespace {

constexpr int SaveButton = 10060, CustomOutfitButton = 10061, DoneButton = 10062;
constexpr int MenuZOrder = 2000, GreetingZOrder = 2020, RenameZOrder = 2500;

const PlayerData& player() { return GameManager::getInstance()->playerData; }

// Gives null both when there is no such entry and when it belongs to another scene, so one test
// covers both cases.
SceneEntry* entryBelow(GameNumber scene)
{
    SceneEntry* below = SceneManager::getInstance()->lastEntry();
    return below && below->number() == scene ? below : nullptr;
}

} // namespace

// The command is not needed here; the room reads it later through enterCommand().
PBase* createFreeDressRoom(SceneEnterCommand*) { return engine::create<FreeDressRoom>(); }

// The order matters: the menu and buttons come after the layouts, and adaptOnResolution() comes
// last because it moves the buttons, the menu and the figure.
bool FreeDressRoom::init()
{
    if (!RoomBase::init()) return false;
    initSceneJson("game/json/UI/System/dressup/free/free_dressup.json");
    m_pRoomLayout = QzLayerJson::create("game/json/UI/System/dressup/UI_Dressup_002.json");
    if (!sceneJson() || !m_pRoomLayout) return false;
    m_pRoomLayout->setVisible(false);
    addChild(m_pRoomLayout);

    // Set before initBackground(), since roomBackground() answers with this field.
    m_roomBgId = player().imageBgId;
    initBackground();
    m_pRoomModel = RoomModel::create();
    // The figure takes the z-order of the layer that marks her place, so she is drawn at the depth
    // the layout planned.
    sceneJson()->addChild(m_pRoomModel, need<QzLayer>("model_layer")->zOrder());
    if (!initRoomMenu()) return false;

    initButtons();
    initGreetingButtons();
    adaptOnResolution();
    return true;
}

bool FreeDressRoom::initRoomMenu()
{
    if (!addRoomMenu(RoomMenuLayer::create(this), MenuZOrder)) return false;
    using enum RoomMenuStatus;
    // These sections are opened before refreshCategories(), so that the refresh already finds them
    // open.
    for (const RoomMenuStatus function : {Favorites, Skin, Outfit, SpecialModel, Background})
        m_pRoomMenu->openFunction(function);
    m_pRoomMenu->refreshCategories();
    return true;
}

void FreeDressRoom::initButtons()
{
    onButton("back_button", [this] { onBackButtonClick(); });
    onButton("share_button", [this] { onShareButtonClick(); });
    initShareBonusButton();

    onButton("closet_button", [this] { takeShortcut(GameNumber::Cloakroom, nullptr); });
    onButton("boutique_button", [this] { takeShortcut(GameNumber::DressStore, DressStoreCommand::create(1, -1)); });
    onButton("design_button", [this] { takeShortcut(GameNumber::DesignStudio, nullptr); });
    lockFunctionButton(features::DesignStudio, need<QzSprite>("design_button"), 1);
    // This button and the done button share goToEditor(). The mode they pass decides how the room
    // is restored afterwards.
    onButton("lookbook_button", [this] { goToEditor(Mode::BackFromEditor); });
    need<Node>("lookbook_button")->setVisible(leadsToLookBook());

    m_pSaveButton = putButton(SaveButton, [this] { onSaveButtonClick(); });
    m_pSaveButton->setName("save_button");
    m_pCustomOutfitButton = putButton(CustomOutfitButton, [this] { onCustomOutfitButtonClick(); });
    m_pCustomOutfitButton->setName("custom_outfit_button");
    m_pDoneButton = putButton(DoneButton, [this] { goToEditor(Mode::ForLookBook); });
    m_pDoneButton->setName("done_button");
    // Stays hidden until showLookBookMode() puts it in the place of the save and box buttons.
    m_pDoneButton->setVisible(false);
    onTap("outfitname_layer", [this] { renameChosenBox(); })->noClickMoveEffect();
}

void FreeDressRoom::adaptOnResolution()
{
    const auto move = [this](std::initializer_list<const char*> names, Vec2 edge) {
        for (const char* name : names) moveWithEdge(need<Node>(name), edge, *this);
    };
    move({"back_button", "share_button_layer", "mood_button"}, {-1, 1});
    move({"closet_button", "design_button", "boutique_button"}, {1, 1});
    move({"outfitname_layer"}, {0, 1});
    move({"lookbook_button"}, {-1, -1});
    for (Node* button : {m_pSaveButton, m_pCustomOutfitButton, m_pDoneButton}) moveWithEdge(button, {-1, -1}, *this);

    // The extra height is split evenly and each margin is taken off its own half. With 200 more, a
    // top margin of 40 and none at the bottom, above is 60 and below is 100.
    const float more = roomBeyondDesign().height / 2;
    const float above = more - m_marginTop, below = more - m_marginBottom;
    moveWithEdge(m_pRoomMenu, {1, 0}, *this);
    m_pRoomMenu->adaptOnResolution(above, below);
    // The buttons above the menu stay clear of it.
    const float pushed = pushedFromAbove(*this, 20);
    // Comes after the move to the edges, on top of it. A push of 30 takes these buttons 30 to the
    // left, the mood button 15 to the left and the menu's own buttons 30 down.
    for (const char* button : {"closet_button", "design_button", "boutique_button"})
        shift(need<Node>(button), {-pushed, 0});
    shift(need<Node>("mood_button"), {-pushed / 2, 0}); // and so does the one beside them
    for (const char* button : {"favorite_button", "skin_button", "bg_button", "outfit_button", "posture_button"})
        shift(m_pRoomMenu->need<Node>(button), {0, -pushed});

    // The greeting keeps its place above her shoulder.
    const auto* area = need<QzLayer>("model_layer");
    // The area grows at both ends. With y 100, height 800, above 60 and below 100, it starts at 0
    // and is 960 high, so its top rises from 900 to 960.
    placeFigure({area->x(), area->y() - below, area->contentSize().width, area->contentSize().height + above + below});
    auto* greeting = need<QzLayer>("greeting_display_layer");
    // Measured after placeFigure(), because it needs her final position and height. The sideways
    // distance comes from the layout, the upward one from her height.
    const Vec2 offset{greeting->x() - m_pRoomModel->x(), m_pRoomModel->boundingBox().height};
    greeting->setZOrder(GreetingZOrder);
    greeting->setPosition(m_pRoomModel->position() + offset);
    greeting->followNode(m_pRoomModel, offset, false, false);
}

// --- coming and going ---

void FreeDressRoom::playGameBgMusic()
{
    AudioHelper::getInstance()->returnsToRoom = true; // the music begins at once
    RoomBase::playGameBgMusic();
}

void FreeDressRoom::changeToExecuteEnterCommon()
{
    // With a RoomCommand the outfit comes from executeEnterCommand(), so the saved look is left
    // alone here.
    if (!commandAs<RoomCommand>(enterCommand())) arriveInSavedLook();
    RoomBase::changeToExecuteEnterCommon();
}

// A studio may have used up some of it since.
void FreeDressRoom::arriveInSavedLook()
{
    // The loop walks this copy while the changes go into the other, so the map is not altered
    // during the walk. Placeholders are skipped, and a slot whose item she no longer owns is set
    // to 0.
    const ClothesSet saved = player().getClothesSet();
    ClothesSet outfit = saved;
    for (const auto& [slot, itemId] : saved.clothesMap())
        if (!ClothesSet::isPlaceholder(itemId) && !owns(itemId)) DressingRules::changeItem(outfit, slot, 0, true);
    // The second argument is false as soon as one item had to be taken off.
    arriveIn(outfit, outfit == saved);
}

void FreeDressRoom::executeEnterCommand()
{
    RoomBase::executeEnterCommand();
    const auto* command = commandAs<RoomCommand>(enterCommand());
    if (!command) return;
    // A copy, so that the check can work on it without touching the set in the command.
    ClothesSet outfit = command->clothesSet;
    const bool isComplete = checkClothesSet(outfit, {});
    arriveIn(outfit, isComplete);
    // Held for the whole visit: goToEditor() may reuse it, and updateEnterCommand() passes it on.
    m_followUpCommand = command->followUpCommand;

    // taskId carries the mode, here 998. This return takes over only the outfit and the follow-up
    // command, and skips the background and the focused item.
    if (Mode{command->taskId} == Mode::BackFromEditor) {
        m_mode = Mode::BackFromEditor;
        return;
    }
    // For 999 the two card values are the event and the card template. They go back into the same
    // fields in updateEnterCommand().
    if (Mode{command->taskId} == Mode::ForLookBook) {
        m_mode = Mode::ForLookBook;
        m_eventId = command->cardValue1;
        m_cardTemplateId = command->cardValue2;
        showLookBookMode();
    }
    // Zero or less means that the command names no background, and the one from init() stays.
    if (command->roomBgId > 0) {
        m_roomBgId = command->roomBgId;
        showBackground(m_roomBgId);
    }
    m_pRoomMenu->showDefaultItemMenu(command->focusItemId);
}

void FreeDressRoom::showLookBookMode()
{
    for (const char* name : {"share_button_layer", "mood_button", "lookbook_button", "greeting_display_layer"})
        need<Node>(name)->setVisible(false);
    m_pSaveButton->setVisible(false);
    m_pCustomOutfitButton->setVisible(false);
    m_pDoneButton->setVisible(true);
}

// The counterpart of executeEnterCommand(). Mode::Free is written as 0, which matches neither
// special mode, so the background and the focused item are then restored.
void FreeDressRoom::updateEnterCommand(int)
{
    RoomCommand* command = RoomCommand::create({.taskId = static_cast<int>(m_mode),
                                                .clothesSet = m_pRoomModel->outfit(),
                                                .roomBgId = m_roomBgId,
                                                .cardValue1 = m_eventId,
                                                .cardValue2 = m_cardTemplateId,
                                                .followUpCommand = m_followUpCommand});
    SceneManager::getInstance()->updateTopEntryCommand(GameNumber::FreeDressRoom, command);
}

void FreeDressRoom::onEntered()
{
    RoomBase::onEntered();
    // The timer check on entering is made only when the lookbook's home page lies below, while
    // onLeave() makes its check in any case.
    if (entryBelow(GameNumber::LookBookHomePage))
        GameTimerManager::getInstance()->checkOnEnterByType(GameTimerType::FreeDressRoom);
}

void FreeDressRoom::onLeave()
{
    GameTimerManager::getInstance()->checkOnExitByType(GameTimerType::FreeDressRoom);
    const auto flag = [](bool is) { return is ? "1" : "0"; };
    // After a save the outfit can equal the saved look again, so the comparison alone would miss
    // that visit. The flag covers it.
    const bool hasDressed = m_isAvatarSet || m_pRoomModel->outfit() != player().getClothesSet();
    BrightmereHelper::trackSingleEvent("fitting",
                                       {"1", flag(hasDressed), flag(m_isAvatarSet), flag(m_isGreetingChanged)});
    RoomBase::onLeave();
    m_followUpCommand = nullptr;
}

void FreeDressRoom::onBackButtonClick()
{
    // If the layer for buying a background was open, this press only closes it and she stays in
    // the room.
    if (!hideBuyBgEntryLayer()) RoomBase::onBackButtonClick();
}

// --- buttons ---

void FreeDressRoom::onSaveButtonClick()
{
    // The callback keeps its own copy, so the portrait shows the outfit that was saved even if she
    // has changed since. m_isAvatarSet is set there too, not at the click.
    const ClothesSet outfit = m_pRoomModel->outfit();
    const auto showPortrait = [this, outfit] {
        m_isAvatarSet = true;
        openAvatarSettingDialog(this, outfit);
    };
    saveUserImage(outfit, m_roomBgId, whileShown(showPortrait));
}

// Either returns to an editor that lies directly below or opens a new one. Both ways hand over the
// current outfit and background.
void FreeDressRoom::goToEditor(Mode onReturn)
{
    playButtonEffect();
    // Told once, she may show to everybody what she has put on for it.
    if (LBEventModel::getInstance()->isOver(m_eventId)) {
        m_eventId = 0;
        return showEventIsOver(this, [] {});
    }
    // Nothing has been changed yet at this point, so a refusal leaves the mode and the commands as
    // they were.
    if (!mayPostOutfit() || InitZipManager::offerMissingClothes(this)) return;

    SceneEntry* editor = entryBelow(GameNumber::LookBookEdit);
    // The command is taken from the editor below if there is one, otherwise from the follow-up
    // command. If that is missing or of another type, a new one is made.
    auto* command = commandAs<LookBookEditCommand>(editor ? editor->command() : m_followUpCommand.get());
    if (!command) command = LookBookEditCommand::create();
    command->outfit = m_pRoomModel->outfit();
    command->backgroundId = m_roomBgId;
    // The waiting editor gets the new outfit through its own command and keeps its event and card
    // template. Calling PBase directly goes past this room's own handling of the back button.
    if (editor) {
        command->enterMode = LookBookEditCommand::FromFreeRoom;
        editor->setCommand(command);
        return PBase::onBackButtonClick();
    }
    if (onReturn == Mode::BackFromEditor) BrightmereHelper::trackSingleEvent("lookbook", {"", "1", "5", "", ""});
    // Set before the scene opens, so that updateEnterCommand() can record it for the way back.
    m_mode = onReturn;
    command->eventId = m_eventId;
    command->cardTemplateId = m_cardTemplateId;
    openScene(GameNumber::LookBookEdit, command, true);
}

void FreeDressRoom::takeShortcut(GameNumber scene, SceneEnterCommand* command)
{
    // A locked studio stops here, before the sound and before the mode changes.
    if (scene == GameNumber::DesignStudio && !onLockFunctionButtonClick(features::DesignStudio)) return;
    playButtonEffect();
    // Otherwise the return from the shortcut would be treated as one from the editor and skip the
    // background. ForLookBook is kept, since the visit still belongs to the post.
    if (m_mode == Mode::BackFromEditor) m_mode = Mode::Free;
    openScene(scene, command, true);
}

void FreeDressRoom::onClearButtonClicked()
{
    RoomBase::onClearButtonClicked();
    // An undressed figure no longer wears a box, so its name goes too.
    chooseBox({});
}

// --- boxes ---

void FreeDressRoom::onCustomOutfitButtonClick()
{
    const ClothesSet& outfit = m_pRoomModel->outfit();
    if (!outfit.checkIsDressClothes()) {
        playButtonEffect();
        return tell("1005");
    }
    std::vector<int> itemIds;
    // Only the item ids go into the box; the slots are dropped.
    for (const auto& [slot, itemId] : outfit.clothesMap()) itemIds.push_back(itemId);
    openCustomOutfitDialog(this, std::move(itemIds));
    // The list of outfits is about to be out of date.
    if (m_pRoomMenu->curScrollType() == RoomScrollType::Outfits)
        m_pRoomMenu->showMenuByRoomMenuStatus(RoomMenuStatus::Main);
}

void FreeDressRoom::onOutfitEntryClicked(RoomScrollItem* entry)
{
    const auto* box = dynamic_cast<const CustomOutfitBase*>(entry->getItemBase());
    // Read before the base class handles the tap, because that may change the selection. An entry
    // that is already selected is being taken off, and one that is no box gives null.
    const bool isPutOn = box && !entry->getSelectStatus();
    RoomBase::onOutfitEntryClicked(entry);
    chooseBox(isPutOn ? std::optional(box->index) : std::nullopt);
}

void FreeDressRoom::onChangeScrollType(RoomScrollType, RoomScrollType kind)
{
    // The name belongs to the list of outfits, so a change to any other list clears the choice.
    if (kind != RoomScrollType::Outfits) chooseBox({});
}

// An empty value, or an index without a record, hides the name. Otherwise the layer appears with
// the name as it is now, so calling this again for the same box also refreshes it.
void FreeDressRoom::chooseBox(std::optional<int> box)
{
    m_chosenBox = box;
    const CustomOutfitBase* record = box ? ItemDataManager::getInstance()->getCustomOutfitByIndex(*box) : nullptr;
    need<Node>("outfitname_layer")->setVisible(record);
    if (!record) return;
    auto* place = need<QzLayer>("editname_name_label");
    // Uses the label that the place already holds, and creates one only when there is none.
    Label* label = place->userObject() ? place->userObjectAs<Label>() : UILabelHelper::createLabel(place);
    TextHelper::setAndSubInputLabel(record->name, label, place->contentSize().width);
}

void FreeDressRoom::renameChosenBox()
{
    if (!m_chosenBox) return;
    // The index is copied, so the callback refers to the box that was renamed even if the choice
    // has changed meanwhile.
    const auto showName = [this, box = *m_chosenBox] {
        chooseBox(box);
        // The list on view may be missing or lack this box, and then only the name above the
        // figure is refreshed. The box's index serves as the item id in the search.
        const RoomScrollLayer* list = m_pRoomMenu->getCurViewRoomScrollLayer();
        if (RoomScrollItem* entry = list ? list->getRoomItemByItemId(box) : nullptr)
            entry->setStringName(entry->getItemBase()->name);
    };
    openUpdateOutfitNameDialog(this, *m_chosenBox, RenameZOrder, whileShown(showName));
}
