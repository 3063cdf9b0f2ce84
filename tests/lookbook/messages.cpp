/*
 * Tests the message board and the notifications in her diary. SetUp publishes a look of hers and
 * prepares a second account, Ivy, who writes to it with plain requests, without a page of her own.
 * The cases write first and open the diary afterwards, because it shows what the server holds at
 * that moment. Then they answer, delete or follow an entry and compare the rows with the server's
 * books.
 */
#include "Classes/game/lookbook/rows/LookBookMessageItem.h"
#include "engine/data/Json.h"
#include "tests/support/InLookbook.h"

namespace {

using testing::IsEmpty, testing::SizeIs;

class Messages : public InLookbook {
protected:
    void SetUp() override
    {
        arrive();
        post = publish(code, viewOf("Mine"));
        comeAgain();
        // The name is given before the account is first used, and the cases look for it in the
        // rows.
        other = &secondAccount({.prepare = [](outside::Player& her) { her.name = "Ivy"; }});
    }

    // An addressee of 0 leaves a message on the look, while a player's code makes it an answer to
    // that player. The words are escaped by jsonMember, so quotes and backslashes may be passed as
    // they are.
    void write(const std::string& words, int addressee = 0)
    {
        ASSERT_EQ(other->askAnew("/lbaddmessage",
                                 R"("uid":)" + std::to_string(code) + R"(,"cid":)" + std::to_string(addressee) + ',' +
                                     engine::jsonMember("msg", words) + R"(,"logid":")" + post + R"(","logtm":0)"),
                  0);
    }
    void openDiary(const std::string& tab)
    {
        openLookbook();
        press("tab_diary_layer");
        press(tab);
    }
    QzCellList* listIn(const char* area) { return dynamic_cast<QzCellList*>(player.find(area)->children()[0].get()); }
    // Gathers the rows at the time of the call. After a deletion it has to be called again, as
    // older results may name rows that have moved or gone.
    auto board() { return rowsOf<LookBookMessageItem>(listIn("diary_mes_rect")); }
    void type(const std::string& words)
    {
        player.tap("edit_box");
        player.type(words);
        player.wait(0.3);
    }

