/*
 * Measures two draw events filled with many clothes: a pop-up of 60 sketches, and a dyeing page
 * with 6 outfits of 12 pieces. Each opening is timed once. The dyeing page is then switched
 * between outfits many times to see whether memory grows. All tables are filled before arrive(),
 * and the pop-up is closed before the dyeing scene is shown.
 */
#include "Classes/game/scene/SceneManager.h"
#include "benches/Bench.h"
#include "config/tables/Items.h"
#include "config/tables/Studios.h"
#include "events/ActivityScene.h"
#include "events/draws/LimitClothingNewPopView.h"
#include "tests/support/EventJourney.h"

namespace {

constexpr int Sketchbook = 3704, DyeYard = 3705, Recipe = 1000000;
constexpr int Sketches = 60, Outfits = 6, PiecesOfOutfit = 12;

// Once, for the first time is the one that loads the pictures.
void measureOpening(const std::string& name, const bench::Work& open)
{
    // Takes no step of its own: the work passed in has to step the player if its first frame is to
    // count.
    const double before = bench::millisecondsWorked();
    open();
    figure(name, bench::millisecondsWorked() - before, bench::Goal::AtMost, 100, "ms");
}

class LargeDrawEvents : EventJourney {
public:
    void TestBody() override
    {
        fillTables();
        arrive({.day = 14});
        measureSketches();
        measureDyeing();
    }

private:
    // The sample game's clothes, each as a sketch and as a piece to dye.
    void fillTables()
    {
        std::vector<int> clothes;
        // At least 74 clothes must pass this test: the last piece to dye has index 71 and takes
        // its second colour from index 73. With fewer, at() throws.
        for (const DressTemplate& piece : DressTemplate::all())
            if (piece.part <= 48) clothes.push_back(piece.id());
        std::vector<ActivityAwardTemplate> sketches;
        std::vector<DesignStudioTemplate> recipes(DesignStudioTemplate::all().begin(),
                                                  DesignStudioTemplate::all().end());
        std::vector<ItemTemplate> items(ItemTemplate::all().begin(), ItemTemplate::all().end());
        for (int i = 0; i < Sketches; ++i) {
            // A recipe's id is the piece's id plus a million: 320001 becomes 1320001, and its type
            // below becomes 132.
            const int piece = clothes.at(i), recipe = Recipe + piece;
            sketches.push_back(
                {.Key = std::to_string(i + 1), .activityId = Sketchbook, .itemId = recipe, .itemNum = 1});
            // The sketch is already listed, so all 60 are there. Only the recipe and its item are
            // left out, since a second row with the same key would clash with the sample's.
            if (ItemTemplate::find(recipe)) continue;
            recipes.push_back({.Key = std::to_string(recipe), .outcome = piece, .m1id = 1002801, .m1num = 2});
            items.push_back({.Key = std::to_string(recipe), .type = recipe / 10000, .hide = 1, .limit = 1});
        }
        std::vector<DyeingActivity> pieces;
        // Deals the 72 pieces out in turn: indexes 0, 6, 12 and so on go to outfit 1, and 5, 11,
        // 17 to outfit 6, which makes 12 each.
        for (int i = 0; i < Outfits * PiecesOfOutfit; ++i)
            pieces.push_back({.Key = std::to_string(clothes.at(i)),
                              .Price = 10,
                              .Outfit = i % Outfits + 1,
                              .colour1 = clothes.at(i + 1),
                              .colour2 = clothes.at(i + 2),
                              .activityId = DyeYard});
        tables.set(sketches);
        tables.set(recipes);
        tables.set(items);
        tables.set(pieces);
    }

    void measureSketches()
    {
        measureOpening("Opening the pop-up of 60 sketches", [this] {
            LimitClothingNewPopView::showView(ActivityTemplate::get(Sketchbook), PBase::getInstance(), 0);
            player.step();
        });
        closePopups();
    }

    void measureDyeing()
    {
        // Pushed outside the measurement: the figure covers showing the scene and its first frame.
        SceneManager::getInstance()->pushScene(GameNumber::ActivityScene, ActivityCommand::create(DyeYard));
        measureOpening("Opening the dyeing page with 6 outfits of 12 pieces", [this] {
            SceneManager::getInstance()->showTopEntryScene(false);
            player.step();
        });
        reaches(GameNumber::ActivityScene);

        const auto megabytesAfter = [this](int rounds) {
            // A round taps each visible tab once, so six outfits give six changes. Hidden tabs
            // can't be tapped and are passed over.
            for (int round = 0; round < rounds; ++round)
                for (const auto& tab : player.find("outfit_tab_layer")->children())
                    if (tab->isVisible()) player.tap(tab.get());
            player.wait(1);
            return bench::megabytesAllocated();
        };
        // Three rounds, or 18 changes, come first, so that what is loaded once is already there.
        // The 30 rounds after them are the 180 changes.
        const double early = megabytesAfter(3);
        figure("Memory gained by 180 changes of the outfit", megabytesAfter(30) - early, bench::Goal::AtMost, 1, "MB");
    }
};

} // namespace

BENCH(event_draws) { LargeDrawEvents().TestBody(); }
