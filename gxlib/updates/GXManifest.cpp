#include "gxlib/updates/GXManifest.h"

#include "Classes/game/util/updates/VersionManager.h"
#include "engine/core/Lookup.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "gxlib/updates/UpdateFiles.h"

#include <rapidjson/document.h>
#include <rapidjson/prettywriter.h>

using engine::Files;

namespace gxlib {
namespace {

using Element = rapidjson::Value;

// Writing a document takes a call for each level.
constexpr int MostLevels = 32;
// Every file that isn't in its place is looked for in all of them.
constexpr rapidjson::SizeType MostSearchPaths = 100;

bool isShallow(const Element& element, int levels)
{
    if (levels == 0) return false;
    const auto fits = [levels](const Element& inner) { return isShallow(inner, levels - 1); };
    if (element.IsArray()) return std::all_of(element.Begin(), element.End(), fits);
    return !element.IsObject() || std::all_of(element.MemberBegin(), element.MemberEnd(),
                                              [&](const auto& member) { return fits(member.value); });
}

std::string textOf(const Element& text) { return {text.GetString(), text.GetStringLength()}; }

// A member that is missing or of another type gives the fallback.
template <class T>
T read(const Element& object, const char* name, T fallback = {})
{
    const auto found = object.FindMember(name);
    return found != object.MemberEnd() && found->value.Is<T>() ? found->value.Get<T>() : fallback;
}

// An empty one instead of a member that is missing or of another type.
const Element& inner(const Element& object, const char* name, rapidjson::Type type = rapidjson::kObjectType)
{
    static const Element noObject(rapidjson::kObjectType), noArray(rapidjson::kArrayType);
    const auto found = object.FindMember(name);
    if (found != object.MemberEnd() && found->value.GetType() == type) return found->value;
    return type == rapidjson::kObjectType ? noObject : noArray;
}

DownloadState readState(const Element& entry, DownloadState fallback)
{
    return DownloadState{read(entry, "downloadState", static_cast<int>(fallback))};
}

ManifestAsset parseAsset(const std::string& key, const Element& entry)
{
    return {.md5 = read<std::string>(entry, "md5"),
            .path = read(entry, "path", key),
            .compressed = read<bool>(entry, "compressed"),
            .size = static_cast<float>(read<int>(entry, "size")),
            .downloadState = readState(entry, DownloadState::Untracked)};
}

ManifestInitRes parseInitRes(const std::string& name, const Element& entry)
{
    return {.name = name,
            .md5 = read<std::string>(entry, "md5"),
            .url = read<std::string>(entry, "url"),
            .localPath = read<std::string>(entry, "localPath"),
            .downloadState = readState(entry, DownloadState::Pending)};
}

bool isSafeFile(const std::string& name) { return updateFiles::isSafeName(name) && !name.ends_with('/'); }

std::string withSlash(std::string folder) { return folder.empty() || folder.ends_with('/') ? folder : folder + '/'; }

std::string remoteAddress(const char* file)
{
    const std::string& base = VersionManager::getInstance()->updateUrl;
    return base.empty() ? base : base + file;
}

// None for a text that doesn't begin with a number.
std::optional<std::array<long long, 4>> numbersOf(const std::string& version)
{
    std::array<long long, 4> n{};
    if (std::sscanf(version.c_str(), "%18lld.%18lld.%18lld.%18lld", &n[0], &n[1], &n[2], &n[3]) == 0) return {};
    return n;
}

} // namespace

int compareVersionTexts(const std::string& a, const std::string& b)
{
    const auto first = numbersOf(a), second = numbersOf(b);
    if (!first || !second) return a.compare(b);
    return (*first > *second) - (*first < *second);
}

struct GXManifest::Document {
    rapidjson::Document json;
    std::unordered_map<std::string_view, Element*> assets; // the library would walk through all of them

