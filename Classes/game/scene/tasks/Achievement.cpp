// The scene of the achievements: a row for each climb, at the step that it stands on.
#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/tasks/TaskList.h"
#include "Classes/game/util/tasks/AchievementManager.h"
#include "Classes/game/util/tasks/TaskClaims.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Tasks.h"
#include "engine/animation/Action.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr char Layout[] = "game/json/UI/System/achievement/achievement.json";
constexpr int ClaimButton = 10002;

// What can be claimed comes first, what is over last.
std::vector<int> typesInOrder()
{
    AchievementManager& achievements = *AchievementManager::getInstance();
    std::vector<int> types;
    // One pass for each status, so types that share a status keep the order they have in
    // achievements().
    for (const auto status : {AchievementObj::Claimable, AchievementObj::Open, AchievementObj::AllClaimed})
        for (const auto& [type, record] : achievements.achievements())
            if (record.getStatus() == status) types.push_back(type);
    return types;
}

// Shows the achievements in a TaskList whose ids are their types. The list has each row filled by
// setItemView. Claims are sent with the callback from refresher, which redraws the rows and the
// button that claims everything.
class Achievement : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::Achievement; }

    bool init()
    {
        if (!PBase::init()) return false;
        initSceneJson(Layout);
        initTopDisplay();
        // Must come before the list is put into achievement_scroll_rect, because it changes the
        // height of that frame.
        adaptOnResolution();
        showLayoutTexts();
        list_ = TaskList::put(need<QzLayer>("achievement_scroll_rect"), need<QzLayer>("achievement_entry_layer"), {},
                              [this](const TaskPart& row, int type) { setItemView(row, type); });
        list_->show(typesInOrder());
        onTap("click_collection_btn", [this] { onAchievementReceiveAllClick(); });
        refreshReceiveAllBtn();
        return true;
    }

    void executeEnterCommand() override
    {
        PBase::executeEnterCommand();
        if (const auto* command = commandAs<AchievementCommand>(enterCommand())) list_->scrollToId(command->taskType);
    }

    void updateEnterCommand(int) override
    {
        // Remembers the type at the top of the list, to which executeEnterCommand can scroll back.
        SceneManager::getInstance()->updateTopEntryCommand(getGameNumber(),
                                                           AchievementCommand::create(list_->idOnTop()));
    }

    void onEnter() override
    {
        PBase::onEnter();
        listen("EVENT_LATE_ANSWER", [this](Event&) { refresh(); });
        playEnterAni();
    }

private:
    void adaptOnResolution()
    {
        // Half of the extra height belongs to each end. With 100 extra and a top margin of 20,
        // higher is 50 and up is 30: the dark bar moves the full 50, the title just 30, so that it
        // stays clear of the margin.
        const float higher = roomBeyondDesign().height / 2;
        const float up = higher - marginTop(), down = higher - marginBottom();
        const std::pair<const char*, float> moves[] = {
            {"top_blackbg", higher},
            {"bunting", higher},
            {"buttom_blackbg", -higher},
            {"title_text_bg", up},
            {"title_text_label", up},
            {"click_collection_btn", -down},
            {"achievement_scroll_rect", -down},
        };
        for (const auto& [name, distance] : moves) need<Node>(name)->setY(need<Node>(name)->y() + distance);
        auto* frame = need<QzLayer>("achievement_scroll_rect");
        // The frame grows by what both ends gained: 30 above and 40 below make it 70 higher.
        frame->setContentSize({frame->contentSize().width, frame->contentSize().height + up + down});
    }

    void setItemView(const TaskPart& row, int type)
    {
        const AchievementObj* record = AchievementManager::getInstance()->getAchievementObjByType(type);
        if (!record) return;
        // The record's id names the current step, not the type, so the same row shows other texts
        // and another reward once the record moves on.
        const AchievementTemplate& step = AchievementTemplate::get(record->id);
        // A copy, because replacePattern changes the string it is given and the template has to
        // keep its placeholder.
        std::string description = step.Description;
        TextHelper::replacePattern(description, "<num>", step.Para2);
        row.write("achievement_name_label", step.Name);
        row.write("achievement_desp_label", description);
        row.showProgress("achievement_progress", record->progress, record->target);

        const AchievementObj::Status status = record->getStatus();
        row.show("achievement_reward_claimed", status == AchievementObj::AllClaimed);
        row.show("achievement_medal", status == AchievementObj::AllClaimed);
        row.show("achievement_reward_icon", status != AchievementObj::AllClaimed);
        // Nothing is left to claim here, so the reward and the button are not filled in.
        if (status == AchievementObj::AllClaimed) return;
        row.fitItem("achievement_reward_icon", step.RewardId);
        row.write("achievement_reward_count_label", countText(step.RewardNum));
        const bool waits = status == AchievementObj::Claimable;
        // Holds the step and its state as they were when the row was drawn; refreshing the row
        // makes a new callback. While the step can't be claimed, a tap does nothing.
        const auto claim = [this, waits, id = record->id] {
            if (waits) claims::achievement(id, refresher());
        };
        row.putButton(ClaimButton, claim)->setGrayEnabled(!waits);
    }

    // The rows in view come in from the right, one after the other.
    void playEnterAni()
    {
        float count = 0;
        // Each row starts at the right edge of the list, waits 0.05 s longer than the one before
        // and then slides in for 0.15 s.
        for (QzLayer* row : list_->cellsOnScreen()) {
            row->setX(list_->contentSize().width);
            row->runAction(
                act::sequence({act::delay(0.05f * count++), act::ease(act::moveTo(0.15f, {}), Easing::ExpoOut)}));
        }
        // The list is held still while its rows move. With 8 rows the last arrives after 0.5 s,
        // and the list is released after 0.56 s. isEnabled() is read at that moment, so a scene
        // that was disabled meanwhile keeps its list disabled.
        list_->setEnabled(false, true);
        runActionDelay(0.07f * count, [this] { list_->setEnabled(isEnabled(), true); });
    }

    void onAchievementReceiveAllClick()
    {
        // Holds back quick repeats, so that a double tap doesn't ask for the same rewards twice.
        if (!QzUtils::canClick("Achievement_onAchievementReceiveAllClick", 500)) return;
        claims::allAchievements(refresher());
    }

    void refreshReceiveAllBtn()
    {
        const bool waits = AchievementManager::getInstance()->isHaveCanRewardAchievementTask();
        need<QzSprite>("click_collection_btn")->setGrayEnabled(!waits);
    }

    void refresh()
    {
        // No new ids are passed, so a row keeps its place after a claim even though typesInOrder
        // would now sort it elsewhere.
        list_->refresh();
        refreshReceiveAllBtn();
    }
    claims::Done refresher()
    {
        // Claims are answered later, when the scene may have been left, so the callback is tied to
        // its being shown.
        return whileShown([this] { refresh(); });
    }

    TaskList* list_ = nullptr; // child
};

} // namespace

PBase* createAchievement(SceneEnterCommand*) { return engine::create<Achievement>(); }
