/*
 * Writes source files into a temporary folder, runs the packer on them and reads back what it
 * wrote. A test adds its files first, then packs and looks at the complaints or the package, all
 * of which is deleted along with the object.
 */
#pragma once

#include "tools/packer/Packer.h"

#include <filesystem>
#include <fstream>
#include <string>
#include <unistd.h>

// Small sources in a folder of their own, and the package that comes out of them.
class Workshop {
public:
    // The process number keeps parallel test runs apart, and the counter separates workshops
    // within one process. What an earlier process with the same number left behind is removed.
    Workshop()
        : folder_(std::filesystem::temp_directory_path() /
                  ("packer-test-" + std::to_string(getpid()) + '-' + std::to_string(++count_)))
    {
        std::filesystem::remove_all(folder_);
    }
    ~Workshop() { std::filesystem::remove_all(folder_); }

    // The name may contain folders, which are created as needed; a second call with the same name
    // replaces the text. Binary mode keeps line ends as given, and the returned reference allows
    // calls to be chained.
    Workshop& with(const std::string& name, const std::string& text)
    {
        const auto path = folder_ / "sources" / name;
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path, std::ios::binary) << text;
        return *this;
    }

    // Packing again in the same workshop uses the same package and cache folders.
    packer::Outcome pack(bool scramble = false)
    {
        packer::Order order{folder_ / "sources", folder_ / "package", folder_ / "cache"};
        order.scramble = scramble;
        return packer::pack(order);
    }

    bool has(const std::string& path) const { return std::filesystem::exists(folder_ / "package" / path); }
    // A missing file reads as an empty string, just like an empty one; has tells them apart.
    std::string file(const std::string& path) const
    {
        std::ifstream file(folder_ / "package" / path, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    std::filesystem::path package() const { return folder_ / "package"; }

    // The content goes in as it is, so it must already be valid markup.
    static std::string svg(int width, int height, const std::string& content)
    {
        return "<svg xmlns='http://www.w3.org/2000/svg' width='" + std::to_string(width) + "' height='" +
               std::to_string(height) + "'>" + content + "</svg>";
    }

private:
    // Being inline, it is one counter for all the sources that include this header.
    static inline int count_ = 0;
    std::filesystem::path folder_;
};
