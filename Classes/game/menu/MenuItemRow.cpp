/*
 * Places entries from left to right, each at its own width, and sizes the row as if it were full.
 */
#include "Classes/game/menu/MultiItemRowMenu.h"

bool MenuItemRow::init(std::span<MenuItemBase* const> entries, const ScrollRowInfo& info)
{
    constexpr int firstTag = 1000;
    float x = info.edgeSpace;
    Size entrySize;
    for (int i = 0; MenuItemBase * entry : entries) {
        entrySize = entry->contentSize();
        entry->setPosition(x, 0);
        addChild(entry, 10 * i, firstTag + i);
        x += entrySize.width + info.itemSpace;
        ++i;
    }
    const auto count = static_cast<float>(info.perRowCount);
    // Counts places, not entries, and takes the last entry's size for all: three of width 100, gap
    // 10 and edge 5 give 330.
    setContentSize({2 * info.edgeSpace + count * entrySize.width + (count - 1) * info.itemSpace, entrySize.height});
    useAnchor(0, 0);
    return true;
}
