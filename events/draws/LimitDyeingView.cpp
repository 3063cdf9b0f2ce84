// The dyeing event: outfits whose pieces are bought and dyed, and rewards for the colours collected.
#include "Classes/common/dialogs/GetRewardsDialog.h"
#include "Classes/game/scene/Roads.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Events.h"
#include "config/tables/Items.h"
#include "config/tables/Studios.h"
#include "engine/animation/Action.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/ActivityScene.h"
#include "events/ActivityViewBase.h"
#include "events/draws/DrawPieces.h"
#include "events/draws/DyeingEvent.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSkeletonAnimation.h"
#include "framework/nodes/QzSprite.h"

namespace {

using namespace dyeing_event;

// Colours are counted from 0 in the code and from 1 in the layout, so these numbers stand for
// color1 to color4 and item_color1 to item_color3. A higher number needs the matching nodes in the
// layout, since the loops look up each of them by name.
constexpr int ColourTabs = 4, ColoursInCell = 3; // with the undyed one
// The scene keeps the outfit and the list's position for the page, as one number.
constexpr int PositionsPerOutfit = 10000;

// Its first dress or top stands for an outfit. Null when it has none.
const DyeingActivity* showpieceOf(const ActivityOutfitData& outfit)
{
    // The division drops the last four digits of the item id and leaves its type: 1020034 would
    // give 102. The first match in row order wins, so the order of the rows decides which piece
    // stands on the tab.
    const auto found = std::ranges::find_if(outfit.rows, [](const DyeingActivity* piece) {
        const DressType slot = ItemTypeToDressType(piece->id() / 10000);
        return slot == DressType::Dress || slot == DressType::Top;
    });
    // The result points to the row itself and not into the outfit's vector, so it does not depend
    // on where that vector lies.
    return found == outfit.rows.end() ? nullptr : *found;
}

// The layout's own words for a placeholder, with a number in them.
void writeWithNumber(QzLayer* place, int number)
{
    // The text comes from the user string and not from what the label shows. That is why a label
    // can be written again and again, as refreshRewardsLayer() does: the placeholder is still
    // there to be filled the next time.
    if (!place) return;
    UILabelHelper::reloadWrappedLabel(place,
                                      TextHelper::fillIn(place->getUserString(), {{"<Num>", std::to_string(number)}}));
}

// The page has two layers of work. showOutfitView() rebuilds whatever depends on the chosen
// outfit, with one cell for each of its rows, while refreshDyeingLayer() only updates locks,
// buttons and ticks in the cells that exist. Cell i always belongs to row i of the chosen outfit,
// so after a change of outfit the cells have to be rebuilt before they are refreshed.
class LimitDyeingView : public ActivityViewBase {
public:
    bool init(const PageRequest& request)
    {
        // Outfits, index and list position are set before the base class takes over, because
        // initView() and the methods it calls read them.
        outfits_ = outfitsOf(request.event.id());
        // A number of 20350 means outfit 2 with its list at 350. The sign has to be tested apart
        // from the index, because -1 / 10000 is 0 and would pass for the first outfit. An index
        // beyond the last outfit is ignored too, and the page then opens on the first outfit at
        // the top.
        const int index = request.number / PositionsPerOutfit;
        if (request.number >= 0 && index < std::ssize(outfits_)) {
            outfitIndex_ = index;
            listPosition_ = request.number % PositionsPerOutfit;
        }
        if (outfits_.empty()) outfits_.emplace_back();
        tierTips.notReached = [](const ActivityAwardInfo& tier) {
            return TextHelper::fillIn("2786", {{"<Num>", std::to_string(tier.missing())}});
        };
        return ActivityViewBase::init(request, "game/json/UI/System/event/event_28_limitdyeing.json");
    }

    void onEnter() override
    {
        ActivityViewBase::onEnter();
        // Both a new item and a purchase can change ticks, buttons, rewards and the red dot, so
        // they refresh the whole page. The cells are kept, and with them the position of the list.
        for (const char* event : {"EVENT_GET_ITEM_LIMITDYEING", "EVENT_BUY_ITEM_LIMITDYEING"})
            listen(event, [this](Event&) { doShowEvent(); });
        // This needs the cells of the outfit that shows, as it puts its animation on one of them.
        checkNewUnlock();
    }

