// The scripted guides of the story, the draws and the greeting cards.

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/guides/GuideScript.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/lookbook/cards/GreetingCardScene.h"
#include "Classes/game/scene/draws/Lottery.h"
#include "Classes/game/scene/story/Dialogue.h"
#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/state/GameManager.h"
#include "framework/layouts/QzLayerJson.h"

using namespace guides;

// --- the story ---

void Dialogue::checkGuideLayerStatus()
{
    // Any rank other than None counts as played. With a rank for 101 but None for 102, the guide
    // still begins.
    const auto isPlayed = [](int level) { return GameManager::bestRank(level) != ScoreRank::None; };
    if (part_ == BeforeLevel && !(isPlayed(101) && isPlayed(102))) begin(this, "First_Dialogue", 2);
}

// It is read to its end: the buttons that skip and leave are out of reach.
void Dialogue::showGuideLayer()
{
    // The step has no target. Taps move the dialogue on, except while the scene's layer is
    // disabled, and untilDone keeps this one step in place from line to line.
    const auto readOn = [this] {
        if (sceneJson()->isEnabled()) onDialogueClick();
    };
    if (isInGuide(this, "First_Dialogue")) play(this, {Step().deafFor(0).doing(readOn).untilDone()});
}

// --- the draws ---

void Lottery::checkGuideLayerStatus()
{
    // Both tests are needed: the finished mark stops the guide after it was played through, and
    // hasDone stops it for a player who has already drawn.
    if (isPassed(201) && !isFinished("lottery") && !hasDone(Done::Draw)) begin(this, "Lottery", 7);
}

void Lottery::showGuideLayer()
{
    // Two details are closed one after the other before the closing words. The "lottery" given to
    // finish is the name that isFinished asks for in checkGuideLayerStatus.
    play(this, {
                   say("300051").after(0.25f),
                   pointAt([this] { return getDrawBtn(); }, {{20, 5}})
                       .deafFor(0.5f)
                       .glittering()
                       .saying("300052", {200, 185}, Vec2{180, 165})
                       .untilDone(),
                   closeDetails(this).deafFor(0.7f),
                   closeDetails(this).deafFor(0.7f),
                   say("300053").after(0.7f),
                   run([this] { finish(this, "lottery", {"lottery"}); }),
               });
}

// --- greeting cards ---

namespace {

// FirstCard is both the gift and the test for it: once it is owned, the guide no longer begins.
constexpr int FirstCard = 2010001, FirstPaper = 2020001;

} // namespace

void GreetingCardScene::checkGuideLayerStatus()
{
    if (!owns(FirstCard)) begin(this, "SGreetingCard_reward", 2);
}

void GreetingCardScene::showGuideLayer()
{
    constexpr int BelowDialogs = 1999;
    // Runs as the first deed of the step that points into this popup, so the popup must be up
    // before its button 1 is looked for. The delay of 0.7 lies between the two.
    const auto offer = [this] {
        if (PopupDialog* popup = CommonGameDialog::createGetItemDialog({{FirstCard, 1}, {FirstPaper, 1}}, this))
            popup->show(this, BelowDialogs);
    };
    // The reply comes later and the callback uses the scene, hence whileShown. Only code 0 closes
    // the popup and ends the guide; any other code leaves both as they are.
    const auto claim = [this] {
        onGetFreeGoodsGuideReq(whileShown([this](int code) {
            if (code != 0) return;
            closing<PopupDialog>(this)();
            finish(this);
        }));
    };
    play(this, {
                   say("300115").after(0.25f),
                   pointAt(inDialog<PopupDialog>(this, &PopupDialog::getButtonByIndex, 1), {{45, -15}})
                       .first(offer)
                       .after(0.7f)
                       .deafFor(0.95f)
                       .doing(claim)
                       .untilDone(),
               });
}
