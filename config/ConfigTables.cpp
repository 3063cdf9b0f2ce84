// Makes the tables themselves, from the same descriptions as their record classes.
#define CONFIG_TABLE_BODY(Name, file, ...)                                                                             \
    ConfigTable Name::table(                                                                                           \
        #Name, file,                                                                                                   \
        [] {                                                                                                           \
            using Record = Name;                                                                                       \
            static constexpr ConfigColumn columns[] = {CONFIG_EACH(CONFIG_COLUMN, __VA_ARGS__)};                       \
            return std::span<const ConfigColumn>(columns);                                                             \
        }(),                                                                                                           \
        recordType<Name>);
// Descriptions look like calls, and pasting turns them into macro names: int(outcome) becomes
// CONFIG_COLUMN_int(outcome). These macros must be defined before the table headers are included.
#define CONFIG_COLUMN(column) CONFIG_COLUMN_##column
// Each of these four gives one ConfigColumn with its comma, so that results side by side fill the
// array. `Record` is the alias inside CONFIG_TABLE_BODY. The field's name is also the column's
// name in the file, so renaming a field alone stops it from being filled.
#define CONFIG_COLUMN_string(name) {#name, ConfigType::String, offsetof(Record, name)},
#define CONFIG_COLUMN_int(name) {#name, ConfigType::Int, offsetof(Record, name)},
#define CONFIG_COLUMN_float(name) {#name, ConfigType::Float, offsetof(Record, name)},
#define CONFIG_COLUMN_bool(name) {#name, ConfigType::Bool, offsetof(Record, name)},
// For several columns of one type: run(int, cost, 3) becomes CONFIG_RUN_3(CONFIG_COLUMN_int,
// cost). Type and count are pasted, so they must be written out and can't be constants.
#define CONFIG_COLUMN_run(type, name, count) CONFIG_RUN_##count(CONFIG_COLUMN_##type, name)

#include "config/ConfigTable.h"

#include <cstddef>

namespace {

// ConfigTable handles records as void*, so it gets their size, construction and destruction from
// here, in the order of ConfigRecordType's fields. Construction runs the record's own
// initializers, which is where the defaults come from.
template <class Record>
constexpr ConfigRecordType recordType = {
    sizeof(Record),
    [](void* place) { new (place) Record; },
    [](void* record) { static_cast<Record*>(record)->~Record(); },
};

} // namespace

#include "config/tables/Contests.h"
#include "config/tables/Draws.h"
#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "config/tables/Guides.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "config/tables/Outfits.h"
#include "config/tables/Purchases.h"
#include "config/tables/Shops.h"
#include "config/tables/Sounds.h"
#include "config/tables/Story.h"
#include "config/tables/Studios.h"
#include "config/tables/Tasks.h"
#include "config/tables/Texts.h"

// Here, so that a program that goes over all tables without naming one is linked with them.
std::span<ConfigTable* const> ConfigTable::all() { return registered(); }