    void doShowEvent() override
    {
        ActivityViewBase::doShowEvent();
        refreshDyeingLayer();
        need<Node>("color_switch_count_icon")->setVisible(ActivityHelper::isHaveCanGetActivityReward(activityTemplate));
    }

private:
    // There is no range check here. outfitIndex_ is set only by init(), which tests it, and by a
    // tap on a tab, which passes the index of an existing outfit.
    const ActivityOutfitData& outfit() const { return outfits_[static_cast<std::size_t>(outfitIndex_)]; }

    void adaptOnResolution() override
    {
        ActivityViewBase::adaptOnResolution();
        keepToEdge("event_layer", {1, 0});
    }

    void initView() override
    {
        ActivityViewBase::initView();
        // The tabs have to exist before showOutfitView() runs, because it marks the chosen one
        // among them.
        initOutfitTabs();
        initColorTabLayer();
        initSwitch();
        showOutfitView();
    }

    // --- outfits and colours ---

    void initOutfitTabs()
    {
        auto* pattern = need<QzLayer>("outfit_tab_btn_layer");
        // Tab n lies n steps to the right of the pattern. With a pattern 100 wide the step is 120,
        // and the tabs start at 0, 120 and 240.
        const float gap = 20, step = pattern->contentSize().width + gap;
        for (int index = 0; index < std::ssize(outfits_); ++index) {
            const LayoutPart tab = copyBeside(pattern, {step * static_cast<float>(index), 0});
            // An outfit without rows keeps its hidden tab, so that the indices of outfitTabs_ and
            // outfits_ stay the same.
            tab.root()->setVisible(!outfits_[index].rows.empty());
            if (const DyeingActivity* piece = showpieceOf(outfits_[index]))
                PBase::initItemIcon(tab.sprite("outfit_icon"), piece->id());
            tab.onClick(
                "outfit_icon_bg", [this, index](Node*, QzTouchEvent&) { onTabBtnClick(index); }, true);
            outfitTabs_.push_back(tab);
        }

        // Many outfits draw together.
        Node* row = pattern->parent();
        // The last tab has no gap after it. Three tabs of 100 take 3 * 120 - 20 = 340, so a row of
        // 272 is scaled to 0.8. The limit of 1 keeps a few tabs from being enlarged. Since
        // outfits_ has at least one entry, the width cannot turn negative.
        const float width = step * static_cast<float>(outfits_.size()) - gap;
        row->setScale(std::min(1.f, row->contentSize().width / width));
    }

    void onTabBtnClick(int index)
    {
        playButtonEffect();
        outfitIndex_ = index;
        // The position belongs to the outfit that is being left. It has to be cleared before
        // showOutfitView(), which would otherwise scroll the new list to it.
        listPosition_ = 0;
        // The scene gets the new outfit with position 0, so coming back to the page opens this
        // outfit at the top.
        ownerScene->updateEnterCommand(index * PositionsPerOutfit);
        showOutfitView();
        // New cells only have their fixed contents. Locks, buttons and ticks are set here, and
        // without this call they would stay as the layout has them.
        refreshDyeingLayer();
    }

    void showOutfitView()
    {
        for (int index = 0; const LayoutPart& tab : outfitTabs_)
            tab.show("outfit_icon_choose", index++ == outfitIndex_);
        refreshColorTabLayer();
        // A new outfit starts in its first colour, whatever was chosen for the one before. The
        // call also dresses the figure and counts the collected pieces.
        showColour(0);
        initDyeingLayer();
    }

    static std::string colourTab(int colour) { return "color" + std::to_string(colour + 1); }

    void initColorTabLayer()
    {
        writeOwnText("color_title_label");
        for (int colour = 0; colour < ColourTabs; ++colour)
            onTap(colourTab(colour) + "_btn", [this, colour] { showColour(colour); })->noClickMoveEffect();
    }

