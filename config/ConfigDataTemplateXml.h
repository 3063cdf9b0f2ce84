#pragma once

#include "config/ConfigTable.h"

#include <cstdint>
#include <iterator>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The rows of a table in the order of their keys, for loops: `for (const ItemTemplate& item : ItemTemplate::all())`.
// Keeps them alive as long as it lives itself.
template <class Record>
class ConfigRange {
public:
    class iterator {
    public:
        using value_type = Record;
        using reference = const Record&;
        using pointer = const Record*;
        using difference_type = std::ptrdiff_t;
        using iterator_category = std::forward_iterator_tag;

        iterator() = default;
        explicit iterator(const ConfigRow* row) : row_(row) {}
        reference operator*() const { return *static_cast<pointer>(row_->record); }
        pointer operator->() const { return static_cast<pointer>(row_->record); }
        iterator& operator++() { return ++row_, *this; }
        iterator operator++(int) { return iterator(row_++); }
        bool operator==(const iterator&) const = default;

    private:
        const ConfigRow* row_ = nullptr;
    };

    explicit ConfigRange(std::shared_ptr<const ConfigRows> rows) : rows_(std::move(rows)) {}
    iterator begin() const { return iterator(rows_->byKey.data()); }
    iterator end() const { return iterator(rows_->byKey.data() + size()); }
    std::size_t size() const { return rows_->byKey.size(); }
    bool empty() const { return size() == 0; }

private:
    std::shared_ptr<const ConfigRows> rows_;
};

// The holder of a config table, and the base of its record class: ItemTemplate::find(310001),
// ItemTemplate::get("310001"). The table is read from its file when it is first asked for, and again after a release or
// a change of language.
//
// Every thread may ask at any time, no look-up takes a lock. Records live until the thread that got them releases their
// table, or ends.
template <class Record>
class ConfigDataTemplateXml {
public:
    // The row with this key, or none.
    static const Record* find(std::string_view key) { return static_cast<const Record*>(Record::table.find(key)); }
    static const Record* find(int64_t id) { return find(std::to_string(id)); }

    // The row with this key, or a row of defaults.
    static const Record& get(std::string_view key) { return *static_cast<const Record*>(Record::table.get(key)); }
    static const Record& get(int64_t id) { return get(std::to_string(id)); }

    // All rows, in text order of their keys: 10 before 9.
    static ConfigRange<Record> all() { return ConfigRange<Record>(Record::table.rows()); }

    // The rows whose key is the prefix, or goes on after it with a ":".
    static std::vector<const Record*> Lis(std::string_view prefix)
    {
        if (prefix.ends_with(':')) prefix.remove_suffix(1);
        std::vector<const Record*> rows;
        for (const Record& row : all()) {
            const std::string_view key = row.Key;
            if (key.starts_with(prefix) && (key.size() == prefix.size() || key[prefix.size()] == ':'))
                rows.push_back(&row);
        }
        return rows;
    }

    // The key of a record as a number.
    int id() const { return leadingInt(static_cast<const Record*>(this)->Key); }

    // Reads the table now instead of at the first look-up.
    static void InitData() { Record::table.rows(); }
    static void Release() { Record::table.release(); }
};
