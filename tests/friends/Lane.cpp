/*
 * Steps and checks shared by tests that play through the friends scene and the mailbox.
 * Friendships are set up on the simulated server, the player comes again to meet them, and the
 * helpers then tap through the scenes as a player would, waiting for each to settle. At the end
 * the game's own friends and mails are compared with the server's. The ASSERT checks leave just
 * the helper they stand in, so a test goes on after one has failed.
 */
#include "tests/friends/Lane.h"

#include "engine/text/Label.h"

void Lane::arriveWithFriends(int number, Start start)
{
    arrive(start);
    onServer([](outside::Player& her) { her.name = "Lina"; });
    onWorld([&](outside::World& world) {
        // Friends have consecutive codes: a number of 3 means Tilly, Tilly + 1 and Tilly + 2.
        for (int i = 0; i < number; ++i) outside::befriend(world.players.at(code), world.players.at(Tilly + i), now());
    });
    comeAgain();
}

outside::Player Lane::known(int playerCode)
{
    // A copy can be read after the callback has ended and keeps its values when the server's
    // player changes.
    outside::Player copy;
    onServer([&](outside::Player& her) { copy = her; }, playerCode);
    return copy;
}

// --- the friends scene ---

void Lane::openFriends()
{
    player.wait(0.5);
    if (!player.find("friend_button")) player.tap("menu_open");
    player.wait(0.5);
    player.tap("friend_button");
    ASSERT_TRUE(reaches(GameNumber::FriendScene));
    player.waitFor("game_friend_layer");
    player.wait(0.2);
}

void Lane::openAddMenu()
{
    player.tap("friend_add_button");
    player.waitFor("friend_add_default_layer");
    settle();
}

std::vector<int> Lane::idsIn(FriendScroll::Kind list) const
{
    std::vector<int> ids;
    if (const FriendScroll* rows = scene()->scroll(list))
        for (const FriendRow* row : rows->rows<FriendRow>()) ids.push_back(row->friendId());
    return ids;
}

void Lane::tapIn(FriendScroll::Kind list, int id, const std::string& part)
{
    FriendScroll* rows = scene()->scroll(list);
    FriendRow* row = rows ? rows->getFriendById(id) : nullptr;
    ASSERT_TRUE(row) << id << " has no row";
    // The row is scrolled into view before its part is looked up and tapped, and the list gets two
    // frames to move.
    rows->scrollToRow(rows->getItemIndex(row));
    player.step(2);
    auto* node = row->parts().find<Node>(part);
    ASSERT_TRUE(node && node->isVisible()) << id << " shows no " << part;
    player.tap(node);
}

void Lane::search(const std::string& text, bool byId)
{
    player.tap(byId ? "search_id_box_label" : "search_box_label");
    player.type(text);
    player.tap(byId ? "search_id_exec_button" : "search_exec_button");
}

void Lane::tapRoom()
{
    player.tap(Vec2{200, 700});
    settle();
}

void Lane::settle()
{
    player.wait(2.2);
    EXPECT_FALSE(PBase::getInstance()->isCovered());
}

// --- the mailbox ---

void Lane::openMailbox()
{
    player.tap("mail_button");
    player.waitFor("mail_box_bg");
    player.wait(0.5);
}

void Lane::tapText(const std::string& text)
{
    player.wait(1.1); // rows rest for a second after a tap
    // Goes depth first and returns the first label whose text matches exactly. An invisible node
    // ends the search below it, so text on a hidden panel isn't found.
    const std::function<Node*(Node*)> labelIn = [&](Node* node) -> Node* {
        if (!node->isVisible()) return nullptr;
        if (const auto* label = dynamic_cast<Label*>(node); label && label->text() == text) return node;
        for (Node* child : node->children())
            if (Node* found = labelIn(child)) return found;
        return nullptr;
    };
    Node* label = labelIn(player.scene());
    ASSERT_TRUE(label) << text << " isn't there";
    player.tap(label);
    player.wait(0.6);
}

void Lane::takeRewards()
{
    ASSERT_TRUE(player.waitFor("item_detail", 3));
    // Rewards come one after another, so it goes on until none shows up within 0.4 s. The limit of
    // 20 ends the loop if one doesn't close.
    for (int shown = 0; shown < 20 && player.waitUntil([this] { return player.find("item_detail"); }, 0.4); ++shown) {
        player.wait(0.8);
        player.tap("item_detail");
        player.wait(0.5);
    }
}

// --- what must be so ---

testing::AssertionResult Lane::isTold(const char* textId)
{
    // The search uses the text up to the first space at or after index 18, or all of it if there
    // is none. An empty text counts as a failure, since it would match anything.
    const std::string text = TextHelper::translateEntryById(textId);
    // A tip breaks into lines between words.
    if (text.empty() || !player.seesSoon(text.substr(0, text.find(' ', 18)), 4))
        return testing::AssertionFailure() << "no \"" << text << "\" among " << testing::PrintToString(player.texts());
    player.wait(3);
    settle();
    return testing::AssertionSuccess();
}

void Lane::expectSameLists()
{
    const outside::Player her = known();
    // As sets they compare without regard to order. Mail that has expired may still lie on the
    // server, so it is left out there before the comparison.
    std::set<int> friends, mails, kept;
    for (const Friend* other : FriendManager::instance()->getFriendsByFriendType(FriendType::Game)) {
        friends.insert(other->id);
        EXPECT_TRUE(known(other->id).friends.contains(code)) << other->id << " doesn't know of it";
        EXPECT_EQ(other->staminaWait().has_value(), outside::secondsToNextGift(her, other->id, now()) > 0) << other->id;
    }
    EXPECT_EQ(friends, her.friends);
    for (const MailBase* mail : MailManager::getInstance()->getMails(~0, false)) mails.insert(mail->id);
    for (const outside::Mail& mail : her.mails)
        if (!mail.isExpired(now())) kept.insert(mail.id);
    EXPECT_EQ(mails, kept);
    expectBooksBalance();
}

void Lane::expectBothAgree()
{
    // New mail comes by itself. What is gone must have left the mailbox already.
    MailManager::getInstance()->reqGetMails();
    player.wait(0.2);
    expectSameLists();
    // The first comparison must come before this: coming again could replace a wrong list in the
    // game and hide the mistake. The second one shows that a new start arrives at the same state.
    comeAgain();
    player.wait(0.2);
    expectSameLists();
}
