#pragma once

#include "outside/Json.h"

#include <fstream>
#include <optional>
#include <sstream>
#include <string>

namespace outside {

// None when the file is missing, or holds something else.
template <class T>
std::optional<T> readJsonFile(const std::string& path)
{
    std::ostringstream text;
    text << std::ifstream(path, std::ios::binary).rdbuf();
    T value;
    if (!fromJson(text.view(), value)) return std::nullopt;
    return value;
}

} // namespace outside
