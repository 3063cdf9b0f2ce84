/*
 * Builds three popups on one base that loads their layouts: a list in which the player picks a
 * wish, an outfit's pieces with those she owns, and a congratulation that can lead back to the
 * list. A pick passes some checks and a confirming popup before it is sent, and the answer comes
 * back as an event that marks the rows anew. The shop's state stays in ActivityModel and is read
 * again at each use, so the list keeps only the event's id. The outfits come from the catalogue,
 * and their dialogs refuse to open on null.
 */
#include "events/shops/RecycleShopOutfits.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/Bar.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/scene/figure/OutfitModel.h"
#include "Classes/game/scene/purchases/PackageParts.h"
#include "Classes/game/scene/store/album/OutfitScrollMenu.h"
#include "Classes/game/util/items/DressItem.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/OutfitBase.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "events/ActivityModel.h"
#include "events/pieces/EventTips.h"
#include "events/shops/BagShopView.h"
#include "framework/nodes/QzSprite.h"

namespace {

// What the three dialogs share. Derived classes name only the layout's file, as the directory is
// added in init.
class OutfitDialog : public TipDialog {
protected:
    bool init(const std::string& layout, const std::string& panel, PBase* scene)
    {
        if (!TipDialog::init("game/json/UI/System/event/event_46_recycle/" + layout, scene)) return false;
        setDialogTouchRect(panel);
        return true;
    }

    void showFigure(const std::string& place, const OutfitBase& outfit)
    {
        // The figure wears the player's own skin. Where no model can be made, the place stays
        // empty.
        if (Node* model = OutfitModel::create(GameManager::getInstance()->playerData.getSkin(), &outfit, true))
            need<Node>(place)->addChild(model);
    }
};

class Chooser : public OutfitDialog {
public:
    bool init(int activityId, PBase* scene)
    {
        if (!OutfitDialog::init("event_46_outfit_pop.json", "outfit_list_bg", scene)) return false;
        activityId_ = activityId;
        writeOwnText("title_label");
        // The text's id is copied into the handler now, so a tap doesn't have to look the button
        // up again.
        onButton("help_btn", [scene, text = need<QzSprite>("help_btn")->getUserString()] {
            constexpr int HelpZ = 10000;
            scene->showHelpTipsLayer(TextHelper::translateEntryById(text), HelpZ);
        });
        initOutfitMenu();
        return true;
    }

    void onEnter() override
    {
        OutfitDialog::onEnter();
        // The event isn't asked which shop it is for. markWish reads this shop's own data, so an
        // answer for another one just sets the same marks again.
        listen("EVENT_ITEMRECYCLELUCKY", [this](Event&) { markWish(); });
    }

private:
    // Gives a copy, and a default one while the model has no data for the event, so callers
    // needn't test for null.
    RecycleShopData shop() const
    {
        const RecycleShopData* known = ActivityModel::getInstance()->getRecycleShopData(activityId_);
        return known ? *known : RecycleShopData();
    }

    // Those that are nearest to being complete come first.
    void initOutfitMenu()
    {
        std::vector<OutfitBase*> outfits;
        // The loop runs over a member of the temporary that shop() returns. Bound directly like
        // this, the whole temporary lives as long as the loop; through a getter that returns a
        // reference it wouldn't before C++23. Ids that the catalogue doesn't know are left out.
        for (const int id : shop().luckyOutfits)
            if (OutfitBase* outfit = ItemDataManager::getInstance()->getOutfitById(id)) outfits.push_back(outfit);
        // Greater puts true before false, so unfinished outfits precede the complete ones, then
        // more collected pieces go before fewer, then higher ids before lower. Unfinished ones
        // with 3 and 7 pieces and a complete one with 9 come as 7, 3, 9.
        std::ranges::sort(outfits, std::greater(), [](OutfitBase* outfit) {
            return std::tuple(!outfit->isCollectDone(), outfit->getPlane(), outfit->id);
        });
        menu_ = OutfitScrollMenu::in(need<QzLayer>("outfit_scroll_rect"), need<QzLayer>("outfit_entry_layer"));
        menu_->setOutfits(outfits);
        for (OutfitScrollMenuItem* row : menu_->rows())
            row->setLuckEvent([this](OutfitScrollMenuItem* tapped) { onOutfitLuckClick(*tapped->getOutfitBase()); });
        markWish();
        menu_->playEnterAni();
    }

    void markWish()
    {
        const int wish = shop().luckyOutfitId;
        // Each row is set, not just the chosen one, so that a former mark goes away too.
        for (OutfitScrollMenuItem* row : menu_->rows()) row->setLuck(row->getOutfitBase()->id == wish);
    }

