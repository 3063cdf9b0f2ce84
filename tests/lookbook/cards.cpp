/*
 * Works the greeting card screens by taps, drags and typing, and checks what they show against
 * what the player owns and what the server has recorded. A test lets her arrive with chosen goods,
 * publishes looks if the card needs them, and has her come again before openCard shows the editor.
 * There button_40072 leads from the looks to the papers and on to the card itself. Purchases go
 * through buy, and several tests end by checking that the books balance.
 */
#include "Classes/game/lookbook/cards/GreetingCardScene.h"
#include "Classes/game/lookbook/cards/GreetingCardTempDialog.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/tables/Events.h"
#include "engine/core/Events.h"
#include "outside/server/lookbook/GreetingCards.h"
#include "tests/support/InLookbook.h"
#include "tests/support/OwnTables.h"

namespace {

constexpr int FreeTemplate = 2030001, Postcard = 2030002, Starlight = 2030003;
constexpr int GardenCard = 2010001, Porthole = 2010002, PlainPaper = 2020001, DaisyPaper = 2020002, Ribbons = 50004;

class Cards : public InLookbook {
protected:
    void buy(const std::string& cell)
    {
        press(cell);
        press("button_002");
    }
    // Gives null if another scene came up instead, so callers assert on the result before they go
    // on.
    GreetingCardScene* openCard()
    {
        auto* scene =
            dynamic_cast<GreetingCardScene*>(open(GameNumber::GreetingCardScene, GreetingCardCommand::create()));
        player.wait(1);
        return scene;
    }
    void share()
    {
        press("share_btn");
        player.wait(2);
        press("share_facebook");
        player.wait(2);
    }
};

TEST_F(Cards, TemplatesAreClaimedAndBought)
{
    arrive({.items = {{ItemId::Diamonds, 50}}});
    openLookbook();
    press("greetingcard_bg");
    EXPECT_EQ(count(FreeTemplate), 1);
    closePopups();
    player.takePicture("lookbook-templates");

    // The Postcard costs 40 diamonds, which leaves 10 of the 50.
    expectCountsOnce("/cardtemplate", [this] { buy("template_" + std::to_string(Postcard)); });
    closePopups();
    EXPECT_EQ(count(Postcard), 1);
    EXPECT_EQ(player.read("diamond_label"), "10");

    press("template_" + std::to_string(Starlight));
    player.takePicture("lookbook-template-ways");
    closePopups();
    press("diamond_add");
    ASSERT_TRUE(reaches(GameNumber::IapStore));
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    player.wait(1);
    press("back_button");
    EXPECT_TRUE(player.find("hot_moment_btn"));
    press("greetingcard_bg");
    player.pressBack();
    player.wait(1);
    EXPECT_TRUE(player.find("hot_moment_btn")) << "the key closes the frames, not the lookbook";
    // Counted after the frames were opened a second time, so another request sent by that opening
    // would exceed the two.
    EXPECT_EQ(servers.journal.count("/cardtemplate"), 2u);
    expectBooksBalance();

    // With skin 1 the check below couldn't tell a skin carried into the dressing room from a fixed
    // 1.
    const int skin = GameManager::getInstance()->playerData.getSkin();
    ASSERT_NE(skin, 1);
    press("greetingcard_bg");
    press("cancel_btn");
    ASSERT_TRUE(reaches(GameNumber::FreeDressRoom));
    EXPECT_EQ(dynamic_cast<RoomBase&>(*PBase::getInstance()).getRoomModel()->outfit().skin, skin);
}

TEST_F(Cards, TheEditorsDialogReportsWhatWasConfirmed)
{
    arrive({.items = {{ItemId::Diamonds, 45}}});
    std::vector<int> chosen;
    Events::get().on(PBase::getInstance(), "EVENT_SELECTGREETINGCARDTEMP",
                     [&](Event& event) { chosen.push_back(event.valueOr(-1)); });
    // Opens the dialog with the card chosen before, does the taps and confirms. Each call should
    // add one number to chosen; an event without a value would add -1.
    const auto choose = [&](int before, const std::function<void()>& taps) {
        showGreetingCardTempDialog(PBase::getInstance(), before);
        player.wait(0.6);
        taps();
        press("button_40075");
    };
    const auto isMarked = [this](int card) {
        return player.find("letter_" + std::to_string(card))->findByName("letter_choice_icon")->isVisible();
    };
    choose(0, [&] {
        player.takePicture("lookbook-template-dialog");
        EXPECT_FALSE(isMarked(0)) << "she hasn't chosen yet";
        press("letter_0");
        EXPECT_TRUE(isMarked(0));
    });
    choose(0, [this] { press("letter_" + std::to_string(FreeTemplate)); });
    // Buying the Postcard doesn't select it: the dialog still reports the FreeTemplate it was
    // opened with. The price of 40 leaves 5 of the 45 diamonds.
    choose(FreeTemplate, [this] {
        buy("letter_" + std::to_string(Postcard));
        player.tap("item_detail");
        player.wait(1);
        EXPECT_EQ(player.read("gem_label"), "5");
    });
    // Confirmed without a tap and with 0 as the card before, the dialog reports the Postcard she
    // now owns, the fourth number in the list below.
    choose(0, [] {});
    choose(Postcard, [this] { press("letter_0"); });
    EXPECT_THAT(chosen, testing::ElementsAre(0, FreeTemplate, FreeTemplate, Postcard, 0));
    expectBooksBalance();
}

TEST_F(Cards, SheMakesOneAndFindsItAgain)
{
    arrive({.items = {{ItemId::Gold, 600}, {Ribbons, 25}, {GardenCard, 1}, {PlainPaper, 1}}});
    for (const int dress : {320003, 320005, 320001}) publish(code, viewOf("", dress));
    comeAgain();
    ASSERT_TRUE(openCard());
    // Nothing has been changed yet, so the key leads straight to the map. Once a card is begun,
    // leaving has to be confirmed, as the end of this test shows.
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::ChapterMap));
    player.wait(1);
    ASSERT_TRUE(openCard());
    player.takePicture("card-posts");
    player.drag("look_2", {-400, 0});
    player.wait(1);
    press("look_3");
    press("button_40072");
    player.takePicture("card-papers");
    expectCountsOnce("/buyletterpaper", [this] { buy("letter_" + std::to_string(DaisyPaper)); });
    EXPECT_EQ(count(ItemId::Gold), 100);
    press("letter_" + std::to_string(DaisyPaper));
    press("button_40072");
    player.takePicture("card-first");

    buy("template_" + std::to_string(Porthole));
    // The Porthole is paid in ribbons, 20 of the 25. Its window is 620 wide and that of the
    // GardenCard 600, so the width tells which template is in use.
    EXPECT_EQ(player.read("ribbon_label"), "5");
    EXPECT_EQ(player.find("card_move_mask")->contentSize().width, 620);
    const std::string greeting = R"(Dear "Marigold", the sea is lovely \o/ and so am I. Back on Sunday!)";
    press("letter_layer");
    player.takePicture("card-writing");
    player.tap("mood_input_label_field");
    player.type(greeting);
    player.wait(0.3);
    press("button_002");
    EXPECT_FALSE(player.sees(text(7132032)));

    const auto placeOf = [this](const char* name) { return player.find(name)->position(); };
    // The first drag runs from (300, 900) to (330, 860), which is the same 30 and -40. The second
    // moves the letter and must leave the look where it is.
    const Vec2 look = placeOf("look_layer") + Vec2{30, -40};
    player.drag(Vec2{300, 900}, {330, 860});
    player.drag("letter_layer", {-370, 0});
    EXPECT_NEAR(placeOf("look_layer").distance(look), 0, 1);
    const Node* paper = player.find("letter_layer");
    // A middle at half the paper's width means that its left edge lies at 0.
    EXPECT_NEAR(Player::middleOf(paper).x, paper->contentSize().width / 2, 1) << "it stops at the edge";
    player.drag("letter_layer", {120, 20});
    const Vec2 letter = placeOf("letter_layer");
    press("template_pickup_btn");
    player.takePicture("card-written");

    // The way through the store leaves the editor and comes back to it. Text, letter position,
    // template, look position and the chosen look must all survive that.
    press("ribbon_add");
    press("button_001");
    ASSERT_TRUE(reaches(GameNumber::IapStore));
    player.wait(1);
    player.takePicture("card-ribbons");
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::GreetingCardScene));
    player.wait(1);
    EXPECT_FALSE(player.find("choose_popup"));
    EXPECT_TRUE(player.sees(greeting));
    EXPECT_EQ(placeOf("letter_layer"), letter);
    EXPECT_EQ(player.find("card_move_mask")->contentSize().width, 620) << "it is the Porthole still";
    EXPECT_NEAR(placeOf("look_layer").distance(look), 0, 1);
    press("look_choose_btn");
    EXPECT_TRUE(player.find("look_3")->findByName("look_choice_icon")->isVisible());
    press("button_40075");

    player.pressBack();
    press("button_001");
    EXPECT_TRUE(player.sees(greeting)) << "she has stayed";
    press("btn_back");
    press("button_002");
    EXPECT_TRUE(reaches(GameNumber::ChapterMap));
    expectBooksBalance();
}

