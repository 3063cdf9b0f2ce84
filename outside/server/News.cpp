// What the client asks for from time to time, and what it reports.
#include "engine/core/Log.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"

namespace outside {

namespace {

constexpr int done = 0;

int getNotices(Call& call)
{
    call.reply("notifies", JsonObject());
    return done;
}

int getEventTotals(Call& call)
{
    call.reply("sum", 0);
    call.reply("self_sum", 0);
    return done;
}

int getLoadingScreen(Call& call)
{
    enum { ContestOutfits = 1, OwnOutfit = 2 };
    if (call.number("type") == ContestOutfits) call.reply("compe_suits", JsonObject());
    if (call.number("type") == OwnOutfit) call.reply("self_image_suits", showcase(call.player()));
    return done;
}

int takeErrorReport(Call&)
{
    engine::Log::write(engine::Log::Warning, "server", "a client reports a cipher fault");
    return done;
}

constexpr Endpoint endpoints[] = {
    {"/lbgetnotify", "num:i", getNotices},
    {"/getflowerserver", "atv_id:i", getEventTotals},
    {"/getbuyserver", "atv_id:i", getEventTotals},
    {"/getloadingres", "type:i", getLoadingScreen},
    {"/writeclog", "name:t msg:t100000 device", takeErrorReport, Endpoint::Open},
};

} // namespace

Feature newsFeature() { return {.endpoints = endpoints}; }

} // namespace outside
