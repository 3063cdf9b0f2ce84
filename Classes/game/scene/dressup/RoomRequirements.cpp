/*
 * Builds the panel of requirements, counts how far the worn outfit satisfies them and shows that
 * in text, style and icon. Rows are cloned from one layer of the layout, and m_requirmentRows must
 * keep the order of m_taskRequirment, since the same index is used for both.
 * reloadRequirementSatisfiedStatus sets isMet, on which the search buttons and the check before
 * submitting depend. The hint and submit dialogs are made on first use and kept.
 */
#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/dressup/RoomTaskSubmitDialog.h"
#include "Classes/game/scene/dressup/TaskHintDialog.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/LevelRules.h"
#include "engine/animation/Action.h"

#include <algorithm>
#include <limits>

// What the level asks for: a panel with a row for each requirement, and what counts as satisfying it.
namespace {

constexpr int OpenStyle = 102, MetStyle = 252, AccessoryStyle = 1063, FullStyle = 7035;
constexpr int DialogZOrder = 500;
constexpr float SmallButtonReach = 1.6f; // small buttons are hit beside them, too
constexpr float RowPadding = 20, RowGap = 5, SlideTime = 0.3f, VisibleEdge = 45;
const std::string searchPicture = "game/ui/system/dressup/derssup_search_icon.png";
const std::string metPicture = "game/ui/system/dressup/level_requirements/requirements_ok.png";

QzLayer* labelPlace(const QzLayer* row)
{
    return dynamic_cast<QzLayer*>(row->findByName("open_requirment_name_label"));
}

std::string rowText(const DressLimitStruct& requirement, int count)
{
    std::string text = requirement.text + "    " + outOf(count, requirement.count);
    TextHelper::replaceLineBreak(text);
    return text;
}

void showStyledText(QzLayer* place, const std::string& text, int style)
{
    // The label hangs on its place as user object, so a refresh reuses it. addRequirement reads it
    // from there to find the row's height.
    auto* label = place->userObjectAs<Label>();
    if (!label) label = UILabelHelper::createLabel(place);
    UILabelHelper::reloadLabelWithConfig(label, text, style);
    TextHelper::setLabelDisplayWidth(label, place->contentSize().width);
}

} // namespace

void Room::initRequirmentLayer()
{
    m_taskRequirment = LevelLimitConfig::getDressLimitByTaskId(m_taskId);
    // A search index is stored in the enter command and points into this list, so the order has to
    // be the same when the room opens again.
    std::ranges::sort(m_taskRequirment, {}, &DressLimitStruct::id);
    auto* panel = need<QzLayer>("hint_requirment_layer");
    panel->setVisible(!m_taskRequirment.empty());
    // Without rows areRequirementsMet is true, and nothing holds the outfit back.
    if (m_taskRequirment.empty()) return;

    auto* title = need<QzSprite>("requirment_title_open_btn");
    title->setOnClick([this](Node*, QzTouchEvent&) { slideRequirements(); });
    enlargeButtonTouchRect(title, SmallButtonReach, SmallButtonReach);
    auto* original = need<QzLayer>("open_requirment_layer");
    original->setVisible(false);
    for (const DressLimitStruct& requirement : m_taskRequirment)
        m_requirmentRows.push_back(addRequirement(requirement, original));

    // Rows hang below the title, and the panel's background reaches around them.
    float place = original->y() + original->contentSize().height;
    // With the original at y 100 and 40 high, place starts at 140. Two rows of 45 and the gap of 5
    // put it at 90 and then 40, so the background below grows by 60.
    for (const RequirementRow& row : m_requirmentRows) {
        place -= row.layer->contentSize().height + RowGap;
        row.layer->setY(place);
    }
    auto* background = need<QzSprite>("requirment_bg");
    const float growth = original->y() - place;
    background->setContentSize({background->contentSize().width, background->contentSize().height + growth});
    // Moving down by half the growth keeps the upper edge of a sprite that is anchored at its
    // centre where it was.
    background->setY(background->y() - growth / 2);
}

float Room::requirementsBottom()
{
    if (limitsAccessories()) return need<QzLayer>("boss_access_limit_layer")->y();
    const auto* panel = need<QzLayer>("hint_requirment_layer");
    // The background's box is relative to the panel, hence the sum. A hidden panel gives the
    // largest float, so that it sets no bound for what is compared with it.
    return panel->isVisible() ? panel->y() + need<QzSprite>("requirment_bg")->boundingBox().bottom()
                              : std::numeric_limits<float>::max();
}

