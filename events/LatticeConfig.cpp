/*
 * Finds the boards of an event and their neighbours, ends and unlocked ones. The queries by event
 * all start from getLatticeConfigsByActivityId(), whose order by id the others rely on. The list
 * is built anew from the table for each call.
 */
#include "events/LatticeConfig.h"

#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Draws.h"

namespace {

// The board so many places after this one.
int beside(int activityId, int lattice, std::ptrdiff_t places)
{
    const std::vector<int> boards = LatticeConfig::getLatticeIdsByActivityId(activityId);
    const auto found = std::ranges::find(boards, lattice);
    // With boards 11, 12 and 13, the one after 12 has place 1 + 1 = 2, which is 13. After 13 the
    // place would be 3, which gives 0.
    const std::ptrdiff_t place = found - boards.begin() + places;
    // The test against end() is needed besides the range: for an unknown board, one place back
    // from the end would be the last board.
    return found != boards.end() && place >= 0 && place < std::ssize(boards) ? found[places] : 0;
}

int lastOf(const std::vector<const LatticeTemplat*>& boards) { return boards.empty() ? 0 : boards.back()->id(); }

} // namespace

std::vector<const LatticeTemplat*> LatticeConfig::getLatticeConfigsByActivityId(int activityId)
{
    std::vector<const LatticeTemplat*> boards;
    for (const LatticeTemplat& row : LatticeTemplat::all())
        if (row.EventID == activityId) boards.push_back(&row);
    // front(), back() and the steps to a neighbour are right only in this order.
    std::ranges::sort(boards, {}, [](const auto* board) { return board->id(); });
    return boards;
}

std::vector<int> LatticeConfig::getLatticeIdsByActivityId(int activityId)
{
    std::vector<int> ids;
    for (const LatticeTemplat* board : getLatticeConfigsByActivityId(activityId)) ids.push_back(board->id());
    return ids;
}

std::vector<const LatticeTemplat*> LatticeConfig::getUnlockLatticeConfigs(int activityId)
{
    std::vector<const LatticeTemplat*> boards = getLatticeConfigsByActivityId(activityId);
    // Erasing keeps the order, so lastOf() still finds the highest id among the unlocked boards.
    std::erase_if(boards, [](const LatticeTemplat* board) {
        return !GameManager::getInstance()->activityData.isJiugonggeUnlock(board->id());
    });
    return boards;
}

int LatticeConfig::getActivityIdByLatticeId(int lattice) { return LatticeTemplat::get(lattice).EventID; }

int LatticeConfig::getFirstLatticeId(int activityId)
{
    const std::vector<int> boards = getLatticeIdsByActivityId(activityId);
    return boards.empty() ? 0 : boards.front();
}

int LatticeConfig::getLastLatticeId(int activityId) { return lastOf(getLatticeConfigsByActivityId(activityId)); }
int LatticeConfig::getNewUnlockLatticeId(int activityId) { return lastOf(getUnlockLatticeConfigs(activityId)); }
int LatticeConfig::getNextLatticeId(int activityId, int lattice) { return beside(activityId, lattice, 1); }
int LatticeConfig::getPrevLatticeId(int activityId, int lattice) { return beside(activityId, lattice, -1); }
