#include "events/LatticeConfig.h"

#include "config/tables/Draws.h"

int LatticeConfig::getActivityIdByLatticeId(int lattice) { return LatticeTemplat::get(lattice).EventID; }

int LatticeConfig::getFirstLatticeId(int activityId)
{
    int first = 0;
    for (const LatticeTemplat& row : LatticeTemplat::all())
        if (row.EventID == activityId && (first == 0 || row.id() < first)) first = row.id();
    return first;
}

int LatticeConfig::getPrevLatticeId(int activityId, int lattice)
{
    int previous = 0;
    if (getActivityIdByLatticeId(lattice) != activityId) return previous;
    for (const LatticeTemplat& row : LatticeTemplat::all())
        if (row.EventID == activityId && row.id() < lattice) previous = std::max(previous, row.id());
    return previous;
}
