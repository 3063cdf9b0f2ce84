#pragma once

class PBase;
class TipDialog;

// The dialog before a level: what it costs, what it gives, how well it went so far. `activityId` is the event on
// whose page it is opened: further rounds have its prices.
TipDialog* openLevelSummary(PBase* scene, int taskId, bool locked, int activityId = 0);
