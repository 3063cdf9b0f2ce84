#pragma once

#include "tests/support/Player.h"

#include <deque>
#include <map>
#include <random>
#include <set>
#include <string>
#include <vector>

// Taps and drags by chance, but with curiosity: it prefers what it has tried least, and remembers where that led, so
// that it finds its way back to screens on which something is still untried.
class Finger {
public:
    explicit Finger(Player& player) : player_(player) {}

    void seed(unsigned number) { random_.seed(number); }
    int between(int low, int high) { return std::uniform_int_distribution(low, high)(random_); }

    // One tap, press or drag, the back key or a typed text. It seldom waits until the screen has come to rest.
    void doSomething();

    std::size_t placesSeen() const { return places_.size(); }
    // What it has done last, for the message of a failure.
    std::string trail() const;

private:
    struct Place;
    // Deeds that differ only in the entry of a list, or in the place, are of one kind.
    struct Kind {
        std::set<const int*> ledTo; // screens
        int dullTries = 0;          // since one has led to a further screen
    };
    struct Deed {
        std::string name;
        int tries = 0;
        Kind *kindHere = nullptr, *kindAnywhere = nullptr;
        Place* ledTo = nullptr;
        float appeal = 1, trust = 1;
        bool leadsBack = false; // to wherever she came from
    };
    struct Place {
        std::map<std::string, Deed> deeds;
        std::map<std::string, Kind> kinds;
        std::vector<Deed*> offered; // when it was last there
        int* stepsHere = nullptr;   // on its screen, since it has led to a new one
        std::size_t depth = 99;     // of the shortest way to it
        float promise = 0;
    };
    struct Gesture {
        enum { Tap, Drag, Back } kind;
        engine::Vec2 point, by;
    };

    Place& here();
    // One for each of the deeds that the place offers now.
    std::vector<Gesture> lookAround(Place& place);
    static float promiseOf(const Place& place, const Deed& deed);
    std::size_t choose(const Place& place);
    void perform(const Gesture& gesture);
    void learn(Place& before, Deed& deed, const Gesture& gesture);
    bool followHabit();
    void getDressed();
    void fumble();
    void settle();
    void note(const std::string& what);

    Player& player_;
    std::mt19937 random_;
    std::map<std::string, Place> places_;
    std::vector<Place*> way_;     // from the map to where it is
    std::vector<Deed*> followed_; // since it tried something new
    std::map<std::string, Kind> kinds_;
    std::map<std::string, int> steps_; // by screen
    std::deque<std::string> trail_;
};
