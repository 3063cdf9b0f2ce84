/*
 * Checks what a scene lays over itself: the bar with stamina and gold, error tips with their
 * numbers, notices of finished tasks and short text tips. The fixture fills the purse first; the
 * tests then call the scene or dispatch events, let time pass through the player and read what is
 * on the screen. The last test expects nothing and takes pictures on several screen sizes.
 */
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/widgets/TextTips.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "engine/core/Events.h"
#include "tests/scenes/Purse.h"
#include "tests/scenes/Stage.h"

using namespace engine;
using enum GameNumber;

namespace {

const std::map<int, int> someMoney{
    {ItemId::Gold, 12850}, {ItemId::Diamonds, 320}, {ItemId::Stamina, 35}, {ItemId::MaxStamina, 120}};

} // namespace

class Display : public Stage {
protected:
    // The base class and the purse are already built when this body runs, so the money is in place
    // before a test opens a scene.
    Display() { purse.counts = someMoney; }
    Purse purse;
};

TEST_F(Display, TheTopBarShowsWhatThePlayerHasAndLeadsToTheStore)
{
    open(GameSettings);
    scene()->initTopDisplay();
    EXPECT_EQ(player.read("stamina_label"), "35/120");
    EXPECT_EQ(player.read("gold_label"), "12,850");
    purse.counts[ItemId::Gold] = 13000;
    // The purse changes first and the event names the item, so the label finds 13000 when it is
    // refreshed.
    Events::get().dispatch("99TopItemUpdate", ItemId::Gold);
    EXPECT_EQ(player.read("gold_label"), "13,000");

    player.tap("gold_add");
    player.step(3);
    ASSERT_EQ(shown(), IapStore);
    // The extra parentheses keep the commas inside the braces from splitting the macro's
    // arguments.
    EXPECT_EQ(stack(), (std::vector{1, 14, 27}));
    const auto* command = commandAs<IapStoreCommand>(scene()->enterCommand());
    ASSERT_TRUE(command);
    EXPECT_EQ(command->tab, 2);
    EXPECT_EQ(command->targetId, ItemId::Gold);
}

TEST_F(Display, ErrorTipsCarryANumber)
{
    struct Case {
        std::string message;
        int status;
        std::string shown;
    };
    // The number is 288 followed by the status in at least two digits: 3 gives 28803, 123 gives
    // 288123. A negative status counts as 404, so -1 and -1000 both give 288404.
    for (const auto& [message, status, text] :
         {Case{"No luck.", 3, "No luck.<br>Error : 28803"}, Case{"", 0, "Error : 28800"},
          Case{"", 123, "Error : 288123"}, Case{"", -1, "Error : 288404"}, Case{"", -1000, "Error : 288404"}}) {
        scene()->tips.clear();
        Events::get().dispatch("EVENT_SHOW_ERROR_TIPS", ErrorTip{message, GameErrorCode::Bargain, status});
        EXPECT_EQ(scene()->tips, std::vector{text});
    }
}

TEST_F(Display, NoticesOfFinishedTasksWaitForEachOther)
{
    // Kind 3 comes twice, yet 2.1 seconds later the daily task has already made way for kind 1.
    for (const int kind : {3, 3, 1}) Events::get().dispatch("EVENT_SHOW_TOPTPIPS", kind);
    player.wait(0.5);
    EXPECT_TRUE(player.sees("daily task"));
    EXPECT_FALSE(player.sees("event step"));
    // The queue is empty while the last one is on the screen; a new one waits all the same.
    player.wait(1.6);
    EXPECT_FALSE(player.sees("daily task"));
    EXPECT_TRUE(player.sees("event step"));
    Events::get().dispatch("EVENT_SHOW_TOPTPIPS", 2);
    player.wait(0.4);
    EXPECT_FALSE(player.sees("first week"));
    player.wait(1.2);
    EXPECT_TRUE(player.sees("first week"));
    player.wait(2);
    EXPECT_FALSE(player.sees("done!"));
}

TEST_F(Display, ATipIsDroppedWhileTheLastOneStarts)
{
    // Naming PBase in the call skips the override of the test scene, so a real tip appears.
    // "Dropped" comes too early both times, while the tip sent by the event gets through.
    for (const char* tip : {"Done", "Dropped"}) scene()->PBase::showTextTip(tip);
    Events::get().dispatch("EVENT_SHOW_NEEDED_TEXTTIP", "But that isn't");
    scene()->PBase::showTextTip("Dropped");
    player.wait(1);
    EXPECT_TRUE(player.sees("But that isn't"));
    player.wait(4);
    EXPECT_FALSE(player.sees("But that isn't") || player.sees("Dropped"));

    scene()->PBase::showTextTip("First");
    scene()->PBase::showTextTip("Second");
    // After 0.9 seconds a new tip is accepted although "First" is still there, so two can be seen
    // at once.
    player.wait(0.9);
    scene()->PBase::showTextTip("Third<br>in two lines");
    EXPECT_TRUE(player.sees("First"));
    EXPECT_FALSE(player.sees("Second"));
    EXPECT_TRUE(player.sees("Third\nin two lines"));
    player.wait(4);
    EXPECT_FALSE(player.sees("Third"));
}

TEST(DisplayPictures, OnThreeScreens)
{
    for (const auto& [name, pixels] : screens) {
        Player player(pixels);
        Purse purse;
        purse.counts = someMoney;
        SceneManager::replaceScene(create<PlainScene>(GameSettings));
        player.step(2);
        PBase* scene = PBase::getInstance();
        scene->initTopDisplay();
        player.takePicture(std::string("top-bar-") + name);
        scene->PBase::showTextTip("The harbour opens at level 2-1.");
        scene->queueTopTips(3);
        player.wait(0.7);
        player.takePicture(std::string("notice-") + name);
        scene->showHelpTipsLayer(
            "Sew seven stitches.<br>Then cut the thread and show your work to everybody on the lane.", 900);
        player.step();
        player.takePicture(std::string("help-") + name);
    }
}
