// Logging in and the ways to do it: the device, the maker's account (an e-mail address and a password), a social
// network, the maker of the phone, and the distribution channel.
#include "outside/HttpListener.h"
#include "outside/cdn/ContentNetwork.h"
#include "outside/server/Feature.h"
#include "outside/server/Words.h"

#include <algorithm>
#include <random>

namespace outside {

namespace {

// Answers that several handlers share; those of a single handler are named inside it. A number has
// its meaning only together with the request: 1 is NoSaveYet after a login, but "taken" after
// registering an address.
enum {
    Done = 0,
    NoSaveYet = 1,
    JustRegistered = 2,
    Refused = 7,
    Failed = 9,
};

constexpr std::size_t shortestPassword = 6;

// The device's advertising identifier; a device that hides it sends nothing or zeros, like many others.
std::string deviceOf(const std::string& identifier)
{
    // "0000-0000" gives an empty string, and so does an empty identifier. Callers have to test for
    // that before they bind it.
    return identifier.find_first_not_of("0-") == std::string::npos ? "" : identifier;
}

// Also replaces the password that the player had, so the former one stops working at once. The
// plain text is only in the result: a caller has to send it to the device or the device can't log
// in.
std::string newDevicePassword(Player& player)
{
    // There are 32 characters, without l, o, 0 and 1, which are easily mistaken for each other. As
    // 32 divides the range of the random device, the remainder favours none of them.
    static constexpr std::string_view letters = "abcdefghijkmnpqrstuvwxyz23456789";
    std::random_device device;
    std::string password;
    for (int i = 0; i < 20; ++i) password += letters[device() % letters.size()];
    player.devicePassword = Secret::of(password);
    return password;
}

// The device account is closed while another one leads to the player.
bool isBound(const Player& player) { return !player.mail.empty() || player.socialId != 0; }

bool isMailAddress(const std::string& text)
{
    const std::size_t at = text.find('@');
    return at > 0 && at != std::string::npos && text.find('.', at) != std::string::npos &&
           text.find(' ') == std::string::npos;
}

// A player who has asked to be deleted, by her code.
struct Deletion {
    static constexpr auto word = "deletion";
    // Fourteen days in seconds, 1209600.
    static constexpr int64_t wait = 14 * 86400;
    int64_t at = 0;

    static void members(auto& deletion, auto member) { member("at", deletion.at); }
};

// An account of the social network whose player has unbound it. The reply may never have reached her device, so it
// leads to her until she has come in another way.
struct FormerSocial {
    static constexpr auto word = "formerSocial";
    int64_t id = 0;

