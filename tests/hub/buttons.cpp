/*
 * Plays through the buttons of the hub map as a player would: press one by its node name, see
 * which scene or dialog comes up, go back, and compare item counts and books. Each test begins
 * with arrive(), which sets up her progress, her items and the day, and the helpers of the fixture
 * then work on whatever map is shown. The last part fills the hub with as many buttons as it can
 * hold, on three screen sizes, and compares their rectangles pair by pair.
 */
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "Classes/game/scene/map/HubFeatures.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Touch.h"
#include "framework/nodes/ZvModalDialog.h"
#include "outside/android/Android.h"
#include "outside/server/Player.h"
#include "tests/support/Journey.h"
#include "tests/support/OnScreen.h"

namespace {

// 86400 seconds, the unit in which passTime() is fed below.
constexpr int Day = 24 * 3600;

class HubButtons : public Journey {
protected:
    using Journey::Journey;

    // Looked up anew for each use, because going into a feature and back may leave another map
    // scene than before.
    ChapterMap* map() { return player.waitForScene<ChapterMap>(); }
    // Looks at the direct children of the map alone, so a hidden dialog, or one that sits deeper
    // in the tree, doesn't count.
    bool showsDialog()
    {
        return std::ranges::any_of(map()->children(), [](const Ref<Node>& child) {
            return child->isVisible() && dynamic_cast<ZvModalDialog*>(child.get());
        });
    }
    void press(const std::string& button)
    {
        player.wait(0.5);
        // A button that lies outside the screen can't be tapped. The drag starts at shop_button
        // and goes 240 to the left, and the second of waiting lets the movement end before the
        // tap.
        if (!isOnScreen(player.find(button))) {
            player.drag("shop_button", {-240, 0}, 1);
            player.wait(1);
        }
        tap(button, 1);
    }
    // And the back key leads to a map that is clear again.
    void expectOpens(const std::string& button, GameNumber scene = GameNumber::None)
    {
        // The callers run through lists of buttons, so a failure in here has to say which one it
        // was.
        SCOPED_TRACE(button);
        press(button);
        // Without a scene the button is expected to open a dialog on the map itself.
        if (scene == GameNumber::None)
            EXPECT_TRUE(showsDialog());
        else
            ASSERT_TRUE(reaches(scene));
        // A feature may need more than one back key, so up to four are pressed, but none once the
        // map is clear. The scene is compared first because showsDialog() waits for a map and
        // would find none inside a feature.
        for (int keys = 0; keys < 4 && (shown() != GameNumber::ChapterMap || showsDialog()); ++keys) {
            player.pressBack();
            player.wait(1.5);
        }
        // A failed ASSERT leaves this helper but not the test that called it, which goes on with
        // its next button.
        ASSERT_TRUE(reaches(GameNumber::ChapterMap));
        EXPECT_FALSE(showsDialog());
    }
    bool hasDot(const std::string& button) const
    {
        // The dot is a child of the button under this tag. A missing dot and a hidden one both
        // count as none, but the button itself has to be there.
        constexpr int DotTag = 24545;
        const Node* dot = player.find(button)->childByTag(DotTag);
        return dot && dot->isVisible();
    }
};

TEST_F(HubButtons, EachOpensItsFeatureAndTheWayLeadsBack)
{
    using enum GameNumber;
    arrive();
    // The table of features drives the loop, so a new entry is tested without a change here.
    // community_button is left out because it unfolds links in place, with neither a scene nor a
    // dialog to wait for.
    for (const HubFeature& feature : hubFeatures())
        if (feature.button != std::string("community_button")) expectOpens(feature.button, feature.scene);
    for (const char* button : {"stamina_add", "gold_add", "diamond_add"}) expectOpens(button, IapStore);
    expectOpens("avatar", GameSettings);
    expectOpens("free_spin_button", FreeSpin);
    expectOpens("event_halloween_button", ActivityListScene);
    expectOpens("event_halloween_plate", ActivityListScene);
    expectOpens("outfit_label", OutfitPortal);
    expectOpens("design_guide_button", DesignGuideScene);
    // These have no scene of their own, so expectOpens() looks for a dialog.
    for (const char* button :
         {"daily_goal_button", "special_offer_button", "First_recharge_button", "limit_task_button"})
        expectOpens(button);
    expectBooksStayBalanced();
}

TEST_F(HubButtons, ALockedOneNamesItsLevel)
{
    arrive({.cleared = 101});
    for (const HubFeature& feature : hubFeatures()) {
        // A function of 0 means that nothing locks the feature, so there is no level to name.
        if (feature.function == 0) continue;
        const int level = FunctionConfigHelper::getFunctionUnlockTask(feature.function);
        // Keeps EveryFeature an upper bound: a feature that unlocks after it fails here by name.
        EXPECT_LE(level, EveryFeature) << feature.button;
        press(feature.button);
        EXPECT_TRUE(player.sees(TextHelper::fillIn("1167", {{"<level>", TaskConfigHelper::getTaskSerial(level)}})))
            << feature.button;
        EXPECT_EQ(shown(), GameNumber::ChapterMap);
        // Gives the message time to go. Two features can share a level, and the text left by the
        // first would then pass for that of the second.
        player.wait(3);
    }
}

TEST_F(HubButtons, TwoTapsInOneFrameOpenOneThing)
{
    arrive();
    player.wait(1);
    const std::size_t scenes = SceneManager::getInstance()->entries().size();
    // Both places are taken before the first touch, since that touch may already change what
    // find() returns.
    const Vec2 places[] = {Player::middleOf(player.find("design_guide_button")),
                           Player::middleOf(player.find("achievement_button"))};
    // There is no wait between the touches, so both taps are in before another frame runs. The
    // first has to win, with one more scene on the stack and not two.
    for (const Vec2 place : places) {
        Input::get().touchBegan(0, place);
        Input::get().touchEnded(0, place);
    }
    player.wait(2);
    EXPECT_EQ(shown(), GameNumber::DesignGuideScene);
    EXPECT_EQ(SceneManager::getInstance()->entries().size(), scenes + 1);
}

TEST_F(HubButtons, ThoseAtTheSideGoWithTheirTimeAndTheOthersCloseUp)
{
    arrive();
    player.wait(1);
    // Gives the heights of the rows that are there now, in the order of sideButtons(); a row
    // without its layer is passed over.
    const auto heights = [this] {
        std::vector<float> all;
        for (const SideButton& row : sideButtons())
            if (const Node* layer = player.find(std::string(row.name) + "_layer")) all.push_back(layer->y());
        return all;
    };
    const float top = heights().front();
    EXPECT_TRUE(hasDot("free_spin_button"));

    // The first button goes after 86460 seconds, the second after another 691200. Each is seen
    // before its time passes, or its absence afterwards would prove nothing.
    for (const auto& [button, seconds] : {std::pair{"limit_task_button", Day + 60}, {"daily_goal_button", 8 * Day}}) {
        EXPECT_TRUE(player.find(button));
        passTime(seconds);
        player.wait(1.1);
        closePopups();
        EXPECT_FALSE(player.find(button));
        // The rows must stand 96 apart without a gap, the first where it was at the start.
        // exchange() hands out the height due and lowers it for the next row: a top of 900 asks
        // for 900, 804, 708.
        float next = top;
        for (const float height : heights()) EXPECT_EQ(height, std::exchange(next, next - 96)) << "after " << button;
    }
    expectBooksBalance();
}

TEST_F(HubButtons, TheShopTellsOfASaleWhileItLasts)
{
    arrive({.day = 29});
    player.wait(1);
    EXPECT_TRUE(player.find("event_bubblebox_layer"));
    // Day 29 is the last one with the bubble, so a single day more has to take it away.
    nextDay();
    player.wait(1);
    EXPECT_FALSE(player.find("event_bubblebox_layer")) << "the Opening Sale is over";
}

TEST_F(HubButtons, AFingerPointsAtTheWheelUntilSheHasBeenThereThatDay)
{
    arrive();
    ASSERT_TRUE(player.waitFor("free_spin_finger", 2));
    expectOpens("free_spin_button", GameNumber::FreeSpin);
    // The visit itself removes the finger, and it takes a new day and a new arrival to bring it
    // back.
    EXPECT_FALSE(player.find("free_spin_finger"));
    nextDay();
    comeAgain();
    EXPECT_TRUE(player.waitFor("free_spin_finger", 2));
}

TEST_F(HubButtons, VideosAndTheWheelAskForConsent)
{
    arrive();
    // Leaves her with a choice already made, in which advertising is refused.
    const auto withdraw = [] {
        GdprManager::getInstance()->setGdprState(GdprState::Chosen);
        GdprManager::getInstance()->setFunctionIsOpen(GdprFunction::Advertising, false);
    };
    const int gold = count(ItemId::Gold);
    withdraw();
    // Both buttons have to ask first. Closing the question keeps her on the map, and the gold
    // counted below shows that no video has paid.
    for (const char* button : {"getfree_gold_layer", "free_spin_button"}) {
        press(button);
        tap("fourth_2_btn", 7); // closes it without a change
        ASSERT_EQ(shown(), GameNumber::ChapterMap);
    }
    EXPECT_EQ(count(ItemId::Gold), gold);

    // Now the way through the dialogs to a yes: the video then plays without another tap on the
    // bubble, and the gold arrives.
    tap("getfree_gold_layer");
    tap("fourth_1_btn");
    tap("third_2_btn");
    tap("third_accept_btn");
    player.wait(6);
    closePopups();
    EXPECT_GT(count(ItemId::Gold), gold);
    expectBooksBalance();
}

TEST_F(HubButtons, AVideoThatIsNotReadyGivesNothing)
{
    arrive();
    const int gold = count(ItemId::Gold);
    // The bubble must be there before the answer changes, so that its absence after the tap comes
    // from the failed video.
    ASSERT_TRUE(player.waitFor("getfree_gold_layer", 6));
    android.setAnswer(52, "0"); // whether one is ready
    tap("getfree_gold_layer", 6);
    EXPECT_EQ(count(ItemId::Gold), gold);
    EXPECT_FALSE(player.find("getfree_gold_layer"));
    // The hub has to go on answering taps after the failure.
    expectOpens("task_button");
}

TEST_F(HubButtons, EachVideoPaysThoughAReplyIsLost)
{
    arrive();
    const int diamonds = count(ItemId::Diamonds);
    // Only the first film meets the lost reply. Two films at 5 diamonds make 10 in the end: the
    // lost reply may neither cost her a payment nor bring a second one.
    loseNextReply("/mallbuy");
    for (int films = 0; films < 2; ++films) {
        tap("getfree_diamond_layer", 6);
        player.wait(6);
    }
    EXPECT_EQ(count(ItemId::Diamonds), diamonds + 2 * 5);
    expectBooksBalance();
}

TEST_F(HubButtons, ASurveyThatIsAnsweredLateCloses)
{
    // An age of 0 stands for one not given yet, which is what brings up the survey button.
    arrive({.prepare = [](outside::Player& her) { her.age = 0; }});
    const auto submit = [this](const char* first, const char* second) {
        for (const char* key : {"delete", first, second, "button_40035"}) tap(key);
    };
    press("survey_button");
    // The reply to the first entry, 34, is lost, so the form is still open for a second one, 29.
    // After that the form and its button are both gone.
    loseNextReply("/agesurvey");
    submit("number_3", "number_4");
    submit("number_2", "number_9");
    EXPECT_TRUE(player.find("item_detail"));
    EXPECT_FALSE(player.find("number_2"));
    EXPECT_FALSE(player.find("survey_button"));
    expectBooksBalance();
}

// --- all at once ---

class CrowdedHub : public HubButtons, public testing::WithParamInterface<Size> {
protected:
    // The parameter of the test is the size of the screen, handed on to Journey.
    CrowdedHub() : HubButtons(GetParam()) {}

