#include "outside/android/PackageService.h"

#include "engine/data/Files.h"
#include "engine/platform/Transfer.h"
#include "framework/crypto/ZvCryptUtils.h"
#include "outside/Json.h"

#include <utility>

namespace outside {
namespace {

enum Told { Downloaded = 4001, Progress = 4002, Failed = 4003 };
enum Failure { NoConnection = -1, Refused = -2, NotInstallable = -3 };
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

void PackageService::fetch(const std::string& order)
{
    pause();
    const std::size_t reportService = order.rfind(','), digest = order.rfind(',', reportService - 1);
    if (reportService == std::string::npos || digest == std::string::npos) return fail(NotInstallable, "no package");
    const std::string url = order.substr(0, digest);
    // A transfer that was stopped may still hold the former bytes.
    auto bytes = std::make_shared<Bytes>();
    if (url == url_ && bytes_) {
        const std::lock_guard lock(bytes_->mutex);
        bytes->text = bytes_->text;
    }
    url_ = url;
    digest_ = order.substr(digest + 1, reportService - digest - 1);
    bytes_ = bytes;
    start_ = bytes->text.size();

    engine::Transfer transfer;
    transfer.url = url_;
    if (start_ > 0) transfer.headers = {"Range: bytes=" + std::to_string(start_) + "-"};
    transfer.mostBytes = LongestPackage;
    transfer.receive = [bytes](std::string_view piece) {
        const std::lock_guard lock(bytes->mutex);
        bytes->text += piece;
        return true;
    };
    transfer.progress = [this](int64_t received, int64_t total) {
        const auto start = static_cast<int64_t>(start_);
        tell_(Progress, withData(Lengths{std::to_string(start + total), std::to_string(start + received)}));
    };
    transfer.done = [this](engine::TransferReply& reply) { finish(reply.status, reply.errorText); };
    transfer_ = engine::startTransfer(std::move(transfer));
}

void PackageService::pause()
{
    if (transfer_) engine::stopTransfer(std::exchange(transfer_, 0));
}

void PackageService::finish(int status, const std::string& error)
{
    transfer_ = 0;
    if (status < 0) return fail(NoConnection, error);
    std::string package = std::move(std::exchange(bytes_, nullptr)->text);
    if (status != 200 && status != 206) return fail(Refused, "status " + std::to_string(status));
    if (status == 200) package.erase(0, start_); // it came from its start, not from where it had stopped
    if (ZvCryptUtils::MD5Digest(package) != digest_) return fail(NotInstallable, "a damaged package");

    const std::string path = folder_ + url_.substr(url_.rfind('/') + 1);
    const engine::Files& files = engine::Files::get();
    if (!files.createFolder(folder_) || !files.writeBytes(package.data(), package.size(), path))
        return fail(NotInstallable, "can't be stored");
    tell_(Downloaded, withData(path));
}

void PackageService::fail(int code, const std::string& message)
{
    JsonObject failure;
    failure("code", code);
    failure("message", message);
    tell_(Failed, toJson(failure));
}

} // namespace outside
