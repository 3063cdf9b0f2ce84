#pragma once

#include <functional>

class PBase;

// The last question before a post goes out; that of a group photo names its price. The callback comes only with a yes.
void showLookBookSubmitDialog(PBase* scene, bool isGroupPhoto, std::function<void()> onConfirm);
