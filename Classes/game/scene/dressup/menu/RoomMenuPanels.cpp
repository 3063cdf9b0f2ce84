/*
 * Switches the menu between its panels and moves it out and in while it does. Requests come in
 * through pressCategory, stepBack and showMenuByRoomMenuStatus or from the lists, and hand slide a
 * change that runs while the menu is outside. The change ends in setPanel, the one place that sets
 * the status and the kind of list and tells the room. m_isSliding guards the whole run: a request
 * that comes meanwhile is dropped, not queued.
 */
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "framework/layouts/QzLayerJson.h"

// What the menu shows, and how it slides from one panel to the next.
namespace {

constexpr float SlideTime = 0.25f;

const char* panelName(RoomMenuStatus status)
{
    if (status == RoomMenuStatus::Accessories) return "choose_acces";
    return status == RoomMenuStatus::Memory ? "choose_memory" : "choose_main";
}

// Relies on the order of the enum, from Head to Special. stepBack leads from these lists to the
// accessories.
bool isAccessoryList(RoomScrollType kind) { return kind >= RoomScrollType::Head && kind <= RoomScrollType::Special; }

// One step of the guides waits for the answer to a question; others for an entry to point at.
void tellGuideOfList(RoomScrollType kind)
{
    if (kind == RoomScrollType::Search || kind == RoomScrollType::OutfitDetails)
        GuideModel::getInstance()->completeStep("100908");
    else if (kind != RoomScrollType::None)
        GuideModel::getInstance()->find();
}

} // namespace

float RoomMenuLayer::slideDistance() { return need<QzSprite>("dressup_frame")->getContentRectInWorld().width; }

// Acts on the panel of the moment: slide disables the old one before the change and enables the
// new one after it.
void RoomMenuLayer::setPanelEnabled(bool enabled)
{
    if (QzBase* panel = convertToQzBase(m_pCurPanel)) panel->setEnabled(enabled, true);
}

void RoomMenuLayer::slide(std::function<void()> change)
{
    if (m_isSliding) return;
    m_isSliding = true;
    setPanelEnabled(false);
    const Vec2 rest = position();
    // With the menu at x 500 and a frame 300 wide, it moves to 800, changes there and returns to
    // 500.
    const Vec2 outside = rest + Vec2{slideDistance(), 0};
    runAction(act::sequence({
        act::ease(act::moveTo(SlideTime, outside), Easing::SineIn),
        act::call(std::move(change)),
        act::ease(act::moveTo(SlideTime, rest), Easing::SineOut),
        act::call([this] {
            setPanelEnabled(true);
            // Cleared before the guide is told, since a request made while it is set would be
            // dropped.
            m_isSliding = false;
            tellGuideOfList(m_curScrollType);
        }),
    }));
}

void RoomMenuLayer::slideOnce(bool out)
{
    if (m_isSliding) return;
    m_isSliding = true;
    setPanelEnabled(false);
    // Noted on the way out and used on the way in, so moving out has to come first. The panel
    // stays disabled until the menu is back.
    if (out) m_restPosition = position();
    runAction(act::sequence({
        act::moveTo(SlideTime, m_restPosition + Vec2{out ? slideDistance() : 0, 0}),
        act::call([this, out] {
            m_isSliding = false;
            if (!out) setEnabled(true, true);
        }),
    }));
}

void RoomMenuLayer::moveOutMenu() { slideOnce(true); }

void RoomMenuLayer::moveInMenu() { slideOnce(false); }

void RoomMenuLayer::setPanel(Node* panel, RoomMenuStatus status, RoomScrollType kind, const Head& head)
{
    if (m_pCurPanel) m_pCurPanel->setVisible(false);
    m_pCurPanel = panel;
    panel->setVisible(true);
    need<Node>("back_block")->setVisible(head.back);
    need<Node>("sort_layer")->setVisible(head.sort);
    need<Node>("search_scroll_layer")->setVisible(head.title);
    const bool isOfDrawers = status == RoomMenuStatus::Main || status == RoomMenuStatus::Accessories;
    // The title rules the filter out: a list of search results is sortable, but shown with a title
    // it gets no filter button.
    need<Node>("filter_layer")->setVisible(isOfDrawers || (isSortable(kind) && !head.title));
    foldSortMenu(true);

    // Both have to be set before refreshFunctionButtons, which reads them to find the chosen
    // button.
    m_menuStatus = status;
    const RoomScrollType former = std::exchange(m_curScrollType, kind);
    refreshFunctionButtons();
    m_pRoom->onChangeScrollType(former, kind);
}

void RoomMenuLayer::showMenuByRoomMenuStatus(RoomMenuStatus status)
{
    using enum RoomMenuStatus;
    // The other statuses belong to lists and are ignored here. While a list is shown the status is
    // List, so the way back to Main isn't taken for a repeat.
    if (status == m_menuStatus || (status != Main && status != Accessories && status != Memory)) return;
    slide([this, status] {
        removeList();
        removeSubCategoryMenu();
        refreshAccessMark();
        setPanel(need<QzLayer>(panelName(status)), status, RoomScrollType::None, {.back = status != Main});
    });
}

void RoomMenuLayer::stepBack()
{
    if (m_curScrollType == RoomScrollType::OutfitDetails)
        showRoomScrollByRoomScrollType(RoomScrollType::Outfits);
    else
        showMenuByRoomMenuStatus(isAccessoryList(m_curScrollType) ? RoomMenuStatus::Accessories : RoomMenuStatus::Main);
}

void RoomMenuLayer::pressCategory(const std::string& name)
{
    playButtonEffect();
    // The name must be a known category, as at() throws for others.
    CategoryButton& button = m_categories.at(name);
    if (button.state() == CategoryButton::Empty)
        return m_pRoom->showTextTip(TextHelper::translateEntryByParamName("partempty"));
    if (button.state() == CategoryButton::Locked)
        return m_pRoom->showTextTip(TextHelper::translateEntryByParamName("partlimit"));
    // Caught before the names are converted, because this button leads to a panel of further
    // categories and not to a list.
    if (name == "access") return showMenuByRoomMenuStatus(RoomMenuStatus::Accessories);
    showRoomScrollByRoomScrollType(DressTypeToRoomScrollType(StringTypeToDressType(name)));
}
