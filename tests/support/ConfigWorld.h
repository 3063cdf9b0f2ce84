#pragma once

#include "config/ConfigTableWriter.h"

#include <string>
#include <vector>

// A small game world for a test: only the config tables that the test sets exist, and only while this object lives.
//
//     ConfigWorld world;
//     world.set<ItemTemplate>({{.Key = "310001", .price1 = 5}, {.Key = "310002"}});
class ConfigWorld {
public:
    ConfigWorld();
    ~ConfigWorld();
    ConfigWorld(const ConfigWorld&) = delete;

    template <class Record>
    void set(const std::vector<Record>& rows)
    {
        setFile(Record::table.file(), writeConfigTable(rows));
        Record::Release();
    }
    // The tables of the sample game.
    void addSampleGame();
    // Any file, as it is. Tables that were read before stay as they are until they are released.
    void setFile(const std::string& name, std::vector<unsigned char> bytes);
    void setFile(const std::string& name, const std::string& text);
    // How often files were read whole.
    int reads() const;

private:
    std::string packageRoot_, writablePath_, folder_;
};
