/*
 * Shows how far the player has come with the goals of a chapter and leads to the places where the
 * rest can be reached. init counts the goals that are met, shows the following chapter as open or
 * greyed, and has showRows clone one row of the layout per goal. fillRow matches each goal's kind
 * with goalRows for its icon, text and button. Unmet goals get a button, whose tap ends in goTo.
 */
#include "Classes/game/scene/map/ChapterTaskDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/map/ChapterChooseDialog.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

constexpr char Layout[] = "game/json/UI/System/level/chapter_unlock/chapter_unlock.json";
constexpr float BetweenRows = 20, NameMargin = 12, MostMagnified = 1.6f;

// `kind` is compared with the key of the progress map. `button` serves twice: as the id from which
// the button is created and in the name of its placeholder, such as button_40036.
struct GoalRow {
    int kind;
    const char *icon, *textId;
    int button;
    GameNumber place; // where progress is made
};
constexpr GoalRow goalRows[] = {
    {ChapterConfigHelper::StarGoal, "game/ui/common/icon/star_rank_001.png", "1157", 40036, GameNumber::ChapterMap},
    {ChapterConfigHelper::DressGoal, "game/ui/common/button/closet.png", "1158", 40037, GameNumber::DressStore},
    {ChapterConfigHelper::OutfitGoal, "game/ui/common/button/outfits.png", "1156", 40038, GameNumber::OutfitDetail},
};

class ChapterTaskDialog : public TipDialog {
public:
    bool init(PBase* scene, int chapter)
    {
        if (!TipDialog::init(Layout, scene)) return false;
        const auto goals = ChapterConfigHelper::getChapterTaskPlane(chapter);
        const auto met = std::ranges::count_if(goals, [](const auto& goal) { return goal.second.isMet(); });
        // A chapter without goals counts as done, since 0 equals 0.
        const bool allMet = met == std::ssize(goals);
        write("chapter_task_label", outOf(static_cast<int>(met), static_cast<int>(goals.size())));
        need<QzSprite>("chapter_task")
            ->loadSpriteTexture(allMet ? "game/ui/common/button/level_task_done.png"
                                       : "game/ui/common/button/level_task.png");
        showNextChapter(chapter + 1, allMet);
        showRows(goals);
        showLayoutTexts();
        // Comes after showRows, which changes the size and place of this panel.
        setDialogTouchRect("common_popup001");
        return true;
    }

private:
    void showNextChapter(int chapter, bool open)
    {
        auto* strip = need<QzSpriteImageView>("chapter_name_bg");
        strip->setGrayEnabled(!open);
        strip->setVisible(ChapterConfigHelper::isChapterAccessible(chapter));
        // The chapter's picture and name are asked for only when it is accessible.
        if (!strip->isVisible()) return;
        need<QzSprite>("chapter_icon")->loadSpriteTexture(chapterPicture(chapter, open));
        const Label* name = write("chapter_name_label", ChapterConfigHelper::getChapterName(chapter));
        // A name 300 wide at scale 0.8 needs 240 plus a margin of 12 on both sides, so 264. The
        // strip is widened to that if it is narrower, but never made smaller.
        const float width = name->contentSize().width * name->scaleX() + 2 * NameMargin;
        if (width > strip->contentSize().width) strip->setContentSize({width, strip->contentSize().height});
    }

    // The panel grows downwards with them.
    void showRows(const std::map<int, ChapterConfigHelper::GoalProgress>& goals)
    {
        auto* model = need<QzLayer>("chapter_unlock001_layer");
        const float step = model->contentSize().height + BetweenRows;
        // The first row takes the model's own place, and each further one sits a step lower.
        Vec2 place = model->position();
        for (const auto& [kind, goal] : goals) {
            auto* row = dynamic_cast<QzLayer*>(model->clone(false, false)->nodeInstance());
            fillRow(row, kind, goal);
            row->setPosition(place);
            model->parent()->addChild(row, model->zOrder());
            place.y -= step;
        }
        // The model is the source of every clone and gives them their parent, so it can go only
        // after the loop.
        model->removeFromParent();

        auto* panel = need<QzSpriteImageView>("common_popup001");
        // The panel already has room for one row: three goals at a step of 100 add 200. Moving it
        // down by half of that, 100, keeps its top edge where it was. The cast comes before the
        // subtraction because an unsigned 0 - 1 would wrap; with no goals the panel shrinks by one
        // step.
        const float growth = step * (static_cast<float>(goals.size()) - 1);
        panel->setContentSize({panel->contentSize().width, panel->contentSize().height + growth});
        panel->setY(panel->y() - growth / 2);
    }

