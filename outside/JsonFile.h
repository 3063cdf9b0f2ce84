#pragma once

#include "outside/Json.h"

#include <fstream>
#include <iterator>
#include <optional>
#include <string>

namespace outside {

// None when the file is missing, or holds something else.
template <class T>
std::optional<T> readJsonFile(const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    T value;
    if (!file || !fromJson(text, value)) return std::nullopt;
    return value;
}

} // namespace outside
