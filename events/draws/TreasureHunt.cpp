/*
 * Works out what new boxes cost and whether the player may have them, and presents the hunt's
 * chapter. The wait until cdTime sets the price; mayRefresh() then weighs that price against the
 * day's count of paid refreshes. No result is kept here: each call reads the game's state anew, so
 * a page must ask again as time runs.
 */
#include "events/draws/TreasureHunt.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/purchases/Shortage.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/Prices.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "events/draws/DrawPieces.h"

namespace treasure_hunt {

namespace {

const FindTreasureActivityData& huntOf(int activityId)
{
    return GameManager::getInstance()->activityData.getFindTreasureActivityData(activityId);
}

int paidRefreshesADay() { return ParaConfigTemplate::get("2002").para; }

int paidRefreshesLeft()
{
    // Stops at 0 should the count ever pass the limit, so the text can't show a negative number.
    return std::max(0, paidRefreshesADay() - GameManager::getInstance()->summaryData.treasureHuntTimes);
}

} // namespace

int waitOf(int activityId)
{
    // A cdTime that has passed would give a negative wait, hence the 0. The subtraction is done in
    // 64 bits, and only the difference is narrowed.
    return static_cast<int>(std::max<int64_t>(0, huntOf(activityId).cdTime - ScheduleManager::getServerTime()));
}

int refreshPrice(int activityId) { return priceOfWait(waitOf(activityId)); }

std::string paidRefreshesText()
{
    return TextHelper::fillIn(
        "2648", {{"<count>", std::to_string(paidRefreshesLeft())}, {"<num>", std::to_string(paidRefreshesADay())}});
}

bool mayRefresh(PBase* scene, const ActivityTemplate& event)
{
    if (!isStillOpen(scene, event)) return false;
    const int price = refreshPrice(event.id());
    // The daily limit holds only for refreshes that cost diamonds: at price 0 the player gets
    // through with none left.
    if (price == 0 || paidRefreshesLeft() > 0) return affordOrShowShortage(scene, ItemId::Diamonds, price);
    scene->tell("2647");
    return false;
}

void showChapter(const LayoutPart& part, int activityId, const char* normalMark, const char* masterMark)
{
    const int chapter = huntOf(activityId).chapterId;
    if (!ChapterConfigHelper::isChapterAccessible(chapter)) return;
    // Chapters 5 and 105 both give "5" and share chapter005.png; the mark tells them apart, since
    // 101 to 999 get masterMark.
    const std::string number = std::to_string(chapter % 100);
    part.write("chapter_name_label", TextHelper::translateEntryById("1212") + " " + number);
    part.showPicture("chapter_icon", "game/ui/system/level/masterLevel/chapter00" + number + ".png");
    part.showPicture("normal_icon", chapter > 100 && chapter < 1000 ? masterMark : normalMark);
}

void goToChapter(PBase* scene, int activityId)
{
    if (!isStillOpen(scene, ActivityTemplate::get(activityId))) return;
    const int chapter = huntOf(activityId).chapterId;
    if (ChapterConfigHelper::isChapterOpen(chapter, true) == ChapterConfigHelper::Open)
        scene->openScene(GameNumber::ChapterMap, ChapterMapCommand::create({.chapter = chapter}));
}

} // namespace treasure_hunt
