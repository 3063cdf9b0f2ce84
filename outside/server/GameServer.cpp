/*
 * Answers the game's requests: it deciphers a body, checks its members against the keys of the
 * endpoint, lets the endpoint of a feature work on the world, and enciphers the reply. There is
 * one world, which requests and outside changes use in turn under one mutex. What a request has
 * changed is stored before its reply goes out, and undone if that fails or an exception comes up.
 * The world has a calendar of its own, kept as a shift against the machine's clock, so features
 * must take the time from the call.
 */
#include "outside/server/GameServer.h"

#include "config/ConfigTable.h"
#include "config/Settings.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "outside/Journal.h"
#include "outside/server/Feature.h"
#include "outside/server/KeptReplies.h"
#include "outside/server/Progress.h"
#include "outside/server/Rules.h"
#include "outside/server/Words.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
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

constexpr int serviceUnavailable = 503, insufficientStorage = 507;

// What any request may hold, unless the keys of its endpoint say otherwise.
constexpr std::size_t mostCharacters = 256, mostElements = 1000;
// Lists and objects may lie in each other up to this depth, which also bounds the recursion of
// isWithinBounds().
constexpr int deepest = 8;

// The path comes from the request. It is cut to 64 bytes, and blanks and control characters become
// "?", so that it can't break up a line of the log. The letter is unsigned because std::isgraph is
// undefined for negative values.
void complain(std::string_view path, const std::string& what)
{
    std::string shown(path.substr(0, 64));
    std::ranges::replace_if(
        shown, [](unsigned char letter) { return !std::isgraph(letter); }, '?');
    engine::Log::write(engine::Log::Warning, "server", shown + ": " + what);
}

// A number may have a fraction here. Any kind but the first three is taken for an object.
bool isOfKind(const Json& value, std::string_view kind)
{
    if (kind == "i") return value.IsNumber();
    if (kind == "t") return value.IsString();
    if (kind == "[]") return value.IsArray();
    return value.IsObject();
}

// `most` replaces the usual bound of the value itself.
bool isWithinBounds(const Json& value, std::size_t most = 0, int depth = 0)
{
    if (value.IsString()) {
        constexpr std::size_t longestCharacter = 4;
        const std::size_t limit = most ? most : mostCharacters;
        // The bytes are bounded too, at four for each character: 256 characters may take 1024
        // bytes.
        return lengthOf(textOf(value)) <= limit && value.GetStringLength() <= limit * longestCharacter;
    }
    if (!value.IsArray() && !value.IsObject()) return true;
    // The value itself has depth 0, so a list or object is refused at depth 8. Numbers, truth
    // values and null have passed before this.
    if (depth == deepest || (value.IsArray() ? value.Size() : value.MemberCount()) > (most ? most : mostElements))
        return false;
    const auto fits = [depth](const Json& part) { return isWithinBounds(part, 0, depth + 1); };
    if (value.IsArray()) return std::all_of(value.Begin(), value.End(), fits);
    return std::all_of(value.MemberBegin(), value.MemberEnd(),
                       [&](const auto& member) { return fits(member.name) && fits(member.value); });
}

// What is wrong with the members of a request; empty when nothing is.
std::string objectionTo(const Json& data, const std::vector<GameServer::Key>& keys)
{
    for (const GameServer::Key& key : keys) {
        const auto member = data.FindMember(key.name.c_str());
        // An optional key may be missing, but if it is there its kind must be right: a null is
        // refused as well.
        if (member == data.MemberEnd() ? !key.optional : !isOfKind(member->value, key.kind))
            return '"' + key.name + "\" is missing or of another kind";
    }
    if (data.MemberCount() > mostElements) return "too many members";
    for (const auto& [name, value] : data.GetObject()) {
        // Members that no key names are let through, but the usual bounds hold for them too.
        const auto key = std::ranges::find(keys, textOf(name), &GameServer::Key::name);
        if (key == keys.end() ? !isWithinBounds(value) : !isWithinBounds(value, key->most))
            return (key == keys.end() ? "a member" : '"' + key->name + '"') + " is too long";
    }
    return "";
}

