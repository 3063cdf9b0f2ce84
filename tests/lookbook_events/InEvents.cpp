/*
 * Steps and server shortcuts shared by the tests of the lookbook's events. The steps press their
 * way through the pages, so each one needs the page that the step before it leaves open. The
 * shortcuts read and write the server's world directly, and a client that has already loaded its
 * events may have to come again to see them.
 */
#include "tests/lookbook_events/InEvents.h"

#include "Classes/common/lists/LazyRowList.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/util/text/TextHelper.h"
#include "outside/server/Rules.h"

void InEvents::openEvents()
{
    openLookbook();
    go("lbevent_bg", GameNumber::LBEventScene);
}

std::string InEvents::page() const
{
    // The first layout found decides, in the order of this list.
    for (const std::string name : {"homepage", "sponsor", "i_sponsor", "enter", "information", "i_enter", "fame"})
        if (player.find("lb_event_" + name)) return name;
    return "(none)";
}

Node* InEvents::rowOf(int event) { return player.waitFor("event_" + std::to_string(event), 2); }

void InEvents::openEvent(const std::string& title)
{
    press("button_10049");
    fillIn("search_event_name", title);
    press("search_btn");
    press(rowOf(eventCalled(title).id), "event_bg");
    // A failed ASSERT leaves only this helper; the calling test goes on.
    ASSERT_EQ(page(), "information");
}

void InEvents::fillIn(const std::string& field, const std::string& words)
{
    player.tap(field + "_label_field");
    player.type(words);
    player.wait(0.2);
}

void InEvents::makeEntry()
{
    go("button_10057", GameNumber::FreeDressRoom);
    // The cast throws unless the dressing room is the current scene, so the step before must have
    // arrived there.
    dynamic_cast<RoomBase&>(*PBase::getInstance()).dressClothes(320007);
    player.wait(0.3);
    go("done_button", GameNumber::LookBookEdit);
    press("lb_show_button");
    press("diary_frame_ok_btn");
}

void InEvents::voteOn(int index)
{
    list()->scrollToItemByIndex(index);
    player.wait(0.3);
    press(row(index), "lb_event_vote_btn");
}

std::vector<std::string> InEvents::claimPrizes()
{
    // The places come from the letters on the server. Then the mail page is worked through once
    // per letter, looking up the list and the first matching title afresh each time, and the
    // number of reward requests must equal the number of letters.
    std::vector<std::string> places;
    comeAgain();
    onServer([&](outside::Player& her) {
        for (const outside::Mail& mail : her.mails)
            if (mail.kind == outside::Mail::EventRank) places.push_back(mail.content);
    });
    press("mail_button");
    for (std::size_t i = 0; i < places.size(); ++i) {
        player.wait(1.5);
        Node* list = player.find("mail_scroll_rect")->children().back();
        for (LazyRow* row : dynamic_cast<LazyRowList&>(*list).rows<LazyRow>()) {
            if (textIn(row, "mail_entry_title_label") != TextHelper::translateEntryById("700265")) continue;
            press(row, "mail_entry_title_label");
            break;
        }
        press("button_40016");
        for (player.wait(1); player.find("item_detail"); player.wait(1.5)) player.tap(Vec2{384, 60});
    }
    EXPECT_EQ(sent("/lbgetsponsorhotpopreward"), places.size());
    return places;
}

int InEvents::addEvent(outside::SponsoredEvent event, int secondsLeft)
{
    if (!event.sponsor) event.sponsor = 200060;
    if (!event.tier) event.tier = FivePrizes;
    // Counted back from the end: with 3600 seconds left, the beginning plus Duration falls one
    // hour from now.
    event.began = now() + secondsLeft - lookbook_events::Duration;
    servers.game.change([&](outside::World& world) { event = outside::sponsorEvent(world, event); });
    return event.id;
}

std::string InEvents::addEntry(int event, int owner)
{
    servers.game.change([&](outside::World& world) {
        outside::enterEvent(world, {.owner = owner, .time = now(), .view = viewOf("An entry")}, event);
    });
    return std::to_string(*bookOf(owner).posts.rbegin());
}

outside::SponsoredEvent InEvents::eventCalled(const std::string& title)
{
    outside::SponsoredEvent found;
    servers.game.change([&](outside::World& world) {
        // Later matches replace earlier ones. Without a match, a default event is returned.
        for (const auto& [id, event] : world.rows<outside::SponsoredEvent>())
            if (event.title == title) found = event;
    });
    return found;
}

void InEvents::setWeek(int sponsored, int entered, int playerCode)
{
    servers.game.change([&](outside::World& world) {
        // A playerCode of 0 stands for the player herself. The counts are stored under the current
        // week, so they lapse with it.
        world.players.at(playerCode ? playerCode : code).state<outside::EventWeek>() = {
            outside::weekOfDay(outside::dayOf(now())), sponsored, entered};
    });
}
