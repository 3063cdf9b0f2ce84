#pragma once

#include <string>

// A writable folder of the test's own, empty at first and gone afterwards.
class WritableFolder {
public:
    WritableFolder();
    ~WritableFolder();
    WritableFolder(const WritableFolder&) = delete;
    WritableFolder& operator=(const WritableFolder&) = delete;

    // Ends in "/".
    const std::string& path() const { return path_; }

private:
    std::string path_;
    std::string before_;
};
