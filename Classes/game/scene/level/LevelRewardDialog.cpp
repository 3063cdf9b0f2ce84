/*
 * Shows the one-time rewards of a chapter's levels as pages and handles claiming them. levels_ and
 * the pages have the same order, so the open page decides which level the title, status text and
 * button refer to. showStatus brings these up to date after opening, a page turn, a late answer or
 * a claim. The claim itself is claimLevelReward, a free function that other screens use too; it
 * gives makeDeal the request, the booking, the report and the callback.
 */
#include "Classes/game/scene/level/LevelRewardDialog.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/common/guides/GuideScript.h"
#include "Classes/common/lists/PagedList.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Levels.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

constexpr char Layout[] = "game/json/UI/System/popup/popup_common019.json";
// MostRewards is the number of reward slots that createPage fills. Levels from FirstEventLevel on
// are titled by their name instead of their serial.
constexpr int ClaimButton = 40052, MostRewards = 2, FirstEventLevel = 1000;

class PresentsDialog : public LevelRewardDialog {
public:
    bool init(PBase* scene, int taskId, std::function<void(int)> onTaken)
    {
        if (!TipDialog::init(Layout, scene)) return false;
        onTaken_ = std::move(onTaken);
        // The button must exist before showStatus runs, because that sets its visibility and its
        // gray state.
        claim_ = TextButton::createFromConfig(ClaimButton, "game_arial");
        claim_->addByPlaceHolder(need<Node>("button_001"));
        claim_->setClickCallback([this] { claim(); });
        onTap("prev_button", [this] { pages_->showPrevPage(); });
        onTap("next_button", [this] { pages_->showNextPage(); });

        // A level id is chapter * 100 + serial: 305 belongs to chapter 3, and serial 5 there gives
        // 305 again. Levels that are only story are left out.
        const int chapter = taskId / 100;
        for (const int serial : ChapterConfigHelper::getTaskWithOnetimeRewardInChapter(chapter))
            if (!TaskConfigHelper::isStoryOnly(chapter * 100 + serial)) levels_.push_back(chapter * 100 + serial);
        // An empty list ends here, so shownLevel can count on at least one page.
        if (levels_.empty()) return false;
        showPages();
        const auto first = std::ranges::find(levels_, taskId);
        // A level that has no page of its own opens the first one.
        pages_->openAt(first == levels_.end() ? 0 : static_cast<int>(first - levels_.begin()));
        showStatus();
        return true;
    }

    void onEnter() override
    {
        LevelRewardDialog::onEnter();
        // An answer that arrives late may change what is claimed, so the status is read again.
        listen("EVENT_LATE_ANSWER", [this](Event&) { showStatus(); });
    }

private:
    void showPages()
    {
        std::vector<QzLayer*> pages;
        // One page per entry of levels_, in the same order; shownLevel uses the page number as an
        // index and breaks if the two drift apart.
        for (const int level : levels_) pages.push_back(createPage(level));
        pages_ = PagedList::createIn(need<QzLayer>("item_rect"), pages, need<QzSprite>("page001"));
        pages_->setArrows(need<QzSprite>("prev_button"), need<QzSprite>("next_button"));
        pages_->setOnTurned([this](int) { showStatus(); });
    }

    QzLayer* createPage(int level)
    {
        auto* page = dynamic_cast<QzLayer*>(need<QzLayer>("reward_layer")->clone(false, false)->nodeInstance());
        const std::vector<ItemCount> rewards = TaskConfigHelper::getTaskOneTimeRewardInfo(level);
        // Rewards beyond the second slot are not drawn, and slots without a reward are hidden.
        for (std::size_t i = 0; i < MostRewards; ++i) {
            const std::string name = "reward00" + std::to_string(i + 1);
            const bool exists = i < rewards.size();
            for (const char* part : {"_item_bg", "_item_icon", "_claimed", "_knapsack_count_label"})
                page->findByName(name + part)->setVisible(exists);
            if (!exists) continue;
            PBase::initItemIcon(dynamic_cast<QzSprite*>(page->findByName(name + "_item_icon")), rewards[i].itemId);
            LayoutPart(page).write(name + "_knapsack_count_label", std::to_string(rewards[i].count));
        }
        // A single one lies in the middle.
        const float aside = page->findByName("reward002_item_bg")->x() - page->findByName("reward001_item_bg")->x();
        // With the slots at x 100 and 220, aside is 120 and every part moves by 60, so the first
        // slot lands at 160, halfway between. The hidden second slot moves along.
        if (rewards.size() == 1)
            for (const Ref<Node>& part : page->children()) part->setX(part->x() + aside / 2);
        return page;
    }

    int shownLevel() const { return levels_[pages_->page()]; }