Room::RequirementRow Room::addRequirement(const DressLimitStruct& requirement, QzLayer* original)
{
    auto* row = dynamic_cast<QzLayer*>(original->clone(false, true)->nodeInstance());
    row->setVisible(true);
    original->parent()->addChild(row, original->zOrder());
    QzLayer* place = labelPlace(row);
    // The text has to be in place before the height is read: a label 60 high makes a row of 80,
    // with its parts centred at 40.
    if (place) showStyledText(place, rowText(requirement, 0), OpenStyle);
    const auto* label = place ? place->userObjectAs<Node>() : nullptr;
    const float height = (label ? label->contentSize().height : 0) + RowPadding;
    row->setContentSize({row->contentSize().width, height});
    for (const Ref<Node>& part : row->children()) part->setY(height / 2);
    if (Node* background = row->findByName("open_list_bg"))
        background->setContentSize({background->contentSize().width, height});

    auto* button = dynamic_cast<QzSprite*>(row->findByName("open_requirment_search_btn"));
    // The caller appends the row after this returns, so the present size is the index that the row
    // will get, 0 for the first.
    const std::size_t index = m_requirmentRows.size();
    if (!button) return {row, nullptr};
    enlargeButtonTouchRect(button, SmallButtonReach, 1);
    button->setOnClick([this, index](Node*, QzTouchEvent&) {
        // With the panel aside a met row shows the met picture in place of the search icon, so a
        // tap on it does nothing. With the panel open the search still works.
        if (m_isPanelAside && m_requirmentRows[index].isMet) return;
        playButtonEffect();
        showSearchMenu(m_taskRequirment[index], static_cast<int>(index), 0);
    });
    return {row, button};
}

int Room::getRoomModelDressLimitStatisfied(const DressLimitStruct& requirement) const
{
    // Works on a copy, so the figure keeps its clothes. Lent pieces and those in slots that the
    // limit forbids don't count: three fitting pieces of which one is lent give 2, and a
    // requirement of 3 stays unmet.
    ClothesSet outfit = m_pRoomModel->outfit();
    for (const DressType slot : outfit.getKeyList())
        if (isLent(outfit.getItem(slot)) || !m_limit.allows(slot)) outfit.removeItem(slot);
    return outfit.getDressLimitStatisfied(requirement);
}

void Room::reloadRequirementSatisfiedStatus()
{
    for (std::size_t i = 0; i < m_requirmentRows.size(); ++i) {
        RequirementRow& row = m_requirmentRows[i];
        const int count = getRoomModelDressLimitStatisfied(m_taskRequirment[i]);
        row.isMet = count >= m_taskRequirment[i].count;
        if (QzLayer* place = labelPlace(row.layer))
            showStyledText(place, rowText(m_taskRequirment[i], count), row.isMet ? MetStyle : OpenStyle);
        if (row.searchButton)
            row.searchButton->loadSpriteTexture(m_isPanelAside && row.isMet ? metPicture : searchPicture);
    }
}

// Aside only the icons can be seen, which then tell what is met.
void Room::slideRequirements()
{
    auto* panel = need<QzLayer>("hint_requirment_layer");
    // A tap during the slide is ignored. Otherwise the position saved in the next line could be
    // one halfway.
    if (panel->runningActionCount() > 0) return;
    // Saved just before the panel leaves its open place, so both directions are reckoned from that
    // same point and repeated slides don't drift.
    if (!m_isPanelAside) panel->saveCurrentPosition();
    m_isPanelAside = !m_isPanelAside;
    // A panel 300 wide moves 255 to the left, and 45 stay in sight. On the way back the offset is
    // 0.
    const float aside = m_isPanelAside ? panel->contentSize().width - VisibleEdge : 0;
    panel->runAction(act::sequence({
        act::moveTo(SlideTime, panel->getSavedPosition() - Vec2{aside, 0}),
        act::call([this] {
            // Runs when the slide is over. The icons must be reloaded then, because the picture of
            // a met row depends on whether the panel is aside.
            need<QzSprite>("requirment_title_open_btn")->setFlippedX(m_isPanelAside);
            reloadRequirementSatisfiedStatus();
        }),
    }));
}

void Room::reloadBossLimitLayer()
{
    if (!limitsAccessories()) return;
    // The full style begins at the limit itself, which may still be submitted; stageClear refuses
    // an outfit above it.
    const int count = accessoryCount();
    showStyledText(need<QzLayer>("limit_count_label"), outOf(count, level_rules::MostAccessories),
                   count >= level_rules::MostAccessories ? FullStyle : AccessoryStyle);
}

void Room::showTaskHintDialog()
{
    showRequirementDialog(m_pTaskHintDialog, [this] { return TaskHintDialog::create(m_taskId, this); });
    AppsflyerHelper::trackEvent("hint", {{"taskid", m_taskId}});
}

void Room::showSubmitDialog()
{
    showRequirementDialog(m_pSubmitDialog, [this] { return RoomTaskSubmitDialog::create(this); });
}

// They stay, and are shown again.
void Room::showRequirementDialog(Ref<RequirementDialog>& dialog, const std::function<RequirementDialog*()>& make)
{
    if (dialog) {
        dialog->showByTipModalDialog();
    } else {
        // The dialog is a reference to the room's own member, so this assignment is what keeps it
        // for the next time. If making it fails, the member stays null and the next call tries
        // again.
        dialog = make();
        if (!dialog) return;
        dialog->show(this, DialogZOrder, false);
        dialog->setClickOutsideCloseByTipModalDialog(true);
    }
    // Needed for a dialog that is shown again as well, as the outfit may have changed since.
    dialog->reloadRequirementSatisfiedStatus();
}
