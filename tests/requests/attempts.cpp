// Requests that count once, and whose answer gets lost.
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "tests/support/ConfigWorld.h"
#include "tests/support/Home.h"
#include "tests/support/Wish.h"

#include "config/tables/Purchases.h"

namespace {

// Loses requests or their answers on purpose and checks that the client and the server still agree
// on what she has bought. A test plants its faults with lose(), then places orders through buy()
// or order() and lets frames run, in which the client can put Question to the server about an
// order whose fate is unknown. What replies were told gathers in codes, answers that came too late
// for their reply in booked, and bought() reads the server's own purse. A fault has to be planted
// before the request it is meant for.
constexpr char Question[] = "/gettransaction";
constexpr int Price = 30, NoResponse = ReplyCode::NoResponse;

class Lost : public Home {
protected:
    Lost()
    {
        world.addSampleGame();
        world.set<IAPTemplate>({{.Key = "1", .ItemId = 10001, .ItemNum = 500, .PriceType = 2, .Price = Price},
                                {.Key = "2", .ItemId = 10001, .ItemNum = 900, .PriceType = 2, .Price = Price}});
        // Ten purchases can be paid from this, whichever of the two equally dear offers they take.
        // bought() counts from that ten: 240 diamonds left give 10 - 240 / 30 = 2.
        servers.game.change([this](outside::World& all) { all.find(ann.code)->items[outside::Diamonds] = 10 * Price; });
    }

    void buy(int offer, bool isEarned = false)
    {
        order(offer, note(), {.isEarned = isEarned});
        player.step(6);
    }
    // Lets no frame pass, unlike buy(), so that several orders can be placed side by side.
    void order(int offer, const ReplyCallback& reply, NetworkData options = {})
    {
        const auto late = [this](const Json& reply) { booked.push_back(reply.find("pitems") != nullptr); };
        options.addUserCode = options.addToken = options.addTransactionId = true;
        // With a zero timestamp the order runs like poll() does, behind the screen and without a
        // cover.
        options.showCoverLayer = !options.zeroTimestamp;
        NetworkDataHelper::sendMessage("/mallbuy", {{"channel", "GOOGLE_PLAY"}, {"bid", offer}, {"stamina", 1}},
                                       reply.late ? reply : ReplyCallback(reply, {.book = late}), options);
    }
    static void ask(int number, ReplyCallback reply)
    {
        NetworkDataHelper::sendMessage("/getbossrewardstatus", {{"number", number}}, std::move(reply),
                                       {.addUserCode = true,
                                        .addToken = true,
                                        .addTransactionId = true,
                                        .showCoverLayer = true,
                                        .isQuestion = true});
    }
    static void poll(ReplyCallback reply = {})
    {
        NetworkDataHelper::sendMessage(
            "/guideindex", {{"index", 100}}, std::move(reply),
            {.addUserCode = true, .zeroTimestamp = true, .addToken = true, .addTransactionId = true});
    }
    // Only her clock: the server's day goes on.
    static void tomorrow()
    {
        ScheduleManager::getInstance()->setServerTime(ScheduleManager::getServerTime() + 86400, Clock::uptime());
    }
    void lose(const std::string& path, bool isDone = true, int times = 1)
    {
        // dropBefore loses the request before the server has acted on it; dropAfter loses the
        // answer to something that has already counted. One of the two is set, for as many
        // requests as times says.
        servers.game.listener().addFault({.path = path, .times = times, .dropBefore = !isDone, .dropAfter = isDone});
    }
    int bought() { return 10 - servers.game.snapshot().players.at(ann.code).count(outside::Diamonds) / Price; }
    std::size_t sent(const std::string& path) const { return servers.journal.count(path); }

