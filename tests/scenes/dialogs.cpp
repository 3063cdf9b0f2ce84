/*
 * Checks dialogs from their arrival to their removal, with real popups over plain scenes. A
 * TipDialog is hosted by a ZvModalDialog in the scene. The back key works from the top down: a
 * help text first, then the upper dialog, then the one below, and at last the scene. Opening and
 * closing take time, so the tests wait before a tap that should count and again before they look
 * for a closed dialog. Later tests follow popup buttons to the store, a retry or a callback, and
 * the last ones try text buttons and counting labels.
 */
#include "Classes/common/dialogs/TipDialog.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/widgets/LabelChange.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/state/GameManager.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/ZvModalDialog.h"
#include "tests/scenes/Purse.h"
#include "tests/scenes/Stage.h"

using enum GameNumber;

namespace {

constexpr char TwoButtons[] = "game/json/UI/System/popup/popup_two.json";
constexpr Vec2 BesideTheDialog{10, 10};
constexpr int SignOut = 1158; // a popup with two buttons

} // namespace

class Dialogs : public Stage {
protected:
    // With removeOnClose false the dialog can be shown again after closing, so the caller has to
    // hold a Ref to it.
    TipDialog* show(bool removeOnClose = true)
    {
        auto* dialog = TipDialog::create(TwoButtons, scene());
        dialog->show(scene(), TipDialog::ZOrder, removeOnClose);
        return dialog;
    }
    // Finds the background of whichever dialog is there, so with two open it stays true until both
    // have gone.
    bool isOpen() const { return player.find("popup_bg"); }
    // Needs one open dialog over Cloakroom. The cover comes first: under it the key must neither
    // close the dialog nor leave the scene.
    void expectTheKeyClosesIt()
    {
        scene()->showCoverLayer(true);
        pressBack();
        player.wait(1);
        EXPECT_TRUE(isOpen()) << "while a reply is awaited";
        scene()->hideCoverLayer();
        pressBack();
        player.wait(1);
        EXPECT_FALSE(isOpen());
        EXPECT_EQ(shown(), Cloakroom);
    }
    // Two taps within half a second are one for the same button.
    void press(PopupDialog* popup, int button, double afterwards = 0.6)
    {
        player.tap(popup->getButtonByIndex(button));
        player.wait(afterwards);
    }
};

TEST_F(Dialogs, ATapBesideItClosesADialogThatHasArrived)
{
    show()->setClickOutsideCloseByTipModalDialog(true);
    // At 0.1 s the dialog is still arriving and ignores the tap; the same tap works once it has
    // stood for a while.
    player.wait(0.1);
    player.tap(BesideTheDialog);
    player.wait(1);
    EXPECT_TRUE(isOpen());
    player.tap("popup_bg");
    player.wait(1);
    EXPECT_TRUE(isOpen());
    player.tap(BesideTheDialog);
    player.wait(1);
    EXPECT_FALSE(isOpen());
    EXPECT_FALSE(dynamic_cast<ZvModalDialog*>(scene()->children().back().get())) << "its host is still there";
}

TEST_F(Dialogs, OneThatDoesNotCloseKeepsKeyAndTouchesFromWhatLiesBelow)
{
    open(Cloakroom);
    TipDialog* lower = show();
    lower->setClickOutsideCloseByTipModalDialog(true);
    TipDialog* upper = show();
    upper->setClickOutsideCloseByTipModalDialog(false);
    upper->need<Node>("title_close")->setVisible(false); // it wants an answer
    pressBack();
    player.tap(BesideTheDialog);
    // A closing dialog is disabled before it has gone, so isEnabled tells without a long wait that
    // neither key nor tap closed one of them.
    EXPECT_TRUE(lower->isEnabled());
    EXPECT_TRUE(upper->isEnabled());
    EXPECT_EQ(shown(), Cloakroom);

    upper->closeDialog();
    pressBack();
    EXPECT_FALSE(lower->isEnabled());
}

