/*
 * Chooses a way of getting an item by the text she reads, and clears rewards off the screen.
 */
#include "tests/studios/Studios.h"

#include "Classes/game/util/text/TextHelper.h"
#include "engine/text/Label.h"

void Studios::takeWay(const std::string& textId) { takeWayNamed(TextHelper::translateEntryById(textId)); }

void Studios::takeWayNamed(const std::string& text)
{
    // Ways are numbered from 1 without gaps, so the first missing number ends the search.
    for (int number = 1; Node* way = player.find("way_" + std::to_string(number)); ++number) {
        if (way->findByName("access_desp")->userObjectAs<Label>()->text() != text) continue;
        player.tap(way);
        return player.wait(0.6);
    }
    FAIL() << "no way is called " << text;
}

void Studios::putAway()
{
    // Closing before the reward has appeared would leave it on screen.
    EXPECT_TRUE(player.waitFor("item_detail", 3));
    closePopups();
}
