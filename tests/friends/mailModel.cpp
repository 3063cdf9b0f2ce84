/*
 * Checks how the client fetches, sorts, counts and drops mails, without opening the mailbox. The
 * fixture sets the client's time to the server's and empties the mailbox, so that each test knows
 * what it holds. A test either changes the letters on the sample server and calls fetch(), or
 * hands answer() the lists that the next reply shall contain. It then reads MailManager, the
 * gathered reply codes and the number of news events. Expiry is tested by moving Clock.
 */
#include "tests/support/Home.h"

#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "mail/MailManager.h"

namespace {

class Mails : public Home {
protected:
    Mails()
    {
        // Mails expire by the client's idea of server time, so both must agree before a test sets
        // an expiry. Members are initialised before the constructor's body runs, so now already
        // has its value here.
        ScheduleManager::getInstance()->setServerTime(now, static_cast<int>(Clock::uptime()));
        // ~0 has every bit set and so selects all kinds of mail at once.
        for (const MailBase* mail : mailbox.getMails(~0, true)) mailbox.deleteMail(mail->id, mail->mailType);
        news_ = Events::get().on("EVENT_NEW_MAIL_NOTIFY", [this](Event&) { ++news; });
    }
    // The listener holds a pointer to the fixture and must not outlive it.
    ~Mails() override { Events::get().remove(news_); }

    const int now = static_cast<int>(servers.game.now());
    // Takes the JSON object for mailList and wraps it in a successful reply, which stands in for
    // the server's own.
    void answer(const std::string& lists)
    {
        servers.game.listener().addFault(
            {.path = "/maillist", .text = R"({"data":{"rt":0,"mailList":)" + lists + "}}"});
        fetch();
    }
    void fetch(bool silent = true)
    {
        mailbox.reqGetMails([this](int code) { codes.push_back(code); }, silent);
        wait();
    }
    // Gives the sorted ids as one text with a space after each, so order and content are compared
    // together.
    std::string ids(int types) const
    {
        std::string text;
        for (const MailBase* mail : mailbox.getMailsBySort(types, false)) text += std::to_string(mail->id) + ' ';
        return text;
    }

    MailManager& mailbox = *MailManager::getInstance();
    int news = 0;

private:
    Ref<EventListener> news_;
};

} // namespace

TEST_F(Mails, APollLeavesTheReplyToWhoOpensTheMailbox)
{
    mailbox.reqGetMails([this](int) { codes.push_back(1); }, false);
    // Starts while the first request is still under way. The callback given by the player who
    // waits must run once and not be displaced by the empty one.
    mailbox.reqGetMails({}, true);
    wait();
    EXPECT_THAT(codes, ElementsAre(1));
}

TEST_F(Mails, WelcomeANewPlayer)
{
    // Of her first letters only the welcome matters here.
    servers.game.change([&](outside::World& world) {
        outside::Player& known = world.players.at(ann.code);
        std::erase_if(known.mails, [](const outside::Mail& mail) { return !mail.title.starts_with("Welcome"); });
        ASSERT_EQ(known.mails.size(), 1u);
        // The letter and the server's counter both become 1, so the next one sent gets the id 2.
        known.lastMail = known.mails.front().id = 1;
    });
    fetch();
    const MailBase* welcome = mailbox.getMail(1, MailBase::System);
    ASSERT_TRUE(welcome);
    EXPECT_EQ(welcome->title, "Welcome to Ribbon Lane!");
    EXPECT_TRUE(welcome->hasAttachment);
    EXPECT_EQ(mailbox.getNoReadedMailCount(), 1);
    EXPECT_EQ(news, 1);

    fetch();
    // The client names the last id it holds, so that the letter isn't sent again.
    EXPECT_THAT(dataOf("/maillist"), testing::HasSubstr(R"("lastmailid":1,)"));
    EXPECT_EQ(mailbox.getMails(~0, true).size(), 1u);
    EXPECT_EQ(news, 1) << "a mail is news once";
    EXPECT_THAT(codes, ElementsAre(0, 0));

    servers.game.change([&](outside::World& world) {
        world.players.at(ann.code).send({.kind = outside::Mail::Notice, .time = now, .expire = now + 60});
    });
    fetch();
    EXPECT_TRUE(mailbox.getMail(2, MailBase::Notify));
    fetch();
    EXPECT_THAT(dataOf("/maillist"), testing::HasSubstr(R"("lastnotifyid":2,)")) << "it comes once";

    // Whoever logs in next doesn't see it.
    AccountModels::endAll();
    // The manager is fetched anew, since mailbox was bound before the models ended.
    EXPECT_TRUE(MailManager::getInstance()->getMails(~0, true).empty());
}

