/*
 * Builds the home page of the lookbook events, from which the player reaches the hall of fame, her
 * own events, the running ones and the sponsor page. Most of its buttons only send a request
 * through the model. When the page is shown it asks for the hot events, and the reply fills five
 * fixed slots from the model's list. A figure on the page is dressed in the pieces of a reward
 * box.
 */
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/events/LBEventPage.h"
#include "Classes/game/lookbook/events/LBEventPieces.h"
#include "Classes/game/lookbook/events/LBEventScene.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/RankRewards.h"
#include "config/tables/Events.h"
#include "events/pieces/EventFigure.h"

namespace {

// Matches the layout, whose slots are numbered lb_hot01 to lb_hot05; later events in the list are
// not shown.
constexpr std::size_t HotSlots = 5;

// What the box holds that the best sponsor of a week gets.
std::vector<int> showcasePieces()
{
    const auto rewards = rank_rewards::rowsOf(rank_rewards::Sponsors);
    // Null if there are no reward rows or the first reward isn't a box. The result is then empty
    // and the figure is dressed with no pieces.
    const BoxItem* box =
        rewards.empty() ? nullptr : ItemDataManager::getInstance()->getBoxItemById(rewards[0]->RewardItem1);
    if (!box) return {};
    const std::vector<ItemCount> chosen = box->getViewItems();
    std::vector<int> pieces;
    // The box's own selection for viewing comes first; without one, everything it can drop is
    // taken.
    for (const ItemCount& piece : chosen.empty() ? box->drops : chosen) pieces.push_back(piece.itemId);
    return pieces;
}

class LBEventMainView : public LBEventPage {
public:
    bool init(LBEventScene* scene)
    {
        if (!LBEventPage::init(scene, "lb_event_homepage",
                               {.top = {"homepage_title_label", "hall_of_fame", "lb_event_help_btn"},
                                .bottom = {"button_10048", "button_10049"},
                                .right = {"lb_event_help_btn"}},
                               true))
            return false;
        onGuardedTap("hall_of_fame", [] { model().sendGetSponsorRank(); });
        onGuardedTap("i_enter_frame", [] { model().sendGetAttendedEvent(); });
        onGuardedTap("i_sponsor_frame", [] { model().sendGetSponsorEvent(); });
        putButton(10049, lbevent::guarded([] { model().sendGetProcessEvent(); }));
        putButton(10048, lbevent::guarded([this] {
                      // Only taps by a player who may sponsor are tracked, but goToSponsorPage is
                      // called either way.
                      if (model().maySponsor()) BrightmereHelper::trackSingleEvent("LBEvent", {"1"});
                      goToSponsorPage();
                  }));
        onButton("lb_event_help_btn", [this] { showHelp("700165"); });

        writeWrapped(need<QzLayer>("lb_dialog_label"));
        // The weekly labels pair a counter of the model with its limit: events created here,
        // events entered in the next line.
        keepWeekly("sponsor_number_label", &LBEventModel::createCount, lookbook_events::EventsAWeek);
        keepWeekly("enter_number_label", &LBEventModel::enterCount, lookbook_events::EntriesAWeek);
        EventFigure::dress(EventFigure::putModel(need<Node>("event_model")), showcasePieces());
        return true;
    }

    void onShown() override
    {
        // Listens before it asks, so the reply can't be missed.
        listen("EVENT_LBEVENT_GETHOTEVENT", [this](Event&) { showHotEvent(); });
        model().sendGetHotEvent();
    }

private:
    // An event that has ended leaves its slot empty.
    void showHotEvent()
    {
        // The empty layer depends on the list alone. If all its events have ended, the hot layer
        // stays visible with its slots hidden.
        const LBEventModel::EventList& events = model().hotEvents;
        need<Node>("hot_event_no_layer")->setVisible(events.empty());
        need<Node>("hot_event_layer")->setVisible(!events.empty());
        for (std::size_t i = 0; i < HotSlots; ++i) {
            const std::string name = "lb_hot0" + std::to_string(i + 1);
            auto* slot = need<QzLayer>(name + "_layer");
            // The index is tested first, which keeps events[i] within the list when there are
            // fewer events than slots.
            slot->setVisible(i < events.size() && !events[i].isOver());
            if (!slot->isVisible()) continue;

            const LBEventInfo& event = events[i];
            lbevent::writeLine(LayoutPart(slot), name + "_sponsor_label", event.title);
            auto* entries = need<QzLayer>(name + "_participant_label");
            putRichText(entries, TextHelper::fillIn("7140900", {{"<num>", std::to_string(event.attendCount)}}),
                        RichTextAlign::Left);
            // The event is copied into the handler, because a later reply may replace the model's
            // list. openEvent also gets a way to redraw the slots, which checks again which events
            // are over.
            onCellTap(slot, lbevent::guarded([this, event] { openEvent(event, [this] { showHotEvent(); }); }));
        }
    }
};

} // namespace

LBEventPage* createLBEventMainView(LBEventScene* scene) { return create<LBEventMainView>(scene); }
