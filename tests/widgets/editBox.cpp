/*
 * Drives a GXEditBox the way a player would: a tap or openKeyboard() opens the one current
 * TextEntry, type() hands it the written text, and a few frames pass before the result is read.
 * The fixture is itself the box's delegate and appends each callback to one string, so a single
 * comparison checks which callbacks came and in what order.
 */
#include "engine/text/TextEntry.h"
#include "gxlib/GXEditBox.h"
#include "tests/support/Player.h"

#include <gtest/gtest.h>

using gxlib::GXEditBox;

namespace {

class EditBox : public testing::Test, public gxlib::GXEditBoxDelegate {
protected:
    EditBox()
    {
        box->setPosition(300, 500);
        player.scene()->addChild(box);
        box->setPlaceHolder("name");
        box->setDelegate(this);
    }

    void editBoxEditingDidBegin(GXEditBox*) override { heard += "began "; }
    void editBoxTextChanged(GXEditBox*, const std::string& text) override
    {
        heard += "changed(" + text + ") ";
        // Takes the box off the scene in the midst of its own callback; the fixture's Ref still
        // holds it.
        if (leavesOnChange) box->removeFromParent();
    }
    void editBoxEditingDidEnd(GXEditBox*) override { heard += "ended "; }
    void editBoxReturn(GXEditBox*) override { heard += "return "; }

    Player player;
    Ref<GXEditBox> box = GXEditBox::create({200, 40}, nullptr);
    std::string heard;
    bool leavesOnChange = false;
};

using Strings = std::vector<std::string>;

} // namespace

TEST_F(EditBox, ShowsItsTextOrWhatBelongsThere)
{
    EXPECT_EQ(box->getText(), "");
    EXPECT_EQ(player.texts(), Strings{"name"});
    box->setText("Ada");
    EXPECT_EQ(player.texts(), Strings{"Ada"});
    box->setInputFlag(GXEditBox::InputFlag::Password);
    // Five characters in eight bytes (ñ takes two, 天 three), so five stars show that the mask
    // counts characters and not bytes.
    box->setText("añ天x!");
    EXPECT_EQ(player.texts(), Strings{"*****"});
    EXPECT_EQ(box->getText(), "añ天x!");
    box->setText("");
    EXPECT_EQ(player.texts(), Strings{"name"});

    box->setInputFlag(GXEditBox::InputFlag::Default);
    box->setText("a text that is much wider than its box");
    for (const Ref<Node>& label : box->children()) EXPECT_LE(label->boundingBox().width, 190);
    box->setText(std::string(150, 'W'));
    for (const Ref<Node>& label : box->children()) EXPECT_LE(label->boundingBox().height, 40);
}

TEST_F(EditBox, TakesWhatThePlayerWrites)
{
    box->setMaxLength(16);
    box->setText("Ad");
    player.tap(Player::middleOf(box));
    ASSERT_TRUE(TextEntry::current());
    EXPECT_EQ(TextEntry::current()->prompt, "name");
    EXPECT_EQ(TextEntry::current()->text, "Ad");
    EXPECT_EQ(TextEntry::current()->maxLength, 16);
    player.type("Ada");
    player.step(2);
    EXPECT_EQ(box->getText(), "Ada");
    EXPECT_EQ(heard, "began changed(Ada) ended return ");

    box->openKeyboard();
    box->removeFromParent();
    EXPECT_FALSE(TextEntry::current()) << "it would lie over the next screen";
}

TEST_F(EditBox, TakesOneWordWithoutTheBlanksThatAPhoneAdds)
{
    // Only the outer blanks go: " Ada L. " becomes "Ada L.", with the blank inside kept.
    for (const auto& [oneWord, taken] : {std::pair{false, " Ada L. "}, {true, "Ada L."}}) {
        box->setTakesOneWord(oneWord);
        box->openKeyboard();
        player.type(" Ada L. ");
        player.step(2);
        EXPECT_EQ(box->getText(), taken);
    }
}

TEST_F(EditBox, HearsNothingOnceItsScreenHasLeft)
{
    leavesOnChange = true;
    box->openKeyboard();
    player.type("Ada");
    player.step(2);
    EXPECT_EQ(heard, "began changed(Ada) ");

    // The box is off the scene since the first callback, so the fixture's Ref is the last one the
    // test knows of. Dropping it with the entry still open must silence whatever is typed
    // afterwards.
    box->openKeyboard();
    box = nullptr;
    player.type("x");
    player.step(2);
    EXPECT_EQ(heard, "began changed(Ada) began ");
}
