/*
 * Takes the finished picture from choosing its visible part to the published post, and then out of
 * the editor. startCropping checks the event and the outfits before it shows a frame; the frame's
 * OK button leads through the checks for room and money to the submit dialog, and from there to
 * publish. Its answer ends in a farewell, in tellWhyNotPublished or, if it comes too late for this
 * editor, in forgetEditorWith. Since pages further down the scene stack may still wait for a group
 * photo, their commands are settled here too.
 */
#include "Classes/game/lookbook/editor/LookBookEdit.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/lookbook/LBEventModel.h"
#include "Classes/game/lookbook/LookBookDeals.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/editor/LookBookEidtLogSubmitDialog.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "config/LookbookEventRules.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>

namespace {

constexpr float RoomForButtons = 42; // they straddle a frame's lower edge
constexpr float FarewellTime = 1.5f;
constexpr int FarewellOrder = 9999, OwnPostsTab = 2;
enum { PartnersPostIsGone = 2, HasBlocked = 10, IsBlocked = 11 };

// The page below has asked which look joins the partner's. It doesn't ask again, and only opens that post once more.
void settlePhotoChoice(bool isPostThere)
{
    for (auto* page : SceneManager::getInstance()->commands<LookBookHomePageCommand>())
        if (page->infoKind == page->GroupPhotoChoice)
            page->infoKind = page->reopenDetail && isPostThere ? page->PostDetail : page->Nothing;
}

// Coming back to the editor she would find the same picture, and publish it once more. If she is in it still, that is
// her choice, once she knows of the first.
void forgetEditorWith(const LookBookComposition& published)
{
    // By now another editor may be the page shown, and then she is told there.
    if (auto* editor = dynamic_cast<LookBookEdit*>(PBase::getInstance())) editor->tell("700049");
    SceneManager* scenes = SceneManager::getInstance();
    const std::string view = published.toEscaped();
    // Entries are compared by their escaped text, so a picture changed since then counts as
    // another one and stays.
    for (const auto* editor : scenes->commands<LookBookEditCommand>())
        if (editor->view == view && scenes->forget(editor) && published.type == LookBookComposition::GroupPhoto)
            settlePhotoChoice(true);
}

} // namespace

// --- which part of the picture the lists show ---

QzLayer* LookBookEdit::selectRectLayer(int rectType) const
{
    // rectType is used as an index and has to be 0, 1 or 2.
    constexpr const char* names[] = {"diary_frame_layer", "diary_frame01_layer", "diary_frame02_layer"};
    return m_sceneJson->getSubLayer(names[rectType]);
}

void LookBookEdit::initSelectRectLayer(int rectType)
{
    QzLayer* frame = selectRectLayer(rectType);
    const LayoutPart parts(frame);
    // parts is only used while this function runs; the tap handler gets its own copy of the
    // action, as it outlives both.
    const auto onPart = [&parts](const std::string& name, std::function<void()> action) {
        parts.onClick(
            name, [action](Node*, QzTouchEvent&) { action(); }, true);
        addQzSpriteTouchDefEffact(parts.sprite(name));
    };
    parts.writeOwnText("diary_frame_text");
    onPart("diary_frame_ok_btn", [this] { playButtonEffect(), onSavePlayerLogReq(); });
    onPart("diary_frame_close", [this] { playButtonEffect(), setState(State::Editing); });
    for (const int other : {LookBookComposition::Square, LookBookComposition::Upright, LookBookComposition::Wide}) {
        const std::string button = "diary_frame_scale0" + std::to_string(other + 1) + "_btn";
        // Set once for good: each frame marks its own shape, and choosing another shape brings up
        // the other frame.
        parts.sprite(button)->findByName("chosen")->setVisible(other == rectType);
        onPart(button, [this, other] {
            rectType_ = other;
            setState(State::Cropping);
        });
    }

    frame->noClickMoveEffect();
    frame->setRelativeMove(false);
    frame->setCustomizeTouchRect({{}, frame->contentSize()}, true);
    // Changes the place before the frame moves there, so dragging can't carry it past the limits.
    frame->setOnWillMoveTo([this](Node* moved, QzTouchEvent& event) {
        event.location = keptOnScreen(moved, event.location);
        return true;
    });
}

// On whole units, as the post keeps it.
Vec2 LookBookEdit::keptOnScreen(const Node* frame, Vec2 position) const
{
    const Size size = frame->contentSize();
    const Vec2 corner = m_sceneJson->toNode(m_visibleOrigin);
    // With a visible width of 640 from 0 and a frame of 600, x = 70 becomes 40. For a frame wider
    // than the screen the right limit wins; std::clamp wouldn't allow limits that cross.
    const float x = std::min(std::max(position.x, corner.x), corner.x + m_visibleSize.width - size.width);
    // The lower limit leaves room for the buttons: with the corner at 0, y = 10 becomes 42.
    const float y =
        std::min(std::max(position.y, corner.y + RoomForButtons), m_sceneJson->contentSize().height - size.height);
    return {std::trunc(x), std::trunc(y)};
}

