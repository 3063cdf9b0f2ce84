/*
 * Sorts card goods for display, decides how a good can be got, buys it, and lets her pick one from
 * a paged grid. The cells, the taps and acquireCardGood go by offerOf, which reads the owned count
 * at the moment of the call. A tap in the grid either sets the choice or leads through
 * acquireCardGood to a popup and a request; once that is granted, the callback makes the grid look
 * its goods up again. MoneyStrip stands apart and keeps no amounts of its own.
 */
#include "Classes/game/lookbook/cards/CardGoods.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/lists/PagedList.h"
#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/LayoutPart.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/core/Events.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr int Ribbons = 50004;
constexpr int QuestionOrder = 2010, ShortageOrder = 2500;

ItemDataManager& catalogue() { return *ItemDataManager::getInstance(); }

// Sorts its own copy of the list by the pair (owned, rank), greatest first; equal pairs keep the
// order they came in. Goods with count/rank 0/9, 2/1 and 1/5 come out as 1/5, 2/1, 0/9: it matters
// whether she owns one, not how many.
template <class Good, class Rank>
std::vector<const ItemBase*> ownedFirst(std::vector<Good*> goods, Rank rank)
{
    std::ranges::stable_sort(goods, std::greater(),
                             [rank](Good* good) { return std::pair(good->count > 0, good->*rank); });
    return {goods.begin(), goods.end()};
}

void showGood(const LayoutPart& cell, const ItemBase& good)
{
    constexpr float IconHeight = 140;
    if (QzSprite* icon = cell.sprite("letter_item_icon")) {
        PBase::initItemIcon(icon, &good);
        // The divisor is at least 140, so nothing is enlarged: a picture 280 high is scaled to
        // 0.5, one 100 high stays at 1.
        icon->setScale(IconHeight / std::max(icon->contentSize().height, IconHeight));
    }
    if (offerOf(good) == CardOffer::ForSale) PBase::initItemIcon(cell.sprite("letter_buy_money_icon"), good.currency);
    cell.write("letter_buy_price_label", std::to_string(good.price));
}

void sendBuyTemp(int templateId, ItemCount price, BrightmereSource source, std::function<void()> done)
{
    constexpr int ForTemplates = 15;
    makeDeal({.send = countsOnce("/cardtemplate", {{"id", templateId}}),
              .error = GameErrorCode::BuyCardTemplate,
              .price = {price},
              .rewardsKey = "rewards",
              .costsKey = "cost",
              .source = source,
              .destination = ForTemplates,
              .extra = templateId,
              .onGranted = [done](const Receipt&) { done(); }});
}

// Unlike a template, whose rewards are read from the reply, the goods are named up front here: one
// of the item, as the popup offered.
void onBuyLetterReq(int itemId, ItemCount price, std::function<void()> done)
{
    makeDeal({.send = [itemId](ReplyCallback reply) { NetworkDataHelper::onBuyGreetingCardItemReq(itemId, reply); },
              .error = GameErrorCode::BuyItem,
              .price = {price},
              .goods = {{itemId, 1}},
              .onGranted = [done](const Receipt&) { done(); },
              .show = Deal::Show::ByScreen});
}

} // namespace

// The two tables number their ways differently.
CardOffer offerOf(const ItemBase& good)
{
    using enum CardOffer;
    // Comes first, so a free template that she has claimed counts as Owned and is no longer
    // offered.
    if (good.count > 0) return Owned;
    if (const auto* cover = dynamic_cast<const GreetingCardTemplateItem*>(&good))
        return cover->getType == 1 ? Free : cover->getType == 2 ? ForSale : Elsewhere;
    const auto* card = dynamic_cast<const GreetingCardsItem*>(&good);
    return card && card->getType == 1 ? ForSale : Elsewhere;
}

std::vector<const ItemBase*> cardDesigns()
{
    return ownedFirst(catalogue().getGreetingCardsTemplates(), &GreetingCardsItem::arrange);
}

std::vector<const ItemBase*> letterPapers()
{
    return ownedFirst(catalogue().getGreetingCardsPapers(), &GreetingCardsItem::arrange);
}

std::vector<const ItemBase*> cardTemplates()
{
    std::vector<const ItemBase*> templates;
    // The reference matters: the list must point at the map's own entries, not at copies that end
    // with the loop step.
    for (const auto& [id, item] : catalogue().greetingCardTempMap) templates.push_back(&item);
    return ownedFirst(templates, &ItemBase::price);
}

// --- buying ---

void acquireCardGood(PBase* scene, const ItemBase& good, BrightmereSource source, std::function<void()> onBought)
{
    // Owned and Free goods would land here too, and onBought would not be called for them, so the
    // grid sorts them out before it calls.
    if (offerOf(good) != CardOffer::ForSale) return scene->showItemAccess(good.id);
    PopupDialog* popup = CommonGameDialog::createCommonBuyDialog(scene, good.id, 1, good.currency, good.price);
    if (!popup) return;
    // The button is pressed later, so id and price are copied now; the price sent is the one she
    // was shown.
    popup->setButtonEvent(2, [=, id = good.id, price = ItemCount{good.currency, good.price}](TipDialog* dialog) {
        dialog->closeAndPlayCloseEffect();
        if (isGreetingCardTemplateItem(id))
            sendBuyTemp(id, price, source, onBought);
        else
            onBuyLetterReq(id, price, onBought);
    });
    popup->show(scene, QuestionOrder);
}

