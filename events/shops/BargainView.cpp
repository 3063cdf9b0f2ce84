// Three outfits whose prices all players bargain down together. The page takes the tokens; the purchase store sells.
#include "Classes/game/util/text/TextHelper.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/shops/BargainBoard.h"

namespace {

class BargainView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_20_contribution.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        listen("EVENT_GET_BARGAIN_INFO", [this](Event&) { board_.refreshView(); });
    }

    void doShowEvent() override
    {
        ActivityViewBase::doShowEvent();
        board_.refreshView();
        // Rewards that are claimed on other pages come by here, too.
        if (isVisible() && ActivityHelper::isOpen(activityTemplate)) ActivityModel::sendGetBargainInfo(activityId);
    }

private:
    std::string helpText() override { return TextHelper::translateEntryById("2550"); }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        showLayoutTexts();
        board_.init(*this, layout, *activityTemplate, ownerScene);
    }

    BargainBoard board_{"event_img"};
};

} // namespace

ActivityViewBase* createBargainView(const PageRequest& request) { return create<BargainView>(request); }
