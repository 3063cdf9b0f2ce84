/*
 * Runs a function in forked copies of the test process and tells from the exit status what became
 * of each. The constructor remembers the bytes and write time of the files in the folder; `run`
 * forks, serves the copy's messages over a socket pair until that line closes, reaps it and puts
 * the files back. In the copy, `live` sets the limits and calls the function, and `atHome` sends a
 * number and blocks until `onMessage` has returned in the parent.
 */
#include "tests/support/Twins.h"

#include "engine/core/Background.h"

#include <csignal>
#include <fstream>
#include <sstream>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

// A reply that asks for all the memory there is, or for an endless loop, ends with a report of where. Freed
// memory is used again soon, since each fresh page costs a copy of the process dearly.
extern "C" const char* __asan_default_options()
{
    // `handle_abort` turns the abort() raised by the SIGPROF handler in `live` into a stack
    // report.
    return "handle_abort=1:max_allocation_size_mb=512:quarantine_size_mb=4:malloc_context_size=6:"
           "detect_stack_use_after_return=0";
}

namespace {

// The exit code 77 tells a function that returned false from one that ended otherwise, such as the
// 1 of `atHome`.
constexpr int ReturnedFalse = 77, SecondsOfWork = 20, SecondsOfWaiting = 240;

// The graphics driver's threads would be missing in a copy.
const bool drawsAlone = setenv("LP_NUM_THREADS", "0", 1) == 0 && setenv("MESA_SHADER_CACHE_DISABLE", "true", 1) == 0;

std::string contentOf(const fs::path& file) { return (std::ostringstream() << std::ifstream(file).rdbuf()).str(); }

// A thread that is at work may hold a lock, which nobody would open in the copy.
void waitUntilOthersSleep()
{
    engine::Background::waitUntilIdle();
    const auto isAwake = [](const fs::directory_entry& thread) {
        // The state follows the name in brackets, as in "12 (name) S 1". A thread that has just
        // ended gives no text, counts as awake and is gone in the next round.
        const std::string status = contentOf(thread.path() / "stat");
        return thread.path().filename() != std::to_string(gettid()) && status.find(") S ") == status.npos;
    };
    while (std::ranges::any_of(fs::directory_iterator("/proc/self/task"), isAwake)) usleep(200);
}

// Timers aren't inherited through fork, so they are set here. ITIMER_PROF counts processor time
// and catches loops; alarm counts real time and catches waiting.
[[noreturn]] void live(const std::function<bool()>& life)
{
    testing::TestEventListeners& listeners = testing::UnitTest::GetInstance()->listeners();
    listeners.Release(listeners.default_result_printer());
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    std::signal(SIGPROF, [](int) { std::abort(); });
    const itimerval work{.it_value = {.tv_sec = SecondsOfWork}};
    setitimer(ITIMER_PROF, &work, nullptr);
    alarm(SecondsOfWaiting);
    // An exception can't leave the noexcept lambda, so it ends in terminate and abort. _exit skips
    // the destructors and exit handlers inherited from the parent.
    _exit([&]() noexcept { return life(); }() ? 0 : ReturnedFalse);
}

} // namespace

Twins::Twins(fs::path folder) : folder_(std::move(folder))
{
    engine::Background::waitUntilIdle();
    for (const auto& entry : fs::recursive_directory_iterator(folder_))
        if (entry.is_regular_file()) files_[entry] = {entry.last_write_time(), contentOf(entry)};
}

std::string Twins::run(const std::function<bool()>& life)
{
    // Text still in the buffers would be inherited and could be printed twice.
    std::fflush(nullptr);
    waitUntilOthersSleep();
    int ends[2] = {-1, -1};
    if (socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends) != 0) return "there is no line to a copy";
    const pid_t twin = fork();
    if (twin == 0) {
        close(ends[0]);
        line_ = ends[1];
        live(life);
    }
    // While this process held the copy's end open, `read` would never report that the copy has
    // gone.
    close(ends[1]);
    for (int64_t number = 0; twin > 0 && read(ends[0], &number, sizeof number) == sizeof number;) {
        if (onMessage) onMessage(number);
        // The echo is what `atHome` waits for, so it must follow `onMessage`.
        if (write(ends[0], &number, sizeof number) != sizeof number) break;
    }
    close(ends[0]);
    int status = 0;
    if (twin < 0 || TEMP_FAILURE_RETRY(waitpid(twin, &status, 0)) != twin) return "no copy of the process can be made";
    restoreFiles();

    if (WIFSIGNALED(status)) return WTERMSIG(status) == SIGALRM ? "the game waits for ever" : "the game is killed";
    if (WEXITSTATUS(status) == ReturnedFalse) return "the screen takes no touches any more";
    return WEXITSTATUS(status) == 0 ? "" : "the game ends with the report above";
}

void Twins::atHome(int64_t number)
{
    if (write(line_, &number, sizeof number) != sizeof number || read(line_, &number, sizeof number) <= 0) _exit(1);
}

void Twins::restoreFiles()
{
    // Collected first, as removing files during the iteration could disturb it.
    std::vector<fs::path> added;
    for (const auto& entry : fs::recursive_directory_iterator(folder_))
        if (entry.is_regular_file() && !files_.contains(entry)) added.push_back(entry);
    for (const fs::path& file : added) fs::remove(file);

    // In place, for the databases are open.
    for (const auto& [path, file] : files_) {
        if (fs::exists(path) && fs::last_write_time(path) == file.written) continue;
        fs::create_directories(path.parent_path());
        std::ofstream(path) << file.bytes;
        // With the old time back, the next call can skip this file.
        fs::last_write_time(path, file.written);
    }
}
