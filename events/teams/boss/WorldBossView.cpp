// The page among the events that leads to the bosses.
#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/TextButton.h"
#include "config/BossRules.h"
#include "config/tables/Events.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/pieces/EventTips.h"
#include "events/teams/WorldBossModel.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

#include <array>

namespace {

class WorldBossView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_18_boss.json");
    }

private:
    // On a low screen all of it shrinks, and the background keeps its width.
    void adaptOnResolution() override
    {
        // Anywhere but on a low screen the base class does the fitting and the scaling below is
        // skipped.
        if (!PBase::isAdaptOnResolution(false)) return ActivityViewBase::adaptOnResolution();
        // On a low screen the room is negative, so the scale falls below 1: a room of -64 with a
        // layout 640 high gives 1 - 0.1 = 0.9.
        const float scale = 1 + roomBeyondDesign().height / layout->contentSize().height;
        layout->setScale(scale);
        // Cancels the shrinking in x alone: at a scale of 0.9 the factor is about 1.11, and the
        // two multiply back to 1.
        need<Node>("event_bg")->setScaleX(1 / scale);
    }

    void initInfoLayer() override
    {
        ActivityViewBase::initInfoLayer();
        putRichText(need<QzLayer>("info_label"), activityTemplate->info1);
        showPrizes();
        enterButton_ = putButton(40089, [this] {
            playButtonEffect();
            if (!isStillOpen(ownerScene, *activityTemplate)) return;
            // Disabled after the check above, so an event that is over leaves the button as it
            // was. It stays disabled until the callback handed to sendGetInfo runs, which keeps a
            // second tap from sending again meanwhile.
            enterButton_->setEnabled(false, true);
            WorldBossModel::getInstance()->sendGetInfo(whileShown([this] { enterButton_->setEnabled(true, true); }));
        });
    }

    // Beside each boss the first thing that the best against it get.
    void showPrizes()
    {
        constexpr std::array places{"first_prize", "second_prize", "third_prize"};
        for (std::size_t i = 0; const BossTemplate& boss : BossTemplate::all()) {
            // The layout has three pictures, so further bosses are left out. With fewer than three
            // bosses the remaining pictures stay untouched.
            if (i == places.size()) break;
            // Relies on the boss having at least one tier, the first being for the best. The
            // prizes may be empty, and then the icon gets item 0.
            const auto prizes = WorldBossModel::getBossAward(boss_rules::tiersOf(boss).front().reward);
            PBase::initItemIcon(need<QzSprite>(places[i++]), prizes.empty() ? 0 : prizes.front().itemId);
        }
    }

    TextButton* enterButton_ = nullptr; // in the layout
};

} // namespace

ActivityViewBase* createWorldBossView(const PageRequest& request) { return create<WorldBossView>(request); }
