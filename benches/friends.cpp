/*
 * Measures friends and mail from both ends. PopularPlayer goes through the client's mailbox,
 * friend scene and request list, timing first the opening and then the scrolled frames, while
 * friendsServer sends requests straight to a local server with 10 000 more accounts. Both fill the
 * world inside servers.game.change, with addStrangers before makePopular, because the latter looks
 * the strangers up by code.
 */
#include "outside/server/friends/Friends.h"
#include "Classes/game/friend/FriendScene.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/mail/MailListDialog.h"
#include "Classes/game/scene/mail/MailListMenu.h"
#include "benches/Bench.h"
#include "engine/data/Files.h"
#include "engine/graphics/Renderer.h"
#include "outside/LocalServers.h"
#include "tests/support/ConfigWorld.h"
#include "tests/support/Journey.h"
#include "tests/support/Wire.h"

#include <filesystem>

namespace {

constexpr int FirstResident = 200001, Residents = 58, FirstStranger = 210000;

// Copies of the residents, with codes and names of their own.
void addStrangers(outside::World& world, int number)
{
    for (int i = 0; i < number; ++i) {
        // The residents are gone through in a circle: i = 60 copies 200003, which becomes 210060
        // with 60 added to the name.
        outside::Player stranger = *world.look(FirstResident + i % Residents);
        stranger.code = FirstStranger + i;
        stranger.name += std::to_string(i);
        // Ties are emptied, since the copy would otherwise carry the resident's friends and
        // requests under a new code.
        stranger.friends = stranger.asked = {};
        stranger.socialFriends = {};
        world.players[stranger.code] = stranger;
    }
}

// 50 friends, 100 requests and 300 letters.
void makePopular(outside::World& world, int code, int64_t now)
{
    // Needs the player herself and at least 150 strangers, since at() throws for a missing code.
    // Strangers 0 to 49 become friends and 50 to 149 ask to be.
    outside::Player& her = world.players.at(code);
    for (int i = 0; i < 50; ++i) outside::befriend(her, world.players.at(FirstStranger + i), her.created);
    for (int i = 50; i < 150; ++i) outside::ask(world.players.at(FirstStranger + i), code, now);
    for (int i = 0; i < 300; ++i)
        her.send({.time = now, .expire = now + 86400, .title = "Letter " + std::to_string(i), .items = {{10001, 1}}});
}

class PopularPlayer : public Journey {
public:
    void TestBody() override
    {
        arrive();
        servers.game.change([this](outside::World& world) {
            addStrangers(world, 150);
            makePopular(world, code, now());
        });
        // The world was changed on the server while the client was already in the game, so the
        // player comes again to meet her new friends and letters.
        comeAgain();
        player.wait(1);
        measureMailbox();
        measureFriends();
    }

private:
    void measureMailbox()
    {
        PBase* map = PBase::getInstance();
        Ref<MailListDialog> mailbox;
        milliseconds("Opening a mailbox of 300 letters", 100, [&] {
            // Removes the dialog of the run before, so that mailboxes don't pile up. The one from
            // the last run stays open and is scrolled below.
            if (mailbox) mailbox->parent()->removeFromParent();
            mailbox = engine::create<MailListDialog>(map, MailListDialog::SystemTab);
            mailbox->show(map);
            player.step();
        });
        player.wait(1);
        measureFrames("letters", dynamic_cast<LazyRowList*>(player.find("mail_scroll_rect")->children().back().get()));
    }

    void measureFriends()
    {
        FriendScene* scene = nullptr;
        milliseconds("Opening the scene with 50 friends", 100, [&] {
            // Each run replaces the scene, so this pointer ends up at the last one, which the rest
            // of the method works on.
            scene = dynamic_cast<FriendScene*>(createFriendScene(nullptr));
            SceneManager::replaceScene(scene);
            player.waitUntil([&] { return scene->scroll(FriendScroll::GameFriends) && !scene->isCovered(); });
        });
        player.wait(1);
        measureFrames("50 friends", scene->scroll(FriendScroll::GameFriends));

        const auto& requests = FriendManager::instance()->getFriendsByFriendType(FriendType::Asking);
        milliseconds("Opening a list of 100 requests", 100, [&] {
            // Built by hand from the requests that FriendManager holds, so the tap and the wait
            // after it stay out of the time. The Ref keeps the list alive until the run is over.
            const Ref<FriendScroll> list =
                FriendScroll::create(FriendScroll::Requests, requests, {0, 0, 388, 900}, scene);
            scene->addChild(list);
            player.step();
            list->removeFromParent();
        });
        // Now the list is opened as a player does it, for the scrolling.
        player.tap("friend_add_button");
        player.wait(2);
        measureFrames("100 requests", scene->scroll(FriendScroll::Requests));
    }

    // From the top downwards, so that rows are built on the way. Frames are drawn, but nothing reaches the graphics
    // card.
    void measureFrames(const std::string& rows, LazyRowList* list)
    {
        list->scrollToRow(0);
        player.setDrawing(true);
        // Ten frames are drawn in full before the calls are dropped, so the cost of the first
        // drawing isn't in the samples.
        player.step(10);
        engine::Renderer::get().setDropsCalls(true);
        std::vector<double> frames;
        for (int frame = 0; frame < 200; ++frame) {
            const double start = bench::millisecondsWorked();
            // 200 frames of 30 units move the list by 6 000.
            list->setY(list->y() + 30);
            player.step();
            frames.push_back(bench::millisecondsWorked() - start);
        }
        engine::Renderer::get().setDropsCalls(false);
        player.setDrawing(false);
        std::ranges::sort(frames);
        // Of the 200 sorted times, index 190 is the 191st, so nine slower frames may go over the
        // goal unnoticed.
        figure("19 of 20 frames while " + rows + " are scrolled", frames[190], bench::Goal::AtMost, 4, "ms");
    }
};

} // namespace

BENCH(friends)
{
    // The path is relative to the working directory, and it is set before the player is
    // constructed so that the game reads this package from the start.
    engine::Files::get().setPackageRoot(std::filesystem::absolute("build/package-large").string());
    PopularPlayer().TestBody();
}

BENCH(friendsServer)
{
    // Declared before the servers and so destroyed after them: the tables are there as long as the
    // servers run.
    const ConfigWorld tables;
    outside::LocalServers servers({});
    wire::Player ann(servers.game.listener().port());
    ann.begin();
    servers.game.change([&](outside::World& world) {
        addStrangers(world, 10'000);
        makePopular(world, ann.code, servers.game.now());
        world.players.at(ann.code).socialId = 1;
    });
    // The first entry names std::tuple and thereby fixes the type for the bare braces after it.
    // The lambda copies path and data into captures of its own, as not every compiler lets it
    // capture structured bindings by reference.
    for (const auto& [name, path, data] : {std::tuple("50 friends", "/flist", R"("type":1)"),
                                           {"Social friends", "/flist", R"("type":2)"},
                                           {"100 requests", "/getfinvites", ""},
                                           {"Recommended players", "/getfrecomm", ""},
                                           {"A search by name", "/usearch", R"("search":"ros")"}})
        milliseconds(std::string(name) + " among 10 000 accounts", 10,
                     [&, path = path, data = data] { ann.ask(path, data); });
}
