/*
 * Shows one event with its sponsor, prizes and remaining votes, and below that the looks entered
 * for it. If the model's current event has the wanted id, the page works on its own copy of it;
 * otherwise it only asks for the event. Once shown, it listens for replies about looks and votes
 * and requests the first batch of looks. The list is created by the first reply and asks for more
 * whenever its end is reached, until a reply adds nothing.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/events/LBEventDialogs.h"
#include "Classes/game/lookbook/events/LBEventPage.h"
#include "Classes/game/lookbook/events/LBEventPieces.h"
#include "Classes/game/lookbook/events/LBEventScene.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "engine/data/UserDefaults.h"

namespace {

// One stored setting for all events: the way of showing the looks that the player picked last.
constexpr char ShowTypeKey[] = "eventType";

class LBEventInformationView : public LBEventPage {
public:
    bool init(LBEventScene* scene, int eventId)
    {
        if (!LBEventPage::init(scene, "lb_event_information",
                               {.top = {"information_title_label", "event_information_layer", "lb_switch_layout01",
                                        "lb_switch_layout02"},
                                .bottom = {"button_10057", "button_10058"},
                                .areas = {"event_look_rect"},
                                .centred = {"event_bg"}}))
            return false;
        isKnown_ = model().currentEvent && model().currentEvent->id == eventId;
        // For an unknown event just the id is filled in, which is all that onShown needs for its
        // request.
        event_ = isKnown_ ? *model().currentEvent : LBEventInfo{.id = eventId};
        need<Node>("event_information_layer")->setVisible(isKnown_);
        if (isKnown_) initView();
        return true;
    }

    // The reply about an event that isn't known brings another page in the place of this one.
    void onShown() override
    {
        // Stops here for an unknown event, so neither the column switch nor the listeners are set
        // up.
        if (!isKnown_) return model().sendGetEventInfo(event_.id);
        scene_->initColumnSwitch([this](int showType) { changeShowType(showType); });
        scene_->showColumnSwitch(UserDefaults::getInt(ShowTypeKey));
        // Both listeners are in place before the request at the end goes out, so its reply finds
        // them.
        listen("EVENT_LBEVENT_GETLOOKBOOK", [this](Event& event) {
            if (const Json* reply = event.valueOr<const Json*>(nullptr)) showLookView(*reply);
        });
        listen("EVENT_LBEVENT_VOTELOOKBOOK", [this](Event&) {
            refreshVoteLabel();
            for (LookBookLogItem* row : rowsOf<LookBookLogItem>(lookList_)) row->refrishView();
        });
        model().sendGetLookBook(event_.id, 0, false);
    }

    LookBookPostList* posts() const override { return lookList_; }

private:
    void initView()
    {
        const LayoutPart about(need<Node>("event_information_layer"));
        lbevent::writeLine(about, "event_name_label", event_.title);
        lbevent::writeLine(about, "event_sponsor_label", event_.name);
        lbevent::writeParagraph(about, "description_label", event_.description);
        lbevent::countDown(about, "event_end_time_label", event_.endTime);
        write("event_participant_label", std::to_string(event_.attendCount));
        lbevent::showTier(about, event_.rewardsId);
        lbevent::showStyleAndTag(about, event_.style, event_.tag,
                                 {.chip = "set_tag_tags", .noStyle = "style_no_label", .noTag = "tag_no_label"});
        about.show("event_attending_icon", event_.flagAttend == 1);
        // Hidden on the player's own event, where she would be visiting herself.
        about.show("visit_btn", event_.uid != GameManager::getInstance()->playerData.userCode);
        refreshVoteLabel();

        onTap("visit_btn", [this] { scene_->onVisitPlayer(event_.uid); });
        onGuardedTap("event_reward_btn", [this] { showLBEventRankAwardView(scene_, event_.rewardsId); });
        // Only one of the two buttons gets a handler: 10058 leads to her own entry if she takes
        // part already, 10057 lets her enter.
        if (event_.flagAttend)
            putButton(10058, lbevent::guarded([this] { scene_->showMyLogInfoLayer(); }));
        else
            putButton(10057, lbevent::guarded([this] { takePart(); }));
    }

    void refreshVoteLabel()
    {
        using lookbook_events::VotesAnEvent;
        // Votes are looked up by the event and its start, which is worked out as the end minus the
        // fixed duration.
        const int used = model().votesUsedIn(event_.id, event_.endTime - lookbook_events::Duration);
        need<Node>("vote_layer")->setVisible(used != LBEventModel::NoVotes);
        // Shows votes left out of the allowance. The clamp keeps the number within 0 and
        // VotesAnEvent, even if the count of used votes lies outside that range.
        write("vote_label", outOf(VotesAnEvent - std::clamp(used, 0, VotesAnEvent), VotesAnEvent));
    }

    // The checks run in this order and the first that fails ends the attempt with its own dialog.
    // The entry is tracked only after all have passed, just before the new look is started.
    void takePart()
    {
        if (!model().mayEnter()) return void(showQuestion(scene_, 1037, {}));
        if (!hasFreeLookSlot()) return showLookBookSlotLimitDialog(scene_);
        // The callback holds the scene and not this page, so it doesn't rely on the page still
        // being there.
        if (event_.isOver()) return showEventIsOver(scene_, [scene = scene_] { scene->backView(); });
        BrightmereHelper::trackSingleEvent("LBEvent", {"3"});
        startNewLook(scene_, 0, event_.id);
    }

    // --- the entries ---

    void showLookView(const Json& reply)
    {
        if (!lookList_) {
            lookList_ = LookBookPostList::createIn(need<Node>("event_look_rect"), scene_->postActions(),
                                                   UserDefaults::getInt(ShowTypeKey));
            // The number of looks already in the list serves as the starting point of the next
            // request, where the first one used 0.
            lookList_->endReachedCallback = [this] {
                model().sendGetLookBook(event_.id, lookList_->getItemCount(), true);
            };
        }
        LookBookLogInfoVector entries = LookBookLogInfoVector::createWithJson(reply.get("lblogs"));
        // The late reply to a page that the player has left.
        if (!entries.empty() && entries.front()->eventId != event_.id) return;

        // False if the reply brought nothing new to the list.
        const bool hasGrown = lookList_->append(entries);
        need<Node>("event_look_empty_layer")->setVisible(lookList_->getItemCount() == 0);
        // There may be some that a block hides.
        if (lookList_->getItemCount() == 0) write("event_participant_label", "0");
        // Goes on only if the list has looks and the reply added none: that is the end. The player
        // is told once, and without the callback no further request is made.
        if (hasGrown || lookList_->getItemCount() == 0) return;
        scene_->tell("700051");
        lookList_->endReachedCallback = nullptr;
    }

    void changeShowType(int showType)
    {
        // Before the first reply there is no list to change, and the setting isn't stored either.
        if (!lookList_) return;
        UserDefaults::setInt(ShowTypeKey, showType);
        lookList_->setShowType(showType);
    }

    LBEventInfo event_;
    bool isKnown_ = false;
    LookBookPostList* lookList_ = nullptr; // in the layout, from the first reply on
};

} // namespace

LBEventPage* createLBEventInformationView(LBEventScene* scene, int eventId)
{
    return create<LBEventInformationView>(scene, eventId);
}
