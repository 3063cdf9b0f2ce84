#include "tests/event_teams/Teams.h"

#include "Classes/game/scene/dressup/RoomBase.h"

void Teams::tapBeside()
{
    player.tap(Vec2{6, 6});
    player.wait(0.8);
}

void Teams::wear(const std::vector<int>& itemIds)
{
    auto* room = dynamic_cast<RoomBase*>(PBase::getInstance());
    ASSERT_TRUE(room);
    for (const int itemId : itemIds) room->dressClothes(itemId);
}

std::vector<outside::Mail> Teams::lettersCalled(const std::string& title, int playerCode)
{
    std::vector<outside::Mail> letters;
    onServer([&](outside::Player& her) { letters = her.mails; }, playerCode);
    std::erase_if(letters, [&](const outside::Mail& letter) { return letter.title != title; });
    return letters;
}
