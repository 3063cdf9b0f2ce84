#pragma once

class PBase;

// Four pages on which the player gives up her account. When the server has agreed, a notice takes their place, whose
// button raises "EVENT_LOGOUT_SUCCESS".
namespace DeleteAccountPopView {

void showView(PBase* scene);

} // namespace DeleteAccountPopView
