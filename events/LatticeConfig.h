#pragma once

// The boards of the nine-grid events. They open one after the other, by id. 0 is none.
class LatticeConfig {
public:
    static int getActivityIdByLatticeId(int lattice);
    static int getFirstLatticeId(int activityId);
    static int getPrevLatticeId(int activityId, int lattice);
};
