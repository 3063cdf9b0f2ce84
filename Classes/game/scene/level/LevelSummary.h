#pragma once

#include "Classes/common/dialogs/TipDialog.h"

// What guides know of the dialog.
class LevelSummary : public TipDialog {
public:
    QzBase* getStartBtn() const { return start_; }

protected:
    QzBase* start_ = nullptr; // child
};

// The dialog before a level: what it costs, what it gives, how well it went so far. `activityId` is the event on
// whose page it is opened: further rounds have its prices.
TipDialog* openLevelSummary(PBase* scene, int taskId, bool locked, int activityId = 0);
