#pragma once

#include <map>
#include <string>
#include <vector>

// What a player has ticked in a dialog that filters clothes. Kinds are those of ItemDataManager::FilterKey. Of each
// only so many can be chosen, and a trait takes the place of its opposite.
class FilterChoice {
public:
    using Filter = std::map<int, std::vector<std::string>>;
    // A further kind, of which the last choice counts: the number of a dress type.
    static constexpr int Slots = 6;

    struct Option {
        std::string value, text, picture; // not all have a text and a picture
    };
    // Traits stand side by side with their opposites.
    static std::vector<Option> optionsOf(int kind);

    // Null when it is done; else the id of the text that says that there are enough.
    const char* toggle(int kind, const std::string& value);
    void clear() { filter_.clear(); }

    bool has(int kind, const std::string& value) const;
    int count(int kind) const;
    // Only the kinds of which something is chosen; their values are sorted.
    const Filter& filter() const { return filter_; }

private:
    Filter filter_;
};
