#pragma once

#include "Classes/common/widgets/PriceRow.h"
#include "config/ItemCount.h"

#include <vector>

class IapGiftPackageItem;
class PBase;
class QzLayer;

// What all screens show of a gift package, written into a layout or a copied part of one. Nodes are found by name; the
// usual names are the defaults, and what the layout lacks is left out. Each operation may be repeated, also for another
// package. Make it when you need it and don't keep it: the next save builds the packages anew.
//
//     const PackageParts parts(page, *package);
//     parts.showBadge();
//     parts.showPrice();
//     parts.showContents("item_scroll_rect", {.perRow = 4, .opensDetailsOn = scene});
class PackageParts {
public:
    using Name = std::string_view;
    PackageParts(const engine::Node* part, IapGiftPackageItem& package) : part_(part), package_(package) {}

    // Each is a text and what lies behind it; both are hidden when there is nothing to say.
    void showBadge(Name back = "sale_discount_bg", Name label = "sale_discount_label") const;
    void showCountdown(Name back = "sale_end_bg", Name label = "sale_end_label") const;
    void showLimit(Name back = "sale_weekly_bg", Name label = "sale_weekly_label") const;
    // What it adds to the event in which all players buy together.
    void showContribution() const;

    PriceTag priceTag() const;
    void showPrice(const PriceRow& row = {}) const { row.show(part_, priceTag()); }

    // A figure in the package's clothes, in the place of that node, which is hidden.
    void showModel(Name place) const;
    void hideModel(Name place) const;

    // Its items in rows that scroll, in the place of the list that the area had before.
    struct Contents {
        int perRow = 2;
        float rowSpacing = 20;
        PBase* opensDetailsOn = nullptr; // with a scene, a tap tells about an item
        Name entry = "item_entry_layer"; // the template, and its children
        Name icon = "item_entry_icon", count = "item_count_label", eventMark = "item_event";
    };
    void showContents(Name area, const Contents& contents) const;

    // --- for what isn't a package, too ---

    static void showItems(const engine::Node* part, Name area, const std::vector<ItemCount>& items,
                          const Contents& contents);
    // Another picture, no larger than the sprite was in its layout and never enlarged. Without a file it is hidden.
    static void showPicture(const engine::Node* part, Name sprite, const std::string& file);
    // A line of text and what lies behind it; without a text both are hidden.
    static void showNote(const engine::Node* part, Name back, Name label, const std::optional<std::string>& text);
    // Centred in its placeholder, in as many lines as it needs.
    static void showLines(const engine::Node* part, Name label, const std::string& text);
    // A visible copy of a layout's template, added nowhere.
    static QzLayer* copyOf(QzLayer* original);

private:
    const engine::Node* part_;
    IapGiftPackageItem& package_;
};
