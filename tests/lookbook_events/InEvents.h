#pragma once

#include "Classes/game/lookbook/LBEventModel.h"
#include "Classes/game/util/items/ItemIds.h"
#include "outside/server/lookbook/LookbookEvents.h"
#include "tests/support/InLookbook.h"

// A player among the lookbook's events.
class InEvents : public InLookbook {
protected:
    using InLookbook::InLookbook;
    static constexpr int Hour = 3600, Day = 24 * Hour, Week = 7 * Day;
    static constexpr int FivePrizes = 2, WithGap = 5; // tiers
    static constexpr char Hottest[] = "Tea in the Garden";

    // From the map to their first page.
    void openEvents();
    // The name of its layout, without "lb_event_".
    std::string page() const;
    // In the list that is shown.
    engine::Node* rowOf(int event);
    // From the first page, through a search.
    void openEvent(const std::string& title);
    void fillIn(const std::string& field, const std::string& words);
    // From an event's page to the editor's last question.
    void makeEntry();
    void voteOn(int index);
    // From the map. The places that the letters of the events name.
    std::vector<std::string> claimPrizes();
    static LBEventModel& model() { return *LBEventModel::getInstance(); }

    // --- on the server ---

    // Past its rules; no resident comes to it. It ends in so many seconds.
    int addEvent(outside::SponsoredEvent event, int secondsLeft = Day);
    std::string addEntry(int event, int owner);
    // The newest of that title.
    outside::SponsoredEvent eventCalled(const std::string& title);
    void setWeek(int sponsored, int entered, int playerCode = 0);
};
