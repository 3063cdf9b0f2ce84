#pragma once

class PBase;

// All pieces of the chain of upgrades that an item belongs to, side by side.
namespace UpgradeChainView {

void showView(int itemId, PBase* scene);

} // namespace UpgradeChainView
