#pragma once

#include "engine/core/Object.h"
#include "engine/data/Value.h"

#include <string>
#include <string_view>

class ItemBase;

namespace gxlib {

// What a cell of a GXTableScroll shows: a number and any values by name.
class GXItemData : public engine::Object {
public:
    static GXItemData* create(int id) { return engine::create<GXItemData>(id); }
    bool init(int number)
    {
        id = number;
        return true;
    }

    // A name keeps the first value given to it.
    void setItem(std::string name, engine::Value value) { values_.emplace(std::move(name), std::move(value)); }
    int getItemInt(std::string_view name, int otherwise) const { return get(name, otherwise).asInt(); }
    bool getItemBoolean(std::string_view name, bool otherwise) const { return get(name, otherwise).asBool(); }

    int id = 0;
    ItemBase* item = nullptr; // of the catalogue, for cells that show one

    // Nothing in the game calls these.
    bool isHaveItem(std::string_view name) const { return values_.contains(name); }
    std::string getItemString(std::string_view name, const std::string& otherwise) const
    {
        return get(name, otherwise).asText();
    }
    float getItemFloat(std::string_view name, float otherwise) const { return get(name, otherwise).asFloat(); }

private:
    engine::Value get(std::string_view name, engine::Value otherwise) const
    {
        const auto found = values_.find(name);
        return found == values_.end() ? otherwise : found->second;
    }

    engine::ValueMap values_;
};

} // namespace gxlib
