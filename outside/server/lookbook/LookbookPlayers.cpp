// The lookbook's lists of players: who follows whom, searches, and the block list.
#include "config/TextRules.h"
#include "outside/server/Feature.h"
#include "outside/server/Words.h"
#include "outside/server/lookbook/Lookbook.h"

#include <algorithm>

namespace outside {

namespace {

// Sends lists of players and lifts blocks. Each list is first collected as codes, cut to a page or
// a maximum where it has one, and then written by showPlayers as an object keyed by code. The
// sizes sent along are those of the whole list, so the client can tell how many pages there are.
constexpr int Done = 0;
constexpr std::size_t playersAPage = 6, mostFound = 30;

using Codes = std::vector<int>;

// A set runs in ascending order, so the rows keep their places between two requests as long as the
// set doesn't change.
Codes listOf(const std::set<int>& codes) { return {codes.begin(), codes.end()}; }

// Any "first" is accepted: below 0 it means the beginning, past the end it gives an empty page. Of
// 8 codes, first 6 and count 6 give the last 2.
Codes partOf(const Codes& codes, int64_t first, std::size_t count)
{
    const auto begin = codes.begin() + std::clamp<int64_t>(first, 0, std::ssize(codes));
    return {begin, begin + std::min<int64_t>(count, codes.end() - begin)};
}

// The values are bits that search() tests one by one, so 3 is 1 and 2 together.
enum Search { ById = 1, ByName = 2, ByEither = 3 };

// Never the player who asks. A phone puts a blank behind a name.
Codes search(const Call& call, int kind)
{
    const std::string wanted(text_rules::withoutBlanksAround(call.text("name")));
    Codes found;
    for (const auto& [code, player] : call.world.players) {
        // An empty search finds nobody, rather than everybody.
        if (!player.hasSave || code == call.player().code || wanted.empty()) continue;
        // A code has to match as a whole: "12" doesn't find 123. Names are left to holdsWord.
        if (((kind & ById) && std::to_string(code) == wanted) || ((kind & ByName) && holdsWord(player.name, wanted)))
            found.push_back(code);
    }
    return found;
}

int showPlayers(Call& call, const char* member, const Codes& codes)
{
    JsonObject rows;
    for (const int code : codes) {
        const Player* player = playerOf(call.world, code);
        // Codes without a player are passed over, so there can be fewer rows than codes.
        if (!player) continue;
        JsonObject row = describeInLookbook(call, *player);
        row("bl_flag", lookbookOf(call.player()).blocked.contains(code));
        rows(std::to_string(code), row);
    }
    call.reply(member, rows);
    return Done;
}

// --- following ---

// Above 0, "idx" names the last row that she has seen.
template <std::set<int> Lookbook::*List>
int getFollows(Call& call)
{
    // Has to come first, because the next line dereferences the player without a check.
    if (const int refusal = refusalAbout(call, call.number("uid"))) return refusal;
    const Lookbook& book = lookbookOf(*call.world.look(call.number("uid")));
    const int64_t index = call.number("idx");
    call.reply("ficount", book.following.size());
    call.reply("fecount", book.followers.size());
    // With "idx" 5 the page holds rows 6 to 11, counted from 0.
    return showPlayers(call, "lbplayers", partOf(listOf(book.*List), index > 0 ? index + 1 : 0, playersAPage));
}

int searchToFollow(Call& call)
{
    // Whatever isn't 1 searches by name.
    const int kind = call.number("searchtype") == ById ? ById : ByName;
    return showPlayers(call, "lbplayers", partOf(search(call, kind), 0, mostFound));
}

int getFriends(Call& call) { return showPlayers(call, "lbplayers", listOf(call.player().friends)); }

// --- blocking ---

int showPage(Call& call, const Codes& codes)
{
    // The sum is taken before the cut. Unlike in getFollows, "idx" is itself the first row to
    // show.
    call.reply("sum", codes.size());
    return showPlayers(call, "lbblplayers", partOf(codes, call.number("idx"), playersAPage));
}

int getBlocked(Call& call) { return showPage(call, listOf(lookbookOf(call.player()).blocked)); }

// A block ends following, so these two never hold a blocked player.
template <std::set<int> Lookbook::*List>
int getFollowsToBlock(Call& call)
{
    return showPage(call, listOf(lookbookOf(call.player()).*List));
}

int searchToBlock(Call& call)
{
    Codes found = search(call, ByEither);
    // Blocked players are dropped before paging, so that the sum doesn't count them.
    std::erase_if(found, [&](int code) { return lookbookOf(call.player()).blocked.contains(code); });
    return showPage(call, found);
}

int unblockPlayer(Call& call)
{
    const int code = call.number("lock_id");
    // A player who isn't blocked is passed over and the answer is still Done, so repeating the
    // request does no harm.
    if (lookbookOf(call.player()).blocked.contains(code)) unblock(call.world, call.player().code, code);
    return Done;
}

constexpr Endpoint endpoints[] = {
    {"/lbgetfollowings", "uid:i idx:i", getFollows<&Lookbook::following>},
    {"/lbgetfollowers", "uid:i idx:i", getFollows<&Lookbook::followers>},
    {"/searchusername", "name:t searchtype:i", searchToFollow},
    {"/syngamefriends", "", getFriends},
    {"/getblacklist", "idx:i", getBlocked},
    {"/searchforblacklist", "idx:i name:t", searchToBlock},
    {"/getfollowingforblacklist", "idx:i", getFollowsToBlock<&Lookbook::following>},
    {"/getfollowerforblacklist", "idx:i", getFollowsToBlock<&Lookbook::followers>},
    {"/dellbblack", "lock_id:i", unblockPlayer},
};

} // namespace

Feature lookbookPlayersFeature() { return {.endpoints = endpoints}; }

} // namespace outside
