// The entrance to the timed events: a list of banners, or in the special season a square with fixed panels.
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityPages.h"
#include "events/pieces/Countdown.h"
#include "events/teams/camps/CampDialogs.h"
#include "framework/bridge/QzUtils.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSkeletonAnimation.h"

namespace {

// The nodes of an entry, which differ between the two forms.
struct EntryNames {
    // Each field names a child node that `showEntry` looks up, so one function can fill cells of
    // the list and panels of the season alike.
    const char *banner, *time, *dot;
};
constexpr EntryNames InList{"activity_content_bg", "activity_time_label", "activity_reddot"};
constexpr EntryNames InSeason{"errand_banner", "time_label", "count_icon"};

// A menu row carries a run of event ids, so one panel can serve several events.
bool isMatchActivity(int menu, int event)
{
    return std::ranges::count(ActivityMenuTemplate::get(menu).eventIDRun(), event);
}

// Fills what both forms have in common. `onOver` is handed to the countdown; the list passes none,
// so only the season's panels react when the time runs out.
void showEntry(const LayoutPart& entry, const ActivityTemplate& event, const EntryNames& names,
               std::function<void()> onOver = {})
{
    // An event without a banner keeps the picture that the layout brings along.
    if (!event.banner.empty()) entry.showPicture(names.banner, event.banner);
    entry.write("activity_name_label", event.Name);
    entry.show(names.dot, ActivityHelper::isHaveCanGetActivityReward(&event));
    // What `startCountdown` returns decides whether the background of the time is visible. An
    // entry without a time label gets no countdown, and its background stays as the layout has it.
    if (auto* time = entry.find<QzLayer>(names.time))
        entry.show("time_bg", startCountdown(time, event, CountTo::End, std::move(onOver)));
}

class ActivityListScene : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::ActivityListScene; }

    // The layout has to be loaded before anything asks for its nodes, and `adaptOnResolution` has
    // to run before `initScrollLayer`, which places the cells in the area that is resized there.
    bool init(ActivityListCommand* command)
    {
        if (!PBase::init()) return false;
        command_ = command;
        if (ActivityModel::isInSpecialActivity()) {
            initSceneJson("game/json/UI/System/event/event_entrance_menu.json");
            showLayoutTexts();
            initViewSpecial();
        } else {
            initSceneJson("game/json/UI/System/event/event_list.json");
            adaptOnResolution();
            showLayoutTexts();
            initScrollLayer();
        }
        moveWithEdge(need<Node>("back_button"), {-1, 1}, *this);
        onButton("back_button", [this] { onBackButtonClick(); });
        CampChoosePopView::offer(this);
        return true;
    }

    // The scroll offset lives in the command and not in the scene: a tap on an entry stores it,
    // and entering applies it again. An offset of 900 in a list that now ends at 600 becomes 600.
    void onEnter() override
    {
        PBase::onEnter();
        // The list may have become shorter meanwhile.
        if (entries_.list)
            entries_.list->setY(std::clamp(static_cast<float>(command_->offset), entries_.list->getMinPosition(),
                                           entries_.list->getMaxPosition()));
        // Only `initScrollLayer` fills `entries_`, so its list tells the two forms apart.
        // `sendChooseCamp` has stored the camp before it dispatches this event, so `showCamp` can
        // read it from the model.
        listen("EVENT_CHOOSE_CAMP", [this](Event&) {
            if (entries_.list)
                hideCampDots();
            else
                showCamp();
        });
    }

    void updateEnterCommand(int offset) override { command_->offset = offset; }

