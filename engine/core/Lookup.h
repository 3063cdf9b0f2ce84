#pragma once

// Asks a map that may lack the key.
namespace engine {

// Null for a missing key.
template <class Map, class Key>
auto* lookUp(Map& map, const Key& key)
{
    const auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

// A copy of the value, or what the caller takes instead.
template <class Map, class Key>
typename Map::mapped_type valueOr(const Map& map, const Key& key, typename Map::mapped_type otherwise = {})
{
    const auto found = map.find(key);
    return found == map.end() ? otherwise : found->second;
}

} // namespace engine