    // As if it weren't turned: buttons are round.
    static Rect placeOf(const Node* node)
    {
        // Uses the node's own scale about its middle and leaves out its rotation: 100 by 80 at a
        // scale of 0.5 gives 50 by 40, from 25 left of the middle and 20 below it.
        const Size size{node->contentSize().width * node->scaleX(), node->contentSize().height * node->scaleY()};
        return {Player::middleOf(node) - Vec2{size.width / 2, size.height / 2}, size};
    }
    static bool overlap(const Rect& a, const Rect& b)
    {
        // Two places must share more than 4 in both directions to count. If one ends at 100, a
        // neighbour that begins at 97 is still clear of it, and one that begins at 95 is not.
        constexpr float Rim = 4; // pictures have a little room around them
        return a.left() + Rim < b.right() && b.left() + Rim < a.right() && a.bottom() + Rim < b.top() &&
               b.bottom() + Rim < a.top();
    }
};

TEST_P(CrowdedHub, NothingCoversAnythingElse)
{
    arrive({.items = {{62901, 3}}, .cleared = 304, .prepare = [](outside::Player& her) { her.age = 0; }});
    GdprManager::getInstance()->setGdprState(GdprState::Chosen);
    // The stack is built anew with GameSettings beneath the map, so that the map has a scene to go
    // back to.
    SceneManager::getInstance()->clear();
    SceneManager::getInstance()->pushScene(GameNumber::GameSettings);
    ASSERT_TRUE(open(GameNumber::ChapterMap, ChapterMapCommand::create(0, 1, 0)));
    closePopups();
    // Static, so that the rows handed to the menu outlive the body of the test. assign() fills
    // them afresh for each screen size, without the states set in the run before.
    static std::vector<SideButton> rows;
    rows.assign(sideButtons().begin(), sideButtons().end());
    std::vector<std::string> names{"back_button",
                                   "survey_button",
                                   "download_layer",
                                   "randombox_button",
                                   "gdpr_icon",
                                   "menu_open",
                                   "getfree_gold_layer",
                                   "getfree_stamina_layer",
                                   "getfree_diamond_layer",
                                   "master_button",
                                   "normal_button",
                                   "bonus_bg",
                                   "avatar_name"};
    for (SideButton& row : rows) {
        // Puts every row on show whatever the day, with a time text for 86340 seconds, a minute
        // short of a full day.
        row.state = [] { return SideButton::State{true, TextHelper::formatDuring(Day - 60), true}; };
        names.push_back(std::string(row.name) + "_button");
    }
    for (const HubFeature& feature : hubFeatures())
        if (feature.place != HubFeature::BottomBar) names.push_back(feature.button);
    map()->getMenu()->initLeftSideButtons(rows);
    map()->getMenu()->need<Node>("download_layer")->setVisible(true);
    player.wait(0.9);
    // Width plus height tells the pictures apart: 2131, 2385 and 2560.
    player.takePicture("hub-crowded-" + std::to_string(static_cast<int>(GetParam().width + GetParam().height)));

    std::map<std::string, Rect> places;
    for (const std::string& name : names) {
        const Node* node = player.find(name);
        ASSERT_TRUE(isOnScreen(node)) << name;
        // Compares each node with those before it, so each pair is met once. The names must
        // differ, as a repeated one would be found to cover itself.
        for (const auto& [other, place] : places) EXPECT_FALSE(overlap(placeOf(node), place)) << name << ", " << other;
        places[name] = placeOf(node);
    }
    // The levels must stay within reach among all the buttons: each is brought into view, tapped
    // and expected to open its dialog.
    for (int level = 1; level <= 4; ++level) {
        map()->moveToLevelToFocus(level);
        tap("level_button_00" + std::to_string(level));
        EXPECT_TRUE(player.find("button_40001")) << level;
        closePopups();
    }
}

INSTANTIATE_TEST_SUITE_P(Screens, CrowdedHub, testing::Values(Size{768, 1363}, Size{1022, 1363}, Size{768, 1792}));

} // namespace
