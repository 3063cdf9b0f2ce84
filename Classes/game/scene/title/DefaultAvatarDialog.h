#pragma once

#include "Classes/common/scene/PBase.h"

#include <functional>

// The player's own looks: skin, makeup, hair and the clothes for home, tried on at once. Nothing is sent or stored: the
// choice goes to the callback, and only when it is confirmed. The caller shows the dialog.
//
//     createDefaultAvatarDialog({}, this, [this](const Looks& looks) { ... })->show(this);
TipDialog* createDefaultAvatarDialog(const PBase::Looks& looks, PBase* scene,
                                     std::function<void(const PBase::Looks&)> chosen);