    ConfigWorld world;
    std::vector<bool> booked; // late answers
};

TEST_F(Lost, TheServerIsAskedAtOnceWhatItSaid)
{
    std::string cover;
    const Ref<EventListener> listeners[] = {
        Events::get().on("EVENT_SHOW_COVERLAYER", [&](Event&) { cover += "up "; }),
        Events::get().on("EVENT_HIDE_COVERLAYER", [&](Event&) { cover += "down "; })};
    // No answer, an empty one, and one without its rt: the purchase has counted in all three
    // cases, but the client can't tell from what it gets and has to ask for the code.
    for (const outside::Fault& fault : {outside::Fault{.dropAfter = true}, {.text = "{}"}, {.without = "/data/rt"}}) {
        outside::Fault here = fault;
        here.path = "/mallbuy";
        servers.game.listener().addFault(here);
        buy(1);
    }
    EXPECT_THAT(codes, ElementsAre(0, 0, 0));
    EXPECT_EQ(bought(), 3);
    // One up and one down for each purchase, so the cover stays while the question is asked.
    EXPECT_EQ(cover, "up down up down up down ");
    EXPECT_THAT(events, IsEmpty()) << "there is no failure to tell";
    for (EventListener* listener : listeners) Events::get().remove(listener);
}

TEST_F(Lost, WhatNeverCameCantCountLater)
{
    lose("/mallbuy", false);
    buy(1);
    EXPECT_THAT(codes, ElementsAre(NoResponse));
    // The original arrives after all.
    const std::string question = dataOf(Question), id = question.substr(question.find("\"id\":") + 5);
    // Sent by hand, this plays a request that was held up on its way. Having been asked about that
    // id, the server must refuse it, or she would pay for what she was told had failed.
    EXPECT_NE(
        ann.ask("/mallbuy", R"("channel":"GOOGLE_PLAY","bid":1,"stamina":1,"tranid":)" + id.substr(0, id.find(','))),
        0);
    EXPECT_EQ(bought(), 0);
    buy(1);
    EXPECT_THAT(codes, ElementsAre(NoResponse, 0));
    EXPECT_EQ(bought(), 1);
}

TEST_F(Lost, TheSameAgainGetsTheAnswerOfTheFirst)
{
    lose("/mallbuy"), lose(Question);
    buy(1);
    EXPECT_THAT(codes, ElementsAre(NoResponse));
    lose(Question);
    buy(1);
    EXPECT_THAT(codes, ElementsAre(NoResponse, NoResponse)) << "nothing is sent before it is known";
    buy(1);
    EXPECT_THAT(codes, ElementsAre(NoResponse, NoResponse, 0));
    // Three tries, one purchase: the last is given the code that the question brought back. As her
    // own reply hears it, nothing is booked late.
    EXPECT_EQ(bought(), 1);
    EXPECT_EQ(sent("/mallbuy"), 1u);
    EXPECT_THAT(booked, IsEmpty());
}

TEST_F(Lost, ARefusalIsHeardWhenSheTriesAgain)
{
    constexpr int TooPoor = 1;
    servers.game.change([this](outside::World& all) { all.find(ann.code)->items[outside::Diamonds] = 0; });
    for (const bool canAsk : {true, false}) {
        codes.clear();
        lose("/mallbuy");
        if (!canAsk) lose(Question);
        buy(1);
        buy(1);
        EXPECT_THAT(codes, ElementsAre(NoResponse, TooPoor));
    }
    EXPECT_THAT(booked, IsEmpty());
}

TEST_F(Lost, AnotherWaitsUntilTheFirstIsBooked)
{
    // Offer 1 has counted, so it is booked before offer 2 gets its turn. Offer 2 then ends with
    // Failed and isn't sent, unless it is earned. From before = 0 the unearned pair leaves the
    // server at 1, and the next buy(2), with nothing left open, makes it 2.
    for (const bool isEarned : {false, true}) {
        codes.clear(), booked.clear();
        const int before = bought();
        lose("/mallbuy"), lose(Question);
        buy(1, isEarned);
        buy(2, isEarned);
        EXPECT_THAT(booked, ElementsAre(true));
        EXPECT_EQ(bought(), before + (isEarned ? 2 : 1)) << "she may have chosen it in place of the first";
        EXPECT_THAT(codes, ElementsAre(NoResponse, isEarned ? 0 : ReplyCode::Failed));
        buy(2);
        EXPECT_EQ(bought(), before + (isEarned ? 3 : 2));
    }
    // Had the first never come, there is nothing to wait for.
    codes.clear();
    const int before = bought();
    lose("/mallbuy", false), lose(Question, false);
    buy(1);
    buy(2);
    EXPECT_THAT(codes, ElementsAre(NoResponse, 0));
    EXPECT_EQ(bought(), before + 1);
}

TEST_F(Lost, AQuestionIsAskedInPlaceOfNothing)
{
    for (const bool asksFirst : {false, true}) {
        codes.clear();
        const int before = bought();
        lose("/mallbuy"), lose(Question);
        for (const int offer : {1, 2}) {
            // Makes exactly one of the two a question: offer 1 with asksFirst, otherwise offer 2,
            // since (2 == 1) == false is true. Either way offer 2 isn't taken for a change of
            // mind, and both count.
            order(offer, note(), {.isQuestion = (offer == 1) == asksFirst});
            player.step(6);
        }
        EXPECT_THAT(codes, ElementsAre(NoResponse, 0));
        EXPECT_EQ(bought(), before + 2);
    }
}

TEST_F(Lost, WhatWasCountedOnAnotherDayIsReadFromTheSave)
{
    // The question has to go first, as the journal isn't cleared in between: its count must be 0
    // before the plain order brings it to 1.
    for (const bool isQuestion : {true, false}) {
        order(1, note(), {.isQuestion = isQuestion});
        tomorrow();
        player.step(6);
        EXPECT_EQ(sent("/getsave"), isQuestion ? 0u : 1u);
    }
    EXPECT_THAT(codes, ElementsAre(0, 0));
}

TEST_F(Lost, ASecondFilmIsNoSecondTry)
{
    lose("/mallbuy"), lose(Question);
    // The offer is the same, but it was earned twice. The first is booked late and the second
    // counts by itself, where an unearned one would have been given the first answer.
    buy(1, true);
    buy(1, true);
    EXPECT_THAT(booked, ElementsAre(true));
    EXPECT_THAT(codes, ElementsAre(NoResponse, 0));
    EXPECT_EQ(bought(), 2);
}

TEST_F(Lost, WhatTheServerHasForgottenIsInTheSave)
{
    constexpr int Hour = 3600, MoreThanItKeeps = 70;
    lose("/mallbuy"), lose(Question);
    buy(1);
    servers.game.shiftClock(Hour);
    // Enough for the 70 purchases below, which cost 2100. With this sum bought() means nothing, so
    // the two purses are compared instead.
    servers.game.change([this](outside::World& all) { all.find(ann.code)->items[outside::Diamonds] = 5000; });
    for (int i = 0; i < MoreThanItKeeps; ++i)
        ASSERT_EQ(ann.askAnew("/mallbuy", R"("channel":"GOOGLE_PLAY","bid":1,"stamina":1)"), 0);
    lose(Question);
    // The first of these can't even ask. The second asks, learns nothing certain about offer 1 and
    // ends with Failed.
    buy(2);
    buy(2);
    EXPECT_THAT(codes, ElementsAre(NoResponse, NoResponse, ReplyCode::Failed)) << "the first may have come";
    player.step(6);
    EXPECT_EQ(ItemDataManager::getInstance()->getItemCountById(ItemId::Diamonds),
              servers.game.snapshot().players.at(ann.code).count(outside::Diamonds));
    buy(1);
    EXPECT_THAT(codes, ElementsAre(NoResponse, NoResponse, ReplyCode::Failed, 0));
    EXPECT_THAT(booked, IsEmpty());
}

TEST_F(Lost, PollsNeitherAskNorWait)
{
    lose("/mallbuy"), lose(Question);
    buy(1);
    lose("/guideindex");
    for (int i = 0; i < 2; ++i) {
        poll(note());
        wait();
    }
    EXPECT_THAT(codes, ElementsAre(NoResponse, NoResponse, 0));
    EXPECT_EQ(sent(Question), 1u);
}

TEST_F(Lost, APollHoldsNobodyUp)
{
    lose("/mallbuy"), lose(Question);
    buy(1);
    tomorrow(); // now the save has to be read
    // The poll's answer is held back and then dropped, while buy(2) must have its code within its
    // own six frames.
    servers.game.listener().addFault({.path = "/guideindex", .dropAfter = true, .delay = 0.3});
    poll();
    buy(2);
    EXPECT_THAT(codes, ElementsAre(NoResponse, ReplyCode::Failed));
}

TEST_F(Lost, APollLeavesOpenWhatAScreenHasAskedFor)
{
    lose("/mallbuy", true, 2), lose(Question, true, 2);
    buy(1);
    // The same offer again, but as a poll: that doesn't settle offer 1, which is still open when
    // offer 2 comes. It is then booked once, though two orders were placed for it.
    order(1, note(), {.zeroTimestamp = true});
    player.step(6);
    buy(2);
    EXPECT_THAT(booked, ElementsAre(true));
    EXPECT_EQ(bought(), 1);
}

TEST_F(Lost, AScreenThatComesUponAPollWaitsUnderACover)
{
    std::string cover;
    const Ref<EventListener> listeners[] = {
        Events::get().on("EVENT_SHOW_COVERLAYER", [&](Event&) { cover += "up "; }),
        Events::get().on("EVENT_HIDE_COVERLAYER", [&](Event&) { cover += "down "; })};
    order(1, note(), {.zeroTimestamp = true});
    EXPECT_EQ(cover, "");
    // The equal poll is still under way, so the two end in one purchase and one code. The cover
    // has to be up at once, before a frame has run.
    order(1, note());
    EXPECT_EQ(cover, "up ");
    wait();
    EXPECT_EQ(cover, "up down ");
    EXPECT_THAT(codes, ElementsAre(0));
    EXPECT_EQ(bought(), 1);
    for (EventListener* listener : listeners) Events::get().remove(listener);
}

TEST_F(Lost, TheSameAgainWaitsWhileTheServerIsAsked)
{
    lose("/mallbuy"), lose(Question);
    buy(1);
    tomorrow();
    // Both are placed before a frame runs. Three orders end in two purchases, so the repeated
    // offer 1 takes over the first answer while offer 2 goes through.
    order(2, note()), order(1, note());
    player.step(12);
    EXPECT_THAT(codes, ElementsAre(NoResponse, 0, 0));
    EXPECT_EQ(bought(), 2);
}

TEST_F(Lost, ASaveFromBeforeTheTurnOfTheDayIsReadAgain)
{
    lose("/mallbuy"), lose(Question);
    buy(1);
    tomorrow();
    order(2, note());
    for (int frames = 0; frames < 12; ++frames) {
        // Read before the step, so that the day turns once, in the frame that sends the first
        // /getsave. If it turned in later frames too, the second save would also be out of date.
        const bool isOnItsWay = sent("/getsave") > 0;
        player.step();
        if (!isOnItsWay && servers.journal.wait("/getsave", 1, 0.1)) tomorrow();
    }
    EXPECT_EQ(sent("/getsave"), 2u);
    EXPECT_THAT(codes, ElementsAre(NoResponse, ReplyCode::Failed));
}

// Whoever hears something may log out, and with her everything ends that still waits.
TEST_F(Lost, ALogoutInAReplyEndsTheOthers)
{
    // Offer 1 has counted but is still open. The logout comes from the reply to its repetition,
    // and offer 2, which waits behind that, is neither bought nor heard.
    lose("/mallbuy"), lose(Question, true, 2);
    buy(1);
    order(1, [](int, const Json*) { PBase::logout(); });
    order(2, note());
    player.step(12);
    EXPECT_THAT(codes, ElementsAre(NoResponse));
    EXPECT_EQ(bought(), 1);
}

TEST_F(Lost, ALogoutInALateBookingEndsTheOthers)
{
    lose("/mallbuy"), lose(Question);
    order(1, {note(), {.book = [](const Json&) { PBase::logout(); }}});
    player.step(6);
    buy(2);
    EXPECT_THAT(codes, ElementsAre(NoResponse));
    EXPECT_EQ(bought(), 1);
}

// Whatever is asked for, lost and asked again in whatever order: once the line is well, nobody waits for ever, and the
// next answer finds both sides with the same purse, and no cover.
TEST_F(Lost, AnyMishapsLeaveTheSamePurse)
{
    const int rounds = wishedNumber("MISHAPS").value_or(200);
    ItemDataManager& items = *ItemDataManager::getInstance();
    servers.game.change([this](outside::World& all) { all.find(ann.code)->items[outside::Diamonds] = 1'000'000; });
    items.setItemCountById(ItemId::Diamonds, 1'000'000);
    const auto purse = [&] { return servers.game.snapshot().players.at(ann.code).count(outside::Diamonds); };
    const auto pay = [&items] { items.changeItemCount(ItemId::Diamonds, -Price); };
    int heard = 0, asked = 0, answered = 0;
    bool isCovered = false;
    const Ref<EventListener> listeners[] = {
        Events::get().on("EVENT_SHOW_COVERLAYER", [&](Event&) { isCovered = true; }),
        Events::get().on("EVENT_HIDE_COVERLAYER", [&](Event&) { isCovered = false; })};
    // A purchase is paid for by its reply or by its late booking. Were both to run, her purse
    // would be 30 short of the server's.
    const ReplyCallback reply{[&](int code, const Json*) {
                                  ++heard;
                                  if (code == ReplyCode::Success) pay();
                              },
                              {.book = [&](const Json&) { pay(); }}};
    for (int round = 0; round < rounds; ++round) {
        // The round is the seed, and % stands in for a distribution, whose results may differ
        // between standard libraries. So a round's number is enough to get the same deeds again.
        std::mt19937 random(round);
        const auto any = [&random](int count) { return static_cast<int>(random() % count); };
        std::string story = "round " + std::to_string(round) + ':';
        for (int deeds = 5 + any(10); deeds > 0; --deeds) {
            // The draws happen in the order of the declarators: a deed from 0 to 11, an offer of 1
            // or 2, and 0 to 3 frames. In the story 6.1.2 means that the answer to a purchase gets
            // lost and two frames follow.
            const int deed = any(12), offer = 1 + any(2), frames = any(4);
            story += ' ' + std::to_string(deed) + '.' + std::to_string(offer) + '.' + std::to_string(frames);
            if (deed < 4) order(offer, reply);
            if (deed == 4) poll();
            if (deed == 5) order(offer, reply, {.isEarned = true});
            if (deed == 6) lose("/mallbuy", offer == 1);
            if (deed == 7) lose(Question, offer == 1);
            if (deed == 8) lose("/getsave", offer == 1);
            if (deed == 9 && offer == 1) tomorrow();
            if (deed == 10) ask(++asked, [&answered](int, const Json*) { ++answered; });
            if (deed == 11) lose("/getbossrewardstatus", offer == 1);
            if (deed < 4 || deed == 10) EXPECT_TRUE(isCovered) << story;
            player.step(frames);
        }
        servers.game.listener().clearFaults();
        player.step(20);
        EXPECT_EQ(answered, asked) << story;
        heard = 0;
        order(1, reply);
        player.step(20);
        EXPECT_EQ(heard, 1) << story;
        EXPECT_FALSE(isCovered) << story;
        EXPECT_EQ(items.getItemCountById(ItemId::Diamonds), purse()) << story;
        if (HasFailure()) break;
    }
    for (EventListener* listener : listeners) Events::get().remove(listener);
}

// Played with a server from before the question.
TEST_F(Lost, AServerThatCantSayCountsTheSameIdOnce)
{
    for (const outside::Fault& fault : {outside::Fault{.status = 404}, {.rt = 9001}, {.rt = 1}}) {
        codes.clear();
        const int before = bought();
        outside::Fault here = fault;
        // With -1 the fault lasts until clearFaults(), so the question brings nothing useful all
        // round long. The repeated buy(1) still adds no purchase: three orders, two bought.
        here.path = Question, here.times = -1;
        servers.game.listener().addFault(here);
        lose("/mallbuy");
        buy(1), buy(1), buy(2);
        EXPECT_THAT(codes, ElementsAre(NoResponse, 0, 0));
        EXPECT_EQ(bought(), before + 2);
        EXPECT_THAT(booked, IsEmpty());
        servers.game.listener().clearFaults();
    }
}

} // namespace
