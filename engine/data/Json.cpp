/*
 * Parses JSON into a tree of linked elements and answers typed lookups on it. Json::parse copies
 * the text into the root's storage, RapidJSON unescapes it there in place, and JsonBuilder turns
 * its events into elements. Names and texts are views into that copy, and the elements lie in
 * blocks of the same storage, so everything dies with the root. Lookups follow the sibling links
 * from the first child. The functions at the end go the other way and write escaped JSON.
 */
#include "engine/data/Json.h"

#include <cstdio>
#include <rapidjson/reader.h>
#include <strings.h>
#include <utility>
#include <vector>

namespace engine {

// The vector holds pointers to arrays, so it may grow without moving an element; the links between
// elements depend on that.
struct Json::Storage {
    static constexpr int BlockSize = 256;
    std::string text;
    std::vector<std::unique_ptr<Json[]>> blocks;
    // Starts out as full, so that the first allocation makes a block.
    int used = BlockSize;
};

// Whoever goes through a tree takes a call for each level, and an element of two letters takes a hundred bytes. A text
// with more is no JSON text.
constexpr std::size_t MostLevels = 256, MostBytes = 16 << 20;

// Builds the tree while the text is read in place.
class JsonBuilder {
public:
    explicit JsonBuilder(Json& root) : root_(root) {}

    bool Null() { return add(Json::Kind::Null); }
    // The value goes into number_, where asBool looks for it.
    bool Bool(bool value) { return add(Json::Kind::Bool, value, value); }
    bool Int(int value) { return add(Json::Kind::Number, value, value); }
    bool Uint(unsigned value) { return add(Json::Kind::Number, value, value); }
    bool Int64(int64_t value) { return add(Json::Kind::Number, static_cast<double>(value), value); }
    // A value above INT64_MAX is capped in the whole number, so 2^63 becomes 9223372036854775807,
    // while the double keeps its approximate size.
    bool Uint64(uint64_t value)
    {
        return add(Json::Kind::Number, static_cast<double>(value), std::min<uint64_t>(value, INT64_MAX));
    }
    bool Double(double value)
    {
        // Casting a double outside the range of int64_t is undefined, and 9.2e18 lies just inside
        // it. 2.7 is kept as 2.7 and 2; 1e30 as 1e30 and 9200000000000000000.
        const double bounded = std::min(std::max(value, -9.2e18), 9.2e18);
        return add(Json::Kind::Number, value, static_cast<int64_t>(bounded));
    }
    // RapidJSON calls this only when numbers are to be read as strings, which parse doesn't ask
    // for.
    bool RawNumber(const char*, rapidjson::SizeType, bool) { return false; }
    // The view points into the root's copy of the text, where RapidJSON has put a zero byte behind
    // the string; findText relies on that byte.
    bool String(const char* text, rapidjson::SizeType length, bool)
    {
        add(Json::Kind::Text);
        last_->text_ = {text, length};
        return true;
    }
    // Waits in key_ until the value arrives, and add then takes it.
    bool Key(const char* text, rapidjson::SizeType length, bool)
    {
        key_ = {text, length};
        return true;
    }
    bool StartObject() { return open(Json::Kind::Object); }
    bool EndObject(rapidjson::SizeType) { return close(); }
    bool StartArray() { return open(Json::Kind::Array); }
    bool EndArray(rapidjson::SizeType) { return close(); }

private:
    // An open container with its latest child, so that appending needs no walk along the siblings.
    struct Level {
        Json* container;
        Json* last;
    };

    Json* allocate()
    {
        Json::Storage& storage = *root_.storage_;
        if (storage.used == Json::Storage::BlockSize) {
            storage.blocks.emplace_back(new Json[Json::Storage::BlockSize]);
            storage.used = 0;
        }
        return &storage.blocks.back()[storage.used++];
    }
    // With no container open the value is the root itself, otherwise a new element at the end of
    // the innermost container. Taking the key empties it, so array elements have no name: in
    // {"a":[1]} the array is called "a" and the 1 has an empty name.
    bool add(Json::Kind kind, double number = 0, int64_t whole = 0)
    {
        Json* element = &root_;
        if (!levels_.empty()) {
            element = allocate();
            Level& level = levels_.back();
            (level.last ? level.last->next_ : level.container->first_) = element;
            level.last = element;
            ++level.container->count_;
            element->name_ = std::exchange(key_, {});
        }
        element->kind_ = kind;
        element->number_ = number;
        element->whole_ = whole;
        last_ = element;
        return true;
    }
    bool open(Json::Kind kind)
    {
        // False makes the reader stop with an error, so parse gives null for a text with a 257th
        // level.
        if (levels_.size() == MostLevels) return false;
        // The container is linked into its parent first; once its own level is pushed, add would
        // put elements inside it.
        add(kind);
        levels_.push_back({last_, nullptr});
        return true;
    }
    bool close()
    {
        levels_.pop_back();
        return true;
    }

