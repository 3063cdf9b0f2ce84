// Goals that all players reach together, with presents in the lookbook or with packages.
#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityScene.h"
#include "events/pieces/InfoAndGiftsView.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

class FullServerView : public InfoAndGiftsView {
public:
    bool init(const PageRequest& request)
    {
        tierTips = {.claimed = "2418",
                    .notReached = [](const ActivityAwardInfo&) { return TextHelper::translateEntryById("2586"); }};
        return InfoAndGiftsView::init(
            request, "game/json/UI/System/event/event_17_contribution.json",
            {.info = "info_layer",
             .gifts = {"reward_list_layer"},
             .onRight = {"total_mine_layer", "activity13_total_layer", "event_content_layer", "switch_layer"}});
    }

private:
    void initInfoLayer() override
    {
        InfoAndGiftsView::initInfoLayer();
        keepToEdge("help_btn", {1, 0});
        putScrollingText(need<QzLayer>("info_text_label"), activityTemplate->info1, need<Node>("info_dropdown"));
        putButton(40085, [this] { goContribute(); });
    }

    std::string helpText() override { return TextHelper::translateEntryById("2618"); }

    void initRewardLayer() override
    {
        buildTiers({.grid = {.area = need<Node>("reward_rect"),
                             .pattern = need<QzLayer>("reward_layer"),
                             .arrow = need<Node>("reward_dropdown")},
                    .names = {.icon = "item_icon",
                              .count = "item_count_label",
                              .tokenCount = "reward_claimpt_label",
                              .background = "reward_bg",
                              .claimed = "item_claimed_icon",
                              .available = "item_available_icon"},
                    .fill = [](QzLayer* row, const ActivityAwardInfo& tier) {
                        LayoutPart(row).write("item_name_label",
                                              TextHelper::subLongString(ItemConfigHelper::getItemName(tier.itemId), 9));
                    }});
    }

    void refreshTokenData() override
    {
        showTotal(std::to_string(std::max(0, progress())));
        const int share = GameManager::getInstance()->activityData.getFullActivityPlane(activityId);
        write("total_mine_label", TextHelper::translateEntryById("2520") + std::to_string(share));
    }

    void showTotal(const std::string& digits)
    {
        Node* place = need<Node>("total_num_layer");
        place->removeAllChildren();
        const Size room = place->contentSize();
        const auto count = static_cast<float>(digits.size());
        float step = 0, position = (1 - count) / 2;
        for (const char digit : digits) {
            QzSprite* sprite = QzSprite::create(std::string("game/ui/system/lookbook/num/pink/") + digit + ".png");
            step = sprite->contentSize().width;
            sprite->setPosition(room.width / 2 + step * position++, room.height / 2);
            place->addChild(sprite);
        }
        place->setScale(std::min(1.f, room.width / (count * step)));
    }

    void goContribute()
    {
        constexpr int PackagesTab = 4, Stamina = 30001, Lookbook = 15;
        playButtonEffect();
        if (!QzUtils::canClick("GOTOLOOKBOOK", 500)) return;
        if (activityType == ActivityType::FullServerPackages) {
            ownerScene->openScene(GameNumber::IapStore, IapStoreCommand::create(PackagesTab, Stamina, 1));
            AppsflyerHelper::trackEvent("iapopen");
        } else if (ownerScene->onLockFunctionButtonClick(Lookbook)) {
            ownerScene->openScene(GameNumber::LookBookHomePage);
            BrightmereHelper::trackSingleEvent("lookbook", {"", "1", "6", "", ""});
        }
    }
};

} // namespace

ActivityViewBase* createFullServerView(const PageRequest& request) { return create<FullServerView>(request); }
