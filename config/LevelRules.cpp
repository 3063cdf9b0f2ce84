/*
 * Works out one level number: with FirstSubline 1 and SublineNum 9, min(311, 309) gives 309.
 */
#include "config/LevelRules.h"

#include "config/tables/Levels.h"

#include <algorithm>

int level_rules::opensAdvancedChapters()
{
    constexpr int usual = 311;
    const ChapterTemplate* third = ChapterTemplate::find(usual / 100);
    return third ? std::min(usual, third->id() * 100 + third->FirstSubline + third->SublineNum - 1) : usual;
}
