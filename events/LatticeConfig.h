#pragma once

#include <vector>

struct LatticeTemplat;

// The boards of the nine-grid events. They open one after the other, by id. 0 is none.
class LatticeConfig {
public:
    // In the order in which they open.
    static std::vector<int> getLatticeIdsByActivityId(int activityId);
    static std::vector<const LatticeTemplat*> getLatticeConfigsByActivityId(int activityId);
    static std::vector<const LatticeTemplat*> getUnlockLatticeConfigs(int activityId);

    static int getActivityIdByLatticeId(int lattice);
    static int getFirstLatticeId(int activityId);
    static int getNextLatticeId(int activityId, int lattice);
    static int getPrevLatticeId(int activityId, int lattice);

    // Nothing in the game calls these.
    static int getLastLatticeId(int activityId);
    // The last one that is unlocked.
    static int getNewUnlockLatticeId(int activityId);
};
