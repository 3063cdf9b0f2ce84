/*
 * Names what the player can do with her own belongings as pairs of request paths and touches,
 * ready to be listed in a Life::Day. Life::run takes the steps of one in order from the map, then
 * waits until the server has granted the paths, and brings her back. An errand keeps no state, so
 * what it relies on, such as an account bound for a later login, has to come from errands before
 * it.
 */
#pragma once

#include "Classes/game/util/updates/InitZipManager.h"
#include "tests/road/life/Life.h"

// Her letters, her account and her portrait, the wardrobe and the album.
namespace home {

using Errand = Life::Errand;

constexpr int Terrace = 2000002;

inline const Errand readsLetters{"/getallmailrewards", {"mail_button", "button_40147"}};
inline const Errand tellsHerAge{"/agesurvey", {"survey_button", "number_3", "number_4", "button_40035"}};
inline const Errand choosesAName{"/setnick",
                                 {"avatar", "rename_button", "nickname_input_l*=Philippa", "button_002", "button_002"}};
inline const Errand changesHerSkin{"/setskin", {"avatar", "skin_button", "skin_label", "item03_layer", "confirm_btn"}};
inline const Errand framesHerPortrait{"/setframeid", {"avatar", "frame_bg", "frame_82601", "button_40153"}};
// The blank splits this into two paths, and each must be granted. The field password_input is
// filled twice, first with the address and then with the password, so the order of the steps
// matters. comesInByHerAddress types the same password, so change both together and bind first.
inline const Errand bindsAnAddress{"/checkvq /createbindvq",
                                   {"avatar", "button_10018", "password_input*=philippa@example.org", "button_001",
                                    "id_input*=ribbons", "password_input*=ribbons", "button_001"}};
// Out of the game, and in again by that address.
inline const Errand comesInByHerAddress{"/ulogin",
                                        {"avatar", "button_10021", "notice_close", "play_btn",
                                         "password_input*=ribbons", "button_001",
                                         [](Life& life) { return life.she.reaches(GameNumber::ChapterMap); }}};

inline const Errand putsUpAPortrait{"/setbgimage", {"fitting_button", wears({RedDress}), "save_button"}};
inline const Errand writesAGreeting{
    "/setgreeting", {"fitting_button", "long_bg", "mood_input*=Come in, the kettle is on.", "button_002"}};
inline const Errand sharesAnOutfit{"/fbshared", {"fitting_button", "share_button", "share", "share_facebook"}};
inline const Errand keepsAnOutfitInABox{"/savecustomsuits",
                                        {"fitting_button", wears({Pinafore}), "custom_outfit_button", "button_40062"}};
inline const Errand namesTheBox{"/modifynamecustomsuits",
                                {"fitting_button", wears({Pinafore}), "custom_outfit_button", "popup_editname_layer",
                                 "nickname_input*=Picnic", "button_002"}};
inline const Errand buysAnotherBox{
    "/addboxcustomsuits", {"fitting_button", wears({Pinafore}), "custom_outfit_button", "box_for_sale", "button_002"}};
inline const Errand buysABackground{"/buybg", {"fitting_button", "bg_button", tries(Terrace), "background_button"}};

// With no paths there is nothing to wait for, and the touches alone make the errand. The number in
// entry_320008 is that of Pinafore, written out.
inline const Errand looksIntoTheCloset{"", {"closet_button", "dress_entry_layer", "entry_320008"}};
inline const Errand downloadsAllClothes{"", {"outfit_button", "button_002", [](Life& life) {
                                                 return life.player.waitUntil(InitZipManager::hasAllClothes);
                                             }}};
inline const Errand completesAnOutfit{"/getsuitreward", {"outfit_button", "claim_*"}};

} // namespace home