void LookBookEdit::startCropping()
{
    // What she has composed by now can still be shown to everybody.
    if (LBEventModel::getInstance()->isOver(eventId_)) {
        // With the event dropped, her next try goes on as an ordinary post.
        eventId_ = 0;
        return showEventIsOver(this, [] {});
    }
    // Partners pass as they are, since she can't dress them here.
    const auto isReady = [](const EditModel* model) {
        return !model->isOwn() || model->outfit().checkIsDressClothes();
    };
    if (std::ranges::all_of(stage_.models(), isReady))
        setState(State::Cropping);
    else
        tell("1005");
}

// --- publishing ---

void LookBookEdit::onSavePlayerLogReq()
{
    // Both checks come before the dialog, so she doesn't fill it in for a post that can't be made.
    if (!hasFreeLookSlot()) return showLookBookSlotLimitDialog(this);
    if (isGroupPhoto_ && !affordsGroupPhoto(this)) return;
    showLookBookSubmitDialog(this, isGroupPhoto_, [this] { publish(); });
}

void LookBookEdit::publish()
{
    const auto sayFarewell = [this] {
        leave();
        showMastLayer(FarewellOrder, {0, 0, 0, 96});
        tell("700049");
        runActionDelay(FarewellTime, [this] { leaveAfterPublishing(); });
    };
    // Holds the editor weakly, as the answer may come after it is gone; the result is then false,
    // and nobody has been told.
    const auto refused = [editor = Weak(this)](int code) { return editor && editor->tellWhyNotPublished(code); };
    // Has its own copy of the composition and no pointer to the editor, so it can run when the
    // editor no longer exists.
    const auto late = [published = composition()] { forgetEditorWith(published); };
    publishPost({.composition = composition(), .eventId = eventId_, .tagIds = tagIds, .coOwnerId = coOwnerId_},
                whileShown(sayFarewell), late, refused);
}

bool LookBookEdit::tellWhyNotPublished(int code)
{
    // It may be in the event all the same, whose page has to ask then.
    if (eventId_ > 0) LBEventModel::getInstance()->currentEvent.reset();
    // Leaves the editor once she has read it, unlike the other refusals, after which she can go on
    // editing.
    if (code == lookbook_events::EventIsOver)
        showEventIsOver(this, [this] { PBase::onBackButtonClick(); });
    else if (code == lookbook_events::NoFurtherEntry)
        showQuestion(this, 1047, {});
    else
        Refusals{GameErrorCode::PublishPost,
                 {{1, "700070"}},
                 {{PartnersPostIsGone, "7139085"},
                  {7, "700146"},
                  {HasBlocked, texts::KeepsItToHerself},
                  {IsBlocked, texts::KeepsItToHerself}}}
            .tell(this, code);
    // No other look of hers would help.
    if (code == PartnersPostIsGone || code == HasBlocked || code == IsBlocked) settlePhotoChoice(false);
    return true;
}

void LookBookEdit::leaveAfterPublishing()
{
    ValueList details{"", "2", "", ""};
    // The template's id and its origin are added only if there is one: "1" if it came with the
    // entry, "2" if she picked it here.
    if (const int card = stage_.cardTemplateId())
        details.insert(details.end(), {std::to_string(card), isTemplateFromEntry_ ? "1" : "2"});
    BrightmereHelper::trackSingleEvent("lookbook", details);

    SceneManager* scenes = SceneManager::getInstance();
    const GameNumber below = scenes->lastEntry() ? scenes->lastEntry()->number() : GameNumber::None;
    // A room directly below is simply returned to, without the home page.
    if (below == GameNumber::Room || below == GameNumber::ContestRoom) return PBase::onBackButtonClick();

    // What led here is done with, too; but the map stays.
    scenes->popSceneEntry();
    // lastEntry() is what lies under the top one, so the lowest entry is never popped. From map,
    // home page and editor, the first pop takes the editor and this one the home page; the map
    // remains, and a new home page goes on top.
    if (scenes->lastEntry()) scenes->popSceneEntry();
    if (!isGroupPhoto_ && scenes->lastEntry() && scenes->topSceneEntry()->number() == GameNumber::LBEventScene)
        scenes->popSceneEntry();
    // Runs before the new home page is pushed, so only the pages that were there already are
    // settled.
    if (isGroupPhoto_) settlePhotoChoice(true);
    scenes->pushScene(GameNumber::LookBookHomePage, LookBookHomePageCommand::create(OwnPostsTab));
    scenes->showTopEntryScene(false);
}
