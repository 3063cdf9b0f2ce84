// The scripted guides of the clothes store.

#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/guides/GuideScript.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/store/DressStore.h"
#include "Classes/game/scene/store/DressStoreScrollItem.h"

using namespace guides;

namespace {

constexpr int StoreDress = 320066;
constexpr Finger OnGood{{10, 10}}, FromBelowLeft{{-10, -10}, 70, {-15, -15}};

Step confirm(DressStore* store)
{
    // The tap only confirms. The guide goes on when tellGuideOfPurchase hears that the item was
    // bought.
    return pointAt(inDialog<PopupDialog>(store, &PopupDialog::getButtonByIndex, 2), FromBelowLeft).untilDone();
}

// The room's guide of this name goes on.
Step backToRoom(DressStore* store, const char* name)
{
    // The name must be one that Room::checkGuideLayerStatus asks takeOver for: store_exit or
    // store_exit2.
    return pointAt([store] { return store->getBackBtn(); }, {{5, -5}}).after(0.05f).untilDone([name] {
        handOver(GameNumber::Room, name);
    });
}

} // namespace

void DressStore::checkGuideLayerStatus()
{
    // A guide handed over by the room comes before the store's own, which needs level 101 passed,
    // the level after it not yet passed and the dress not owned.
    if (takeOver(GameNumber::Room, "buy_swimsuit")) return begin(this, "buy_swimsuit", 10);
    if (isPassed(101) && !owns(StoreDress) && !isNextPassed(101)) begin(this, "dress_store", 8);
}

void DressStore::showGuideLayer()
{
    // Reads the selection at the moment of asking, and gives null while nothing is selected.
    const Target buyButton = [this] {
        auto* selected = itemTable_->getSelectedItem<DressStoreScrollItem>();
        return selected ? selected->getBuyButton() : nullptr;
    };
    Step buy = pointAt(buyButton, OnGood).after(0.05f).pausing(0.5f);
    // This script has no step that chooses an item, so one must already be selected. The finished
    // mark is set when the detail step starts, before the way back, so leaving the store early
    // doesn't make the room begin buy_swimsuit again.
    if (isInGuide(this, "buy_swimsuit"))
        return play(this, {
                              buy,
                              confirm(this),
                              closeDetails(this).first([] { setFinished("buy_swimsuit"); }),
                              backToRoom(this, "store_exit2"),
                          });
    play(this,
         {
             pointAt([this] { return getCategoryBtn("dress"); }, FromBelowLeft)
                 .after(0.05f)
                 .saying("300035", {-235, -215}, Vec2{-185, -215})
                 .pausing(0.8f),
             pointAt([this] { return getDressBtn(std::to_string(StoreDress)); }, OnGood).after(0.05f).saying("300036"),
             buy.saying("300038"),
             confirm(this),
             closeDetails(this),
             backToRoom(this, "store_exit").saying("300039", {250, -245}, Vec2{200, -245}),
         });
}

void DressStore::tellGuideOfPurchase(bool isBought)
{
    GuideLayer* layer = guideLayer();
    if (!layer) return;
    // A purchase that fails ends the guide without any finished name.
    if (!isBought) return finish(this);
    // The next step waits 0.75, and until then the layer is empty and lets touches through to the
    // store.
    layer->clear();
    layer->setSwallowLayerEnabled(false);
    layer->runActionDelay(0.75f, [this] { triggerGuideLayerNextStep(); });
}
