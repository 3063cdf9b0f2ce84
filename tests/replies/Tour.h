#pragma once

#include "Classes/game/util/items/ItemIds.h"
#include "outside/LocalServers.h"
#include "tests/support/EventJourney.h"

#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

// Tours through the game, on which every reply is damaged. A tour is a table with a row for each request:
//
//     {"Boutique", Start{.items = {{Gold, 5000}}}, {
//         {"/buy", {"shop_button good_462201/item_icon good_462201/item_buy_mask button_002"}},
//         {"",     {popups}}}},
//
// The last move of a row sends the requests that the row names. Before it the game is copied (Twins.h), once for each
// damage (Damage.h) of each real reply. The copy gets the damaged reply and goes on with the next few moves; then it
// must be alive, without a cover. The tour itself goes on with the real replies. The environment variable DAMAGE_PATH
// names the only path that is tried.
class Tourist;

struct Move {
    // Touches, with blanks between them:
    //     name          a tap on the node, when it has come
    //     owner/name    on that within another; "cell#2" is the third of its name
    //     'Take_it      on the text that begins so
    //     name=words    into the field
    //     20,700        on a point
    // "@5" behind one gives its effects five seconds instead of the usual moment; alone it is a wait.
    Move(const char* touches) : touches(touches) {}
    template <std::invocable<Tourist&> Deed>
    Move(Deed deed) : deed(std::move(deed))
    {
    }

    std::string touches;
    std::function<void(Tourist&)> deed;
    bool isHers = true; // false for what happens without her, or before she comes
};

struct Row {
    // With blanks between them. "/buy /gettransaction": the reply to the first gets lost, and the server is asked what
    // it was.
    std::string paths;
    std::vector<Move> moves;
};

class Tourist : public EventJourney {
public:
    using EventJourney::Daisies, EventJourney::Lanterns, EventJourney::Seashells, EventJourney::tapReward;
    using EventJourney::openList, EventJourney::tapInList;
    using Journey::android, Journey::code, Journey::player, Journey::servers;
    using Journey::backToMap, Journey::closePopups, Journey::comeAgain, Journey::nextDay, Journey::now;
    using Journey::onServer, Journey::secondAccount, Journey::Start;
    using Journey::passTime;

    struct Tour {
        std::string name;
        std::optional<Start> start; // none: the game isn't running yet
        std::vector<Row> rows;
    };

    ~Tourist() override;
    void take(const Tour& tour);
    // For each request that counts once the game is copied, too, and the answer gets lost: see Losses.cpp.
    void takeWithLosses(const Tour& tour);
    // From the icon on the phone to the title.
    void launch();
    void touch(std::string word);
    std::optional<std::string> onlyPath; // no replies but those to it are damaged or lost

private:
    struct Step {
        Move move;
        std::vector<std::string> paths;
    };
    static std::vector<Step> stepsOf(const Tour& tour);
    void make(const Move& move);
    void tryDamages(std::span<const Step> steps, std::size_t movesAfter, unsigned turnOfSave = 0);
    void tryLosses(std::span<const Step> row, unsigned turn);
    void expectSaveHoldsIt();
    bool takesTouchesSoon();
};

using Tour = Tourist::Tour;
using Start = Tourist::Start;
using ItemId::Diamonds, ItemId::Gold;

// --- moves that aren't touches on a node ---

extern const Move popups;  // closes all dialogs
extern const Move rewards; // taps the popups of rewards away, and leaves the dialog below them
extern const Move back, toMap, comeAgain;
Move scene(GameNumber number, std::function<SceneEnterCommand*()> command = {});
Move event(int id);
Move tier(int rewardId); // of the event's page
Move wear(std::vector<int> pieces);
Move later(int64_t seconds);
// What the server knows of her, or of all.
Move she(std::function<void(outside::Player&)> change);
Move world(std::function<void(outside::World&, int her, int64_t now)> change);

// --- the tours, by topic ---

std::vector<Tour> accountTours(), storyTours(), shopTours(), companyTours(), eventTours(), lookbookTours();
