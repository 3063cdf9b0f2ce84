#include "outside/server/Progress.h"

#include "engine/core/Log.h"
#include "outside/JsonFile.h"

#include <filesystem>
#include <fstream>

namespace outside {

namespace {

void log(int priority, const std::string& path, const char* what)
{
    engine::Log::print(priority, "server", "%s %s", std::filesystem::path(path).filename().c_str(), what);
}

void setAside(const std::string& path)
{
    std::error_code error;
    std::string aside = path + ".damaged";
    for (int number = 2; std::filesystem::exists(aside, error); ++number)
        aside = path + ".damaged" + std::to_string(number);
    std::filesystem::rename(path, aside, error);
    log(engine::Log::Error, path, error ? "can't be read" : "can't be read and was set aside");
}

} // namespace

World readProgress(const std::string& path)
{
    std::error_code error;
    if (path.empty() || !std::filesystem::exists(path, error)) return {};
    if (auto world = readJsonFile<World>(path)) return std::move(*world);
    setAside(path);
    return {};
}

bool writeProgress(const std::string& path, const std::string& text)
{
    const std::string fresh = path + ".new";
    std::error_code error;
    {
        std::ofstream file(fresh, std::ios::binary | std::ios::trunc);
        // It names accounts and devices.
        std::filesystem::permissions(fresh, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write,
                                     error);
        file << text;
        file.close();
        if (!file) error = std::make_error_code(std::errc::io_error);
    }
    if (!error) std::filesystem::rename(fresh, path, error);
    if (error) log(engine::Log::Error, path, "can't be written");
    return !error;
}

Gifts readGifts(const std::string& path)
{
    if (auto gifts = readJsonFile<Gifts>(path)) return std::move(*gifts);
    log(engine::Log::Warning, path, "is missing or damaged: new players get the least");
    return {};
}

} // namespace outside
