/*
 * Splits a cell at each ";" and skips empty parts: ";5;;7" gives 5 and 7.
 */
#include "config/IdList.h"

#include "config/ConfigTable.h"

#include <sstream>

std::vector<int> idsIn(const std::string& cell)
{
    std::vector<int> ids;
    std::istringstream list(cell);
    for (std::string id; std::getline(list, id, ';');)
        if (!id.empty()) ids.push_back(leadingInt(id));
    return ids;
}
