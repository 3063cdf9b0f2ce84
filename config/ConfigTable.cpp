/*
 * Loads binary config files into arrays of records and finds rows in them by key. Tables register
 * themselves when constructed; the first lookup loads the file under the table's mutex, and each
 * thread then keeps its own pointer to the rows, so that further lookups take no lock. A new
 * language or a higher release count makes rows outdated, and a thread notices this at its next
 * lookup. File columns are matched to fields by name and type, so the two sides may differ.
 */
#include "config/ConfigTable.h"

#include "config/BytesInputStream.h"
#include "config/ConfigLanguageSetting.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <charconv>
#include <optional>

namespace {

// What a thread holds of one table: the rows it looks things up in, and those that it got records from before.
struct Held {
    std::shared_ptr<const ConfigRows> now;
    // Keeps records alive that this thread may still point to after the language changed or
    // another thread released the table. Only this thread's own release, or its end, empties it.
    std::vector<std::shared_ptr<const ConfigRows>> before;
};
// Indexed by the table's number_.
thread_local std::vector<Held> held;

// Nothing is checked here: Value must be the type that the column names, and the record must be of
// the class that the offset was taken from.
template <class Value>
Value& field(void* record, const ConfigColumn& column)
{
    return *reinterpret_cast<Value*>(static_cast<std::byte*>(record) + column.offset);
}

template <class Value>
const Value& field(const void* record, const ConfigColumn& column)
{
    return field<Value>(const_cast<void*>(record), column);
}

// Skips blanks and one plus sign, which from_chars would refuse, and ignores what follows the
// number: " +12;5" gives 12. Without a number, or with one too large for the type, the result
// stays 0.
template <class Number>
Number leadingNumber(std::string_view text)
{
    // For a text of blanks alone the search gives npos, which has to be cut to the size before
    // anything is removed.
    text.remove_prefix(std::min(text.find_first_not_of(" \t\n\v\f\r"), text.size()));
    if (text.starts_with('+')) text.remove_prefix(1);
    Number number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

// A column of a file: how its values are read, and where they go if the record has a field for them.
struct FileColumn {
    std::optional<ConfigType> type; // none for a type that nobody knows; its values take no bytes
    // Null when the record has no such field; the value is then read and dropped.
    const ConfigColumn* target = nullptr;
};

std::optional<ConfigType> typeNamed(std::string_view name)
{
    for (const auto type : {ConfigType::Int, ConfigType::String, ConfigType::Float, ConfigType::Bool})
        if (nameOf(type) == name) return type;
    return std::nullopt;
}

std::vector<FileColumn> readColumns(BytesInputStream& stream, const ConfigTable& table)
{
    std::vector<FileColumn> columns;
    for (int left = stream.readShort(); left > 0 && !stream.ranOut(); --left) {
        FileColumn column{.target = table.column(stream.readShortView())};
        column.type = typeNamed(stream.readShortView());
        // A field is never written as another type. The column keeps the type that the file names,
        // so its bytes are still consumed.
        if (column.target && column.target->type != column.type) column.target = nullptr;
        columns.push_back(column);
    }
    return columns;
}

// Each value is read even without a target, since the next column starts where this one ends.
void readValue(BytesInputStream& stream, const FileColumn& column, void* record)
{
    if (!column.type) return;
    switch (*column.type) {
    case ConfigType::Int: {
        const int value = stream.readInt();
        if (column.target) field<int>(record, *column.target) = value;
        break;
    }
    case ConfigType::String: {
        const auto value = stream.readShortView();
        if (column.target) field<std::string>(record, *column.target) = value;
        break;
    }
    case ConfigType::Float: {
        const auto value = stream.readShortView();
        if (column.target) field<float>(record, *column.target) = static_cast<float>(leadingNumber<double>(value));
        break;
    }
    case ConfigType::Bool: {
        const bool value = stream.readByte() == 1;
        if (column.target) field<bool>(record, *column.target) = value;
        break;
    }
    }
}

// How many rows to try, whatever the file promises: one more than the bytes can hold. Rows without bytes are all alike,
// so one will do.
std::size_t rowsToTry(const std::vector<FileColumn>& columns, std::size_t bytes)
{
    // Keeps a wrong row count from allocating huge memory. An int and a string take at least 4 + 2
    // bytes, so 20 bytes left give 20 / 6 + 1 = 4 rows. The surplus row makes the stream run out,
    // by which load() notices a short file.
    std::size_t smallestRow = 0;
    for (const auto& column : columns)
        if (column.type) smallestRow += *column.type == ConfigType::Int ? 4 : *column.type == ConfigType::Bool ? 1 : 2;
    return smallestRow == 0 ? 1 : bytes / smallestRow + 1;
}

void sortByKey(std::vector<ConfigRow>& rows)
{
    // True for equal keys too, so a file with duplicates doesn't pass as sorted. After the sort it
    // can only mean equal, which is what unique() needs; the stable sort has kept the first of the
    // file in front.
    const auto notAscending = [](const ConfigRow& a, const ConfigRow& b) { return !(a < b); };
    if (std::ranges::adjacent_find(rows, notAscending) == rows.end()) return;
    std::stable_sort(rows.begin(), rows.end());
    // Of several rows with one key the first counts.
    rows.erase(std::unique(rows.begin(), rows.end(), notAscending), rows.end());
}

} // namespace

int leadingInt(std::string_view text) { return leadingNumber<int>(text); }

std::string_view nameOf(ConfigType type)
{
    // In the order of ConfigType. The same words stand in the files as column types.
    constexpr std::string_view names[] = {"int", "string", "float", "bool"};
    return names[static_cast<int>(type)];
}

ConfigValue ConfigColumn::valueIn(const void* record) const
{
    switch (type) {
    case ConfigType::Int:
        return field<int>(record, *this);
    case ConfigType::String:
        return field<std::string>(record, *this);
    case ConfigType::Float:
        return field<float>(record, *this);
    case ConfigType::Bool:
        return field<bool>(record, *this);
    }
    return {};
}

bool ConfigColumn::setValue(void* record, const ConfigValue& value) const
{
    if (value.index() != static_cast<std::size_t>(type)) return false;
    std::visit([&]<class Value>(const Value& stored) { field<Value>(record, *this) = stored; }, value);
    return true;
}

ConfigRow::ConfigRow(std::string_view key, const void* record) : key(key), record(record)
{
    // Packs eight bytes with the first one highest, so that comparing the numbers compares the
    // bytes: "10" begins with 0x31 and comes before "9" with 0x39. Shorter keys are filled up with
    // zeros.
    for (std::size_t i = 0; i < sizeof(begin); ++i)
        begin = begin << 8 | (i < key.size() ? static_cast<unsigned char>(key[i]) : 0);
}

// makeRecords() reads type_, so type_ must stay declared before defaults_. number_ is taken before
// the table is added, which makes it the table's place in the list.
ConfigTable::ConfigTable(std::string_view name, std::string_view fileName, std::span<const ConfigColumn> columns,
                         ConfigRecordType type)
    : name_(name), file_("configXml/" + std::string(fileName) + ".bin"), columns_(columns), type_(type),
      defaults_(makeRecords(1)), number_(registered().size())
{
    registered().push_back(this);
}

std::vector<ConfigTable*>& ConfigTable::registered()
{
    // Inside the function, so that the list exists for whichever table is constructed first.
    static std::vector<ConfigTable*> tables;
    return tables;
}

ConfigTable* ConfigTable::named(std::string_view name)
{
    const auto found = std::ranges::find(all(), name, &ConfigTable::name);
    return found == all().end() ? nullptr : *found;
}

void ConfigTable::releaseAll()
{
    for (ConfigTable* table : all()) table->release();
}

const ConfigColumn* ConfigTable::column(std::string_view name) const
{
    const auto found = std::ranges::find(columns_, name, &ConfigColumn::name);
    return found == columns_.end() ? nullptr : &*found;
}

// One block holds all records, and the deleter destroys each before freeing it. It has its own
// copies of count and type and doesn't need the table.
std::shared_ptr<void> ConfigTable::makeRecords(std::size_t count) const
{
    auto* first = static_cast<std::byte*>(::operator new(type_.size* count));
    for (std::size_t i = 0; i < count; ++i) type_.construct(first + i * type_.size);
    return {first, [count, type = type_](std::byte* records) {
                for (std::size_t i = 0; i < count; ++i) type.destroy(records + i * type.size);
                ::operator delete(records);
            }};
}

bool ConfigTable::isCurrent(const ConfigRows& rows) const
{
    return rows.release == releases_ && rows.language == ConfigLanguageSetting::instance()->getCurLanguageName();
}

const std::shared_ptr<const ConfigRows>& ConfigTable::rows()
{
    // Grown to all tables at once, because growing moves the entries that returned references
    // point into.
    if (held.size() <= number_) held.resize(registered().size());
    Held& mine = held[number_];
    if (!mine.now || !isCurrent(*mine.now)) {
        if (mine.now) mine.before.push_back(std::move(mine.now));
        mine.now = newest();
    }
    return mine.now;
}

// Threads that ask together wait here for one load and then share its rows.
std::shared_ptr<const ConfigRows> ConfigTable::newest()
{
    const std::lock_guard lock(loading_);
    if (!newest_ || !isCurrent(*newest_)) newest_ = load(ConfigLanguageSetting::instance()->getCurLanguageName());
    return newest_;
}

const void* ConfigTable::find(std::string_view key)
{
    const auto& byKey = rows()->byKey;
    // The search relies on byKey being ascending without duplicates. It stops at the first key not
    // below the wanted one, so equality must still be checked.
    const auto row = std::lower_bound(byKey.begin(), byKey.end(), ConfigRow(key));
    return row != byKey.end() && row->key == key ? row->record : nullptr;
}

const void* ConfigTable::get(std::string_view key)
{
    const void* record = find(key);
    // The record of defaults is shared by all callers and isn't part of the rows.
    return record ? record : defaults_.get();
}

void ConfigTable::release()
{
    {
        const std::lock_guard lock(loading_);
        newest_.reset();
        // Outdates the rows that other threads hold; they fetch new ones at their next lookup and
        // keep the old.
        ++releases_;
    }
    // From here on this thread must not use records that it got from the table earlier.
    if (number_ < held.size()) held[number_] = {};
}

std::shared_ptr<const ConfigRows> ConfigTable::load(std::string_view language) const
{
    auto rows = std::make_shared<ConfigRows>();
    rows->language = language;
    rows->release = releases_;
    const auto stream = BytesInputStream::openFile(file_);
    // Empty rows, not null: they count as current, so a missing file isn't tried again until a
    // release or a change of language.
    if (!stream) return rows;

    // The leading number and the marker are read only to get past them.
    stream->readInt();
    stream->readShortView();
    const auto columns = readColumns(*stream, *this);
    const int promised = std::max(stream->readInt(), 0);
    const auto count = std::min<std::size_t>(promised, rowsToTry(columns, stream->remaining()));

    // The records start with their defaults, which remain in fields that the file has no column
    // for.
    rows->records = makeRecords(count);
    rows->byKey.reserve(count);
    // The first column is the key and must be a string.
    const ConfigColumn& key = columns_.front();
    for (std::size_t i = 0; i < count; ++i) {
        void* record = static_cast<std::byte*>(rows->records.get()) + i * type_.size;
        for (const auto& column : columns) readValue(*stream, column, record);
        // A row cut short gets no entry, while the whole ones before it stay usable.
        if (stream->ranOut()) break;
        // The entry views the string inside the record, so neither that string nor the block may
        // change while the rows live.
        rows->byKey.emplace_back(field<std::string>(record, key), record);
    }
    if (stream->ranOut())
        engine::Log::print(engine::Log::Warning, "Config", "%s ends early: %zu of %d rows", file_.c_str(),
                           rows->byKey.size(), promised);
    sortByKey(rows->byKey);
    return rows;
}
