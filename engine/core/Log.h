#pragma once

#include <string>
#include <string_view>
#include <vector>

// Log lines with a priority and a tag. Nothing personal and no secret goes in here.
namespace engine::Log {

enum Priority { Debug = 3, Info = 4, Warning = 5, Error = 6 };

void write(int priority, std::string_view tag, std::string_view text);
[[gnu::format(printf, 3, 4)]] void print(int priority, const char* tag, const char* format, ...);

// One line at error priority; the program goes on.
void assertionFailed(const char* file, const char* operation, int line);

struct Line {
    int priority;
    std::string tag, text;
};
// The newest lines, oldest first, for tests and for the error report.
std::vector<Line> recent();
void clearRecent();
// Lines below this priority are kept in recent() but not printed.
void setPrinted(int lowestPriority);

} // namespace engine::Log
