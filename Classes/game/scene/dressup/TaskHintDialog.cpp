/*
 * Fills a dialog about one level with its story, style tags, theme and requirements. The order in
 * init matters: stackTips measures the panels that showStyle and showRequirements have filled,
 * hidden or resized, and may hand spare height to the story, so showStory comes after it. Tips and
 * story both end up in vertical lists made by addList. A tap on a requirement's search button
 * opens the room's search menu and closes the dialog.
 */
#include "Classes/game/scene/dressup/TaskHintDialog.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/CusTomRichText.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/scene/dressup/RequirementRoom.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/levels/Dialogue.h"
#include "Classes/game/util/levels/GameRoleConfigHelper.h"
#include "Classes/game/util/levels/LevelLimitConfig.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "config/tables/Levels.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/lists/QzScrollLayer.h"

namespace {

constexpr char GuideName[] = "TaskHintDialog";
constexpr int Narrator = 999;

// Joins the lines of the level's dialogue into one rich text. Lines of speaker 999 are left out; a
// speaker without a name keeps his line but gets no coloured prefix.
std::string storyOf(int taskId)
{
    std::string story;
    for (const DialogueMessage& line : TaskConfigHelper::getTaskDialogue(taskId, 1)) {
        const int speaker = leadingInt(line.character);
        if (speaker == Narrator) continue;
        const std::string name = GameRoleConfigHelper::getGameRoleNameById(speaker);
        if (!name.empty()) story += "<font color=\"#cf11ff\">" + name + ": </font>";
        story += line.text + "<br>";
    }
    return story;
}

// A scene that is a RequirementRoom supplies its own requirements. For another scene, or for null,
// the cast yields null and the level's configuration is used instead.
std::vector<DressLimitStruct> requirementsOf(int taskId, PBase* scene)
{
    const auto* room = dynamic_cast<RequirementRoom*>(scene);
    return room ? room->getTaskRequirment() : LevelLimitConfig::getDressLimitByTaskId(taskId);
}

} // namespace

TaskHintDialog* TaskHintDialog::create(int taskId, PBase* scene)
{
    return engine::create<TaskHintDialog>(taskId, scene);
}

bool TaskHintDialog::init(int taskId, PBase* scene)
{
    if (!RequirementDialog::init("game/json/UI/System/dressup/UI_hint.json", scene, requirementsOf(taskId, scene),
                                 {.unmet = 1040, .met = 1044}))
        return false;
    write("hint_levelname", TaskConfigHelper::getTaskFullName(taskId));
    showStyle(taskId);
    showRequirements();
    showLayoutTexts();
    stackTips();
    showStory(taskId);
    setDialogTouchRect("hint_ui");
    return true;
}

void TaskHintDialog::onEnter()
{
    RequirementDialog::onEnter();
    // Reported once the base class has entered; onLeave reports before the base class leaves, so
    // the two calls mirror each other.
    GuideModel::viewAppeared(GuideName, this);
}

void TaskHintDialog::onLeave()
{
    GuideModel::viewLeft(GuideName, this);
    RequirementDialog::onLeave();
}

void TaskHintDialog::showStory(int taskId)
{
    const auto* area = need<QzLayer>("hint_context");
    // The area lends its font and width to the text. The height follows from the text, and addList
    // lets it scroll.
    auto* story = CusTomRichTextHelper::createCustomRichTextWithConfig(
        storyOf(taskId), UILabelHelper::getLabelFontId(area), area->contentSize().width, RichTextAlign::Left);
    addList("hint_context", story);
}

void TaskHintDialog::showStyle(int taskId)
{
    const LevelScoreTemplate& level = LevelScoreTemplate::get(taskId);
    ItemMarks::showStyle(need<QzSprite>("hint_tag001"), level.mainpara1);
    ItemMarks::showStyle(need<QzSprite>("hint_tag002"), level.mainpara2);

    // A hidden theme panel is skipped by stackTips, so it leaves no gap between the others.
    need<QzLayer>("theme_layer")->setVisible(!level.hint.empty());
    if (!level.hint.empty()) write("hint_keywords", level.hint);
}

