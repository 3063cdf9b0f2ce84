#pragma once

#include "config/ConfigDataTemplateXml.h"

#include <array>
#include <string>
#include <string_view>

// Describes a config table: its name, then its columns with the types that the files use.
//
//     CONFIG_TABLE(ExchangeTemplate, string(Key), int(Discount), bool(Type), run(int, ItemId, 3))
//
// makes a plain struct with the fields Key, Discount, Type, ItemId1, ItemId2 and ItemId3, and the table that holds its
// rows. `run` is for numbered columns; the whole run at once is row.ItemIdRun().
//
// The tables stand in config/tables/. "By item id" there means that the key is one. A config time is a number of the
// form YYYYMMDDHH, in UTC.
#define CONFIG_TABLE(Name, ...) CONFIG_TABLE_IN_FILE(Name, #Name, __VA_ARGS__)
#define CONFIG_TABLE_IN_FILE(Name, file, ...)                                                                          \
    struct Name : ConfigDataTemplateXml<Name> {                                                                        \
        static ConfigTable table;                                                                                      \
        CONFIG_EACH(CONFIG_FIELD, __VA_ARGS__)                                                                         \
    };                                                                                                                 \
    CONFIG_TABLE_BODY(Name, file, __VA_ARGS__)

#define CONFIG_FIELD(column) CONFIG_FIELD_##column
#define CONFIG_FIELD_string(name) std::string name;
#define CONFIG_FIELD_int(name) int name = 0;
#define CONFIG_FIELD_float(name) float name = 0;
#define CONFIG_FIELD_bool(name) bool name = false;
#define CONFIG_FIELD_run(type, name, count)                                                                            \
    CONFIG_RUN_##count(CONFIG_FIELD_##type, name) std::array<CONFIG_VIEW_##type, count> name##Run() const              \
    {                                                                                                                  \
        return {CONFIG_RUN_##count(CONFIG_LISTED, name)};                                                              \
    }
#define CONFIG_LISTED(name) name,
#define CONFIG_VIEW_string std::string_view
#define CONFIG_VIEW_int int
#define CONFIG_VIEW_float float

// Only ConfigTables.cpp makes the tables themselves.
#ifndef CONFIG_TABLE_BODY
#define CONFIG_TABLE_BODY(Name, file, ...)
#endif

#define CONFIG_RUN_2(M, name) M(name##1) M(name##2)
#define CONFIG_RUN_3(M, name) CONFIG_RUN_2(M, name) M(name##3)
#define CONFIG_RUN_4(M, name) CONFIG_RUN_3(M, name) M(name##4)
#define CONFIG_RUN_5(M, name) CONFIG_RUN_4(M, name) M(name##5)
#define CONFIG_RUN_6(M, name) CONFIG_RUN_5(M, name) M(name##6)
#define CONFIG_RUN_7(M, name) CONFIG_RUN_6(M, name) M(name##7)
#define CONFIG_RUN_8(M, name) CONFIG_RUN_7(M, name) M(name##8)
#define CONFIG_RUN_9(M, name) CONFIG_RUN_8(M, name) M(name##9)
#define CONFIG_RUN_10(M, name) CONFIG_RUN_9(M, name) M(name##10)
#define CONFIG_RUN_11(M, name) CONFIG_RUN_10(M, name) M(name##11)
#define CONFIG_RUN_12(M, name) CONFIG_RUN_11(M, name) M(name##12)
#define CONFIG_RUN_13(M, name) CONFIG_RUN_12(M, name) M(name##13)
#define CONFIG_RUN_14(M, name) CONFIG_RUN_13(M, name) M(name##14)
#define CONFIG_RUN_15(M, name) CONFIG_RUN_14(M, name) M(name##15)
#define CONFIG_RUN_16(M, name) CONFIG_RUN_15(M, name) M(name##16)
#define CONFIG_RUN_17(M, name) CONFIG_RUN_16(M, name) M(name##17)
#define CONFIG_RUN_18(M, name) CONFIG_RUN_17(M, name) M(name##18)
#define CONFIG_RUN_19(M, name) CONFIG_RUN_18(M, name) M(name##19)
#define CONFIG_RUN_20(M, name) CONFIG_RUN_19(M, name) M(name##20)

// M(x) for each x of a list of up to 64.
#define CONFIG_EACH(M, ...) CONFIG_SCAN(CONFIG_EACH_NEXT(M, __VA_ARGS__))
#define CONFIG_EACH_NEXT(M, first, ...) M(first) __VA_OPT__(CONFIG_EACH_AGAIN CONFIG_PARENS(M, __VA_ARGS__))
#define CONFIG_EACH_AGAIN() CONFIG_EACH_NEXT
#define CONFIG_PARENS ()
#define CONFIG_SCAN(...) CONFIG_SCAN3(CONFIG_SCAN3(CONFIG_SCAN3(CONFIG_SCAN3(__VA_ARGS__))))
#define CONFIG_SCAN3(...) CONFIG_SCAN2(CONFIG_SCAN2(CONFIG_SCAN2(CONFIG_SCAN2(__VA_ARGS__))))
#define CONFIG_SCAN2(...) CONFIG_SCAN1(CONFIG_SCAN1(CONFIG_SCAN1(CONFIG_SCAN1(__VA_ARGS__))))
#define CONFIG_SCAN1(...) __VA_ARGS__
