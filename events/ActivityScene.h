#pragma once

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"

#include <map>

class ActivityViewBase;

// One running event at a time, on the page of its type. Arrows step through those of the list.
class ActivityScene : public PBase {
public:
    bool init(ActivityCommand* command);
    GameNumber getGameNumber() const override { return GameNumber::ActivityScene; }

    // Goes to another event, if that one is in the list.
    void showActivityView(int id);
    int currentEvent() const { return command_->eventId; }
    // Null when the event has no page, or is over.
    ActivityViewBase* currentView() const { return viewOf(currentEvent()); }
    // Null until she has been there.
    ActivityViewBase* viewOf(int event) const;

    // The top bar with the currencies of the event's shop. It goes with every change of the page.
    void showTopLayer();
    void hideTopLayer();

    // What the present page shall be given when the player comes back to it from another scene.
    void updateEnterCommand(int number) override;
    // The same for any page: what it was told may change after she has turned to another one.
    void updateEnterCommandByString(const std::string& text, int event);

private:
    void adaptOnResolution();
    void setActivityIcon();
    void step(int by);
    void showActivityView();
    void showThatItIsOver();

    Ref<ActivityCommand> command_;           // that of the stack's entry; it always names the event that shows
    int index_ = 0;                          // in the list
    std::map<int, ActivityViewBase*> views_; // children of "event_layer", by event
    std::map<int, ActivityFields> told_;     // by the pages of events that the player has gone on from
};
