// Friends, letters and contests.
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/phone/SocialManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "outside/server/events/Contests.h"
#include "outside/server/friends/Friends.h"
#include "tests/replies/Tour.h"

namespace {

using outside::Mail;
// Day counts seconds, so later(4 * Day) stands for 345,600 of them. RedDress and StrawHat make up
// the first contest entry, and BlueDress the one that replaces it.
constexpr int Tilly = 200004, RedDress = 320007, BlueDress = 320008, StrawHat = 390001, Day = 86400;

// Changes the server's world directly, with no request from the client. The Friends and Parcels
// tours therefore put comeAgain right after it, and the Contest tour moves the clock on.
const Move withFriends = world([](outside::World& all, int her, int64_t now) {
    // Befriends the ids 200004 to 200007. The Friends tour later searches for 200003, just below
    // this range, so the player it finds isn't one of these four.
    for (int i = 0; i < 4; ++i) outside::befriend(all.players.at(her), all.players.at(Tilly + i), now);
});

// Fills the letter box before the Letters tour starts, so each kind of letter has something to
// open and something to collect.
void hasLetters(outside::Player& her)
{
    // Drops whatever letters she already has, so that the three below are the only ones in her
    // list.
    her.mails.clear();
    // The three letters share their text and items. Only the Game one gets type 6, while the two
    // rank letters keep 0.
    for (const Mail::Kind kind : {Mail::HotRank, Mail::EventRank, Mail::Game})
        her.send({.kind = kind,
                  .type = kind == Mail::Game ? 6 : 0,
                  .time = her.created,
                  .title = "Your order",
                  .content = "3",
                  .items = {{Diamonds, 7}, {320001, 1}},
                  .offer = 1});
}

// Sets the key the guide looks for. It has to come before the friend scene is opened, which is why
// it's the first move of its row.
void guideWantsRobot(Tourist&) { GuideModel::getInstance()->guideKey = "10600"; }
void importFriends(Tourist&) { SocialManager::getInstance()->importFacebookFriendToServer(); }
void askWhereFriendsAre(Tourist&) { GameManager::getInstance()->clearAndRepetReqFriendLevelData(); }

} // namespace

// clang-format off
std::vector<Tour> companyTours()
{
    // A row holds the paths it is about, split at blanks, and then its moves. An empty path means
    // moves that belong to no endpoint in particular. Rows lean on the state that earlier ones
    // leave: /comreenroll needs the entry made by /comenroll, and the second letter list needs the
    // four days to have passed.
    return {
    {"Friends", Start{}, {
        {"/flist /getfinvites", {withFriends, comeAgain}},
        {"/getfstages", {askWhereFriendsAre}},
        {"/faccept", {scene(GameNumber::FriendScene),
                      "social_entry_icon#1 friend_add_button requested_accept_button#0"}},
        {"/frefuse", {"@3 requested_refuse_button#0"}},
        {"/getfrecomm", {"@3 recommended_refresh_button"}},
        {"/frequest", {"@2 requested_add_button#0"}},
        {"/usearch", {"@3 search_box_label=rosa search_exec_button"}},
        {"/usearchbyid", {"search_id_box_label=200003 search_id_exec_button"}},
        {"/sendstamina", {"200,700 200,700 social_entry_energy_button#0"}},
        {"/fdelete", {"social_entry_delete_button#0 button_001"}},
        {"/importfbf", {importFriends}}}},
    {"Robot", Start{.cleared = 202, .guideIndex = 10500}, {
        {"/faddnpc", {guideWantsRobot, scene(GameNumber::FriendScene), "friend_add_button requested_add_button#0"}},
        {"", {"200,700"}}}},
    {"Letters", Start{.prepare = hasLetters}, {
        {"/maillist", {"mail_button"}},
        {"/gamemaildetail", {"'Your_order"}},
        {"/getgamemailreward", {"button_40016"}},
        {"/getpopmaildetail", {rewards, "'Lookbook,"}},
        {"/lbgethotpopreward", {"button_40016"}},
        {"/getsponsorpopmaildetail", {rewards, "'A_prize"}},
        {"/lbgetsponsorhotpopreward", {"button_40016"}},
        {"", {rewards}}}},
    {"Parcels", Start{.items = {{ItemId::Stamina, 0}}}, {
        {"/maillist", {withFriends, comeAgain, "mail_button"}},
        {"/maildetail", {"'Welcome_to"}},
        {"/getmailreward", {"button_40016"}},
        {"/rcvstamina", {rewards, "friends_bg 'Take_it"}},
        {"/getallmailrewards", {rewards, "system_bg button_40147"}},
        {"", {rewards}}}},
    {"Contest", Start{.items = {{Gold, 1000}}}, {
        {"/comenroll", {"activity_button challenge_layer contest_31011 button_10010", wear({RedDress, StrawHat}),
                        "submit_button"}},
        {"/comreenroll", {"save_btn contest_31011 button_10010", wear({BlueDress}), "submit_button"}},
        {"/comresetunworn", {"save_btn contest_31010 button_10010 dress_icon 'Blueberry unworn_btn "
                             "unworn_price_layer"}},
        {"/maillist", {toMap, withFriends, later(4 * Day), popups, "mail_button"}},
        {"/comrcvreward", {"competition_tab competition_entry_bg content_layer@3"}},
        {"/comgetfinfos", {popups, "friends_tab_layer"}},
        {"/comgettops", {"high_rank_tab_layer"}},
        {"/comgettops", {scene(GameNumber::ContestRank)}},
        {"", {"next_button 384,1050"}}}},
    {"Voting", Start{.prepare = [](outside::Player& her) { her.state<outside::Contestant>().votesToday = 4; }}, {
        {"/getvotecheattime", {"activity_button vote_layer"}},
        {"/comgetversus", {"button_40020"}},
        {"/comvote", {"model001_like_icon@2"}},
        {"", {"20,20 20,20 model002_like_icon"}}}},
    };
}
// clang-format on
