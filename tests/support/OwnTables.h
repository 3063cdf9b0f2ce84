#pragma once

#include "config/ConfigTableWriter.h"

#include <vector>

// Rows of a test's own in the place of a table of the sample game, for client and server alike; all else stays as it
// is packed. They last as long as this object, which must be younger than the Player. Set them before she arrives.
class OwnTables {
public:
    OwnTables();
    ~OwnTables();
    OwnTables(const OwnTables&) = delete;

    template <class Record>
    void set(const std::vector<Record>& rows)
    {
        write(Record::table.file(), writeConfigTable(rows));
        Record::Release();
    }

private:
    void write(const std::string& file, const std::vector<unsigned char>& bytes) const;

    const std::string folder_;
};
