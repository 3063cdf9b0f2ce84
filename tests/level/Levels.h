/*
 * Gives level tests a logged-in player, a way to open the chapter map and one to show the result
 * of a level.
 */
#pragma once

#include "Classes/game/scene/LevelResultRecord.h"
#include "tests/support/LoggedIn.h"

// A player on the map. Stories and dressing rooms are left out.
class Levels : public LoggedIn {
protected:
    explicit Levels(Size screen = {768, 1363}) : LoggedIn(screen)
    {
        replace<GameNumber::Dialogue>();
        replace<GameNumber::Room>();
    }

    void openMap(int chapter = 1) { open(GameNumber::ChapterMap, ChapterMapCommand::create(0, chapter, 0)); }
    void showResult(LevelResultRecord result)
    {
        // The result is opened from the map, not straight from the login.
        openMap();
        open(GameNumber::RatingNewScene,
             RatingNewCommand::create(std::make_shared<const LevelResultRecord>(std::move(result))));
    }

    DataManager* data = DataManager::getInstance();
};
