#pragma once

#include "config/ConfigTable.h"

#include <memory>

// For questions that the key of a table doesn't answer. An index is a struct with `void add(const Record&)`, which is
// given all rows in their order; it is built at the first question, and again when the table has been read anew.
//
//     struct ByOutcome {
//         std::map<int, int> recipes;
//         void add(const DesignStudioTemplate& row) { recipes.emplace(row.outcome, row.id()); }
//     };
//     indexOf<DesignStudioTemplate, ByOutcome>().recipes.contains(itemId)
template <class Record, class Index>
const Index& indexOf()
{
    thread_local std::weak_ptr<const ConfigRows> indexed;
    thread_local Index index;
    if (const auto& rows = Record::table.rows(); indexed.lock() != rows) {
        indexed = rows;
        index = {};
        for (const Record& row : Record::all()) index.add(row);
    }
    return index;
}