    Json& root_;
    Json* last_ = nullptr;
    std::string_view key_;
    std::vector<Level> levels_;
};

// Stands here because the unique_ptr can delete Storage only where that type is complete.
Json::~Json() = default;

std::unique_ptr<Json> Json::parse(std::string_view text)
{
    if (text.size() > MostBytes) return nullptr;
    // A UTF-8 byte order mark isn't JSON, and the reader would refuse the text for it.
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    std::unique_ptr<Json> root(new Json);
    root->storage_ = std::make_unique<Storage>();
    // Must not change once parsing has begun, since names and texts point into it.
    root->storage_->text = text;
    JsonBuilder builder(*root);
    rapidjson::InsituStringStream stream(root->storage_->text.data());
    rapidjson::Reader reader;
    // The iterative flag keeps the reader from taking a call for each level of nesting.
    constexpr unsigned flags = rapidjson::kParseInsituFlag | rapidjson::kParseIterativeFlag;
    // On failure the half-built tree goes with its root.
    return reader.Parse<flags>(stream, builder) ? std::move(root) : nullptr;
}

// Walks from the first child, so going through a long array by index gets slower with each step;
// the iterator doesn't.
const Json* Json::at(int index) const
{
    if (index < 0 || index >= count_) return nullptr;
    const Json* element = first_;
    while (index--) element = element->next_;
    return element;
}

// The first name that matches ends the search even if its value is null: in {"a":null,"A":1} the
// key "a" counts as missing. The lengths are compared first because the views are compared by
// length, and an empty key skips strncasecmp, as its pointer may be null.
const Json* Json::find(std::string_view key) const
{
    for (const Json* element = first_; element; element = element->next_) {
        const std::string_view name = element->name_;
        if (name.size() == key.size() && (key.empty() || strncasecmp(name.data(), key.data(), key.size()) == 0))
            return element->kind_ == Kind::Null ? nullptr : element;
    }
    return nullptr;
}

const Json& Json::get(std::string_view key) const
{
    // One shared element of kind Null without children, so calls can be chained without a check
    // for null.
    static const Json nothing;
    const Json* element = find(key);
    return element ? *element : nothing;
}

int Json::asInt() const
{
    constexpr int64_t low = INT32_MIN, high = INT32_MAX;
    // Clamps instead of wrapping: 3000000000 gives 2147483647.
    return static_cast<int>(std::min(std::max(asInt64(), low), high));
}

int64_t Json::asInt64() const { return kind_ == Kind::Number ? whole_ : 0; }

double Json::asDouble() const { return kind_ == Kind::Number ? number_ : 0; }

int Json::getInt(std::string_view key, int fallback) const
{
    const Json* element = find(key);
    // Asks for the kind, so that the text "5" gives the fallback and not the 0 of asInt.
    return element && element->kind_ == Kind::Number ? element->asInt() : fallback;
}

int64_t Json::getInt64(std::string_view key, int64_t fallback) const
{
    const Json* element = find(key);
    return element && element->kind_ == Kind::Number ? element->whole_ : fallback;
}

float Json::getFloat(std::string_view key, float fallback) const
{
    const Json* element = find(key);
    return element && element->kind_ == Kind::Number ? static_cast<float>(element->number_) : fallback;
}

bool Json::getBool(std::string_view key, bool fallback) const
{
    const Json* element = find(key);
    // The fallback serves only a missing member; the number 1 gives false even when the fallback
    // is true.
    return element ? element->asBool() : fallback;
}

std::string Json::getText(std::string_view key, std::string_view fallback) const
{
    const Json* element = find(key);
    return std::string(element && element->kind_ == Kind::Text ? element->text_ : fallback);
}

const char* Json::findText(std::string_view key) const
{
    const Json* element = find(key);
    return element && element->kind_ == Kind::Text ? element->text_.data() : nullptr;
}

// Bytes from 0x20 up, other than the quote and the backslash, pass unchanged, so UTF-8 stays as it
// is.
std::string escapeJson(std::string_view text)
{
    std::string result;
    result.reserve(text.size());
    for (const char c : text) {
        switch (c) {
        case '"':
            result += "\\\"";
            break;
        case '\\':
            result += "\\\\";
            break;
        case '\n':
            result += "\\n";
            break;
        case '\r':
            result += "\\r";
            break;
        case '\t':
            result += "\\t";
            break;
        default:
            // Where char is signed, UTF-8 bytes above 0x7F are negative and would count as control
            // characters without the cast.
            if (static_cast<unsigned char>(c) < 0x20) {
                char code[8];
                std::snprintf(code, sizeof code, "\\u%04x", c);
                result += code;
            } else {
                result += c;
            }
        }
    }
    return result;
}

// Adds no braces or commas; those are left to the caller.
std::string jsonMember(std::string_view name, std::string_view text)
{
    return '"' + escapeJson(name) + "\":\"" + escapeJson(text) + '"';
}

} // namespace engine
