#pragma once

#include "outside/Json.h"

#include <map>
#include <optional>
#include <ranges>
#include <string>
#include <string_view>
#include <vector>

namespace outside {

// A row as the database holds it. Key and text are JSON.
struct StoredRow {
    std::string table, key;
    std::optional<std::string> text; // none: the row is gone

    bool operator==(const StoredRow&) const = default;
    void writeJson(JsonWriter& to) const { outside::writeJson(to, std::pair(table + ' ' + key, text.value_or(""))); }
};

// What a transaction needs of rows, whatever they hold.
class AnyRows {
public:
    virtual ~AnyRows() = default;
    // Those that differ from what was last kept.
    virtual void listChanges(std::string_view table, std::vector<StoredRow>& list) const = 0;
    virtual void listAll(std::string_view table, std::vector<StoredRow>& list) const = 0;
    virtual void keep() = 0;
    virtual void undo() = 0;
    virtual bool load(std::string_view key, std::string_view text) = 0;
};

// A map that knows what may have changed. Whatever hands out a row for changing copies it first, so that it can be
// compared and put back. Looking costs nothing: use look() and loops wherever many rows are read.
template <class Key, class T>
class Rows final : public AnyRows {
public:
    const T* look(const Key& key) const
    {
        const auto found = rows_.find(key);
        return found == rows_.end() ? nullptr : &found->second;
    }
    const T& at(const Key& key) const { return rows_.at(key); }
    bool contains(const Key& key) const { return rows_.contains(key); }
    std::size_t size() const { return rows_.size(); }
    bool empty() const { return rows_.empty(); }
    // In the order of their keys.
    auto begin() const { return rows_.begin(); }
    auto end() const { return rows_.end(); }
    // Both keys are included: between({contest, 0}, {contest, INT_MAX}).
    auto between(const Key& first, const Key& last) const
    {
        return std::ranges::subrange(rows_.lower_bound(first), rows_.upper_bound(last));
    }

    // For changing, until the request ends.
    T* find(const Key& key) { return contains(key) ? &(*this)[key] : nullptr; }
    T& at(const Key& key) { return touch(key), rows_.at(key); }
    T& operator[](const Key& key) { return touch(key), rows_[key]; }
    bool erase(const Key& key) { return touch(key), rows_.erase(key) > 0; }

    void listChanges(std::string_view table, std::vector<StoredRow>& list) const override
    {
        for (const auto& [key, former] : touched_) {
            if (former.row && !former.text) former.text = toJson(*former.row);
            const T* row = look(key);
            auto text = row ? std::optional(toJson(*row)) : std::nullopt;
            if (text != former.text) list.push_back({std::string(table), toJson(key), std::move(text)});
        }
    }
    void listAll(std::string_view table, std::vector<StoredRow>& list) const override
    {
        for (const auto& [key, row] : rows_) list.push_back({std::string(table), toJson(key), toJson(row)});
    }
    void keep() override { touched_.clear(); }
    void undo() override
    {
        for (auto& [key, former] : touched_) {
            if (former.row)
                rows_[key] = std::move(*former.row);
            else
                rows_.erase(key);
        }
        touched_.clear();
    }
    bool load(std::string_view keyText, std::string_view text) override
    {
        Key key{};
        return fromJson(keyText, key) && fromJson(text, rows_[key]);
    }

private:
    struct Former {
        std::optional<T> row;
        mutable std::optional<std::string> text;
    };

    void touch(const Key& key)
    {
        const auto [former, isFirst] = touched_.try_emplace(key);
        if (const T* row = isFirst ? look(key) : nullptr) former->second.row = *row;
    }

    std::map<Key, T> rows_;
    std::map<Key, Former> touched_;
};

} // namespace outside
