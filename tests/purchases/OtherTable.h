#pragma once

#include "config/ConfigTableWriter.h"
#include "engine/data/Files.h"

#include <filesystem>
#include <fstream>

// These rows in the place of one table of the sample game, for client and server alike, while the object lives.
template <class Record>
class OtherTable {
public:
    explicit OtherTable(const std::vector<Record>& rows)
    {
        const std::string folder = engine::Files::get().writablePath() + "tables/";
        const std::filesystem::path file = folder + Record::table.file();
        std::filesystem::create_directories(file.parent_path());
        const auto bytes = writeConfigTable(rows);
        std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes));
        engine::Files::get().addSearchPath(folder, true);
        Record::Release();
    }
    ~OtherTable()
    {
        engine::Files::get().setSearchPaths(searchPaths_);
        Record::Release();
    }

private:
    const std::vector<std::string> searchPaths_ = engine::Files::get().searchPaths();
};
