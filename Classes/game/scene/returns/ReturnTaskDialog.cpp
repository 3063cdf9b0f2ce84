/*
 * Runs the dialog for a player who is back: a row of three daily gifts, a field for a friend's
 * code and three tabs with the tasks of a day. What it shows comes from `data()` and the activity
 * data, which are read anew at every repaint, so a claim only has to be followed by the matching
 * refresh. `day_`, the open tab, is the state the task half shares: `setTaskLayerView` sets it,
 * and `claim`, `goTo` and `showBonus` build on it. The opener shows the dialog first and chooses
 * the day afterwards.
 */
#include "Classes/game/scene/returns/ReturnTaskDialog.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/InputField.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/Markup.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/NetworkHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/returns/Returns.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Tasks.h"
#include "config/tables/Texts.h"
#include "engine/animation/Action.h"
#include "engine/core/Lookup.h"
#include "events/ActivityHelper.h"
#include "framework/nodes/QzSprite.h"
#include "gxlib/GXEditBox.h"

using namespace returns;

namespace {

// These numbers are both the style a button is built from and the end of its placeholder's name,
// so 40069 belongs into `button_40069`. `showTask` and `showBonus` spell the same names out, so a
// new number has to be changed there as well.
enum Button { Claim = 40069, Go = 40070, Submit = 40071, ClaimBonus = 40007 };
constexpr int HelpZ = 10000;

// Null for tasks that are done by the way.
const Road* roadOfReturnTask(int type)
{
    enum { Designed = 19, DesignedWith = 20, ContestEntered = 37, Tickets = 40, Dyes = 7, Materials = 21 };
    // Two more types borrow the road of another: 20 is looked up as 19 and 40 as 37. The rest go
    // by their own number.
    if (type == Dyes || type == Materials) return nullptr;
    return roadOfTask(type == DesignedWith ? Designed : type == Tickets ? ContestEntered : type);
}

// Shows a node for a moment.
Action* glimpse(Action* end) { return act::sequence({act::delay(1.5f), act::fadeOut(0.7f), end}); }

// The gifts, tabs and rows are built once in `init`. After that only their texts, pictures and
// visibility change.
class ReturnTaskDialog : public TipDialog {
public:
    bool init(ChapterMap* map)
    {
        // Has to come first, since the steps below look up their nodes in this layout.
        if (!TipDialog::init("game/json/UI/System/return/return.json", map)) return false;
        map_ = map;
        setDialogTouchRect("common_popup");
        onButton("help_btn", [map] { map->showHelpTipsLayer(TextHelper::translateEntryById("2466"), HelpZ); });
        initCheckIns();
        initCode();
        initTabs();
        initTasks();
        showLayoutTexts();
        return true;
    }

    void onEnter() override
    {
        TipDialog::onEnter();
        // Kept as a value so that the listener below can send the same request again when a new
        // day starts.
        const auto ask = [this] { askForCheckIns(whileShown([this] { refreshCheckInLayer(); })); };
        ask();
        listen("99DailyUpdate", [this, ask](Event&) {
            // Once the event is over nothing is asked any more, and `refresh` closes the dialog.
            if (data().isOpen()) ask();
            refresh();
        });
        listen("EVENT_LATE_ANSWER", [this](Event&) { refresh(); });
        const auto minute = [] { return ScheduleManager::getServerTime() / 60; };
        // Looks at the clock at every tick but repaints only when the minute changes: server time
        // 119 gives 1 and 120 gives 2, so the times left are renewed then. `mutable` lets `shown`
        // remember the last minute between calls.
        const auto watch = [=, this, shown = minute()](float) mutable {
            if (std::exchange(shown, minute()) != minute()) refresh();
        };
        schedule("minute", watch, 1);
    }

    // Day 0 stands for the first day with a reward. If there is none and `dayWithReward()` gives
    // 0, the first tab opens.
    void setTaskViewByDay(int day) { setTaskLayerView(day != 0 ? day : std::max(1, dayWithReward())); }

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    // Repaints all that depends on time or on the server's answers, except the code area. Before a
    // day has been chosen `day_` is 0, and `setTaskLayerView` ignores that.
    void refresh()
    {
        if (!data().isOpen()) return closeDialog();
        showTimeLeft();
        refreshCheckInLayer();
        setTaskLayerView(day_);
    }

