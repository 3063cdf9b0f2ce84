#pragma once

#include <functional>
#include <map>
#include <string>

using Texts = std::map<std::string, std::string>; // paths and contents

void writeFiles(const std::string& folder, const Texts& files);
// All files below it, by their relative paths.
Texts readFiles(const std::string& folder);
std::string zipped(const Texts& files);

// While it lives it is asked before each rename and each new folder of this program, on the thread that wants them. So
// a test can see what a kill at that moment would leave, or answer with an error of the system instead of 0.
class DiskWatch {
public:
    using Question = std::function<int(const std::string& target)>;
    explicit DiskWatch(Question question);
    ~DiskWatch();
};
