#pragma once

#include "Classes/game/scene/GameNumber.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/items/ItemBase.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"

#include <string>
#include <vector>

// One way to get an item: what it is called, and where it leads as things stand.
struct ItemWay {
    // No table names these two.
    static constexpr auto ComingSoon = static_cast<ItemBaseAccess>(26), AnyLevel = static_cast<ItemBaseAccess>(27);

    int itemId = 0;
    ItemBaseAccess kind{};
    int value = 0; // the level, recipe, outfit, event ... as the kind wants it

    // By kind. An item without any has one all the same: an event that is over.
    static std::vector<ItemWay> of(const ItemBase& item);

    std::string getIconFilename() const;
    std::string getNameText() const;
    // The feature that must be open for it.
    MenuFunctionCode function() const;
    // The level drops the item, and was played well enough for that.
    bool allowsFastClear() const;

    // One of the three, or none.
    struct Destination {
        GameNumber scene = GameNumber::None;
        SceneEnterCommand* command = nullptr;
        std::string tip;
        int levelToClear = 0;
    };
    Destination destination() const;
};
