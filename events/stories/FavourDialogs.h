#pragma once

class PBase;
struct ActivityTemplate;

// The two dialogs of the event in Favours.h, for the character 1 or 2.

namespace NewFavorPointAwardDialog {
// Her rewards, to be claimed there.
void showView(const ActivityTemplate& event, int character, PBase* scene);
} // namespace NewFavorPointAwardDialog

namespace NewFavorPointGiftDialog {
// Her hearts, and the gifts that fill them.
void showView(const ActivityTemplate& event, int character, PBase* scene);
} // namespace NewFavorPointGiftDialog
