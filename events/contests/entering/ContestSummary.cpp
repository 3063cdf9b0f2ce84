/*
 * Shows one contest before dressing: banner, cost and time left above, and a scrolling column of
 * story, requirements and rewards below. The start button loads the stored outfit and opens the
 * dressing room with it. A tap on a requirement slides in a menu of fitting clothes, and searched_
 * keeps its index until that menu has slid out again. Through the enter command an open menu and
 * the last item looked at can be carried over to the next time the scene is shown.
 */
#include "events/contests/entering/ContestSummary.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/phone/GameTimerManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/animation/Action.h"
#include "events/contests/ContestPieces.h"
#include "events/contests/entering/DressSearchResultMenu.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>

namespace {

constexpr int StartButton = 10010, MenuZOrder = 100;
constexpr float BesideMenu = 226, SlideTime = 0.2f;

} // namespace

PBase* createContestSummary(SceneEnterCommand* command)
{
    // Two kinds of command lead here. The one that can also carry a search is tried first; if the
    // command isn't of that kind, it has to be a ContestIdCommand.
    if (const auto* summary = commandAs<ContestSummaryCommand>(command))
        return create<ContestSummary>(summary->contestId);
    return create<ContestSummary>(commandAs<ContestIdCommand>(command)->contestId);
}

bool ContestSummary::init(int contestId)
{
    contestId_ = contestId;
    if (!initFrame("competition_enter")) return false;
    // Before the parts are filled, since it makes the scroll area higher and the column is put
    // into that area afterwards.
    adaptOnResolution();
    initSummaryLayer();
    initDetailScroll();
    refreshStartButton();
    return true;
}

void ContestSummary::adaptOnResolution()
{
    moveWith({"summary_layer"}, {0, 1});
    moveWith({"button_10010", "competition_lock_layer", "detail_bg", "detail_scroll_rect", "guide_layer", "page"},
             {0, -1});
    heighten({"detail_bg", "detail_scroll_rect", "guide_layer"});
}

void ContestSummary::initSummaryLayer()
{
    write("summary_title_label", ContestHelper::getContestName(contestId_));
    putBanner(need<QzLayer>("summary_bg"), contestId_);
    const std::string tickets = std::to_string(ContestHelper::getContestTicketCost(contestId_));
    write("summary_cost_label", TextHelper::fillIn("1708", {{"<Ticket>", tickets}}));
    const auto showTime = [this] {
        const std::string time = ContestHelper::getContestCountDownStr(contestId_);
        write("summary_limit_label", time);
        // An empty time string means there is nothing to count down, so the clock beside it goes
        // too.
        need<Node>("summary_clock")->setVisible(!time.empty());
    };
    showTime();
    // The contest can close while the page is open, so the button is checked along with the time.
    // The callback holds its own copy of showTime, which as a local would be gone when this method
    // returns.
    everyMinute([this, showTime] {
        showTime();
        refreshStartButton();
    });
}

void ContestSummary::initDetailScroll()
{
    ContestColumn column;
    column.addIntro(*this, contestId_);
    // The index passed on is a position in this list. showSearchResultMenu fetches the list again
    // for the same contest and looks the index up there.
    column.addRequirements(*this, contestId_, ContestHelper::getContestDressLimit(contestId_),
                           [this](int index) { onRequirementSearchButtonClick(index); });
    addRewards(column);
    column.putInto(need<QzLayer>("detail_scroll_rect"), need<QzSprite>("page"));
}

void ContestSummary::addRewards(ContestColumn& column)
{
    auto *block = need<QzLayer>("reward_layer"), *pattern = need<QzLayer>("star_reward_layer");
    // Starts one row above the pattern, so that the first subtraction lands exactly on it. With
    // the pattern at y -100 and a height of 60, this is -40; the rows go to -100 and -160, and the
    // block counts as 160 high.
    float bottom = pattern->y() + pattern->contentSize().height;
    const auto addRow = [&](const std::vector<ItemCount>& rewards) {
        const LayoutPart row = LayoutPart::copy(pattern, block);
        row.root()->setY(bottom -= pattern->contentSize().height);
        showRewardCells(row, {"star_reward_item_layer_", "star_reward_item_icon_", "star_reward_item_name_label_"},
                        rewards, this);
        return row;
    };
    // An item id of 0 means that there is no reward for entering, and then no row is made.
    if (const ItemCount reward = ContestHelper::getContestEnterReward(contestId_); reward.itemId > 0)
        addRow({reward}).write("enter_reward_label", TextHelper::translateEntryById("7131024"));
    for (const ContestHelper::Tier& tier : ContestHelper::getContestRewardTiers(contestId_)) {
        // Skipped before addRow, because that call moves the bottom down and would leave an empty
        // row.
        if (tier.rewards.empty()) continue;
        const LayoutPart row = addRow(tier.rewards);
        putHearts(row.sprite("star_reward_icon"), tier.hearts);
        row.write("reward_star_rank", tierText(tier));
    }
    column.add(block, -bottom);
}

// --- to the dressing room ---

