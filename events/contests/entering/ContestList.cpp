/*
 * Shows the contests in up to three blocks, open, coming and voting, with a countdown in the
 * entries. onEnter() builds them through showContests(), which copies the shared lists into
 * listed_; the hourly update compares the two and rebuilds if they differ, unless the tutorial
 * guide is on. entries_ finds a contest's entry for the countdowns and for the guides, and has to
 * be refilled whenever the nodes are made anew.
 */
#include "events/contests/entering/ContestList.h"

#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "config/tables/Contests.h"
#include "engine/core/Lookup.h"
#include "events/ActivityViewConfig.h"
#include "events/contests/ContestPieces.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

const std::string Pictures = "game/ui/system/competition/";

bool isGuidedToTutorial()
{
    constexpr int GuideToContests = 10800;
    const GuideModel* guides = GuideModel::getInstance();
    return guides->stepKey == "10801" && guides->guideIndex <= GuideToContests;
}

// What ends first stands first, but among open ones the recommended go before all others.
std::vector<int> contestsOfBlock(ContestType type)
{
    // A copy: adding the tutorial and sorting must not reach the shared lists, which the hourly
    // update compares with listed_.
    std::vector<int> contests = GameManager::getInstance()->contestData.contestLists[type];
    if (type == ContestType::Open && isGuidedToTutorial()) {
        const auto all = CompetitionTemplate::all();
        const auto tutorial = std::ranges::find(all, ContestHelper::Tutorial, &CompetitionTemplate::reconmmend);
        if (tutorial != all.end()) contests.push_back(tutorial->id());
    }
    std::ranges::stable_sort(contests, {}, [type](int id) {
        const int64_t start = ContestHelper::getContestStartDate(id);
        // A pair compares its first part first. Recommendations of 1 and 0 become -1 and 0, so the
        // recommended contest leads even if it ends later. The end is the start plus the open
        // time.
        if (type == ContestType::Open)
            return std::pair(-ContestHelper::getReconmmendContest(id), start + ContestHelper::getContestOpenTime(id));
        return std::pair(0, type == ContestType::Soon ? start : ContestHelper::getContestCloseTime(id));
    });
    return contests;
}

void showBadges(const LayoutPart& entry, int contestId)
{
    const int commitment = DataManager::getInstance()->getContestStatus(contestId);
    // The states are compared by their order: beyond Untouched the badge shows, and beyond Dressed
    // its picture changes as well.
    entry.show("intro_entry_inprogress", commitment > ContestHelper::Untouched);
    if (commitment > ContestHelper::Dressed) entry.showPicture("intro_entry_inprogress", Pictures + "editable.png");

    const int recommendation = ContestHelper::getReconmmendContest(contestId);
    entry.show("reconmmend", recommendation > ContestHelper::Ordinary);
    // Only a contest with the value OfEvent may get another picture; if the current view names
    // none, the layout's own stays.
    if (recommendation != ContestHelper::OfEvent) return;
    const std::string icon = ActivityViewConfig::getActivityView(ScheduleManager::getServerTime()).contestIcon;
    if (!icon.empty()) entry.showPicture("reconmmend", icon);
}

} // namespace

PBase* createContestList(SceneEnterCommand*) { return create<ContestList>(); }

bool ContestList::init()
{
    if (!initFrame("competition_list")) return false;
    fitList("intro_scroll_rect");
    return true;
}

// Not sooner: the scene is made within the tap on its door, before a guide has come to the step that adds its contest.
void ContestList::onEnter()
{
    showContests();
    everyMinute([this] { updateContestCountDown(); });
    listen("99HourlyUpdate", [this](Event&) {
        // A guide points at one of them.
        if (listed_ != GameManager::getInstance()->contestData.contestLists && !isGuidedToTutorial()) showContests();
    });
    // Comes last because the base tells the guides that the scene is there, and
    // getCompetitionBtn() has to find the entries by then.
    ContestScene::onEnter();
}

void ContestList::showContests()
{
    listed_ = GameManager::getInstance()->contestData.contestLists;
    // The entries refer to the nodes removed next, so both have to go together.
    entries_.clear();
    need<QzLayer>("intro_scroll_rect")->removeAllChildren();
    ContestColumn column;
    addBlock(column, ContestType::Open, "alive");
    addBlock(column, ContestType::Soon, "coming");
    addBlock(column, ContestType::Voting, "voting");
    column.putInto(need<QzLayer>("intro_scroll_rect"));
    need<QzLayer>("empty_layer")->setVisible(entries_.empty());
    // everyMinute() waits for the next full minute, so the times are filled in here at once.
    updateContestCountDown();
}

void ContestList::addBlock(ContestColumn& column, ContestType type, const std::string& title)
{
    const std::vector<int> contests = contestsOfBlock(type);
    if (contests.empty()) return;
    auto* block = create<QzLayer>();
    float height = 0;
    const auto append = [&](const char* pattern) {
        const LayoutPart part = LayoutPart::copy(need<QzLayer>(pattern), block);
        // The parts hang below the block's origin: a title 60 high stands at -60, an entry 200
        // high after it at -260, and the block's height is then 260.
        part.root()->setY(-(height += part.root()->contentSize().height));
        return part;
    };
    append("category_entry_layer").showPicture("category_title", Pictures + "list_type_name/" + title + ".png");
    // An id listed twice would keep just its later entry in the map, and the earlier one would get
    // no countdown.
    for (const int id : contests) fillEntry(entries_[id] = append("intro_entry_layer"), id, type);
    column.add(block, height);
}

void ContestList::fillEntry(const LayoutPart& entry, int contestId, ContestType type)
{
    putBanner(entry.find("intro_entry_scene"), contestId);
    entry.write("intro_entry_title_label", ContestHelper::getContestName(contestId));
    entry.write("intro_entry_desp_label", ContestHelper::getContestVoteInfo(contestId));
    if (type == ContestType::Open) showBadges(entry, contestId);

    entry.root()->setName("contest_" + std::to_string(contestId));
    auto* area = static_cast<QzLayer*>(entry.root());
    onAreaTap(
        area, [this, contestId, type] { onEntryClick(contestId, type); }, false);
    if (!ContestHelper::isLocked(contestId)) return;
    area->setGrayEnabled(true);
    entry.show("intro_lock", true);
}

void ContestList::onEntryClick(int contestId, ContestType type)
{
    playButtonEffect();
    // Open and coming contests lead to the same scene, and the type of the command tells it which
    // it is. One that takes votes just makes the sound.
    if (type == ContestType::Open) openScene(GameNumber::ContestSummary, ContestSummaryCommand::create(contestId));
    if (type == ContestType::Soon) openScene(GameNumber::ContestSummary, ContestIdCommand::create(contestId));
}

void ContestList::updateContestCountDown()
{
    for (const auto& [id, entry] : entries_) {
        const std::string time = ContestHelper::getContestCountDownStr(id);
        entry.write("intro_entry_limit_label", time);
        // Without a countdown text the clock beside it is hidden too.
        entry.show("intro_entry_clock", !time.empty());
    }
}

QzBase* ContestList::getCompetitionBtn(int contestId) const
{
    const LayoutPart* entry = lookUp(entries_, contestId);
    return entry ? convertToQzBase(entry->root()) : nullptr;
}

void ContestList::onLeave()
{
    ContestHelper::resetContestHintData();
    ContestScene::onLeave();
}
