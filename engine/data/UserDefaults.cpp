/*
 * Keeps settings in a map in memory, backed by a property list in the writable folder. The first
 * access loads the file, setters change only the memory, and flush writes the whole map; one mutex
 * guards it all.
 */
#include "engine/data/UserDefaults.h"

#include "engine/core/Lookup.h"
#include "engine/data/Files.h"
#include "engine/data/PropertyList.h"

#include <mutex>
#include <optional>

namespace engine::UserDefaults {
namespace {

std::mutex mutex;
// No value means not loaded yet, which differs from an empty map: flush then leaves the file
// alone.
std::optional<ValueMap> values;

std::string path() { return Files::get().writablePath() + "defaults.plist"; }

// Call it with the mutex held, and use the reference only that long.
ValueMap& loaded()
{
    if (!values) values = PropertyList::readMap(path());
    return *values;
}

Value find(const std::string& key, Value fallback)
{
    const std::lock_guard lock(mutex);
    return valueOr(loaded(), key, fallback);
}

void store(const std::string& key, Value value)
{
    const std::lock_guard lock(mutex);
    loaded()[key] = std::move(value);
}

} // namespace

int getInt(const std::string& key, int fallback) { return find(key, fallback).asInt(); }
bool getBool(const std::string& key, bool fallback) { return find(key, fallback).asBool(); }
void setInt(const std::string& key, int value) { store(key, value); }
void setBool(const std::string& key, bool value) { store(key, value); }

void remove(const std::string& key)
{
    const std::lock_guard lock(mutex);
    loaded().erase(key);
}

void flush()
{
    const std::lock_guard lock(mutex);
    if (values) PropertyList::write(*values, path());
}

void reload()
{
    const std::lock_guard lock(mutex);
    // Changes that were not flushed are lost.
    values.reset();
}

} // namespace engine::UserDefaults
