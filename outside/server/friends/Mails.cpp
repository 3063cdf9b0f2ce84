// The mailbox: its list, the texts of its letters, and what they bring.
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/events/Contests.h"

#include <algorithm>

namespace outside {

namespace {

enum Code { Done = 0, NoSuchMail = 1, ClaimedAlready = 5, Expired = 8 };

// By it the client tells them from system mails, with which they share a list.
constexpr int TypeOfNotices = 1;

JsonObject envelopeOf(const Mail& mail)
{
    JsonObject envelope;
    envelope("id", mail.id);
    envelope("type", mail.kind == Mail::Notice ? TypeOfNotices : mail.type);
    envelope("time", mail.time);
    envelope("expire", mail.expire);
    envelope("title", mail.title);
    envelope("sender", mail.sender);
    envelope("attach", int{!mail.items.empty()});
    envelope("status", mail.read);
    return envelope;
}

// Those that the client doesn't have yet: it names the last one of each kind.
int getMails(Call& call)
{
    constexpr struct {
        Mail::Kind kind;
        const char *last, *list;
    } kinds[] = {
        {Mail::Notice, "lastnotifyid", "sys"},   {Mail::System, "lastmailid", "sys"},
        {Mail::Game, "lastgameid", "game_mail"}, {Mail::Gift, "lastfmid", "friend"},
        {Mail::HotRank, "lastrankid", "pop"},    {Mail::EventRank, "lastspontid", "sponsor_pop"},
    };
    std::map<std::string, std::vector<JsonObject>> lists;
    for (const auto& [kind, last, list] : kinds)
        for (const Mail& mail : call.player().mails)
            if (mail.kind == kind && mail.id > call.number(last) && !mail.isExpired(call.now))
                lists[list].push_back(envelopeOf(mail));
    JsonObject all;
    for (const auto& [name, list] : lists) all(name, list);
    all("competition", contestMailsOf(call, call.number("lastcomid")));
    call.reply("mailList", all);
    return Done;
}

// --- opening and claiming ---

constexpr int SystemKinds = Mail::Notice | Mail::System;
constexpr int LetterKinds = SystemKinds | Mail::Game | Mail::HotRank | Mail::EventRank;

auto findMail(Player& player, int id, int kinds)
{
    return std::ranges::find_if(player.mails, [=](const Mail& mail) { return mail.id == id && (mail.kind & kinds); });
}

template <int Kinds>
int openMail(Call& call)
{
    const auto mail = findMail(call.player(), call.number("id"), Kinds);
    if (mail == call.player().mails.end() || mail->isExpired(call.now)) return NoSuchMail;
    mail->read = true;
    JsonObject detail;
    detail("content", mail->content);
    detail("attachment", mail->items);
    call.reply(Kinds & (Mail::HotRank | Mail::EventRank) ? "popmaildetail" : "maildetail", detail);
    return Done;
}

// Gives what the letter brings, and says so in `receipt`, the items under this name.
Code claim(Call& call, int id, int kinds, JsonObject& receipt, const char* itemsName)
{
    Player& player = call.player();
    const auto found = findMail(player, id, kinds);
    if (found == player.mails.end()) {
        const bool isGone = id > 0 && id <= player.lastMail && findMail(player, id, ~0) == player.mails.end();
        return isGone ? ClaimedAlready : NoSuchMail;
    }
    if (found->isExpired(call.now)) return Expired;
    if (found->items.empty()) return NoSuchMail;

    const Mail mail = std::move(*found);
    player.mails.erase(found);
    give(player, mail.items, call.now);
    receipt(itemsName, mail.items);
    if (mail.offer) receipt("param", mail.offer);
    return Done;
}

template <int Kinds>
int claimMail(Call& call)
{
    return claim(call, call.number("id"), call.number("type") & Kinds, call.reply, "attachment");
}

// It is refused only when it gives nothing at all.
int claimMails(Call& call)
{
    std::map<int, std::map<int, JsonObject>> given;
    Code refusal = Done;
    for (const auto& [kind, ids] : call.get<std::map<int, std::vector<int>>>("mails")) {
        for (const int id : ids) {
            JsonObject receipt;
            if (const Code code = claim(call, id, kind & LetterKinds, receipt, "reward"); code == Done)
                given[kind][id] = receipt;
            else
                refusal = code;
        }
    }
    call.reply("attachment", given);
    return given.empty() ? refusal : Done;
}

// --- what comes and goes by itself ---

struct FirstMails {
    Mail welcome;
    std::vector<Mail> letters;

    static void members(auto& mails, auto member)
    {
        member("welcome", mails.welcome), member("letters", mails.letters);
    }
};

// The welcome goes last, so that it lies on top.
void sendFirstMails(Call& call)
{
    const FirstMails& first = call.content.get<FirstMails>();
    const auto send = [&](Mail mail, int days) {
        mail.time = call.now;
        mail.expire = call.now + days * int64_t{secondsADay};
        if (!mail.title.empty()) call.player().send(std::move(mail));
    };
    for (const Mail& letter : first.letters) send(letter, 30);
    send(first.welcome, 365);
}

// Expired ones stay for a week, so that a late claim is told what is the matter.
void throwAwayOldMails(Call& call, Player& player, int64_t)
{
    std::erase_if(player.mails, [&](const Mail& mail) { return mail.isExpired(call.now - 7 * secondsADay); });
}

constexpr Endpoint endpoints[] = {
    {"/maillist", "lastnotifyid:i lastmailid:i lastgameid:i lastfmid:i lastcomid:i lastrankid:i lastspontid:i",
     getMails},
    {"/maildetail", "id:i", openMail<SystemKinds>},
    {"/gamemaildetail", "id:i", openMail<Mail::Game>},
    {"/getpopmaildetail", "id:i", openMail<Mail::HotRank>},
    {"/getsponsorpopmaildetail", "id:i", openMail<Mail::EventRank>},
    {"/getmailreward", "id:i type:i", claimMail<SystemKinds>},
    {"/getgamemailreward", "id:i type:i", claimMail<Mail::Game>},
    {"/lbgethotpopreward", "id:i type:i", claimMail<Mail::HotRank>},
    {"/lbgetsponsorhotpopreward", "id:i type:i", claimMail<Mail::EventRank>},
    {"/getallmailrewards", "mails:{}", claimMails},
};

} // namespace

Feature mailsFeature() { return {.endpoints = endpoints, .newPlayer = sendFirstMails, .newDay = throwAwayOldMails}; }

} // namespace outside