    void showStatus()
    {
        const int level = shownLevel();
        const bool reached = GameManager::getInstance()->canClaimTaskReward(level);
        // A reward counts as taken when the level has been reached but is no longer on the ready
        // list; claimLevelReward removes it from there. Before the level is reached, being off the
        // list means nothing.
        const bool taken = reached && !DataManager::getInstance()->isOnetimeRewardReady(level);
        const ScoreRank needed = TaskConfigHelper::getTaskOneTimeRewardRank(level);
        const bool goesByName = level >= FirstEventLevel;
        const std::string name =
            goesByName ? LevelScoreTemplate::get(level).name : TaskConfigHelper::getTaskSerial(level);
        const TextHelper::Words words{{"<level>", name}, {"<name>", name}, {"<num>", Scorer::rankToStartNum(needed)}};
        write("title_text_label", TextHelper::fillIn(goesByName ? "2740" : "600030", words));
        // The first match wins: taken, then ready to claim, then a level that asks for a rank
        // above C, and last one for which C or less is enough.
        const char* status = taken ? "1185" : reached ? "1186" : needed > ScoreRank::C ? "2739" : "1184";
        setDialogText("text_label", TextHelper::fillIn(status, words), StatusStyle);
        claim_->setVisible(!taken);
        claim_->setGrayEnabled(!reached);
        // Only the open page is updated. The mark for a claimed reward follows its background, so
        // a slot hidden by createPage doesn't get one.
        const Node* page = pages_->getItem(pages_->page())->getContentNode();
        for (const std::string reward : {"reward001", "reward002"})
            page->findByName(reward + "_claimed")
                ->setVisible(taken && page->findByName(reward + "_item_bg")->isVisible());
    }

    void claim()
    {
        playButtonEffect();
        const int level = shownLevel();
        // For a level not yet reached the button is gray but still visible, so the condition is
        // tested again on a tap.
        if (!GameManager::getInstance()->canClaimTaskReward(level)) return;
        // The level is captured by value, since the player may turn the page before the answer
        // comes. onTaken_ then gets the claimed level, while showStatus describes the page open at
        // that moment.
        claimLevelReward(level, whileShown([this, level] {
                             showStatus();
                             if (onTaken_) onTaken_(level);
                             guides::goOnIn(ownerScene, {"First_Onetime_Reward", "Design_Reward", "buy_swimsuit1"});
                         }));
    }

    static constexpr int StatusStyle = 9003;
    std::vector<int> levels_;
    std::function<void(int)> onTaken_;
    PagedList* pages_ = nullptr; // child
};

} // namespace

void LevelRewardDialog::onEnter()
{
    TipDialog::onEnter();
    GuideModel::viewAppeared("LevelRewardDialog", this);
}

void LevelRewardDialog::onLeave()
{
    // The guides are told before the base class leaves, the reverse of onEnter.
    GuideModel::viewLeft("LevelRewardDialog", this);
    TipDialog::onLeave();
}

void claimLevelReward(int level, std::function<void()> onTaken)
{
    const auto report = [level](const Receipt& receipt) {
        auto events = BrightmereHelper::genRewardItemEvents(receipt.rewards, BrightmereSource::LevelBonus);
        // The event for the gift itself goes ahead of those for the items; level 305 sends "3",
        // "305" and "1".
        events.insert(events.begin(),
                      BrightmereEvent("mapGift", {std::to_string(level / 100), std::to_string(level), "1"}));
        BrightmereHelper::trackEvent(events);
        Events::get().dispatch("EVENT_GET_EVENT_CHAPTER_REWARD");
    };
    // Booking takes the level off the ready list, which makes showStatus see it as taken. onTaken
    // is called without a test, so callers must pass a real function.
    makeDeal(
        {.send = [level](ReplyCallback reply) { NetworkDataHelper::getOnetimeReward(level, std::move(reply)); },
         .error = GameErrorCode::LevelReward,
         .promised = TaskConfigHelper::getTaskOneTimeRewardInfo(level),
         .book = [level](const Json&, Receipt&) { DataManager::getInstance()->removeOnetimeRewardReadyTask(level); },
         .report = report,
         .onGranted = [onTaken = std::move(onTaken)](const Receipt&) { onTaken(); }});
}

TipDialog* openLevelRewardDialog(PBase* scene, int taskId, std::function<void(int taskId)> onTaken)
{
    auto* dialog = engine::create<PresentsDialog>(scene, taskId, std::move(onTaken));
    // A chapter without any reward to show makes init fail, and the caller gets null.
    if (!dialog) return nullptr;
    dialog->show(scene);
    dialog->setClickOutsideCloseByTipModalDialog(true);
    return dialog;
}
