#pragma once

class LookBookPageBase;

// The week's most popular players, the most popular newcomers, and who has given most.
void showLookBookHotRankDialog(LookBookPageBase* page);