// The members must be finished JSON without braces around them: rt 0 and "a":1 make
// {"data":{"rt":0,"a":1}}. The comma may only stand when something follows.
std::string replyText(int rt, std::string_view members = {})
{
    return "{\"data\":{\"rt\":" + std::to_string(rt) + (members.empty() ? "" : ",") + std::string(members) + "}}";
}

std::string refusal(std::string_view path, const std::string& reason, int code)
{
    complain(path, reason);
    return replyText(code);
}

// The member is a JSON pointer, such as /data/rt. If it leads nowhere, nothing is removed.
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
        // A wish in the envelope goes before the header, but only if it is a single letter.
        const auto wish = envelope.FindMember("response-auth");
        if (wish != envelope.MemberEnd() && wish->value.IsString() && wish->value.GetStringLength() == 1)
            return wish->value.GetString()[0];
    }
    return firstLetter(request.header("Auth"));
}

// The first day of a new world, and of one that had no calendar.
struct Opening {
    int time = 0; // as the tables write times
    static void members(auto& opening, auto member) { member("opening", opening.time); }
};

// A machine that believes in an earlier day has lost its date.
int64_t dayOfPackage()
{
    std::error_code error;
    const auto time =
        std::filesystem::last_write_time(engine::Files::get().packageRoot() + "version/project.manifest", error);
    // Without the file's time any date of the machine counts as right.
    if (error) return 0;
    const auto sinceEpoch = std::chrono::file_clock::to_sys(time).time_since_epoch();
    return dayOf(std::chrono::duration_cast<std::chrono::seconds>(sinceEpoch).count());
}

// From its opening day on a world goes by the machine's days. One that began while the machine had lost its date goes
// on where it was when the date is back.
void beginCalendar(World& world, const Content& content)
{
    Calendar calendar = std::as_const(world).state<Calendar>();
    const bool isNew = !calendar.opening;
    if (isNew) calendar.opening = calendar.guessed = secondsOf(content.get<Opening>().time);
    // Once the machine's date was right, guessed is 0 and the shift stays as it is for good.
    if (!calendar.guessed) return;
    const int64_t now = engine::Clock::seconds();
    const bool isDated = dayOf(now) >= dayOfPackage();
    // The shift is in whole days, so the time of day stays the machine's. Say a world opens on day
    // 100 while the machine, its date lost, says day 5: the shift is 95 days. A start on the
    // machine's day 7 keeps that shift and notes day 102 as guessed. When the machine is back at
    // day 130, the shift becomes 102 - 130 = -28 days, and the world goes on with day 102.
    if (isNew || isDated) calendar.shift = (dayOf(calendar.guessed) - dayOf(now)) * secondsADay;
    calendar.guessed = isDated ? 0 : now + calendar.shift;
    world.state<Calendar>() = calendar;
}

int findSender(const Json& envelope, Call& call)
{
    int64_t token = 0;
    if (envelope.HasMember("token")) readJson(envelope["token"], token);
    const auto session = call.world.sessions.find(token);
    call.sender = session == call.world.sessions.end() ? nullptr : call.world.find(session->second);
    if (!call.sender) return SessionExpired;
    // A player has one current session. An older token that still finds her means that she has
    // logged in again since; an unknown one has merely expired.
    return call.player().session == token ? 0 : LoggedInElsewhere;
}

// Before the endpoint: all that has happened since the sender's last request.
void catchUp(Call& call)
{
    Player& player = call.player();
    // Set before the refresh, so that items which the new day brings are counted as well.
    player.onItemChange = [&call](const ItemChange& change) { countItem(call, change); };
    refresh(call, player);
    if (player.hasSave) tellFeatures(&Feature::due, call);
    // To the minute, so that a request that only reads has nothing to store.
    constexpr int minute = 60;
    if (std::abs(call.now - player.lastPlayed) >= minute) player.lastPlayed = call.now;
}

