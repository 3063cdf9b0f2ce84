#pragma once

#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "tests/level/Levels.h"

#include <utility>
#include <vector>

// A player on the map who has played some levels.
class Maps : public Levels {
protected:
    explicit Maps(Size screen = {768, 1363}) : Levels(screen)
    {
        GdprManager::destroyInstance();
        GameManager::getInstance()->playerAge = 0;
        GameManager::getInstance()->playerData.setClothesSet(ClothesSet::getDefaultSet());
        GameManager::getInstance()->summaryData.gradeFlag = 1; // has rated the game
    }

    using Results = std::vector<std::pair<int, const char*>>;
    void hasPlayed(const Results& results)
    {
        for (const auto& [level, rank] : results) data->saveTaskBestSet(level, 1000, rank, ClothesSet(""));
        // As the save does it.
        for (const auto& [level, rank] : results) GameManager::getInstance()->setMaxMainTask(level);
    }
    ChapterMap* map() { return player.waitForScene<ChapterMap>(); }
    // Seen from there, by a player who has dragged the map.
    void tapAt(int level, const std::string& name)
    {
        map()->moveToLevelToFocus(level);
        player.wait(0.7);
        player.tap(name);
        player.wait(0.5);
    }
    // The next reply from there.
    void answer(const char* path, int rt) { servers.game.listener().addFault({.path = path, .rt = rt}); }
};
