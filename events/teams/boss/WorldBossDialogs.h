#pragma once

class PBase;
class Screen;

// Each is about the boss at an index of WorldBossModel's list. For one outside it nothing opens.

// The best players, with a tab for each of the first three bosses.
class WorldBossRankView {
public:
    static void showView(int bossIndex, PBase* scene);
};

// What each band of ranks is going to get.
class WorldBossAwardView {
public:
    static void showView(int bossIndex, PBase* scene);
};

// The player's place in a fight that is over, and its reward.
class WorldBossClaimAwardView {
public:
    static void showView(int bossIndex, PBase* scene);
};

// What her next attack is judged by.
class WorldBossThemeView {
public:
    static void showView(int bossIndex, PBase* scene);
};

// For "EVENT_WORLDBOSS_DIE": the others were quicker. From there she gets to the boss as it stands by now.
void tellBossIsBeaten(PBase* scene);

// --- the cooldown, on a screen with boss/cooldown.part ---

// What is left of it and what ending it costs; hidden, and false, when none runs.
bool showBossCooldown(Screen& screen, int bossIndex);
// Pays for that at once, or tells where to get diamonds.
void endBossCooldown(PBase* scene, int bossIndex);
