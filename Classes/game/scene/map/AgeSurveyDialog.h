#pragma once

#include <functional>

class PBase;
class TipDialog;

// The player types an age and is thanked for it; `answered` runs when the server has taken it. Closed without an
// answer, the dialog is kept with what was typed, to be shown again.
TipDialog* openAgeSurveyDialog(PBase* scene, std::function<void()> answered);
