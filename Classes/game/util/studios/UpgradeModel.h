#pragma once

#include <vector>

enum class SideDressType : int;

// Upgrades: copies of a piece and up to two materials give the next piece of its chain.
class UpgradeModel {
public:
    // The tab of all upgrades that belong to an event, whatever their kind.
    static constexpr auto EventTab = static_cast<SideDressType>(1);

    // 0 at the ends of a chain.
    static int getNextChainId(int itemId);
    static int getPrevChainId(int itemId);
    // From its first piece to its last.
    static std::vector<int> getUpgradeChain(int itemId);

    static SideDressType getTab(int itemId);
    // What is listed by now: owned pieces first.
    static std::vector<int> getItemBySideType(SideDressType tab);

    // How many upgrades the player can pay, and how many of their results she may still own.
    static int getAffordableCount(int itemId);
    static int getRoom(int itemId);
    static bool canUpgrade(int itemId) { return getAffordableCount(itemId) >= 1; }

    // Books and shows the result, and then dispatches "EVENT_DRESSUPGRADE".
    static void sendDressUpgrade(int itemId, int count);
};