private:
    // --- the list ---

    void adaptOnResolution()
    {
        moveShadesToEdges(*this);
        Node *title = need<Node>("title_layer"), *area = need<Node>("event_entry_rect");
        moveWithEdge(title, {0, 1}, *this);
        moveWithEdge(area, {0, 1}, *this);
        // Both hang from their upper middle, and grow with a wide screen.
        const float scale = std::max(1.f, m_visibleSize.width / DesignSize.width);
        // How much further down the grown title reaches. A title 100 high at scale 1.25 takes 25
        // more, so the area below moves down by 25 and gives up the same height.
        const float lower = (scale - 1) * title->contentSize().height;
        const float height =
            area->contentSize().height + roomBeyondDesign().height - m_marginTop - m_marginBottom - lower;
        title->setScale(scale);
        area->setScale(scale);
        area->setY(area->y() - lower);
        // The content size is measured before scaling: to cover 1000 at scale 1.25 the area needs
        // 800. The width isn't divided, so it grows with the scale.
        area->setContentSize({area->contentSize().width, height / scale});
    }

    void initScrollLayer()
    {
        // Cell i belongs to event i, so the cells have to be made for exactly this vector.
        const std::vector<int> events = ActivityHelper::getOpenActivitys();
        entries_ =
            putCells({.area = need<Node>("event_entry_rect"), .pattern = need<QzLayer>("activity_content_layer")},
                     events.size());
        for (std::size_t i = 0; i < events.size(); ++i) {
            const ActivityTemplate& event = ActivityTemplate::get(events[i]);
            QzLayer* entry = entries_.cells[i];
            // The type travels in the cell's tag, from which `hideCampDots` casts it back; it
            // needs no second look at the events.
            entry->setUserTag(static_cast<float>(event.ActivityType));
            showEntry(LayoutPart(entry), event, InList);
            entry->findByName("activity_comeback")->setVisible(event.Comeback);
            onCellTap(convertToQzBase(entry->findByName(InList.banner)), [this, id = event.id()] {
                // The position has to be stored before `open`, which may leave this scene. The
                // fraction is cut off: 120.7 is kept as 120.
                updateEnterCommand(static_cast<int>(entries_.list->y()));
                open(id);
            });
        }
    }

    // Works on the cells that are already there, so choosing a camp neither rebuilds the list nor
    // moves it.
    void hideCampDots()
    {
        for (const QzLayer* entry : entries_.cells)
            if (ActivityType{static_cast<int>(entry->getUserTag())} == ActivityType::CampChoice)
                entry->findByName(InList.dot)->setVisible(false);
    }

    // --- the special season ---

    void initViewSpecial()
    {
        // Works in two passes: first every panel that the layout has is hidden and noted by menu
        // id, then the open events bring theirs back. A panel without an open event therefore
        // stays hidden.
        std::map<int, QzLayer*> panels;
        for (const ActivityMenuTemplate& menu : ActivityMenuTemplate::all()) {
            QzLayer* panel = sceneJson()->getSubLayer(QzUtils::stringAddInt("errand", menu.id(), 2) + "_layer");
            // A menu row may have no panel in this layout; it is left out, and the second pass
            // can't find it.
            if (!panel) continue;
            panel->setVisible(false);
            panels[menu.id()] = panel;
        }
        for (const int id : ActivityHelper::getOpenActivitys()) {
            // The map is sorted by menu id, so an event that stands in several rows gets the panel
            // with the lowest id.
            const auto place =
                std::ranges::find_if(panels, [id](const auto& one) { return isMatchActivity(one.first, id); });
            // An open event that no panel's row lists doesn't appear in the square.
            if (place == panels.end()) continue;
            QzLayer* panel = place->second;
            panel->setVisible(true);
            // The panel disappears when its countdown ends, while the scene stays open.
            showEntry(LayoutPart(panel), ActivityTemplate::get(id), InSeason, [panel] { panel->setVisible(false); });
            panel->noClickMoveEffect();
            panel->setOnClick([this, id](Node*, QzTouchEvent&) { open(id); });
        }
        // A camp chosen earlier is shown at once; otherwise the sign waits for
        // "EVENT_CHOOSE_CAMP".
        if (ActivityModel::getInstance()->selectedCamp != ActivityModel::NoCamp) showCamp();
    }

    // Replaces the versus layer with the sign of the player's camp. Every value but `Dark` leads
    // to the bright sign, so a caller must make sure that a camp has been chosen.
    void showCamp()
    {
        const bool isDark = ActivityModel::getInstance()->selectedCamp == ActivityModel::Dark;
        const std::string file = isDark ? "game/skeleton/darkNightMoon/darknightmoonEffect"
                                        : "game/skeleton/holyCourtLight/holycourtlightEffect";
        QzSkeletonAnimation* sign = QzSkeletonAnimation::createWithFile(file);
        // Returns before the versus layer is hidden, so without a sign the square keeps its former
        // look.
        if (!sign) return;
        need<Node>("vs_layer")->setVisible(false);
        Node* place = need<Node>("vs_name_btn");
        sign->setName("camp_sign");
        sign->setPosition(place->position());
        // The sign joins the parent of the button because the copied position is relative to that
        // parent; the same z-order keeps it on the same level.
        place->parent()->addChild(sign, place->zOrder());
        sign->playAnimation("ckk", true);
    }

    // --- both ---

    // The event scene also says that an event is over.
    void open(int event)
    {
        // A closed event goes to the event scene even if it has a page over the map.
        if (!ActivityHelper::isOpen(event) || !hasPageOverMap(event))
            return openScene(GameNumber::ActivityScene, ActivityCommand::create(event));
        // The page is handed to the entry to which the player returns, and only then does the
        // scene close. The order matters, since `lastEntry` is asked while this scene is still
        // open.
        openOnReturn(SceneManager::getInstance()->lastEntry(), event);
        onBackButtonClick();
    }

    // Shared with whoever opened the scene; the offset written here is what `onEnter` reads.
    Ref<ActivityListCommand> command_;
    Cells entries_; // none in the season
};

} // namespace

PBase* createActivityListScene(SceneEnterCommand* command)
{
    return create<ActivityListScene>(commandAs<ActivityListCommand>(command));
}
