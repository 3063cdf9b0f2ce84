// The page among the events that leads to the bosses.
#include "Classes/common/widgets/TextButton.h"
#include "config/tables/Events.h"
#include "events/ActivityViewBase.h"
#include "events/teams/WorldBossModel.h"

namespace {

class WorldBossView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_18_boss.json");
    }

private:
    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        putRichText(need<QzLayer>("info_label"), activityTemplate->info1);
        enterButton_ = putButton(40089, [this] {
            playButtonEffect();
            enterButton_->setEnabled(false, true);
            WorldBossModel::getInstance()->sendGetInfo(whileShown([this] { enterButton_->setEnabled(true, true); }));
        });
    }

    TextButton* enterButton_ = nullptr; // in the layout
};

} // namespace

ActivityViewBase* createWorldBossView(const PageRequest& request) { return create<WorldBossView>(request); }
