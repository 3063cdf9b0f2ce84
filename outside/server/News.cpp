// What the client asks for from time to time, and what it reports.
#include "engine/core/Log.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"

namespace outside {

namespace {

constexpr int done = 0;

// content/server/news.json
struct Bulletin {
    // Ten digits still fit an int, which ends at 2147483647.
    int date = 0; // as in the tables: 2030010712
    std::string text;

    static void members(auto& bulletin, auto member) { member("date", bulletin.date), member("text", bulletin.text); }
};

// Without a text the reply gets no members, and the code 1 alone tells the client that there is
// nothing to show.
int getBulletin(Call& call)
{
    constexpr int noNews = 1;
    const Bulletin& bulletin = call.content.get<Bulletin>("news.json");
    if (bulletin.text.empty()) return noNews;
    call.reply("ntime", secondsOf(bulletin.date));
    call.reply("msg", bulletin.text);
    return done;
}

// Any other type gets neither member, and that is no error.
int getLoadingScreen(Call& call)
{
    enum { ContestOutfits = 1, OwnOutfit = 2 };
    if (call.number("type") == ContestOutfits) call.reply("compe_suits", JsonObject());
    if (call.number("type") == OwnOutfit) call.reply("self_image_suits", showcase(call.player()));
    return done;
}

// The log gets a fixed line; nothing that the client wrote goes into it.
int takeErrorReport(Call&)
{
    engine::Log::write(engine::Log::Warning, "server", "a client reports a cipher fault");
    return done;
}

// Only getLoadingScreen needs call.player(), and it is the one that isn't Open.
constexpr Endpoint endpoints[] = {
    {"/getloadingres", "type:i", getLoadingScreen},
    {"/getnotice", "channel:t", getBulletin, Endpoint::Open},
    {"/writeclog", "name:t msg:t100000 device", takeErrorReport, Endpoint::Open},
};

} // namespace

Feature newsFeature() { return {.endpoints = endpoints}; }

} // namespace outside