// It is there as long as the contest takes entries.
void ContestSummary::refreshStartButton()
{
    const bool isOpen = ContestHelper::takesEntries(contestId_);
    const bool isLocked = ContestHelper::isLocked(contestId_);
    // The button is made once, the first time the contest is found open and unlocked. Later calls
    // just show or hide it, so it may still be null below.
    if (isOpen && !isLocked && !startButton_) startButton_ = putButton(StartButton, [this] { onStyleButtonClick(); });
    if (startButton_) startButton_->setVisible(isOpen);
    // The lock shows for a contest that is open but not yet unlocked. A closed one shows neither
    // lock nor button.
    need<QzLayer>("competition_lock_layer")->setVisible(isOpen && isLocked);
    if (!isLocked) return;
    const int level = FunctionConfigHelper::getFunctionUnlockTask(MenuFunctionCode::Contests);
    // The number holds chapter and stage in one: 305 becomes "3-5" and 1012 becomes "10-12".
    const std::string name = std::to_string(level / 100) + '-' + std::to_string(level % 100);
    write("competition_lock_label",
          TextHelper::fillIn(need<QzLayer>("competition_lock_label")->getUserString(), {{"<level>", name}}));
}

QzBase* ContestSummary::getStartBtn() const { return startButton_; }

void ContestSummary::onStyleButtonClick()
{
    playButtonEffect();
    int commitment = ContestHelper::Untouched;
    ClothesSet outfit;
    DataManager::getInstance()->getContestCommitInfo(contestId_, commitment, outfit);
    // The state starts as Untouched, so if nothing is stored for the contest she comes in the
    // default set. A higher state, such as the draft that ContestRoom keeps on leaving, brings its
    // own outfit along.
    if (commitment <= ContestHelper::Untouched) outfit = ClothesSet::getDefaultSet();
    openScene(GameNumber::ContestRoom, ContestRoomCommand::create(contestId_, outfit));

    // The counterparts are in ContestRoom::goBack, which ends both timers and reports the time
    // spent in the room.
    GameTimerManager::getInstance()->checkOnEnterByType(GameTimerType::ContestEntry);
    GameTimerManager::getInstance()->checkOnEnterByType(GameTimerType::ContestRoom);
    const std::string id = std::to_string(contestId_);
    BrightmereHelper::trackEvent(
        {BrightmereEvent("judgeStart", {id, ContestHelper::getReconmmendContest(contestId_) != 0 ? "1" : "2"}),
         BrightmereEvent("challenge", {id, "0"})});
}

// --- clothes for a requirement ---

void ContestSummary::onRequirementSearchButtonClick(int index)
{
    // The index stays set until the menu has slid out completely, so a tap during the slide is
    // ignored as well.
    if (searched_ >= 0 || !QzUtils::canClick("search_button", 500)) return;
    playButtonEffect();
    showSearchResultMenu(index);
}

void ContestSummary::showSearchResultMenu(int index)
{
    const std::vector<DressLimitStruct> requirements = ContestHelper::getContestDressLimit(contestId_);
    // Also the way out when a command asks for no search: its -1 ends here, before a menu is
    // created.
    if (index < 0 || index >= std::ssize(requirements)) return;
    // One menu serves all requirements of the page. It is created on first use with its callbacks,
    // and afterwards just filled anew.
    if (!searchMenu_) {
        searchMenu_ = create<DressSearchResultMenu>(this);
        if (!searchMenu_) return;
        searchMenu_->onItemClick = [this](int itemId) {
            // The item is remembered as it is shown, so that updateEnterCommand can store it and
            // the list can scroll back to it.
            showItemDetail(detailItemId_ = itemId, 1, ItemZ, PopsIn, RibbonType::None, ButtonType::Get);
        };
        searchMenu_->onHidden = [this] {
            searched_ = -1;
            makeRoomForMenu(false);
        };
        addChild(searchMenu_, m_sceneJson->zOrder() + MenuZOrder);
    }
    searched_ = index;
    searchMenu_->initItemScroll(requirements[index]);
    searchMenu_->showSearchMenu();
    makeRoomForMenu(true);
}

bool ContestSummary::stepBack()
{
    // Returns whether there was a menu to close. The index isn't reset here but in onHidden, at
    // the end of the slide.
    if (searched_ < 0) return false;
    searchMenu_->hideSearchMenu();
    return true;
}

void ContestSummary::makeRoomForMenu(bool isOpen)
{
    need<QzLayer>("ticket_layer")->setVisible(!isOpen);
    auto* content = need<QzLayer>("competition_info_layer");
    // Ends a slide that is still under way, which would otherwise compete with the new one for the
    // position.
    content->stopAllActions();
    // The menu keeps to the right edge, so on a wide screen less of it lies over the page.
    const float covered = std::max(0.f, BesideMenu - roomBeyondDesign().width / 2);
    // The target is absolute, so repeated calls don't add up. On a screen 100 wider than the
    // design, 226 - 50 = 176 and the page moves to x -176; from 452 extra on, it stays at 0.
    content->runAction(act::moveTo(SlideTime, {isOpen ? -covered : 0, content->y()}));
}

void ContestSummary::executeEnterCommand()
{
    ContestScene::executeEnterCommand();
    auto* command = commandAs<ContestSummaryCommand>(enterCommand());
    if (!command) return;
    // The request is taken out of the command as it is read, so running the same command again
    // doesn't reopen the menu.
    showSearchResultMenu(std::exchange(command->requirement, -1));
    detailItemId_ = std::exchange(command->itemId, 0);
    // There is no menu if the command named no valid requirement and none was opened earlier.
    if (searchMenu_) searchMenu_->setScrollToItemByItemId(detailItemId_);
}

void ContestSummary::updateEnterCommand(int)
{
    // With no menu open the entry keeps its command, from which executeEnterCommand has already
    // taken the requirement.
    if (searched_ < 0) return;
    SceneManager::getInstance()->updateTopEntryCommand(
        getGameNumber(), ContestSummaryCommand::create(contestId_, searched_, detailItemId_));
}
