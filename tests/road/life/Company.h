/*
 * Describes what she does with friends, contests and the lookbook as data. Each errand pairs the
 * request it is about with the steps that lead there from the map, and a test hands them to Life,
 * which carries them out. Steps are taken in order and may be names to touch, words on the screen
 * in single quotes, or functions that get the Life and return false when they fail.
 */
#pragma once

#include "tests/road/life/Life.h"

// Friends, contests and the lookbook.
namespace company {

using Errand = Life::Errand;

inline const Errand acceptsFriends{"/faccept", {"friend_button", "friend_add_button", "friend_add_allaccept_btn"}};
inline const Errand asksForAFriend{"/frequest", {"friend_button", "friend_add_button", "requested_add_button"}};
inline const Errand sendsStamina{"/sendstamina", {"friend_button", "button_40149"}};
inline const Errand takesStamina{
    "/rcvstamina", {"mail_button", "friends_bg", "'Take it'", [](Life& life) { // she is asked when she has much
                        // No question means nothing to answer, so the step passes; if she is
                        // asked, 'Yes' has to be tapped.
                        return !life.she.canTap("'Yes'") || life.she.tap("'Yes'");
                    }}};

// The empty path means that no request is named for this errand: opening the community is all
// there is to it.
inline const Errand findsTheCommunity{"", {"community_button"}};

inline const Errand entersAContest{"/comenroll",
                                   {"activity_button", "challenge_layer", "contest_31011", "button_10010", closesPopups,
                                    wears({RedDress, RosyShoes, StrawHat}), "submit_button", "save_btn"}};
inline const Errand votes{"/comvote",
                          {"activity_button", "vote_layer", "button_40020", waits(2), "model001_like_icon"}};
inline const Errand seesHerResult{"/comrcvreward", {"mail_button", "competition_tab", "competition_entry_title_label"}};
inline const Errand seesTheBest{"/comgettops", {"activity_button", "rank_layer"}};

inline const Errand postsALook{"/lbreleaselog",
                               {"lookbook_button", "btn_camera", closesPopups, wears({Pinafore}), "done_button",
                                "lb_show_button", "diary_frame_ok_btn", "button_70040"}};
// In a look of hers, which takes two.
inline const Errand standsBesideANeighbour{"/lbgroupphoto",
                                           {"lookbook_button", "list_groupphoto_btn", "newlook_add_btn", closesPopups,
                                            wears({Pinafore}), "done_button", "lb_show_button", "diary_frame_ok_btn",
                                            "button_70040"}};
inline const Errand likesALook{"/lblikeplayer", {"lookbook_button", "lb_switch_layout02", "comment_icon_like_icon"}};
inline const Errand followsANeighbour{"/lbfollowplayer", {"lookbook_button", "list_player_head_bg", "follow_btn"}};
// The text after the equals sign is what she writes into the field before sending.
inline const Errand writesToHer{"/lbaddmessage",
                                {"lookbook_button", "list_diary_img", "comment_icon_comment_icon",
                                 "diary_message_frame*=What a lovely hem!", "diary_message_send_btn"}};
// Each look takes one from her: 0 is the newest.
inline Errand givesAFlower(int look)
{
    // The number after # picks one of several nodes with the same name: look 1 becomes
    // list_diary_img#1, the second newest.
    return {
        "/lbgiveproperty",
        {"lookbook_button", "list_diary_img#" + std::to_string(look), "comment_icon_present01_icon", "send_present_1"}};
}
inline const Errand makesACard{"/cardtemplate",
                               {"lookbook_button", "greetingcard_bg", closesPopups, "template_2030002", "button_002"}};
inline const Errand votesInAnEvent{"/lbsponsorvote",
                                   {"lookbook_button", "lbevent_bg", "lb_hot01_layer", "lb_event_vote_btn"}};
// button_10048 stands here twice, once before the name is entered and once after the item is
// chosen.
inline const Errand sponsorsAnEvent{"/spontactivitycreate",
                                    {"lookbook_button", "lbevent_bg", "button_10048", "set_name*=Hats", "item_01_layer",
                                     "button_10048", "button_40128"}};

} // namespace company
