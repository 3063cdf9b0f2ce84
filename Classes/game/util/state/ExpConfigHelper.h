#pragma once

// Player levels: what they need and what they bring.
class ExpConfigHelper {
public:
    // From this level to the next; the largest int when there is none.
    static int getLevelUpExp(int level);
    static int getLevelByTotalExp(int totalExp);
    // What all levels below this one needed.
    static int totalExpToLastLevel(int level);
    // How much of the way from this level to the next is behind a player with so much experience.
    static float percentOfLevel(int experience, int level);
    static int getAddMaxStamina(int fromLevel, int toLevel);
};
