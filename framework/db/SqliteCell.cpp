/*
 * Implements the typed access to a cell. The getters share one template that looks into the
 * variant for its type and, on a mismatch, logs and falls back to an empty value.
 */
#include "framework/db/SqliteCell.h"

#include "engine/core/Log.h"

SqliteCell::SqliteCell(std::size_t length, const void* bytes)
{
    const auto* first = static_cast<const unsigned char*>(bytes);
    // The bytes are copied, so the caller may free its own. Length 0 gives an empty binary cell,
    // which still differs from null.
    value_ = std::vector<unsigned char>(first, first + length);
}

std::size_t SqliteCell::size() const
{
    switch (type()) {
    case Null:
        return 0;
    case Integer:
        return sizeof(int);
    case Double:
        return sizeof(double);
    case Text:
        return std::get<std::string>(value_).size();
    case Binary:
        return std::get<std::vector<unsigned char>>(value_).size();
    }
    return 0;
}

template <class T>
const T& SqliteCell::as(const char* getter, int line) const
{
    if (const T* value = std::get_if<T>(&value_)) return *value;
    engine::Log::assertionFailed(__FILE__, getter, line);
    // Static, as the caller gets a reference that must stay valid.
    static const T none{};
    return none;
}

int SqliteCell::asInt() const { return as<int>("asInt", __LINE__); }
double SqliteCell::asDouble() const { return as<double>("asDouble", __LINE__); }
const std::string& SqliteCell::asString() const { return as<std::string>("asString", __LINE__); }
const std::vector<unsigned char>& SqliteCell::asBinary() const
{
    return as<std::vector<unsigned char>>("asBinary", __LINE__);
}
