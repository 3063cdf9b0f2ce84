// An invitation code is a letter for the number of digits, a letter for each digit, and zeros up to five characters.
#include "events/ActivityHelper.h"

#include <charconv>

namespace {

constexpr std::size_t ShortestCode = 5, MostDigits = 10;

// Without letters that look like digits.
std::string_view lettersAt(std::size_t position) { return position < 3 ? "RBNLAEWKTY" : "HMCXUDPFVJ"; }

} // namespace

std::string ActivityHelper::userCode2InvitationCode(int userCode)
{
    const std::string digits = std::to_string(std::max(0, userCode));
    std::string code(1, static_cast<char>('A' + digits.size()));
    for (std::size_t i = 0; i < digits.size(); ++i) code += lettersAt(i)[static_cast<std::size_t>(digits[i] - '0')];
    code.resize(std::max(code.size(), ShortestCode), '0');
    return code;
}

int ActivityHelper::invitationCode2UserCode(std::string_view code)
{
    if (code.empty() || code.front() < 'A') return 0;
    const auto length = static_cast<std::size_t>(code.front() - 'A');
    if (length > MostDigits || code.size() <= length) return 0;

    std::string digits;
    for (std::size_t i = 0; i < length; ++i) {
        const std::size_t digit = lettersAt(i).find(code[i + 1]);
        if (digit == std::string_view::npos) return 0;
        digits += static_cast<char>('0' + digit);
    }
    int userCode = 0; // stays for a number that is too large
    std::from_chars(digits.data(), digits.data() + digits.size(), userCode);
    return userCode;
}
