#include "outside/server/Feature.h"

namespace outside {

namespace {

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
            if (mail.kind == kind && mail.id > call.number(last)) lists[list].push_back(envelopeOf(mail));
    call.reply("mailList", lists);
    return 0;
}

constexpr Endpoint endpoints[] = {
    {"/maillist", "lastnotifyid:i lastmailid:i lastgameid:i lastfmid:i lastcomid:i lastrankid:i lastspontid:i",
     getMails},
};

} // namespace

Feature mailsFeature() { return {.endpoints = endpoints}; }

} // namespace outside