TEST_F(Cards, LooksWhoseListGotLostAreAskedForAgain)
{
    arrive({.items = {{GardenCard, 1}}});
    publish(code, viewOf(""));
    comeAgain();
    // The fault has to be in place before the editor opens, so that its request for the looks
    // fails. The look found below must then come from asking again.
    servers.game.listener().addFault({.path = "/lbgetselflogs", .rt = 5});
    ASSERT_TRUE(openCard());
    press("look_choose_btn");
    EXPECT_TRUE(player.find("look_1"));
}

TEST_F(Cards, ThreeSharesADayBringAChance)
{
    OwnTables tables;
    tables.set<ActivityTemplate>(
        {{.Key = "3201", .ActivityType = 14, .OpenType = 1, .StartTime = 2030010711, .OpenTime = 240, .Platform = 3}});
    arrive({.items = {{GardenCard, 1}}});
    publish(code, viewOf(""));
    comeAgain();
    ASSERT_TRUE(openCard());
    // Two steps, past the looks and the papers, lead to the card, where it can be shared.
    press("button_40072");
    press("button_40072");
    for (int number = 1; number <= 4; ++number) {
        share();
        if (player.find("item_detail")) press("item_detail");
        player.wait(1);
        // The first three shares show the message and need button_001 to close it. The fourth
        // brings no chance, so there is nothing to close.
        EXPECT_EQ(shows(text(2483)), number <= 3) << number;
        if (number == 1) player.takePicture("card-shared");
        if (number <= 3) press("button_001");
        ASSERT_TRUE(player.waitFor("share_btn"));
    }
    // Server and game must agree on three chances after four shares.
    onServer([](outside::Player& her) { EXPECT_EQ(her.state<outside::CardChances>().events[3201].left, 3); });
    EXPECT_EQ(GameManager::getInstance()->activityData.getGreetingCardsActivityData(3201).allTime, 3);
    expectBooksBalance();
}

