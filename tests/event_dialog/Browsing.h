#pragma once

#include "events/dialog/ActivityDialog.h"
#include "events/dialog/ActivityLayerBase.h"
#include "outside/LocalServers.h"
#include "outside/server/events/Events.h"
#include "tests/support/EventJourney.h"

// A journey through the paged dialog of events. Names are looked for on the page that shows, and then on the screen.
class Browsing : public EventJourney {
protected:
    static constexpr int EveryPage = 17, FriendsDay = 28; // of all pages but that of TwoFriends, and that of hers
    static constexpr int Gold = 10001, Diamonds = 20001, Stamina = 30001;
    static constexpr char Claim[] = "/rcvactivityreward";
    enum SampleEvent {
        Festival = 3001,
        Hamper = 3002,
        Mystery = 4203,
        LowTide = 3003,
        Trail = 3406,
        Gown = 3601,
        Quilt = 3504,
        Mornings = 3502,
        Starlight = 3701,
        Recall = 3413,
        Cards = 4214,
        Marmalade = 35,
        Apprentice = 3503,
        Bouquet = 3508,
        Bosses = 3801,
        Sunset = 4219,
        Haggling = 3607,
        Sale = 2201,
        Loyal = 3602,
        Atelier = 3703,
        Mirror = 3506,
        Bunting = 3505,
        TwoFriends = 3426,
        CrownSale = 2202,
    };

    using EventJourney::EventJourney;

    // With these items, and with what the server has counted for her.
    void come(const std::map<int, int>& items = {}, const outside::EventProgress::Values& counters = {});
    // Opens the dialog, or turns the open one anew to that event. Those that have their page only there are opened from
    // the list of events.
    void visit(int event);
    void enter(int event);
    void leave();

    ActivityLayerBase* page() const { return dialog->currentPage(); }
    // "day_2/day_btn" is a node within another, and "#3" the cell of that reward. Null for what can't be seen.
    Node* at(const std::string& path) const;
    std::string read(const std::string& path) const;
    void tap(const std::string& path, double seconds = 0.8);
    void tapTwice(const std::string& path);
    void flip();
    // Taps the popups of rewards away; the dialog stays.
    void take();
    void share();

    // The tap says this, and nothing is sent.
    void expectTip(const std::string& path, const std::string& words);
    // The tap is refused by the server, has its reply lost, and is granted at last: once.
    void expectGrantedOnce(const std::string& request, const std::string& path, double seconds = 0.8);

    Weak<ActivityDialog> dialog;
};
