/*
 * Runs the buttons beside the menu from two tables, one of functions and one of changes.
 * initSideMenu notes where the layout put the function buttons and hides them, so it has to run
 * before openFunction, which deals those places out to the open ones. A tap passes through
 * onFunctionClicked to a panel or a list. Once that is up, setPanel calls refreshFunctionButtons,
 * which picks the pictures from the menu's status and list. Undoing and the memory entries are
 * left to the room.
 */
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/util/items/ItemKinds.h"

#include <algorithm>
#include <functional>

// The buttons at the menu's side: lists that aren't categories of clothes, and undoing.
namespace {

struct FunctionButton {
    RoomMenuStatus function;
    const char* name;    // in the layout and in the pictures' names
    RoomScrollType list; // None: a panel
    // Null where taps aren't tracked; onFunctionClicked checks for it.
    const char* clickCode;
};
// In the order in which they stand.
constexpr FunctionButton functions[] = {
    {RoomMenuStatus::Favorites, "favorite", RoomScrollType::Favorites, "10"},
    {RoomMenuStatus::Skin, "skin", RoomScrollType::Skins, "11"},
    {RoomMenuStatus::Background, "bg", RoomScrollType::Backgrounds, "12"},
    {RoomMenuStatus::Outfit, "outfit", RoomScrollType::Outfits, "13"},
    {RoomMenuStatus::SpecialModel, "posture", RoomScrollType::SpecialModels, nullptr},
    {RoomMenuStatus::Memory, "memory", RoomScrollType::None, "14"},
};

struct ChangeButton {
    const char* name;
    void (RoomBase::*change)();
    const char* clickCode;
};
constexpr ChangeButton changes[] = {{"clear_button", &RoomBase::onClearButtonClicked, "5"},
                                    {"prev_button", &RoomBase::onPrevButtonClicked, "6"},
                                    {"next_button", &RoomBase::onNextButtonClicked, "7"}};

std::string nodeName(const FunctionButton& button) { return std::string(button.name) + "_button"; }

// The function must be in the table, because the result of the search is dereferenced unchecked.
// Main, List and Accessories have no button here.
const FunctionButton& buttonOf(RoomMenuStatus function)
{
    return *std::ranges::find(functions, function, &FunctionButton::function);
}

} // namespace

void RoomMenuLayer::initSideMenu()
{
    for (const FunctionButton& button : functions) {
        auto* node = need<QzSprite>(nodeName(button));
        m_sideButtonPositions.push_back(node->position());
        node->setVisible(false);
    }
    for (const ChangeButton& button : changes) {
        onTap(button.name, [this, button] {
            std::invoke(button.change, m_pRoom);
            trackClick(button.clickCode);
        });
    }
    for (const char* name : {"last", "best"})
        PBase::enlargeButtonTouchRect(
            onTap(std::string(name) + "_button", [this, name] { m_pRoom->onMemoryEntryClicked(name); }), 2, 2);
}

void RoomMenuLayer::openFunction(RoomMenuStatus function)
{
    m_openFunctions.insert(function);
    onTap(nodeName(buttonOf(function)), [this, function] { onFunctionClicked(function); });
    // Places are dealt from the first one at each call, in the order of the table. With Skin and
    // Memory open, Skin takes place 0 and Memory place 1; opening Background then moves Memory on
    // to place 2.
    auto place = m_sideButtonPositions.begin();
    for (const FunctionButton& button : functions) {
        if (!isOpenFunction(button.function)) continue;
        auto* node = need<QzSprite>(nodeName(button));
        node->setVisible(true);
        node->setPosition(*place++);
    }
}

void RoomMenuLayer::onFunctionClicked(RoomMenuStatus function)
{
    playButtonEffect();
    // A disabled outfit button still takes taps, and answers them with a message instead of the
    // list.
    if (function == RoomMenuStatus::Outfit && !m_isOutfitEnabled) return m_pRoom->tell("1017");
    const FunctionButton& button = buttonOf(function);
    if (button.list == RoomScrollType::None)
        showMenuByRoomMenuStatus(function);
    else
        showRoomScrollByRoomScrollType(button.list);
    if (button.clickCode) trackClick(button.clickCode);
}

void RoomMenuLayer::setOutfitFunctionEnabled(bool enabled)
{
    // Before the outfit button is opened this does nothing and doesn't remember the value, so open
    // it first.
    if (!isOpenFunction(RoomMenuStatus::Outfit)) return;
    m_isOutfitEnabled = enabled;
    need<QzSprite>("outfit_button")->setGrayEnabled(!enabled);
}

void RoomMenuLayer::showUndoButtons(bool canUndo, bool canRedo)
{
    constexpr uint8_t Pale = 120;
    need<QzSprite>("prev_button")->setOpacity(canUndo ? 255 : Pale);
    need<QzSprite>("next_button")->setOpacity(canRedo ? 255 : Pale);
}

void RoomMenuLayer::refreshFunctionButtons()
{
    // The pieces of an outfit count as its list, so the outfit button stays chosen while they are
    // shown.
    const bool showsPieces = m_curScrollType == RoomScrollType::OutfitDetails;
    const RoomScrollType shown = showsPieces ? RoomScrollType::Outfits : m_curScrollType;
    for (const FunctionButton& button : functions) {
        const bool isChosen =
            button.list == RoomScrollType::None ? m_menuStatus == button.function : shown == button.list;
        const std::string picture = std::string("game/ui/system/dressup/dressUpblock_") + button.name;
        need<QzSprite>(nodeName(button))->loadSpriteTexture(picture + (isChosen ? "_choose.png" : ".png"));
    }
}
