/*
 * Opens six event pages in turn on a tall, narrow screen and photographs each. Where a help button
 * is named, it is tapped and a piece of the help text is looked for. Popups are closed before the
 * picture so that they don't cover the page.
 */
#include "events/ActivityScene.h"
#include "tests/event_draws/DrawEvents.h"

namespace {

class TallPhone : public DrawEvents {
protected:
    TallPhone() : DrawEvents({720, 1600}) {}
};

// A picture fails when a button lies off the screen.
TEST_F(TallPhone, EveryPageFitsAndSaysWhatItIsAbout)
{
    arrive({.day = FirstDay});
    // An empty button name means the page is only photographed, as with 3406 and 3704.
    const std::tuple<int, std::string, std::string> pages[] = {{3406, "", ""},
                                                               {3701, "help_btn", "Each draw takes"},
                                                               {3702, "help_btn", "Every card"},
                                                               {3703, "help_icon", "Buy patterns"},
                                                               {3704, "", ""},
                                                               {3705, "help_btn", "Buy an undyed"}};
    for (const auto& [event, help, text] : pages) {
        ASSERT_TRUE(open(GameNumber::ActivityScene, ActivityCommand::create(event)));
        closePopups();
        player.takePicture("draws-tall-" + std::to_string(event));
        if (help.empty()) continue;
        tap(help);
        EXPECT_TRUE(isTold(text)) << event;
    }
}

} // namespace
