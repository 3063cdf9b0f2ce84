#pragma once

class PBase;
class TipDialog;

// The dialog before a level: what it costs, what it gives, how well it went so far.
TipDialog* openLevelSummary(PBase* scene, int taskId, bool locked);
