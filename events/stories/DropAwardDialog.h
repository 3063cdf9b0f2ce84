#pragma once

class PBase;

namespace DropAwardDialog {
// All that a drop group can give. The group is the value of this row of ParaConfigTemplate.
void showView(int parameterKey, PBase* scene);
} // namespace DropAwardDialog