    // Made when it is missing.
    Element& member(Element& object, const std::string& name)
    {
        if (!object.HasMember(name))
            object.AddMember(Element(name, json.GetAllocator()), Element(), json.GetAllocator());
        return object[name];
    }
    Element& object(Element& parent, const std::string& name)
    {
        Element& found = member(parent, name);
        return found.IsObject() ? found : found.SetObject();
    }
    template <class T>
    void set(Element& object, const std::string& name, const T& value)
    {
        if (object.IsObject()) member(object, name).Set(value, json.GetAllocator());
    }
    template <class T>
    void setInAsset(const std::string& key, const std::string& name, const T& value)
    {
        if (Element* entry = engine::valueOr(assets, key)) set(*entry, name, value);
    }
};

GXManifest::GXManifest() : document_(std::make_unique<Document>()) {}
GXManifest::~GXManifest() = default;

engine::Ref<GXManifest> GXManifest::create(const std::string& path)
{
    auto manifest = engine::Ref<GXManifest>::adopt(new GXManifest);
    if (!path.empty()) manifest->parse(path);
    return manifest;
}

// --- files ---

void GXManifest::clear()
{
    model_ = {};
    document_ = std::make_unique<Document>();
}

void GXManifest::parse(const std::string& path)
{
    parseVersion(path);
    if (!isVersionLoaded() || !loadManifest()) return clear();
    rootDirectory_ = Files::relativeTo(path, "");
}

void GXManifest::parseVersion(const std::string& path)
{
    jsonUrl_ = path;
    if (!loadJson(Files::get().readText(path)) || !loadVersion()) clear();
}

void GXManifest::startWithVersion(const std::string& version)
{
    if (!loadJson('{' + engine::jsonMember("version", version) + '}') || !loadVersion()) clear();
}

bool GXManifest::loadJson(const std::string& text)
{
    clear();
    rapidjson::Document& json = document_->json;
    json.Parse<rapidjson::kParseIterativeFlag>(text);
    return !json.HasParseError() && json.IsObject() && isShallow(json, MostLevels);
}

bool GXManifest::loadVersion()
{
    const Element& root = document_->json;
    if (!root.HasMember("version") || !root["version"].IsString()) return false;
    model_.version = textOf(root["version"]);
    model_.initResVersion = read<std::string>(root, "initResVersion");
    model_.initResSize = read<int>(root, "initResSize");
    model_.isDeZipInitRes = read(root, "isDeZipInitRes", true);
    model_.apkVersion = read<std::string>(root, "apkVersion");
    model_.packageUrl = withSlash(read<std::string>(root, "packageUrl"));
    for (const auto& [name, entry] : inner(root, "initRes").GetObject()) {
        if (!entry.IsObject()) return false;
        model_.initRes.emplace(textOf(name), parseInitRes(textOf(name), entry));
    }
    for (const auto& [name, version] : inner(root, "groupVersions").GetObject()) {
        model_.groups.push_back(textOf(name));
        model_.groupVersions.emplace(textOf(name), version.IsString() ? textOf(version) : "0");
    }
    return model_.versionLoaded = true;
}

bool GXManifest::loadManifest()
{
    rapidjson::Document& root = document_->json;
    if (!inner(root, "assets").ObjectEmpty()) {
        for (auto& [name, entry] : root["assets"].GetObject()) {
            const std::string key = textOf(name);
            if (!entry.IsObject() || !isSafeFile(key)) return false;
            const auto [place, isNew] = model_.assets.emplace(key, parseAsset(key, entry));
            if (!isSafeFile(place->second.path)) return false;
            if (isNew) document_->assets[place->first] = &entry;
        }
    }
    const Element& searchPaths = inner(root, "searchPaths", rapidjson::kArrayType);
    if (searchPaths.Size() > MostSearchPaths) return false;
    for (const Element& path : searchPaths.GetArray()) {
        if (!path.IsString()) continue;
        if (!updateFiles::isSafeName(textOf(path))) return false;
        model_.searchPaths.push_back(withSlash(textOf(path)));
    }
    return model_.loaded = true;
}

bool GXManifest::saveToFile(const std::string& path) const
{
    rapidjson::StringBuffer text;
    rapidjson::PrettyWriter writer(text);
    return document_->json.Accept(writer) && Files::get().writeText({text.GetString(), text.GetSize()}, path);
}

// --- what it says ---

std::string GXManifest::getGroupVersion(const std::string& group) const
{
    return engine::valueOr(model_.groupVersions, group);
}

std::vector<std::string> GXManifest::getAssetFiles() const
{
    std::vector<std::string> keys;
    for (const auto& [key, asset] : model_.assets) keys.push_back(key);
    return keys;
}

bool GXManifest::validateAssetLocalFiles() const
{
    return std::ranges::none_of(model_.assets,
                                [](const auto& asset) { return Files::get().exactPath(asset.first).empty(); });
}

bool GXManifest::isUpdateInitRes(const std::string& name) const
{
    const ManifestInitRes* package = engine::lookUp(model_.initRes, name);
    return package && package->downloadState == DownloadState::Downloaded;
}

std::string GXManifest::getManifestFileUrl() { return remoteAddress(updateFiles::Manifest); }

std::string GXManifest::getVersionFileUrl() { return remoteAddress(updateFiles::VersionFile); }

std::vector<std::string> GXManifest::getSearchPaths() const
{
    std::vector<std::string> paths{rootDirectory_};
    for (const std::string& path : model_.searchPaths) paths.insert(paths.begin() + 1, rootDirectory_ + path);
    return paths;
}

void GXManifest::prependSearchPaths() const
{
    std::vector<std::string> paths = Files::get().searchPaths();
    // Those of a former release go.
    std::erase_if(paths, [this](const std::string& path) { return path.starts_with(rootDirectory_); });
    for (const std::string& path : getSearchPaths()) paths.insert(paths.begin(), path);
    Files::get().setSearchPaths(std::move(paths));
}

// --- against another one ---

bool GXManifest::versionGreater(const GXManifest& other, const VersionCompare& compare) const
{
    return (compare ? compare : compareVersionTexts)(getVersion(), other.getVersion()) >= 0;
}

bool GXManifest::initResVersionGreater(const GXManifest& other) const
{
    return compareVersionTexts(getInitResVersion(), other.getInitResVersion()) >= 0;
}

bool GXManifest::apkVersionGreater(const std::string& appVersion) const
{
    return compareVersionTexts(getApkVersion(), appVersion) > 0;
}

bool GXManifest::versionEquals(const GXManifest& other) const
{
    return getVersion() == other.getVersion() && getGroups() == other.getGroups() &&
           getGroupVerions() == other.getGroupVerions();
}

std::map<std::string, GXManifest::AssetDiff> GXManifest::genDiff(const GXManifest& newer) const
{
    std::map<std::string, AssetDiff> differences;
    for (const auto& [key, asset] : getAssets())
        if (!newer.getAssets().contains(key)) differences[key] = {asset, DiffKind::Deleted};
    for (const auto& [key, asset] : newer.getAssets()) {
        const ManifestAsset* own = engine::lookUp(getAssets(), key);
        if (!own || own->md5 != asset.md5) differences[key] = {asset, own ? DiffKind::Modified : DiffKind::Added};
    }
    return differences;
}

GXManifest::Packages GXManifest::getUpdateInitResList(const GXManifest& other,
                                                      const std::vector<std::string>& names) const
{
    Packages packages = other.getInitRes();
    std::erase_if(packages, [&](const auto& package) {
        return isUpdateInitRes(package.first) || (!names.empty() && std::ranges::count(names, package.first) == 0);
    });
    return packages;
}

GXManifest::Packages GXManifest::getDecompressInitResList() const
{
    Packages packages = getInitRes();
    std::erase_if(packages, [](const auto& package) { return !Files::get().exists(package.second.localPath); });
    return packages;
}

DownloadUnits GXManifest::genResumeAssetsList() const
{
    DownloadUnits units;
    for (const auto& [key, asset] : getAssets()) {
        if (asset.downloadState != DownloadState::Pending && asset.downloadState != DownloadState::Downloading)
            continue;
        units[key] = {getPackageUrl() + updateFiles::escapePath(asset.path), rootDirectory_ + asset.path, key,
                      asset.size};
    }
    return units;
}

// --- changes ---

void GXManifest::setAssetDownloadState(const std::string& key, DownloadState state)
{
    if (ManifestAsset* asset = engine::lookUp(model_.assets, key)) asset->downloadState = state;
    document_->setInAsset(key, "downloadState", static_cast<int>(state));
}

void GXManifest::setAssetMd5(const std::string& key, const std::string& md5)
{
    if (ManifestAsset* asset = engine::lookUp(model_.assets, key)) asset->md5 = md5;
    document_->setInAsset(key, "md5", md5);
}

void GXManifest::setInitResDownloadState(const std::string& name, DownloadState state)
{
    ManifestInitRes& package = model_.initRes[name];
    package.name = name;
    package.downloadState = state;
    if (!isVersionLoaded()) return;
    Element& entry = document_->object(document_->object(document_->json, "initRes"), name);
    document_->set(entry, "downloadState", static_cast<int>(state));
}

void GXManifest::setInitResVersion(const std::string& version)
{
    model_.initResVersion = version;
    document_->set(document_->json, "initResVersion", version);
}

void GXManifest::setIsDeZipInitRes(bool flag)
{
    model_.isDeZipInitRes = flag;
    document_->set(document_->json, "isDeZipInitRes", flag);
}

void GXManifest::setFileMd5(const std::string& key, const std::string& md5)
{
    model_.assets.try_emplace(key, ManifestAsset{.path = key}).first->second.md5 = md5;
}

void GXManifest::forgetDownloadStates()
{
    for (auto& [key, asset] : model_.assets) asset.downloadState = DownloadState::Untracked;
    for (auto& [name, package] : model_.initRes) {
        package.downloadState = DownloadState::Pending;
        package.localPath.clear();
    }
}

} // namespace gxlib
