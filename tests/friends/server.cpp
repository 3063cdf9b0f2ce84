/*
 * Checks what the server's lists tell about three players who stand in different relations: bo is
 * ann's friend, cy has asked ann and waits. The constructor sets this up directly in the world,
 * and the test then reads each list through ann's or cy's requests. Most answers are folded by
 * told() into a short string of names, so that one comparison covers both who is listed and who
 * isn't.
 */
#include "outside/server/friends/Friends.h"
#include "tests/support/Town.h"

namespace {

class Neighbours : public Town {
protected:
    Neighbours()
    {
        for (wire::Player* player : {&ann, &bo, &cy}) {
            // The devices end in 1, 2 and 3, which makes three accounts. It has to happen before
            // begin(). number_ is already 0 here, although it is declared last.
            player->device.back() = static_cast<char>('1' + number_++);
            EXPECT_TRUE(player->begin());
        }
        servers.game.change([this, now = servers.game.now()](outside::World& world) {
            world.players.at(bo.code).name = "Bo";
            // Only 101 should be shown for chapter 1: 102 was failed with an F, and 201 belongs to
            // chapter 2.
            world.players.at(bo.code).levels = {{101, {900, outside::A}}, {102, {5, outside::F}}, {201, {900, 50}}};
            world.players.at(cy.code).socialId = 77;
            world.players.at(ann.code).friends = {bo.code};
            outside::ask(world.players.at(cy.code), ann.code, now);
        });
    }
    // Whom a reply tells of.
    std::string told(const char* path, std::string_view data = {})
    {
        EXPECT_EQ(ann.ask(path, data), 0) << path;
        std::string names;
        if (ann.has("/flist/" + std::to_string(bo.code))) names += "Bo";
        if (ann.has("/flist/" + std::to_string(cy.code))) names += "Cy";
        return names;
    }

    wire::Player bo{port()}, cy{port()};

private:
    int number_ = 0;
};

TEST_F(Neighbours, SeeEachOther)
{
    EXPECT_EQ(told("/flist", R"("type":1)"), "Bo");
    EXPECT_EQ(ann.text("/flist/" + std::to_string(bo.code) + "/nick"), "Bo");
    EXPECT_EQ(ann.number("/flist/" + std::to_string(bo.code) + "/image/31"), 310001);
    EXPECT_EQ(told("/getfinvites"), "Cy");
    EXPECT_EQ(cy.ask("/getsave"), 0);
    EXPECT_EQ(cy.number("/save/friend_request/0"), ann.code);
    // Bo is a friend already and Cy's request is waiting, so neither is recommended.
    EXPECT_EQ(told("/getfrecomm"), "");
    EXPECT_EQ(cy.ask("/getfrecomm"), 0);
    EXPECT_TRUE(cy.has("/flist/" + std::to_string(bo.code)));
    EXPECT_FALSE(cy.has("/flist/" + std::to_string(ann.code))) << "she has been asked";
    EXPECT_EQ(told("/usearch", R"("search":"B")"), "Bo");
    EXPECT_EQ(told("/usearch", R"("search":"")"), "");
    EXPECT_EQ(told("/usearchbyid", "\"search_id\":" + std::to_string(cy.code)), "Cy");

    EXPECT_EQ(told("/flist", R"("type":2)"), "");
    // 77 is cy's socialId, and it puts her into the list of type 2 without any request being
    // accepted. The list was empty before this import.
    EXPECT_EQ(ann.ask("/importfbf", R"("fccode":"","ffbids":[5,77])"), 0);
    EXPECT_EQ(told("/flist", R"("type":2)"), "Cy");

    EXPECT_EQ(ann.ask("/getfstages", R"("chapter":1)"), 0);
    EXPECT_EQ(ann.number("/fstages/101/" + std::to_string(bo.code) + "/score"), 900);
    EXPECT_FALSE(ann.has("/fstages/102") || ann.has("/fstages/201")) << "she failed; another chapter";
}

} // namespace
