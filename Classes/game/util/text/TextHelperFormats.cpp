#include "Classes/game/util/text/TextHelper.h"

#include "config/ConfigLanguageSetting.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <ctime>

namespace {

constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour, month = 30 * day, year = 365 * day;

// Words for units: Chinese ones stand in the text table, all other languages make do with English ones.
constexpr int yearText = 1801, monthText = 1802, dayText = 1803, hourText = 1804, minuteText = 1805, secondText = 1806;

bool isChinese() { return ConfigLanguageSetting::instance()->getCurLanguage() == 1; }

std::string counted(int64_t count, int textId)
{
    return std::to_string(count) + TextHelper::translateEntryById(textId);
}

template <class... Values>
std::string print(const char* format, Values... values)
{
    char text[96];
    const int length = std::snprintf(text, sizeof(text), format, values...);
    return std::string(text, std::clamp<int>(length, 0, sizeof(text) - 1));
}

tm calendar(int64_t time, bool local)
{
    const std::time_t seconds = time;
    tm fields{};
    if (local)
        localtime_r(&seconds, &fields);
    else
        gmtime_r(&seconds, &fields);
    return fields;
}

std::string formatTime(const char* format, int64_t time, bool local)
{
    const tm fields = calendar(time, local);
    char text[64];
    return std::string(text, std::strftime(text, sizeof(text), format, &fields));
}

void expectPositive(int64_t seconds, const char* operation)
{
    if (seconds < 0) engine::Log::assertionFailed("TextHelper", operation, 0);
}

} // namespace

int64_t TextHelper::getUTCTime(int year, int month, int day, int hour, int minute, int second)
{
    using namespace std::chrono;
    const auto monthBegin = std::chrono::year(std::max(year, 1970)) / January / 1 + months(std::max(month, 1) - 1);
    const sys_days date = sys_days(monthBegin) + days(day - 1);
    return date.time_since_epoch() / seconds(1) + hour * ::hour + minute * ::minute + second;
}

int64_t TextHelper::configTimeToUTCTime(int configTime)
{
    return getUTCTime(configTime / 1000000, configTime / 10000 % 100, configTime / 100 % 100, configTime % 100, 0, 0);
}

TextHelper::TimeWindow TextHelper::configWindow(int configTime, int hours)
{
    const int64_t start = configTimeToUTCTime(configTime);
    return {start, start + hours * hour};
}

std::string TextHelper::convertTimeToString(int64_t time, bool local, bool withSeconds, bool withDate)
{
    return formatTime(withSeconds ? "%H:%M:%S" : "%H:%M", time, local) +
           (withDate ? "  " + convertTimeToDateString(time, local) : "");
}

std::string TextHelper::convertTimeToDateString(int64_t time, bool local)
{
    return formatTime("%Y-%m-%d", time, local);
}

std::string TextHelper::convertTimeToCustomString(int64_t time, bool local)
{
    constexpr int januaryText = 1750;
    return translateEntryById(januaryText + calendar(time, local).tm_mon) + formatTime("%d,%Y", time, local);
}

std::string TextHelper::getLogStrTime(int64_t time) { return formatTime("%Y-%m-%d %H:%M:%S", time, false); }

std::string TextHelper::convertTimeToHourMinuteSecondFormat(int64_t seconds)
{
    return print("%.2lld:%.2lld:%.2lld", static_cast<long long>(seconds / hour),
                 static_cast<long long>(seconds % hour / minute), static_cast<long long>(seconds % minute));
}

std::string TextHelper::formatDuring(int64_t seconds)
{
    if (seconds <= 0) return translateEntryById(1954);
    const int64_t days = seconds / day, hours = seconds % day / hour, minutes = seconds % hour / minute;
    if (days > 0) return counted(days, dayText) + (hours > 0 ? " " + counted(hours, hourText) : "");
    if (hours > 0) return counted(hours, hourText) + " " + counted(minutes, minuteText);
    if (minutes > 0) return counted(minutes, minuteText) + " " + counted(seconds % minute, secondText);
    return counted(seconds, secondText);
}

