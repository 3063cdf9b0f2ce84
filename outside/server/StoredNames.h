#pragma once

#include "outside/Json.h"

#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace outside {

// What stored worlds call things: each record that is kept, under its word, with the names of its members. A name that
// changes loses what was stored under the former one, and two records with one word write over each other, so both are
// compared with what former versions have written.
struct StoredRecord {
    std::string owner, word;     // "player" or "world"
    std::set<std::string> names; // those of a record within have its own before them: "pair.first"
};
std::vector<StoredRecord>& storedRecords();

template <class T>
void listNames(std::set<std::string>& names, const std::string& before = "")
{
    if constexpr (requires(T & value, const Json& from) { value.readJson(from); }) {
        // Such a type has names of its own, or none.
    } else if constexpr (Record<T>) {
        T value{};
        T::members(value, [&]<class Member>(const char* name, Member&) {
            names.insert(before + name);
            listNames<Member>(names, before + name + '.');
        });
    } else if constexpr (PairLike<T>) {
        listNames<typename T::first_type>(names, before), listNames<typename T::second_type>(names, before);
    } else if constexpr (MapLike<T>) {
        listNames<typename T::mapped_type>(names, before);
    } else if constexpr (requires { typename T::value_type; }) {
        listNames<typename T::value_type>(names, before);
    }
}

// Whoever reads a record mentions this, which lists it before main() begins.
template <class T>
struct Stored {
    static bool list(std::string_view owner)
    {
        StoredRecord record{.owner = std::string(owner), .word = std::string(T::word)};
        listNames<T>(record.names);
        storedRecords().push_back(std::move(record));
        return true;
    }
    inline static const bool byPlayer = list("player"), byWorld = list("world");
};

} // namespace outside
