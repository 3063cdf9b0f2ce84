// The lookbook and its cards.
#include "outside/server/lookbook/Lookbook.h"
#include "Classes/game/lookbook/cards/GreetingCardScene.h"
#include "Classes/game/lookbook/pages/LookBookPageBase.h"
#include "Classes/game/lookbook/rows/LookBookLogItem.h"
#include "Classes/game/lookbook/rows/LookBookPostList.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "outside/server/lookbook/LookbookEvents.h"
#include "tests/replies/Tour.h"

namespace {

// The residents used below are counted from Hazel: Hazel + 1 is 200002, and Hazel + 30 is 200031.
constexpr int Hazel = 200001, Pinafore = 320007;

// One finished picture as the text that the server stores. The posts and the event entry in these
// tours all use it, so the tests differ in who posts and when, and not in what is shown.
std::string look()
{
    // The figure and its outfit are tied together by the key 101. It has to be the same in placed
    // and outfits, or the clothes would belong to no figure.
    return outside::toJson(outside::Composition{.placed = {{101, {.x = 23400, .y = 43000}}},
                                                .background = 2000002,
                                                .outfits = {{101, "31:310002;32:320001;51:510001;"}},
                                                .caption = "Mine",
                                                .cropY = 620});
}

// Publishes through the server's own function, so a post made here gets its id in the same way as
// any other. Callers need that id to add messages and likes.
int64_t publishLook(outside::World& all, int owner, int64_t time)
{
    return outside::publish(all, {.owner = owner, .time = time, .view = look()}).id;
}

// Gives her a diary with so many posts that opening the camera leads to the offer of more room.
// The Editor tour needs this for /lbaddlogvacancy.
const Move fillsDiary = world([](outside::World& all, int her, int64_t now) {
    // Eleven posts, which come on top of the one she released in the first row of that tour. They
    // all carry the same time.
    for (int i = 0; i < 11; ++i) publishLook(all, her, now);
});

// Gives her followers, people she follows and someone she has blocked, so none of the lists in the
// Players tour is empty.
const Move knowsResidents = world([](outside::World& all, int her, int64_t) {
    // For 200001 to 200003 both directions are set. The comma keeps the two calls in one
    // statement, and as the loop has no braces, a semicolon there would push the second call out
    // of it.
    for (int i = 0; i < 3; ++i) outside::follow(all, her, Hazel + i), outside::follow(all, Hazel + i, her);
    // Blocks 200031, who is not among the three above, so the block doesn't meddle with those
    // follows. The tour needs this entry for its unblock_btn.
    outside::block(all, her, Hazel + 30);
});

// She has two posts, and Hazel has written to her.
const Move hasDiary = world([](outside::World& all, int her, int64_t now) {
    // The posts are 15 and 10 minutes old, so their order in the diary is certain.
    publishLook(all, her, now - 900);
    // Only the newer post keeps its id, because the message below belongs to it.
    const int64_t post = publishLook(all, her, now - 600);
    // The Diary tour depends on this message: it opens the message tab, answers Hazel and then
    // deletes an entry.
    outside::leaveMessage(all, {.post = post, .time = now, .writer = Hazel, .text = "Lovely!"});
});

// Her own id isn't needed here, since everything happens between the residents. She only meets the
// post in the feed.
const Move hazelHasPosted = world([](outside::World& all, int, int64_t now) {
    // Ten seconds old, so the post comes before the message and the like that refer to it.
    const int64_t post = publishLook(all, Hazel, now - 10);
    outside::leaveMessage(all, {.post = post, .time = now, .writer = Hazel + 1, .text = "Lovely!"});
    // Hazel + 1 both writes and likes, so the post has something to show under either of its two
    // lists.
    outside::like(all, all.players.at(Hazel + 1), post, now);
});

// Finds Hazel's post by its owner and opens it. The feed may hold posts of others, so a fixed
// place in the list would not do.
void openHazelsPost(Tourist& she)
{
    auto* page = dynamic_cast<LookBookPageBase*>(PBase::getInstance());
    // The page is checked first, so currentList() isn't called on null. This also fails when
    // another scene is open, so lookbook_button has to come before this move.
    ASSERT_TRUE(page && page->currentList());
    for (LookBookLogItem* card : page->currentList()->rows()) {
        // Takes the first card whose owner is Hazel and passes over the rest.
        if (card->post()->attribute.ownerId != Hazel) continue;
        // A tap needs the card on the screen, so the list is scrolled to it first.
        page->currentList()->scrollToItemByIndex(card->index);
        // Gives the list half a second to come to rest. Without the pause the tap could land where
        // the card was before.
        she.player.wait(0.5);
        // Leaves the function after the first match, so only one post is opened and the failure
        // below is not reached.
        return she.player.tap(card->findByName("list_diary_img"));
    }
    // Reached only when the loop has seen all rows without a match.
    FAIL() << "Hazel has no post";
}

// She sponsors an event and takes part in it herself. That way both i_enter_frame and
// i_sponsor_frame have something to list later in the tour.
const Move sponsorsAndEnters = world([](outside::World& all, int her, int64_t now) {
    // The event has to exist before she can enter it, so its id is taken from the call that makes
    // it.
    const int event = outside::sponsorEvent(all, {.sponsor = her, .title = "Hers", .tier = 2, .began = now}).id;
    outside::enterEvent(all, {.owner = her, .time = now, .view = look()}, event);
});

// Calls the request of the card scene directly. The row before has opened that scene, and this
// move fails if it's no longer the current one.
void fetchFirstGoods(Tourist&)
{
    auto* card = dynamic_cast<GreetingCardScene*>(PBase::getInstance());
    ASSERT_TRUE(card);
    card->onGetFreeGoodsGuideReq({});
}

} // namespace

