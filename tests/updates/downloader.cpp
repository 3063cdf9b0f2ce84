/*
 * Runs single transfers of a CurDownloader against a small HTTP server held by the fixture, and
 * checks both what it reports and what it leaves on the disk. The callbacks collect error codes,
 * the ids of finished transfers and the latest byte count, which the tests compare with the
 * contents of the folder. Asynchronous transfers are given steps of the player before their
 * results are looked at.
 */
#include "engine/data/Files.h"
#include "gxlib/updates/CurDownloader.h"
#include "outside/HttpListener.h"
#include "tests/support/Player.h"
#include "tests/updates/Disk.h"

#include <gtest/gtest.h>

namespace {

using enum CurDownloader::ErrorCode;

class SingleFiles : public testing::Test {
protected:
    SingleFiles()
    {
        engine::Files::get().createFolder(folder);
        downloader->errorCallback = [this](const CurDownloader::Error& error) { errors.push_back(error.code); };
        downloader->successCallback = [this](auto, auto, const std::string& id) { arrived += id; };
        downloader->progressCallback = [this](double, double bytes, auto, auto) { received = bytes; };
    }

    Player player;
    const std::string folder = engine::Files::get().writablePath() + "files/", content = "0123456789";
    std::atomic<bool> knowsRanges = true;
    // Only a request for exactly bytes=4- gets the partial answer, 456789 with status 206, and
    // only while knowsRanges is true. Otherwise all ten digits are sent. The url is built from
    // this member's address, so the server has to be declared before it.
    outside::HttpListener server{"files", [this](const outside::HttpRequest& request) {
                                     if (request.header("Range") != "bytes=4-" || !knowsRanges)
                                         return outside::HttpReply{.body = content};
                                     return outside::HttpReply{206, content.substr(4), {"Content-Range: bytes 4-9/10"}};
                                 }};
    const std::string url = server.address() + "/a";
    std::shared_ptr<CurDownloader> downloader = std::make_shared<CurDownloader>();
    std::vector<CurDownloader::ErrorCode> errors;
    std::string arrived;
    double received = 0;
};

} // namespace

TEST_F(SingleFiles, APlainTransferLeavesTheWholeFileOrNothing)
{
    downloader->downloadSync(url, "nowhere", "1");
    downloader->downloadSync(url, folder + "missing/a", "2");
    downloader->downloadSync("file:///etc/passwd", folder + "a", "3");
    server.addFault({.breakAfter = 4});
    downloader->downloadSync(url, folder + "a", "4");
    // This makes a folder called taken, so the fifth transfer arrives in full but can't take that
    // name. The file inside must survive.
    writeFiles(folder, {{"taken/x", ""}});
    downloader->downloadSync(url, folder + "taken", "5");
    downloader->downloadAsync(url, folder + "b", "6");
    player.step(2);
    // One code for each of the first five calls, in the order of the calls.
    EXPECT_EQ(errors, (std::vector{InvalidStoragePath, CreateFileFailed, CurlFailure, CurlFailure, CodedFailure}));
    EXPECT_EQ(arrived, "6");
    EXPECT_EQ(readFiles(folder), (Texts{{"b", content}, {"taken/x", ""}}));

    downloader->downloadAsync(url, folder + "c", "7");
    // The transfer has only just been started, so its callbacks must stay silent once their owner
    // is gone.
    downloader = nullptr;
    player.step(2);
    EXPECT_EQ(arrived, "6") << "nobody is told any more";
}

TEST_F(SingleFiles, AResumedTransferAsksForTheRestOrBeginsAgain)
{
    for (const bool ranges : {true, false}) {
        knowsRanges = ranges;
        errors.clear();
        server.addFault({.breakAfter = 4});
        // Without resuming, the a.tmp left by the first pass is overwritten, not continued.
        downloader->downLoadFileAsync(url, folder, "a", false);
        player.step(2);
        EXPECT_EQ(readFiles(folder), (Texts{{"a.tmp", "0123"}}));
        downloader->downLoadFileAsync(url, folder, "a", true);
        player.step(2);
        EXPECT_EQ(errors, std::vector{TransferFailed});
        EXPECT_EQ(readFiles(folder), (Texts{{"a.tmp", content}}));
        // Only bytes of the latest transfer count: 6 when the server continues after 0123, 10 when
        // it ignores the range and the file begins again.
        EXPECT_EQ(received, ranges ? 6 : 10);
    }
    EXPECT_EQ(arrived, "aa");
}

TEST_F(SingleFiles, TheSizeIsAskedForWithoutTheFile)
{
    EXPECT_EQ(CurDownloader::getContentSize(url), 10);
    for (const outside::Fault& fault : {outside::Fault{.status = 404}, outside::Fault{.unknownLength = true}}) {
        server.addFault(fault);
        EXPECT_EQ(CurDownloader::getContentSize(url), -1);
    }
}
