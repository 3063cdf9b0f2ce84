/*
 * Reads one of the server's files whole, as bytes, from the folder of the start file.
 */
#include "outside/server/Content.h"

#include "engine/core/Log.h"

#include <filesystem>
#include <fstream>
#include <sstream>

namespace outside {

std::optional<std::string> Content::read(const std::string& name) const
{
    std::filesystem::path path = startFile_;
    // "start.json" stands for the start file, whatever that is called.
    if (name != "start.json") path.replace_filename(name);
    std::ifstream file(path, std::ios::binary);
    std::ostringstream text;
    // Writing an empty buffer sets the stream's fail bit, so an empty file ends up with the
    // missing ones.
    if (file && text << file.rdbuf()) return std::move(text).str();
    engine::Log::write(engine::Log::Info, "server", name + " is missing or empty");
    return std::nullopt;
}

void Content::complain(const std::string& name)
{
    engine::Log::write(engine::Log::Error, "server", name + " is damaged");
}

} // namespace outside
