#pragma once

#include "Classes/common/scene/Screen.h"
#include "Classes/game/lookbook/LBEventModel.h"
#include "Classes/game/lookbook/pages/ScreenFit.h"
#include "framework/nodes/QzLayer.h"

class LBEventScene;
class LookBookPostList;
struct LBEventFields;

// The frame of the seven pages of the lookbook's events: a layout that fits the screen, and the way back.
class LBEventPage : public QzLayer, public Screen {
public:
    // From a tap to the page that it leads to.
    static constexpr float TurnDelay = 0.05f;

    QzLayerJson* screenLayout() const override { return layout_; }
    // It is the scene's page now: the time to listen and to ask the server.
    virtual void onShown() {}
    // What the player has filled in, for when she comes back from another scene.
    virtual void noteInput(LBEventFields&) const {}
    virtual LookBookPostList* posts() const { return nullptr; }
    void onLeave() override;

protected:
    // A layout in "lookbook/lb_event/". The fit need not name the ribbon, the back button and the shades. A full one
    // has no list that could make way for a margin.
    bool init(LBEventScene* scene, const std::string& layout, ScreenFit fit, bool isFull = false);

    void onGuardedTap(const std::string& name, std::function<void()> action);
    void showHelp(const char* textId) const;
    // How many of these she has used this week. It begins anew while she looks.
    void keepWeekly(const std::string& label, int LBEventModel::*count, int limit);
    // Unless she has sponsored enough this week.
    void goToSponsorPage();
    // Asks for its page. One that has ended since it was drawn says so; the action follows when that has been read.
    void openEvent(const LBEventInfo& event, std::function<void()> refresh);

    static LBEventModel& model() { return *LBEventModel::getInstance(); }

    LBEventScene* scene_ = nullptr; // parent

private:
    void shrinkWith(const ScreenFit& fit);

    QzLayerJson* layout_ = nullptr; // child
};

// Null without their layouts.
LBEventPage* createLBEventMainView(LBEventScene* scene);
LBEventPage* createLBEventSponsorView(LBEventScene* scene, const LBEventDraft& form);
LBEventPage* createLBEventSponsorListView(LBEventScene* scene);
LBEventPage* createLBEventProcessingView(LBEventScene* scene);
// It asks for the event unless that is the model's current one.
LBEventPage* createLBEventInformationView(LBEventScene* scene, int eventId);
LBEventPage* createLBEventAttendView(LBEventScene* scene);
LBEventPage* createLBEventRankView(LBEventScene* scene);
