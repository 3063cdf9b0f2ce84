#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>

// Lets copies of this process go on from the present moment, one after the other, and comes back to that moment: the
// game with all its screens costs nothing to set up again, and a crash ends only the copy. The servers' threads stay
// here and answer the copies, so what those change there is for the caller to take back.
class Twins {
public:
    // What a copy writes in this folder is undone when it has ended.
    explicit Twins(std::filesystem::path folder);

    // Empty when `life` has returned true, otherwise what became of the copy. Its checks fail in silence.
    std::string run(const std::function<bool()>& life);
    // From the copy: what stays here, the servers above all, is to do something. Comes back when it is done.
    void atHome(int64_t number);
    std::function<void(int64_t number)> onMessage;

private:
    void restoreFiles();

    struct File {
        std::filesystem::file_time_type written;
        std::string bytes;
    };
    const std::filesystem::path folder_;
    std::map<std::filesystem::path, File> files_;
    int line_ = -1; // the copy's end
};
