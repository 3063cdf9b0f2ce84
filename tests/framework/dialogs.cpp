/*
 * Checks modal dialogs, the back key, the music switch and buttons by the notes their callbacks
 * leave. The Dialogs fixture keeps one content with a clickable square in it and another square
 * behind; open wraps the content in a dialog, and taps, key presses and waiting drive it. taken
 * empties the notes, so a check sees just what came since the last time they were taken. Buttons
 * holds a single button, which a test can set up before show puts it in the scene.
 */
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzButton.h"
#include "framework/nodes/ZvModalDialog.h"
#include "framework/nodes/ZvToolbar.h"
#include "tests/framework/Stage.h"
#include "tests/support/Canvas.h"

using testing::ElementsAre;

namespace {

class Dialogs : public Stage {
protected:
    Dialogs()
    {
        // Covers 20 to 120 both ways, so a tap at (50, 50) hits it and misses the content, which
        // covers 200 to 400 around its middle.
        behind = square({20, 20});
        listen(behind, "behind ");
        content = square({300, 300});
        // square has put it in the scene, but a dialog is to take it in. The Ref keeps it alive in
        // between.
        content->removeFromParent();
        content->setAnchor(0.5f, 0.5f);
        content->setScale(2);
        inside = square({}, content);
        // 100 * 0.4 * 2 = 80, so it covers 200 to 280 on the screen: a tap at 240 hits it, one at
        // 370 hits bare content.
        inside->setScale(0.4f);
        inside->setOnClick(note("inside"));
    }
    ZvModalDialog* open(int type, bool removes = true)
    {
        ZvModalDialog* dialog = ZvModalDialog::create(content, removes);
        dialog->setOnDialogClose([this](ZvModalDialog*) { notes.push_back("close"); });
        dialog->setOnDialogShown([this](ZvModalDialog*) { notes.push_back("shown"); });
        player.scene()->addChild(dialog, 1000);
        dialog->show(type);
        return dialog;
    }
    void back()
    {
        // A press too soon after another is dropped, as a test below shows with 0.3 seconds, so
        // this waits long enough to be heard.
        player.wait(0.9);
        player.pressBack();
    }