    static void members(auto& former, auto member) { member("id", former.id); }
};

void forgetFormerSocial(Call& call, Player& player)
{
    // The note is cleared first, so a second call does nothing. The account itself is unbound only
    // if it hasn't become the present one again and still leads to this player, for bindSocial
    // lets somebody else take it in the meantime.
    const int64_t id = std::exchange(player.state<FormerSocial>().id, 0);
    if (id != 0 && id != player.socialId && call.world.findAccount("social", std::to_string(id)) == &player)
        call.world.unbindAccount("social", std::to_string(id));
}

// Only her code is left, so that nobody else gets it.
void erasePlayer(Call& call, Player& player)
{
    // The features come first, while the player's data is still there for them to look at.
    tellFeatures(&Feature::playerGone, call, player);
    // The keys are gathered before anything is erased, because erasing the element that the loop
    // stands on would invalidate its iterator.
    std::vector<std::string> accounts;
    for (const auto& [account, code] : call.world.accounts)
        if (code == player.code) accounts.push_back(account);
    for (const std::string& account : accounts) call.world.accounts.erase(account);
    std::erase_if(call.world.sessions, [&](const auto& session) { return session.second == player.code; });
    // Everything but the code goes back to its default, and with it the passwords, the save and
    // the addresses.
    player = {.code = player.code};
}

void deleteWhoIsDue(Call& call)
{
    auto& deletions = call.world.rows<Deletion>();
    std::vector<int> due;
    // A sender who is due is passed over, since the present request still works with her. Here,
    // too, erasing has to wait until the loop is done.
    for (const auto& [code, deletion] : deletions)
        if (deletion.at <= call.now && !(call.sender && call.sender->code == code))
            due.push_back(static_cast<int>(code));
    for (const int code : due) {
        deletions.erase(code);
        if (Player* player = call.world.find(code)) erasePlayer(call, *player);
    }
}

// The account of the player that a request's "platform" names.
bool hasAccountOn(Call& call, int platform)
{
    enum { Apple = 1, Social = 2, Maker = 3 };
    const Player& player = call.player();
    if (platform == Maker) return !player.mail.empty();
    // A social request that finds no bound network isn't refused yet: an account of the
    // distribution channel counts for it as well.
    if (platform == Social && player.socialId != 0) return true;
    if (platform != Social && platform != Apple) return false;
    // The keys of the accounts begin with their kind and a space, so the prefix picks out one
    // kind, and the code tells whether it is this player's.
    return std::ranges::any_of(call.world.accounts, [&](const auto& account) {
        return account.second == player.code && account.first.starts_with(platform == Apple ? "apple " : "channel ");
    });
}

int askForDeletion(Call& call)
{
    if (!hasAccountOn(call, call.number("platform"))) return Failed;
    // Asking again uses the same row and starts the wait anew.
    call.world.rows<Deletion>()[call.player().code].at = call.now + Deletion::wait;
    return Done;
}

// The common end of the successful logins. It makes the player the sender, opens her session and
// answers with what the device needs for further requests. Coming back also withdraws a deletion
// that she has asked for.
void logIn(Call& call, Player& player)
{
    if (call.world.rows<Deletion>().contains(player.code)) call.world.rows<Deletion>().erase(player.code);
    // loginSocial does this itself, after it has set socialId. Done here, with socialId still 0,
    // it would unbind the very account that she has just come in with.
    if (call.request.path != "/fblogin") forgetFormerSocial(call, player);
    call.sender = &player;
    call.reply("code", player.code);
    call.reply("token", call.world.openSession(player));
    call.reply("stime", call.now);
}

int getAddress(Call& call)
{
    call.reply("addr", call.server.addressFor(call.request));
    return Done;
}

int checkVersion(Call& call)
{
    call.reply("test_url", call.contentNetwork.addressFor(call.request));
    // "1.44.102_1.0.0": application and resources
    const std::string_view versions = call.request.header("AVS");
    const std::size_t line = versions.find('_');
    // Of "1.44.102_1.0.0" only "1.0.0" is compared. A header without "_" gets 0, as if there were
    // nothing to load; the address is sent in either case.
    return line != std::string_view::npos && call.contentNetwork.isNewerThan(versions.substr(line + 1)) ? 1 : 0;
}

// Gives a device its player back by its identifier. The old password can't be told again, so a new
// one takes its place. No session is opened here: with the code and the password the device can
// use loginDevice.
int restoreDevice(Call& call)
{
    enum { BelongsToAccount = 0, Restored = 1, Unknown = 2 };
    Player* player = call.world.findAccount("device", deviceOf(call.text("deviceid")));
    if (!player) return Unknown;
    if (isBound(*player)) return BelongsToAccount;
    call.reply("code", player->code);
    call.reply("pw", newDevicePassword(*player));
    return Restored;
}

int getPreToken(Call& call)
{
    static const std::map<int, const char*> kinds{{1, "apple"}, {2, "social"}, {3, "mail"}};
    // This comes before the lookup, so that an account whose time is over is gone and isn't
    // reported as waiting for its deletion.
    deleteWhoIsDue(call);
    const auto kind = kinds.find(call.number("platform"));
    const Player* player = kind == kinds.end() ? nullptr : call.world.findAccount(kind->second, call.text("account"));
    call.reply("atoken", call.world.issuePreToken());
    call.reply("account_status", int{player && call.world.rows<Deletion>().contains(player->code)});
    return Done;
}

int registerDevice(Call& call)
{
    const std::string device = deviceOf(call.text("ifa"));
    Player* player = call.world.findAccount("device", device);
    // A registration whose reply got lost comes again; progress is never given up for a new start.
    if (player && (player->hasSave || isBound(*player))) return Failed;
    // A player found up to here has neither a save nor another account, so she is used again and
    // gets a new password, as the first may never have arrived.
    if (!player) player = call.world.addPlayer();
    if (!player) return Failed;
    // An empty identifier isn't bound, or all devices that hide theirs would lead to the same
    // player.
    if (!device.empty()) call.world.bindAccount("device", device, player->code);
    call.reply("pw", newDevicePassword(*player));
    logIn(call, *player);
    return Done;
}

// A device that has stored a code never registers again. When this world knows nothing of it, because it was begun
// anew, the login makes a new player with the password that the device has. Its code may be somebody else's by now.
Player* playerOfDevice(Call& call)
{
    // Tries three ways in turn: the player with the code, the player bound to the device, and a
    // new player. The first two need the right password; the result is null if the request is to
    // be refused.
    const std::string device = deviceOf(call.text("ifa")), password = call.text("pw");
    Player* named = call.world.find(call.number("code"));
    if (named && named->devicePassword.matches(password)) return named;
    // Once the device is known, the search ends here, with its player or with nobody. Going on
    // would bind the device to a new player and cut it off from the one it has. The named player
    // is ruled out, since the password has just failed for her.
    if (Player* own = call.world.findAccount("device", device))
        return own != named && own->devicePassword.matches(password) ? own : nullptr;
    // If the code is taken and the device hides its identifier, nothing tells a wrong password
    // from a world begun anew, so it is refused. With an identifier that isn't bound here, the
    // code is held to be somebody else's.
    if ((named && device.empty()) || password.size() < shortestPassword) return nullptr;

    Player* player = call.world.addPlayer();
    if (!player) return nullptr;
    player->devicePassword = Secret::of(password);
    if (!device.empty()) call.world.bindAccount("device", device, player->code);
    return player;
}

int loginDevice(Call& call)
{
    constexpr int belongsToAccount = 5;
    Player* player = playerOfDevice(call);
    if (!player) return Refused;
    // The password was right, but the device account is closed. The reply names the accounts to
    // use instead, with an empty text for one that isn't there, and no session is opened.
    if (isBound(*player)) {
        const std::string social = player->socialId ? std::to_string(player->socialId) : "";
        call.reply("associate", std::map<std::string, std::string>{{"vq", player->mail}, {"fb", social}});
        return belongsToAccount;
    }
    logIn(call, *player);
    return player->hasSave ? Done : NoSaveYet;
}

int registerMail(Call& call)
{
    constexpr int taken = 1;
    const std::string mail = call.text("vq"), password = call.text("pw");
    if (!isMailAddress(mail) || password.size() < shortestPassword) return Failed;
    Player* player = call.world.findAccount("mail", mail);
    // Here, too, a registration whose reply got lost comes again.
    if (player && (player->hasSave || !player->mailPassword.matches(password))) return taken;
    if (!player) player = call.world.addPlayer();
    if (!player) return Failed;
    // The address is kept twice: isBound reads it from the player, findAccount uses the binding in
    // the world. Both have to change together.
    player->mail = mail;
    player->mailPassword = Secret::of(password);
    call.world.bindAccount("mail", mail, player->code);
    logIn(call, *player);
    return Done;
}

int loginMail(Call& call)
{
    constexpr int unknown = 8;
    Player* player = call.world.findAccount("mail", call.text("vq"));
    if (!player) return unknown;
    if (!player->mailPassword.matches(call.text("pw"))) return Refused;
    call.reply("activated", 0);
    logIn(call, *player);
    return player->hasSave ? Done : NoSaveYet;
}

// The outside service has already made sure who it is; the first login registers.
int loginOutside(Call& call, const char* kind, const std::string& id)
{
    // loginSocial turns a number into text, so an id of 0 arrives as "0" and is refused like an
    // empty one.
    if (id.empty() || id == "0") return Refused;
    Player* player = call.world.findAccount(kind, id);
    // This has to be noted before a player is added, because afterwards nothing tells a new one
    // from one who has no save yet.
    const bool known = player != nullptr;
    if (!player) player = call.world.addPlayer();
    if (!player) return Failed;
    call.world.bindAccount(kind, id, player->code);
    logIn(call, *player);
    return !known ? JustRegistered : player->hasSave ? Done : NoSaveYet;
}

int loginApple(Call& call)
{
    // A missing token makes the id empty, and loginOutside answers that with Refused.
    return loginOutside(call, "apple", call.text("ios_token").empty() ? "" : call.text("ios_id"));
}

int loginChannel(Call& call)
{
    return loginOutside(call, "channel", call.text("ntoken").empty() ? "" : call.text("clientId"));
}

int loginSocial(Call& call)
{
    const int64_t id = call.get<int64_t>("fb");
    const int result = loginOutside(call, "social", std::to_string(id));
    // The sender is there if logIn was reached. socialId is set before the former account is
    // forgotten: if she unbound 5 and comes back with 5, the note is cleared and the binding
    // stays.
    if (call.sender) {
        call.player().socialId = id;
        forgetFormerSocial(call, call.player());
        call.player().socialName = call.text("fbname");
    }
    return result;
}

int checkMail(Call& call)
{
    enum { Unknown = 0, Exists = 1, NoAddress = 7, OwnAddress = 8 };
    const std::string mail = call.text("vq");
    if (!isMailAddress(mail)) return NoAddress;
    // Her own address is bound too, so this test has to come before the lookup, which would answer
    // Exists.
    if (isSameWord(mail, call.player().mail)) return OwnAddress;
    return call.world.findAccount("mail", mail) ? Exists : Unknown;
}

// Replaces the address of the sender, if she has one, and leaves the old one free for others. The
// password comes as a Secret, so that one taken from another player can be passed on without
// knowing its text.
void takeMail(Call& call, const std::string& mail, const Secret& password)
{
    Player& player = call.player();
    if (!player.mail.empty()) call.world.unbindAccount("mail", player.mail);
    player.mail = mail;
    player.mailPassword = password;
    call.world.bindAccount("mail", mail, player.code);
}

// The request has been here before, and its reply got lost.
bool hasMailAlready(Call& call, const char* passwordKey)
{
    const Player& player = call.player();
    return !player.mail.empty() && isSameWord(player.mail, call.text("vq")) &&
           player.mailPassword.matches(call.text(passwordKey));
}

// Takes over an account that exists but has never been played with.
int takeExistingMail(Call& call, bool change)
{
    enum { WrongPassword = 6, AlreadyBound = 7, OfAnotherPlayer = 8 };
    const std::string mail = call.text("vq");
    if (hasMailAlready(call, "pw")) return Done;
    Player* other = call.world.findAccount("mail", mail);
    if (!other) return Failed;
    // The password is tested before the answers that tell something about either player's state.
    if (!other->mailPassword.matches(call.text("pw"))) return WrongPassword;
    // This is the whole difference between binding and changing: whether an address that she
    // already has may be replaced.
    if (!change && !call.player().mail.empty()) return AlreadyBound;
    if (other->hasSave || other == &call.player()) return OfAnotherPlayer;
    const Secret password = other->mailPassword;
    // The binding moves to the sender in takeMail; the address has to be cleared here, or the
    // other player would still count as bound by it.
    other->mail.clear();
    call.world.sessions.erase(std::exchange(other->session, 0)); // nothing leads back to that player
    takeMail(call, mail, password);
    return Done;
}

int bindMail(Call& call) { return takeExistingMail(call, false); }

int changeMail(Call& call) { return takeExistingMail(call, true); }

int createMail(Call& call)
{
    constexpr int taken = 1;
    const std::string mail = call.text("vq"), password = call.text("pw");
    if (!isMailAddress(mail) || password.size() < shortestPassword) return Failed;
    // This comes before the search for a taken address, since a repeated request would find the
    // sender's own and be told that it is taken.
    if (hasMailAlready(call, "pw")) return Done;
    if (call.world.findAccount("mail", mail)) return taken;
    takeMail(call, mail, Secret::of(password));
    return Done;
}

int changeMailPassword(Call& call)
{
    constexpr int wrongPassword = 1;
    Player& player = call.player();
    // The new password is tried first. When a request comes again, the old one no longer fits, and
    // the next test would call it wrong.
    if (hasMailAlready(call, "newpw")) return Done;
    if (player.mail.empty() || !isSameWord(player.mail, call.text("vq")) ||
        !player.mailPassword.matches(call.text("oldpw")))
        return wrongPassword;
    if (call.text("newpw").size() < shortestPassword) return Failed;
    player.mailPassword = Secret::of(call.text("newpw"));
    return Done;
}

int bindSocial(Call& call)
{
    enum { AlreadyBound = 7, OfAnotherPlayer = 8 };
    Player& player = call.player();
    const int64_t id = call.get<int64_t>("fb");
    if (id == 0) return Failed;
    if (player.socialId != 0 && player.socialId != id) return AlreadyBound;
    const Player* other = call.world.findAccount("social", std::to_string(id));
    // An account that its player has unbound still leads to her, but may be taken over. Her note
    // does no harm later, because forgetFormerSocial looks at whom the account leads to.
    if (other && other != &player && other->state<FormerSocial>().id != id) return OfAnotherPlayer;
    // If the former account is this very one, it is unbound here and bound again below.
    forgetFormerSocial(call, player);
    player.socialId = id;
    player.socialName = call.text("fbname");
    call.world.bindAccount("social", std::to_string(id), player.code);
    return Done;
}

int unbindSocial(Call& call)
{
    Player& player = call.player();
    const int64_t id = call.get<int64_t>("fb");
    int64_t& former = player.state<FormerSocial>().id;
    // The id has to be the present account or, if there is none, the former one, so that a
    // repeated request passes and gets another password.
    if (id == 0 || id != (player.socialId != 0 ? player.socialId : former)) return Failed;
    // The binding in the world stays for now, and only this note marks it as given up.
    former = id;
    player.socialId = 0;
    player.socialName.clear();
    // Without an address the device account is open again from here on, so the device needs a
    // password that works.
    call.reply("pw", newDevicePassword(player));
    return Done;
}

// The rows marked neither Open nor Login lead to handlers that use call.player(), so they need a
// sender.
constexpr Endpoint endpoints[] = {
    {"/getaddr", "version:t", getAddress, Endpoint::Open},
    {"/checkversion", "channel:t", checkVersion, Endpoint::Open},
    {"/reslogin", "deviceid:t", restoreDevice, Endpoint::Open},
    {"/getatoken", "device platform:i account:t", getPreToken, Endpoint::Open},
    {"/aregist", "atoken:i device", registerDevice, Endpoint::Login},
    {"/alogin", "code:i pw:t atoken:i device", loginDevice, Endpoint::Login},
    {"/uregist", "vq:t pw:t atoken:i device", registerMail, Endpoint::Login},
    {"/ulogin", "vq:t pw:t atoken:i device", loginMail, Endpoint::Login},
    {"/ioslogin", "ios_id:t ios_token:t8000 atoken:i device", loginApple, Endpoint::Login},
    {"/fblogin", "fb:i fbname:t64 fccode:t8000 ffbids:[]5000 atoken:i device", loginSocial, Endpoint::Login},
    {"/nlogin", "ntoken:t8000 clientId:t platform:t atoken:i device", loginChannel, Endpoint::Login},
    {"/checkvq", "vq:t", checkMail},
    {"/bindvq", "vq:t pw:t", bindMail},
    {"/changevq", "vq:t pw:t", changeMail},
    {"/createbindvq", "vq:t pw:t device", createMail},
    {"/createchangevq", "vq:t pw:t device", createMail},
    {"/changevqpw", "vq:t oldpw:t newpw:t device", changeMailPassword},
    {"/bindfb", "fb:i fbname:t64 fccode:t8000", bindSocial},
    {"/unbindfb", "fb:i", unbindSocial},
    {"/iosdel", "platform:i", askForDeletion},
};

} // namespace

Feature accountsFeature() { return {.endpoints = endpoints, .due = deleteWhoIsDue}; }

} // namespace outside
