/*
 * Opens text entries through a fixture that collects their answers, and drives them by keyboard,
 * back key, tap or queued answers. Confirming closes an entry at once, but its answer waits for
 * the next step of the player, so answers are compared after stepping.
 */
#include "engine/text/TextEntry.h"
#include "engine/core/Touch.h"
#include "engine/text/Keyboard.h"
#include "tests/support/Player.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;
using testing::ElementsAre;

namespace {

class TextEntries : public testing::Test {
protected:
    void open(const TextEntry::Request& request)
    {
        TextEntry::open(request, [this](const std::string& text) { answers.push_back(text); });
    }

    Player player;
    std::vector<std::string> answers;
};

} // namespace

TEST_F(TextEntries, AnswerOnceWithWhatWasTyped)
{
    open({.prompt = "Your name", .text = "Ann", .maxLength = 5});
    ASSERT_TRUE(TextEntry::current());
    player.takePicture("engine/text entry");
    // The limit counts characters, not bytes: "Ann" and these two make five.
    Keyboard::user()->insertText("é你");
    Keyboard::user()->insertText("x"); // no room
    Keyboard::user()->deleteBackward();
    Keyboard::user()->confirm();
    EXPECT_FALSE(TextEntry::current());
    EXPECT_TRUE(answers.empty());
    player.step();
    EXPECT_THAT(answers, ElementsAre("Anné"));

    open({});
    player.type("typed by a test");
    open({.text = "as it was"});
    Keyboard::user()->insertText(", and more");
    // Going back answers with the text that the entry was opened with and drops what was added.
    player.pressBack();
    EXPECT_THAT(answers, ElementsAre("Anné", "typed by a test", "as it was"));
}

TEST_F(TextEntries, KeepTouchesFromTheGame)
{
    int touches = 0;
    const auto listener = Ref<TouchListener>::adopt(new TouchListener);
    listener->began = [&](const Touch&) { return ++touches > 0; };
    Input::get().add(listener, player.scene());
    open({.text = "kept"});
    // This tap ends the entry and is used up by it; the next one reaches the listener.
    player.tap(Vec2{100, 100});
    EXPECT_EQ(touches, 0);
    EXPECT_THAT(answers, ElementsAre("kept"));
    player.tap(Vec2{100, 100});
    EXPECT_EQ(touches, 1);
}

TEST_F(TextEntries, TakeQueuedAnswersFirst)
{
    // A queued answer is taken at opening, so no entry is left to type into.
    TextEntry::queueAnswer("first");
    TextEntry::queueAnswer("second");
    open({});
    open({});
    EXPECT_FALSE(TextEntry::current());
    player.step();
    EXPECT_THAT(answers, ElementsAre("first", "second"));
}
