#pragma once

#include <string>

class PBase;
class TipDialog;

// Up to five pieces that suit a level. In its dressing room the player can put on at once what she owns. Null for a
// level without suggestions; else it waits to be shown.
TipDialog* createSuggestionDialog(int taskId, PBase* scene);
// Who gives them: the picture of the button that opens the dialog.
std::string suggestionButtonPicture(int taskId);