TEST_F(Dialogs, TheBackKeyPressesACloseButtonWhereATapBesideDoesNothing)
{
    open(Cloakroom);
    show();
    player.wait(0.5);
    player.tap(BesideTheDialog);
    player.wait(1);
    // A dialog left at its defaults does not close at a tap beside it, while the key still finds
    // title_close.
    EXPECT_TRUE(isOpen());
    expectTheKeyClosesIt();
}

TEST_F(Dialogs, TheBackKeyGivesTheOnlyAnswerThatAPopupTakes)
{
    constexpr int EventIsOver = 1031;
    PopupDialog* popup = PopupDialog::createWithConifg(EventIsOver, scene());
    int answers = 0;
    popup->setButtonEvent(1, [&](TipDialog*) { ++answers; });
    // With title_close hidden, button 1 is all that is left for the key to press.
    popup->need<Node>("title_close")->setVisible(false);
    popup->show(scene());
    player.wait(1);
    pressBack();
    EXPECT_EQ(answers, 1);
}

TEST_F(Dialogs, TheBackKeyClosesAHelpTextBeforeWhatItExplains)
{
    open(Cloakroom);
    show()->setClickOutsideCloseByTipModalDialog(true);
    scene()->showHelpTipsLayer("Seven stitches.", 10000);
    // One layer per press: the first takes the help text, the second the dialog, and Cloakroom is
    // still shown.
    pressBack();
    EXPECT_FALSE(player.sees("Seven stitches."));
    player.wait(1);
    EXPECT_TRUE(isOpen());
    pressBack();
    player.wait(1);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(shown(), Cloakroom);
}

TEST_F(Dialogs, TheBackKeyClosesADialogAndNotTheSceneBelow)
{
    open(Cloakroom);
    show()->setClickOutsideCloseByTipModalDialog(true);
    expectTheKeyClosesIt();
    pressBack();
    EXPECT_EQ(shown(), ChapterMap);
}

TEST_F(Dialogs, NothingBelowADialogIsTouched)
{
    int taps = 0;
    auto* behind = QzSprite::create("game/ui/kit/round_back.png");
    behind->setPosition(100, 100);
    behind->setOnClick([&](Node*, QzTouchEvent&) { ++taps; });
    scene()->addChild(behind);
    player.step();
    player.tap(behind);
    EXPECT_EQ(taps, 1);
    TipDialog* dialog = show();
    player.wait(0.5);
    player.tap(behind);
    EXPECT_EQ(taps, 1);
    dialog->closeDialog();
    player.wait(1);
    player.tap(behind);
    EXPECT_EQ(taps, 2);
}

TEST_F(Dialogs, AKeptDialogAppearsAgainOnceItHasGone)
{
    const Ref<TipDialog> dialog = show(false);
    player.wait(0.5);
    player.tap("title_close");
    // It is still closing here, so the call is dropped and not kept for later: a second on, no
    // dialog is open.
    dialog->showByTipModalDialog(); // too early
    player.wait(1);
    EXPECT_FALSE(isOpen());
    dialog->showByTipModalDialog();
    player.wait(0.5);
    EXPECT_TRUE(isOpen());
    EXPECT_TRUE(dialog->getTipModalDialog()->isShown());
}

TEST_F(Dialogs, TheLaterOfTwoCloseSettingsCounts)
{
    for (const bool callbackFirst : {false, true}) {
        int closed = 0;
        TipDialog* dialog = TipDialog::create(TwoButtons, scene());
        const auto count = [&](ZvModalDialog*) { ++closed; };
        dialog->setOnDialogCloseByTipModalDialog(count); // without a host it does nothing
        dialog->show(scene());
        if (callbackFirst) dialog->setOnDialogCloseByTipModalDialog(count);
        dialog->setClickOutsideCloseByTipModalDialog(true);
        if (!callbackFirst) dialog->setOnDialogCloseByTipModalDialog(count);
        player.wait(0.5);
        player.tap(BesideTheDialog);
        dialog->closeDialog();
        player.wait(1);
        // The later setting replaces the earlier. Callback first: the outside setting wipes it,
        // which gives 0 calls. Callback last: it stands, and the tap and closeDialog together call
        // it once.
        EXPECT_EQ(closed, callbackFirst ? 0 : 1);
    }
}

