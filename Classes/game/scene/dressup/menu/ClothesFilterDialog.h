#pragma once

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/scene/dressup/menu/FilterChoice.h"
#include "Classes/game/util/items/ItemDataManager.h"

#include <array>

class ClothesFilterMenu;

// Narrows lists of clothes: a tab for each kind of property, with options of which some can be chosen. Whoever opens it
// keeps it, and shows it again with what was chosen the last time.
class ClothesFilterDialog : public TipDialog {
public:
    using Filter = ItemDataManager::Filter;
    // The player agrees to a filter. False when nothing passes it: then the dialog says so and stays.
    using Apply = std::function<bool(const Filter&)>;
    static ClothesFilterDialog* create(PBase* scene, Apply apply);
    bool init(PBase* scene, Apply apply);

    void clearPropertyAndTagsSelectState();

private:
    // The choice may have been cleared while the dialog was hidden.
    void onShow() override { refresh(); }
    void showPage(std::size_t page);
    void choose(ClothesFilterMenu* menu, Node* option, const QzTouchEvent& event);
    void refresh();
    void confirm();

    Apply apply_;
    FilterChoice choice_;
    std::array<ClothesFilterMenu*, 5> pages_{}; // children
    std::size_t page_ = 0;
    TextButton* resetButton_ = nullptr; // child
};
