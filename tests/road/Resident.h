#pragma once

#include "Classes/game/scene/GameNumber.h"
#include "tests/support/Pupil.h"

#include <functional>
#include <set>
#include <string>
#include <vector>

// A player who knows her way around. She looks at the screen and touches it; nothing else of hers reaches the game.
// What she can't do fails the test and gives false.
class Resident {
public:
    explicit Resident(Player& player) : player_(player), pupil_(player) {}

    // --- touches ---

    // Each of them in turn, as soon as a finger can get at it; a list or the map is dragged until then. "row/button" is
    // a part of something else, "'Words'" a text, "row_*" any name that begins so, and "row#2" the third
    // of that name. "field=Words" also types.
    bool tap(std::initializer_list<std::string> names);
    bool tap(const std::string& name) { return tap({name}); }
    // Without dragging or waiting.
    bool canTap(const std::string& name) const;
    bool reaches(GameNumber scene);
    // All that she has touched on the map, by name.
    const std::set<std::string>& touchedOnMap() const { return touchedOnMap_; }

    // --- what comes unasked ---

    // Follows the guides and closes the popups, until the screen stays clear. She takes the presents of levels.
    bool clearScreen();
    bool goHome();
    // The most popups that came one after the other on the map, and which they were.
    const std::vector<std::string>& longestQueue() const { return longestQueue_; }

    // --- levels ---

    // On the map, through its gates.
    bool goToChapter(int chapter);
    // From the map and back to it.
    bool play(int level);
    // From a story or a room to the end of the result.
    bool dressFor(int level);
    bool skipStory();
    // And the story that follows it.
    bool leaveResult();
    // In any dressing room.
    bool wear(int itemId);
    // Only touches it there.
    bool pick(int itemId);

private:
    using Search = std::function<std::vector<engine::Node*>()>;
    bool tapFound(const Search& search, const std::string& what);
    bool dragTowards(engine::Node* node);
    void rest();
    void closeDialog();
    bool openDrawerOf(int itemId);
    bool fail(const std::string& what);

    Player& player_;
    Pupil pupil_;
    std::set<std::string> touchedOnMap_;
    engine::Weak<engine::Node> opened_; // by herself, on the map
    std::vector<std::string> longestQueue_;
};