TEST_F(Dialogs, AnAnswerThatComesTooLateFindsNoDialog)
{
    // Held by a Ref so that the dialog object still exists at the late call; it is the closing
    // that silences the callback, in copies too.
    const Ref<TipDialog> dialog = show();
    int answers = 0;
    const auto answer = dialog->whileShown([&] { ++answers; });
    auto copy = answer;
    copy();
    dialog->closeDialog();
    player.wait(1);
    copy();
    EXPECT_EQ(answers, 1);
}

// --- popups ---

TEST_F(Dialogs, PopupsSayWhatTheirRowsAndCallersWant)
{
    PopupDialog* popup = PopupDialog::createWithConifg(SignOut, scene());
    ASSERT_TRUE(popup);
    popup->setContentTextNow("Sleep <font color=\"#ff0000\">well</font>");
    popup->show(scene());
    player.wait(0.5);
    EXPECT_TRUE(player.sees("Sign out?"));
    EXPECT_TRUE(player.sees("well"));
    EXPECT_FALSE(player.sees("font"));
    popup->setContentTextNow("Good morning");
    EXPECT_TRUE(player.sees("Good morning"));
    EXPECT_FALSE(player.sees("well"));
    EXPECT_FALSE(PopupDialog::createWithConifg(987654, scene()));
    Log::clearRecent();
}

TEST_F(Dialogs, PopupButtonsDoWhatTheyWereTold)
{
    PopupDialog* popup = PopupDialog::createWithConifg(SignOut, scene());
    std::string presses;
    popup->setButtonEvent(1, [&](TipDialog*) { presses += '1'; });
    popup->show(scene());
    player.wait(0.5);
    press(popup, 1, 0.1);
    press(popup, 1, 0.1);
    press(popup, 2); // was told nothing
    // The second press came 0.1 s after the first and was dropped; had it counted, this would be
    // "11".
    EXPECT_EQ(presses, "1");
    popup->setButtonEvent(2, [&](TipDialog* dialog) {
        presses += '2';
        dialog->closeDialog();
    });
    // The half second applies to each button alone, so button 2 answers 0.1 s after button 1 and
    // the string grows by both.
    press(popup, 1, 0.1);
    press(popup, 2, 1);
    EXPECT_EQ(presses, "112");
    EXPECT_FALSE(isOpen());
}

TEST_F(Dialogs, AFailedConnectionIsTriedAgain)
{
    for (const float delay : {0.5f, 0.f}) {
        int tries = 0;
        CommonGameDialog::showNetRetryDialog(
            scene(), [&] { ++tries; }, true, TipDialog::ZOrder, delay);
        player.wait(0.6);
        EXPECT_FALSE(player.find("title_close"));
        auto* popup = dynamic_cast<TipDialog*>(player.find("popup_bg")->parent()->parent());
        player.tap(dynamic_cast<PopupDialog*>(popup)->getButtonByIndex(1));
        EXPECT_TRUE(scene()->isCovered());
        // A delay of 0.5 s has not run out right after the tap, so there is no try yet; with 0 the
        // try has already been made. The cover is up in both cases.
        EXPECT_EQ(tries, delay == 0 ? 1 : 0);
        player.wait(1);
        EXPECT_EQ(tries, 1);
        scene()->hideCoverLayer();
    }
}

TEST_F(Dialogs, WhoIsShortOfMoneyIsLedToTheStore)
{
    std::vector<int> told;
    // Not every item has a shortage popup: for this one null comes back, so callers have to check.
    EXPECT_FALSE(CommonGameDialog::createCommonShopItemDialog(310001, scene()));
    PopupDialog* popup =
        CommonGameDialog::createCommonShopItemDialog(ItemId::Gold, scene(), [&](int i) { told.push_back(i); });
    ASSERT_TRUE(popup);
    popup->show(scene());
    player.wait(0.5);
    press(popup, 1);
    ASSERT_EQ(shown(), IapStore);
    EXPECT_EQ(told, std::vector{1});
    // The press also leaves the item in the store's command, so the store can know what was short.
    const auto* command = commandAs<IapStoreCommand>(scene()->enterCommand());
    EXPECT_EQ(command->tab, 2);
    EXPECT_EQ(command->targetId, ItemId::Gold);
}

