#pragma once

#include "Classes/game/scene/dressup/menu/FilterChoice.h"
#include "Classes/game/util/items/DressType.h"

#include <functional>

class PBase;
class TipDialog;

// The clothes that can stand on the editor's stage as props.
struct PropSlot {
    DressType type;
    const char* name; // in the filter's layout
};
inline constexpr PropSlot propSlots[] = {{DressType::SetHead, "head"},
                                         {DressType::SetShoulder, "shoulder"},
                                         {DressType::SetFoot, "back"},
                                         {DressType::FrontSetLeft, "left"},
                                         {DressType::FrontSetRight, "right"}};

// Narrows the editor's props by slot, colour, trait and style. It comes unshown, and keeps what was chosen. `apply`
// answers false when nothing passes the filter: then the dialog says so and stays.
TipDialog* createLookbookFilterDialog(PBase* scene, std::function<bool(const FilterChoice::Filter&)> apply);
