/*
 * Checks how text is looked up, formatted, measured, cut and filtered. The Texts fixture fills a
 * small text table in which many entries read as their own number in brackets, so an expected
 * string tells which text id the code under test picked. Its tests cover lookups, phrases, times,
 * amounts and fitted labels. The Strings tests call plain string functions and load no table,
 * while the SensitiveWords test builds its own world and word file for each row.
 */
#include "config/tables/Texts.h"
#include "Classes/game/util/text/SensitiveWordHelper.h"
#include "Classes/game/util/text/StringUtils4Me.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "config/tables/Levels.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzLayer.h"
#include "tests/support/Game.h"

#include <chrono>
#include <gtest/gtest.h>

namespace {

using Map = std::map<std::string, std::string>;

// Texts for all words that the formats put together: "[1805]" and the like.
class Texts : public testing::Test {
protected:
    // gtest builds a new fixture for each test, so a test may replace the table and the next one
    // still starts from these rows.
    Texts()
    {
        // The first two rows share the para "A1" to show which one a lookup by name takes. The
        // second has no label_id, which is a different case from an id without a row.
        std::vector<TextTemplate> texts = {
            {.Key = "1", .para = "A1", .texten = "simple", .textzh = "jian", .label_id = 7},
            {.Key = "2", .para = "A1", .texten = "second"},
            {.Key = "1007", .texten = "<item_count> <item_name> for <money_count> <money_name>"},
            {.Key = "1111", .texten = "No <item>, no <item>"},
            {.Key = "7128048", .texten = "recipe <item_name> for <money_count>"},
            {.Key = "1451", .texten = "gone in <time>"}};
        // An output such as "1[1805] 0[1806]" thus names the unit texts it was made of. The
        // Chinese text is just "~", so a format that took the wrong language would lose its
        // number.
        for (const int id : {1102, 1744, 1745, 1746, 1747, 1750, 1751,   1761,   1801,   1802,
                             1803, 1804, 1805, 1806, 1811, 1954, 500527, 500528, 500534, 700052})
            texts.push_back({.Key = std::to_string(id), .texten = "[" + std::to_string(id) + "]", .textzh = "~"});
        game.table(texts);
    }

