/*
 * Lists the rewards of a chapter's levels in a scrolling dialog and connects the rows to the
 * shared claim routine. init builds the list from a pattern layer of the layout, and
 * setBonusMenuScrollPosition then works on that same list, so it may only be called once init has
 * returned true.
 */
#include "Classes/game/scene/level/LevelBonus.h"

#include "Classes/common/guides/GuideScript.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/level/LevelRewardDialog.h"
#include "Classes/game/scene/map/LevelBonusMenu.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/nodes/QzSprite.h"

bool LevelBonus::init(int chapter, PBase* scene)
{
    if (!TipDialog::init("game/json/UI/System/level/level_bonus.json", scene)) return false;
    initTab();
    auto *area = need<QzLayer>("scroll_layer"), *pattern = need<QzLayer>("reward_entry_layer");
    // The pattern serves only as the model for the rows, so it must not show itself.
    pattern->setVisible(false);
    menu_ = engine::create<LevelBonusMenu>(chapter, pattern, Rect({}, area->contentSize()));
    if (!menu_) return false;
    area->addChild(menu_);
    for (LevelBonusMenuItem* row : menu_->rows<LevelBonusMenuItem>())
        row->setOnClaim([this, row] {
            playButtonEffect();
            // The answer can come after the dialog has gone, and the callback touches both this
            // and row, so it is wrapped in whileShown.
            claimLevelReward(row->level(), whileShown([this, row] {
                                 row->setItemStatus(LevelBonusMenuItem::Claimed);
                                 guides::goOnIn(ownerScene, {"First_Onetime_Reward", "Design_Reward"});
                             }));
        });
    setDialogTouchRect("bonus_bg");
    return true;
}

// Of the two there is only the first.
void LevelBonus::initTab()
{
    constexpr int chosenStyle = 5013;
    need<QzLayer>("s_bonus_layer")->setVisible(false);
    need<QzSprite>("normal_bonus_bg")
        ->loadSpriteTexture("game/ui/common/button/page_button/page_button_bg002_choose.png");
    onTap("normal_bonus_bg", [] {})->noClickMoveEffect();
    PBase::addSiblingLabelOnNode(TextHelper::translateEntryById("500501"), need<QzLayer>("normal_bonus_text_label"),
                                 chosenStyle);
}

void LevelBonus::setBonusMenuScrollPosition(int level)
{
    const auto rows = menu_->rows<LevelBonusMenuItem>();
    const auto found = std::ranges::find_if(rows, [level](const LevelBonusMenuItem* row) {
        return level == 0 ? row->status() == LevelBonusMenuItem::Ready : row->level() == level;
    });
    // With rows for levels 301, 303 and 305, level 303 gives index 1. No match, or nothing ready
    // when level is 0, gives the top row.
    menu_->scrollToRow(found == rows.end() ? 0 : static_cast<int>(found - rows.begin()));
}
