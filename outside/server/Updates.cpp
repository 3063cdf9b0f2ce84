#include "engine/core/Log.h"
#include "outside/server/Feature.h"

namespace outside {

namespace {

enum { Done = 0 };

// Open, since downloads fail on the title too, where nobody has a token. The journal has the whole report.
int noteFailedDownload(Call& call)
{
    engine::Log::print(engine::Log::Info, "server", "a download has failed with %d", call.number("error_code"));
    return Done;
}

constexpr Endpoint endpoints[] = {
    {"/downloadfailedinfo", "error_code:i msg:t1000 ifa:t clt_vsn:i", noteFailedDownload, Endpoint::Open},
};

} // namespace

Feature updatesFeature() { return {.endpoints = endpoints}; }

} // namespace outside
