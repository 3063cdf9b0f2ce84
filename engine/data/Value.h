#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

class Value;
using ValueList = std::vector<Value>;
using ValueMap = std::map<std::string, Value, std::less<>>;

// None, byte, int, float, double, bool, text, list or map. Copies are deep. Large ids travel as double.
class Value {
public:
    enum class Kind { None, Byte, Int, Float, Double, Bool, Text, List, Map };

    Value() = default;
    Value(unsigned char v) : data_(v) {}
    Value(int v) : data_(v) {}
    Value(float v) : data_(v) {}
    Value(double v) : data_(v) {}
    Value(bool v) : data_(v) {}
    Value(const char* v) : data_(std::string(v ? v : "")) {}
    Value(std::string v) : data_(std::move(v)) {}
    Value(ValueList v) : data_(std::move(v)) {}
    Value(ValueMap v) : data_(std::move(v)) {}

    Kind kind() const { return static_cast<Kind>(data_.index()); }

    // Conversions never fail: text to number by its leading digits, else 0; a list or map gives 0 or "".
    int asInt() const;
    float asFloat() const;
    double asDouble() const;
    bool asBool() const;
    std::string asText() const;

    // The member itself, or an empty one when the value is of another kind.
    const ValueList& list() const;
    const ValueMap& map() const;

    friend bool operator==(const Value&, const Value&) = default;

private:
    std::variant<std::monostate, unsigned char, int, float, double, bool, std::string, ValueList, ValueMap> data_;
};

} // namespace engine
