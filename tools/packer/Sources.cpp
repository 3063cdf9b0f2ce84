/*
 * Scans a source folder once, when the object is built, and reads the files themselves on demand.
 * `list` and `has` answer from the sorted names, so a file that appears later is unknown to them.
 * Parsing passes on the prefixed place, so that complaints can name the file.
 */
#include "tools/packer/Sources.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

namespace packer {

Sources::Sources(std::string folder, std::string name) : folder_(std::move(folder)), name_(std::move(name))
{
    std::error_code ignored;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder_, ignored)) {
        const std::string path = entry.path().lexically_relative(folder_).generic_string();
        const bool isHidden = path.starts_with('.') || path.find("/.") != path.npos;
        if (entry.is_regular_file() && !isHidden) files_.push_back(path);
    }
    // `has` searches by halves and `list` promises order, so both rest on this sort.
    std::ranges::sort(files_);
}

std::vector<std::string> Sources::list(const std::string& prefix, const std::string& ending) const
{
    std::vector<std::string> found;
    for (const std::string& file : files_)
        if (file.starts_with(prefix) && file.ends_with(ending)) found.push_back(file);
    return found;
}

bool Sources::has(const std::string& name) const { return std::ranges::binary_search(files_, name); }

std::string Sources::read(const std::string& name) const { return readWhole(folder_ + "/" + name); }

std::vector<Block> Sources::outline(const std::string& name, Complaints& complaints) const
{
    return readOutline(place(name).file, read(name), complaints);
}

Sheet Sources::sheet(const std::string& name, Complaints& complaints) const
{
    return has(name) ? readSheet(place(name).file, read(name), complaints) : Sheet();
}

std::string readWhole(const std::string& path)
{
    // Opened at its end, so that `tellg` gives the size; without a file the size is 0 and nothing
    // is read.
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    std::string text(file ? static_cast<std::size_t>(file.tellg()) : 0, '\0');
    file.seekg(0);
    file.read(text.data(), static_cast<std::streamsize>(text.size()));
    return text;
}

std::string stemOf(const std::string& path)
{
    // Without a slash `rfind` gives npos, and npos + 1 is 0, so the whole path is kept.
    const std::string name = path.substr(path.rfind('/') + 1);
    return name.substr(0, name.rfind('.'));
}

std::string folderOf(const std::string& path) { return path.substr(0, path.rfind('/') + 1); }

} // namespace packer
