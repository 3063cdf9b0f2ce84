#pragma once

#include <functional>
#include <string>

// The one place where the player writes: a small entry over everything, with a line of text and a caret.
namespace engine::TextEntry {

struct Request {
    std::string prompt, text;
    int mode = 6; // 0 free text, 1 mail address, 6 single line
    int flag = 4; // 0 password, 1 plain, 4 default
    int returnType = 0;
    int maxLength = -1; // in characters; -1 for none
};

// The completion comes once, later than the call, on the main thread, with the former text when cancelled. The return
// key and a tap beside the entry finish it, the back key cancels it; so does the next call.
void open(const Request& request, std::function<void(const std::string&)> done);
// Null while none is open.
const Request* current();
void finish(const std::string& text);
void cancel();
// Answers for entries to come, oldest first: these open nothing.
void queueAnswer(std::string text);

} // namespace engine::TextEntry
