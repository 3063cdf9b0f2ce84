#pragma once

#include "engine/core/Geometry.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {
class ColorLayer;
class Label;
class Texture;
} // namespace engine
class LabelScale9Layer;

// Everything about texts that players see: their wording by text id, times and amounts as people read them, and
// cutting, measuring and checking text. Text ids are decimal numbers, given as text ("400002").
class TextHelper {
public:
    // --- The text table ---

    // The text in the language of the game, "" for an id that isn't there. With the flag off always the column for all
    // languages but Chinese.
    static std::string translateEntryById(std::string_view id, bool inCurrentLanguage = true);
    static std::string translateEntryById(int id) { return translateEntryById(std::to_string(id)); }
    // The text with words in the place of its patterns: fillIn("1151", {{"<level>", "3-5"}})
    using Words = std::vector<std::pair<std::string_view, std::string>>;
    static std::string fillIn(std::string_view id, const Words& words);
    // The label style that suits the text; 0 when the text names none.
    static int getLabelIdByTextId(std::string_view id);
    // The text whose parameter name this is ("A1", "partlimit"), small and capital letters alike.
    static std::string translateEntryByParamName(std::string_view name, bool inCurrentLanguage = true);

    // Puts the replacement in the place of every "<num>", or whatever the pattern is.
    static void replacePattern(std::string& text, std::string_view pattern, std::string_view replacement);
    // "<br>" becomes a line feed.
    static void replaceLineBreak(std::string& text) { replacePattern(text, "<br>", "\n"); }
    // "name:value;name:value". Of two pairs with one name the first counts.
    static std::map<std::string, std::string> splitParameterString(std::string_view text);

    // Nothing in the game calls these.
    static std::string translateEntryParmById(std::string_view id) { return translateEntryById(id, false); }
    static std::pair<std::string, std::string> translateEntryAll(std::string_view id)
    {
        return {translateEntryParmById(id), translateEntryParmById(id)};
    }

    // --- Phrases ---

    static std::string getBuyItemText(int itemId, int itemCount, int moneyId, int moneyAmount);
    static std::string getItemNotEnoughFeedback(int itemId);
    static std::string getItemCountText(int count);
    // "3-5(Normal)"
    static std::string getTaskLevelText(int taskId);
    // What opens the side levels of a chapter.
    static std::string getSideLevelsLockedText(int chapterId);
    // "st", "nd", "rd" or "th"
    static std::string getNumberRankSuffix(int number);

    // Nothing in the game calls these.
    static std::string getItemUpperLimitFeedback(int itemId);
    static void replaceLevelText(std::string& text, std::string_view pattern, int taskId);

    // --- Times: seconds since 1970, or a number of seconds ---

    static int64_t getUTCTime(int year, int month, int day, int hour, int minute, int second);
    // Config tables write times as YYYYMMDDHH, in UTC.
    static int64_t configTimeToUTCTime(int configTime);
    // From a config time on for so many hours, both ends included.
    struct TimeWindow {
        int64_t start = 0, end = 0;

        bool contains(int64_t time) const { return start <= time && time <= end; }
    };
    static TimeWindow configWindow(int configTime, int hours);

    // "12:30", "12:30:05", "12:30  2021-03-15"
    static std::string convertTimeToString(int64_t time, bool local, bool withSeconds, bool withDate);
    // "2021-03-15"
    static std::string convertTimeToDateString(int64_t time, bool local);
    // "March 15,2021"
    static std::string convertTimeToCustomString(int64_t time, bool local);

    // "01:02:03"; hours go on after 24
    static std::string convertTimeToHourMinuteSecondFormat(int64_t seconds);
    static std::string formatDuring2(int64_t seconds) { return convertTimeToHourMinuteSecondFormat(seconds); }
    // The two largest units: "2d 3h"
    static std::string formatDuring(int64_t seconds);
    // How long ago somebody played: "5 Min"
    static std::string convertTimeToLastPlayedString(int64_t seconds);
    // "1 day 2 hours"
    static std::string convertTimeToContestCountDownString(int64_t seconds);
    static std::string getMailExpireDate(int64_t secondsLeft);
    static std::string formatLookBookTime(int64_t postTime, int64_t now);

    // "2021-03-15 12:30:05" in UTC
    // Nothing in the game calls this.
    static std::string getLogStrTime(int64_t time);

    // --- Amounts ---

    // "1,234"; from a million on in thousands
    static std::string getCurrencyDisplay(int64_t amount);
    // "1.234"; from a million on in thousands
    static std::string formatLookBookCount(int64_t count);
    // "1.50 MB"
    static std::string bytesToDisplaySize(int64_t bytes);
    // The nearest multiple of 10 to this power; halves go up.
    static double _45(double value, int power);
    static float _45(float value, int power);

