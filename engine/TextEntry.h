#pragma once

#include "engine/Node.h"

#include <functional>
#include <string>

namespace engine::TextEntry {

struct Request {
    std::string prompt, text;
    int mode = 6; // 0 free text, 1 mail address, 6 single line
    int flag = 4; // 0 password, 1 plain, 4 default
    int returnType = 0;
    int maxLength = -1; // in characters; -1 for none
};

// Opens a small entry over everything. The completion comes once, on the main thread, with "" when cancelled.
void open(const Request& request, std::function<void(const std::string&)> done);
bool isOpen();
const Request* current();
// What the keyboard does: a test or the window finishes the entry.
void finish(const std::string& text);
void cancel();
// Answers for entries to come, oldest first.
void queueAnswer(std::string text);

} // namespace engine::TextEntry
