#pragma once

#include "tests/road/Resident.h"
#include "tests/road/Road.h"

#include <set>

constexpr int RedDress = 320007, Pinafore = 320008, Apron = 322802, RosyShoes = 380001, StrawHat = 390001,
              Stockings = 360003;

// A player through many days of the calendar, by touches only. Nothing is handed to her: only the clock is turned. Her
// life is a list of days, and a day a list of errands, which stand by topic in the headers beside this one:
//
//     const Life::Day harbour{"The harbour", {plays(201), buys(Apron), plays(202)}};
//
// With LIFE_TRAIL she tells of every tap. With LIFE_DAY=1 each morning is kept in build/life/, and LIFE_DAY=5 goes on
// from the fifth, so that a late errand can be tried again without all that was before it.
class Life : public Road {
public:
    // A touch, as Resident::tap takes it; or whatever else she does, which is false when she can't.
    struct Step {
        Step(const char* touch) : Step(std::string(touch)) {}
        Step(std::string touch) : take([=](Life& life) { return life.she.tap(touch); }) {}
        template <std::predicate<Life&> Deed>
        Step(Deed deed) : take(std::move(deed))
        {
        }

        std::function<bool(Life&)> take;
    };
    // From the map and back to it.
    struct Errand {
        std::string paths; // the requests that the server must grant her, with blanks between them
        std::vector<Step> steps;
    };
    struct Day {
        std::string name;
        std::vector<Errand> errands;
        int nights = 1; // until the next one
    };

    static int count(int item) { return ItemDataManager::getInstance()->getItemCountById(item); }

    std::set<int> kindsOfEvents; // ActivityType, of those in which she has taken part
    using Road::player;
    Resident she{player};

protected:
    // From the title on, or from the day that LIFE_DAY names.
    void live(const std::vector<Day>& days);
    // She has opened every door of the map, and taken part in every kind of event that ran on her days.
    void expectNothingWasLeftOut() const;

    bool begin();
    bool wakeUpOn(int day);
    bool run(const Errand& errand);
    bool sleep(int nights);
    void keepMorning(int day);

private:
    void launch();
    bool start();
    bool comeBackAfter(int64_t seconds);
    bool grants(const std::string& path) const;

    std::set<int> kindsThatRan_;
};

// --- steps that are more than a touch ---

inline Life::Step wears(std::vector<int> pieces)
{
    return [=](Life& life) { return std::ranges::all_of(pieces, [&](int piece) { return life.she.wear(piece); }); };
}
// A background, which she need not own.
inline Life::Step tries(int background)
{
    return [=](Life& life) { return life.she.pick(background); };
}
inline const Life::Step closesPopups = [](Life& life) { return life.she.clearScreen(); };
inline const Life::Step hearsAStory = [](Life& life) { return life.she.skipStory(); };
inline const Life::Step seesTheResult = [](Life& life) { return life.she.leaveResult(); };
// From a story or a room to the end of the result, in the best that she has.
inline Life::Step dressesFor(int level)
{
    return [=](Life& life) { return life.she.dressFor(level); };
}
inline Life::Step waits(double seconds)
{
    return [=](Life& life) { return life.player.wait(seconds), true; };
}
