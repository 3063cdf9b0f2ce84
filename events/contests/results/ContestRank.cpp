// The world ranking: pages with winners of the latest three contests, and below them the last thirty as a list.
#include "Classes/common/lists/PagedList.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "Classes/game/util/state/GameManager.h"
#include "events/contests/ContestPieces.h"
#include "events/contests/ContestRequests.h"
#include "events/contests/ContestScene.h"
#include "events/contests/results/ContestRankItems.h"
#include "events/contests/results/ContestResult.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>
#include <set>

namespace {

constexpr int Pages = 3;
constexpr std::size_t Rows = 30;
constexpr float PageTime = 9, BetweenRequests = 0.4f;

// Divides taps and pages into two cases: a ranking that is held can be shown at once, any other
// has to be fetched first.
bool isHeld(int contestId) { return GameManager::getInstance()->contestData.isHaveContestRankData(contestId); }

// Both halves work from one list of closed contests and share asked_, so a contest on a page and
// the same contest in a row don't send two requests at once. Pages fetch their rankings by
// themselves, rows only when tapped.
class ContestRank : public ContestScene {
public:
    GameNumber getGameNumber() const override { return GameNumber::ContestRank; }

    bool init()
    {
        if (!initFrame("competition_rank")) return false;
        moveWith({"pic003_layer_rect", "prev_button"}, {-1, 0});
        moveWith({"next_button"}, {1, 0});
        fitList("intro_scroll_rect");

        // A copy, since it gets sorted and cut here. The newest contest comes first, so the
        // contests on the pages are also the first rows of the list.
        std::vector<int> closed = GameManager::getInstance()->contestData.contestLists[ContestType::Finished];
        std::ranges::sort(closed, std::greater{}, ContestHelper::getContestStartDate);
        // The minimum matters: a plain resize to 30 would fill up a shorter list with contests of
        // id 0.
        closed.resize(std::min(closed.size(), Rows));
        createTopScroll(closed);
        createRankScroll(closed);
        return true;
    }

    // No currencies here, and the music of the portal goes on.
    void initTopDisplay() override
    {
        onButton("back_button", [this] { onBackButtonClick(); });
    }
    void playGameBgMusic() override {}

private:
    bool isKnownToGuides() const override { return false; }

    // --- pages ---

    void createTopScroll(const std::vector<int>& closed)
    {
        auto* area = need<QzLayer>("pic003_layer_rect");
        // Widened before the pages are made, because they take their size from it.
        area->setContentSize({m_visibleSize.width, area->contentSize().height});
        // Drawing three out of three gives 0, 1 and 2 in random order, so no two pages get the
        // same number of figures. They mustn't, as each page adopts the caption layer for its
        // number. With {2, 0, 1} the newest contest shows three figures and takes pic003_layer.
        const std::vector<int> layouts = ContestRankTopItem::getTopViewContestRandomRanks(Pages, Pages);
        std::vector<QzLayer*> pages;
        for (int i = 0; i < Pages && i < std::ssize(closed); ++i) {
            const int figures = layouts[i] + 1, contestId = closed[i];
            auto* page = create<ContestRankTopItem>(need<QzLayer>("pic00" + std::to_string(figures) + "_layer"),
                                                    contestId, area->contentSize(), figures);
            pages.push_back(pageOf_[contestId] = page);
            if (isHeld(contestId)) {
                page->loadModel();
            } else {
                // Noted before the delay and not when the request goes out, so that a tap in the
                // meantime counts as already asked.
                asked_.insert(contestId);
                // Requests are spread out: the first page asks after 0.4 seconds, the second after
                // 0.8, the third after 1.2.
                runActionDelay(BetweenRequests * static_cast<float>(i + 1), [this, contestId] { fetch(contestId); });
            }
        }
        pages_ = PagedList::createIn(area, pages, need<QzSprite>("page001"));
        for (const auto& [contestId, page] : pageOf_)
            onAreaTap(
                page,
                [this, id = contestId] {
                    if (isHeld(id))
                        openResult(id);
                    else
                        askForPatience();
                },
                false);
        pages_->setSilent(true);
        pages_->setArrows(need<QzSprite>("prev_button"), need<QzSprite>("next_button"), true);
        // A page that is being dragged must not turn by itself. The timer starts from zero once
        // the movement has ended.
        pages_->setOnMoving([this](Node*, QzTouchEvent&) { unschedule("turn"); });
        pages_->setOnMoveEnded([this](Node*, QzTouchEvent&) { turnPages(); });
        turnPages();
    }

