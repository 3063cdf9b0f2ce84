/*
 * Types into a text field and compares its input with what it shows: the placeholder while the
 * input is empty, dots while it is secure. It also checks that the keyboard forgets a field that
 * is gone.
 */
#include "engine/text/TextField.h"
#include "tests/support/Player.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(TextFields, KeepTheInputApartFromWhatTheyShow)
{
    Player player;
    const Ref<TextField> field = create<TextField>("your name", std::string("any"), 20.f);
    EXPECT_EQ(field->text(), "your name");
    EXPECT_EQ(field->input(), "");
    field->detach(); // harmless while nobody types

    field->attach();
    player.type("Zoë你");
    EXPECT_EQ(field->text(), "Zoë你");
    EXPECT_EQ(field->textColor(), field->inputColor());
    field->setSecure(true);
    EXPECT_EQ(field->text(), "••••");
    field->deleteBackward();
    field->deleteBackward();
    EXPECT_EQ(field->input(), "Zo");
    // Two letters are left, so the third deletion finds the input empty.
    for (int i = 0; i < 3; ++i) field->deleteBackward();
    EXPECT_EQ(field->text(), "your name");
    EXPECT_EQ(field->textColor(), field->placeholderColor());

    player.pressBack();
    EXPECT_EQ(Keyboard::user(), nullptr);
}

TEST(TextFields, MayDieWhileTheyAreTypedTo)
{
    Ref<TextField> field = create<TextField>("", std::string("any"), 20.f);
    field->attach();
    // Emptying the pool first leaves this variable as the last owner, so the assignment destroys
    // the field.
    ReleasePool::drain();
    field = nullptr;
    EXPECT_EQ(Keyboard::user(), nullptr);
}