TEST_F(Mails, ComeInSevenKinds)
{
    GdprManager::getInstance()->functionAllOpen();
    const std::string soon = std::to_string(now + 10);
    // The same id may occur in different kinds: 1 is both a notice and a system mail, so a mail is
    // known by id and kind together. Entries that have run out or have no usable id or time are
    // mixed in, to be left out.
    answer(
        R"({"sys":[{"id":1,"type":1,"time":5,"expire":)" + soon +
        R"(,"sender":"A"},)"
        R"({"id":1,"type":3,"time":100,"expire":)" +
        soon +
        R"(,"sender":"B","attach":1,"status":1},)"
        R"({"id":2,"type":3,"time":5,"expire":0}],)"
        R"("game_mail":[{"id":7,"time":50,"attach":1},{"id":8,"time":50,"attach":1},{"id":9,"time":300,"attach":2},)"
        R"({"id":0}],"pop":[{"id":12}],"sponsor_pop":[{"id":13}],)"
        R"("friend":[{"id":3,"sender":"100077","time":5,"expire":)" +
        soon +
        R"(},{"id":4}],)"
        R"("competition":{"list":[{"com_id":20,"vote":10,"para":25,"unworn":40},{"com_id":21}],"receivable":[20]}})");
    EXPECT_EQ(mailbox.getMail(1, MailBase::Notify)->sender, "");
    EXPECT_EQ(mailbox.getMail(1, MailBase::System)->sender, "B");
    // 8 and 7 are unread with an attachment; at the same time the higher id goes first. 1 has an
    // attachment but is read. 9 is the latest, but its attach value 2 doesn't count as an
    // attachment, so it comes last.
    EXPECT_EQ(ids(MailBase::System | MailBase::Game), "8 7 1 9 ") << "attachments, unread ones, the latest";
    EXPECT_EQ(ids(MailBase::LBRank | MailBase::LBEvent), "13 12 ");
    EXPECT_EQ(ids(MailBase::Friend), "3 ") << "a gift without a time is over";
    EXPECT_EQ(dynamic_cast<FriendMail*>(mailbox.getMail(3, MailBase::Friend))->senderId, 100077);
    EXPECT_EQ(ids(MailBase::Contest), "20 21 ") << "the reward of one waits";
    EXPECT_TRUE(mailbox.getMail(21, MailBase::Contest)->received);
    const auto tracked = servers.journal.entries();
    EXPECT_TRUE(std::ranges::any_of(tracked, [](const auto& entry) {
        return entry.sent.find("judgeMail") != std::string::npos && entry.sent.find("1.68") != std::string::npos;
    }));
    // One notice, three game mails, the two pop-ups, one gift and the contest 20 make 8. System
    // mail 1 is read, and contest 21 has nothing to collect.
    EXPECT_EQ(mailbox.getNoReadedMailCount(), 8);
    EXPECT_EQ(mailbox.getNoReadedMailCount(MailBase::Contest), 1);

    // Reaches the expiry exactly, which is already too late. The notice and the gift drop out, and
    // 8 becomes 6.
    Clock::advance(10);
    EXPECT_EQ(mailbox.getNoReadedMailCount(), 6);
    EXPECT_EQ(ids(MailBase::Notify | MailBase::Friend), "");

    // A later reply adds to what is held: 7 is replaced in place, while 8 and 9 stay although they
    // aren't mentioned.
    answer(R"({"game_mail":[{"id":7,"time":50,"title":"new"}]})");
    EXPECT_EQ(mailbox.getMail(7, MailBase::Game)->title, "new");
    EXPECT_EQ(mailbox.getMails(MailBase::Game, true).size(), 3u);
    EXPECT_EQ(mailbox.getMaxMailId(MailBase::Game), 9);
}

TEST_F(Mails, FailInSilenceUnlessThePlayerWaits)
{
    std::vector<int> tips;
    const Ref<EventListener> listener = Events::get().on("EVENT_SHOW_ERROR_TIPS", [&](Event& event) {
        // Packs code and status into one number: 130 * 100 + 5 = 13005.
        tips.push_back(static_cast<int>(event.valueOr(ErrorTip()).code) * 100 + event.valueOr(ErrorTip()).status);
    });
    for (const bool silent : {true, false}) {
        servers.game.listener().addFault({.path = "/maillist", .rt = 5});
        fetch(silent);
    }
    // Both fetches fail, but the silent one shows no tip. Neither runs its callback, so a caller
    // can't wait for it to learn of a failure.
    EXPECT_THAT(tips, ElementsAre(13005));
    EXPECT_THAT(codes, IsEmpty());
    Events::get().remove(listener);
}
