#pragma once

#include "outside/Json.h"

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>

// Holds what the client believes against a save, member by member.
//
//     save.has("/summary/sign_cnt", model.days);
//     save.has("/suit_received", rewarded);                                  // a list, in any order
//     save.has("/daily_task/*/current", each(tasks, &DailyTaskInfo::progress)); // "*" stands for the keys of a map
//     save.waits("/draw_status/1/cd", draw.cdTime);                          // seconds left, against a moment
//
// Values are numbers, flags, texts and containers of them. What is 0, false or empty is the same as what isn't there.
class Audit {
public:
    Audit(const outside::Json& save, int64_t now);

    template <class T>
    void has(const std::string& path, const T& believed)
    {
        compare(path, outside::toJson(believed));
    }
    // The same keys. What stands there is a moment that each side has taken by itself.
    void hasMoments(const std::string& path, const std::set<int>& believed)
    {
        compare(path, outside::toJson(believed), true);
    }
    bool says(const std::string& path, const std::string& text) const;
    // A wait that is over is the same as none.
    void waits(const std::string& path, int64_t believedEnd);

    // Where they differ, a line for each; empty if nowhere.
    const std::string& differences() const { return differences_; }

private:
    void compare(const std::string& path, const std::string& believedJson, bool keysAlone = false);

    std::map<std::string, std::string> known_; // every single value by its path
    const int64_t now_;
    std::string differences_;
};

// One member of each record of a map, or what a function makes of it.
template <class Records, class Pick>
auto each(const Records& records, Pick pick)
{
    using Picked = std::decay_t<std::invoke_result_t<Pick, const typename Records::mapped_type&>>;
    std::map<typename Records::key_type, Picked> picked;
    for (const auto& [key, record] : records) picked.emplace(key, std::invoke(pick, record));
    return picked;
}
