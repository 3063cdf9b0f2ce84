/*
 * Sets up what a studio needs before its own parts: the layout, its fit to the screen, and the
 * grid, whose marking and taps are passed on to the derived class. While the studio is on stage,
 * changes in what the player owns arrive as events or through the top display, and both end in
 * refreshCounts(). A derived init() has to call initStudio() first and give up if it fails.
 */
#include "Classes/game/scene/studios/StudioScene.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/Edges.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/studios/GoodsItemPanel.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/items/Owned.h"

bool StudioScene::initStudio(const std::string& layout, const char* guideName)
{
    if (!PBase::init()) return false;
    initSceneJson(layout);
    if (!sceneJson()) return false;
    // The pointer is kept, not the text, so it must outlive the scene, as a string literal does.
    guideName_ = guideName;
    initTopDisplay();
    // Must come before the grid is made, because the grid takes its size from the area once. The
    // same holds for a strip of tabs and "category_rect".
    adaptOnResolution();
    showLayoutTexts();
    // The handlers reach virtual methods of the derived class. They are called for cells, and
    // there are none until setGoods().
    grid_ = engine::create<GoodsItemPanel>(
        this, GoodsItemPanel::Handlers{
                  .mark = [this](GoodsItem& cell) { markItem(cell); },
                  .onClick = [this](GoodsItem& cell, bool isOnGetButton) { onItemClick(cell, isOnGetButton); }});
    return grid_ != nullptr;
}

void StudioScene::adaptOnResolution()
{
    Node *bench = need<Node>("studio"), *area = need<Node>("item_scroll_rect");
    // Measured before anything moves; what the distance gains later is the extra height for the
    // grid.
    const float designedGap = bench->y() - area->y();
    moveWithEdge(need<Node>("title_layer"), {0, 1}, *this);
    moveWithEdge(bench, {0, 1}, *this);
    moveWithEdge(area, {-1, -1}, *this);
    shift(need<Node>("worktable"), {0, -roomBeyondDesign().height / 2});

    // On a wide screen the cells grow, and the strip shows more tabs.
    const float wider = std::max(0.f, roomBeyondDesign().width);
    const Size size = area->contentSize();
    // The width stays as it is and the scale fills the screen: 600 wide with 60 more gives 1.1. A
    // screen narrower than the design doesn't shrink the cells.
    area->setScale(1 + wider / size.width);
    // The height is divided by the scale, as it will be multiplied by it on screen: 400 high, a
    // distance grown by 100 and a scale of 1.25 give 500 / 1.25 = 400.
    area->setContentSize({size.width, (size.height + bench->y() - area->y() - designedGap) / area->scale()});
    // Not every studio has a strip. It grows by half of the extra width to each side, and the
    // arrow follows its right end.
    if (Node* strip = bench->findByName("category_rect")) {
        strip->setX(strip->x() - wider / 2);
        strip->setContentSize({strip->contentSize().width + wider, strip->contentSize().height});
        Node* arrow = need<Node>("tips_arrow");
        arrow->setX(arrow->x() + wider / 2);
    }
}

void StudioScene::onEnter()
{
    PBase::onEnter();
    for (const char* event : OwnedChangedEvents) listen(event, [this](Event&) { refreshCounts(); });
    if (guideName_) GuideModel::viewAppeared(guideName_, this);
}

void StudioScene::onLeave()
{
    PBase::onLeave();
    if (guideName_) GuideModel::viewLeft(guideName_, this);
}

void StudioScene::onTopDisplayUpdated(int itemId)
{
    PBase::onTopDisplayUpdated(itemId);
    // Gold and diamonds are reported here, so a price that has become affordable is redrawn too.
    if (itemId == ItemId::Gold || itemId == ItemId::Diamonds) refreshCounts();
}

SideDressType StudioScene::kindOf(int pieceId)
{
    // The last four digits are a number within the type: 1030042 gives type 103.
    return DressTypeToSideDressType(ItemTypeToDressType(pieceId / 10000));
}

void StudioScene::showNewPiece(int itemId)
{
    showItemDetail(itemId, 1, ItemZ, PopsIn, RibbonType::Reward, ButtonType::Share);
}

QzBase* StudioScene::offerSamples(const std::vector<ItemCount>& items, std::function<void()> onTaken)
{
    constexpr int BelowGuides = 1999;
    PopupDialog* popup = CommonGameDialog::createGetItemDialog(items, this);
    // Without a popup there is no button to return, and onTaken never runs.
    if (!popup) return nullptr;
    // The tap comes after this function has returned, so the handler keeps its own copies of the
    // items and the callback.
    popup->setButtonEvent(1, [this, items, onTaken = std::move(onTaken)](TipDialog* dialog) {
        dialog->closeAndPlayCloseEffect();
        showItemDetailList(items, 0, ItemZ);
        onTaken();
    });
    popup->show(this, BelowGuides);
    // The same button that got the event above, for the guide to point at.
    return popup->getButtonByIndex(1);
}
