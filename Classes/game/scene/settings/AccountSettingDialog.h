#pragma once

#include <functional>
#include <string>

class PBase;
class TipDialog;

// The popups in which the player types something about her account. They hand on what has passed their own checks, and
// stay open with it until the caller closes them. Null when the popup can't be built.
namespace AccountSettingDialog {

using Typed = std::function<void(const std::string&)>;

TipDialog* askForAddress(PBase* scene, int popupId, Typed onTyped);
TipDialog* askForPassword(PBase* scene, int popupId, Typed onTyped);
// Twice.
TipDialog* askForNewPassword(PBase* scene, int popupId, Typed onTyped);
TipDialog* askForNickname(PBase* scene, const std::string& present, Typed onTyped);
// Lets only those log out who type a certain word.
TipDialog* askForLogoutWord(PBase* scene, std::function<void()> onConfirmed);

} // namespace AccountSettingDialog