    void refreshColorTabLayer()
    {
        const DyeingActivity* showpiece = showpieceOf(outfit());
        for (int colour = 0; colour < ColourTabs; ++colour) {
            // The first row speaks for the whole outfit: a colour for which it has no item gets no
            // tab. An outfit without rows shows no colour tabs.
            const bool exists = !outfit().rows.empty() && itemOf(*outfit().rows.front(), colour) > 0;
            need<Node>(colourTab(colour) + "_btn")->setVisible(exists);
            auto* icon = need<QzSprite>(colourTab(colour) + "_icon");
            // The showpiece is tested first, since an outfit without a dress or top has none. The
            // icon then stays hidden, while the tab itself may still show.
            icon->setVisible(showpiece && PBase::initItemIcon(icon, itemOf(*showpiece, colour)));
        }
    }

    void showColour(int chosen)
    {
        // The colour is stored first because refreshCollectCountView() reads it, both at the end
        // of this method and whenever it is called for a refresh.
        colour_ = chosen;
        std::vector<int> items;
        for (const DyeingActivity* piece : outfit().rows) items.push_back(itemOf(*piece, colour_));
        figure.dress(items);
        for (int colour = 0; colour < ColourTabs; ++colour)
            need<Node>(colourTab(colour) + "_choose_bg")->setVisible(colour == colour_);
        refreshCollectCountView();
    }

    // The figure wears the chosen colour, not the rewards.
    void refreshModel() override {}

    void refreshCollectCountView() override
    {
        // This is a copy, so taking out what cannot be worn leaves the rows of the outfit, and
        // thus the cells, as they are. With six rows of which one is no dress item, and three
        // owned in the chosen colour, the count is 3 of 5.
        std::vector<const DyeingActivity*> pieces = outfit().rows;
        std::erase_if(pieces, [](const DyeingActivity* piece) { return !isDressItem(piece->id()); });
        const auto hasColour = [this](const DyeingActivity* piece) { return owns(itemOf(*piece, colour_)); };
        showCollected(std::ranges::count_if(pieces, hasColour), std::ssize(pieces));
    }

    // --- the pieces of the outfit ---

    void initDyeingLayer()
    {
        const LayoutPart panel(need<Node>("dyeing_panel"));
        // The number of cells equals the number of rows. The loop below, refreshDyeingLayer() and
        // checkNewUnlock() index the rows by cell and rely on it.
        pieces_ = putCells({.area = need<Node>("item_list_rect"),
                            .pattern = panel.find<QzLayer>("item_layer"),
                            .arrow = panel.find("reward_dropdown")},
                           outfit().rows.size());
        for (std::size_t i = 0; i < pieces_.cells.size(); ++i)
            initCell(LayoutPart(pieces_.cells[i]), *outfit().rows[i]);
        if (listPosition_ <= 0) return;
        // The list may be shorter than when the position was stored, so the position is cut to the
        // largest one that the list allows. That limit is read when the action runs and not when
        // it is set up.
        const auto restore = [list = pieces_.list, y = static_cast<float>(listPosition_)] {
            list->setY(std::min(y, list->getMaxPosition()));
        };
        pieces_.list->runAction(act::sequence({act::delay(0), act::call(restore)}));
    }

    static std::string colourInCell(int colour) { return "item_color" + std::to_string(colour + 1); }

    void initCell(const LayoutPart& cell, const DyeingActivity& piece)
    {
        for (int colour = 0; colour < ColoursInCell; ++colour) {
            // A colour without an item has the number 0, and its swatch is hidden.
            cell.show(colourInCell(colour) + "_layer", itemOf(piece, colour) != 0);
            PBase::initItemIcon(cell.sprite(colourInCell(colour) + "_icon"), itemOf(piece, colour));
        }
        cell.writeOwnText("item_unlock_label");
        cell.writeOwnText("dyeing_label");
        cell.write("token_cost_label", std::to_string(piece.Price));
        // The reference is to the row that the outfit points to, not to an element of the vector,
        // so it remains good for the tap after this method has returned.
        cell.onClick(
            "item_buy_btn", [this, &piece](Node*, QzTouchEvent&) { offerPiece(ownerScene, piece); }, false);
        cell.onClick(
            "dyeing_btn", [this, id = piece.id()](Node*, QzTouchEvent&) { goToStudio(id); }, false);
    }

