/*
 * Lays out the column of side buttons on the chapter map and decides which of them show.
 * initLeftSideButtons binds the taps, records the positions in slots_ and keeps one SideRow per
 * button. refreshSideButtons then asks each row for its present state, and initLeftSideButtonsPos
 * moves the visible ones up so that hidden ones leave no gap.
 */
#include "Classes/game/scene/map/ChapterMapMenu.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/dialogs/GDPRDialog.h"
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "framework/nodes/QzSprite.h"

void ChapterMapMenu::initLeftSideButtons(std::span<const SideButton> rows)
{
    onButton("back_button", [this] { map_->onBackButtonClick(); });
    onButton("survey_button", [this] {
        playButtonEffect();
        map_->showAgeSurveyDialog();
        BrightmereHelper::trackSingleEvent("mainButton", {"20"});
        AppsflyerHelper::trackEvent("openagesurvey");
    });
    onButton("gdpr_icon", [this] {
        playButtonEffect();
        openGDPRDialog(map_, GDPRPageType::Entry, map_->whileShown([this] { refreshSideButtons(); }));
    });

    // The back button's place is the first slot and each row adds one, so there is a slot for
    // every row whether or not the back button shows.
    slots_ = {need<QzSprite>("back_button")->getSavedPosition()};
    sideRows_.clear();
    for (const SideButton& row : rows) {
        const std::string name = row.name;
        // The address of the row is kept here and in the tap handler, so the array behind `rows`
        // must outlive this menu.
        sideRows_.push_back({&row, need<QzLayer>(name + "_layer"), need<QzSprite>(name + "_button")});
        slots_.push_back(sideRows_.back().layer->getSavedPosition());
        // What it offers may have ended since the last second.
        onButton(name + "_button", [this, &row] {
            if (row.now().shown)
                row.open(map_);
            else
                refreshSideButtons();
        });
        takeTapsOn(sideRows_.back().layer, sideRows_.back().button);
    }
    refreshSideButtons();
}

void ChapterMapMenu::refreshSideButtons()
{
    need<QzSprite>("back_button")->setVisible(SceneManager::getInstance()->lastEntry() != nullptr);
    for (SideRow& side : sideRows_) showSideRow(side);
    // Positions depend on what is visible, so this comes after the back button and the rows are
    // settled.
    initLeftSideButtonsPos();

    need<QzLayer>("survey_layer")
        ->setVisible(GameManager::getInstance()->playerAge <= 0 &&
                     FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::AgeSurvey));
    need<QzSprite>("gdpr_icon")->setVisible(GdprManager::getInstance()->getGdprState() == GdprState::Chosen);
}

void ChapterMapMenu::showSideRow(SideRow& side)
{
    const SideButton& row = *side.row;
    const SideButton::State state = row.now();
    side.layer->setVisible(state.shown);
    if (!state.shown) return;

    const std::string name = row.name;
    if (Node* plate = side.layer->findByName(name + "_plate")) {
        plate->setVisible(!state.text.empty());
        if (!state.text.empty()) write(row.label ? row.label : name + "_limit_label", state.text);
    }
    // A dot that is shown anew begins its pulse anew.
    if (std::exchange(side.hasDot, state.dot) != state.dot)
        PBase::showRedTipsInButton(side.button, nullptr, state.dot, row.dotAt);
    if (row.decorate) row.decorate(this, state);
}

void ChapterMapMenu::initLeftSideButtonsPos()
{
    // With the back button shown and the second of three rows hidden, the first row takes
    // slots_[1] and the third slots_[2]. Without the back button they take slots_[0] and
    // slots_[1].
    auto slot = slots_.begin() + (need<QzSprite>("back_button")->isVisible() ? 1 : 0);
    for (const SideRow& side : sideRows_)
        if (side.layer->isVisible()) side.layer->setPosition(*slot++);
}