    // --- Hexadecimal numbers and colours ---

    static bool isHexStr(std::string_view text);
    static uint8_t charToHex(char digit);
    // 0 for a text that isn't hexadecimal.
    static int64_t hexStrToDec(std::string_view text);
    static std::string decToHexStr(int64_t value, int width);
    // Two digits; missing ones count as 0.
    static uint8_t colorBaseInHex(std::string_view digits);
    // A colour's name or six digits. Anything else is black.
    static engine::Color3 convertStringToColor3B(std::string_view text);
    // The same with any number of "#" before it. Never transparent.
    static engine::Color4 convertStringToColor4B(std::string_view text);

    // --- Labels (TextHelperLabels.cpp) ---

    // The font is a ".ttf" path or the name of a file in "fonts/"; one that is missing becomes a system font.
    static engine::Label* createLabel(const std::string& text, const std::string& font, float size,
                                      engine::Color4 color, engine::Vec2 anchor = {0.5f, 0.5f});
    // Wraps what is wider, and leaves what is narrower as it is.
    static void setLabelDisplayWidth(engine::Label* label, float width);
    // Wraps the text, and makes one that is too long smaller until all of it has room.
    static void wrapInto(engine::Label* label, engine::Size room);
    static void shrinkInto(engine::Label* label, engine::Size room);
    static void setLabelFontSize(engine::Label* label, float size);
    // Cuts the text with "..." so that it fits.
    static void setAndSubInputLabel(const std::string& text, engine::Label* label, float maxWidth);

    // On a picture that grows with the text; the margin lies on all sides.
    static LabelScale9Layer* textWithImageBg(const std::string& text, int style, engine::Size margin,
                                             const std::string& picture);
    static LabelScale9Layer* textWithImageBg(const std::string& text, const std::string& font, float size,
                                             engine::Color4 color, engine::Size margin, const std::string& picture);

    // For the log: how much memory a picture takes.
    static uint32_t getTextureByteSize(const engine::Texture* texture);

    // Nothing in the game calls these.
    static float getLabelWidth(const engine::Label* label);
    static void setLabelDistanceFieldEnabled(engine::Label* label, bool on);
    static std::string getTextureInfo(const std::string& name, const engine::Texture* texture);
    // For tips: "<br>" breaks the line, and lines are centred.
    static LabelScale9Layer* generateTipTextLayer(const std::string& text, const std::string& font, float size,
                                                  engine::Color4 color, const std::string& picture);
    // On a rectangle of one colour, with half the margin on the left and half on the right.
    static engine::ColorLayer* generateTextWithColorBackground(const std::string& text, const std::string& font,
                                                               float size, engine::Color4 color,
                                                               engine::Color4 background, float margin);

    // --- Length, cutting and breaking of UTF-8 texts ---

    static std::size_t getUTF8StringLength(std::string_view text);
    static std::size_t getInputTextLength(std::string_view text) { return getUTF8StringLength(text); }
    // Hybrid units: 1 for an ASCII character, 2 for any other.
    static std::size_t getHybridStringLength(std::string_view text);
    static std::string getSubStringOfUTF8String(std::string_view text, std::size_t start, std::size_t count);
    static std::string getSubStringOfHybridString(std::string_view text, std::size_t start, std::size_t count);
    // Cuts to a width in which ASCII characters count half, and appends the suffix if anything was cut.
    static std::string subLongString(std::string_view text, std::size_t maximum, std::string_view suffix = "...");
    // Line feeds and their like become blanks, for what other players wrote: nobody needs so much room.
    static std::string inOneLine(std::string text);
    // Where to break a text so that about this part of its width stays on the line; 0 when all of it does.
    static int getStringPosByPercent(std::string_view text, float part);
    // Without the characters that most fonts lack, such as emoji.
    static std::string remove4ByteCharInUTF8String(std::string_view text);

    // Nothing in the game calls these.

    // With more characters than this, one fewer and "...".
    static std::string getTextWithMaxLength(std::string_view text, int maximum);
    // The same, after a blank if possible.
    static int getStringPosByPercentAndSpace(std::string_view text, float part);

    // --- Checks ---

    static bool isAtomCharacter(char character);
    static bool isAtomString(std::string_view text);
    static bool validateEmailAddress(std::string_view text);
    // Only what can stand in an address.
    static std::string filterEmailString(std::string_view text);
    static bool isPasswordCharacter(char character);
    static std::string filterPasswordString(std::string_view text);
    static bool isIntString(std::string_view text);
    // Equal but for small and capital letters.
    static bool stringcmpi(std::string_view one, std::string_view other);
    static bool isAllSpaceString(std::string_view text);
};
