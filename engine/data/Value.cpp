/*
 * Converts a Value between its kinds. Numbers pass through asDouble, which holds every 32-bit int
 * exactly, so asInt returns a stored int unchanged.
 */
#include "engine/data/Value.h"

#include <cstdio>
#include <cstdlib>
#include <limits>

namespace engine {
namespace {

template <class T>
const T& memberOrEmpty(const auto& data)
{
    // One empty object for each type, so that the returned reference stays valid after the call.
    static const T empty;
    const T* member = std::get_if<T>(&data);
    return member ? *member : empty;
}

int toInt(double number)
{
    constexpr double low = std::numeric_limits<int>::min(), high = std::numeric_limits<int>::max();
    // Casting a double out of range is undefined, so it is clamped first: 3e9 gives 2147483647.
    // Only NaN differs from itself, and it becomes 0.
    return number != number ? 0 : static_cast<int>(std::min(std::max(number, low), high));
}

std::string toText(double number)
{
    char text[64];
    // Sixteen digits print 0.1 as "0.1" and whole numbers up to 2^53 without an exponent.
    std::snprintf(text, sizeof text, "%.16g", number);
    return text;
}

} // namespace

int Value::asInt() const { return toInt(asDouble()); }

float Value::asFloat() const { return static_cast<float>(asDouble()); }

double Value::asDouble() const
{
    switch (kind()) {
    case Kind::Byte:
        return std::get<unsigned char>(data_);
    case Kind::Int:
        return std::get<int>(data_);
    case Kind::Float:
        return std::get<float>(data_);
    case Kind::Double:
        return std::get<double>(data_);
    case Kind::Bool:
        return std::get<bool>(data_);
    case Kind::Text:
        return std::strtod(std::get<std::string>(data_).c_str(), nullptr);
    default:
        return 0;
    }
}

bool Value::asBool() const
{
    if (kind() == Kind::Text) {
        const std::string& text = std::get<std::string>(data_);
        // Other texts are true, even "0.0" and "no"; they are not read as numbers here.
        return !text.empty() && text != "0" && text != "false";
    }
    return asDouble() != 0;
}

std::string Value::asText() const
{
    switch (kind()) {
    case Kind::Byte:
    case Kind::Int:
        // By way of int, so that the byte 65 gives "65" and not a letter.
        return std::to_string(asInt());
    case Kind::Float: {
        char text[32];
        // A float holds about seven digits; more would show 0.1 as 0.1000000015.
        std::snprintf(text, sizeof text, "%.7g", std::get<float>(data_));
        return text;
    }
    case Kind::Double:
        return toText(std::get<double>(data_));
    case Kind::Bool:
        return std::get<bool>(data_) ? "true" : "false";
    case Kind::Text:
        return std::get<std::string>(data_);
    default:
        return {};
    }
}

const ValueList& Value::list() const { return memberOrEmpty<ValueList>(data_); }
const ValueMap& Value::map() const { return memberOrEmpty<ValueMap>(data_); }

} // namespace engine
