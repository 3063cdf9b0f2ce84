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
    offer({{Gold, 6}, {Gold, 5}, {Diamonds, 1}});
    EXPECT_TRUE(isShortOf("Gold"));
    closePopups();
    EXPECT_EQ(asked, 0);

    offer({{Gold, 10}});
    EXPECT_EQ(std::pair(asked, count(Gold)), std::pair(1, 0));
    offer({{Diamonds, 10}}, R"({"costs":{"20001":4}})");
    EXPECT_EQ(std::pair(asked, count(Diamonds)), std::pair(2, 6)) << "the reply knows what was taken";
}
