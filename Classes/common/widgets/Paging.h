#pragma once

#include <algorithm>
#include <functional>
#include <vector>

class QzLayer;

// For screens that show one thing of a list at a time. A step is -1 for the previous one and 1 for the next.

// Taps still reach what lies below the area.
void turnOnSwipe(QzLayer* area, std::function<void(int step)> turn);

// After the last comes the first. The list isn't empty.
template <class T>
T neighbourIn(const std::vector<T>& list, const std::type_identity_t<T>& shown, int step)
{
    const auto index = std::ranges::find(list, shown) - list.begin(), count = std::ssize(list);
    return list[static_cast<std::size_t>((index + step + count) % count)];
}
