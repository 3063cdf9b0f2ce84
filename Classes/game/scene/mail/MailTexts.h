#pragma once

#include <string>

class MailBase;

// What a letter says. Some kinds come with a few values only, and get their words here.
namespace MailTexts {

std::string title(const MailBase& mail);

struct Body {
    std::string markup; // of the HTML kind
    std::string sender;
};
// Once the mail has been opened.
Body body(const MailBase& mail);

} // namespace MailTexts
