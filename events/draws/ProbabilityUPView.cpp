// The way to a pool of the lottery that has better chances for a while.
#include "Classes/game/util/text/TextHelper.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/pieces/EventRoads.h"

namespace {

class ProbabilityUPView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_19_rateup.json");
    }

private:
    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        keepToEdge("entry_layer", {0, -1});
    }

    std::string helpText() override { return TextHelper::translateEntryById("2553"); }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        showLayoutTexts();
        onButton("lottery_btn", [this] { event_roads::toRateUpPool(ownerScene, *activityTemplate); });
    }

    // The event has no rewards to wear.
    void refreshModel() override {}
};

} // namespace

ActivityViewBase* createProbabilityUPView(const PageRequest& request) { return create<ProbabilityUPView>(request); }
