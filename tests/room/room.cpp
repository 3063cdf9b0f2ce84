#include "tests/room/Dressing.h"

using enum DressType;

TEST_F(Dressing, FromAnEmptyOutfitToASubmittedOne)
{
    enter(101);
    player.takePicture("room");
    open("dress");
    player.takePicture("room_dresses");
    tapItem(320007);
    EXPECT_EQ(worn(Dress), 320007);
    EXPECT_TRUE(entry(320007)->getSelectStatus());
    tapAndSettle("back_block");
    open("hair");
    tapItem(310002);
    tapAndSettle("back_block");
    open("shoes");
    tapItem(380001);
    player.takePicture("room_dressed");

    player.tap("submit_button");
    player.waitUntil([] { return shown() == GameNumber::RatingNewScene; });
    EXPECT_EQ(shown(), GameNumber::RatingNewScene);
}
