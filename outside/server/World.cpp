/*
 * Gives out player codes, binds accounts, issues tokens and hands the rows of all tables to
 * whoever stores them. Players and accounts have tables of their own; the others lie in tables_
 * under their word, as text until open() reads them. load() fills the tables, and changes(),
 * keep() and undo() go through them by forEachTable().
 */
#include "outside/server/World.h"

#include "outside/server/Words.h"

namespace outside {

namespace {

// Player codes stay below 310000, so that none looks like a piece of clothing.
constexpr int highestCode = 309999;
// Beyond these numbers the oldest token is dropped, so that the lists don't grow without end.
constexpr std::size_t mostReplacedSessions = 10000, mostPreTokens = 10000;

// An address is the same however she writes it, and keeps the letters that it was first written in.
std::string accountKey(const World& world, std::string_view kind, std::string_view id)
{
    const std::string key = std::string(kind) + ' ' + std::string(id);
    // An exact match spares the walk through all accounts. Only mail is compared without regard to
    // capitals.
    if (kind != "mail" || world.accounts.look(key)) return key;
    const auto same =
        std::ranges::find_if(world.accounts, [&](const auto& account) { return isSameWord(account.first, key); });
    // The key as first stored, so that binding "ANN" after "Ann" changes the same row instead of
    // adding a second.
    return same == world.accounts.end() ? key : same->first;
}

// Nobody may guess a token: these numbers don't come from the seeded generator.
int64_t secretNumber(int64_t low, int64_t high)
{
    static thread_local std::random_device device;
    return std::uniform_int_distribution<int64_t>(low, high)(device);
}

constexpr std::string_view playersTable = "players", accountsTable = "accounts";

struct Codes {
    static constexpr auto word = "codes";
    int last = 100000;

    static void members(auto& codes, auto member) { member("last", codes.last); }
};

} // namespace

Player* World::addPlayer()
{
    // A reference into the stored state, so the search goes on from the last code given, also
    // after a restart. The first one is 100001.
    int& code = state<Codes>().last;
    do {
        // Compared before the step, so highestCode itself can still be given.
        if (code >= highestCode) return nullptr;
    } while (players.contains(++code));
    Player& player = players[code];
    player.code = code;
    return &player;
}

Player* World::findAccount(std::string_view kind, std::string_view id)
{
    const int* code = accounts.look(accountKey(*this, kind, id));
    return code ? find(*code) : nullptr;
}

void World::bindAccount(std::string_view kind, std::string_view id, int player)
{
    accounts[accountKey(*this, kind, id)] = player;
}

void World::unbindAccount(std::string_view kind, std::string_view id) { accounts.erase(accountKey(*this, kind, id)); }

std::string World::openSession(Player& player)
{
    // The former token isn't removed at once: it stays in sessions until enough later ones have
    // been replaced.
    if (player.session) replacedSessions.push_back(player.session);
    if (replacedSessions.size() > mostReplacedSessions) {
        sessions.erase(replacedSessions.front());
        replacedSessions.pop_front();
    }
    // Always fifteen digits, so never 0, which stands for no session above.
    player.session = secretNumber(100'000'000'000'000, 999'999'999'999'999);
    sessions[player.session] = player.code;
    return std::to_string(player.session);
}

int World::issuePreToken()
{
    const int token = static_cast<int>(secretNumber(1, 0x7fffffff));
    preTokens.push_back(token);
    if (preTokens.size() > mostPreTokens) preTokens.pop_front();
    return token;
}

// Redeeming removes the token, so a second try with it fails.
bool World::redeemPreToken(int token) { return std::erase(preTokens, token) > 0; }

std::optional<LevelScript> World::takeScript(int level)
{
    const auto found = scripts.find(level);
    // The queue stays when its last script is taken, so it may be there and empty.
    if (found == scripts.end() || found->second.empty()) return std::nullopt;
    LevelScript script = std::move(found->second.front());
    found->second.pop_front();
    return script;
}

void World::forEachTable(auto& world, auto visit)
{
    visit(playersTable, world.players);
    visit(accountsTable, world.accounts);
    // A table without reach is still text. Nobody can have changed it, so there is nothing to
    // list, keep or undo.
    for (auto& [word, table] : world.tables_)
        if (table.reach) visit(word, table.reach(table.rows));
}

std::vector<StoredRow> World::changes() const
{
    std::vector<StoredRow> list;
    forEachTable(*this, [&](std::string_view table, const AnyRows& rows) { rows.listChanges(table, list); });
    return list;
}

std::vector<StoredRow> World::allRows() const
{
    std::vector<StoredRow> list;
    forEachTable(*this, [&](std::string_view table, const AnyRows& rows) { rows.listAll(table, list); });
    // Adds the tables that are still text. open() empties texts when it reads them, so no row is
    // listed twice.
    for (const auto& [word, table] : tables_)
        for (const auto& [key, text] : table.texts) list.push_back({word, key, text});
    return list;
}

void World::keep()
{
    forEachTable(*this, [](std::string_view, AnyRows& rows) { rows.keep(); });
}

void World::undo()
{
    forEachTable(*this, [](std::string_view, AnyRows& rows) { rows.undo(); });
}

bool World::load(std::string_view table, std::string_view key, std::string_view text)
{
    if (table == playersTable) return players.load(key, text);
    if (table == accountsTable) return accounts.load(key, text);
    Table& shared = tables_[std::string(table)];
    // Once a table is open its texts aren't read again, so a row must go to the rows themselves.
    if (shared.reach) return shared.reach(shared.rows).load(key, text);
    // Kept unread: text of a wrong form is noticed only when open() reads the table, and fails
    // there.
    shared.texts[std::string(key)] = text;
    return true;
}

} // namespace outside
