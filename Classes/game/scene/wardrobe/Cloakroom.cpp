// The wardrobe: all clothes of the game as a collection, and the bag with the player's other things.
#include "Classes/common/scene/Edges.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/SceneManager.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/scene/wardrobe/KnapsackDetail.h"
#include "Classes/game/scene/wardrobe/WardrobeEntries.h"
#include "Classes/game/scene/wardrobe/WardrobeTabs.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "engine/animation/Action.h"
#include "engine/nodes/ProgressNode.h"
#include "framework/layouts/QzLayerJsonPreload.h"

#include <algorithm>

namespace {

using enum SideDressType;

constexpr char Layout[] = "game/json/UI/System/closet/closet.json";
constexpr SideDressType Categories[] = {Hair,        Dress, Top,     Bottom, Coat,      Socks, Shoes,
                                        Accessories, Bag,   Special, Makeup, Materials, Design};
// The enum's zero value. Passed to getDressBySideType, it asks for the whole collection instead of
// one category.
constexpr SideDressType AllClothes{};
constexpr int Thimble = 50108; // the one token that lies among the materials

ItemDataManager& catalogue() { return *ItemDataManager::getInstance(); }

bool isInBag(SideDressType side) { return side == Materials || side == Design; }

SideDressType sideOf(int itemId)
{
    // The type of a piece is what remains of its id without the last four digits: 21234 / 10000 =
    // 2.
    if (isDressItem(itemId)) return DressTypeToSideDressType(ItemTypeToDressType(itemId / 10000));
    // Design is the fallback: an id that is neither clothing, material, coupon nor the token ends
    // there, even if no recipe has it.
    return catalogue().getMaterialById(itemId) || isCouponItem(itemId) || itemId == Thimble ? Materials : Design;
}

// Those that she ever had come first.
std::vector<int> clothesOf(SideDressType side)
{
    ItemDataManager::Dresses clothes = catalogue().getDressBySideType(side, false);
    // false sorts before true, so the negated flag puts activated pieces in front, and rankOrder
    // decides within each half: (false, 9) comes before (true, 1). Being stable, the sort leaves
    // pieces of equal rank in the catalogue's order.
    std::ranges::stable_sort(clothes, {},
                             [](const DressItem* dress) { return std::pair(!dress->isActivated, dress->rankOrder); });
    std::vector<int> ids;
    std::ranges::transform(clothes, std::back_inserter(ids), &DressItem::id);
    return ids;
}

std::vector<int> bagItemsOf(SideDressType side)
{
    std::vector<int> ids;
    if (side == Design) {
        for (const auto& [id, recipe] : catalogue().recipeMap) ids.push_back(id);
    } else {
        for (const CouponItem* coupon : catalogue().getCouponItemBases()) ids.push_back(coupon->id);
        ids.push_back(Thimble);
        for (const auto& [id, material] : catalogue().materialMap) ids.push_back(id);
    }
    // The candidates are collected first and those she doesn't own are dropped here. What remains
    // keeps its order, which refresh relies on when it compares the new list with the shown one.
    std::erase_if(ids, [](int id) { return !owns(id); });
    return ids;
}

void playEffect(const char* key) { AudioHelper::getInstance()->playGameEffect(key); }

class Cloakroom : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::Cloakroom; }

    bool init(const CloakroomCommand* command)
    {
        if (!PBase::init()) return false;
        initSceneJson(Layout);
        if (!sceneJson()) return false;
        initTopDisplay();
        adaptOnResolution();
        // The areas have their final size by now; the grids are built on them, so
        // adaptOnResolution has to run first.
        initLists();
        if (!m_pClosetScroll || !m_pKnapsackScroll) return false;

        onChoice("closet_tab_layer", Hair, true);
        onChoice("knapsack_tab_layer", Materials, true);
        for (const SideDressType side : Categories)
            onChoice(getSideEntryNameBySideDressType(side) + "_entry_layer", side, false);
        writeOwnText("total_summary_label");
        showSummary("total", AllClothes);

        const int itemId = command ? command->itemId : 0;
        // Without a command, or with an id of 0, the scene opens on Hair. Otherwise it opens on
        // the category that holds the item and hands the id to the list.
        showCategory(itemId > 0 ? sideOf(itemId) : Hair, itemId);
        return true;
    }

    void updateEnterCommand(int) override
    {
        // Nothing has been opened since the category was shown, so the entry keeps the command it
        // has.
        if (m_selectItemId < 1) return;
        SceneManager::getInstance()->updateTopEntryCommand(GameNumber::Cloakroom,
                                                           CloakroomCommand::create(m_selectItemId));
    }

