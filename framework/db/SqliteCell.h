#pragma once

#include <cstddef>
#include <string>
#include <variant>
#include <vector>

// One SQL value: nothing, a 32-bit integer, a double, a text or bytes.
class SqliteCell {
public:
    enum Type { Null, Integer, Double, Text, Binary };

    SqliteCell() = default;
    SqliteCell(int value) : value_(value) {}
    SqliteCell(double value) : value_(value) {}
    SqliteCell(std::string value) : value_(std::move(value)) {}
    SqliteCell(const char* value) : value_(std::string(value)) {}
    SqliteCell(std::size_t length, const void* bytes);

    Type type() const { return static_cast<Type>(value_.index()); }
    // In bytes: 0 for null, 4 for an integer, 8 for a double.
    std::size_t size() const;

    // Each expects a cell of its own type. For any other it writes a line to the log and gives 0 or nothing.
    int asInt() const;
    double asDouble() const;
    const std::string& asString() const;
    const std::vector<unsigned char>& asBinary() const;

    void clear() { value_ = {}; }

    friend bool operator==(const SqliteCell&, const SqliteCell&) = default;

private:
    template <class T>
    const T& as(const char* getter, int line) const;

    std::variant<std::monostate, int, double, std::string, std::vector<unsigned char>> value_;
};

using SqliteCells = std::vector<SqliteCell>;
