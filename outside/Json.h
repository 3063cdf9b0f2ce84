/*
 * Turns C++ values into JSON text and back, with the form chosen at compile time from the type.
 * toJson and fromJson set up the rapidjson writer or document; writeJson and readJson then call
 * themselves for members and elements. A type may pass several of the tests, and the first that
 * fits wins, so the order of the branches matters. A failed read may leave the target partly
 * changed. JsonObject gathers members as finished text and joins the same path through its own
 * writeJson.
 */
#pragma once

#include <charconv>
#include <cmath>
#include <cstdint>
#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

// Reads and writes plain data as JSON. Numbers, enumerations, truth values (as 0 and 1), texts, pairs, lists, sets and
// maps work as they are; a record names its members once, for both directions:
//
//     struct Place {
//         int x = 0, y = 0;
//         static void members(auto& place, auto member) { member("x", place.x), member("y", place.y); }
//     };
namespace outside {

using Json = rapidjson::Value;
using JsonWriter = rapidjson::Writer<rapidjson::StringBuffer>;

template <class T>
concept Record = requires(T& record)
{
    T::members(record, [](const char*, auto&) {});
};
// Sets have a key_type as well, so mapped_type is what tells maps from them.
template <class T>
concept MapLike = requires
{
    typename T::mapped_type;
};
template <class T>
concept PairLike = requires
{
    typename T::second_type;
};
// The view points into the JSON value and must not outlive it.
inline std::string_view textOf(const Json& text) { return {text.GetString(), text.GetStringLength()}; }

template <class T>
void writeJson(JsonWriter& to, const T& value)
{
    // Takes bool too, which comes out as 0 or 1.
    if constexpr (std::is_integral_v<T>) {
        to.Int64(value);
    } else if constexpr (std::is_enum_v<T>) {
        to.Int64(static_cast<int64_t>(value));
    } else if constexpr (std::is_floating_point_v<T>) {
        // JSON has no form for infinity or NaN, so both become 0.
        to.Double(std::isfinite(value) ? value : 0);
    } else if constexpr (PairLike<T>) {
        to.StartArray();
        writeJson(to, value.first), writeJson(to, value.second);
        to.EndArray();
    } else if constexpr (std::is_convertible_v<T, std::string_view>) {
        // Must come before the list branch, which would write a std::string as an array of
        // characters.
        const std::string_view text = value;
        to.String(text.data(), text.size());
    } else if constexpr (std::is_base_of_v<Json, T>) {
        value.Accept(to);
    } else if constexpr (requires { value.writeJson(to); }) {
        value.writeJson(to); // a type that does it in its own way
    } else if constexpr (Record<T>) {
        to.StartObject();
        T::members(value, [&](const char* name, const auto& member) {
            to.Key(name);
            writeJson(to, member);
        });
        to.EndObject();
    } else if constexpr (MapLike<T>) {
        to.StartObject();
        for (const auto& [key, member] : value) {
            // JSON allows only texts as names, so the key 7 becomes "7".
            if constexpr (std::is_integral_v<typename T::key_type>)
                writeJson(to, std::to_string(key)); // a name is a text like any other
            else
                writeJson(to, key);
            writeJson(to, member);
        }
        to.EndObject();
    } else {
        to.StartArray();
        for (const auto& element : value) writeJson(to, element);
        to.EndArray();
    }
}

template <class T>
std::string toJson(const T& value)
{
    rapidjson::StringBuffer buffer;
    JsonWriter writer(buffer);
    writeJson(writer, value);
    return {buffer.GetString(), buffer.GetSize()};
}

// False when something has another kind than expected; a missing member keeps its value.
template <class T>
bool readJson(const Json& from, T& value)
{
    if constexpr (std::is_same_v<T, bool>) {
        // Expects the numbers that writeJson produces; the JSON words true and false are refused.
        if (!from.IsInt()) return false;
        value = from.GetInt() != 0;
    } else if constexpr (std::is_integral_v<T>) {
        // Large ids may come as floating-point numbers.
        if (!from.IsNumber() || std::abs(from.GetDouble()) > 9e18) return false;
        // 1.5e3 becomes 1500, and 2.7 is cut to 2. The bound of 9e18 above keeps the cast inside
        // int64_t, which ends near 9.22e18.
        const int64_t whole = from.IsInt64() ? from.GetInt64() : static_cast<int64_t>(from.GetDouble());
        // Refuses what the target can't hold, such as -1 for an unsigned type.
        if (!std::in_range<T>(whole)) return false;
        value = static_cast<T>(whole);
    } else if constexpr (std::is_enum_v<T>) {
        // Goes by the underlying type; a number without an enumerator is accepted.
        std::underlying_type_t<T> number{};
        if (!readJson(from, number)) return false;
        value = static_cast<T>(number);
    } else if constexpr (std::is_floating_point_v<T>) {
        if (!from.IsNumber()) return false;
        value = static_cast<T>(from.GetDouble());
    } else if constexpr (PairLike<T>) {
        return from.IsArray() && from.Size() == 2 && readJson(from[0], value.first) && readJson(from[1], value.second);
    } else if constexpr (std::is_same_v<T, std::string>) {
        if (!from.IsString()) return false;
        value = textOf(from);
    } else if constexpr (requires { value.readJson(from); }) {
        return value.readJson(from);
    } else if constexpr (Record<T>) {
        if (!from.IsObject()) return false;
        bool good = true;
        T::members(value, [&](const char* name, auto& member) {
            const auto found = from.FindMember(name);
            // The read stands before "&& good", so that later members are still read after one has
            // failed.
            if (found != from.MemberEnd()) good = readJson(found->value, member) && good;
        });
        return good;
    } else if constexpr (MapLike<T>) {
        if (!from.IsObject()) return false;
        value.clear();
        for (const auto& [name, member] : from.GetObject()) {
            typename T::key_type key{};
            if constexpr (std::is_integral_v<typename T::key_type>) {
                const char* end = name.GetString() + name.GetStringLength();
                // The number must fill the whole name: "12" gives 12, while "12x" stops at the x
                // and fails the read.
                if (std::from_chars(name.GetString(), end, key).ptr != end) return false;
            } else {
                key = textOf(name);
            }
            // A name that occurs twice is read into the same element again.
            if (!readJson(member, value[key])) return false;
        }
    } else {
        if (!from.IsArray()) return false;
        value.clear();
        for (const Json& element : from.GetArray()) {
            typename T::value_type one{};
            if (!readJson(element, one)) return false;
            // Inserting at the end suits lists and sets alike; for a set the position is a mere
            // hint.
            value.insert(value.end(), std::move(one));
        }
    }
    return true;
}

template <class T>
bool fromJson(std::string_view text, T& value)
{
    rapidjson::Document document;
    // The iterative parser keeps its state off the call stack, so deeply nested text can't exhaust
    // it there. Full precision rounds doubles correctly, at some cost in speed.
    document.Parse<rapidjson::kParseIterativeFlag | rapidjson::kParseFullPrecisionFlag>(text.data(), text.size());
    // Text that doesn't parse leaves the value untouched.
    return !document.HasParseError() && readJson(document, value);
}

// An object in the making: object("gold", 200), object("items", items).
class JsonObject {
public:
    template <class T>
    void operator()(std::string_view name, const T& value)
    {
        addRaw(name, toJson(value));
    }
    // The text goes in unchecked and must be valid JSON by itself. addRaw("gold", "200") appends
    // "gold":200, after a comma if something stands there already.
    void addRaw(std::string_view name, std::string_view json)
    {
        if (!members_.empty()) members_ += ',';
        members_.append(toJson(name)).append(":").append(json);
    }

    // What stands between the braces.
    const std::string& members() const { return members_; }
    // Replaces all members; expects the form that members() returns, without braces.
    void setMembers(std::string members) { members_ = std::move(members); }
    void writeJson(JsonWriter& to) const
    {
        // RawValue copies the text without escaping it, which lets an object stand inside other
        // values. Without members it is {}.
        const std::string text = '{' + members_ + '}';
        to.RawValue(text.data(), text.size(), rapidjson::kObjectType);
    }

private:
    std::string members_;
};

} // namespace outside
