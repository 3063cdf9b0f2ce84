/*
 * Keeps a folder of a test's own tables among the search paths for as long as the object lives.
 */
#include "tests/support/OwnTables.h"

#include "engine/data/Files.h"

#include <filesystem>
#include <fstream>

OwnTables::OwnTables() : folder_(engine::Files::get().writablePath() + "own-tables/")
{
    // No other subfolder is made, so a table's file must lie in this one or directly in the
    // folder.
    std::filesystem::create_directories(folder_ + "configXml");
    engine::Files::get().addSearchPath(folder_, true);
}

OwnTables::~OwnTables()
{
    std::vector<std::string> paths = engine::Files::get().searchPaths();
    std::erase(paths, folder_);
    // Before the release, so that tables are next read from the remaining paths.
    engine::Files::get().setSearchPaths(std::move(paths));
    ConfigTable::releaseAll();
}

void OwnTables::write(const std::string& file, const std::vector<unsigned char>& bytes) const
{
    std::ofstream(folder_ + file, std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes));
}
