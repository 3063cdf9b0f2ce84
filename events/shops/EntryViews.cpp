// Pages that only announce an event, and lead to where it takes place: a shop of the store, or the top-up page.
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/Settings.h"
#include "config/tables/Events.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/pieces/EventRoads.h"
#include "framework/bridge/QzUtils.h"

namespace {

// What the announcing pages share: texts, a picture named by the event and a layer kept to the
// edge. A page adds its layout and its button in init().
class EntryView : public ActivityViewBase {
protected:
    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        keepToEdge("entry_layer", {0, -1});
    }

    void initInfoLayer() override
    {
        // The layout's texts come first, so anything that the base class writes into the same
        // labels afterwards stands.
        showLayoutTexts();
        ActivityViewBase::initInfoLayer();
    }

    void initModelLayer() override { showPicture("event_img"); }

    void showPicture(const std::string& place)
    {
        // `Model` has no file ending: "dress" becomes "dress.png". An empty one leaves the
        // layout's picture as it is, where otherwise ".png" would be asked for.
        if (!activityTemplate->Model.empty()) LayoutPart(layout).showPicture(place, activityTemplate->Model + ".png");
    }
};

class MysteryShopLimitTimeView : public EntryView {
public:
    bool init(const PageRequest& request)
    {
        if (!EntryView::init(request, "game/json/UI/System/event/event_03_mystery.json")) return false;
        // The callback reads `button_` only when tapped, by which time this assignment is done.
        button_ = putButton(40057, [this] {
            // Disabled before the page is left, so that a second tap cannot start the way twice.
            // Nothing in this class enables it again.
            button_->setEnabled(false, true);
            event_roads::toMysteryShop(ownerScene);
        });
        return true;
    }

private:
    // This layout has its picture under another name.
    void initModelLayer() override { showPicture("event_model"); }

    TextButton* button_ = nullptr; // a node of the layout
};

class BoutiqueDiscountView : public EntryView {
public:
    bool init(const PageRequest& request)
    {
        if (!EntryView::init(request, "game/json/UI/System/event/event_21_boutiquesale.json")) return false;
        // The event's own type is passed on, so the destination can depend on it.
        putButton(40090,
                  [this] { event_roads::toDiscountedShop(ownerScene, ActivityType{activityTemplate->ActivityType}); });
        return true;
    }
};

class WebBoxView : public EntryView {
public:
    bool init(const PageRequest& request)
    {
        if (!EntryView::init(request, "game/json/UI/System/event/event_32_webrecharge.json")) return false;
        write("event_jump_label", TextHelper::translateEntryById("7136001"));
        onTap("event_jump_btn", openTopUpPage);
        return true;
    }

private:
    // Needs nothing from the page, so it can be static and holds no pointer to it.
    static void openTopUpPage()
    {
        // Keeps quick repeated taps from opening the browser several times.
        if (!QzUtils::canClick("event_jump_btn", 1000)) return;
        playButtonEffect();
        // The level is kept like an item, so its count is the level.
        const int level = owned(ItemId::PlayerLevel);
        // The page learns from the address who pays. For user code 123 at level 20 it ends in
        // "#/?name=&uid=123&server=2&level=20"; the name is left empty.
        QzUtils::openURL(settings().addresses.topUp +
                         "#/?name=&uid=" + std::to_string(GameManager::getInstance()->playerData.userCode) +
                         "&server=2&level=" + std::to_string(level));
    }
};

} // namespace

ActivityViewBase* createMysteryShopView(const PageRequest& request)
{
    return create<MysteryShopLimitTimeView>(request);
}
ActivityViewBase* createBoutiqueDiscountView(const PageRequest& request)
{
    return create<BoutiqueDiscountView>(request);
}
ActivityViewBase* createWebBoxView(const PageRequest& request) { return create<WebBoxView>(request); }