    void onOutfitLuckClick(const OutfitBase& outfit)
    {
        constexpr int ReallyThisOne = 1159;
        if (!isStillOpen(ownerScene, ActivityTemplate::get(activityId_))) return;
        // A wish can't be exchanged: while one is set, she gets a tip and no question. 0 stands
        // for none.
        if (shop().luckyOutfitId != 0) return ownerScene->tell("401040");
        trackShopStep(activityId_, ShopStep::AskedForWish, outfit.id);
        // Holds copies of the two ids and neither this dialog nor the outfit, so it doesn't depend
        // on the list being there still. No row is marked here; that waits for the server's
        // answer.
        const auto wish = [event = activityId_, id = outfit.id](TipDialog* dialog) {
            dialog->closeDialog();
            ActivityModel::getInstance()->sendSetRecycleShopLuckyOutfit(event, id);
            trackShopStep(event, ShopStep::Confirmed, id);
        };
        PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(ReallyThisOne, ownerScene, {}, wish);
        if (!popup) return;
        popup->fillIn({{"<outfit name>", outfit.name}});
        // One above the layer of the dialogs, so that the question lies over the list.
        popup->show(ownerScene, ZOrder + 1);
    }

    int activityId_ = 0;
    OutfitScrollMenu* menu_ = nullptr; // child
};

class Detail : public OutfitDialog {
public:
    bool init(const OutfitBase* outfit, PBase* scene)
    {
        // The outfit is tested before anything is loaded, since showView hands on the catalogue's
        // answer unchecked.
        if (!outfit || !OutfitDialog::init("event_46_outfit_detail_popup.json", "popup_bg", scene)) return false;
        writeOwnText("title_text_label");
        PackageParts::showLines(layoutJson, "outfit_tips_label", TextHelper::translateEntryById("7136022"));
        write("outfit_entry_name_label", outfit->name);
        showFigure("outfit_model", *outfit);
        initOutfitDressMenu(outfit->parts);
        return true;
    }

private:
    void initOutfitDressMenu(const std::vector<DressItem*>& parts)
    {
        const Cells list = putCells({.area = need<Node>("item_scroll_rect"),
                                     .pattern = need<QzLayer>("item_entry_layer"),
                                     .columns = 2,
                                     .topGap = 8},
                                    parts.size());
        int owned = 0;
        // Cells and parts run in step: there is one cell for each part, so one index serves both.
        for (std::size_t i = 0; i < parts.size(); ++i) {
            const LayoutPart cell(list.cells[i]);
            PBase::initItemIcon(cell.sprite("item_entry_icon"), parts[i]);
            ItemMarks::showEventBadge(cell.sprite("item_event"), parts[i]);
            cell.show("item_owned", parts[i]->count > 0);
            // Counts pieces and not copies: parts that she has 3, 0 and 1 times make 2 of 3.
            owned += parts[i]->count > 0;
            onCellTap(cell.sprite("item_entry_bg"),
                      [scene = ownerScene, id = parts[i]->id] { scene->showItemAccess(id); });
        }
        write("outfit_collection_label", outOf(owned, parts.size()));
        showProgress(need<QzSprite>("item_collect_progress"), owned, std::ssize(parts));
    }
};

class Congratulation : public OutfitDialog {
public:
    bool init(int activityId, const OutfitBase* outfit, PBase* scene)
    {
        constexpr int Close = 40169, WishAgain = 40168;
        if (!outfit || !OutfitDialog::init("event_46_collected_popup.json", "tips_bg", scene)) return false;
        writeOwnText("ribbon_text");
        auto* text = need<QzLayer>("txt_label");
        putRichText(text, TextHelper::fillIn(text->getUserString(), {{"<outfitname>", outfit->name}}));
        showFigure("model", *outfit);
        // The first piece with an event tag speaks for the whole outfit. If none has one, the
        // badge gets null.
        const auto ofEvent = std::ranges::find_if(outfit->parts, [](auto* part) { return !part->eventTag.empty(); });
        ItemMarks::showEventBadge(need<QzSprite>("tips_event"), ofEvent == outfit->parts.end() ? nullptr : *ofEvent);
        putButton(Close, [this] { closeDialog(); });
        // RecycleShopView sets the wish to 0 right after it opens this dialog, so the list accepts
        // a new choice. Were the old wish still set, onOutfitLuckClick would turn her away with a
        // tip.
        putButton(WishAgain, [this, activityId, scene] {
            closeDialog();
            RecycleShopOutfit::showView(activityId, scene);
        });
        return true;
    }
};

} // namespace

void RecycleShopOutfit::showView(int activityId, PBase* scene)
{
    if (auto* dialog = engine::create<Chooser>(activityId, scene)) dialog->show(scene);
}

void RecycleShopOutfitDetail::showView(int outfitId, PBase* scene)
{
    const OutfitBase* outfit = ItemDataManager::getInstance()->getOutfitById(outfitId);
    if (auto* dialog = engine::create<Detail>(outfit, scene)) dialog->show(scene);
}

void RecycleShopOutfitCollected::showView(int activityId, int outfitId, PBase* scene)
{
    const OutfitBase* outfit = ItemDataManager::getInstance()->getOutfitById(outfitId);
    if (auto* dialog = engine::create<Congratulation>(activityId, outfit, scene)) dialog->show(scene);
}