std::string serve(Call& call, const Endpoint& endpoint, const Json& envelope)
{
    if (endpoint.access == Endpoint::Session) {
        if (const int code = findSender(envelope, call)) return replyText(code);
        // The token decides who is asking. A differing code is logged and changes nothing.
        if (call.data.HasMember("code") && call.number("code") != call.player().code)
            complain(endpoint.path, "the player code isn't the token's");
        // Comes before the endpoint, which then finds the present day and the regained stamina.
        catchUp(call);
    }
    // The pre-token is used up before the endpoint runs, whatever that answers.
    if (endpoint.access == Endpoint::Login && !call.world.redeemPreToken(call.number("atoken")))
        return replyText(PreTokenRefused);
    const int rt = answerOnce(call, endpoint);
    // The listener refers to this call, which ends with the request. The sender is asked for again
    // because an endpoint without a session starts with none and may have set one.
    if (call.sender) call.player().onItemChange = nullptr;
    // Added after answerOnce(), so that a repeated request, too, learns the stamina of now.
    if (call.sender && call.data.HasMember("stamina")) call.reply("final_stamina", call.player().count(Stamina));
    return replyText(rt, call.reply.members());
}

} // namespace

// Members are built in the order of their declaration in the class, whatever the order here. The
// listener must come last, because a request can arrive as soon as it listens. calendarShift_ and
// isOpen_ must be declared before world_, because openWorld() sets them while world_ is being
// built.
GameServer::GameServer(const Options& options, const ContentNetwork& contentNetwork, Journal& journal)
    : options_(options), contentNetwork_(contentNetwork), journal_(journal), cipher_(settings().bodyCipher),
      rows_(rows()), content_(options.startFile), gifts_(content_.get<Gifts>()),
      progress_(options.progressFile.empty() ? nullptr : std::make_unique<Progress>(options.progressFile)),
      world_(openWorld()),
      listener_(
          "game server", [this](const HttpRequest& request) { return handle(request); }, options.host, options.port)
{
}

GameServer::~GameServer() = default;

bool GameServer::running() const { return isOpen_ && listener_.port(); }

World GameServer::openWorld()
{
    World world = progress_ ? progress_->open() : World();
    world.random.seed(options_.seed);
    try {
        beginCalendar(world, content_);
        // Must be known before the features are told, since now() adds it.
        calendarShift_ = std::as_const(world).state<Calendar>().shift;
        tellFeatures(&Feature::openWorld, world, content_, now());
        // The server opens only when the features are through and their changes are stored. If the
        // commit fails, answer() replies with 503 to whatever it could otherwise serve.
        isOpen_ = commit(world);
    } catch (const std::exception& error) {
        complain("start", error.what());
    }
    return world;
}

std::unordered_map<std::string_view, GameServer::Row> GameServer::rows()
{
    std::unordered_map<std::string_view, Row> rows;
    for (const Feature& feature : features())
        for (const Endpoint& endpoint : feature.endpoints)
            if (!rows.try_emplace(endpoint.path, Row{&endpoint, keysOf(endpoint.keys)}).second)
                complain(endpoint.path, "belongs to two features");
    return rows;
}

// "stage:i name:t64?" and "device"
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
        // For "name:t64?" the mark goes first, then the colon is found at 4 and the first digit at
        // 6: the name is "name", the kind "t", the bound 64. Without digits the bound is 0, which
        // means the usual one. A word without a colon is skipped. The kind remains a view of the
        // endpoint's text, which must live as long as the rows.
        if (optional) word.remove_suffix(1);
        const std::size_t colon = word.find(':');
        if (colon == std::string_view::npos) continue;
        const std::size_t bound = std::min(word.find_first_of("0123456789", colon), word.size());
        keys.push_back({std::string(word.substr(0, colon)), word.substr(colon + 1, bound - colon - 1), optional,
                        static_cast<std::size_t>(leadingInt(word.substr(bound)))});
    }
    return keys;
}

int64_t GameServer::now() const { return engine::Clock::seconds() + calendarShift_ + clockShift_; }

// Works as a request does: under the mutex, and undone as a whole if it can't be stored.
void GameServer::change(const std::function<void(World&)>& change)
{
    std::lock_guard lock(mutex_);
    change(world_);
    commit(world_);
}

World GameServer::snapshot()
{
    std::lock_guard lock(mutex_);
    // The copy is finished before the lock is released, so it can't catch a request halfway.
    return world_;
}

