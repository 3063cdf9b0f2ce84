// What the client asks for from time to time, and what it reports. Friends, mails and events have no entries yet.
#include "engine/Log.h"
#include "outside/server/Endpoint.h"
#include "outside/server/Rules.h"

namespace outside {

namespace {

constexpr int done = 0;

// An answer that is one empty list.
template <const char* Name>
int nothingNew(Call& call)
{
    call.reply(Name, JsonObject());
    return done;
}

constexpr char mails[] = "mailList", friends[] = "flist", friendsLevels[] = "fstages", notes[] = "notifies";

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

int importFriends(Call&) { return done; }

int takeErrorReport(Call&)
{
    engine::Log::write(engine::Log::Warning, "server", "a client reports a cipher fault");
    return done;
}

constexpr Endpoint endpoints[] = {
    {"/maillist", "lastnotifyid:i lastmailid:i lastgameid:i lastfmid:i lastcomid:i lastrankid:i lastspontid:i",
     nothingNew<mails>},
    {"/flist", "type:i", nothingNew<friends>},
    {"/getfinvites", "", nothingNew<friends>},
    {"/getfstages", "chapter:i", nothingNew<friendsLevels>},
    {"/lbgetnotify", "num:i", nothingNew<notes>},
    {"/getflowerserver", "atv_id:i", getEventTotals},
    {"/getbuyserver", "atv_id:i", getEventTotals},
    {"/getloadingres", "type:i", getLoadingScreen},
    {"/importfbf", "fccode:t ffbids:[]", importFriends},
    {"/writeclog", "name:t msg:t device", takeErrorReport, Endpoint::Open},
};

} // namespace

std::span<const Endpoint> newsEndpoints() { return endpoints; }

} // namespace outside
