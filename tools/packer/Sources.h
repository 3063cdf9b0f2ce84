#pragma once

#include "tools/packer/Outline.h"
#include "tools/packer/Sheet.h"

#include <string>
#include <vector>

namespace packer {

// The text files and drawings below one source folder. Names are relative to it, with "/" between folders.
class Sources {
public:
    // `name` stands before file names in messages, e.g. "content".
    Sources(std::string folder, std::string name);

    // All files whose name begins with `prefix` and ends with `ending`, sorted.
    std::vector<std::string> list(const std::string& prefix, const std::string& ending = "") const;
    bool has(const std::string& name) const;
    std::string read(const std::string& name) const;
    // For messages.
    Place place(const std::string& name, int line = 0) const { return {name_ + "/" + name, line}; }

    std::vector<Block> outline(const std::string& name, Complaints& complaints) const;
    // A missing sheet has no columns and no rows.
    Sheet sheet(const std::string& name, Complaints& complaints) const;

private:
    std::string folder_, name_;
    std::vector<std::string> files_;
};

// Empty when there is no such file.
std::string readWhole(const std::string& path);
// "a/b/c.png" -> "c"
std::string stemOf(const std::string& path);
// "a/b/c.png" -> "a/b/"
std::string folderOf(const std::string& path);

} // namespace packer