private:
    void defEnterEvent() override
    {
        PBase::defEnterEvent();
        for (const char* event : OwnedChangedEvents) listen(event, [this](Event&) { refresh(); });
    }

    // The lists get longer on tall screens, and larger on wide ones.
    void adaptOnResolution()
    {
        for (const char* name : {"tab_layer", "detail_layer"}) moveWithEdge(need<Node>(name), {0, 1}, *this);
        for (const char* name : {"closet_side_layer", "knapsack_side_layer"})
            moveWithEdge(need<Node>(name), {-1, 0}, *this);
        // The room that the screen offers beyond the design size; the margins at the top and
        // bottom are taken off the height.
        const Size more{roomBeyondDesign().width, roomBeyondDesign().height - m_marginTop - m_marginBottom};
        auto* panel = need<Node>("detail_bg");
        panel->setContentSize({panel->contentSize().width + more.width, panel->contentSize().height + more.height});
        for (const char* name : {"closet_scroll_rect", "knapsack_scroll_rect"}) {
            auto* area = need<Node>(name);
            const Size size = area->contentSize();
            // Scaling makes the entries larger along with the area. The content size is in
            // unscaled units, so the height is divided by the scale. With an area of 600 x 800 and
            // 60 x 300 more, the scale is 1.1 and the new height 1100 / 1.1 = 1000, which covers
            // 660 x 1100 on the screen.
            const float scale = (size.width + more.width) / size.width;
            area->setScale(scale);
            area->setContentSize({size.width, (size.height + more.height) / scale});
            area->setPosition(area->position() - Vec2{more.width / 2, more.height});
        }
    }

    void initLists()
    {
        // Wraps a method without parameters as a callback for an item. The id is stored before the
        // method is called, because openPiece, showWhereToGet and openBagItem read it from
        // m_selectItemId.
        const auto chosen = [this](void (Cloakroom::*open)()) {
            return [this, open](int itemId) {
                m_selectItemId = itemId;
                (this->*open)();
            };
        };
        // If the entry can't be created, the grid's pointer stays null and init gives up.
        if (auto* piece = engine::create<ClosetRoomDressItem>(
                need<QzLayer>("closet_entry_layer"), chosen(&Cloakroom::openPiece), chosen(&Cloakroom::showWhereToGet)))
            m_pClosetScroll = engine::create<ItemGrid>(need<Node>("closet_scroll_rect"), piece, 2);
        if (auto* thing = engine::create<KnapsackScrollItem>(need<QzLayer>("knapsack_entry_layer"),
                                                             chosen(&Cloakroom::openBagItem)))
            m_pKnapsackScroll = engine::create<ItemGrid>(need<Node>("knapsack_scroll_rect"), thing, 4);
    }

    // A tab leads to its first category.
    void onChoice(const std::string& name, SideDressType side, bool isTab)
    {
        // m_side is read at the time of the tap. With Shoes open, the closet tab leads back to
        // Hair; with Hair open it only sounds. A category that is already open stays silent.
        QzBase* button = onTap(name, [=, this] {
            if (isTab || side != m_side) playEffect("Common:button2");
            if (side != m_side) showCategory(side, 0);
        });
        button->noClickMoveEffect();
        button->setTouchSwallowsTouches(true);
    }

    // --- what is shown ---

    void showCategory(SideDressType side, int itemId)
    {
        m_side = side;
        // Forgets what was opened in the former list. An itemId passed in isn't stored either: the
        // field is set by a tap, so until then updateEnterCommand writes nothing.
        m_selectItemId = -1;
        showTab("closet", !isInBag(side), "closet_icon", "closet_choose_icon");
        showTab("knapsack", isInBag(side), "items_icon", "item_choose_icon");
        // Goes through the categories of both tabs, so the mark of the former category is removed
        // even when the tab changes.
        for (const SideDressType category : Categories) {
            const std::string name = getSideEntryNameBySideDressType(category);
            need<Node>(name + "_choose_bg")->setVisible(category == side);
            need<QzSprite>(name + "_entry_icon")
                ->loadSpriteTexture(getSideEntryIconBySideDressType(category, category == side));
        }
        if (isInBag(side)) {
            m_pKnapsackScroll->setItems(bagItemsOf(side), itemId);
            write("knapsack_title_label", getSideTypeViewName(side));
            writeOwnText("knapsack_empty_label")->setVisible(m_pKnapsackScroll->itemIds().empty());
        } else {
            m_pClosetScroll->setItems(clothesOf(side), itemId);
            write("category_summary_label", getSideTypeViewName(side));
            showSummary("category", side);
        }
    }

    // After a level was played from here, or a studio has answered late.
    void refresh()
    {
        showSummary("total", AllClothes);
        if (!isInBag(m_side)) {
            // The closet gets no new list here: a piece that has just been activated keeps its
            // place and moves to the front when the category is opened again.
            m_pClosetScroll->refresh();
            return showSummary("category", m_side);
        }
        const std::vector<int> items = bagItemsOf(m_side);
        // With the same ids in the same order, the entries only need to be refreshed. If something
        // was added or used up, the list is set again, with the item opened last.
        if (items == m_pKnapsackScroll->itemIds()) return m_pKnapsackScroll->refresh();
        m_pKnapsackScroll->setItems(items, m_selectItemId); // it has brought more than she came for
    }

    void showTab(const std::string& tab, bool isShown, const char* icon, const char* chosenIcon)
    {
        need<Node>(tab + "_layer")->setVisible(isShown);
        showWardrobeTab(*this, tab + "_tab_choose_bg", tab + "_txt_label", isShown);
        need<QzSprite>(tab + "_tab_icon")
            ->loadSpriteTexture(std::string("game/ui/system/closet/") + (isShown ? chosenIcon : icon) + ".png");
    }

    void showSummary(const std::string& name, SideDressType side)
    {
        const ItemDataManager::Dresses clothes = catalogue().getDressBySideType(side, false);
        const auto total = std::ssize(clothes), owned = std::ranges::count_if(clothes, &DressItem::isActivated);
        // Whole-number division rounds down, so 199 of 200 gives 99% and 100% appears only when
        // the collection is complete. An empty category gives 0 instead of a division by zero.
        const auto percent = total == 0 ? 0 : owned * 100 / total;
        write(name + "_summary_owned", std::to_string(owned));
        write(name + "_summary_total", "/" + std::to_string(total));
        write(name + "_summary_percent", std::to_string(percent) + "%");
        ProgressNode* bar = LayoutPart(sceneJson()).bar(name + "_summary_bar");
        if (!bar) return;
        // A former animation may still be running and would move the bar along with the new one.
        // The bar then fills from 0 within half a second, also after a refresh.
        bar->stopAllActions();
        bar->setPercentage(0);
        bar->runAction(act::progressTo(0.5f, static_cast<float>(percent)));
    }

    // --- the item that was tapped ---

    void openPiece()
    {
        playEffect("Common:button3");
        std::vector<DressItem*> list;
        // Hands over the pieces in the order of the grid, so that paging in the detail scene
        // follows what the player saw here.
        for (const int itemId : m_pClosetScroll->itemIds()) list.push_back(catalogue().getDressById(itemId));
        openScene(GameNumber::ClosetDetail,
                  ClosetDetailCommand::create(catalogue().getDressById(m_selectItemId), std::move(list)));
    }

    void showWhereToGet() { showItemAccess(m_selectItemId); }
    void openBagItem() { openKnapsackDetail(this, m_selectItemId); }

    ItemGrid *m_pClosetScroll = nullptr, *m_pKnapsackScroll = nullptr; // in the layout
    SideDressType m_side{};
    int m_selectItemId = -1; // opened last from the present list
};

} // namespace

PBase* createCloakroom(SceneEnterCommand* command)
{
    return engine::create<Cloakroom>(commandAs<CloakroomCommand>(command));
}

// Uses the same path as init, so the layout loaded ahead is the one the scene asks for.
void preloadCloakroom(SceneEnterCommand*) { QzLayerJsonPreload::getInstance()->asyncPreload(Layout); }
