/*
 * Runs the event pages within one scene, one page at a time. Taps lead either straight to showView
 * or to a request whose answer arrives as an event that onEnter listens for. The page stack
 * records the way back, and the enter command stores the page, the event and the stack so that the
 * scene can be rebuilt after another one has covered it.
 */
#include "Classes/game/lookbook/events/LBEventScene.h"

#include "Classes/common/dialogs/TipDialog.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/events/LBEventPage.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"

using enum LBEventPageType;

// The listeners are registered before the base class enters, so an answer announced during that
// step is heard.
void LBEventScene::onEnter()
{
    const LBEventModel* model = LBEventModel::getInstance();
    listen("EVENT_LBEVENT_GETEVENTINFO", [this, model](Event&) {
        // Noted before the page is turned, because createView hands this id to the information
        // page.
        eventId_ = model->currentEvent->id;
        runActionDelay(LBEventPage::TurnDelay, [this] { showView(Information); });
    });
    listen("EVENT_LBEVENT_GETSPONSORRANK",
           [this](Event&) { runActionDelay(LBEventPage::TurnDelay, [this] { showView(Rank); }); });
    listen("EVENT_LBEVENT_GETPORCESSINGEVENT", [this, model](Event&) {
        // An empty answer turns no page: the current one stays, and a question offers to sponsor
        // an event instead.
        if (model->processingEvents.empty())
            offerToSponsor(1132);
        else
            showView(Processing);
    });
    listen("EVENT_LBEVENT_GETSPONSOREVENT", [this, model](Event&) {
        if (model->sponsoredEvents.empty())
            offerToSponsor(1135);
        else
            showView(Sponsored);
    });
    listen("EVENT_LBEVENT_GETATTENDEDEVENT", [this, model](Event&) {
        if (model->attendedEvents.empty())
            showQuestion(this, 1035, {});
        else
            showView(Attended);
    });
    LookBookPageBase::onEnter();
}

// --- coming and going ---

void LBEventScene::executeEnterCommand()
{
    PBase::executeEnterCommand();
    const auto* command = commandAs<LBEventCommand>(enterCommand());
    const auto& current = LBEventModel::getInstance()->currentEvent;
    // With argument 0 and a current event 42, the id is 42. Argument 7 stays 7 whatever the
    // current event is, and 0 without a current event stays 0.
    eventId_ = command->argument == 0 && current ? current->id : command->argument;
    pageStack_.clear();
    // Only the pages below are restored here, as showView adds the top one itself.
    for (const int page : command->pagesBelow) pageStack_.push_back(LBEventPageType{page});
    showView(LBEventPageType{command->page});
}

// The counterpart of executeEnterCommand: the current page is stored apart from those below it,
// and noteInput lets the page add what has been typed.
void LBEventScene::updateEnterCommand(int)
{
    auto* command = LBEventCommand::create(static_cast<int>(currentPage_), eventId_);
    for (const LBEventPageType page : pagesBelow()) command->pagesBelow.push_back(static_cast<int>(page));
    if (currentView_) currentView_->noteInput(*command);
    SceneManager::getInstance()->updateTopEntryCommand(getGameNumber(), command);
}

// --- pages ---

LBEventPage* LBEventScene::createView(LBEventPageType page)
{
    switch (page) {
    case Sponsor: {
        // What she had filled in comes back once.
        auto* form = commandAs<LBEventCommand>(enterCommand());
        return createLBEventSponsorView(this, {std::exchange(form->title, {}), std::exchange(form->description, {}),
                                               std::exchange(form->style, {}), std::exchange(form->tag, {}),
                                               std::exchange(form->rewardsId, 0)});
    }
    case Sponsored:
        return createLBEventSponsorListView(this);
    case Processing:
        return createLBEventProcessingView(this);
    case Information:
        return createLBEventInformationView(this, eventId_);
    case Attended:
        return createLBEventAttendView(this);
    case Rank:
        return createLBEventRankView(this);
    default:
        return createLBEventMainView(this);
    }
}

// Pushes the page unless it is already on top, which lets backView use it too. From Processing to
// Information the stack becomes [Processing, Information]; on the way back it is cut to
// [Processing], and nothing is pushed again.
void LBEventScene::showView(LBEventPageType page)
{
    currentPage_ = page;
    if (pageStack_.empty() || pageStack_.back() != page) pageStack_.push_back(page);
    if (currentView_) currentView_->removeFromParent();
    currentView_ = createView(page);
    // The page's layout is the scene's: it is what an open post freezes and hides.
    m_sceneJson = currentView_ ? currentView_->screenLayout() : nullptr;
    // Without a layout there is no view, yet the page has been recorded as the current one.
    if (!currentView_) return;
    addChild(currentView_);
    // Comes after addChild, so the page is in the scene before it begins to listen or ask.
    currentView_->onShown();
}

std::deque<LBEventPageType> LBEventScene::pagesBelow() const
{
    std::deque<LBEventPageType> pages = pageStack_;
    // The top is left out only if it is the current page. After popView it isn't, and the whole
    // stack lies below.
    if (!pages.empty() && pages.back() == currentPage_) pages.pop_back();
    return pages;
}

void LBEventScene::backView()
{
    // With no page to return to, the way back leads out of the scene.
    if (pagesBelow().empty()) return onBackButtonClick();
    pageStack_ = pagesBelow();
    showView(pageStack_.back());
}

bool LBEventScene::stepBack()
{
    // False leaves the step to the caller, with no sound played.
    if (pagesBelow().empty()) return false;
    playButtonEffect();
    backView();
    return true;
}

// Takes the shown page off the stack but leaves it on screen, so that the next page's way back
// skips it. With [Processing, Information] and Information shown, opening Rank afterwards gives
// [Processing, Rank].
void LBEventScene::popView()
{
    if (!pagesBelow().empty()) pageStack_ = pagesBelow();
}

// More than a check: a refusal also opens the question that tells her so, and callers need not add
// a message.
bool LBEventScene::checkMaySponsor()
{
    if (LBEventModel::getInstance()->maySponsor()) return true;
    showQuestion(this, 1033, {});
    return false;
}

void LBEventScene::offerToSponsor(int popupId)
{
    showQuestion(this, popupId, {}, [this](TipDialog* popup) {
        // Closed first, because checkMaySponsor may open a question of its own.
        popup->closeAndPlayCloseEffect();
        if (checkMaySponsor()) showView(Sponsor);
    });
}

// --- posts ---

LookBookPostList* LBEventScene::currentList() const { return currentView_ ? currentView_->posts() : nullptr; }

void LBEventScene::showMyLogInfoLayer()
{
    LookBookLogInfo* post = LBEventModel::getInstance()->myEventLog;
    if (!post) return;
    // Its card has a record of its own, which knows what has happened since the event was asked for.
    if (const LookBookLogItem* card = currentList() ? currentList()->rowOf(post->attribute.key) : nullptr)
        post->attribute.takeReactions(card->post()->attribute);
    showLogInfoLayer(post, true);
}

PBase* createLBEventScene(SceneEnterCommand*) { return create<LBEventScene>(); }
