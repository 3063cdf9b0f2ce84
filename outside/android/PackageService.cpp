/*
 * Downloads a package into the file "unfinished", hashing it on the way, and gives it its own name
 * once the MD5 fits. fetch() reads the order and start() begins or resumes the transfer, whose end
 * comes to finish(). There the package is delivered, kept for a later resume or given up, and
 * tell_ hears of it. The Part holds file, digest and size together and is shared with the
 * transfer's worker, so it can outlive part_.
 */
#include "outside/android/PackageService.h"

// Has to stand before md5.h is included, since the namespace CryptoPP::Weak is there only with it.
#define CRYPTOPP_ENABLE_NAMESPACE_WEAK 1 // for MD5, which the release has

#include "engine/data/Files.h"
#include "engine/platform/Transfer.h"
#include "framework/crypto/ZvCryptUtils.h"
#include "outside/Json.h"

#include <cryptopp/md5.h>
#include <cstdio>
#include <curl/curl.h>
#include <mutex>
#include <utility>

namespace outside {
namespace {

enum Told { Downloaded = 4001, Progress = 4002, Failed = 4003 };
enum Failure { NoConnection = -1, Refused = -2, NotInstallable = -3 };
// 2147483648 bytes; the shift is done in 64 bits because an int can't hold the result.
constexpr int64_t LongestPackage = int64_t{2} << 30;

struct Lengths {
    std::string total, current;
    static void members(auto& lengths, auto member)
    {
        member("totalLength", lengths.total), member("currentLength", lengths.current);
    }
};

std::string withData(const auto& data)
{
    JsonObject object;
    object("data", data);
    return toJson(object);
}

} // namespace

// The transfer's worker writes. One that was stopped may still hold a piece, which must not come between the new ones.
struct PackageService::Part {
    std::mutex mutex;
    // Closed when the last holder lets go of the Part, which may be a stopped transfer.
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> file{nullptr, &std::fclose};
    // Kept running over pauses, so a resumed package needn't be read again from the disk.
    CryptoPP::Weak::MD5 digest;
    int64_t size = 0;
    int turn = 0;

    bool add(std::string_view piece, int turnOfPiece)
    {
        const std::lock_guard lock(mutex);
        // A piece from turn 1 is refused once start() has made it turn 2. Digest and size change
        // only after a complete write, so they describe what the file holds.
        if (turnOfPiece != turn || std::fwrite(piece.data(), 1, piece.size(), file.get()) != piece.size()) return false;
        digest.Update(reinterpret_cast<const unsigned char*>(piece.data()), piece.size());
        size += std::ssize(piece);
        return true;
    }
};

PackageService::PackageService(std::string folder, Tell tell)
    : folder_(std::move(folder)), unfinished_(folder_ + "unfinished"), tell_(std::move(tell))
{
}

// The transfer's callbacks hold this object's address, so it is stopped first.
PackageService::~PackageService() { pause(); }

void PackageService::fetch(const std::string& order)
{
    pause();
    // Searched from the end because the url itself may contain commas: "a,b.zip,00ff,r" gives the
    // url "a,b.zip" and the digest "00ff".
    const std::size_t reportService = order.rfind(','), digest = order.rfind(',', reportService - 1);
    if (reportService == std::string::npos || digest == std::string::npos) return giveUp(NotInstallable, "no package");
    const std::string url = order.substr(0, digest);
    // The same url goes on with its Part; another one begins a new file.
    if (std::exchange(url_, url) != url) part_ = nullptr;
    digest_ = order.substr(digest + 1, reportService - digest - 1);
    start();
}

void PackageService::start()
{
    if (!part_) {
        const engine::Files& files = engine::Files::get();
        files.createFolder(folder_);
        files.removeFile(unfinished_); // a transfer that was stopped keeps the old one to itself
        part_ = std::make_shared<Part>();
        part_->file.reset(std::fopen(unfinished_.c_str(), "wb"));
        if (!part_->file) return giveUp(NotInstallable, "can't be stored");
    }

    engine::Transfer transfer;
    // Size and turn must be taken in one go: a late piece between them would make the file longer
    // than the place the new transfer starts from.
    const std::lock_guard lock(part_->mutex);
    transfer.url = url_;
    transfer.start = part_->size;
    // The limit holds for the whole package, so a resumed transfer may bring only the rest.
    transfer.mostBytes = LongestPackage - transfer.start;
    transfer.receive = [part = part_, turn = ++part_->turn](std::string_view piece) { return part->add(piece, turn); };
    // The transfer counts from its own start: resumed at 1000 with 200 of 500 received, it is told
    // as 1200 of 1500.
    transfer.progress = [this, start = transfer.start](int64_t received, int64_t total) {
        tell_(Progress, withData(Lengths{std::to_string(start + total), std::to_string(start + received)}));
    };
    transfer.done = [this](const engine::TransferReply& reply) { finish(reply); };
    transfer_ = engine::startTransfer(std::move(transfer));
}

void PackageService::pause()
{
    if (transfer_) engine::stopTransfer(std::exchange(transfer_, 0));
}

void PackageService::finish(const engine::TransferReply& reply)
{
    // Cleared before anything else, so that a later pause() doesn't stop a transfer that has
    // ended.
    transfer_ = 0;
    // The server won't go on from the middle; without a Part start() asks for the whole package
    // again.
    if (reply.error == CURLE_RANGE_ERROR) {
        part_ = nullptr;
        return start();
    }
    if (reply.error == CURLE_WRITE_ERROR) return giveUp(NotInstallable, "can't be stored");
    if (reply.error == CURLE_FILESIZE_EXCEEDED) return giveUp(NotInstallable, "an endless package");
    if (reply.status < 0) return tellFailure(NoConnection, reply.errorText); // the next order goes on from here
    if (reply.status != 200 && reply.status != 206) return giveUp(Refused, "status " + std::to_string(reply.status));

    std::string digest(CryptoPP::Weak::MD5::DIGESTSIZE, '\0');
    // Final() gives raw bytes, hence the decoding of the expected hex digest. It also resets the
    // hash, so the Part can't be continued and is dropped on every way out from here.
    part_->digest.Final(reinterpret_cast<unsigned char*>(digest.data()));
    if (digest != ZvCryptUtils::hexDecode(digest_)) return giveUp(NotInstallable, "a damaged package");
    const std::string path = folder_ + url_.substr(url_.rfind('/') + 1);
    // Closed by hand to see the result, as buffered bytes may fail to be written only now. This
    // has to come before the file gets its final name.
    if (std::fclose(part_->file.release()) != 0 || !engine::Files::get().rename(unfinished_, path))
        return giveUp(NotInstallable, "can't be stored");
    // Dropped before telling, so that an order given from within tell_ starts a new file.
    part_ = nullptr;
    tell_(Downloaded, withData(path));
}

void PackageService::giveUp(int code, const std::string& message)
{
    part_ = nullptr;
    engine::Files::get().removeFile(unfinished_);
    tellFailure(code, message);
}

void PackageService::tellFailure(int code, const std::string& message)
{
    JsonObject failure;
    failure("code", code);
    failure("message", message);
    tell_(Failed, toJson(failure));
}

} // namespace outside
