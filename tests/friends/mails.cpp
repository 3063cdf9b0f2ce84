/*
 * Plays through the mailbox as a player does: letters, gifts of stamina and results of contests
 * are opened, claimed and refused. Each test first arranges the server's world with one of the
 * arrive helpers, then opens the box and taps. What the client shows is afterwards held against
 * the server's own state or its journal of requests. The order matters, since a letter changed on
 * the server after the box was opened is still listed by the client.
 */
#include "tests/friends/Lane.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/net/Attempts.h"
#include "engine/animation/Action.h"

using outside::Mail;

namespace {

class Mailbox : public Lane {
protected:
    // Counts the client's own list, so a gift that the server has already given or dropped still
    // counts here until the client removes it.
    static int gifts()
    {
        return static_cast<int>(MailManager::getInstance()->getMails(MailBase::Friend, false).size());
    }
    // A running action on the button is all that is asked for, whatever the action is.
    bool buttonShakes() const { return ActionManager::get().count(player.find("mail_button")) > 0; }
    // The only letter that she finds.
    void arriveWith(const Mail& mail)
    {
        arrive({.prepare = [&](outside::Player& her) {
            her.mails.clear();
            // The time is set after sending because back() is the new letter only then. Clearing
            // first makes it the only one.
            her.send(mail);
            her.mails.back().time = now();
        }});
    }
};

TEST_F(Mailbox, SheReadsHerFirstLettersAndTakesWhatTheyBring)
{
    arrive({.cleared = 0});
    // Both are read before anything is claimed, as the later sums build on them: 300 gold from the
    // first letter, then 120 + 80 gold and 4 stamina from those that are taken together.
    const int gold = count(ItemId::Gold), stamina = count(ItemId::Stamina);
    EXPECT_TRUE(player.waitUntil([this] { return buttonShakes(); }, 2));
    openMailbox();
    player.takePicture("mail-letters");

    tapText("Welcome to Ribbon Lane!");
    EXPECT_TRUE(player.sees("Your neighbours"));
    EXPECT_FALSE(player.find("anrrow_spr"));
    player.takePicture("mail-welcome");
    expectCountsOnce("/getmailreward", [this] { player.tap("button_40016"); });
    takeRewards();
    EXPECT_EQ(count(ItemId::Gold), gold + 300);
    EXPECT_FALSE(player.sees("Welcome to Ribbon Lane!"));

    tapText("A parcel from the attic");
    player.takePicture("mail-parcel");
    EXPECT_TRUE(player.find("anrrow_spr"));
    // The arrow hints at prizes beyond the edge. Dragged 250 to the left, the row has reached its
    // end and the arrow must be gone.
    player.drag("item_scroll_rect", {-250, 0});
    player.wait(1);
    EXPECT_FALSE(player.find("anrrow_spr"));
    player.tap("title_close");
    for (int times = 0; times < 2; ++times) {
        tapText("News from the notice board");
        EXPECT_FALSE(player.find("button_40016"));
        player.takePicture("mail-notice");
        player.tap("title_close");
    }
    // Four openings make three requests: the welcome, the parcel and the notice, whose second
    // opening uses the text that was fetched before.
    EXPECT_EQ(servers.journal.count("/maildetail"), 3u) << "a text is fetched once";

    player.wait(1);
    expectCountsOnce("/getallmailrewards", [this] { player.tap("button_40147"); });
    takeRewards();
    EXPECT_EQ(count(ItemId::Gold), gold + 300 + 120 + 80);
    EXPECT_EQ(count(ItemId::Stamina), stamina + 4);
    EXPECT_FALSE(player.sees("Take all"));
    player.takePicture("mail-read");
    player.tap("title_close");
    player.wait(1);
    EXPECT_FALSE(buttonShakes());
    // The button is looked at again after this comparison, so that neither the client's view nor
    // the server's brings the shaking back.
    expectBothAgree();
    EXPECT_FALSE(buttonShakes());
}

TEST_F(Mailbox, GiftsAreTakenUntilTheDaysAllowanceIsUsedUp)
{
    arriveWithFriends(22,
                      {.items = {{ItemId::Stamina, 0}}, .prepare = [](outside::Player& her) { her.mails.clear(); }});
    const auto sentBack = [this] { return known().state<outside::Friendships>().giftDays.size(); };
    openMailbox();
    const int all = gifts();
    // Fifteen gifts will use up the allowance, 30 at 2 each. More than 16 leaves at least two, so
    // that there is still one to be refused.
    ASSERT_GT(all, 16);
    EXPECT_EQ(player.read("friends_energy_limit_label"), "30") << "it opens where the news are";
    player.takePicture("mail-gifts");

    // She believes in other stamina at the second try.
    expectCountsOnce(
        "/rcvstamina", [this] { tapText("Take it"); },
        [this] {
            // This raises only the client's number. Had it added the gift to its own count, it
            // would show 3; the 2 expected below proves that the server's total replaces it.
            ItemDataManager::getInstance()->changeStamina(1, false);
            tapText("Take it");
        });
    takeRewards();
    EXPECT_EQ(count(ItemId::Stamina), 2);
    EXPECT_EQ(gifts(), all - 1);
    EXPECT_EQ(sentBack(), 0u);

    // From here on a gift is answered with one in return. Before this tap sentBack() is 0,
    // although a gift has been taken.
    player.tap("friends_auto_bg");
    tapText("Take it");
    takeRewards();
    EXPECT_TRUE(player.seesSoon("back to 1 of"));
    player.wait(0.5);
    player.takePicture("mail-sent-back");
    player.tap("button_001");
    player.wait(1);

    player.tap("button_40014");
    takeRewards();
    // 13 gifts are left of the day's 15: one was taken without a return and one with it. So 1 + 13
    // = 14 are sent back, and 15 * 2 = 30 stamina have come in.
    EXPECT_TRUE(player.seesSoon("back to 13 of"));
    player.wait(0.5);
    player.tap("button_001");
    EXPECT_EQ(count(ItemId::Stamina), 30);
    EXPECT_EQ(gifts(), all - 15);
    EXPECT_EQ(sentBack(), 14u);
    // The allowance is spent while gifts remain, so this tap must end in a message and change
    // nothing.
    tapText("Take it");
    EXPECT_TRUE(isTold("1672"));
    EXPECT_EQ(player.read("friends_energy_limit_label"), "0");
    expectBothAgree();

    // The new day opens the gifts again. With more stamina than fits she is asked first.
    openMailbox();
    // She leaves the gifts for another tab, so that the label read after nextDay() shows that the
    // new day has brought her back to them.
    player.tap("competition_bg");
    player.takePicture("mail-empty");
    nextDay();
    EXPECT_EQ(player.read("friends_energy_limit_label"), "30");
    player.tap("friends_notice_auto_label");
    tapText("Take it");
    takeRewards();
    player.tap("button_40014");
    ASSERT_TRUE(player.seesSoon("So much energy!"));
    player.wait(0.5);
    // Still 30 + 2 while the question is open: nothing is added before she agrees.
    EXPECT_EQ(count(ItemId::Stamina), 32);
    player.tap("button_001");
    takeRewards();
    EXPECT_GT(count(ItemId::Stamina), 32);
    expectBothAgree();
}

TEST_F(Mailbox, OnlyANewDayTurnsFromTheLettersToTheGifts)
{
    arrive({});
    openMailbox();
    const std::size_t saves = sent("/getsave");
    // Makes the client fetch its save again, exactly once. That refresh must leave the open tab
    // alone, whereas the one of a new day must not.
    Attempts::getInstance()->onPaid(true);
    player.wait(2);
    EXPECT_EQ(sent("/getsave"), saves + 1);
    EXPECT_TRUE(player.sees("Welcome to Ribbon Lane!"));
    nextDay();
    player.wait(2);
    EXPECT_FALSE(player.sees("Welcome to Ribbon Lane!"));
}

TEST_F(Mailbox, AGiftWhoseAnswerCameLateHasLeftTheList)
{
    arriveWithFriends(4, {.prepare = [](outside::Player& her) { her.mails.clear(); }});
    openMailbox();
    // The server carries out the request but its answer is lost, so for a while the client lists a
    // gift that has been given already.
    loseNextReply("/rcvstamina");
    tapText("Take it");
    player.wait(3);
    player.tap("button_40014");
    takeRewards();
    EXPECT_EQ(std::ranges::count(player.texts(), "Take it"), gifts());
    // 30 - 2: the gift counts once against the allowance, however often it was asked for.
    EXPECT_EQ(player.read("friends_energy_limit_label"), "28");
    expectBothAgree();
}

TEST_F(Mailbox, NoStaminaOfALetterIsLostUnasked)
{
    arriveWith({.kind = Mail::Game, .type = 6, .title = "Cake", .content = "Yum", .items = {{ItemId::Stamina, 20}}});
    // 994 + 20 = 1014 is more than she can hold. The journal must stay empty of the claim, because
    // the question has to come before the request: once the server has answered, the letter is
    // spent.
    ItemDataManager::getInstance()->setItemCountById(ItemId::Stamina, 994);
    openMailbox();
    tapText("Cake");
    player.tap("button_40016");
    EXPECT_TRUE(player.seesSoon("So much energy!", 2));
    EXPECT_EQ(servers.journal.count("/getgamemailreward"), 0u);
}

TEST_F(Mailbox, AGiftThatHasRunOutMeanwhileGivesNothing)
{
    arriveWithFriends(3, {.prepare = [](outside::Player& her) { her.mails.clear(); }});
    openMailbox();
    onServer([this](outside::Player& her) {
        // An expiry equal to the present second already counts as past.
        for (Mail& mail : her.mails) mail.expire = now();
    });
    tapText("Take it");
    EXPECT_TRUE(isTold("2205"));
    EXPECT_EQ(gifts(), 2);
    expectBooksBalance();
}

TEST_F(Mailbox, ALetterThatIsGoneOrTooOldGivesNothing)
{
    arrive();
    const int gold = count(ItemId::Gold);
    // The fault serves a single request. The first tap therefore fails without opening the box,
    // and openMailbox() below gets a true list.
    servers.game.listener().addFault({.path = "/maillist", .rt = 1});
    player.tap("mail_button");
    EXPECT_TRUE(isTold("400002"));
    EXPECT_FALSE(player.find("mail_box_bg"));

    openMailbox();
    tapText("Found in the hem");
    // The letter expires while it lies open, and later all of them vanish. The client still shows
    // both states as they were, so each tap reaches the server and brings its own answer: 2205 for
    // a claim too late, 2204 for a claim on nothing, 2203 for a text that is gone.
    onServer([this](outside::Player& her) {
        for (Mail& mail : her.mails) mail.expire = now();
    });
    player.tap("button_40016");
    EXPECT_TRUE(isTold("2205"));
    onServer([](outside::Player& her) { her.mails.clear(); });
    player.tap("button_40016");
    EXPECT_TRUE(isTold("2204"));
    player.tap("title_close");
    tapText("Welcome to Ribbon Lane!");
    EXPECT_TRUE(isTold("2203"));
    player.tap("button_40147");
    EXPECT_TRUE(isTold("2204"));
    EXPECT_EQ(count(ItemId::Gold), gold);
    expectBooksBalance();
}

TEST_F(Mailbox, SomeKindsHaveWordsAndRequestsOfTheirOwn)
{
    const outside::Items prize{{ItemId::Diamonds, 7}};
    const struct {
        Mail mail;
        // What the list shows, what the opened letter must contain, and the request that claims
        // the prize; a null claim marks a letter with nothing to take. The words can be derived:
        // content "3" of a HotRank letter is shown as "3rd".
        const char *title, *words, *claim;
    } letters[] = {
        {{.kind = Mail::HotRank, .content = "3", .items = prize}, "Lookbook, issue 5", "3rd", "/lbgethotpopreward"},
        {{.kind = Mail::EventRank, .title = "Tea & cake", .content = "100%", .items = prize},
         "A prize from the lookbook events",
         "Tea & cake",
         "/lbgetsponsorhotpopreward"},
        {{.kind = Mail::Game, .type = 6, .title = "Your order", .content = "Thanks", .items = prize, .offer = 1},
         "Your order",
         "Thanks",
         "/getgamemailreward"},
        {{.kind = Mail::Game, .type = 2, .content = "x;y;1,9,2"},
         "Your group photo has changed",
         "\"The words aren't suitable\".",
         nullptr},
    };
    for (const auto& [mail, title, words, claim] : letters) {
        SCOPED_TRACE(title);
        arriveWith(mail);
        // Read anew for each letter, because arriveWith() has just begun another visit.
        const int diamonds = count(ItemId::Diamonds);
        openMailbox();
        EXPECT_FALSE(player.sees(" left")) << "it never expires";
        tapText(title);
        EXPECT_TRUE(player.sees(words));
        player.takePicture("mail-kind-" + std::to_string(mail.kind) + "-" + std::to_string(mail.type));
        if (!claim) continue;
        expectCountsOnce(claim, [this] { player.tap("button_40016"); });
        takeRewards();
        EXPECT_EQ(count(ItemId::Diamonds), diamonds + 7);
        EXPECT_THAT(MailManager::getInstance()->getMails(~0, true), testing::IsEmpty());
    }
    // The journal covers all four visits. Just one letter carries an offer, so one report of a
    // payment may go to a host other than the game's.
    const auto tellsOfPayment = [](const outside::Journal::Entry& entry) {
        return entry.host != "game" && entry.sent.find("$product_id") != std::string::npos;
    };
    EXPECT_EQ(std::ranges::count_if(servers.journal.entries(), tellsOfPayment), 1) << "the web shop's order";
}

TEST_F(Mailbox, ResultsOfContestsHaveATabOfTheirOwn)
{
    arrive({.prepare = [](outside::Player& her) { her.mails.clear(); }});
    player.wait(0.5);
    // A fault with a text replaces the whole reply, which lets contests appear that the server's
    // world doesn't have. Both are listed but only 8 is receivable, so the claimed icon belongs to
    // 7.
    servers.game.listener().addFault({.path = "/maillist", .text = R"({"data":{"rt":0,"mailList":{"competition":{
        "list":[{"com_id":7,"time":1894000000,"title":"Rainy Day"},{"com_id":8,"time":1894100000,"title":"First Snow"}],
        "receivable":[8]}}}})"});
    openMailbox();
    EXPECT_TRUE(player.sees("Rainy Day") && player.sees("First Snow"));
    EXPECT_TRUE(player.find("competition_entry_claimed_icon"));
    player.takePicture("mail-contests");
}

} // namespace
