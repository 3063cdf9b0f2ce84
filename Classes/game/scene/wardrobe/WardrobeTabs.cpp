/*
 * Draws one tab as chosen or not, through its background and the style of its label; a switch of
 * tabs needs a call for both.
 */
#include "Classes/game/scene/wardrobe/WardrobeTabs.h"

#include "Classes/common/scene/Screen.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"

void showWardrobeTab(Screen& screen, const std::string& chosenBackground, const std::string& label, bool isShown)
{
    constexpr UILabelConfig Shown = 805, Other = 105;
    screen.need<Node>(chosenBackground)->setVisible(isShown);
    Label* words = screen.writeOwnText(label);
    // The label gets its own words back, copied first because the reload changes the label they
    // are read from.
    UILabelHelper::reloadLabelWithConfig(words, std::string(words->text()), isShown ? Shown : Other);
}
