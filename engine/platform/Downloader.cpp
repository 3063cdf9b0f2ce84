/*
 * Fetches files with a limited number of transfers at a time. A task waits in a queue until
 * startNext finds room, and transfer then writes what arrives to a temporary file. When the
 * transfer is done, finish frees its place, lets store move the file to its target, starts the
 * next task and reports last. The callbacks of a transfer refer to its entry in the running list,
 * so the entry must stay where it is until finish.
 */
#include "engine/platform/Downloader.h"

#include "engine/data/Files.h"

#include <cstdio>
#include <curl/curl.h>
#include <deque>
#include <list>

namespace engine {

struct Downloader::Running {
    Task task;
    std::string temporary;
    std::shared_ptr<std::FILE> file; // shared with the worker that writes
    int transfer = 0;
};

struct Downloader::State {
    Hints hints;
    std::deque<Task> waiting;
    // A list, because its entries keep their addresses while others come and go.
    std::list<Running> running;
};

Downloader::Downloader() : state_(std::make_unique<State>()) {}

Downloader::~Downloader()
{
    // The callbacks hold a plain pointer to the downloader, so transfers must not outlive it.
    for (const Running& running : state_->running) stopTransfer(running.transfer);
}

bool Downloader::init(Hints hints)
{
    state_->hints = std::move(hints);
    return true;
}

void Downloader::start(Task task)
{
    state_->waiting.push_back(std::move(task));
    startNext();
}

void Downloader::startNext()
{
    State& s = *state_;
    while (!s.waiting.empty() && static_cast<int>(s.running.size()) < s.hints.transfers) {
        Task task = std::move(s.waiting.front());
        s.waiting.pop_front();
        transfer(std::move(task));
    }
}

void Downloader::transfer(Task task)
{
    Running& running = state_->running.emplace_back(Running{.task = std::move(task)});
    const std::string& path = running.task.path;
    running.temporary = path + state_->hints.temporarySuffix;
    // "a/b/c.zip" gives "a/b/". Without a slash, npos + 1 wraps to 0 and the folder is empty.
    Files::get().createFolder(path.substr(0, path.rfind('/') + 1));
    // A transfer that was given up may write on for a moment; it keeps the old file to itself.
    Files::get().removeFile(running.temporary);
    // If the file can't be opened, it stays null: the transfer starts anyway, but receive refuses
    // its data and store can't succeed.
    if (std::FILE* file = std::fopen(running.temporary.c_str(), "wb")) running.file.reset(file, &std::fclose);

    running.transfer = startTransfer({
        .url = running.task.url,
        .connectTimeout = state_->hints.timeout,
        .silenceTimeout = state_->hints.timeout,
        .mostBytes = running.task.mostBytes,
        .receive =
            [file = running.file](std::string_view piece) {
                return file && std::fwrite(piece.data(), 1, piece.size(), file.get()) == piece.size();
            },
        .progress =
            [this, &running](int64_t received, int64_t total) {
                const Ref<Downloader> held(this);
                // A copy, since the callback may replace onProgress while it runs; the reference
                // above keeps the downloader alive if the callback drops it.
                const auto report = onProgress;
                if (report) report(running.task, received, total);
            },
        .done = [this, &running](const TransferReply& reply) { finish(running, reply); },
    });
}

int Downloader::store(const Running& transfer, const TransferReply& reply) const
{
    // Comes first, so a failed write counts as a storage error whatever the status says.
    if (reply.error == CURLE_WRITE_ERROR) return NotStored;
    if (reply.status < 0) return NoAnswer;
    if (reply.status >= 400) return Refused;
    // Brings buffered bytes to the file before it gets its final name, and shows a full disk while
    // that can still be reported.
    const bool written = transfer.file && std::fflush(transfer.file.get()) == 0;
    return written && Files::get().rename(transfer.temporary, transfer.task.path) ? 0 : NotStored;
}

void Downloader::finish(Running& transfer, const TransferReply& reply)
{
    const Ref<Downloader> held(this);
    // Moved out because the next line destroys the entry; after that the parameter may no longer
    // be used.
    const Running over = std::move(transfer);
    state_->running.remove_if([&transfer](const Running& running) { return &running == &transfer; });
    const int code = store(over, reply);
    if (code != 0) Files::get().removeFile(over.temporary);
    // Comes before the reports, so the free place is taken by a waiting task and not by one that a
    // callback adds.
    startNext();

    if (code == 0) {
        const auto report = onFinished;
        if (report) report(over.task);
        return;
    }
    const auto report = onError;
    if (!report) return;
    const char* text = code == Refused ? "The server refuses the file" : "The file can't be stored";
    // A 404 arrives as code Refused with 404 as the inner code.
    report(over.task, code, code == Refused ? reply.status : reply.error, code == NoAnswer ? reply.errorText : text);
}

} // namespace engine
