#pragma once

class PBase;
struct LevelSweep;

// What each round of a sweep brought, one after the other; above it the popup for a new level, if there is one. With a
// material the rounds were for that: the dialog tells how much of it there is now, and sweeps on.
void openFastPassDialog(PBase* scene, const LevelSweep& sweep, int materialId = 0);
