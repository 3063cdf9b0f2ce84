// Pages that only announce an event, and lead to where it takes place.
#include "Classes/common/widgets/TextButton.h"
#include "events/dialog/pages/Pages.h"
#include "events/pieces/EventRoads.h"
#include "events/pieces/EventTips.h"
#include "events/teams/WorldBossModel.h"

namespace {

// What the four pages below share: the words in the middle, and a button for those that have to
// disable it.
class EntryLayer : public ActivityLayerBase {
protected:
    // The row's own words, where it has any.
    void announce(const char* textId)
    {
        putCentredText(need<QzLayer>("words_label"),
                       activityTemplate->info1.empty() ? text(textId) : activityTemplate->info1);
    }

    // Stays null in the two pages that never disable their button, as they drop what putButton()
    // returns.
    TextButton* button_ = nullptr; // a node of the layout
};

class MysteryShopLimitTimeActivityLayer : public EntryLayer {
    void doFristShowEvent() override
    {
        announce("7142010");
        button_ = putButton(40057, [this] {
            // Disabled before the scene is left, so that a second tap doesn't set off again.
            // Nothing on this page enables it afterwards.
            button_->setEnabled(false, true);
            event_roads::toMysteryShop(scene());
        });
    }
};

class WorldBossActivityLayer : public EntryLayer {
    void doFristShowEvent() override
    {
        announce("7142011");
        // Set at the first show only; later shows and claims don't touch it here.
        show("$_redpot", ActivityHelper::isHaveCanGetActivityReward(activityTemplate));
        button_ = putButton(40089, [this] {
            // Checked at the tap, since the event may have ended while the page stood open.
            if (!isStillOpen(scene(), *activityTemplate)) return;
            button_->setEnabled(false, true);
            // The button rests while the request is under way, and the callback enables it again.
            // whileShown() is needed because the callback uses the page, which may be gone by
            // then.
            WorldBossModel::getInstance()->sendGetInfo(whileShown([this] { button_->setEnabled(true, true); }));
        });
    }
};

class ProbabilityUPActivityLayer : public EntryLayer {
    void doFristShowEvent() override
    {
        announce("7142012");
        // The button isn't disabled here, so each tap goes straight to the pool.
        putButton(40090, [this] { event_roads::toRateUpPool(scene(), *activityTemplate); });
    }
};

class BoutiqueDiscountActivityLayer : public EntryLayer {
    void doFristShowEvent() override
    {
        announce("7142013");
        // The type is taken from the row and not fixed here, so the page can serve more than one
        // kind of discount.
        putButton(40090,
                  [this] { event_roads::toDiscountedShop(scene(), ActivityType{activityTemplate->ActivityType}); });
    }
};

} // namespace

ActivityLayerBase* createMysteryShopLimitTimeActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<MysteryShopLimitTimeActivityLayer>(layout, row);
}

ActivityLayerBase* createWorldBossActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<WorldBossActivityLayer>(layout, row);
}

ActivityLayerBase* createProbabilityUPActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<ProbabilityUPActivityLayer>(layout, row);
}

ActivityLayerBase* createBoutiqueDiscountActivityLayer(QzLayerJson* layout, const ActivityTemplate& row)
{
    return create<BoutiqueDiscountActivityLayer>(layout, row);
}
