/*
 * Measures how long the piece list of a limited order takes to open and what a frame of scrolling
 * it costs. A table with one order and a wardrobe whose pieces carry the ordered style are set up
 * first. The list is then opened once untimed, opened repeatedly for the timing, and opened a last
 * time for the scrolling.
 */
#include "Classes/game/util/items/ItemDataManager.h"
#include "benches/Scenes.h"
#include "config/tables/Events.h"
#include "events/ActivityModel.h"
#include "events/stories/LimitOrderPopView.h"

namespace {

class Stage : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::ActivityScene; }
};

void offerOrderWithFittingPieces(int pieces)
{
    useTable<LimitOrderTemplate>({{.Key = "1", .Cloth1 = "Ordered", .Cloth1Num = 3}});
    ActivityModel::getInstance()->limitOrderInfo = {.orderId = 1, .orderTaskId = 1};
    for (auto& [id, piece] : ItemDataManager::getInstance()->dressMap) {
        // Ignored ids are tested first and so use up none of the pieces; a dressMap with fewer
        // fitting ids simply gets fewer tags.
        if (story_rules::isIgnoreItem(id) || pieces-- <= 0) continue;
        piece.count = 2;
        piece.styleTags.push_back("Ordered");
    }
}

} // namespace

BENCH(event_stories)
{
    Files::get().setPackageRoot(std::filesystem::absolute("build/package-large").string());
    Player player;
    ItemDataManager::getInstance()->initConfigData();
    offerOrderWithFittingPieces(5000);

    const auto open = [&] {
        PBase* stage = enter(player, engine::create<Stage>());
        LimitOrderPopView::showView(1, 0, stage);
        player.step();
        return stage;
    };
    open()->removeFromParent(); // brings the pictures
    milliseconds("Opening an order's list of 5 000 fitting pieces", 100, [&] { open()->removeFromParent(); });
    // This stage stays in place, since scrolling needs a list on the screen.
    open();
    player.wait(1);
    measureScrolling(player, "A frame of scrolling that list", {384, 450}, {384, 950});
}
