/*
 * Feeds the JSON and property list readers input that is too deep or too long, to see that they
 * refuse it, then checks how values are looked up by name.
 */
#include "engine/data/Json.h"
#include "engine/data/PropertyList.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

std::string nested(int levels, const std::string& begin, const std::string& end)
{
    std::string text;
    for (int i = 0; i < levels; ++i) text = begin + text + end;
    return text;
}

} // namespace

// Their readers take a call for each level, and their trees much memory.
TEST(Data, OfTooManyLevelsOrBytesIsNone)
{
    const auto json = [](const std::string& blanks, int levels) {
        return Json::parse(blanks + nested(levels, R"({"Children":[)", "]}")) != nullptr;
    };
    // The key "a" keeps a list that was read from being empty, so an empty map means refusal.
    const auto list = [](const std::string& blanks, int levels) {
        return !PropertyList::parseMap(blanks + "<plist><dict><key>a</key>" + nested(levels, "<array>", "</array>") +
                                       "</dict></plist>")
                    .empty();
    };
    for (const auto& isRead : {std::function<bool(const std::string&, int)>(json), {list}}) {
        EXPECT_TRUE(isRead(std::string(5'000'000, ' '), 100));
        // Depth and size are refused separately: 10'000 levels fail without blanks, 20 million
        // blanks fail with a single level.
        EXPECT_FALSE(isRead("", 10'000));
        EXPECT_FALSE(isRead(std::string(20'000'000, ' '), 1));
    }
}

TEST(Data, IsFoundByAnyName)
{
    const auto tree = Json::parse(R"({"List":[7],"":8})");
    EXPECT_EQ(tree->getInt(""), 8);
    // Upper and lower case count as equal here: "List" is found as "list".
    EXPECT_EQ(tree->get("list").getInt(""), 7) << "elements of a list have no name";
    EXPECT_EQ(tree->find("lists"), nullptr);
}
