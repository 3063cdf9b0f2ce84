/*
 * Shows what the next attack on a boss will be judged by, and provides the cooldown display, its
 * paid ending and the notice of a beaten boss, which the boss scene uses as well. The dialog
 * redraws fully after a paid refresh, but each second only its cooldown. Display and payment both
 * derive the price from the time left at that moment, so it follows the countdown. Bosses are
 * passed by index and looked up at each use, so that no pointer outlives a change of the list.
 */
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/LabelScale9Layer.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/Prices.h"
#include "config/tables/Levels.h"
#include "events/pieces/EventTips.h"
#include "events/teams/TeamPieces.h"
#include "events/teams/WorldBossModel.h"
#include "events/teams/boss/WorldBossDialogs.h"
#include "framework/nodes/QzSprite.h"

namespace {

const WorldBossInfo* bossAt(int index) { return WorldBossModel::getInstance()->bossAt(index); }
// A boss that isn't listed counts as having no cooldown, so callers need no null check of their
// own.
int cooldownOf(int index) { return bossAt(index) ? bossAt(index)->cooldown() : 0; }

class ThemeDialog : public PanelDialog {
public:
    bool init(int bossIndex, PBase* scene)
    {
        if (!bossAt(bossIndex) || !PanelDialog::init("game/json/UI/System/activity/boss/theme_popup.json", "bg", scene))
            return false;
        bossIndex_ = bossIndex;
        onTap("refresh_btn", [this] { endBossCooldown(ownerScene, bossIndex_); })->noClickMoveEffect();
        refreshView();
        schedule(
            "cooldown", [this](float) { updateTime(); }, 1);
        return true;
    }

    void onEnter() override
    {
        PanelDialog::onEnter();
        // The full redraw reads the boss again, so a changed theme or best score shows up together
        // with the ended cooldown.
        listen("EVENT_WORLDBOSS_ONREFRESH", [this](Event&) { refreshView(); });
    }

private:
    void refreshView()
    {
        const WorldBossInfo* boss = bossAt(bossIndex_);
        if (!boss) return;
        const LevelScoreTemplate& theme = LevelScoreTemplate::get(boss->curThemesId);
        putRichText(need<QzLayer>("vevuv_suggestions_label"), theme.name, RichTextAlign::Left);
        write("score_label", std::to_string(boss->bestScore));
        ItemMarks::showStyle(need<QzSprite>("style_01_icon"), theme.mainpara1);
        ItemMarks::showStyle(need<QzSprite>("style_02_icon"), theme.mainpara2);
        showLabel(LayoutPart(layoutJson), "style_none_label", theme.mainpara1.empty());
        showTags(theme);
        updateTime();
    }

    // The counterpart of refresh_layer, which showBossCooldown switches: with time left that one
    // is visible, otherwise this one, and never both.
    void updateTime() { need<Node>("ready_layer")->setVisible(!showBossCooldown(*this, bossIndex_)); }

    void showTags(const LevelScoreTemplate& theme)
    {
        constexpr int ChipStyle = 4001;
        std::vector<std::string> tags{theme.tag1, theme.tag2, theme.tag3, theme.tag4, theme.tag5};
        // Unused tag fields are dropped before anything is counted, so the remaining chips close
        // up and are centred by their real number.
        std::erase(tags, "");
        showLabel(LayoutPart(layoutJson), "tag_none_label", tags.empty());
        Node* row = need<Node>("tag_icon");
        // refreshView can run several times on the same dialog; without this, new chips would be
        // laid over the old ones.
        row->removeAllChildren();
        const float step = row->contentSize().width + 20;
        // The left edge of the first chip. With a row 100 wide the step is 120, and three tags
        // start at -120, 0 and 120, while a single one starts at 0. std::ssize is signed; with
        // size() the subtraction would wrap for two or more tags.
        float left = static_cast<float>(1 - std::ssize(tags)) * step / 2;
        for (const std::string& tag : tags) {
            // A tag without a translation is shown as it stands in the table.
            const std::string name = TextHelper::translateEntryByParamName(tag);
            LabelScale9Layer* chip = TextHelper::textWithImageBg(name.empty() ? tag : name, ChipStyle, {20, 10},
                                                                 "game/ui/common/icon/competition_tag_bg.png");
            // The minimum size is set before the position is worked out, since that reads the
            // chip's width and height.
            chip->setMinSizeBySelfBgSprite();
            chip->useAnchor(0.5f, 0.5f);
            // The anchor is the chip's middle, so half its width is added to turn the left edge
            // into a position.
            chip->setPosition(std::exchange(left, left + step) + chip->contentSize().width / 2,
                              chip->contentSize().height / 2);
            row->addChild(chip);
        }
    }

    int bossIndex_ = 0;
};

} // namespace

void WorldBossThemeView::showView(int bossIndex, PBase* scene) { openDialog<ThemeDialog>(scene, bossIndex); }

void tellBossIsBeaten(PBase* scene)
{
    constexpr int IsBeaten = 1028;
    // Asks for the bosses again rather than going back to the old list, and the answer opens the
    // boss scene with the current state.
    const auto goBack = [](TipDialog* popup) {
        popup->closeAndPlayCloseEffect();
        WorldBossModel::getInstance()->sendGetInfo();
    };
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(IsBeaten, scene, goBack);
    if (!popup) return;
    popup->need<QzSprite>("title_close")->setVisible(false); // there is nothing left to attack
    popup->show(scene);
}

bool showBossCooldown(Screen& screen, int bossIndex)
{
    const int left = cooldownOf(bossIndex);
    // Hides the layer as soon as nothing is left, so the labels below keep their old text without
    // being seen.
    screen.need<Node>("refresh_layer")->setVisible(left > 0);
    if (left <= 0) return false;
    screen.write("time_label", TextHelper::formatDuring2(left));
    // Worked out anew on each call, so the price shown belongs to the time shown beside it.
    screen.write("money_count_label", "x" + std::to_string(priceOfWait(left)));
    return true;
}

void endBossCooldown(PBase* scene, int bossIndex)
{
    const WorldBossInfo* boss = bossAt(bossIndex);
    // The null check has to come first, since the second test reads the boss's id.
    if (!boss || !isLevelStillOpen(scene, boss->bossId)) return;
    // The price is taken from the time left at the tap, not from the label, which may be up to a
    // second old. If the diamonds don't suffice, the shortage is shown and no request is sent.
    if (affordOrShowShortage(scene, ItemId::Diamonds, priceOfWait(cooldownOf(bossIndex))))
        WorldBossModel::getInstance()->sendRefreshCD(bossIndex);
}
