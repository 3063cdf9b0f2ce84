/*
 * Checks the outfit rules on plain ClothesSet values, without a figure. Texts are parsed and
 * printed again, DressingRules changes one slot and settles what else must go, and Scorer decides
 * whether the result counts as a whole outfit. The expected texts list items in ascending slot
 * order, because that is how an outfit prints them.
 */
#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/DressingRules.h"
#include "Classes/game/util/levels/Scorer.h"
#include "tests/support/ConfigWorld.h"

#include "config/tables/Items.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

namespace {

// Default looks, put before the items of a case and cut off again by length in itemsOf.
const std::string looks = "skin:1;makeup_type:1;hair_type:1;dress_type:1;modelchangeid:0;";

// Only the items, which is what the rules are about.
std::string itemsOf(const ClothesSet& outfit) { return outfit.print().substr(looks.size()); }

} // namespace

TEST(Outfits, KeepWhatTheirTextSays)
{
    // Every look differs from its default, so a field that was not read would show up in the
    // printed text.
    const std::string text = "skin:2;makeup_type:3;hair_type:2;dress_type:4;modelchangeid:350001;31:310004;33:330001;"
                             "34:340003;51:510002;";
    const ClothesSet outfit(text);
    EXPECT_EQ(outfit.print(), text);
    EXPECT_THAT(outfit.itemIds(), ElementsAre(310004, 330001, 340003, 510002));
    // An empty text yields the default looks and the three default pieces.
    EXPECT_EQ(ClothesSet("").print(), looks + "31:310001;32:320000;51:510001;");
}

// Texts come from posts, contests and older versions.
TEST(Outfits, SurviveBrokenTexts)
{
    // read holds the groups that survive. For a repeated slot the last one counts, text around a
    // number is ignored, and a number too large for an id becomes 0.
    const struct {
        const char *text, *read;
    } cases[] = {
        {";", ""},
        {":", ""},
        {"31", ""},
        {"31:310002", "31:310002;"},             // the last semicolon is missing
        {"31;32:320001;", "32:320001;"},         // a group without a colon
        {"31;:320001;33:330001;", "33:330001;"}, // a semicolon before the colon
        {"hat:390001;:5;0:7;39:390001;", "39:390001;"},
        {"39:390001;39:390002;", "39:390002;"},
        {"39: 390001cm;", "39:390001;"},
        {"skin:0;hair_type:;39:390001;", "39:390001;"},
        {"39:99999999999999999999999;31:310001;", "39:0;31:310001;"},
    };
    for (const auto& [text, read] : cases) {
        const ClothesSet outfit{std::string(text)};
        // Both sides pass through ClothesSet, so the defaults missing from read are filled in
        // equally.
        EXPECT_EQ(outfit.print(), ClothesSet(looks + read).print()) << text;
    }
}

// A dress or a top and a bottom, never both, and nobody stands there undressed.
TEST(DressingRules, DecideWhatGoesTogether)
{
    ConfigWorld world;
    // Pieces ending in 0009 shape the body, at the top or at the bottom. Two pieces that shape the
    // same part cannot be worn together, even from different slots.
    world.set<ModelTemplate>({{.Key = "330009", .topPath = "top/wave"},
                              {.Key = "350009", .topPath = "top/hips"},
                              {.Key = "340009", .bottomPath = "bottom/crossed"},
                              {.Key = "380009", .bottomPath = "bottom/tiptoe"},
                              {.Key = "320009", .topPath = "top/curtsey"},
                              {.Key = "510009", .topPath = "top/hands"}});
    // clashed names only pieces removed because of their shape. Dress 320001 replaces a top and a
    // bottom without reporting them, while 320009 reports 330009 and 340009. Replacing a piece in
    // its own slot is no clash either.
    const struct {
        const char* outfit;
        int itemId; // negative takes it off
        const char* result;
        std::vector<int> clashed = {};
    } cases[] = {
        {"31:310001;32:320000;", 330001, "31:310001;33:330001;34:340000;"},
        {"31:310001;32:320001;", 340001, "31:310001;33:330000;34:340001;"},
        {"31:310001;33:330001;34:340001;", 320001, "31:310001;32:320001;"},
        {"31:310001;32:320000;", 350001, "31:310001;33:330000;34:340000;35:350001;"},
        {"31:310001;32:320001;", 350001, "31:310001;32:320001;35:350001;"},
        {"31:310001;33:330001;34:340000;", -330001, "31:310001;32:320000;"},
        {"31:310001;33:330001;34:340001;", -330001, "31:310001;33:330000;34:340001;"},
        {"31:310001;33:330000;34:340000;35:350001;", -350001, "31:310001;32:320000;"},
        {"31:310002;32:320001;", -310002, "31:310001;32:320001;"},
        {"31:310001;32:320001;51:510002;", -510002, "31:310001;32:320001;51:510001;"},
        {"31:310001;32:320001;39:390001;", 390002, "31:310001;32:320001;39:390002;"},
        // Pieces that shape the same part of the body.
        {"31:310001;33:330009;34:340009;", 330001, "31:310001;33:330001;34:340009;"},
        {"31:310001;33:330009;34:340001;", 340009, "31:310001;33:330009;34:340009;"},
        {"31:310001;33:330009;34:340001;", 350009, "31:310001;33:330000;34:340001;35:350009;", {330009}},
        {"31:310001;33:330001;34:340009;", 380009, "31:310001;33:330001;34:340000;38:380009;", {340009}},
        {"31:310001;33:330009;34:340009;", 320009, "31:310001;32:320009;", {330009, 340009}},
        {"31:310001;32:320001;51:510009;", 350009, "31:310001;32:320001;35:350009;51:510001;", {510009}},
    };
    for (const auto& [text, itemId, result, clashed] : cases) {
        ClothesSet outfit(looks + text);
        // The sign is dropped to find the slot: -330001 gives 33. The id passed on is then 0,
        // which takes the piece off.
        const auto slot = static_cast<DressType>(std::abs(itemId) / 10000);
        // changeItem alters the outfit in place, so the items are compared afterwards.
        EXPECT_EQ(DressingRules::changeItem(outfit, slot, std::max(itemId, 0), true), clashed) << text << itemId;
        EXPECT_EQ(itemsOf(outfit), result) << text << itemId;
    }
}

TEST(Scorer, AcceptsWholeOutfitsOnly)
{
    // Whole means a dress, or a top with a bottom. Default pieces such as 340000 do not complete
    // an outfit, and 320000 beside a full top and bottom spoils it.
    const struct {
        const char* outfit;
        bool valid;
    } cases[] = {
        {"32:320001;", true},  {"32:320000;33:330001;34:340001;", false}, {"33:330001;34:340001;", true},
        {"33:330001;", false}, {"33:330001;34:340000;39:390001;", false}, {"39:390001;", false},
    };
    for (const auto& [outfit, valid] : cases) EXPECT_EQ(Scorer::validate(ClothesSet(looks + outfit)), valid) << outfit;
}