    // A layer of the layout and its two copies, each a step further.
    std::vector<LayoutPart> threeOf(const std::string& name, Vec2 step)
    {
        // The copies become siblings of the pattern and are named from `_1` to `_3`. With a step
        // of 105 they stand 0, 105 and 210 from it.
        auto* pattern = need<QzLayer>(name);
        std::vector<LayoutPart> all;
        for (int i = 0; i < 3; ++i) {
            Node* copy = all.emplace_back(LayoutPart::copy(pattern, pattern->parent())).root();
            copy->setPosition(pattern->position() + step * static_cast<float>(i));
            copy->setZOrder(pattern->zOrder());
            copy->setName(name + "_" + std::to_string(i + 1));
        }
        // The first copy stands exactly where the pattern is, so the pattern must not be drawn
        // too. It stays in the layout and can still be measured by its name.
        pattern->setVisible(false);
        return all;
    }

    // --- a gift for each day ---

    void initCheckIns()
    {
        // Half the bar as the step puts the gifts at its start, middle and end, which is what the
        // progress in `refreshCheckInLayer` counts on.
        gifts_ = threeOf("checkin_gift_layer", {need<Node>("checkin_progress")->boundingBox().width / 2, 0});
        for (int day = 1; const LayoutPart& gift : gifts_) {
            gift.write("checkin_gift_count", std::to_string(day));
            gift.show("gift_check_layer", false);
            gift.onClick(
                "checkin_gift_icon", [this, gift, day](Node*, QzTouchEvent&) { onGiftTap(gift, day); }, true);
            ++day;
        }
        showTimeLeft();
        refreshCheckInLayer();
    }

    void showTimeLeft()
    {
        // Only the time is coloured. The colour comes from label style 203, which holds it without
        // the leading #.
        putRichText(need<QzLayer>("checkin_time_label"),
                    TextHelper::translateEntryById("1952") + "<font color=\"#" + UILabelTemplate::get(203).fontColor +
                        "\">" + TextHelper::formatDuring(data().getEndDateCD()) + "</font>",
                    RichTextAlign::Right);
    }

    void refreshCheckInLayer()
    {
        int reached = 0;
        for (int day = 1; const LayoutPart& gift : gifts_) {
            // `day` already moves on here, so the lines below must use `state` and not look
            // anything up by `day`.
            const int state = valueOr(data().checkInStates, day++);
            // A gift counts as reached whether it still waits or has been taken.
            reached += state != NotYet;
            gift.show("Sprite_154", state == Waiting);
            gift.show("reward_icon", state == Taken);
            gift.showPicture("checkin_gift_icon", state == NotYet ? "game/ui/system/return/reward_btn_02.png"
                                                                  : "game/ui/system/return/reward_btn_01.png");
        }
        // The bar spans the gaps between the gifts, one fewer than the days. With three days, one
        // reached gift gives 0 of 2, two give 1 of 2 and three fill it.
        showProgress(need<QzSprite>("checkin_progress"), reached - 1, Days - 1);
    }

    // A waiting gift is claimed, one that is still to come shows for a moment what is in it, and a
    // taken one does nothing.
    void onGiftTap(const LayoutPart& gift, int day)
    {
        const int state = valueOr(data().checkInStates, day);
        if (state == Waiting) return claimCheckIn(day, whileShown([this] { refreshCheckInLayer(); }));
        // The rows of the gifts start at 101, so day 2 reads row 102.
        const ReturnSignInTemplate* row = ReturnSignInTemplate::find(100 + day);
        Node* preview = gift.find("gift_check_layer");
        // A preview that is still visible is left alone, so a second tap doesn't start another
        // fade on the same node.
        if (state == Taken || !row || !preview || preview->isVisible()) return;
        PBase::initItemIcon(gift.sprite("gift_icon"), row->ItemId);
        gift.write("gift_count_label", "x" + std::to_string(row->ItemNum));
        preview->setVisible(true);
        // The last glimpse faded the node to nothing before hiding it, so without this a second
        // preview would stay invisible.
        preview->setOpacity(255);
        preview->runAction(glimpse(act::hide()));
    }

    // --- the code of a friend ---

    void initCode()
    {
        // Without an open event the code area goes and the panel shrinks by its height.
        // `codeField_` then stays null, which is fine only because the submit button isn't built
        // either.
        const int event = ActivityHelper::getOpenedRecallFriendActivityId();
        if (event == 0) {
            Node* area = need<Node>("returncode_layer");
            area->setVisible(false);
            return shrinkPanel("common_popup", {0, area->contentSize().height});
        }
        codeField_ = InputField{InputField::Word, 11, "7134205"}.putOn(need<QzLayer>("code_enter_note_label"));
        putButton(Submit, [this, event] { submitCode(event); });
        onTap("code_gift_icon", [this] { previewCodeReward(); })->noClickMoveEffect();
        refreshCode();
    }

