/*
 * Tests the parts of the update that need no server: comparing versions, reading and saving
 * manifests, and unpacking archives. The fixture writes each input to a temporary folder, hands
 * its path to the code and then looks at the result and at what is left in the folder. Files is
 * shared by the whole program, so the search paths are reset after each test.
 */
#include "engine/data/Files.h"
#include "gxlib/updates/GXManifest.h"
#include "gxlib/updates/UpdateFiles.h"
#include "tests/support/WritableFolder.h"
#include "tests/updates/Disk.h"

#include <filesystem>
#include <gmock/gmock.h>

using namespace gxlib;
using engine::Files, engine::Ref;
using testing::ElementsAre, testing::HasSubstr, testing::Key;

namespace {

class UpdateFiles : public testing::Test {
protected:
    ~UpdateFiles() override { Files::get().setSearchPaths({}); }

    // Each call overwrites the same file. A manifest made from it reads it at once, so two
    // manifests can be alive together, but a path returned earlier leads to the newest content.
    std::string file(const std::string& content)
    {
        writeFiles(root, {{"file", content}});
        return root + "file";
    }
    // Adds the version and the braces. The members must not be empty, as the comma before them
    // would then make the JSON invalid.
    Ref<GXManifest> manifest(const std::string& members)
    {
        return GXManifest::create(file(R"({"version":"1",)" + members + '}'));
    }

    const WritableFolder folder;
    const std::string root = folder.path();
};

} // namespace

TEST(Versions, AreComparedByTheirNumbers)
{
    // Missing parts count as zero and a fifth part is ignored. Parts are compared as numbers, so
    // 1.9 comes before 1.10, though as text it would come after. A text without numbers still has
    // a fixed place, here after 10.
    const struct {
        const char *a, *b;
        int sign;
    } cases[] = {{"1.44.102", "1.44.102.0", 0},
                 {"1.2.3.4.9", "1.2.3.4", 0},
                 {"1.9", "1.10", -1},
                 {"2", "1.99.99.99", 1},
                 {"", "0.0", 0},
                 {"beta", "10", 1}};
    // Only the sign is promised, so the result is clamped to -1, 0 or 1 before it is compared.
    for (const auto& [a, b, sign] : cases)
        EXPECT_EQ(std::clamp(compareVersionTexts(a, b), -1, 1), sign) << a << ' ' << b;
}

TEST_F(UpdateFiles, AManifestTakesDefaultsForWhatHasAnotherType)
{
    const auto read = manifest(R"("packageUrl":"http://x","groupVersions":{"g":7},"searchPaths":["a",1,"b/"],"assets":{
        "plain":{"size":12.5,"compressed":"true"}, "plain":{"md5":"second"}, "moved":{"path":"a b","size":3,"downloadState":1}})");
    const ManifestAsset& plain = read->getAssets().at("plain");
    // Of two entries with the same key the first one stands, so the digest stays empty. A size of
    // 12.5 becomes 0, the text "true" becomes false, and the missing path is taken from the key.
    EXPECT_EQ(std::tie(plain.path, plain.md5, plain.size, plain.compressed), std::tuple("plain", "", 0, false));
    EXPECT_EQ(read->getGroupVersion("g"), "0");
    const DownloadUnits units = read->genResumeAssetsList();
    ASSERT_THAT(units, ElementsAre(Key("moved")));
    // The slash after the host is added, and the space is escaped in the address but kept in the
    // path on the disk.
    EXPECT_EQ(units.at("moved").sourceUrl, "http://x/a%20b");
    EXPECT_EQ(units.at("moved").storagePath, root + "a b");

    Files::get().setSearchPaths({"former/"});
    read->prependSearchPaths();
    // The 1 is skipped and a gets its slash. The manifest's own folder comes after its search
    // paths, but before what was set earlier.
    EXPECT_THAT(Files::get().searchPaths(), ElementsAre(root + "a/", root + "b/", root, "former/"));
}

TEST_F(UpdateFiles, OnlyDigestsMakeADifference)
{
    const auto older = manifest(R"("assets":{"same":{"md5":"1","size":1},"changed":{"md5":"2"},"gone":{"md5":"3"}})");
    const auto newer = manifest(R"("assets":{"same":{"md5":"1","size":2},"changed":{"md5":"4"},"new":{"md5":"5"}})");
    std::string found;
    // The letter is picked by the number of the kind: 0 is added, 1 deleted, 2 modified. A changed
    // asset carries the new digest and a deleted one the old. The entry called same differs in
    // size alone and is not reported.
    for (const auto& [key, difference] : older->genDiff(*newer))
        found += key + ':' + difference.asset.md5 + "ADM"[static_cast<int>(difference.kind)] + ' ';
    EXPECT_EQ(found, "changed:4M gone:3D new:5A ");
}