std::string TextHelper::convertTimeToLastPlayedString(int64_t seconds)
{
    expectPositive(seconds, "convertTimeToLastPlayedString");
    const auto age = [](int64_t count, int chineseUnit, const char* unit) {
        return isChinese() ? counted(count, chineseUnit) : std::to_string(count) + unit;
    };
    if (seconds < hour) return age(seconds / minute, minuteText, " Min");
    if (seconds <= day) return age(seconds / hour, hourText, "H");
    if (seconds <= month) return age(seconds / day, dayText, "D");
    // 12 months of 30 days are not a year yet.
    if (seconds <= year) return age(std::min<int64_t>(seconds / month, 11), monthText, " Mon");
    return age(seconds / year, yearText, "Y");
}

namespace {

std::string plural(int64_t count, const char* unit)
{
    return std::to_string(count) + " " + unit + (count == 1 ? "" : "s");
}

std::string minutesLeft(int64_t seconds) { return plural(std::max<int64_t>(seconds / minute, 1), "minute"); }

} // namespace

std::string TextHelper::convertTimeToContestCountDownString(int64_t seconds)
{
    expectPositive(seconds, "convertTimeToContestCountDownString");
    const int64_t days = seconds / day, hours = seconds % day / hour;
    if (isChinese()) {
        if (days > 0) return counted(days, dayText) + counted(hours, hourText);
        return seconds <= hour ? counted(seconds / minute, minuteText) : counted(hours, hourText);
    }
    if (days > 0) return std::to_string(days) + " day " + std::to_string(hours) + (hours <= 1 ? " hour" : " hours");
    return seconds <= hour ? minutesLeft(seconds) : plural(hours, "hour");
}

std::string TextHelper::getMailExpireDate(int64_t secondsLeft)
{
    expectPositive(secondsLeft, "getMailExpireDate");
    const auto left = [secondsLeft]() -> std::string {
        if (isChinese()) {
            if (secondsLeft >= day) return counted(secondsLeft / day, dayText);
            return secondsLeft <= hour ? counted(secondsLeft / minute, minuteText)
                                       : counted(secondsLeft / hour, hourText);
        }
        if (secondsLeft < hour) return minutesLeft(secondsLeft);
        return secondsLeft < day ? plural(secondsLeft / hour, "hour") : plural(secondsLeft / day, "day");
    };
    return fillIn("1451", {{"<time>", left()}});
}

std::string TextHelper::formatLookBookTime(int64_t postTime, int64_t now)
{
    const int64_t age = now - postTime;
    if (age < 0) return {};
    if (age < minute) return translateEntryById(700052);
    if (age < hour) return counted(age / minute, minuteText);
    if (age < day) return counted(age / hour, hourText);
    return age < month ? counted(age / day, dayText) : convertTimeToCustomString(postTime, true);
}

namespace {

std::string inThousands(int64_t amount, char separator, const std::string& mark)
{
    if (amount > 999'999) return inThousands(amount / 1000, separator, mark) + mark;
    if (amount < 1000) return std::to_string(amount);
    return std::to_string(amount / 1000) + separator + print("%03d", static_cast<int>(amount % 1000));
}

} // namespace

std::string TextHelper::getCurrencyDisplay(int64_t amount)
{
    expectPositive(amount, "getCurrencyDisplay");
    return inThousands(amount, ',', amount > 999'999 ? translateEntryById(500534) : "");
}

std::string TextHelper::formatLookBookCount(int64_t count) { return inThousands(count, '.', "K"); }

std::string TextHelper::bytesToDisplaySize(int64_t bytes)
{
    const int64_t kilobytes = bytes / 1024;
    return print("%.2f MB", static_cast<double>(kilobytes) / 1024);
}

double TextHelper::_45(double value, int power)
{
    return std::floor(value * std::pow(10.0, -power) + 0.5) * std::pow(10.0, power);
}

float TextHelper::_45(float value, int power)
{
    const auto scaled = static_cast<float>(value * std::pow(10.0, -power));
    return static_cast<float>(std::floor(scaled + 0.5f) * std::pow(10.0, power));
}
