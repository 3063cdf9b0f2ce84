#pragma once

#include "config/ConfigTableWriter.h"
#include "config/Settings.h"
#include "engine/data/Files.h"
#include "framework/crypto/AssetScramble.h"

#include <filesystem>
#include <fstream>

// The sample game with other rows in some of its tables, for client and server alike, while this object lives. Make it
// when the Player is there, and set the tables before she arrives.
class OtherTables {
public:
    OtherTables() { engine::Files::get().addSearchPath(folder_, true); }
    ~OtherTables()
    {
        engine::Files::get().setSearchPaths(former_);
        ConfigTable::releaseAll();
    }
    OtherTables(const OtherTables&) = delete;

    template <class Record>
    void set(const std::vector<Record>& rows)
    {
        auto bytes = writeConfigTable(rows);
        AssetScramble::create(settings().assetScramble)->scramble(bytes);
        const std::filesystem::path file = folder_ + Record::table.file();
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes));
        engine::Files::get().setSearchPaths(engine::Files::get().searchPaths()); // it forgets where it found what
        Record::Release();
    }

private:
    const std::vector<std::string> former_ = engine::Files::get().searchPaths();
    const std::string folder_ = engine::Files::get().writablePath() + "other-tables/";
};
