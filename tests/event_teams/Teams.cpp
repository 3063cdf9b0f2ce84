#include "tests/event_teams/Teams.h"

#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/util/text/TextHelper.h"

void Teams::tap(const std::string& name, double seconds)
{
    player.tap(name);
    player.wait(seconds);
}

void Teams::tapIn(const std::string& owner, const std::string& name)
{
    const Node* around = player.waitFor(owner, 3);
    ASSERT_TRUE(around && around->findByName(name)) << owner << " has no " << name;
    player.tap(around->findByName(name));
    player.wait(0.6);
}

void Teams::tapTwice(const std::string& name)
{
    const Node* button = player.waitFor(name, 3);
    ASSERT_TRUE(button);
    const Vec2 place = Player::middleOf(button);
    player.tap(place);
    player.tap(place);
    player.wait(0.8);
}

void Teams::tapBeside()
{
    player.tap(Vec2{6, 6});
    player.wait(0.8);
}

void Teams::go(const std::string& button, GameNumber scene)
{
    player.tap(button);
    ASSERT_TRUE(reaches(scene));
    player.wait(0.6);
}

bool Teams::says(int textId) const
{
    std::string words = TextHelper::translateEntryById(textId);
    words = words.substr(0, std::min<std::size_t>(words.find('<'), 24));
    return !words.empty() &&
           std::ranges::any_of(player.texts(), [&](const std::string& text) { return text.find(words) != text.npos; });
}

void Teams::wear(const std::vector<int>& itemIds)
{
    auto* room = dynamic_cast<RoomBase*>(PBase::getInstance());
    ASSERT_TRUE(room);
    for (const int itemId : itemIds) room->dressClothes(itemId);
}

void Teams::refuseNext(const std::string& path) { servers.game.listener().addFault({.path = path, .rt = 9}); }

int Teams::ask(wire::Player& who, const std::string& path, const std::string& members)
{
    return who.ask(path,
                   R"("tranid":")" + std::to_string(++transactions_) + '"' + (members.empty() ? "" : "," + members));
}

std::vector<outside::Mail> Teams::lettersCalled(const std::string& title, int playerCode)
{
    std::vector<outside::Mail> letters;
    onServer([&](outside::Player& her) { letters = her.mails; }, playerCode);
    std::erase_if(letters, [&](const outside::Mail& letter) { return letter.title != title; });
    return letters;
}

void Teams::expectBooksStayBalanced()
{
    expectBooksBalance();
    comeAgain();
    expectBooksBalance();
}