TEST_F(UpdateFiles, ASavedManifestKeepsItsChangesAndWhatNobodyReads)
{
    const auto changed = manifest(R"("unknown":[1],"assets":{"a":{"md5":"1"},"b":{"md5":"2"}})");
    changed->setInitResDownloadState("3", DownloadState::Downloaded);
    changed->setInitResVersion("7");
    changed->setAssetDownloadState("a", DownloadState::Pending);
    // setAssetMd5 changes what will be saved, while setFileMd5 leaves the saved digest alone,
    // hence "saved2" below.
    changed->setAssetMd5("a", "saved");
    changed->setFileMd5("b", "not saved");
    ASSERT_TRUE(changed->saveToFile(root + "saved"));

    const auto saved = GXManifest::create(root + "saved");
    EXPECT_TRUE(saved->isUpdateInitRes("3"));
    EXPECT_EQ(saved->getInitResVersion(), "7");
    EXPECT_THAT(saved->genResumeAssetsList(), ElementsAre(Key("a")));
    EXPECT_EQ(saved->getAssets().at("a").md5 + saved->getAssets().at("b").md5, "saved2");
    EXPECT_THAT(Files::get().readText(root + "saved"), HasSubstr("unknown"));
}

TEST_F(UpdateFiles, ABadManifestLeavesNothingLoaded)
{
    const auto with = [](const std::string& members) { return R"({"version":"2",)" + members + '}'; };
    std::vector<std::string> texts{"",
                                   "[]",
                                   "{",
                                   R"({"version":2})",
                                   with(R"("assets":{"a":1})"),
                                   with(R"("initRes":{"1":[]})"),
                                   with(R"("deep":)" + std::string(200'000, '[') + std::string(200'000, ']'))};
    // Every name is tried as the key of an asset, as its path and as a search path. The backslash
    // and the zero are written as JSON escapes, so they only appear once the text is parsed.
    for (const std::string name :
         {"", "/etc/x", "../x", "a/../../x", "..", R"(a\\b)", R"(a\u0000b)", "@version", "project.manifest",
          "./project.manifest", "initRes.manifest", "version.manifest.tmp"}) {
        texts.push_back(with(R"("assets":{")" + name + R"(":{"path":"fine"}})"));
        texts.push_back(with(R"("assets":{"fine":{"path":")" + name + R"("}})"));
        texts.push_back(with(R"("searchPaths":[")" + name + R"("])"));
    }
    for (const std::string& text : texts) {
        // A good manifest is loaded first, so that the bad one has something to clear. Its asset
        // also shows that dots inside a name are allowed, unlike a whole part made of two dots.
        const auto read = manifest(R"("assets":{"a..b/.c":{}})");
        ASSERT_TRUE(read->isLoaded());
        read->parse(file(text));
        EXPECT_FALSE(read->isVersionLoaded() || read->isLoaded() || !read->getAssets().empty()) << text.substr(0, 80);
    }
}

TEST_F(UpdateFiles, ABadZipLeavesNothingBehind)
{
    // The entry !first sorts before the bad one and is already unpacked when the error is met, so
    // it has to be removed again.
    const auto with = [](const std::string& name) { return zipped({{"!first", "1"}, {name, "2"}}); };
    std::string wrongChecksum = zipped({{"a", "content"}}), zeroInName = with("aXb");
    // A zip holds the checksum twice, 14 bytes into the entry's own header and 16 bytes into its
    // record in the directory at the end. Both are changed alike, so they agree with each other
    // and only the content gives the error away.
    for (const std::size_t place : {std::size_t{14}, wrongChecksum.find("PK\1\2") + 16}) wrongChecksum[place] ^= 1;
    std::string tooMuch = zipped({{"a", "content"}});
    tooMuch.replace(tooMuch.find("PK\1\2") + 24, 4, 4, '\xff'); // what it says of the entry's length
    // Replaces one character with a zero wherever the name occurs. The length stays the same, so
    // the offsets in the archive remain right.
    for (std::size_t at; (at = zeroInName.find("aXb")) != std::string::npos;) zeroInName[at + 1] = 0;
    const std::pair<std::string, int> cases[] = {
        {"<html>", 2},
        {with("b").substr(0, 60), 2},
        {with("../out"), 4},
        {with(root + "x"), 4},
        {with("a\\b"), 4},
        {zeroInName, 4},
        {wrongChecksum, 9},
        {tooMuch, 4},
        {with("!first/b"), 6},
        {with(std::string(200, 'a') + '/' + std::string(200, 'b') + '/' + std::string(200, 'c')), 4},
    };
    for (const auto& [zip, error] : cases) {
        EXPECT_THAT(updateFiles::decompress(file(zip), root + "to/").error,
                    HasSubstr("DecompressError " + std::to_string(error)));
        EXPECT_THAT(readFiles(root), ElementsAre(Key("file")));
    }
    EXPECT_TRUE(updateFiles::decompress(file(zipped({})), root + "to/"));
}

TEST_F(UpdateFiles, AFullDeviceIsNoticedWhenWritingAndWhenClosing)
{
    // Ten bytes fit into a write buffer, so the error may not show before the file is closed;
    // 100,000 don't, and fail while writing. The link can only be made again in the second pass if
    // the failed unpacking has removed it.
    for (const std::size_t size : {10, 100'000}) {
        std::filesystem::create_directories(root + "to");
        std::filesystem::create_symlink("/dev/full", root + "to/a");
        EXPECT_TRUE(
            updateFiles::decompress(file(zipped({{"a", std::string(size, 'x')}})), root + "to/").isDeviceFull());
    }
}
