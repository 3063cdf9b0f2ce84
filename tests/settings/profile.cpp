/*
 * Changes skin, name and frame through the settings and checks that the choice is kept, is paid
 * for once and survives lost or unreadable replies. A name takes two steps: proposeName opens a
 * question, and a second tap on the same button sends it. The last test goes past the screens and
 * asks the server directly, which has to refuse by itself what the screens wouldn't let through.
 */
#include "Classes/game/util/items/ItemIds.h"
#include "tests/settings/Settings.h"

namespace {

// The frame nodes on the screen carry these ids in their names, as in "frame_82601".
constexpr int Daisies = 82601, Roses = 80001;

class Profile : public InSettings {
protected:
    void proposeName(const std::string& name)
    {
        type("nickname_input_label", name);
        tap("button_002");
    }
};

TEST_F(Profile, ANewLookIsKept)
{
    arrive();
    openSettings();
    player.takePicture("settings-account");
    tap("skin_button");
    tap("confirm_btn");
    // Confirming the skin she already wears must not cost a request.
    EXPECT_EQ(servers.journal.count("/setskin"), 0u);

    tap("skin_button");
    player.tap("skin_label");
    player.tap("item03_layer");
    tap("confirm_btn");
    EXPECT_EQ(player.read("skin_label"), "Cocoa");
    expectBooksBalance();
    comeAgain();
    EXPECT_EQ(me().getSkin(), 3);
}

TEST_F(Profile, TheFirstNameIsFreeAndTheNextIsPaidOnce)
{
    // 199 pays for one name but not for two: the first is free and leaves 199, the second costs
    // 100 and leaves 99, which is too little for a third.
    arrive({.items = {{ItemId::Diamonds, 199}}});
    EXPECT_EQ(me().name, "Guest " + std::to_string(code));
    openSettings();
    tap("rename_button");
    player.takePicture("settings-name");
    // A space at the end doesn't make a new name. The last two hold wide and no-break spaces, and
    // marks that steer the direction of text; neither counts as letters, though the strings aren't
    // empty.
    for (const auto& [name, tip] : {std::pair{me().name + " ", "already your name"},
                                    {"ab", "three letters"},
                                    {"\u3000\u00a0", "three letters"},
                                    {"\u200e\u200f\u2066", "three letters"}}) {
        proposeName(name);
        EXPECT_TRUE(player.sees(tip)) << name;
        player.wait(2);
    }
    const std::string odd = "<br>\"Zo\xC3\xAB\"\\";
    proposeName(odd);
    EXPECT_TRUE(player.sees(odd));
    tap("button_002");
    EXPECT_EQ(player.read("name_label"), odd);
    EXPECT_EQ(count(ItemId::Diamonds), 199);
    expectBooksBalance();

    tap("rename_button");
    EXPECT_TRUE(player.sees("100"));
    EXPECT_FALSE(player.sees("free"));
    type("nickname_input_label", "Marigold");
    const auto confirm = [this] {
        tap("button_002");
        tap("button_002");
    };
    expectCountsOnce("/setnick", confirm, [this] { tap("button_001"); });
    EXPECT_EQ(count(ItemId::Diamonds), 99);

    player.wait(1);
    tap("rename_button");
    proposeName("Too poor");
    EXPECT_TRUE(player.sees("don't have enough"));
    EXPECT_EQ(servers.journal.count("/setnick"), 2u);
    comeAgain();
    EXPECT_EQ(me().name, "Marigold");
}

TEST_F(Profile, ANameThatIsKnownLateWasTheFreeOne)
{
    arrive();
    openSettings();
    tap("rename_button");
    // With both replies unreadable, the phone can't tell at first that "Marigold" was accepted.
    // The attempt with "Primrose" has to bring that out: the first name stands, the free change is
    // used up, and the second name waits at the price of 100 instead of being charged unasked.
    for (const char* path : {"/setnick", "/gettransaction"})
        servers.game.listener().addFault({.path = path, .text = "nothing to read"});
    for (const char* name : {"Marigold", "Primrose"}) {
        proposeName(name);
        tap("button_002", 2);
    }
    EXPECT_EQ(player.read("name_label"), "Marigold");
    EXPECT_FALSE(player.sees("free"));
    EXPECT_EQ(player.read("price_label"), "100");
}

TEST_F(Profile, AFrameIsPutOnAndTakenOff)
{
    arrive({.items = {{Daisies, 1}}});
    openSettings();
    tap("frame_bg");
    // A frame she owns stands to the left of one she doesn't.
    EXPECT_LT(Player::middleOf(player.find("frame_82601")).x, Player::middleOf(player.find("frame_80001")).x);
    tap("frame_80001");
    EXPECT_FALSE(player.find("button_40153") && player.sees("Use it"));
    EXPECT_TRUE(player.sees("Get it"));
    tap("frame_82601");
    player.takePicture("settings-frames");
    // The refusal must leave the old frame on and the popup open, so the next tap on the same
    // button can succeed.
    servers.game.listener().addFault({.path = "/setframeid", .rt = 2});
    tap("button_40153");
    EXPECT_TRUE(player.sees("71102"));
    EXPECT_EQ(me().frameId, 0);
    tap("button_40153");
    EXPECT_EQ(me().frameId, Daisies);
    EXPECT_FALSE(player.find("scroll_rect"));
    expectBooksBalance();

    tap("frame_bg");
    // Frame 0 stands for wearing none; it is chosen and sent like the others.
    tap("frame_0");
    tap("button_40153");
    EXPECT_EQ(me().frameId, 0);
    expectBooksBalance();

    // A name whose answer was lost is on the card when the next request has brought it.
    loseNextReply("/setnick");
    tap("rename_button");
    proposeName("Marigold");
    tap("button_002");
    closePopups();
    tap("frame_bg");
    tap("frame_82601");
    tap("button_40153");
    EXPECT_TRUE(player.sees("worked after all"));
    closePopups();
    EXPECT_EQ(player.read("name_label"), "Marigold");
}

TEST_F(Profile, TheServerRefusesWhatTheScreensWould)
{
    arrive();
    // Without diamonds, a name that has to be paid for is refused with 1, which tells it apart
    // from a malformed one.
    wire::Player& other = secondAccount({.items = {{ItemId::Diamonds, 0}}});
    const std::tuple<const char*, std::string, int> cases[] = {
        {"/setnick", R"("nick":"ab")", 9},
        {"/setnick", R"("nick":"two\nlines")", 9},
        {"/setnick", "\"nick\":\"broken\xC3\"", 9},
        {"/setnick", R"("nick":"twenty-one characters")", 9},
        {"/setnick", "\"nick\":\"\u3000\u3164\"", 9},
        {"/setnick", "\"nick\":\"\u200e\u2066\"", 9},
        {"/setnick", R"("nick":"Ann")", 0},
        {"/setnick", R"("nick":"Ann")", 0},
        {"/setnick", R"("nick":"Bea")", 1},
        {"/setskin", R"("skin":4,"makeup_type":1,"hair_type":1,"dress_type":1)", 9},
        {"/setskin", R"("skin":1,"makeup_type":1,"hair_type":3,"dress_type":1)", 9},
        {"/setframeid", "\"frame_id\":" + std::to_string(Roses), 2},
        {"/setframeid", R"("frame_id":310001)", 2},
        {"/iosdel", R"("platform":3)", 9},
    };
    for (const auto& [path, data, code] : cases) EXPECT_EQ(other.ask(path, data), code) << path << ' ' << data;
}

} // namespace
