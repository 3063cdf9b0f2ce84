/*
 * Loads the settings from a JSON file and holds the one copy that the process uses. readSettings
 * parses the text, lets readAll fetch each member through a Reader, and gives a result only if
 * none was missed. settings() does this on its first call, unless useSettings has already filled
 * the holder that both share, inUse(). A file is taken as a whole or not at all.
 */
#include "config/Settings.h"

#include "engine/core/Log.h"

#include <cstdlib>
#include <fstream>
#include <iterator>
#include <rapidjson/document.h>
#include <rapidjson/pointer.h>

namespace {

// Reads members by their path, "/section/name", and remembers the first one that isn't there.
class Reader {
public:
    // Only a reference to the document is kept, so the document must outlive the reader.
    explicit Reader(const rapidjson::Document& root) : root_(root) {}

    void operator()(const char* path, std::string& target) { read<const char*>(path, target); }
    void operator()(const char* path, int& target) { read<int>(path, target); }
    void operator()(const char* path, bool& target) { read<bool>(path, target); }

    // Entries are appended, so the target has to start out empty. A wrong entry leaves those
    // before it in place, which does no harm because readSettings then drops the whole result.
    void operator()(const char* path, std::vector<std::string>& target)
    {
        const auto* list = rapidjson::Pointer(path).Get(root_);
        if (!list || !list->IsArray()) return miss(path);
        for (const auto& entry : list->GetArray()) {
            if (!entry.IsString()) return miss(path);
            target.emplace_back(entry.GetString());
        }
    }

    const std::string& missing() const { return missing_; }

private:
    // Stored is the type as rapidjson names it, which differs from the target's for texts: they
    // are read as const char* and copied into the string. Types must match exactly: "5" in quotes,
    // 5.0 or a number beyond 32 bits is a miss for an int. After a miss the target keeps its
    // default.
    template <class Stored, class Target>
    void read(const char* path, Target& target)
    {
        const auto* value = rapidjson::Pointer(path).Get(root_);
        if (!value || !value->Is<Stored>()) return miss(path);
        target = value->Get<Stored>();
    }

    // Reading goes on after a miss, so the path that is kept is the first in the order of readAll,
    // not in that of the file.
    void miss(const char* path)
    {
        if (missing_.empty()) missing_ = path;
    }

    const rapidjson::Document& root_;
    std::string missing_;
};

// Each row makes its member compulsory: a file that lacks it is refused entirely.
void readAll(Reader& read, Settings& to)
{
    read("/application/id", to.application.id);
    read("/application/version", to.application.version);
    read("/application/productId", to.application.productId);
    read("/application/productFamilyId", to.application.productFamilyId);
    read("/application/purchases", to.application.purchases);
    read("/application/advertising", to.application.advertising);

    read("/addresses/gameServer", to.addresses.gameServer);
    read("/addresses/upgradeServer", to.addresses.upgradeServer);
    read("/addresses/releasedServers", to.addresses.releasedServers);
    read("/addresses/contentNetwork", to.addresses.contentNetwork);
    read("/addresses/analytics", to.addresses.analytics);
    read("/addresses/regionService", to.addresses.regionService);
    read("/addresses/failureReports", to.addresses.failureReports);
    read("/addresses/website", to.addresses.website);
    read("/addresses/noticePage", to.addresses.noticePage);
    read("/addresses/privacyPolicy", to.addresses.privacyPolicy);
    read("/addresses/promotion", to.addresses.promotion);
    read("/addresses/support", to.addresses.support);
    read("/addresses/topUp", to.addresses.topUp);
    read("/addresses/storeLink", to.addresses.storeLink);
    read("/addresses/storePage", to.addresses.storePage);
    read("/addresses/feedbackMail", to.addresses.feedbackMail);

    read("/bodyCipher/aesKey", to.bodyCipher.aesKey);
    read("/bodyCipher/aesVector", to.bodyCipher.aesVector);
    read("/bodyCipher/tripleDesKey", to.bodyCipher.tripleDesKey);
    read("/bodyCipher/tripleDesVector", to.bodyCipher.tripleDesVector);
    read("/bodyCipher/scrambleEven", to.bodyCipher.scrambleEven);
    read("/bodyCipher/scrambleOdd", to.bodyCipher.scrambleOdd);

    read("/assetScramble/key", to.assetScramble.key);
    read("/assetScramble/start", to.assetScramble.start);
    read("/assetScramble/tableModulus", to.assetScramble.tableModulus);
    read("/assetScramble/maskModulus", to.assetScramble.maskModulus);
    read("/assetScramble/periodBase", to.assetScramble.periodBase);
    read("/assetScramble/periodSpan", to.assetScramble.periodSpan);

    read("/keys/localDatabase", to.keys.localDatabase);
    read("/keys/analyticsSigning", to.keys.analyticsSigning);
    read("/keys/forumKey", to.keys.forumKey);
    read("/keys/forumVector", to.keys.forumVector);
    read("/keys/purchaseTagKey", to.keys.purchaseTagKey);
    read("/keys/purchaseTagVector", to.keys.purchaseTagVector);
}

// A static inside a function is built on first use, so this also works when other static objects
// ask for settings while they are being set up.
std::optional<Settings>& inUse()
{
    static std::optional<Settings> settings;
    return settings;
}

} // namespace

const Settings& settings()
{
    // The language runs this initialiser once, even if several threads arrive together; the others
    // wait for it. Settings put in place earlier keep the file from being read.
    static const bool loaded = [] {
        if (!inUse()) inUse() = readSettings("settings.json");
        return inUse().has_value();
    }();
    if (!loaded) std::exit(EXIT_FAILURE);
    return *inUse();
}

// This assigns to the very object that settings() hands out by reference, without a lock.
void useSettings(Settings settings) { inUse() = std::move(settings); }

std::optional<Settings> readSettings(const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    // A file that can't be opened yields an empty text, which rapidjson reports as a parse error,
    // so the one check below covers both cases.
    const std::string text{std::istreambuf_iterator<char>(file), {}};

    rapidjson::Document root;
    root.Parse(text);
    if (root.HasParseError()) {
        engine::Log::print(engine::Log::Error, "settings", "%s: missing or not JSON", path.c_str());
        return std::nullopt;
    }

    Settings result;
    Reader reader(root);
    readAll(reader, result);
    if (!reader.missing().empty()) {
        engine::Log::print(engine::Log::Error, "settings", "%s: %s is missing or has another type", path.c_str(),
                           reader.missing().c_str());
        return std::nullopt;
    }
    return result;
}
