/*
 * Sets up a page on which collected tokens are exchanged for rewards, by telling the shared page
 * code which layout nodes play which part. init() hands the layer names to InfoAndGiftsView, and
 * goods() describes the grid, which goes to buildTiers() as it is or after a derived page has
 * added its own filter and filler. A derived page may bring another layout file, but it must
 * contain the same node names.
 */
#include "events/collections/ExchangeView.h"

#include "config/tables/Events.h"
#include "events/ActivityHelper.h"
#include "events/ActivityScene.h"
#include "framework/nodes/QzSprite.h"

bool ExchangeView::init(const PageRequest& request, const std::string& layoutPath)
{
    return InfoAndGiftsView::init(
        request, layoutPath,
        {.info = "activity01_inf_layer",
         .gifts = {"activity01_exchange_layer", "activity01_consumption_layer"},
         .onRight = {"activity01_content_layer", "activity01_consumption_layer", "activity01_switch_layer"}});
}

void ExchangeView::initInfoLayer()
{
    InfoAndGiftsView::initInfoLayer();
    showDescription("activity01_inf");
}

TierList::Setup ExchangeView::goods()
{
    // Built anew at each call, so a caller may change its setup without touching another's.
    return {.grid = {.area = need<Node>("activity01_exchange_item_rect"),
                     .pattern = need<QzLayer>("activity01_exchange_item_layer"),
                     .arrow = need<Node>("activity01_receive_dropdown"),
                     .columns = 2,
                     .columnGap = 15,
                     .topGap = 8},
            .names = {.icon = "activity01_exchange_item_icon",
                      .count = "activity01_exchange_item_amount_label",
                      .tokenCount = "activity01_exchange_item_num_label",
                      .tokenIcon = "activity01_exchange_changeitem_icon",
                      .background = "activity01_exchange_item_bg",
                      .claimed = "activity01_exchange_item_claimed",
                      .available = "activity01_exchange_item_count_icon"}};
}

void ExchangeView::refreshTokenData()
{
    // Without an icon the label keeps its former text. Otherwise a token named Shell of which 12
    // are held reads "Shell:12".
    if (!PBase::initItemIcon(need<QzSprite>("activity01_consumption_icon"), activityTemplate->TokenType)) return;
    write("activity01_consumption_label",
          ActivityHelper::getTokenName(*activityTemplate) + ":" + std::to_string(tokenCount()));
}

ActivityViewBase* createExchangeView(const PageRequest& request) { return create<ExchangeView>(request); }
