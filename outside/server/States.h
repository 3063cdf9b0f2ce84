#pragma once

#include "outside/Json.h"
#include "outside/server/StoredNames.h"

#include <any>
#include <map>
#include <string>
#include <string_view>

namespace outside {

// Fails the request: what is stored under this word has another form, and must not be written over.
[[noreturn]] void refuseRecord(std::string_view word);

// What features keep of a player, each under the word of its record. A record stays text until somebody asks for it.
class States {
public:
    template <class T>
    T& get()
    {
        return open<T>(entries_[std::string(T::word)]);
    }
    template <class T>
    const T& get() const
    {
        static const T untouched{};
        const auto found = entries_.find(std::string_view(T::word));
        return found == entries_.end() ? untouched : open<T>(found->second);
    }

    bool readJson(const Json& from);
    void writeJson(JsonWriter& to) const;

private:
    struct Entry {
        std::string text;
        std::any record;
        std::string (*write)(const std::any&) = nullptr;
    };

    template <class T>
    static T& open(Entry& entry)
    {
        static_cast<void>(&Stored<T>::byPlayer);
        if (!entry.record.has_value()) {
            T record{};
            if (!entry.text.empty() && !fromJson(entry.text, record)) refuseRecord(T::word);
            entry = {.text = {}, .record = std::move(record), .write = write<T>};
        }
        return std::any_cast<T&>(entry.record);
    }

    // Nothing for a record as a new player has it: to have asked for one is no change.
    template <class T>
    static std::string write(const std::any& record)
    {
        static const std::string untouched = toJson(T{});
        std::string text = toJson(std::any_cast<const T&>(record));
        return text == untouched ? "" : std::move(text);
    }

    mutable std::map<std::string, Entry, std::less<>> entries_;
};

} // namespace outside
