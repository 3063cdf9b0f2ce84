/*
 * Checks when a deal is sent and what remains of one that is answered late. `offer` answers at
 * once from inside `send`, so `asked` counts the deals that got past the check of the price. The
 * late test keeps the callback instead, reports no response through it and then books the answer
 * through its `late` member.
 */
#include "Classes/game/util/net/Deal.h"
#include "engine/data/Json.h"
#include "tests/store/Shopping.h"

using ItemId::Gold, ItemId::Diamonds;

class Deals : public Shopping {
protected:
    // The replies are written here: none of these deals is known to the server.
    void offer(std::vector<ItemCount> price, const std::string& reply = "{}")
    {
        makeDeal({.send =
                      [this, reply](ReplyCallback onReply) {
                          ++asked;
                          onReply(ReplyCode::Success, engine::Json::parse(reply).get());
                      },
                  .price = std::move(price)});
        player.wait(0.5);
    }

    int asked = 0;
};

TEST_F(Deals, AreOnlyAskedForWhenSheCanPay)
{
    const auto isShortOf = [this](const char* money) { return player.seesSoon("enough " + std::string(money), 2); };
    arrive({.items = {{Gold, 10}, {Diamonds, 10}}});
    offer({{Gold, 11}, {Diamonds, 11}});
    EXPECT_TRUE(isShortOf("Diamonds")) << "they come first";
    closePopups();
    // Prices in the same item are added up: 6 + 5 is 11 Gold, one more than she has, though either
    // part alone could be paid.
    offer({{Gold, 6}, {Gold, 5}, {Diamonds, 1}});
    EXPECT_TRUE(isShortOf("Gold"));
    closePopups();
    EXPECT_EQ(asked, 0);

    offer({{Gold, 10}});
    EXPECT_EQ(std::pair(asked, count(Gold)), std::pair(1, 0));
    offer({{Diamonds, 10}}, R"({"costs":{"20001":4}})");
    EXPECT_EQ(std::pair(asked, count(Diamonds)), std::pair(2, 6)) << "the reply knows what was taken";
}

TEST_F(Deals, ThatAreAnsweredLateAreBookedAndShownButLeadNoFurther)
{
    arrive({.items = {{Gold, 0}, {Diamonds, 10}}});
    std::string told;
    const auto note = [&told](const char* what) { return [&told, what](auto&&...) { told += what; }; };
    for (const auto& [show, refreshed] : {std::pair(Deal::Show::Rewards, "granted "), {Deal::Show::ByScreen, ""}}) {
        told.clear();
        ReplyCallback asked;
        makeDeal({.send = [&asked](ReplyCallback onReply) { asked = std::move(onReply); },
                  .costsKey = "diamond",
                  .report = note("booked "),
                  .reportShown = note("shown "),
                  .onGranted = note("granted "),
                  .show = show,
                  .onShown = note("gone on ")});
        // The wait has to end without a response first; only then does the answer count as late.
        asked(ReplyCode::NoResponse, nullptr);
        asked.late->book(*engine::Json::parse(R"({"items":{"10001":5},"diamond":3})"));
        EXPECT_EQ(told, std::string("booked ") + refreshed);
        closePopups();
        EXPECT_EQ(told, std::string("booked ") + refreshed + "shown ");
    }
    // Both rounds are booked: 2 * 5 Gold come in, and 10 - 2 * 3 Diamonds stay.
    EXPECT_EQ(std::pair(count(Gold), count(Diamonds)), std::pair(10, 4));
}
