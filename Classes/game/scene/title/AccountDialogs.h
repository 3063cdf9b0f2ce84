#pragma once

#include <string>

class Homepage;
class PopupDialog;

// E-mail address and password, to log in or for a new account. They are shown at once, and tell the title what was
// typed. The first one leads to the second. Null when a dialog can't be made.
PopupDialog* openUserLoginDialog(Homepage* title, const std::string& account = {}, const std::string& password = {});
PopupDialog* openUserRegisterDialog(Homepage* title);
