/*
 * Runs downloads against a local server, with a clock moved by hand, and checks what reaches the
 * disk and the callbacks. The id of a download is also its path on the server, so it chooses the
 * answer: whole, cut short, missing or silent. The callbacks add lines to a shared list of notes,
 * which the tests compare after letting frames pass.
 */
#include "engine/platform/Downloader.h"

#include "engine/data/Files.h"

#include "Frames.h"
#include "LocalServer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <unistd.h>

using namespace engine;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

class Downloads : public testing::Test {
protected:
    Downloads()
    {
        Clock::useManual();
        Background::setHeld([this] { return server.held(); });
        make({.transfers = 2, .timeout = 40});
    }
    ~Downloads() override
    {
        // The downloader's callbacks and the predicate both point into this fixture, so they are
        // dropped here, before the members they use are destroyed.
        downloader = nullptr;
        Background::setHeld({});
        Clock::useMachine();
        std::filesystem::remove_all(folder);
    }
    void make(const Downloader::Hints& hints)
    {
        downloader = create<Downloader>(hints);
        downloader->onFinished = [this](const Downloader::Task& task) {
            // Reading the file inside the callback shows that it is already in place when
            // onFinished is called.
            notes.push_back(task.id + " " + Files::get().readText(task.path));
        };
        downloader->onProgress = [this](const Downloader::Task& task, int64_t received, int64_t total) {
            if (task.id == "fresh") progress = std::to_string(received) + "/" + std::to_string(total);
        };
        downloader->onError = [this](const Downloader::Task& task, int code, int inner, const std::string& text) {
            notes.push_back(task.id + " failed " + std::to_string(code) + " " + std::to_string(inner));
            EXPECT_FALSE(text.empty());
        };
    }
    void start(const std::string& id, const std::string& file)
    {
        downloader->start({id, server.url("/" + id), folder + file});
    }
    static std::string answer(const std::string& request)
    {
        if (request.starts_with("GET /missing")) return LocalServer::reply(404, "a page that says so");
        if (request.starts_with("GET /silent")) return LocalServer::Silence;
        // Nine bytes are promised and four are sent before the connection closes, so the body ends
        // too early.
        if (request.starts_with("GET /half"))
            return "HTTP/1.1 200 OK\r\nContent-Length: 9\r\nConnection: close\r\n\r\nhalf";
        return LocalServer::reply(200, "new");
    }
    std::vector<std::string> files() const
    {
        std::vector<std::string> names;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file()) names.push_back(entry.path().filename());
        return names;
    }

    // The process number keeps test runs at the same time out of each other's folder.
    const std::string folder = testing::TempDir() + "downloads-" + std::to_string(getpid()) + "/";
    LocalServer server{&Downloads::answer};
    Ref<Downloader> downloader;
    std::vector<std::string> notes;
    std::string progress;
};

} // namespace

TEST_F(Downloads, ReplaceTheirTargetWhenTheyAreWhole)
{
    Files::get().createFolder(folder);
    Files::get().writeText("old", folder + "half.txt");
    Files::get().writeText("old", folder + "fresh.txt");
    // "deeper" goes into a/b/, which the test doesn't create, so the downloader has to make the
    // folders itself.
    for (const char* id : {"fresh", "half", "missing", "deeper"})
        start(id, std::string(id == std::string("deeper") ? "a/b/" : "") + id + ".txt");
    EXPECT_TRUE(notes.empty());
    frames(3);
    EXPECT_THAT(notes, UnorderedElementsAre("fresh new", "deeper new", "half failed 1 18", "missing failed 2 404"));
    EXPECT_EQ(progress, "3/3");
    EXPECT_EQ(Files::get().readText(folder + "half.txt"), "old");
    EXPECT_THAT(files(), UnorderedElementsAre("fresh.txt", "half.txt", "deeper.txt")) << "nothing temporary is left";

    notes.clear();
    // A file can't take the place of a folder that has something in it, so this download fails
    // although the server answers.
    Files::get().createFolder(folder + "taken/in");
    start("blocked", "taken");
    frames(1);
    EXPECT_THAT(notes, ElementsAre("blocked failed 3 0"));
}

TEST_F(Downloads, EndWhenNothingMoves)
{
    start("silent", "a");
    while (!server.held()) frames(1, 0);
    // The limit is 40: after 39 nothing may be noted yet, and two more pass it.
    frames(39, 1);
    EXPECT_TRUE(notes.empty());
    frames(2, 1);
    EXPECT_THAT(notes, ElementsAre("silent failed 1 28"));
}

TEST_F(Downloads, TellNobodyAfterTheDownloaderHasGone)
{
    start("fresh", "a");
    start("silent", "b");
    start("fresh", "c");
    // Once the pool has let go, the member holds the last reference, and setting it to null ends
    // the downloader with its transfers under way.
    ReleasePool::drain();
    downloader = nullptr;
    frames(3);
    EXPECT_TRUE(notes.empty());

    // Its last reference may go inside a callback, too.
    make({});
    // The note is taken first, because the lambda may die with the downloader that owns it. Two
    // downloads are started, but only one may be told.
    downloader->onFinished = [this](const Downloader::Task& task) {
        notes.push_back(task.id);
        downloader = nullptr;
    };
    ReleasePool::drain();
    start("fresh", "d");
    start("fresh", "e");
    frames(3);
    EXPECT_THAT(notes, ElementsAre("fresh"));
}