    // To and fro.
    void turnPages()
    {
        // The direction changes only at the two ends and is kept in between, so three pages go 0,
        // 1, 2, 1, 0. A single page would be both ends at once and has nowhere to go.
        const auto turn = [this](float) {
            if (pages_->pageCount() < 2) return;
            if (pages_->page() == 0 || pages_->page() == pages_->pageCount() - 1) turnsForward_ = pages_->page() == 0;
            if (turnsForward_)
                pages_->showNextPage();
            else
                pages_->showPrevPage();
        };
        // This also runs after a movement, when a timer may still be there. Removing it first
        // leaves one timer with the full nine seconds ahead.
        unschedule("turn");
        schedule("turn", turn, PageTime);
    }

    // --- rows ---

    void createRankScroll(const std::vector<int>& closed)
    {
        // Rows are in the order of closed, which is why closed[i] below is the contest of rows[i].
        std::vector<LazyRow*> rows;
        for (const int contestId : closed)
            rows.push_back(create<ContestRankBlockItem>(need<QzLayer>("intro_entry_layer"), contestId));
        auto* area = need<QzLayer>("intro_scroll_rect");
        area->addChild(create<LazyRowList>(rows, Rect({}, area->contentSize())));
        for (std::size_t i = 0; i < rows.size(); ++i)
            onAreaTap(
                rows[i], [this, id = closed[i]] { onRowTap(id); }, false);
    }

    void onRowTap(int contestId)
    {
        if (isHeld(contestId)) return openResult(contestId);
        // The insertion fails if the contest is already in the set, whether a page or a row has
        // asked for it. Otherwise it marks the contest as asked in the same step.
        if (!asked_.insert(contestId).second) return askForPatience();
        showCoverLayer(true);
        fetch(contestId, true);
    }

    // --- rankings ---

    void fetch(int contestId, bool toOpen = false)
    {
        ContestRequests::fetchWorldRanking(contestId, whileShown([this, contestId, toOpen](int code) {
                                               // The mark goes first, whatever the reply, so that
                                               // after a failure a tap on the row can ask again.
                                               // The cover is lifted before the check of the code
                                               // too, or a failure would leave the scene covered.
                                               asked_.erase(contestId);
                                               if (toOpen) hideCoverLayer();
                                               if (code != ReplyCode::Success)
                                                   return showTextTip("Get World Rank Data Faill.");
                                               // Without toOpen the contest must have a page, as
                                               // at() throws for an unknown id. Only
                                               // createTopScroll fetches that way, and it has
                                               // entered the page before.
                                               if (toOpen)
                                                   openResult(contestId);
                                               else
                                                   pageOf_.at(contestId)->loadModel();
                                           }));
    }

    void askForPatience() { showTextTip("The request has been sent.Please try again later."); }

    void openResult(int contestId)
    {
        // FromRanking makes the result scene start with the world ranking, even if she took part
        // herself.
        openScene(GameNumber::ContestResult, ContestIdCommand::create(contestId, ContestResult::FromRanking));
    }

    PagedList* pages_ = nullptr; // in the layout
    std::map<int, ContestRankTopItem*> pageOf_;
    std::set<int> asked_; // contests whose ranking is on its way
    bool turnsForward_ = false;
};

} // namespace

PBase* createContestRank(SceneEnterCommand*) { return create<ContestRank>(); }
