// An exchange with a stall for each of the two camps. The player's own camp gives her a discount.
#include "Classes/common/widgets/LayoutPart.h"
#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/collections/ExchangeView.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/QzSprite.h"

namespace {

using event_rules::RewardsPerCamp;

// Asks the model at each call and keeps no copy, so a camp joined while the page is open counts
// the next time a price is shown.
int ownCamp() { return ActivityModel::getInstance()->selectedCamp; }

class ExchangeCampView : public ExchangeView {
public:
    bool init(const PageRequest& request)
    {
        return ExchangeView::init(request, "game/json/UI/System/event/event_38_exchange.json");
    }

private:
    void adaptOnResolution() override
    {
        ExchangeView::adaptOnResolution();
        keepToEdge("choice_layer", {-1, 0});
    }

    void initView() override
    {
        // The camp is set before the base builds the page, because initRewardLayer() and
        // refreshModel() read camp_ and rows_. A player without a camp starts at the Bright stall,
        // so NoCamp never gets into camp_.
        setCurCamp(ownCamp() == ActivityModel::NoCamp ? ActivityModel::Bright : ownCamp());
        ExchangeView::initView();
        onTap("A_btn", [this] { switchTo(ActivityModel::Dark); })->noClickMoveEffect();
        onTap("B_btn", [this] { switchTo(ActivityModel::Bright); })->noClickMoveEffect();
    }

    // Changes just the state and the two tab pictures. Goods, prices and figure stay as they were
    // until the caller rebuilds them, as switchTo() does.
    void setCurCamp(int camp)
    {
        camp_ = camp;
        rows_ = event_rules::campGoodsOf(activityId, camp);
        const auto showTab = [this](const char* name, const std::string& picture, bool isChosen) {
            need<QzSprite>(name)->loadSpriteTexture("game/ui/system/activity/2021halloween/" + picture +
                                                    (isChosen ? "_choice.png" : ".png"));
        };
        showTab("A_btn", "camp_icon1", camp == ActivityModel::Dark);
        showTab("B_btn", "camp_icon2", camp == ActivityModel::Bright);
    }

    void switchTo(int camp)
    {
        if (camp == camp_) return;
        setCurCamp(camp);
        // The cells come first: which goods are listed and what they cost both hang on camp_, so
        // those of the former camp must be replaced before states, figure and token count are
        // refreshed.
        initRewardLayer();
        refreshRewardsLayer();
        refreshModel();
        refreshCollectCountView();
    }

    void initRewardLayer() override
    {
        TierList::Setup setup = goods();
        // Reward indices run through one camp after the other, and camps count from 1. If
        // RewardsPerCamp were 10, index 13 would give 13 / 10 = 1 and belong to camp 2.
        setup.isListed = [this](const ActivityAwardInfo& good) {
            return good.rewardIndex / RewardsPerCamp == camp_ - 1;
        };
        setup.fill = [this](QzLayer* cell, const ActivityAwardInfo& good) {
            // The remainder is the place within the camp: with 10 per camp, index 13 takes
            // rows_[3]. The rows must therefore stand in the order of the rewards; at() throws if
            // there are too few.
            const ExchangeTemplate& row = *rows_.at(static_cast<std::size_t>(good.rewardIndex % RewardsPerCamp));
            showPrice(LayoutPart(cell), row, good.tokenCount);
        };
        buildTiers(std::move(setup));
    }

    // She may have joined a camp since the page was built.
    void showPrice(LayoutPart cell, const ExchangeTemplate& row, int price) const
    {
        // The price comes ready from the award info; nothing is worked out here from Discount,
        // which is only displayed.
        cell.write("activity01_exchange_item_num_label", std::to_string(price));
        const bool isOwn = camp_ == ownCamp();
        cell.show("activity01_exchange_item_number_bg", isOwn);
        cell.show("activity01_exchange_item_price_old", isOwn);
        if (!isOwn) return;
        cell.write("activity01_exchange_item_number_label", "-" + std::to_string(row.Discount) + "%");
        cell.write("activity01_exchange_item_price_old_label", std::to_string(row.TokenNum));
    }

    void initModelLayer() override { refreshModel(); }

    // The first of a camp's goods says how all are shown.
    void refreshModel() override
    {
        // front() needs at least one row, so a camp without goods hides figure and picture and
        // stops here.
        if (rows_.empty()) {
            figure.show(layout, false, {});
            return need<Node>("event_img")->setVisible(false);
        }
        figure.show(layout, rows_.front()->Type, rows_.front()->Model);
        std::vector<int> items;
        for (const ExchangeTemplate* row : rows_) items.push_back(row->id());
        figure.dress(items);
    }

    int camp_ = ActivityModel::Bright;
    // Borrowed rows of the camp in camp_; setCurCamp() replaces both together.
    std::vector<const ExchangeTemplate*> rows_;
};

} // namespace

ActivityViewBase* createExchangeCampView(const PageRequest& request) { return create<ExchangeCampView>(request); }