void claimCardTemplate(int templateId, std::function<void()> onClaimed)
{
    sendBuyTemp(templateId, {}, BrightmereSource::FreeCardTemplate, std::move(onClaimed));
}

// --- money ---

void MoneyStrip::init(Screen& screen, PBase* scene) const
{
    for (const auto& [name, id] : {std::pair(gold, ItemId::Gold), {ribbons, Ribbons}, {diamonds, ItemId::Diamonds}}) {
        PBase::initItemIcon(screen.need<QzSprite>(name + "_icon"), id);
        screen.onTap(name + "_add",
                     [scene, itemId = id] { CommonGameDialog::showShortage(scene, itemId, ShortageOrder); });
    }
    refresh(screen);
    // The strip may be a temporary, as in MoneyStrip().init(...), so the handler keeps a copy of
    // it instead of its address. The screen is held by reference, which is why whileShown wraps
    // the handler.
    Events::get().on(screen.need<Node>(gold + "_icon"), "99TopItemUpdate",
                     screen.whileShown([strip = *this, &screen](Event&) { strip.refresh(screen); }));
}

void MoneyStrip::refresh(Screen& screen) const
{
    for (const auto& [name, id] : {std::pair(gold, ItemId::Gold), {ribbons, Ribbons}, {diamonds, ItemId::Diamonds}})
        screen.write(name + "_label", TextHelper::getCurrencyDisplay(owned(id)));
}

// --- the grid ---

void CardGoodsGrid::init(Screen& dialog, PBase* scene, const std::vector<const ItemBase*>& goods, int chosenId)
{
    constexpr int Columns = 3, CellsAPage = 6;
    constexpr float Gap = 11.5f;
    // 0 counts as no choice made. The lists put owned goods first, so an unowned goods[0] means
    // she owns none; chosenId_ then stays unset, chosenId() gives 0, and no cell is marked, not
    // even the one for none.
    if (chosenId != 0)
        chosenId_ = chosenId;
    else if (!goods.empty() && goods[0]->count > 0)
        chosenId_ = goods[0]->id;

    const std::function<void()> bought = dialog.whileShown([this] { refresh(); });
    // Buying doesn't choose: the callback just refreshes the cells, and it takes another tap,
    // which now finds the good Owned, to pick it.
    const auto choose = [this, scene, bought](const ItemBase* good) {
        if (good && offerOf(*good) != CardOffer::Owned && offerOf(*good) != CardOffer::Free)
            return acquireCardGood(scene, *good, BrightmereSource::CardTemplateInEditor, bought);
        chosenId_ = good ? good->id : 0;
        refresh();
    };

    std::vector<QzLayer*> pages;
    // Place 0 is the cell for none, so there is one place more than goods: six goods make seven
    // places and thus two pages, and an empty list still makes one page.
    for (int place = 0; place <= std::ssize(goods); ++place) {
        if (place % CellsAPage == 0) pages.push_back(create<QzLayer>());
        const ItemBase* good = place > 0 ? goods[place - 1] : nullptr;
        const LayoutPart part = LayoutPart::copy(
            dialog.need<QzLayer>(good ? "letter_nopaper_layer_0" : "letter_nopaper_layer"), pages.back());
        auto* cell = cells_[good ? good->id : 0] = static_cast<QzLayer*>(part.root());
        const Size size = cell->contentSize();
        cell->setName("letter_" + std::to_string(good ? good->id : 0));
        // Place 4 goes to column 1 with y 0, the second row; place 8 goes to column 2 of the first
        // row on the second page.
        cell->setPosition((size.width + Gap) * (place % Columns), place % CellsAPage < Columns ? size.height + Gap : 0);
        onCellTap(cell, [choose, good] { choose(good); });
        if (good)
            showGood(part, *good);
        else
            part.writeOwnText("letter_nopaper_label");
    }
    PagedList::createIn(dialog.need<QzLayer>("letter_rect"), pages, dialog.need<Node>("letter_page001"))
        ->setSilent(true);
    refresh();
}

void CardGoodsGrid::refresh()
{
    for (const auto& [id, cell] : cells_) {
        const LayoutPart part(cell);
        part.show("letter_choice_icon", id == chosenId_);
        if (id == 0) continue;
        const CardOffer offer = offerOf(*catalogue().getItemById(id));
        // A Free good gets no lock, in keeping with choose(), which lets her pick it without
        // buying.
        part.show("letter_locked_icon", offer == CardOffer::ForSale || offer == CardOffer::Elsewhere);
        part.show("letter_buy_layer", offer == CardOffer::ForSale);
    }
}