    void refreshDyeingLayer()
    {
        for (std::size_t i = 0; i < pieces_.cells.size(); ++i) {
            const LayoutPart cell(pieces_.cells[i]);
            const DyeingActivity& piece = *outfit().rows[i];
            const bool isOpen = isUnlocked(piece);
            // Buying and dyeing do not exclude each other: an unlocked dress with a price that was
            // once owned shows both buttons. A price of 0 means that the piece is not sold here.
            // It is enough for dyeing to have owned the piece at some time.
            const bool canBeBought = isOpen && piece.Price > 0;
            const bool canBeDyed = isOpen && isDressItem(piece.id()) && wasEverOwned(piece.id());
            cell.show("item_unlock_layer", !isOpen);
            cell.show("item_buy_btn", canBeBought);
            cell.show("dyeing_btn", canBeDyed);
            // The hint is for an unlocked piece that offers no button, such as one with price 0
            // that was never owned. In the other cases an empty text clears what an earlier
            // refresh may have written.
            cell.write("item_source_label",
                       isOpen && !canBeBought && !canBeDyed ? TextHelper::translateEntryById("7137020") : "");
            for (int colour = 0; colour < ColoursInCell; ++colour)
                cell.show(colourInCell(colour) + "_ok_icon", owns(itemOf(piece, colour)));
        }
    }

    void goToStudio(int itemId)
    {
        playButtonEffect();
        const Road road{.scene = GameNumber::DyeingStudio, .function = features::DyeingStudio, .command = [itemId] {
                            return DyeingStudioItemCommand::create({.itemId = itemId});
                        }};
        road.take(ownerScene, [this] {
            // The limit keeps the position out of the digits of the outfit. Outfit 2 at 12000
            // would be stored as 32000 and read back as outfit 3 at 2000; cut to 9999 it becomes
            // 29999 and stays outfit 2.
            const int position = std::clamp(static_cast<int>(pieces_.list->y()), 0, PositionsPerOutfit - 1);
            ownerScene->updateEnterCommand(outfitIndex_ * PositionsPerOutfit + position);
        });
    }

    // A lock springs open on the last piece that is unlocked, if that is another than at the last visit.
    void checkNewUnlock()
    {
        // The last match in the order of outfits and rows counts as the newest, whatever the time
        // of its unlocking. Pieces that are not dress items are left out.
        int newest = 0;
        for (const ActivityOutfitData& each : outfits_)
            for (const DyeingActivity* piece : each.rows)
                if (isDressItem(piece->id()) && isUnlocked(*piece)) newest = piece->id();
        // The marker lives in the model and so outlasts the page. It is replaced on each visit,
        // even if the piece belongs to another outfit and no lock is shown for it. A marker of 0
        // means there is nothing to compare with, and the page stays quiet.
        const int known = std::exchange(ActivityModel::getInstance()->dyeUnlockMarker, newest);
        if (known == 0 || known == newest) return;
        for (std::size_t i = 0; i < pieces_.cells.size(); ++i)
            if (outfit().rows[i]->id() == newest) showUnlockAni(pieces_.cells[i]);
    }

    static void showUnlockAni(Node* cell)
    {
        QzSkeletonAnimation* lock = QzSkeletonAnimation::createWithFile("game/skeleton/unlock_icon/unlock_icon");
        if (!lock) return;
        lock->setName("unlock_animation");
        lock->setPosition(cell->contentSize().width / 2, cell->contentSize().height / 2);
        cell->addChild(lock, 10000);
        // The node is removed by an action a moment later and not in the callback itself, because
        // the animation is still at work while it reports its end.
        lock->setOnComplete([lock](int, int) {
            lock->runAction(act::sequence({act::delay(0.05f), act::call([lock] { lock->removeFromParent(); })}));
        });
        lock->playAnimation("unlock", false);
    }

    // --- the rewards ---

