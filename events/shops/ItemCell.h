#pragma once

#include "config/ItemCount.h"

#include <string>

class LayoutPart;

// An item in the nodes "item_icon", "item_count_bg" and "item_count_label", whose names may begin with a prefix, and
// its badge in "item_event". A single one has no count.
void showItemCell(const LayoutPart& cell, const ItemCount& item, const std::string& prefix = {});
