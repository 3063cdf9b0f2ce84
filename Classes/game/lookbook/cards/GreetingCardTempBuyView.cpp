/*
 * Lays out a cell for each card template over a page, and lets the player acquire one, choose one
 * or begin a look with it. What a cell shows and what a tap does both follow from offerOf, which
 * is asked anew each time, so no ownership is kept here: after a claim or a purchase it is enough
 * to call refresh. The choice alone is remembered, in selected_.
 */
#include "Classes/game/lookbook/cards/GreetingCardTempBuyView.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/lookbook/LookBookWays.h"
#include "Classes/game/lookbook/cards/CardGoods.h"
#include "Classes/game/lookbook/pages/ScreenFit.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "engine/core/Events.h"
#include "framework/layouts/QzLayerJson.h"
#include "framework/nodes/ZvToolbar.h"

namespace {

const MoneyStrip money{.ribbons = "stamina", .diamonds = "diamond"};

class GreetingCardTempBuyView : public QzLayer, public Screen {
public:
    bool init(PBase* page)
    {
        layout_ = QzLayerJson::create("game/json/UI/System/cover/cover_style.json");
        if (!QzLayer::init() || !layout_) return false;
        page_ = page;
        setName("GreetingCardTempBuyView");
        layout_->useAnchor(0.5f, 0.5f);
        layout_->setPosition(page->sceneJson()->position());
        addChild(layout_);
        ScreenFit{.top = {"back_button", "top_layer"},
                  .bottom = {"activity_btn_layer"},
                  .left = {"back_button"},
                  .areas = {"list_item_rect"}}
            .apply(*this, *page);

        onTap("back_button", [this] { goBack(); });
        addChild(ZvToolbar::createBackKey([this] {
            if (page_->isEnabled() && !page_->isCovered()) goBack();
        }));
        // Despite its name, this button goes on with the chosen template; back_button and the back
        // key are the ways out.
        onTap("cancel_btn", [this] { use(); });
        for (const char* name : {"cancel_text_label", "title_label"}) writeOwnText(name);
        money.init(*this, page);
        onTap("gold_add", [page] { page->onBuyGoldButtonClick(); });
        onTap("diamond_add", [page] { page->onBuyDiamondButtonClick(); });
        initList();
        return true;
    }

    void onEnter() override
    {
        QzLayer::onEnter();
        // The return ends the loop, so one entering claims just the first free template in the
        // map. Its cell changes when the answer calls refresh.
        for (const auto& [id, item] : ItemDataManager::getInstance()->greetingCardTempMap)
            if (offerOf(item) == CardOffer::Free) return claimCardTemplate(id, whileShown([this] { refresh(); }));
    }

    void onLeave() override
    {
        dropCallbacks();
        QzLayer::onLeave();
    }

private:
    QzLayerJson* screenLayout() const override { return layout_; }

    void initList()
    {
        const std::vector<const ItemBase*> templates = cardTemplates();
        const CellGrid grid{.area = need<Node>("list_item_rect"),
                            .pattern = need<QzLayer>("activity_style_list_layer"),
                            .columns = 2,
                            .columnGap = 20,
                            .rowGap = 16};
        // Walks the templates in step with the cells, so putCells must not give more cells than it
        // was asked for, or this runs past the end.
        auto next = templates.begin();
        for (QzLayer* cell : putCells(grid, templates.size()).cells) {
            const ItemBase* item = *next++;
            const CardOffer offer = offerOf(*item);
            const LayoutPart part = cells_[item] = LayoutPart(cell);
            cell->setName("template_" + std::to_string(item->id));
            part.showPicture("activity_style_icon", item->getIconFile());
            part.write("activity_name_label", item->name);
            if (offer == CardOffer::ForSale) PBase::initItemIcon(part.sprite("activity_currency_icon"), item->currency);
            // The first owned or free template in list order is preselected. A free one gets its
            // frame once refresh finds it owned.
            if (!selected_ && (offer == CardOffer::Owned || offer == CardOffer::Free)) selected_ = item;
            onCellTap(cell, [this, item] { choose(*item); });
        }
        refresh();
    }

    // Sets each cell from its present offer. One for sale at 300 gets the price button, the
    // currency icon and "300"; one from elsewhere gets the button with the layout's own text and
    // no price; a free one gets none of these.
    void refresh()
    {
        for (const auto& [item, part] : cells_) {
            const CardOffer offer = offerOf(*item);
            const bool isOwned = offer == CardOffer::Owned, isForSale = offer == CardOffer::ForSale;
            part.show("activity_style_choice_bg", isOwned && item == selected_);
            part.show("activity_new_icon", isOwned && item->isNewItem);
            part.show("activity_price_btn", isForSale || offer == CardOffer::Elsewhere);
            part.show("activity_currency_icon", isForSale);
            part.write("activity_price_label", isForSale ? std::to_string(item->price) : "");
            if (offer == CardOffer::Elsewhere)
                part.writeOwnText("activity_get_label");
            else
                part.write("activity_get_label", "");
        }
    }

    void choose(const ItemBase& item)
    {
        if (offerOf(item) == CardOffer::Free) return;
        // Acquiring only redraws the cells: the earlier choice stays until she taps the new
        // template again.
        if (offerOf(item) != CardOffer::Owned)
            return acquireCardGood(page_, item, BrightmereSource::CardTemplateOnPage,
                                   whileShown([this] { refresh(); }));
        selected_ = &item;
        refresh();
    }

    void goBack()
    {
        page_->sceneJson()->setVisible(true);
        Events::get().dispatch("EVENT_CLOSEGREETINGCARDTEMPBUYVIEW");
        runActionDelayRemoveSelf(0.05f);
    }

    void use()
    {
        // Null when no template was owned or free as the cells were built and none has been chosen
        // since.
        if (!selected_) return;
        Events::get().dispatch("EVENT_CLOSEGREETINGCARDTEMPBUYVIEW");
        startNewLook(page_, selected_->id);
    }

    PBase* page_ = nullptr;         // its parent
    QzLayerJson* layout_ = nullptr; // child
    // Ordered by address, not by place on the screen; refresh can bear that because it sets each
    // cell by itself.
    std::map<const ItemBase*, LayoutPart> cells_;
    const ItemBase* selected_ = nullptr;
};

} // namespace

QzLayer* createGreetingCardTempBuyView(PBase* page) { return create<GreetingCardTempBuyView>(page); }
