#pragma once

#include <memory>
#include <string>
#include <string_view>

// A read-only JSON tree. Children keep document order and names exactly as written. Getters match keys without regard
// to letter case and the first match wins; a missing key, a JSON null and a member of another type all give the
// default. Workers may parse at the same time.
namespace engine {

class Json {
public:
    enum class Kind { Null, Bool, Number, Text, Array, Object };

    // Null when the bytes are no JSON text.
    static std::unique_ptr<Json> parse(std::string_view text);
    ~Json();

    Kind kind() const { return kind_; }
    std::string_view name() const { return name_; }
    int size() const { return count_; }

    const Json* firstChild() const { return first_; }
    const Json* next() const { return next_; }
    // Null past the end.
    const Json* at(int index) const;
    // Null when missing; a JSON null counts as missing.
    const Json* find(std::string_view key) const;
    // Instead of nothing an element without members, for readers that go through all that is there.
    const Json& get(std::string_view key) const;

    // Of this element itself; 0, false or "" when it is of another kind. The text lives as long as the tree.
    int asInt() const;
    int64_t asInt64() const;
    double asDouble() const;
    bool asBool() const { return kind_ == Kind::Bool && number_ != 0; }
    std::string_view asText() const { return kind_ == Kind::Text ? text_ : std::string_view(); }

    int getInt(std::string_view key, int fallback = 0) const;
    int64_t getInt64(std::string_view key, int64_t fallback = 0) const;
    float getFloat(std::string_view key, float fallback = 0) const;
    // A member that is there is true for the literal true and false for anything else.
    bool getBool(std::string_view key, bool fallback = false) const;
    std::string getText(std::string_view key, std::string_view fallback = {}) const;
    // Null when missing or no text, for readers that tell an absent text from an empty one.
    const char* findText(std::string_view key) const;

    struct Iterator {
        const Json* node;
        const Json& operator*() const { return *node; }
        const Json* operator->() const { return node; }
        Iterator& operator++()
        {
            node = node->next();
            return *this;
        }
        bool operator!=(const Iterator& other) const { return node != other.node; }
    };
    Iterator begin() const { return {first_}; }
    Iterator end() const { return {nullptr}; }

private:
    friend class JsonBuilder;
    Json() = default;

    Kind kind_ = Kind::Null;
    int count_ = 0;
    double number_ = 0;
    int64_t whole_ = 0;
    std::string_view name_, text_;
    Json* first_ = nullptr;
    Json* next_ = nullptr;
    struct Storage;
    std::unique_ptr<Storage> storage_; // only in the root
};

// The text as a JSON string without its quotes.
std::string escapeJson(std::string_view text);
// "name":"text"
std::string jsonMember(std::string_view name, std::string_view text);

} // namespace engine
