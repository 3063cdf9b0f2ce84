#include "outside/server/World.h"

#include "engine/core/Lookup.h"

namespace outside {

namespace {

// Player codes stay below 310000, so that none looks like a piece of clothing.
constexpr int highestCode = 309999;
constexpr std::size_t mostReplacedSessions = 10000, mostPreTokens = 10000;

std::string accountKey(std::string_view kind, std::string_view id) { return std::string(kind) + ' ' + std::string(id); }

// Nobody may guess a token: these numbers don't come from the seeded generator.
int64_t secretNumber(int64_t low, int64_t high)
{
    static thread_local std::random_device device;
    return std::uniform_int_distribution<int64_t>(low, high)(device);
}

} // namespace

Player* World::addPlayer()
{
    if (lastCode >= highestCode) return nullptr;
    Player& player = players[++lastCode];
    player.code = lastCode;
    return &player;
}

Player* World::find(int code) { return engine::lookUp(players, code); }

Player* World::findAccount(std::string_view kind, std::string_view id)
{
    return find(engine::valueOr(accounts, accountKey(kind, id)));
}

void World::bindAccount(std::string_view kind, std::string_view id, int player)
{
    accounts[accountKey(kind, id)] = player;
}

void World::unbindAccount(std::string_view kind, std::string_view id) { accounts.erase(accountKey(kind, id)); }

std::string World::openSession(Player& player)
{
    if (const auto former = sessions.find(player.session); former != sessions.end()) {
        former->second.replaced = true;
        replacedSessions.push_back(player.session);
    }
    if (replacedSessions.size() > mostReplacedSessions) {
        sessions.erase(replacedSessions.front());
        replacedSessions.pop_front();
    }
    player.session = secretNumber(100'000'000'000'000, 999'999'999'999'999);
    sessions[player.session] = {.player = player.code};
    return std::to_string(player.session);
}

int World::issuePreToken()
{
    const int token = static_cast<int>(secretNumber(1, 0x7fffffff));
    preTokens.push_back(token);
    if (preTokens.size() > mostPreTokens) preTokens.pop_front();
    return token;
}

bool World::redeemPreToken(int token) { return std::erase(preTokens, token) > 0; }

std::optional<LevelScript> World::takeScript(int level)
{
    const auto found = scripts.find(level);
    if (found == scripts.end() || found->second.empty()) return std::nullopt;
    LevelScript script = std::move(found->second.front());
    found->second.pop_front();
    return script;
}

} // namespace outside