    // Refers to the account that secondAccount() returned; it isn't owned here.
    wire::Player* other = nullptr;
    std::string post;
};

TEST_F(Messages, SheAnswersOne)
{
    const std::string words = R"("Hi" \ you, what a look!)", answer = R"(Thanks, "Ivy" \o/)";
    // Written first, this stands last on the board. Eighty wide letters need more than one line,
    // so its row must be higher than the newest.
    write(std::string(80, 'W'));
    write("Where is the dress from?", code);
    write(words);
    openDiary("diary_tab_message_layer");
    ASSERT_THAT(board(), SizeIs(3));
    EXPECT_TRUE(shows("# LOOK : " + words));
    EXPECT_TRUE(shows("YOU : Where is"));
    EXPECT_GT(board()[2]->cellSize.height, board()[0]->cellSize.height);

    press(board()[0], "diary_mes_withdraw_btn");
    player.takePicture("lookbook-messages");
    // Nothing but the prefix and spaces counts as an empty answer and isn't sent.
    type("Reply Ivy:  ");
    press("diary_mes_send_btn");
    EXPECT_TRUE(shows(text(700060)));
    type("Reply Ivy:" + answer);
    expectCountsOnce("/lbaddmessage", [this] { press("diary_mes_send_btn"); });
    EXPECT_FALSE(player.find("diary_mes_send_btn"));

    // Read as Ivy: the prefix must have been cut off, and quotes and backslash must have survived
    // the trip.
    ASSERT_EQ(other->ask("/lbgetmessage", R"("idx":0,"uid":)" + std::to_string(other->code)), 0);
    const auto& got = other->data()["msgs"];
    ASSERT_EQ(got.MemberCount(), 1u);
    EXPECT_EQ(got.MemberBegin()->value["msg"].GetString(), answer);

    // A prefix that she has changed is a part of her message.
    press(board()[0], "diary_mes_withdraw_btn");
    type("Dearest Ivy, see you at the fair");
    press("diary_mes_send_btn");
    // Looks at the request itself, since here the words must go out whole.
    EXPECT_THAT(servers.journal.last("/lbaddmessage")->sent, testing::HasSubstr(R"("Dearest Ivy, see)"));
}

TEST_F(Messages, NobodyFillsHerBoardWithEmptyLines)
{
    write("x");
    // Twenty line breaks before the letter must not make the row any higher than the letter alone
    // does.
    write(std::string(20, '\n') + "x");
    openDiary("diary_tab_message_layer");
    ASSERT_THAT(board(), SizeIs(2));
    EXPECT_EQ(board()[0]->cellSize.height, board()[1]->cellSize.height);
}

TEST_F(Messages, TheBoardGrowsByPagesAndLosesWhatSheDeletes)
{
    // Thirteen messages make a page of ten and a page of three. The newest comes first, so "Number
    // 0" has index 12.
    for (int i = 0; i < 13; ++i) write("Number " + std::to_string(i));
    openDiary("diary_tab_message_layer");
    ASSERT_THAT(board(), SizeIs(10));
    pullUp(listIn("diary_mes_rect"));
    ASSERT_THAT(board(), SizeIs(13));
    EXPECT_EQ(board()[12]->message.messageText, "Number 0");
    pullUp(listIn("diary_mes_rect"));
    EXPECT_TRUE(shows(text(700051)));

    listIn("diary_mes_rect")->scrollToItemByIndex(0);
    player.wait(0.2);
    const Vec2 bin = Player::middleOf(board()[0]->findByName("diary_mes_delete_btn"));
    player.tap(bin);
    player.wait(0.3);
    // This tap comes only 0.3 seconds after the first and must be ignored: 12 messages remain, and
    // "Number 11" is the first.
    player.tap(bin); // under which the next one has moved
    player.wait(0.5);
    EXPECT_EQ(board()[0]->message.messageText, "Number 11");
    EXPECT_THAT(postOf(post).messages, SizeIs(12));
    pullUp(listIn("diary_mes_rect"));
    EXPECT_THAT(board(), SizeIs(12)) << "a list that is read anew has all its pages";
    listIn("diary_mes_rect")->scrollToItemByIndex(0);
    player.wait(0.2);

    press(board()[0], "diary_player_head_bg");
    ASSERT_TRUE(reaches(GameNumber::LookBookOther));
    player.wait(1);
    EXPECT_EQ(player.read("avatar_playname_label"), "Ivy");
    player.takePicture("lookbook-other-empty");
    press("btn_back");
    ASSERT_TRUE(reaches(GameNumber::LookBookHomePage));
    // The way back leads to the diary that she left, not to the tab with which the page usually
    // opens.
    EXPECT_TRUE(player.waitFor("diary_tab_layer"));
}

TEST_F(Messages, NotificationsAreReadAndDeleted)
{
    using Type = outside::Notification::Type;
    // These two come before Ivy's messages, so they stand further down in the list.
    onServer([this](outside::Player& her) {
        for (const Type type : {Type::Present1, Type::GroupPhoto})
            outside::notify(her, {.type = type, .informer = Hazel, .time = now()});
    });
    write("What a lovely dress, where is it from?");
    write("I mean it.", code);
    openDiary("diary_tab_notifications_layer");
    ASSERT_THAT(news(), SizeIs(5));
    EXPECT_TRUE(shows("Ivy has answered you."));
    EXPECT_TRUE(shows("What a lovely dress"));
    EXPECT_TRUE(player.find("tab_diary_reddot"));
    player.takePicture("lookbook-news");

    // When the server refuses, the entry stays unread and the page stays where it is. Only the
    // second press marks it and leads to the board.
    servers.game.listener().addFault({.path = "/lbreadnotify", .rt = 5});
    press(news()[0], "diary_inf_list_bg");
    EXPECT_FALSE(news()[0]->notify.read);
    press(news()[0], "diary_inf_list_bg");
    EXPECT_THAT(board(), SizeIs(2));
    // The server keeps the newest entry last, while the page shows it first.
    EXPECT_TRUE(bookOf(code).notifications.back().read);

    press("diary_tab_notifications_layer");
    EXPECT_FALSE(news()[0]->findByName("diary_inf_new")->isVisible());
    press("diary_inf_edit_label");
    // In editing, the button to delete appears only when something is chosen.
    EXPECT_FALSE(player.find("inf_delete_layer"));
    for (const int index : {1, 2}) press(news()[index], "diary_inf_list_bg");
    player.takePicture("lookbook-news-edit");
    press("inf_delete_layer");
    ASSERT_THAT(news(), SizeIs(3));
    // With 1 and 2 taken out, the entry from index 3 moves up to 1.
    EXPECT_EQ(news()[1]->notify.type, LookBookNotifyItem::Present1);
    EXPECT_THAT(bookOf(code).notifications, SizeIs(3));

    press("inf_checkall_layer");
    press("inf_delete_layer");
    EXPECT_THAT(bookOf(code).notifications, IsEmpty());
    EXPECT_TRUE(player.find("diary_inf_empty_layer"));
    for (const char* name : {"tab_diary_reddot", "diary_inf_edit_label", "inf_checkall_layer"})
        EXPECT_FALSE(player.find(name)) << name;
}

TEST_F(Messages, MarkupInNamesAndWordsIsShownAsWritten)
{
    const std::string name = "<br>Ivy", words = R"(<font size="90">Hi</font>)";
    // The name is changed on the server before Ivy writes, so that the notifications made from it
    // carry the markup as well.
    onServer([&](outside::Player& her) { her.name = name; }, other->code);
    write(words);
    write(words, code);
    // The notice grows to more than 750 characters and ends in something like a tag. Sent last, it
    // is the first row, and its end must be neither cut off nor swallowed.
    std::string notice = "Dear all,";
    for (int i = 0; i < 30; ++i) notice += " the lane is being swept,";
    notice += " mind your <hems>.";
    onServer([&](outside::Player& her) { outside::notify(her, {.informer = code, .time = now(), .content = notice}); });
    openDiary("diary_tab_notifications_layer");
    EXPECT_GT(Player::middleOf(news()[0]).y - Player::middleOf(news()[1]).y, 250) << "it has all the room it needs";
    // The last element is made a std::string because all elements of the list must have one type.
    for (const std::string& shown :
         {words, name + " has answered you.", "from " + name, std::string("mind your <hems>.")})
        EXPECT_TRUE(shows(shown)) << shown;
    press("diary_tab_message_layer");
    EXPECT_TRUE(shows("# LOOK : " + words));

    press(board()[0], "diary_player_head_bg");
    ASSERT_TRUE(reaches(GameNumber::LookBookOther));
    press("block_btn");
    EXPECT_TRUE(shows("You and " + name + " won't"));
}

} // namespace
