#pragma once

#include "Classes/game/lookbook/LookBookLogKey.h"

class LookBookEdit;
class PBase;
class TipDialog;

// The player picks which of her posts, or a new look, joins another player's post; the editor follows.
TipDialog* showGroupPhotoStartDialog(PBase* scene, const std::string& otherView, int otherOwnerId,
                                     const LookBookLogKey& otherKey);
// In the editor: which of her posts takes the place of her side of the photo.
void showGroupPhotoSwapDialog(LookBookEdit* editor);
