#pragma once

#include "Classes/common/dialogs/TipDialog.h"

class LevelBonusMenu;

// The presents of all levels of a chapter in one list, each with its own button.
class LevelBonus : public TipDialog {
public:
    // False when her results can't be read.
    bool init(int chapter, PBase* scene);
    // The level's row comes first in view; for 0 that of the first present which waits.
    void setBonusMenuScrollPosition(int level);

private:
    void initTab();

    LevelBonusMenu* menu_ = nullptr; // child
};
