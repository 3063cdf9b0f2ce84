#pragma once

#include <string>

// Small settings that outlive the program, kept in one file of the writable folder. Values can be read back at once;
// flush writes them, and so do pause and exit.
namespace engine::UserDefaults {

int getInt(const std::string& key, int fallback = 0);
bool getBool(const std::string& key, bool fallback = false);
void setInt(const std::string& key, int value);
void setBool(const std::string& key, bool value);
void remove(const std::string& key);
void flush();
// Forgets what is in memory, so that the next read loads the file again.
void reload();

} // namespace engine::UserDefaults
