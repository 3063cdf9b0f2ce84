/*
 * Flattens JSON trees into maps from path to text and compares them. The constructor spreads the
 * save once into known_. Each later check spreads what the client believes in the same way, picks
 * the matching part of known_ through nameBelow and adds a line to differences_ for each name
 * whose values differ. Nothing fails here: the lines pile up until the caller reads them.
 */
#include "tests/support/Audit.h"

#include "engine/core/Lookup.h"

namespace {

using Values = std::map<std::string, std::string>;

// The values of a list are named by themselves, so that their order doesn't count; its records by their places.
void spread(const outside::Json& json, const std::string& path, Values& values)
{
    if (json.IsObject()) {
        for (const auto& [name, member] : json.GetObject()) spread(member, path + '/' + name.GetString(), values);
    } else if (json.IsArray()) {
        // Counts only the nested entries. At "/x", [5, {"a": 1}] gives "/x/5" = "1" and "/x/0/a" =
        // "1".
        int place = 0;
        for (const outside::Json& entry : json.GetArray()) {
            if (entry.IsObject() || entry.IsArray())
                spread(entry, path + '/' + std::to_string(place++), values);
            else
                values[path + '/' + (entry.IsString() ? entry.GetString() : outside::toJson(entry))] = "1";
        }
    } else {
        // A flag becomes "1" or "0" and so equals the number. A text keeps its quotes, so "5" and
        // 5 differ.
        const std::string text = json.IsBool() ? std::to_string(json.GetBool()) : outside::toJson(json);
        if (text != "0" && text != "\"\"" && text != "null") values[path] = text;
    }
}

// What lies at a path or below it, named by the keys that the stars stand for and by the rest of its own path.
std::optional<std::string> nameBelow(std::string_view pattern, std::string_view path)
{
    std::string name;
    for (const char letter : pattern) {
        if (letter == '*') {
            const std::string_view key = path.substr(0, path.find('/'));
            name.append("/").append(key);
            path.remove_prefix(key.size());
        } else if (path.starts_with(letter)) {
            path.remove_prefix(1);
        } else {
            return std::nullopt;
        }
    }
    // The pattern has to end where a key ends, or "/camp" would also take in "/camp_status".
    if (!path.empty() && path.front() != '/') return std::nullopt;
    return name.append(path);
}

} // namespace

Audit::Audit(const outside::Json& save, int64_t now) : now_(now) { spread(save, "", known_); }

void Audit::compare(const std::string& path, const std::string& believedJson, bool keysAlone)
{
    rapidjson::Document document;
    document.Parse(believedJson);
    Values believed, known;
    spread(document, "", believed);
    for (const auto& [place, value] : known_)
        if (const auto name = nameBelow(path, place)) known[*name] = keysAlone ? "1" : value;
    if (believed == known) return;

    std::set<std::string> names;
    for (const Values* side : {&believed, &known})
        for (const auto& [name, value] : *side) names.insert(name);
    for (const std::string& name : names) {
        const std::string hers = believed.contains(name) ? believed[name] : "nothing";
        const std::string theirs = known.contains(name) ? known[name] : "nothing";
        if (hers != theirs) differences_ += path + name + ": the client has " + hers + ", the server " + theirs + '\n';
    }
}

bool Audit::says(const std::string& path, const std::string& text) const
{
    return engine::valueOr(known_, path) == outside::toJson(text);
}

void Audit::waits(const std::string& path, int64_t believedEnd)
{
    constexpr int Slack = 120; // while a copy of the game plays, the servers' clock stands still
    const int64_t known = std::max(0LL, std::atoll(engine::valueOr(known_, path).c_str()));
    // With now at 1000, a believed end of 1300 is 300 s. A save that says 200 is 100 off and
    // passes.
    const int64_t believed = std::max<int64_t>(0, believedEnd - now_);
    if (std::abs(known - believed) > Slack)
        differences_ +=
            path + ": the client waits " + std::to_string(believed) + " s, the server " + std::to_string(known) + '\n';
}
