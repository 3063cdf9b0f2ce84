/*
 * Walks through the consent dialog by its buttons and compares what ends up in storage with the
 * choices made. The fixture puts a scene of its own under the player's, and open() shows a page
 * there with a callback that sets closed. stored() drops the manager and rereads the defaults
 * first, so a choice that was only held in memory fails the check.
 */
#include "tests/bridge/Phone.h"

#include "Classes/common/dialogs/GDPRDialog.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "tests/scenes/Stage.h"

namespace {

class Consent : public Phone {
protected:
    Consent()
    {
        GdprManager::destroyInstance();
        stage->setTag(404);
        player.scene()->addChild(stage);
        player.step();
    }
    ~Consent() override { GdprManager::destroyInstance(); }

    // What was stored, read as by the next launch.
    std::string stored()
    {
        GdprManager::destroyInstance();
        UserDefaults::reload();
        const GdprManager& consent = *GdprManager::getInstance();
        // The state comes first, then one digit for each of the functions 0 to 2: "2:011" is state
        // 2 with function 0 shut and the other two open.
        std::string text = std::to_string(static_cast<int>(consent.getGdprState())) + ":";
        for (int i = 0; i < 3; ++i) text += consent.functionIsOpen(GdprFunction(i)) ? "1" : "0";
        return text;
    }
    void open(GDPRPageType page)
    {
        closed = false;
        openGDPRDialog(stage, page, [this] { closed = true; });
        player.wait(1);
    }

    PlainScene* stage = create<PlainScene>(GameNumber::ChapterMap);
    bool closed = false;
};

} // namespace

TEST_F(Consent, IsGivenFunctionByFunction)
{
    open(GDPRPageType::First);
    player.takePicture("consent");
    player.tap("first_2_btn");
    player.takePicture("consent-details");
    player.tap("secend_2_btn");
    player.tap("third_2_btn"); // films for presents
    player.takePicture("consent-switches");
    player.tap("third_back_btn");
    EXPECT_TRUE(player.find("secend_1_btn")) << "nothing decided yet";
    player.wait(0.6); // a tap at the same place is meant for what is there now
    player.tap("secend_2_btn");
    player.tap("third_accept_btn");
    player.wait(1);
    EXPECT_TRUE(closed);
    EXPECT_EQ(stored(), "2:011");

    // Later: what isn't saved is forgotten.
    open(GDPRPageType::Entry);
    player.takePicture("consent-entry");
    player.tap("fourth_1_btn");
    player.tap("third_1_btn");
    player.tap("third_back_btn");
    player.wait(0.6);
    player.tap("fourth_2_btn");
    player.wait(1);
    EXPECT_TRUE(closed);
    EXPECT_EQ(stored(), "2:011");

    open(GDPRPageType::Entry);
    player.tap("fourth_1_btn");
    player.tap("third_2_btn");
    player.tap("third_accept_btn");
    player.wait(1);
    // From 2:011, one tap on third_2_btn and an accept open function 0. With all three open the
    // state is 1.
    EXPECT_EQ(stored(), "1:111");
}

TEST_F(Consent, IsGivenAtOnce)
{
    open(GDPRPageType::First);
    player.pressBack();
    // Gives a dialog that took the key time to close, so that closed staying false proves
    // something.
    player.wait(1);
    EXPECT_FALSE(closed) << "the back key is no answer";
    player.tap("first_1_btn");
    player.wait(1);
    EXPECT_TRUE(closed);
    EXPECT_EQ(stored(), "1:111");
}