TEST_F(Dialogs, AClosedFeatureLeavesTheShortagePopupOpen)
{
    PopupDialog* popup = CommonGameDialog::createCommonShopItemDialog(ItemId::ContestTickets, scene());
    popup->show(scene());
    player.wait(0.5);
    press(popup, 2);
    // Button 2 leads nowhere here: the map stays, one tip is noted and the popup waits for another
    // answer.
    EXPECT_EQ(shown(), ChapterMap);
    EXPECT_EQ(scene()->tips.size(), 1u);
    EXPECT_TRUE(isOpen());
    press(popup, 3, 1);
    EXPECT_FALSE(isOpen());

    GameManager::getInstance()->contestData.voteCount = 30;
    popup = CommonGameDialog::createCommonShopItemDialog(ItemId::ContestTickets, scene());
    EXPECT_FALSE(popup->getButtonByIndex(2)->isEnabled()) << "no more votes of this day bring a ticket";
}

TEST_F(Dialogs, StaminaBeyondTheMaximumIsTakenOnlyWhenWanted)
{
    for (const int button : {2, 1}) {
        int confirmed = 0;
        PBase::showEnergyExceedLimitTips(scene(), scene(), [&] { ++confirmed; });
        player.wait(0.5);
        press(dynamic_cast<PopupDialog*>(player.find("popup_bg")->parent()->parent()), button, 1);
        // Button 1 confirms and button 2 declines; both close the popup.
        EXPECT_EQ(confirmed, button == 1 ? 1 : 0);
        EXPECT_FALSE(isOpen());
    }
}

// --- buttons and numbers ---

TEST_F(Dialogs, ATextButtonWithoutAStyleIsSeenToLackOne)
{
    const TextButton* button = TextButton::createFromConfig(999999);
    // Without a style the button still has a width, and the log names the number that was asked
    // for.
    EXPECT_GT(button->contentSize().width, 0);
    EXPECT_TRUE(logged("button style 999999"));
    Log::clearRecent();
}

TEST_F(Dialogs, AFingerThatSlidesOffATextButtonLetsGoOfIt)
{
    int taps = 0;
    auto* button = TextButton::createFromConfig(40301);
    button->setClickEffectType(TextButton::Highlight);
    button->setClickCallback([&] { ++taps; });
    button->setPosition(300, 300);
    scene()->addChild(button);
    player.step();
    const Vec2 start{300, 300};
    const Color4 resting = player.colorAt({300, 270});
    Input::get().touchBegan(0, start);
    EXPECT_NE(player.colorAt({300, 270}), resting);
    Input::get().touchMoved(0, {300, 500});
    player.step(2);
    EXPECT_EQ(player.colorAt({300, 270}), resting);
    Input::get().touchMoved(0, start);
    // The finger is back on the button when it is lifted, but sliding off has already ended the
    // touch, so no tap counts.
    Input::get().touchEnded(0, start);
    player.step();
    EXPECT_EQ(taps, 0);
    EXPECT_EQ(button->position(), start);
    player.tap(button);
    EXPECT_EQ(taps, 1);
    button->setTouchEnabledGrayEffect(false);
    player.tap(button);
    EXPECT_EQ(taps, 1);
}

TEST_F(Dialogs, NumbersCountToTheirValue)
{
    auto* label = engine::create<Label>();
    scene()->addChild(label);
    Action* counting = LabelChange::create(1, 0, 100, "+%.0f");
    // The reversed action counts from 100 back to 0, so the label reads +50 after half a second,
    // +100 after one and +0 again after two.
    label->runAction(act::sequence({counting, counting->reversed()}));
    player.step();
    EXPECT_EQ(label->text(), "+0");
    player.wait(0.5);
    EXPECT_EQ(label->text(), "+50");
    player.wait(0.5);
    EXPECT_EQ(label->text(), "+100");
    player.wait(1.1);
    EXPECT_EQ(label->text(), "+0");
}
