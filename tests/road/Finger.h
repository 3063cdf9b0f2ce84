#pragma once

#include "Classes/game/scene/GameNumber.h"
#include "tests/support/Player.h"

#include <cmath>
#include <deque>
#include <map>
#include <optional>
#include <random>
#include <string>
#include <vector>

// Wanders through the game by taps and drags, and remembers where each of them led. Wherever it is, it does what it has
// done least there. After a few steps it sets out for the place that has had the least of its time, by the shortest way
// it knows.
class Finger {
public:
    explicit Finger(Player& player) : player_(player) {}

    void seed(unsigned number) { random_.seed(number); }
    int between(int low, int high) { return std::uniform_int_distribution(low, high)(random_); }

    // One tap, press or drag, the back key or a typed text. It seldom waits until the screen has come to rest.
    void doSomething();

    // The same, on its way to that scene.
    void headFor(GameNumber scene);

    std::size_t placesSeen() const { return places_.size(); }
    // What it has done last, for the message of a failure.
    std::string trail() const;

private:
    struct Place;
    struct Deed {
        enum { Tap, Drag, Scroll, Back, Dress } kind;
        std::string name;
        std::optional<engine::Vec2> point; // none while it is out of sight
        engine::Vec2 by;
        Deed* shownBy = nullptr; // what brought it into sight: a tab, or a list that was scrolled so far
        float scrolled = 0;
        bool hasWords = false; // a button that says what it does is tried first
        int tries = 0;
        Place* ledTo = nullptr;
        int inVain = 0;      // in a row
        int* dull = nullptr; // how many of its like have led to nothing new, in a row

        bool isPossible() const { return point || shownBy; }
    };
    struct Place {
        std::map<std::string, Deed> deeds;
        std::map<std::string, int> dull; // by kind of deed
        int depth = 99;                  // steps from the map
        Place* page = nullptr;           // the same without dialogs
        int steps = 0;                   // on the page and in its dialogs, on no way to elsewhere
        int finds = 0;                   // pages that were first seen from there: a hub is worth more time
        int* siblings = nullptr;         // pages of the same scene, which share its time
        float visits() const
        {
            return static_cast<float>(steps) * std::sqrt(static_cast<float>(*siblings)) / static_cast<float>(1 + finds);
        }
    };
    struct Way {
        Place* to;
        Deed* firstStep; // null: the way back
    };

    Place& here();
    // Finds what can be done there; what is new was brought by that deed. False when nothing is.
    bool lookAround(Place& place, Deed* shownBy = nullptr);
    Deed& choose(Place& here);
    // Habits of a player: she skips a story, gets dressed and submits.
    Deed* habitAt(Place& here);
    Place& leastVisited();
    bool works(const Deed& deed) { return deed.isPossible() && between(0, deed.inVain) == 0; }
    // The shortest that it knows, and that lead only further from the map.
    std::vector<Way> waysFrom(Place& start);
    // Further from the map, or back towards it.
    Deed* towardsGoal(Place& here);
    // Brings a deed into sight. False when it has gone.
    bool reveal(Place& place, Deed& deed);
    void perform(const Deed& deed);
    void scroll(const Deed& list, float goal);
    void learn(Place& before, Deed& deed, std::size_t known);
    void getDressed();
    void type();
    void fumble();
    void settle();
    void note(const std::string& what);

    Player& player_;
    std::mt19937 random_;
    std::map<std::string, Place> places_;
    std::map<GameNumber, int> pagesIn_;
    Place* goal_ = nullptr;
    int patience_ = 0;                    // steps until it wants to be elsewhere
    bool isAsked_ = false;                // whether it really wants to leave
    GameNumber scene_ = GameNumber::None; // at rest
    std::deque<std::string> trail_;
};