    QzSprite *behind, *inside;
    Ref<QzSprite> content;
};

TEST_F(Dialogs, ComeAndGoInTheirTime)
{
    const struct {
        int type;
        float seconds;
    } kinds[] = {{ZvModalDialog::Pop, 0.4f}, {ZvModalDialog::BackOut, 0.5f}};
    for (const auto& kind : kinds) {
        // The Ref lets the test ask for the parent after the dialog has left it.
        const Ref<ZvModalDialog> dialog = open(kind.type);
        // Looks 0.05 seconds before the opening should be over and 0.05 after: for Pop at 0.35 and
        // 0.45.
        player.wait(kind.seconds - 0.05f);
        EXPECT_FALSE(dialog->isShown());
        player.wait(0.1);
        EXPECT_TRUE(dialog->isShown());
        EXPECT_EQ(content->scale(), 2);
        EXPECT_EQ(content->opacity(), 255);
        EXPECT_THAT(taken(), ElementsAre("shown"));
        dialog->close();
        // The second call must not tell of the closing again.
        dialog->close();
        EXPECT_THAT(taken(), ElementsAre("close"));
        // The dialog is hidden by 0.65 seconds but leaves its parent later, before 0.75.
        player.wait(0.65);
        EXPECT_FALSE(dialog->isVisible());
        EXPECT_TRUE(dialog->parent());
        player.wait(0.1);
        EXPECT_FALSE(dialog->parent());
        // The next round hands the same content to a new dialog and expects scale 2 and full
        // opacity, so traces of the closing must go.
        content->removeFromParent(false);
        content->setScale(2);
        content->setOpacity(255);
        content->setVisible(true);
        content->setEnabled(true, true);
    }
}

TEST_F(Dialogs, LetNoTouchPassBesideThem)
{
    ZvModalDialog* dialog = open(ZvModalDialog::Pop, false);
    player.wait(0.5);
    taken();
    player.tap(Vec2{50, 50});
    EXPECT_THAT(taken(), ElementsAre());
    player.tap(Vec2{240, 240});
    EXPECT_THAT(taken(), ElementsAre("inside"));
    player.tap(Vec2{370, 370});
    EXPECT_THAT(taken(), ElementsAre()) << "the content takes what its parts leave";

    dialog->setClickOutsideClose(true);
    player.tap(Vec2{370, 370});
    EXPECT_THAT(taken(), ElementsAre());
    player.tap(Vec2{50, 50});
    EXPECT_THAT(taken(), ElementsAre("close"));
    // Covers 220 to 320 beneath the dialog, so a tap at 240 would reach it if the closing dialog
    // let touches through.
    square({220, 220})->setOnClick(note("below"));
    player.tap(Vec2{240, 240});
    EXPECT_THAT(taken(), ElementsAre()) << "a second tap doesn't fall through a closing dialog";
    player.wait(1);
    player.tap(Vec2{50, 50});
    EXPECT_THAT(taken(), ElementsAre("behind click", "behind end")) << "a hidden dialog blocks nothing";

    dialog->show(ZvModalDialog::BackOut);
    player.wait(0.6);
    EXPECT_THAT(taken(), ElementsAre("shown")) << "it can be shown again";
    EXPECT_EQ(content->scale(), 2);
    player.tap(Vec2{240, 240});
    EXPECT_THAT(taken(), ElementsAre("inside"));
}

TEST_F(Dialogs, AreAsTheyWereLeftWhenShownAgain)
{
    inside->setEnabled(false);
    ZvModalDialog* dialog = open(ZvModalDialog::Pop, false);
    player.wait(0.5);
    // The square was off when the dialog opened. Showing it again must keep this later state and
    // not bring back the earlier one.
    inside->setEnabled(true); // such as a button that waited for her answer
    dialog->close();
    player.wait(1);
    // As a scene does that was about to be left.
    dialog->saveCurrentEnabled(true);
    dialog->setEnabled(false, true);
    dialog->restoreSavedEnabled(true);

    dialog->show(ZvModalDialog::Pop);
    player.wait(0.5);
    taken();
    player.tap(Vec2{240, 240});
    dialog->close();
    EXPECT_THAT(taken(), ElementsAre("inside", "close"));
}

TEST_F(Dialogs, TheBackKeyPressesTheirCloseButton)
{
    open(ZvModalDialog::Pop);
    inside->setTag(ZvToolbar::CloseButton);
    player.wait(0.5);
    taken();
    back();
    EXPECT_THAT(taken(), ElementsAre("inside"));
    // The tag still marks a close button, so the dialog doesn't close itself in its stead.
    inside->setVisible(false);
    back();
    EXPECT_THAT(taken(), ElementsAre()) << "a button that can't be seen can't be pressed";
    inside->setTag(0);
    back();
    EXPECT_THAT(taken(), ElementsAre("close"));
}

TEST_F(Dialogs, OneReleaseOfTheBackKeyIsForOneOfThem)
{
    player.scene()->addChild(ZvToolbar::createBackKey([this] { notes.push_back("scene"); }));
    open(ZvModalDialog::Pop);
    player.wait(0.5);
    taken();
    back();
    // The scene listens for the key as well, but this press must reach the dialog alone.
    EXPECT_THAT(taken(), ElementsAre("close"));
    player.wait(0.3);
    player.pressBack();
    EXPECT_THAT(taken(), ElementsAre()) << "too soon";
    back();
    EXPECT_THAT(taken(), ElementsAre("scene"));
    ZvToolbar::setBackKeyEnabled(false);
    back();
    // The switch is static and would stay off for later tests, so it is turned on again before the
    // check.
    ZvToolbar::setBackKeyEnabled(true);
    EXPECT_THAT(taken(), ElementsAre());
}

TEST_F(Dialogs, OneButtonSwitchesMusicAndSounds)
{
    // Cached under these names, the pictures need no files.
    for (const char* file : {"on.png", "off.png"}) TextureCache::get().add(Canvas::image("rr\nrr"), file);
    QzUtils::setIsBGMusicMute(false);
    ZvToolbar* bar = ZvToolbar::create(note("click"));
    bar->setMusicButtonFile("on.png", "off.png");
    QzButton* button = bar->addButton("off.png", 400, 700, ZvToolbar::MusicSwitch, 10, "", "", 0, 0);
    player.scene()->addChild(bar);
    // The button was made with off.png. As the music is on, the files given to the bar decide.
    EXPECT_EQ(button->getSpriteFileName(), "on.png");
    player.tap(button);
    EXPECT_TRUE(QzUtils::getIsBGMusicMute());
    EXPECT_TRUE(QzUtils::getIsEffectMute());
    EXPECT_EQ(button->getSpriteFileName(), "off.png");
    player.tap(button);
    EXPECT_FALSE(QzUtils::getIsEffectMute());
    EXPECT_THAT(taken(), ElementsAre("click", "click"));
}

// --- buttons ---

class Buttons : public Stage {
protected:
    Buttons()
    {
        TextureCache::get().add(create<Image>(100, 100), "button.png");
        button = QzButton::create("button.png");
        button->setPosition(200, 200);
        button->setScale(1.5f);
        button->setOnClick(note("click"));
    }
    void show()
    {
        player.scene()->addChild(button);
        player.step();
    }
    QzButton* button;
};

TEST_F(Buttons, APulsingButtonTakesOneClickPerPulse)
{
    button->setClickAniType(QzButton::PulseOnClick);
    show();
    // The taps come at about 0, 0.3 and 1 second. The second falls into the first pulse and is
    // lost, which leaves two clicks.
    for (const double pause : {0.3, 0.7, 0.7}) {
        player.tap(button);
        player.wait(pause);
    }
    EXPECT_THAT(taken(), ElementsAre("click", "click"));
    EXPECT_EQ(button->scale(), 1.5f);
}

TEST_F(Buttons, AButtonIsSquashedWhileAFingerIsOnIt)
{
    button->setClickAniType(QzButton::SquashWhilePressed);
    button->setNormalAniType(QzButton::Breathe);
    show();
    player.wait(1);
    // Breathing has brought the scale down to about 0.8 of its own: 1.5 * 0.8 = 1.2.
    EXPECT_NEAR(button->scale(), 1.2f, 0.03f);
    press({200, 200});
    player.wait(0.15);
    // Pressed, the button is 1.5 * 1.1 = 1.65 wide and 1.5 * 0.8 = 1.2 high.
    EXPECT_FLOAT_EQ(button->scaleX(), 1.65f);
    EXPECT_FLOAT_EQ(button->scaleY(), 1.2f);
    slide({400, 200});
    player.wait(0.7);
    EXPECT_FLOAT_EQ(button->scaleY(), 1.5f);
    EXPECT_EQ(button->position(), (Vec2{200, 200})) << "it can't be dragged away";
    lift({400, 200});
    player.wait(1);
    EXPECT_FLOAT_EQ(button->scale(), 1.5f) << "it rests until it is touched again";
    EXPECT_THAT(taken(), ElementsAre());
    player.tap(button);
    EXPECT_THAT(taken(), ElementsAre("click"));
    player.wait(1.6);
    EXPECT_NEAR(button->scale(), 1.2f, 0.06f);
}

TEST_F(Buttons, ATitleThatIsThereStays)
{
    button->setTitle("");
    EXPECT_FALSE(button->getTitleControl()->isVisible());
    button->setTitle("Go");
    EXPECT_TRUE(button->getTitleControl()->isVisible());
    button->setTitle("Stop", "any.ttf", 20, White);
    // The call with a font leaves the text that is there. The title sits in the middle of the 100
    // x 100 picture.
    EXPECT_EQ(button->getTitleControl()->text(), "Go");
    EXPECT_EQ(button->getTitleControl()->position(), (Vec2{50, 50}));
}

} // namespace
