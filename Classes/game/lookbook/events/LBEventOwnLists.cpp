// The events that the player has entered, and those that she has sponsored.
#include "Classes/common/lists/LazyRowList.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/events/LBEventPage.h"
#include "Classes/game/lookbook/events/LBEventPieces.h"
#include "Classes/game/lookbook/events/LBEventScene.h"

namespace {

// One event in a list. It keeps all that its view needs, because the view is filled by the base
// class through fillView and not in init.
class EventRow : public LazyRow {
public:
    // The members are set before LazyRow::init, so they are ready whenever the base asks for the
    // view.
    bool init(QzLayer* pattern, std::string prefix, const LBEventInfo& event, lbevent::RowActions actions)
    {
        prefix_ = std::move(prefix);
        event_ = event;
        actions_ = std::move(actions);
        setName("event_" + std::to_string(event.id));
        return LazyRow::init(pattern);
    }

private:
    // The prefix selects the nodes, as the patterns of running and finished events name theirs
    // differently.
    void fillView() override { lbevent::showEventRow(LayoutPart(this), prefix_, event_, actions_); }

    std::string prefix_;
    LBEventInfo event_;
    lbevent::RowActions actions_;
};

// Those that run above those that have ended, by the clock of the moment at which the lists are made.
class OwnEventsPage : public LBEventPage {
protected:
    // The nodes of the running events begin with the prefix.
    bool init(LBEventScene* scene, const std::string& layout, ScreenFit fit, std::string prefix,
              LBEventModel::EventList events)
    {
        // Adds the nodes that both pages have in common to those of the single page, before the
        // base init takes the whole set.
        fit.top.insert(fit.top.end(), {"ongoing_title_label", "event_list_layer"});
        fit.centred.push_back("event_bg");
        if (!LBEventPage::init(scene, layout, std::move(fit))) return false;
        prefix_ = std::move(prefix);
        // The page's own list, taken when it is made; later replies to the model don't change it.
        events_ = std::move(events);
        // Must come before showLists, because each list takes its size from its area.
        shareGainedHeight();
        showLists();
        return true;
    }

private:
    // Splits the extra height of a tall screen evenly between the two lists.
    void shareGainedHeight()
    {
        // With 200 units beyond the design and margins of 40 and 20, each list gains (200 - 60) /
        // 2 = 70.
        const float half = (roomBeyondDesign().height - scene_->marginTop() - scene_->marginBottom()) / 2;
        for (const std::string& name : {prefix_ + "event_layer_rect", std::string("ongoing_bg"),
                                        std::string("finish_event_layer_rect"), std::string("finished_bg")}) {
            Node* node = need<Node>(name);
            node->setContentSize({node->contentSize().width, node->contentSize().height + half});
            // Lowered by as much as it has grown, so the upper edge stays and the new room opens
            // at the bottom.
            node->setY(node->y() - half);
        }
        // The layer of the finished events moves down too, by the height that the list above it
        // has gained.
        Node* lower = need<Node>("finish_list_layer");
        lower->setY(lower->y() - half);
    }

    // Sorts the events into the two lists and rebuilds both. It can run again at any time, and an
    // event that has ended since the last run then moves to the finished ones.
    void showLists()
    {
        std::vector<LazyRow*> running, finished;
        for (const LBEventInfo& event : events_) {
            if (event.isOver()) {
                // Finished rows get empty actions, so they offer neither opening nor a visit.
                finished.push_back(
                    create<EventRow>(need<QzLayer>("finish_event_layer"), "finish_", event, lbevent::RowActions{}));
                continue;
            }
            // Event and sponsor are copied into the handlers. openEvent is given showLists, so
            // that the page can be sorted anew from there.
            const lbevent::RowActions actions{.open = [this, event] { openEvent(event, [this] { showLists(); }); },
                                              .visit = [this, sponsor = event.uid] { scene_->onVisitPlayer(sponsor); }};
            // With the prefix "ongoing_" the pattern is "ongoing_event_layer"; with an empty one
            // it is plain "event_layer".
            running.push_back(create<EventRow>(need<QzLayer>(prefix_ + "event_layer"), prefix_, event, actions));
        }
        putRows(prefix_ + "event_layer_rect", running);
        putRows("finish_event_layer_rect", finished);
        need<Node>("no_ongoing_layer")->setVisible(running.empty());
        need<Node>("no_finished_layer")->setVisible(finished.empty());
    }

    void putRows(const std::string& areaName, const std::vector<LazyRow*>& rows)
    {
        Node* area = need<Node>(areaName);
        // Drops the list of the previous run, which would otherwise remain beneath the new one.
        area->removeAllChildren();
        area->addChild(create<LazyRowList>(rows, Rect{{}, area->contentSize()}));
    }

    std::string prefix_;
    LBEventModel::EventList events_;
};

// Its running events use node names without a prefix, hence the empty text.
class LBEventAttendView : public OwnEventsPage {
public:
    bool init(LBEventScene* scene)
    {
        return OwnEventsPage::init(scene, "lb_event_i_enter",
                                   {.top = {"enter_title_label"}, .bottom = {"prizes_tips_layer"}}, "",
                                   model().attendedEvents);
    }
};

class LBEventSponsorListView : public OwnEventsPage {
public:
    bool init(LBEventScene* scene)
    {
        if (!OwnEventsPage::init(
                scene, "lb_event_i_sponsor",
                {.top = {"i_sponsor_title_label", "sponsor_week_layer"}, .bottom = {"sponsor_event_layer"}}, "ongoing_",
                model().sponsoredEvents))
            return false;
        // The same counter and limit as on the home page, under another label.
        keepWeekly("week_num_label", &LBEventModel::createCount, lookbook_events::EventsAWeek);
        writeWrapped(need<QzLayer>("sponsor_event_tips_label"));
        onGuardedTap("sponsor_btn_frame", [this] { goToSponsorPage(); });
        return true;
    }
};

} // namespace

LBEventPage* createLBEventAttendView(LBEventScene* scene) { return create<LBEventAttendView>(scene); }
LBEventPage* createLBEventSponsorListView(LBEventScene* scene) { return create<LBEventSponsorListView>(scene); }