    void initRewardLayer() override
    {
        buildTiers({.grid = {.area = need<Node>("reward_list_rect"),
                             .pattern = need<QzLayer>("reward_layer"),
                             .arrow = need<Node>("reward_panel")->findByName("reward_dropdown"),
                             .topGap = 8},
                    .names = {.icon = "item_icon",
                              .background = "reward_bg",
                              .claimed = "item_claimed_icon",
                              .available = "item_available_icon"},
                    .fill = [this](QzLayer* row, const ActivityAwardInfo& tier) { fillTier(LayoutPart(row), tier); }});
    }

    void fillTier(const LayoutPart& row, const ActivityAwardInfo& tier)
    {
        row.write("item_count_label", std::to_string(tier.itemCount));
        writeWithNumber(row.find<QzLayer>("item_describe_label"), tier.tokenCount);
        // Only boxes get their own tap handler. It keeps the reward's index and not the tier,
        // which is just a reference for the time of this call.
        if (isBoxItem(tier.itemId))
            row.onClick(
                "item_bg", [this, id = tier.rewardIndex](Node*, QzTouchEvent&) { onPackageItemClick(id); }, true);
    }

    void refreshRewardsLayer() override
    {
        ActivityViewBase::refreshRewardsLayer();
        writeWithNumber(need<QzLayer>("pieces_label"), ActivityModel::getDyeingNum(activityId));
    }

    // A box that is out of reach shows what it may hold.
    void onPackageItemClick(int rewardId)
    {
        // The tier is looked up anew at the tap, since points may have come in after the row was
        // filled. An unknown reward or one with nothing missing goes to the common handler; only a
        // box that still lacks points opens the preview.
        const std::optional<ActivityAwardInfo> tier = ActivityHelper::getReward(*activityTemplate, rewardId);
        if (!tier || tier->missing() == 0) return onReceiveItemClicked(rewardId);
        std::vector<ItemCount> contents;
        for (const auto& item :
             TaskConfigHelper::getRewardPackageItemList(RandomBoxTemplate::get(tier->itemId).dropId1))
            contents.push_back({item.itemId, item.count});
        GetRewardsDialog* dialog = GetRewardsDialog::create(ownerScene, contents);
        if (!dialog) return;
        dialog->setTitleStr(TextHelper::translateEntryById("7130000"));
        dialog->show(ownerScene, TipDialog::ZOrder, true, 96);
    }

    // --- the two panels ---

    void initSwitch()
    {
        writeOwnText("info_switch_label");
        writeOwnText("color_switch_label");
        onTap("info_switch_layer", [this] { showPanel(false); });
        onTap("color_switch_layer", [this] { showPanel(true); });
        // The page starts with the pieces. This also gives both buttons their first pictures.
        showPanel(false);
    }

    // Both panels stay built and only their visibility changes, so the list of pieces keeps its
    // cells and position while the rewards show. The two groups of nodes are always set to
    // opposite states.
    void showPanel(bool rewards)
    {
        const std::string tabs = "game/ui/system/activity/common/";
        need<QzSprite>("info_switch_btn")
            ->loadSpriteTexture(tabs + (rewards ? "btn_color_02.png" : "btn_color_01.png"));
        need<QzSprite>("color_switch_btn")
            ->loadSpriteTexture(tabs + (rewards ? "btn_gift_new01.png" : "btn_gift_new02.png"));
        for (const char* name : {"dyeing_panel", "outfit_tab_layer", "color_tab_layer"})
            need<Node>(name)->setVisible(!rewards);
        for (const char* name : {"reward_panel", "pieces_layer"}) need<Node>(name)->setVisible(rewards);
    }

    std::vector<ActivityOutfitData> outfits_; // an event without any has an empty one
    // Both count from 0. The outfit is an index into outfits_, the colour is what itemOf() takes.
    int outfitIndex_ = 0, colour_ = 0;
    int listPosition_ = 0; // to come back to
    // In the order of outfits_, hidden tabs included.
    std::vector<LayoutPart> outfitTabs_;
    Cells pieces_; // of the outfit that shows
};

} // namespace

ActivityViewBase* createLimitDyeingView(const PageRequest& request) { return create<LimitDyeingView>(request); }
