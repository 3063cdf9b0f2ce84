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

// Their readers take a call for each level.
TEST(Data, OfTooManyLevelsIsNone)
{
    const auto json = [](int levels) { return Json::parse(nested(levels, R"({"Children":[)", "]}")) != nullptr; };
    const auto list = [](int levels) {
        return !PropertyList::parseMap("<plist><dict><key>a</key>" + nested(levels, "<array>", "</array>") +
                                       "</dict></plist>")
                    .empty();
    };
    for (const auto& isRead : {std::function<bool(int)>(json), std::function<bool(int)>(list)}) {
        EXPECT_TRUE(isRead(100));
        EXPECT_FALSE(isRead(10'000));
    }
}
