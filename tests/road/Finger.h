#pragma once

#include "Classes/game/scene/GameNumber.h"
#include "tests/support/Player.h"

#include <cmath>
#include <deque>
#include <map>
#include <random>
#include <set>
#include <string>
#include <vector>

class QzScrollLayer;

// Taps and drags by chance, but with curiosity: it prefers what it has tried least, and remembers where that led, so
// that it finds its way back to screens on which something is still untried. It looks through each list to its end and
// knows where in it the untried entries lie.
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
        int surprises = 0;          // since one has not
    };
    struct List {
        float seenUpTo = 0;
    };
    struct Deed {
        std::string name;
        int tries = 0;
        Kind *kindHere = nullptr, *kindAnywhere = nullptr;
        Place* ledTo = nullptr;
        float appeal = 1, trust = 1;
        int inVain = 0;                // in a row, without any change
        bool leadsBack = false;        // to wherever she came from
        const List* list = nullptr;    // of an entry
        float placeInList = 0;         // how far the list was when the entry was last seen
        const Deed* towards = nullptr; // the most promising entry that a drag brings nearer
    };
    struct SceneKnown {
        int steps = 0;               // on its pages and in their dialogs, without those that led on to another page
        std::set<std::string> pages; // one, or those of the events
    };
    struct Place {
        std::map<std::string, Deed> deeds;
        std::map<std::string, Kind> kinds;
        std::map<std::string, List> lists;
        std::vector<Deed*> offered; // when it was last there
        int* stepsHere = nullptr;   // on its screen, since it has led to a new one
        SceneKnown* scene = nullptr;
        std::string page;
        std::size_t depth = 99; // of the shortest way to it
        float promise = 0;
    };
    struct Gesture {
        enum { Tap, Drag, Back } kind;
        engine::Vec2 point, by;
    };

    Place& here();
    // One for each of the deeds that the place offers now.
    std::vector<Gesture> lookAround(Place& place);
    // At first it only glances at each screen; the better it knows the game, the longer it stays.
    float stepsUntilHalfAsNew() const { return 1 + static_cast<float>(steps_) / 250; }
    // And it would rather be where it has been least, but a scene with many pages is worth more time.
    float stepsUntilEnough(const SceneKnown& scene) const
    {
        const float share = static_cast<float>(steps_) / static_cast<float>(scenes_.size());
        return (3 + 1.5f * share) * std::sqrt(static_cast<float>(scene.pages.size()));
    }
    // Towards what it hasn't seen yet, or else towards the best of the entries that are out of sight.
    Vec2 explore(Place& place, const QzScrollLayer& list, Deed& drag);
    float promiseOf(const Place& place, const Deed& deed) const;
    std::size_t choose(const Place& place);
    void perform(const Gesture& gesture);
    void learn(Place& before, Deed& deed, const Gesture& gesture);
    bool followHabit();
    bool listens();
    void getDressed();
    void type();
    void fumble();
    void settle();
    void note(const std::string& what);

    Player& player_;
    std::mt19937 random_;
    std::map<std::string, Place> places_;
    std::vector<Place*> way_;     // from the map to where it is
    std::vector<Deed*> followed_; // since it tried something new
    std::map<std::string, Kind> kinds_;
    int steps_ = 0;
    std::map<std::string, int> stepsOn_; // by screen
    std::map<GameNumber, SceneKnown> scenes_;
    GameNumber scene_ = GameNumber::None; // at rest
    std::deque<std::string> trail_;
};
