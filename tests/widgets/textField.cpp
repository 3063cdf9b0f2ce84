/*
 * Taps and types into a field that draws its own caret as part of its text, then checks which
 * characters it accepts. text() is what is seen, with caret, bullets or placeholder; input() is
 * what was accepted. The dialog test plays the keyboard itself by sending show and hide notices
 * straight to the fields.
 */
#include "Classes/common/widgets/BlickTextField.h"
#include "framework/layouts/QzLayerJson.h"
#include "tests/support/Player.h"

#include <gtest/gtest.h>

namespace {

class CaretField : public testing::Test {
protected:
    CaretField()
    {
        field->setMaxShownLength(34);
        field->setMaxInputLength(34);
        // The field is opened through its click handler, so without this a tap would not start the
        // writing.
        field->setOnClick([this](Node*, QzTouchEvent&) { field->onTextFieldClick(); });
        field->setPosition(300, 500);
        player.scene()->addChild(field);
    }

    Player player;
    Ref<BlickTextField> field = BlickTextField::textFieldWithPlaceHolder("write here", "any name", 30);
};

} // namespace

TEST_F(CaretField, BlinksWhileItIsWrittenTo)
{
    EXPECT_EQ(field->text(), "write here");
    player.tap(Player::middleOf(field));
    EXPECT_EQ(field->text(), "|");
    player.wait(0.5);
    // While the caret is off a blank stands in its place, and after another half second it
    // returns.
    EXPECT_EQ(field->text(), " ");
    player.type("Ada");
    player.wait(0.5);
    EXPECT_EQ(field->text(), "Ada|");
    field->setSecure(true);
    EXPECT_EQ(field->text(), "•••|");
    field->detach();
    EXPECT_EQ(field->text(), "•••");
    field->setText("");
    // The placeholder comes back as soon as the field is empty and no longer written to.
    EXPECT_EQ(field->text(), "write here");
}

TEST_F(CaretField, LiftsItsDialogAboveTheKeyboard)
{
    QzLayerJson* layout = QzLayerJson::create("game/json/UI/System/popup/popup_input.json");
    auto* content = create<QzLayer>();
    auto* background = QzSprite::create();
    auto* place = create<QzLayer>();
    background->setAnchor(0, 0);
    background->setPosition(0, 100);
    background->setContentSize({400, 300});
    content->addChild(background);
    content->addChild(place);
    layout->addChild(content);
    layout->addSubNode("content_layer", content);
    layout->addSubNode("dialog_bg", background);
    player.scene()->addChild(layout);

    DialogInputField* one = DialogInputField::createTextInputFieldInDialog(place, "", "any name", 30);
    DialogInputField* other = DialogInputField::createTextInputFieldInDialog(place, "", "any name", 30);
    const auto keyboard = [](float height) { return KeyboardNotice{{}, {0, 0, 768, height}, 0.2f}; };
    one->keyboardWillShow(keyboard(90));
    player.wait(0.3);
    // The background's lower edge is at 100, so a keyboard of 90 doesn't reach it and nothing
    // moves.
    EXPECT_EQ(content->y(), 0);
    one->keyboardWillShow(keyboard(250));
    player.wait(0.3);
    // A keyboard of 250 covers 150 of the background, and 20 more are left as a gap: 250 - 100 +
    // 20 = 170.
    EXPECT_NEAR(content->y(), 170, 0.01);

    // The other field takes over while the dialog is on its way back.
    one->keyboardWillHide(keyboard(250));
    // Halfway through the 0.2 seconds of the way back. The lift must still be reckoned from the
    // place of rest and not from where the content happens to be, or it would end too high.
    player.wait(0.1);
    other->keyboardWillShow(keyboard(250));
    player.wait(0.3);
    EXPECT_NEAR(content->y(), 170, 0.01);
    other->keyboardWillHide(keyboard(250));
    player.wait(0.3);
    EXPECT_EQ(content->y(), 0);
}

TEST_F(CaretField, TakesWhatItsModeAllows)
{
    using Mode = BlickTextField::InputMode;
    const std::string letters(40, 'a'), han = "一二三四五六七八九十";
    struct {
        Mode mode;
        std::string written, taken;
    } cases[] = {
        {Mode::Any, letters, letters.substr(0, 34)},
        {Mode::Any, han + han, han + "一二三四五六七"},
        {Mode::NoEmoji, "a😀b", "ab"},
        {Mode::EmailAddress, "a 一@b.c", "a@b.c"},
        {Mode::Password, "it's", "its"},
    };
    for (const auto& [mode, written, taken] : cases) {
        field->setInputMode(mode);
        field->setText(written);
        EXPECT_EQ(field->input(), taken);
    }
    field->setMaxShownLength(2);
    field->setText("abc");
    EXPECT_EQ(field->text(), "bc|");
}