// The first requirement stands at the top, below the caption.
void TaskHintDialog::showRequirements()
{
    auto* panel = need<QzLayer>("requirment_layer");
    auto* caption = need<QzLayer>("requirment_tilte_layer");
    const std::vector<QzLayer*> rows = createRows();
    panel->setVisible(!rows.empty());

    float y = 0;
    // y grows upwards, so the last row is placed first. Three rows 40 high stand at 0, 40 and 80
    // for the indexes 2, 1 and 0; the caption goes to 120 and the panel becomes 120 plus the
    // caption's height. Each button keeps its own copy of i, with which search picks from
    // requirements(), so rows and requirements must have the same order.
    for (int i = static_cast<int>(rows.size()) - 1; i >= 0; --i) {
        QzLayer* row = rows[i];
        row->useAnchor(0.5f, 0);
        row->setPosition(panel->contentSize().width / 2, y);
        panel->addChild(row);
        y += row->contentSize().height;
        if (QzBase* button = convertToQzBase(row->findByName("requirment_search_btn")))
            button->setOnClick([this, i](Node*, QzTouchEvent&) { search(i); });
    }
    caption->setY(y);
    panel->setContentSize({panel->contentSize().width, y + caption->contentSize().height});
}

void TaskHintDialog::search(int index)
{
    // Without a room there is no menu to open, and the dialog just closes.
    if (room()) room()->showSearchMenu(requirements()[index], index, 0);
    closeAndPlayCloseEffect();
}

// Traits, keywords and requirements scroll together.
void TaskHintDialog::stackTips()
{
    auto* stack = engine::create<QzLayer>();
    float height = 0;
    // Named from bottom to top, as each visible panel is set on the height reached so far.
    // showRequirements and showStyle must have run, because both size and visibility are read
    // here.
    for (const char* name : {"requirment_layer", "theme_layer", "param_layer"}) {
        auto* panel = need<QzLayer>(name);
        if (!panel->isVisible()) continue;
        panel->moveTo(stack, 0);
        panel->setPosition(0, height);
        height += panel->contentSize().height;
    }
    auto* area = need<QzLayer>("tips_rect");
    const Size room = area->contentSize();
    stack->setContentSize({room.width, height});
    // Panels 380 high in an area of 500 shrink the area to 380 and give the story the other 120.
    // If they are as high as the area or higher, its size stays and they scroll. The area must
    // have its final size before addList, which makes the list as large as the area.
    if (height < room.height) {
        area->setContentSize(stack->contentSize());
        enlargeStory(room.height - height);
    }
    addList("tips_rect", stack);
}

// Downwards.
void TaskHintDialog::enlargeStory(float more)
{
    for (const char* name : {"hint_story_layer", "story_back", "hint_context"}) {
        auto* area = need<Node>(name);
        area->setContentSize({area->contentSize().width, area->contentSize().height + more});
    }
    // With 120 more the layer goes down by 120 and story_back up by 60. That keeps the upper edges
    // in place if the layer is anchored at its bottom and story_back at its middle.
    need<Node>("hint_story_layer")->setY(need<Node>("hint_story_layer")->y() - more);
    need<Node>("story_back")->setY(need<Node>("story_back")->y() + more / 2);
}

void TaskHintDialog::addList(const std::string& areaName, QzLayer* content)
{
    auto* area = need<QzLayer>(areaName);
    const Size size = content->contentSize();
    content->useAnchor(0, 0);
    auto* list = engine::create<QzVScrollLayer>();
    // The whole content is a single item of its full size, while the view is only as large as the
    // area. Both sizes are read once, so content and area must be complete by now.
    list->initWithItems({QzScrollItem::create(content, size.width, size.height)}, {{}, area->contentSize()},
                        {.clickable = false});
    area->addChild(list);
    list->updateScrollPosition(0, 0);
}
