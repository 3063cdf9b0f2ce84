/*
 * Measures the heavy dialogs of the lookbook and its editor. The likes and the ranking are
 * prepared in the server's world, whereas the 2 000 props are added to the client's own catalogue.
 * The dialogs come first, and the player goes back to the map before the editor is opened with a
 * full stage. Each opening is timed from its trigger until a named node appears.
 */
#include "Classes/game/lookbook/pages/LookBookPageBase.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "benches/Scenes.h"
#include "outside/LocalServers.h"
#include "outside/server/lookbook/Lookbook.h"
#include "tests/support/Journey.h"

namespace {

constexpr int Props = 2000, Likes = 1000, Ranked = 100;
constexpr int Bird = 533201, Petals = 493201, CoverGirl = 2030001, FirstResident = 200001;

// Copies of the bluebird, in the client's catalogue only.
void ownManyProps()
{
    auto& dresses = ItemDataManager::getInstance()->dressMap;
    // A reference into the map that grows below, so dressMap has to be a container whose entries
    // stay put on insertion.
    const DressItem& bird = dresses.at(Bird);
    for (int id = 537000; id < 537000 + Props; ++id) {
        // Creates the entry, or changes the one already there: ids 537000 to 538999 must not be
        // needed for anything else here.
        DressItem& prop = dresses[id];
        prop.id = id;
        prop.type = bird.type;
        prop.iconFile = bird.iconFile;
        prop.hideUntil = bird.hideUntil;
        prop.modelPathAndPos = bird.modelPathAndPos;
        // Stars run from 1 to 5; 537004 leaves 4 and gets 5.
        prop.star = 1 + id % 5;
        prop.count = 1;
    }
}

std::string fullStage()
{
    LookBookComposition view{.backgroundId = 2000002};
    for (const int key : {99, 100, 101})
        view.modelOutfits[key] = ClothesSet("31:310002;32:320001;38:380001;51:510001;");
    // The order in the list is the order in depth: 99 gets 1 and Petals, the ninth, gets 9. They
    // share one position, so all nine lie on top of each other.
    for (int order = 1; const int id : {99, 100, 101, Bird, 543201, 553201, 583201, 593201, Petals})
        view.nodes[id] = {.id = id, .position = {234, 430}, .zOrder = order++};
    view.cards = {{0, {CoverGirl, 0, 0}}, {100, {CoverGirl, 100, 20}}};
    return view.toEscaped();
}

class Stylist : public Journey {
public:
    void TestBody() override
    {
        arrive();
        measureDialogs();
        measureEditor();
    }

private:
    // From the tap until that node is seen, with all that the server does meanwhile.
    void measureOpening(const std::string& name, const std::function<void()>& open, const char* node)
    {
        player.setDrawing(true);
        // The screen that is already there is drawn once beforehand, so that its first drawing
        // isn't charged to the opening.
        player.step();
        Renderer::get().setDropsCalls(true);
        const double start = bench::millisecondsWorked();
        open();
        player.waitFor(node);
        figure(name, bench::millisecondsWorked() - start, bench::Goal::AtMost, 100, "ms");
        // Lets the opening come to rest before the next action, outside the measured time.
        player.wait(1);
    }

    void measureDialogs()
    {
        servers.game.change([this](outside::World& world) {
            // A copy, so that adding players below can't disturb it.
            const outside::Player resident = world.players.at(FirstResident);
            for (int i = 0; i < Likes; ++i) {
                outside::Player& fan = *world.addPlayer();
                fan.hasSave = true;
                fan.name = "Fan " + std::to_string(i);
                fan.image = resident.image;
                // Each like is a little older than the one before, so no two have the same time.
                outside::like(world, fan, 1, now() - i);
                // The first hundred fans get 1000 to 1099, all different, which leaves no ties
                // among them in the ranking.
                if (i < Ranked) world.rows<outside::Popularity>()[fan.code].received = 1000 + i;
            }
        });
        auto* page = dynamic_cast<LookBookPageBase*>(open(GameNumber::LookBookHomePage));
        player.wait(1);
        // Asks for post 1, the one that all the fans have liked.
        measureOpening(
            "The list of a post with 1 000 likes", [page] { page->onGetLogCommentInfoReq("1", 0); },
            "comment_details_bg");
        // The list of likes would otherwise lie over the button of the ranking.
        closePopups();
        measureOpening(
            "A ranking of 100 players", [this] { player.tap("btn_hotrank"); }, "rank_line_bg");
        backToMap();
    }

    void measureEditor()
    {
        // The props have to be in the catalogue before the editor is opened.
        ownManyProps();
        open(GameNumber::LookBookEdit, LookBookEditCommand::create({.enterMode = 2, .view = fullStage()}));
        player.wait(1);
        measureOpening(
            "The editor's tab of 2 000 props", [this] { player.tap("control_tab_prop_layer"); }, "control_item_bg");
        measureScrolling(player, "A frame of dragging on a full stage", {384, 650}, {388, 660});
    }
};

} // namespace

BENCH(lookbook_editor) { Stylist().TestBody(); }
