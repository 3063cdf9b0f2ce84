/*
 * Turns a player's records into JSON and back. What nobody has asked for passes through as text,
 * without its type being known.
 */
#include "outside/server/States.h"

#include <stdexcept>

namespace outside {

void refuseRecord(std::string_view word)
{
    throw std::runtime_error("what is stored as \"" + std::string(word) + "\" has another form");
}

std::vector<StoredRecord>& storedRecords()
{
    // Made at the first call, since Stored<T> adds to it before main(), when a global list might
    // not exist yet.
    static std::vector<StoredRecord> records;
    return records;
}

bool States::readJson(const Json& from)
{
    if (!from.IsObject()) return false;
    for (const auto& [word, record] : from.GetObject())
        entries_[std::string(textOf(word))] = {.text = toJson(record), .record = {}};
    return true;
}

void States::writeJson(JsonWriter& to) const
{
    to.StartObject();
    for (const auto& [word, entry] : entries_) {
        const std::string text = entry.write ? entry.write(entry.record) : entry.text;
        // Empty text means a record like a new player's, so its word is left out.
        if (text.empty()) continue;
        outside::writeJson(to, word);
        to.RawValue(text.data(), text.size(), rapidjson::kObjectType);
    }
    to.EndObject();
}

} // namespace outside
