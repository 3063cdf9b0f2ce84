#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

enum class ConfigType { Int, String, Float, Bool };
std::string_view nameOf(ConfigType type);

// A value of any column; its place in the list is the number of its ConfigType.
using ConfigValue = std::variant<int, std::string, float, bool>;

struct ConfigColumn {
    std::string_view name;
    ConfigType type;
    std::size_t offset; // of the column's field in the record

    ConfigValue valueIn(const void* record) const;

    // False, and nothing stored, when the value has another type than the column.
    // Nothing in the game calls this.
    bool setValue(void* record, const ConfigValue& value) const;
};

// How to make and end a record at a place in memory.
struct ConfigRecordType {
    std::size_t size;
    void (*construct)(void*);
    void (*destroy)(void*);
};

struct ConfigRow {
    explicit ConfigRow(std::string_view key, const void* record = nullptr);
    // Byte by byte: 10 before 9.
    bool operator<(const ConfigRow& other) const
    {
        return begin != other.begin ? begin < other.begin : key < other.key;
    }

    std::string_view key;
    const void* record;
    uint64_t begin = 0; // the first bytes of the key, which tell nearly all keys apart
};

struct ConfigRows {
    std::vector<ConfigRow> byKey; // ascending
    std::shared_ptr<void> records;
    std::string_view language;
    unsigned release = 0;
};

// One config table without the type of its records. Who knows the type asks the record class instead
// (ItemTemplate::find); this is for what concerns all tables alike: loading, releasing, packing, testing.
class ConfigTable {
public:
    ConfigTable(std::string_view name, std::string_view fileName, std::span<const ConfigColumn> columns,
                ConfigRecordType type);

    // All tables of the game.
    static std::span<ConfigTable* const> all();
    static ConfigTable* named(std::string_view name);
    // After new files arrived: each table is read again when it is next needed.
    static void releaseAll();

    std::string_view name() const { return name_; }
    const std::string& file() const { return file_; } // "configXml/ItemTemplate.bin"
    std::span<const ConfigColumn> columns() const { return columns_; }
    const ConfigColumn* column(std::string_view name) const;
    // Records of defaults, side by side.
    std::shared_ptr<void> makeRecords(std::size_t count) const;

    // The rows for the current language, read from the file if need be. They live until this thread releases the table,
    // or ends: what other threads do can't take them away.
    const std::shared_ptr<const ConfigRows>& rows();
    const void* find(std::string_view key);
    const void* get(std::string_view key);
    void release();

private:
    static std::vector<ConfigTable*>& registered();
    std::shared_ptr<const ConfigRows> newest();
    std::shared_ptr<const ConfigRows> load(std::string_view language) const;
    bool isCurrent(const ConfigRows& rows) const;

    std::string_view name_;
    std::string file_;
    std::span<const ConfigColumn> columns_;
    ConfigRecordType type_;
    std::shared_ptr<const void> defaults_;
    std::size_t number_; // among all tables

    std::mutex loading_; // guards newest_
    std::shared_ptr<const ConfigRows> newest_;
    std::atomic<unsigned> releases_ = 0;
};

// The whole number that a text begins with; 0 when there is none.
int leadingInt(std::string_view text);
