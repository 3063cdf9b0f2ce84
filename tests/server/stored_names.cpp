/*
 * Compares the names under which the code stores things with the lines of stored_names.txt, in
 * both directions. The map holds a line for each owner and word. Lines of the file are matched
 * with it and struck out, and what remains is new and has to be added to the file.
 */
#include "outside/server/Player.h"
#include "outside/server/StoredNames.h"

#include <fstream>
#include <gtest/gtest.h>

using namespace outside;

namespace {

std::string line(const StoredRecord& record)
{
    std::string text = record.owner + ' ' + record.word + ':';
    for (const std::string& name : record.names) text += ' ' + name;
    return text;
}

} // namespace

// Worlds are played for months. What the file lists has been written into them, and must still be read.
TEST(StoredNames, StayAsStoredWorldsHaveThem)
{
    std::map<std::string, std::string> now;
    for (const StoredRecord& record : storedRecords()) {
        if (record.word.starts_with("test ")) continue;
        const auto [other, isFirst] = now.emplace(record.owner + ' ' + record.word, line(record));
        EXPECT_TRUE(isFirst) << "two records write over each other:\n" << other->second << '\n' << line(record);
    }
    StoredRecord player{.owner = "world", .word = "players"};
    listNames<Player>(player.names);
    now.emplace("world players", line(player));

    // The path is relative, so the test has to run in the project's root folder.
    std::ifstream file("tests/server/stored_names.txt");
    for (std::string known; std::getline(file, known);) {
        const std::string word = known.substr(0, known.find(':'));
        // A word that the code no longer has gets an empty entry here, and so fails as well.
        EXPECT_EQ(now[word], known) << "Add what is new to tests/server/stored_names.txt. Nothing in it ever changes "
                                       "or goes, or players lose what they had.";
        now.erase(word);
    }
    for (const auto& [word, names] : now) ADD_FAILURE() << "Add to tests/server/stored_names.txt:\n" << names;
}