    Game game;
};

TEST_F(Texts, FollowTheLanguage)
{
    // Ids are compared as strings, not as numbers: "01" doesn't find the row "1" and gives an
    // empty text.
    EXPECT_EQ(TextHelper::translateEntryById("1"), "simple");
    EXPECT_EQ(TextHelper::translateEntryById("01"), "");
    // Letter case doesn't matter in names: "a1" finds "A1". Of the two rows with that name the
    // first wins, so the answer isn't "second".
    EXPECT_EQ(TextHelper::translateEntryByParamName("a1"), "simple");
    EXPECT_EQ(TextHelper::translateEntryByParamName("none"), "");
    EXPECT_EQ(TextHelper::getLabelIdByTextId("1"), 7);
    // Two kinds of absence differ: a row without a label id gives 0, an id without a row gives
    // 1080.
    EXPECT_EQ(TextHelper::getLabelIdByTextId("2"), 0);
    EXPECT_EQ(TextHelper::getLabelIdByTextId("3"), 1080);

    ConfigLanguageSetting::instance()->setCurLanguage(1);
    EXPECT_EQ(TextHelper::translateEntryById("1"), "jian");
    EXPECT_EQ(TextHelper::translateEntryByParamName("a1"), "jian") << "found names are forgotten with their table";
    // This lookup stays with the English text although the language is now 1.
    EXPECT_EQ(TextHelper::translateEntryParmById("1"), "simple");

    ConfigLanguageSetting::instance()->setCurLanguage(0);
    // The name "a1" was looked up before, so a result remembered from the old table would still
    // say "simple" here.
    game.table<TextTemplate>({{.Key = "1", .para = "A1", .texten = "updated"}});
    EXPECT_EQ(TextHelper::translateEntryByParamName("a1"), "updated");
}

TEST_F(Texts, PatternsAreReplacedOnceEach)
{
    // The replacement contains the pattern itself. A search that went back over what it had just
    // put in would never end. "<Num>" stays, as patterns are matched with their letter case.
    std::string text = "<num> of <num><br><Num>";
    TextHelper::replacePattern(text, "<num>", "<num><num>");
    TextHelper::replaceLineBreak(text);
    EXPECT_EQ(text, "<num><num> of <num><num>\n<Num>");

    // Each of the 4,000,000 line breaks grows to five characters, which makes 20,000,000. Moving
    // the rest of the string at each match would take time that grows with the square of the
    // length.
    text = std::string(4'000'000, '\n');
    TextHelper::replacePattern(text, "\n", "<br/>"); // at once, however long a letter is
    EXPECT_EQ(text.size(), 20'000'000u);
}

TEST_F(Texts, ParameterStringsAreCutAtSemicolons)
{
    // The first of two equal names wins, and only the first colon of a piece divides it, so an
    // address keeps its own. A name without a colon gets an empty value. The empty piece in ";;"
    // is skipped: otherwise it would take the empty name first, and ":3" could no longer set it to
    // "3".
    const std::pair<const char*, Map> cases[] = {
        {"a:1;b:2", {{"a", "1"}, {"b", "2"}}},
        {"a:1;a:2", {{"a", "1"}}},
        {"url:http://x;b:2;", {{"url", "http://x"}, {"b", "2"}}},
        {"a;b:2;;:3", {{"a", ""}, {"b", "2"}, {"", "3"}}},
        {"", {}},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(TextHelper::splitParameterString(text), expected) << text;
}

TEST_F(Texts, PhrasesNameItemsAndLevels)
{
    // The item count is written with a separator, the price without: 1500 becomes "1,500" but 2000
    // stays "2000".
    EXPECT_EQ(TextHelper::getBuyItemText(5, 1500, 10001, 2000), "1,500 item5 for 2000 item10001");
    // A count of 0 leaves its place empty, and the blank after it remains.
    EXPECT_EQ(TextHelper::getBuyItemText(5, 0, 10001, 2), " item5 for 2 item10001");
    // For this item the text 7128048 is used in place of 1007, and it has no place for the name of
    // the money.
    EXPECT_EQ(TextHelper::getBuyItemText(1320005, 1, 10001, 2), "recipe item1320005 for 2");
    EXPECT_EQ(TextHelper::getItemNotEnoughFeedback(5), "No item5, no item5");
    game.table<ChapterTemplate>({{.Key = "3", .FirstSubline = 9, .SublineNum = 3}});
    // 305 is read as chapter 3, level 5. In 10310 the chapter is 3 again, but level 10 lies beyond
    // the FirstSubline of 9 and is written with a text instead of its number. The text in brackets
    // differs as well.
    EXPECT_EQ(TextHelper::getTaskLevelText(305), "3-5([500527])");
    EXPECT_EQ(TextHelper::getTaskLevelText(10310), "3-[1811]([500528])");
}

TEST_F(Texts, RanksHaveSuffixes)
{
    // The last two digits are decisive before the last one: 21 and 121 end like 1, but 11 and 111
    // take the general suffix, as do 12 and 13. Zero and negative ranks have none.
    const std::pair<int, const char*> cases[] = {{1, "[1744]"},   {2, "[1745]"},   {3, "[1746]"},  {4, "[1747]"},
                                                 {11, "[1747]"},  {12, "[1747]"},  {13, "[1747]"}, {21, "[1744]"},
                                                 {111, "[1747]"}, {121, "[1744]"}, {0, ""},        {-1, ""}};
    for (const auto& [number, suffix] : cases) EXPECT_EQ(TextHelper::getNumberRankSuffix(number), suffix) << number;
}

TEST_F(Texts, CalendarTimesBecomeSeconds)
{
    // The numbers are read as year, month, day and hour in UTC: 2021031512 is noon of 15 March
    // 2021. The 1 March rows need a 29 February in 2000 and none in 2100. The row of 2038 lies
    // past the largest signed 32-bit number, 2147483647.
    const std::pair<int, int64_t> cases[] = {{1970010100, 0},
                                             {2000030100, 951868800},
                                             {2021031512, 1615809600},
                                             {2038012000, 2147558400},
                                             {2100030100, 4107542400}};
    for (const auto& [time, seconds] : cases) EXPECT_EQ(TextHelper::configTimeToUTCTime(time), seconds) << time;

    // The length is in hours. 9,999,999 of them are about 36 billion seconds, so the end of the
    // window needs 64-bit arithmetic.
    const auto forEver = TextHelper::configWindow(2020010100, 9'999'999);
    EXPECT_TRUE(forEver.contains(1615809600)) << "a sale of a thousand years is on";
}

TEST_F(Texts, TimesAreWrittenForPeople)
{
    constexpr int64_t time = 1615811405; // 15 March 2021, 12:30:05
    EXPECT_EQ(TextHelper::convertTimeToString(time, false, false, false), "12:30");
    EXPECT_EQ(TextHelper::convertTimeToString(time, false, true, true), "12:30:05  2021-03-15");
    EXPECT_EQ(TextHelper::convertTimeToDateString(time, false), "2021-03-15");
    // 31 days before 15 March 2021 is 12 February, whose month is written by the text 1751.
    EXPECT_EQ(TextHelper::convertTimeToCustomString(time - 31 * 86400, false), "[1751]12,2021");
    EXPECT_EQ(TextHelper::getLogStrTime(time), "2021-03-15 12:30:05");
    // The second time is the moment from which the first is looked at. If it lies before the first
    // there is no text, and under a minute has a text of its own.
    EXPECT_EQ(TextHelper::formatLookBookTime(time, time - 1), "");
    EXPECT_EQ(TextHelper::formatLookBookTime(time, time + 59), "[700052]");
    EXPECT_EQ(TextHelper::formatLookBookTime(time, time + 2 * 86400), "2[1803]");
}

// One length of time and what five formatters make of it. The rows sit on both sides of the limits
// where a unit changes, and the formatters don't agree on these limits.
struct Duration {
    int64_t seconds;
    // Hours aren't carried into days: 365 days are 8760 hours.
    const char* clock;
    // At most two neighbouring units are shown and the rest is dropped: 31536001 seconds are just
    // 365 days. A zero second unit is written after hours and minutes, but left out after whole
    // days. Zero seconds have their own text.
    const char* during;
    // Days and years begin only after their limit has been passed: 86400 is still "24H", and
    // 31536000 is "11 Mon" until one more second makes it "1Y".
    const char* age;
    // Never less than a minute, even at zero. An hour is still "60 minutes" here, and from a day
    // on the hours are written too, also when they are 0.
    const char* countDown;
    // A single unit, which changes at the limit itself: 3600 is "1 hour" here, where the countdown
    // still says "60 minutes".
    const char* expiry;
};

TEST_F(Texts, DurationsAreWrittenInTheirLargestUnits)
{
    const Duration cases[] = {
        {0, "00:00:00", "[1954]", "0 Min", "1 minute", "1 minute"},
        {59, "00:00:59", "59[1806]", "0 Min", "1 minute", "1 minute"},
        {60, "00:01:00", "1[1805] 0[1806]", "1 Min", "1 minute", "1 minute"},
        {3599, "00:59:59", "59[1805] 59[1806]", "59 Min", "59 minutes", "59 minutes"},
        {3600, "01:00:00", "1[1804] 0[1805]", "1H", "60 minutes", "1 hour"},
        {7200, "02:00:00", "2[1804] 0[1805]", "2H", "2 hours", "2 hours"},
        {86400, "24:00:00", "1[1803]", "24H", "1 day 0 hour", "1 day"},
        {90000, "25:00:00", "1[1803] 1[1804]", "1D", "1 day 1 hour", "1 day"},
        {180000, "50:00:00", "2[1803] 2[1804]", "2D", "2 day 2 hours", "2 days"},
        {2592000, "720:00:00", "30[1803]", "30D", "30 day 0 hour", "30 days"},
        {31536000, "8760:00:00", "365[1803]", "11 Mon", "365 day 0 hour", "365 days"},
        {31536001, "8760:00:01", "365[1803]", "1Y", "365 day 0 hour", "365 days"},
    };
    for (const Duration& test : cases) {
        // Five expectations share a row, so a failure has to name the seconds it belongs to.
        SCOPED_TRACE(test.seconds);
        EXPECT_EQ(TextHelper::convertTimeToHourMinuteSecondFormat(test.seconds), test.clock);
        EXPECT_EQ(TextHelper::formatDuring(test.seconds), test.during);
        EXPECT_EQ(TextHelper::convertTimeToLastPlayedString(test.seconds), test.age);
        EXPECT_EQ(TextHelper::convertTimeToContestCountDownString(test.seconds), test.countDown);
        EXPECT_EQ(TextHelper::getMailExpireDate(test.seconds), std::string("gone in ") + test.expiry);
    }
}

TEST_F(Texts, AmountsAreWrittenInThousands)
{
    // From a million on the amount is counted in thousands and cut, not rounded: 1,234,567 becomes
    // 1,234 and the text 500534.
    const std::pair<int64_t, const char*> cases[] = {{-5, "-5"},
                                                     {0, "0"},
                                                     {999, "999"},
                                                     {1000, "1,000"},
                                                     {999999, "999,999"},
                                                     {1234567, "1,234[500534]"},
                                                     {1000000, "1,000[500534]"}};
    for (const auto& [amount, text] : cases) EXPECT_EQ(TextHelper::getCurrencyDisplay(amount), text);
    // The dot separates groups here and isn't a decimal point: 1,234,567 is cut to 1234 thousands.
    EXPECT_EQ(TextHelper::formatLookBookCount(1234567), "1.234K");
    // A megabyte is 1024 * 1024 bytes, so 1572864 bytes are exactly one and a half.
    EXPECT_EQ(TextHelper::bytesToDisplaySize(1048576 + 1023), "1.00 MB");
    EXPECT_EQ(TextHelper::bytesToDisplaySize(1572864), "1.50 MB");
    // Halves go up, towards the greater number, so -2.5 becomes -2 and not -3. The second argument
    // is the power of ten to round to: -1 means tenths.
    EXPECT_EQ(TextHelper::_45(2.5, 0), 3);
    EXPECT_EQ(TextHelper::_45(-2.5, 0), -2);
    EXPECT_DOUBLE_EQ(TextHelper::_45(1.26, -1), 1.3);
}

TEST_F(Texts, ALongLineShrinksOrBecomesTwo)
{
    // The way to this row leads through the place: its user string "1" names a text, and the
    // label_id of that text is 7.
    game.table<UILabelTemplate>({{.Key = "7", .font = "any name", .fontSize = 22, .fontColor = "000000"}});
    const Ref<QzLayer> place = engine::create<QzLayer>();
    place->setUserString("1");
    // Puts a text into a place of the given size, checks that the label stays inside after its
    // scale is applied, and returns the number of lines. The width may be exceeded by one unit.
    const auto linesOf = [&](Size size, const std::string& text) {
        place->setContentSize(size);
        const Label* label = UILabelHelper::reloadLabelWithLayerTemplate(place, text);
        EXPECT_LE(label->contentSize().width * label->scaleX(), size.width + 1) << text;
        EXPECT_LE(label->contentSize().height * label->scaleY(), size.height) << text;
        return label->lineCount();
    };
    EXPECT_EQ(linesOf({150, 30}, "Raspberry Ponytail"), 1) << "there is no room for two";
    EXPECT_EQ(linesOf({150, 56}, "Buttercup Mary Janes"), 2);
    EXPECT_EQ(linesOf({150, 56}, "Plum Boots"), 1) << "it fits";
    EXPECT_EQ(linesOf({150, 56}, "Gooseberrypinafores"), 1) << "words are never cut";

    // A server may send any: to look at each blank took minutes.
    std::string epic;
    // 25,000 characters with 5,000 places to break. Measuring the text anew at each of them is
    // what the time limit below would notice.
    for (int word = 0; word < 5000; ++word) epic += "word ";
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(linesOf({150, 56}, epic), 2);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
}

TEST(Strings, ColoursCanBeNamesOrDigits)
{
    // Leading "#" signs are dropped, a fourth pair of digits changes nothing, and a short text is
    // filled up with zeros: "ff8" is read as "ff8000". The name "orange" has a green of 127, so it
    // can't be mistaken for the digits.
    const std::pair<const char*, engine::Color4> cases[] = {
        {"#ff8000", {255, 128, 0}},
        {"ff8000", {255, 128, 0}},
        {"##ff8000", {255, 128, 0}},
        {"ff800080", {255, 128, 0}},
        {"orange", {255, 127, 0}},
        {"ff8", {255, 128, 0}},
        {"", {0, 0, 0}},
    };
    for (const auto& [text, color] : cases) EXPECT_EQ(TextHelper::convertStringToColor4B(text), color) << text;
    EXPECT_EQ(TextHelper::convertStringToColor3B("ff8000"), (engine::Color3{255, 128, 0}));
    // Unlike the function above, this one takes bare digits only: a "#" or a name gives black.
    EXPECT_EQ(TextHelper::convertStringToColor3B("#ff8000"), engine::Black);
    EXPECT_EQ(TextHelper::convertStringToColor3B("White"), engine::Black);
    // Here the fourth pair is the alpha: hexadecimal 40 is 64.
    EXPECT_EQ(StringUtils4Me::getRGBAFromStr("#FF800040"), engine::Color4(255, 128, 0, 64));
    EXPECT_EQ(TextHelper::hexStrToDec("1A"), 26);
    // One wrong digit makes the whole result 0, and the valid "1" before it isn't kept.
    EXPECT_EQ(TextHelper::hexStrToDec("1g"), 0);
    // Of 17 digits the last 16 remain, as the first is shifted out of the 64 bits.
    EXPECT_EQ(TextHelper::hexStrToDec("123456789abcdef01"), 0x23456789abcdef01);
    EXPECT_EQ(TextHelper::decToHexStr(255, 4), "00ff");
}

TEST(Strings, AreCutBetweenCharacters)
{
    EXPECT_EQ(TextHelper::getUTF8StringLength("abc中文"), 5u);
    // A Chinese character counts as two here, so three letters and two characters make 7 instead
    // of 5.
    EXPECT_EQ(TextHelper::getHybridStringLength("abc中文"), 7u);
    // A stray byte counts as one character. The last byte announces two more that don't follow,
    // and the count must not run past the end to look for them.
    EXPECT_EQ(TextHelper::getUTF8StringLength("a\x80\xff\xe4"), 4u) << "broken texts end, too";
    EXPECT_EQ(TextHelper::getSubStringOfUTF8String("abc中文", 2, 2), "c中");
    // Start plus count would overflow here, so the count has to be limited to what is left.
    EXPECT_EQ(TextHelper::getSubStringOfUTF8String("abc", 1, SIZE_MAX), "bc");
    EXPECT_EQ(TextHelper::getSubStringOfUTF8String("abc", 3, 1), "");
    // The range begins in the second half of the wide character. Half a character can't be
    // returned, so only the "a" is.
    EXPECT_EQ(TextHelper::getSubStringOfHybridString("中abc", 1, 2), "a");
    EXPECT_EQ(TextHelper::getSubStringOfHybridString("中abc", 0, 3), "中a");
    EXPECT_EQ(TextHelper::getTextWithMaxLength("中文abc", 4), "中文a...");
    // A limit of 5 allows a width of 10. Twelve letters are too wide, so 7 are kept and three dots
    // added; a limit of 6 lets them through. With wide characters the fourth, which reaches past
    // 7, is kept whole. Even a limit of 0 leaves one character.
    EXPECT_EQ(TextHelper::subLongString("abcdefghijkl", 5), "abcdefg...");
    EXPECT_EQ(TextHelper::subLongString("abcdefghijkl", 6), "abcdefghijkl");
    EXPECT_EQ(TextHelper::subLongString("中中中中中中", 5), "中中中中...");
    EXPECT_EQ(TextHelper::subLongString("abc", 0), "a...");
    // Only characters of four bytes go, such as the emoji; the Chinese one has three and stays.
    EXPECT_EQ(TextHelper::remove4ByteCharInUTF8String("a😀中b"), "a中b");
}

TEST(Strings, BreakAtAPartOfTheirWidth)
{
    EXPECT_EQ(TextHelper::getStringPosByPercent("aaaa", 0.6f), 2);
    // The whole width gives 0, not the length of the string.
    EXPECT_EQ(TextHelper::getStringPosByPercent("aaaa", 1), 0);
    // 0.7 of the width falls into "world", so the break moves back to just after the blank.
    // Without a blank the word itself is cut, as the next line shows.
    EXPECT_EQ(TextHelper::getStringPosByPercentAndSpace("hello world", 0.7f), 6);
    EXPECT_EQ(TextHelper::getStringPosByPercentAndSpace("helloworld", 0.5f), 5);
    // Positions are counted in bytes: 9 lies behind three characters of three bytes each.
    EXPECT_EQ(TextHelper::getStringPosByPercentAndSpace("中中中abc", 0.6f), 9);
}

TEST(Strings, AddressesAndPasswordsAreChecked)
{
    // Dots are free before the "@". After it, two in a row or one at the end are refused.
    for (const char* good : {"a@b.c", ".a..b.@c", "a+b@c-d.e"})
        EXPECT_TRUE(TextHelper::validateEmailAddress(good)) << good;
    for (const char* bad : {"", "@b.c", "a@", "a@b..c", "a@b.", "a@b@c", "a b@c", "ab"})
        EXPECT_FALSE(TextHelper::validateEmailAddress(bad)) << bad;
    // 118 letters and "@b" make 120 characters, the longest address that is taken.
    EXPECT_TRUE(TextHelper::validateEmailAddress(std::string(118, 'a') + "@b"));
    EXPECT_FALSE(TextHelper::validateEmailAddress(std::string(119, 'a') + "@b"));
    EXPECT_EQ(TextHelper::filterEmailString("a 中b(@c.d)"), "ab@c.d");
    EXPECT_EQ(TextHelper::filterPasswordString("a \"b'中~"), "ab~");
    EXPECT_TRUE(TextHelper::stringcmpi("HairStyle1", "hairstyle1"));
    // The two signs differ by the same bit as small and capital letters do, so ignoring that bit
    // for other signs would make them equal.
    EXPECT_FALSE(TextHelper::stringcmpi("[", "{"));
}

TEST(Strings, ListsAreSplit)
{
    using Pieces = std::vector<std::string>;
    // Empty pieces at the start and in the middle are kept, but one after the last separator
    // isn't.
    EXPECT_EQ(StringUtils4Me::split("a;;b;", ";"), (Pieces{"a", "", "b"}));
    EXPECT_EQ(StringUtils4Me::split(";a", ';'), (Pieces{"", "a"}));
    // The separator is matched as a whole, so the single colon doesn't cut.
    EXPECT_EQ(StringUtils4Me::split("a::b:c", "::"), (Pieces{"a", "b:c"}));
    EXPECT_EQ(StringUtils4Me::split("", ";"), Pieces{});
    // Digits are gathered from the whole text. If the number doesn't fit into 32 bits, the
    // greatest one that does is returned.
    EXPECT_EQ(StringUtils4Me::getNumFromString("a1b2.c3"), 123u);
    EXPECT_EQ(StringUtils4Me::getNumFromString("99999999999"), 4294967295u);
    // "lg&;" stands for the opening angle bracket and "rg&;" for the closing one, so the "b"
    // before "rg&;" is the name of the tag.
    EXPECT_EQ(StringUtils4Me::csv2html("lg&;brg&;xlg&;/brg&;"), "<b>x</b>");
}

TEST(SensitiveWords, AreFoundInOneScanEach)
{
    struct Case {
        std::string words, text;
        bool has;
        std::vector<std::string> found;
    };
    // Words are divided by "@", and empty ones between or around them are ignored. A word found
    // twice is listed twice, and letter case matters.
    const std::vector<Case> cases = {{"ab@abc", "abc", true, {"ab", "abc"}},
                                     {"ab@abc", "abab", true, {"ab", "ab"}},
                                     {"@ab@@abc@", "abx", true, {"ab"}},
                                     {"ab@abcd@bc", "abce", true, {"ab", "bc"}},
                                     {"abcd@bc", "abc", false, {}},
                                     {"aab", "aaab", false, {"aab"}},
                                     {"ab", "Ab a", false, {}}};
    for (const Case& test : cases) {
        ConfigWorld world;
        world.setFile("game/SensitiveWord.txt", test.words);
        // The helper is a single shared object. It is destroyed after the new file is in place and
        // before it is asked for again, so that it doesn't answer with the words of the row
        // before.
        SensitiveWordHelper::destroyInstance();
        const auto* words = SensitiveWordHelper::getInstance();
        EXPECT_EQ(words->isHaveSensitiveWords(test.text), test.has) << test.words << " in " << test.text;
        EXPECT_EQ(words->findAllSensitiveWords(test.text), test.found) << test.words << " in " << test.text;
    }
    // The last row's words would otherwise stay for tests that run later in the same process.
    SensitiveWordHelper::destroyInstance();
}

} // namespace