    void fillRow(QzLayer* row, int kind, const ChapterConfigHelper::GoalProgress& goal)
    {
        for (const GoalRow& look : goalRows) {
            // Runs before the kind is compared, so the placeholders of all kinds are hidden,
            // including those this row does not use.
            row->findByName("button_" + std::to_string(look.button))->setVisible(false);
            if (look.kind != kind) continue;
            auto* icon = dynamic_cast<QzSprite*>(row->findByName("notice_icon"));
            // Measured before the new picture is loaded, because it records the room the layout
            // gave the icon.
            const float width = icon->contentSize().width * icon->scaleX();
            icon->loadSpriteTexture(look.icon);
            // Fits the new picture's height to that old width: 80 over a height of 100 gives 0.8.
            // A height of 40 would give 2, which is cut to 1.6.
            icon->setScale(std::min(width / icon->contentSize().height, MostMagnified));
            LayoutPart(row).write("text_label001", TextHelper::translateEntryById(look.textId));
            if (!goal.isMet()) addGoButton(row, look, goal.outfitId);
        }
        // A goal whose outfit id finds no outfit keeps the layout's second text.
        if (const OutfitBase* outfit = ItemDataManager::getInstance()->getOutfitById(goal.outfitId))
            LayoutPart(row).write("text_label002", outfit->name);
        row->findByName("clear")->setVisible(goal.isMet());
        LayoutPart(row).write("task_entry_progress_label", outOf(goal.current, goal.target));

        auto* bar = dynamic_cast<QzSprite*>(row->findByName("task_entry_progress_bar"));
        // A met goal fills the bar without the division. For an unmet one 100.f comes first, so
        // that whole numbers are not cut: 3 of 8 gives 37.5.
        barOf(bar)->setPercentage(goal.isMet() ? 100.f : 100.f * goal.current / goal.target);
    }

    void addGoButton(QzLayer* row, const GoalRow& look, int outfitId)
    {
        TextButton* button = TextButton::createFromConfig(look.button, "game_arial");
        button->addByPlaceHolder(row->findByName("button_" + std::to_string(look.button)));
        // The placeholder was hidden by fillRow, so the button is made visible explicitly.
        button->setVisible(true);
        button->setName("go_" + std::to_string(look.button));
        button->setClickCallback([this, place = look.place, outfitId] { goTo(place, outfitId); });
    }

    void goTo(GameNumber place, int outfitId)
    {
        // Stars are earned on the map under this dialog, so closing it is enough.
        if (place == GameNumber::ChapterMap) return closeDialog();
        playButtonEffect();
        if (place == GameNumber::DressStore) return ownerScene->openScene(place, DressStoreCommand::create(1));
        ItemDataManager* items = ItemDataManager::getInstance();
        OutfitBase* outfit = items->getOutfitById(outfitId);
        // An outfit that is not found opens nothing. Otherwise the scene also gets the outfits of
        // the same page.
        if (outfit)
            ownerScene->openScene(place,
                                  OutfitDetailCommand::create(outfit, items->getOutfitsByPage(outfit->pageId, true)));
    }
};

} // namespace

void openChapterTaskDialog(PBase* scene, int chapter)
{
    auto* dialog = engine::create<ChapterTaskDialog>(scene, chapter);
    if (!dialog) return;
    dialog->show(scene);
    dialog->setClickOutsideCloseByTipModalDialog(true);
}