    void refreshCode()
    {
        const ActivityData& events = GameManager::getInstance()->activityData;
        // The entry part is there until the reward has been received. From then on the text below
        // names the friend instead.
        need<Node>("code_submit_layer")->setVisible(!events.shareCodeReceiveRewarded);
        if (!events.shareCodeReceiveRewarded) return;
        // The name goes into rich text, so it is escaped first. Otherwise a `<` in it would be
        // read as the start of a tag.
        const std::string caller =
            markup::escape(events.shareCodeUserName) + " Lv." + std::to_string(events.shareCodeUserLevel);
        putRichText(need<QzLayer>("code_submit_completed_label"), TextHelper::fillIn("7134206", {{"<name>", caller}}));
    }

    void previewCodeReward()
    {
        // The reference keeps the node alive after it has removed itself, so having no parent
        // means that the last preview is over. Until then further taps do nothing.
        if (codePreview_ && codePreview_->parent()) return;
        Node* icon = need<Node>("code_gift_icon");
        codePreview_ = PBase::createItemListLayer({{ItemId::Diamonds, 30}}, 1);
        codePreview_->setPosition(icon->position() + Vec2{0, 100});
        icon->parent()->addChild(codePreview_, 1000);
        // This preview is built anew for each showing and so removes itself, while those of the
        // gifts belong to the layout and are only hidden.
        codePreview_->runAction(glimpse(act::removeSelf()));
    }

    void submitCode(int event)
    {
        std::string text = codeField_->getText();
        for (char& letter : text) // a phone doesn't write capitals by itself
            if (letter >= 'a' && letter <= 'z') letter = static_cast<char>(letter - 'a' + 'A');
        // Anything under five characters counts as 0 without being converted, so "ABCD" ends in
        // the message below.
        const int code = text.size() < 5 ? 0 : ActivityHelper::invitationCode2UserCode(text);
        // A code that can't be read and the player's own code get the same message, and nothing is
        // sent.
        if (code == 0 || code == NetworkHelper::getAppUserCode()) return ownerScene->tell("2480");
        claimForCode(code, event, whileShown([this] { refreshCode(); }));
    }

    // --- the tasks of three days ---

    void initTabs()
    {
        tabs_ = threeOf("page_tab_layer", {need<Node>("page_tab_layer")->contentSize().width + 5, 0});
        for (int day = 1; const LayoutPart& tab : tabs_) {
            tab.onClick(
                "tab_touch", [this, day](Node*, QzTouchEvent&) { setTaskLayerView(day); }, true);
            ++day;
        }
    }

    void initTasks()
    {
        rows_ = threeOf("task_detail_layer", {0, -need<Node>("task_detail_layer")->contentSize().height});
        // The number of a row is also the last part of its task's id. The bonus button below
        // passes 0 for the same reason.
        for (int number = 1; const LayoutPart& row : rows_) {
            addButton(row, Claim, [this, number] { claim(number); });
            addButton(row, Go, [this, number] { goTo(number); });
            ++number;
        }
        addButton(LayoutPart(need<Node>("alltask_layer")), ClaimBonus, [this] { claim(0); });
    }

    // Inside its placeholder, which shows and hides it.
    static void addButton(const LayoutPart& part, Button style, std::function<void()> action)
    {
        Node* place = part.find("button_" + std::to_string(style));
        TextButton* button = TextButton::createFromConfig(style, "game_arial");
        // A missing placeholder or style leaves the part without this button and doesn't stop the
        // rest from being built.
        if (!place || !button) return;
        button->useAnchor(0.5f, 0.5f);
        button->setPosition(place->contentSize().width / 2, place->contentSize().height / 2);
        button->setClickEffectType(TextButton::Highlight)->setClickCallback(std::move(action));
        place->addChild(button);
    }

    // Opens the tab of a day and repaints its tasks and its bonus. The ids are the day times 100
    // plus the number: day 2 has the tasks 201 to 203 and the bonus 200.
    void setTaskLayerView(int day)
    {
        constexpr int OpenTab = 503, OtherTab = 603;
        if (day < 1 || day > Days) return;
        // Must be set before `showBonus` below, which counts the claimed tasks by it.
        day_ = day;
        for (int each = 1; const LayoutPart& tab : tabs_) {
            const std::string caption = TextHelper::translateEntryById("2472") + " " + std::to_string(each);
            // The label is loaded again and not just rewritten, because the open tab has another
            // style than the others.
            UILabelHelper::reloadLabelWithConfig(tab.write("tab_text_label", caption), caption,
                                                 each == day ? OpenTab : OtherTab);
            tab.show("tab_bg_choose", each == day);
            tab.show("tab_bg", each++ != day);
        }

        const int daysAhead = day - data().getCurDay();
        const int untilTomorrow = ScheduleManager::getInstance()->getNextDailyTimesCD();
        // The rest of today plus the whole days between. On day 1, with 3600 seconds left, day 3
        // opens in 1 * 86400 + 3600 = 90000 seconds. For a day that has come the text stays empty,
        // and that is how the two methods below know it.
        const std::string wait = daysAhead > 0 ? TextHelper::formatDuring((daysAhead - 1) * 86400 + untilTomorrow) : "";
        for (int number = 1; const LayoutPart& row : rows_) {
            const ReturnTask* task = lookUp(data().tasks, day * 100 + number++);
            // A day may have fewer tasks than there are rows. The spare ones are hidden.
            row.root()->setVisible(task);
            if (task) showTask(row, *task, wait);
        }
        const ReturnTask* bonus = lookUp(data().tasks, day * 100);
        need<Node>("alltask_layer")->setVisible(bonus);
        if (bonus) showBonus(*bonus, wait);
    }

