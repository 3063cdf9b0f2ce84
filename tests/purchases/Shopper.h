#pragma once

#include "Classes/game/util/items/ItemIds.h"
#include "tests/support/Journey.h"

#include <vector>

// A player who spends money.
class Shopper : public Journey {
protected:
    using Journey::Journey;

    enum Offer { Thimble = 101, NeedleCase = 102, TeaPot = 202, Purse = 205, FilmGold = 207, Tickets = 211 };
    enum Package {
        MorningBasket = 100001,
        WisteriaAfternoon = 100002,
        PurseOfTheLane = 100003,
        Trunk = 100004,
        HelpingHand = 100005,
        TeaCard = 102401,
        SeamstressCard = 102402,
        TwoTickets = 102403,
        TeaTime = 102404,
        ButtonJar = 102405,
        Winterberry = 102406,
        WinnersShelf = 102407,
        HarbourHoliday = 102408,
    };
    static constexpr int Gold = ItemId::Gold, Diamonds = ItemId::Diamonds;
    static constexpr int Pay = 400001, Finish = 400002;

    // With 1000 diamonds, 5000 gold and no tickets.
    void arriveRich();
    // From the map, by the plus beside a currency; by the button for packages and a tab.
    void enterStore(const std::string& button = "diamond_add");
    void enterPackages(const std::string& tab);
    void tapOffer(int id) { tap("offer_" + std::to_string(id)); }
    void tapPackage(int id) { tap("package_" + std::to_string(id)); }
    // Of the node itself, however far its children reach.
    engine::Vec2 middle(const std::string& name);
    void swipe(const std::string& area, float by);
    // Swipes through a dialog's pages until this one is shown.
    void turnTo(const std::string& page, const std::string& area);
    // Waits for what was bought, and puts it away.
    void takeGoods();
    void closeByTapBeside();
    // Now, and after a new login.
    void expectAllIsBooked();

    int openOrders() const;
    // How often the publishing partner was sent an event of this name.
    int tracked(const std::string& action) const;
};