TEST_F(Cards, TheFirstDesignCostsNothing)
{
    arrive({.items = {{ItemId::Gold, 600}, {Ribbons, 25}}});
    publish(code, viewOf("", 320003));
    comeAgain();
    ASSERT_TRUE(openCard());
    press("button_40072");
    press("button_40072");
    const auto widthOfWindow = [this] { return player.find("card_move_mask")->contentSize().width; };
    EXPECT_EQ(widthOfWindow(), 600);
    buy("template_" + std::to_string(Porthole));
    EXPECT_EQ(widthOfWindow(), 620);
    // No confirmation is needed to go back to the GardenCard, though she arrived without it. The
    // Porthole was paid in ribbons, so all 600 gold are still there.
    press("template_" + std::to_string(GardenCard));
    EXPECT_EQ(widthOfWindow(), 600);
    EXPECT_EQ(count(ItemId::Gold), 600);
}

TEST_F(Cards, TheGuideFetchesTheFirstGoodsOnce)
{
    arrive();
    GreetingCardScene* scene = openCard();
    ASSERT_TRUE(scene);
    player.takePicture("card-no-posts");
    press("button_40072");
    EXPECT_TRUE(player.find("look_nolook_layer"));

    std::vector<bool> succeeded;
    // The callback hears of a failure and then of a success, yet the goods are added once: card
    // and paper together make two.
    expectCountsOnce("/addinititem", [&] {
        scene->onGetFreeGoodsGuideReq([&](int result) { succeeded.push_back(result == 0); });
        player.wait(1);
    });
    EXPECT_THAT(succeeded, testing::ElementsAre(false, true));
    EXPECT_EQ(count(GardenCard) + count(PlainPaper), 2);
}

} // namespace