    // `wait` is empty once the day has come.
    static void showTask(const LayoutPart& row, const ReturnTask& task, const std::string& wait)
    {
        const bool isOpen = wait.empty();
        // Progress beyond the target is cut, so 7 of 5 reads as 5 of 5, and a day still ahead
        // shows 0.
        const int progress = isOpen ? std::min(task.progress, task.target) : 0;
        row.write("detail_taskname_label", task.title);
        // A claimed task is shown as full, whatever progress is stored for it.
        row.write("task_entry_progress_label", outOf(task.claimed ? task.target : progress, task.target));
        showProgress(row.sprite("detail_progress"), task.claimed ? task.target : progress, task.target);
        row.write("time_limit_label", wait);
        row.show("limit_icon", !isOpen);
        row.show("detail_reward_layer", isOpen);
        PBase::initItemIcon(row.sprite("detail_reward_icon"), task.rewardId);
        row.write("detail_reward_count_label", "x" + std::to_string(task.rewardNum));
        row.show("detail_claimed_icon", isOpen && task.claimed);
        row.show("button_40069", isOpen && !task.claimed && progress >= task.target);
        row.show("button_40070", isOpen && !task.claimed && roadOfReturnTask(task.taskType));
    }

    void showBonus(const ReturnTask& bonus, const std::string& wait)
    {
        const LayoutPart part(need<Node>("alltask_layer"));
        const bool isOpen = wait.empty();
        // A claimed bonus implies the full number. Otherwise the claimed tasks are counted, not
        // those merely fulfilled, so the bonus button appears only after the last task has been
        // claimed.
        const int claimed = bonus.claimed ? TasksOfDay : claimedOn(day_);
        part.write("detail_alltask_count_label", outOf(claimed, TasksOfDay));
        part.write("fulfil_time_limit_label", wait);
        part.show("fulful_limit_icon", !isOpen);
        PBase::initItemIcon(part.sprite("alltask_reward_item_icon"), bonus.rewardId);
        part.write("alltask_reward_item_count_label", "x" + std::to_string(bonus.rewardNum));
        part.show("alltask_reward_claimed_icon", isOpen && bonus.claimed);
        part.show("button_40007", isOpen && !bonus.claimed && claimed == TasksOfDay);
    }

    void claim(int number)
    {
        // The day is remembered with the request. If she opens another tab before the answer
        // comes, the view returns to the day of the claim.
        claimTask(day_ * 100 + number, whileShown([this, day = day_] { setTaskLayerView(day); }));
    }

    // The map opens this day again when she comes back.
    void goTo(int number)
    {
        const int id = day_ * 100 + number;
        const Road* road = roadOfReturnTask(valueOr(data().tasks, id).taskType);
        if (!road) return;
        // The callback holds only values and not the dialog, so it doesn't need the dialog to be
        // still there when it runs.
        road->take(map_, [chapter = map_->getChapterId(), id] {
            SceneManager::getInstance()->updateTopEntryCommand(
                GameNumber::ChapterMap, ChapterMapCommand::create(ChapterMapCommand::FromReturnTask, chapter, id));
        });
    }

    ChapterMap* map_ = nullptr;
    int day_ = 0; // that is shown
    // In order, so index 0 is day 1 or task 1.
    std::vector<LayoutPart> gifts_, tabs_, rows_;
    gxlib::GXEditBox* codeField_ = nullptr; // in the layout
    Ref<QzLayer> codePreview_;
};

} // namespace

TipDialog* openReturnTaskDialog(ChapterMap* map, int day)
{
    auto* dialog = engine::create<ReturnTaskDialog>(map);
    if (!dialog) return nullptr;
    dialog->show(map);
    // `init` leaves the tabs and rows unfilled. This call fills them for the first time.
    dialog->setTaskViewByDay(day);
    return dialog;
}
