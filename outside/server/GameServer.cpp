#include "outside/server/GameServer.h"

#include "config/Settings.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "outside/Journal.h"
#include "outside/server/Progress.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <ranges>
#include <rapidjson/pointer.h>

namespace outside {

namespace {

enum ReplyCode {
    PreTokenRefused = 18,
    SessionExpired = 203,
    LoggedInElsewhere = 409,
    UnknownPath = 9001,
    UnreadableRequest = 9002,
};

constexpr std::size_t mostKeptReplies = 16;

void complain(std::string_view path, const std::string& what)
{
    std::string shown(path.substr(0, 64));
    std::ranges::replace_if(
        shown, [](unsigned char letter) { return !std::isgraph(letter); }, '?');
    engine::Log::write(engine::Log::Warning, "server", shown + ": " + what);
}

bool isOfKind(const Json& value, std::string_view kind)
{
    if (kind == "i") return value.IsNumber();
    if (kind == "t") return value.IsString();
    if (kind == "[]") return value.IsArray();
    return value.IsObject();
}

std::string replyText(int rt, std::string_view members = {})
{
    return "{\"data\":{\"rt\":" + std::to_string(rt) + (members.empty() ? "" : ",") + std::string(members) + "}}";
}

std::string refusal(std::string_view path, const std::string& reason, int code)
{
    complain(path, reason);
    return replyText(code);
}

std::string without(const std::string& reply, const std::string& member)
{
    rapidjson::Document document;
    document.Parse(reply);
    rapidjson::Pointer(member).Erase(document);
    return toJson(document);
}

char firstLetter(std::string_view text) { return text.empty() ? 'N' : text[0]; }

// The cipher in which the client wants its reply.
char wishedLetter(const Json& envelope, const HttpRequest& request)
{
    if (envelope.IsObject()) {
        const auto wish = envelope.FindMember("response-auth");
        if (wish != envelope.MemberEnd() && wish->value.IsString() && wish->value.GetStringLength() == 1)
            return wish->value.GetString()[0];
    }
    return firstLetter(request.header("Auth"));
}

World startWorld(const GameServer::Options& options)
{
    World world = readProgress(options.progressFile);
    world.random.seed(options.seed);
    return world;
}

} // namespace

GameServer::GameServer(const Options& options, const ContentNetwork& contentNetwork, Journal& journal)
    : options_(options), contentNetwork_(contentNetwork), journal_(journal), cipher_(settings().bodyCipher),
      rows_(rows()), gifts_(readGifts(options.startFile)), world_(startWorld(options)),
      keeper_([this](std::stop_token stop) { keepProgress(std::move(stop)); }),
      listener_(
          "game server", [this](const HttpRequest& request) { return handle(request); }, options.host, options.port)
{
}

std::unordered_map<std::string_view, GameServer::Row> GameServer::rows()
{
    std::unordered_map<std::string_view, Row> rows;
    for (const auto& table : {accountEndpoints(), saveEndpoints(), levelEndpoints(), goalEndpoints(), shopEndpoints(),
                              newsEndpoints(), eventEndpoints(), friendEndpoints(), mailEndpoints()})
        for (const Endpoint& endpoint : table) rows[endpoint.path] = {&endpoint, keysOf(endpoint.keys)};
    return rows;
}

// "stage:i name:t?" and "device"
std::vector<GameServer::Key> GameServer::keysOf(std::string_view list)
{
    std::vector<Key> keys;
    for (const auto part : std::views::split(list, ' ')) {
        std::string_view word(part.begin(), part.end());
        if (word == "device") {
            keys.insert(keys.end(), {{"udid", "t"}, {"mac", "t"}, {"ifa", "t"}});
            continue;
        }
        const bool optional = word.ends_with('?');
        if (optional) word.remove_suffix(1);
        const std::size_t colon = word.find(':');
        if (colon != std::string_view::npos)
            keys.push_back({std::string(word.substr(0, colon)), word.substr(colon + 1), optional});
    }
    return keys;
}

int64_t GameServer::now() const { return engine::Clock::seconds() + clockShift_; }

void GameServer::change(const std::function<void(World&)>& change)
{
    std::lock_guard lock(mutex_);
    change(world_);
    changed_ = true;
}

World GameServer::snapshot()
{
    std::lock_guard lock(mutex_);
    return world_;
}

void GameServer::restore(World world)
{
    change([&](World& present) { present = std::move(world); });
}

void GameServer::keepProgress(std::stop_token stop)
{
    if (options_.progressFile.empty()) return;
    std::unique_lock lock(mutex_);
    while (wake_.wait(lock, stop, [this] { return changed_; })) {
        // What changes at about the same time is written at once.
        wake_.wait_for(lock, stop, std::chrono::seconds(1), [] { return false; });
        changed_ = false;
        const std::string text = toJson(world_);
        lock.unlock();
        writeProgress(options_.progressFile, text);
        lock.lock();
    }
}

HttpReply GameServer::handle(const HttpRequest& request)
{
    const Fault fault = request.fault.value_or(Fault());

    // Error reports come as plain text, whatever their header says.
    const int sentAs =
        request.body.starts_with('{') ? BodyCipher::Plain : BodyCipher::typeOf(firstLetter(request.header("Auth")));
    std::string text = cipher_.decipher(sentAs, request.body).value_or("");
    // A client without a token leaves its place empty.
    constexpr std::string_view emptyToken = "\"token\":,";
    if (const std::size_t place = text.rfind(emptyToken); place != std::string::npos)
        text.erase(place, emptyToken.size());
    rapidjson::Document envelope;
    envelope.Parse<rapidjson::kParseIterativeFlag>(text);

    std::string reply;
    if (fault.rt)
        reply = replyText(*fault.rt, "\"smsg\":" + toJson(fault.message) + ",\"url\":" + toJson(fault.url));
    else if (!fault.status)
        reply = answer(request, envelope);
    if (!fault.without.empty()) reply = without(reply, fault.without);
    if (fault.text) reply = *fault.text;
    journal_.add(
        {.host = "game", .path = request.path, .sent = text, .answered = reply, .status = fault.status.value_or(200)});

    const char letter = fault.cipher.value_or(wishedLetter(envelope, request));
    HttpReply result{.body = cipher_.encipher(BodyCipher::typeOf(letter), reply), .headers = {}};
    // To the letter: the client looks for the cipher five places after the "A".
    const std::string line = fault.auth.value_or(std::string("Auth:") + letter);
    if (!line.empty()) result.headers.push_back(line);
    return result;
}

std::string GameServer::answer(const HttpRequest& request, const Json& envelope)
{
    const std::string& path = request.path;
    const auto found = rows_.find(path);
    if (found == rows_.end()) return refusal(path, "no such endpoint", UnknownPath);
    const auto& [endpoint, keys] = found->second;

    const Json* data = envelope.IsObject() && envelope.HasMember("data") ? &envelope["data"] : nullptr;
    if (!data || !data->IsObject()) return refusal(path, "the body can't be read", UnreadableRequest);
    for (const Key& key : keys) {
        const auto member = data->FindMember(key.name.c_str());
        if (member == data->MemberEnd() ? !key.optional : !isOfKind(member->value, key.kind))
            return refusal(path, '"' + key.name + "\" is missing or of another kind", UnreadableRequest);
    }

    std::lock_guard lock(mutex_);
    Call call{.world = world_,
              .gifts = gifts_,
              .request = request,
              .server = listener_,
              .contentNetwork = contentNetwork_,
              .data = *data,
              .now = now()};
    if (endpoint->access == Endpoint::Session) {
        if (const int code = findSender(envelope, call)) return replyText(code);
        call.player().refresh(call.now);
        call.player().lastPlayed = call.now;
        if (data->HasMember("code") && call.number("code") != call.player().code)
            complain(path, "the player code isn't the token's");
    }
    if (endpoint->access == Endpoint::Login && !world_.redeemPreToken(call.number("atoken")))
        return replyText(PreTokenRefused);
    const int rt = answerOnce(call, *endpoint);
    changed_ = true;
    wake_.notify_all();
    if (call.sender && data->HasMember("stamina")) call.reply("final_stamina", call.player().count(Stamina));
    return replyText(rt, call.reply.members());
}

int GameServer::findSender(const Json& envelope, Call& call)
{
    int64_t token = 0;
    if (envelope.HasMember("token")) readJson(envelope["token"], token);
    const auto session = world_.sessions.find(token);
    if (session == world_.sessions.end()) return SessionExpired;
    if (session->second.replaced) return LoggedInElsewhere;
    call.sender = world_.find(session->second.player);
    return call.sender ? 0 : SessionExpired;
}

// A request that comes again, because its reply got lost, gets the same reply and changes nothing.
int GameServer::answerOnce(Call& call, const Endpoint& endpoint)
{
    const std::string id = call.text("tranid");
    if (id.empty() || !call.sender) return endpoint.answer(call);

    auto& replies = call.player().replies;
    const auto kept = std::ranges::find_if(
        replies, [&](const KeptReply& reply) { return reply.id == id && reply.path == endpoint.path; });
    if (kept != replies.end()) {
        call.reply.setMembers(kept->text);
        return kept->rt;
    }
    const int rt = endpoint.answer(call);
    replies.push_back({.id = id, .path = std::string(endpoint.path), .rt = rt, .text = call.reply.members()});
    if (replies.size() > mostKeptReplies) replies.pop_front();
    return rt;
}

} // namespace outside