void GameServer::restore(World world)
{
    std::lock_guard lock(mutex_);
    // The file comes first: if it can't be replaced, the world in memory stays as it was and both
    // still agree.
    if (progress_ && !progress_->replace(world.allRows())) return;
    world_ = std::move(world);
    // Makes the restored state the one that later changes are compared with and undone to.
    world_.keep();
    calendarShift_ = std::as_const(world_).state<Calendar>().shift;
}

// Either the changes are stored and become the new state, or they are taken back. Without a
// progress file there is nothing that could fail. Once the server listens, the caller must hold
// the mutex.
bool GameServer::commit(World& world)
{
    const bool isStored = !progress_ || progress_->write(world.changes());
    if (isStored)
        world.keep();
    else
        world.undo();
    return isStored;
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
    // With the empty token gone, comma included, the rest can be parsed, and findSender() reads
    // the token as 0.
    if (const std::size_t place = text.rfind(emptyToken); place != std::string::npos)
        text.erase(place, emptyToken.size());
    rapidjson::Document envelope;
    // The usual parser of RapidJSON recurses, and a deeply nested body could exhaust the stack
    // before isWithinBounds() sees it. A text that can't be parsed leaves the envelope null, which
    // answer() refuses.
    envelope.Parse<rapidjson::kParseIterativeFlag>(text);

    HttpReply answered;
    // A fault with an rt or a status keeps the request away from the world. Its other members let
    // the endpoint work and change only what comes back.
    if (fault.rt)
        answered.body = replyText(*fault.rt, "\"smsg\":" + toJson(fault.message) + ",\"url\":" + toJson(fault.url));
    else if (!fault.status)
        answered = answer(request, envelope);
    const int status = fault.status.value_or(answered.status);
    std::string reply = std::move(answered.body);
    if (!fault.without.empty()) reply = without(reply, fault.without);
    if (fault.text) reply = *fault.text;
    // The journal gets both texts in the clear, before the reply is enciphered.
    journal_.add({.host = "game", .path = request.path, .sent = text, .answered = reply, .status = status});

    const char letter = fault.cipher.value_or(wishedLetter(envelope, request));
    HttpReply result{.status = status, .body = cipher_.encipher(BodyCipher::typeOf(letter), reply), .headers = {}};
    // To the letter: the client looks for the cipher five places after the "A".
    const std::string line = fault.auth.value_or(std::string("Auth:") + letter);
    // An empty line in the fault means a reply without this header.
    if (!line.empty()) result.headers.push_back(line);
    return result;
}

HttpReply GameServer::answer(const HttpRequest& request, const Json& envelope)
{
    const std::string& path = request.path;
    const auto found = rows_.find(path);
    // Up to the lock nothing touches the world: the rows stay as they were built, so requests that
    // can't be read needn't wait for others.
    if (found == rows_.end()) return {.body = refusal(path, "no such endpoint", UnknownPath)};
    const auto& [endpoint, keys] = found->second;

    const Json* data = envelope.IsObject() && envelope.HasMember("data") ? &envelope["data"] : nullptr;
    if (!data || !data->IsObject()) return {.body = refusal(path, "the body can't be read", UnreadableRequest)};
    if (const std::string objection = objectionTo(*data, keys); !objection.empty())
        return {.body = refusal(path, objection, UnreadableRequest)};
    if (!isOpen_) return {.status = serviceUnavailable};

    std::lock_guard lock(mutex_);
    Call call{.world = world_,
              .content = content_,
              .gifts = gifts_,
              .request = request,
              .server = listener_,
              .contentNetwork = contentNetwork_,
              .data = *data,
              .now = now()};
    try {
        // The changes are committed whatever rt says, because catching up may have changed
        // something even if the endpoint refuses. So an endpoint must make its checks before it
        // changes anything, or throw.
        std::string reply = serve(call, *endpoint, envelope);
        // The reply goes out after the changes are stored: the client isn't told of anything that
        // a restart would lose.
        if (!commit(world_)) return {.status = insufficientStorage};
        return {.body = std::move(reply)};
    } catch (const std::exception& error) {
        complain(path, error.what());
        // Takes back everything since the last commit, the catching up included.
        world_.undo();
        return {.status = serviceUnavailable};
    }
}

} // namespace outside