// clang-format off
std::vector<Tour> lookbookTours()
{
    // In these rows a typed text follows an equals sign, with underscores for its blanks. Moves
    // that change the world, such as hasDiary, are followed by comeAgain or stand before the
    // lookbook is opened, so that the client asks for the new state. Several rows begin by closing
    // what the last one left open, with popups, rewards or a back button. Leave that out and the
    // next step would tap on a covered screen.
    return {
    {"Feeds", Start{}, {
        {"/lbgetfifecount /lbgethotlogs", {"lookbook_button"}},
        {"/lblikeplayer", {"lb_switch_layout02 comment_icon_like_icon#0"}},
        {"/lbunlikeplayer", {"comment_icon_like_icon#0"}},
        {"/getblackflag /lbgetselflogs", {"list_player_head_bg#0"}},
        {"/lbfollowplayer", {"follow_btn"}},
        {"/lbunfollowplayer", {"unfollowing_btn"}},
        {"/addlbblack", {"block_btn button_002"}},
        {"/lbrefrecfollowplayers", {"hot_follow_btn"}},
        {"/lbfollowrecplayers /lbgetfollowlogs", {"384,700 button_10035"}}}},
    {"Diary", Start{}, {
        {"/lbgetnotify", {hasDiary, comeAgain, "lookbook_button"}},
        {"/lbgetmessage", {"tab_diary_layer diary_tab_message_layer"}},
        {"/lbgetOneLog", {"500,1010"}},
        {"/lbaddmessage", {back, "diary_mes_withdraw_btn#0 edit_box=Thank_you,_dear_Hazel,_so_much "
                           "diary_mes_send_btn"}},
        {"/lbdeletemessage", {"diary_mes_delete_btn#0"}},
        {"/lbdeletelog", {"diary_tab_diary_layer list_delete_icon#0"}},
        {"/lbreadnotify", {"@2 diary_tab_notifications_layer diary_inf_list_bg#0"}}}},
    {"Cards", Start{.items = {{Gold, 600}, {Diamonds, 50}, {50004, 25}, {2010001, 1}, {2020001, 1}}}, {
        {"/cardtemplate", {hasDiary, comeAgain, "lookbook_button greetingcard_bg", popups,
                           "template_2030002 button_002"}},
        {"/buyletterpaper", {popups, scene(GameNumber::GreetingCardScene, [] { return GreetingCardCommand::create(); }),
                             "button_40072 letter_2020002 button_002"}},
        {"/addinititem", {rewards, fetchFirstGoods}},
        {"", {rewards}}}},
    {"Editor", Start{.items = {{Gold, 10000}, {Diamonds, 500}}}, {
        {"/lbreleaselog", {"lookbook_button btn_camera", wear({Pinafore}),
                           "done_button lb_show_button diary_frame_ok_btn button_70040"}},
        {"/lbaddmodel", {popups, "btn_camera", wear({Pinafore}),
                         "done_button control_tab_model_layer control_player_add button_002"}},
        {"/lbaddlogvacancy", {popups, toMap, fillsDiary, comeAgain,
                              "lookbook_button btn_camera button_002 button_10024"}},
        {"", {popups}}}},
    {"Post", Start{.items = {{Gold, 10000}}}, {
        {"/lbgetmessageinfo", {hazelHasPosted, "lookbook_button", openHazelsPost, "comment_icon_comment_icon"}},
        {"/lbaddmessage", {"diary_message_frame_label_field=Lovely diary_message_send_btn"}},
        {"/lbgetlogcomment", {"diary_message_close_btn comment_icon_present01_icon"}},
        {"/lbgiveproperty", {"send_present_1"}},
        {"/lbgroupphoto", {rewards, "title_close groupphoto_btn newlook_add_btn", wear({Pinafore}),
                           "done_button lb_show_button diary_frame_ok_btn button_70040"}},
        {"/lbmodifygrouplog", {toMap, later(600),
                               "lookbook_button tab_diary_layer diary_tab_notifications_layer 384,940 "
                               "list_diary_img#0 diary_prompt_btn answer_02_layer button_40094"}}}},
    {"Players", Start{.prepare = [](outside::Player& her) { her.friends = {Hazel + 3}; }}, {
        {"/lbgetfollowers", {knowsResidents, "lookbook_button avatar_followersnum_layer"}},
        {"/lbgetfollowings", {"title_close avatar_followingnum_layer"}},
        {"/searchusername", {"add_player_btn add_type_search_layer search_name_label_field=Hazel search_btn_layer"}},
        {"/syngamefriends", {"search_cancel_btn add_player_btn add_type_sync_layer"}},
        {"/lbgethotpopplayers", {popups, "btn_hotrank"}},
        {"/getblacklist", {"send_rank_tab_layer", popups, "blocklist_btn"}},
        {"/dellbblack", {"unblock_btn#0 button_002"}},
        {"/getfollowerforblacklist", {"addblock_btn follower_btn"}},
        {"/getfollowingforblacklist", {"following_btn"}},
        {"/searchforblacklist", {"search_enter_label_field=Hazel search_btn"}}}},
    {"Sponsors", Start{.items = {{Gold, 10000}}}, {
        {"/lbopenevent", {sponsorsAndEnters, comeAgain, "lookbook_button lbevent_bg"}},
        {"/lbeventcheck /lbevententerlookbooks", {"lb_hot01_layer"}},
        {"/lbsponsorvote", {"lb_event_vote_btn#0"}},
        {"/lbprocessingevent", {"@2 btn_back button_10049"}},
        {"/lbmyattend", {"btn_back i_enter_frame"}},
        {"/lbmysponsored", {"btn_back i_sponsor_frame"}},
        {"/lbsponsorrank", {"btn_back hall_of_fame"}},
        {"/spontactivitycreate", {"btn_back button_10048 set_name_label_field=Hats item_01_layer button_10048 "
                                  "button_40128"}},
        {"", {"button_002"}}}},
    };
}
// clang-format on
