/*
 * Reads the command line into an Order, lets packer::pack do the work and prints its Outcome.
 * Options may stand before, between or after the folders, which count by position. The exit status
 * is 2 for a wrong command line, 1 when there are complaints and 0 otherwise.
 */
#include "config/Settings.h"
#include "tools/packer/Packer.h"

#include <cstdio>
#include <cstring>
#include <string>

namespace {

constexpr char usage[] = R"(pack [--scramble] [--large] [--draft] [--report] [--code FOLDER] SOURCES PACKAGE CACHE
Turns the readable sources of the game into the application package.
  --scramble     scrambles tables, layouts and pictures with the key of settings.json
  --large        adds clothes until there are 20 000 items, for tests of size; server/start.json gives away 5 000
  --draft        layouts that tables name and nobody has written yet are no mistake
  --report       also lists what is open: placeholders, texts without a row, rows that nothing names
  --code FOLDER  where the report looks for rows that the client's code names
)";

} // namespace

int main(int count, char** arguments)
{
    packer::Order order;
    bool report = false;
    // Filled in this order, so the first argument that is no option names the sources, the second
    // the package, the third the cache.
    std::string* const folders[] = {&order.sources, &order.package, &order.cache};
    int found = 0;
    for (int i = 1; i < count; ++i) {
        const std::string argument = arguments[i];
        if (argument == "--scramble")
            order.scramble = true;
        else if (argument == "--large")
            order.large = true;
        else if (argument == "--draft")
            order.draft = true;
        else if (argument == "--report")
            report = true;
        else if (argument == "--code" && i + 1 < count)
            order.code = arguments[++i];
        else if (found < 3 && !argument.starts_with("--"))
            *folders[found++] = argument;
        else
            found = 4;
    }
    // An unknown option, a fourth folder or --code without a value sets found to 4, which no later
    // argument can bring back to 3.
    if (found != 3) {
        std::fputs(usage, stderr);
        return 2;
    }

    const packer::Outcome outcome = packer::pack(order);
    for (const std::string& line : outcome.complaints) std::fprintf(stderr, "%s\n", line.c_str());
    if (!outcome.complaints.empty()) return 1;
    if (report)
        for (const std::string& line : outcome.open) std::printf("%s\n", line.c_str());
    std::printf("%d files packed, %d of them new, %zu things open\n", outcome.files, outcome.written,
                outcome.open.size());
    return 0;
}
