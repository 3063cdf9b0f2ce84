/*
 * Gives up to 3000 clothes a use in four studios, then times opening each studio, changing its tab
 * where it has one, and scrolling its grid. fillStudios writes the item, recipe, dye and upgrade
 * tables, builds the catalogue from them and only then sets what the player owns. measureStudio
 * takes the function that creates a screen, so the same steps serve them all, and removes the
 * screen at the end.
 */
#include "config/tables/Studios.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/Scenes.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "benches/Scenes.h"
#include "config/tables/Items.h"

namespace {

// Rows are made from pieces, so no table can get more rows than there are pieces. Upgrades has to
// stay below that number, since each row also names the next piece.
constexpr int Recipes = 2000, Colors = 3000, Upgrades = 1000, SparePieces = 3000;
constexpr int Thread = 1002801, RecipeOfPiece = 1000000, TwoStarChest = 2;

// The first clothes of the large game, hair and dresses among them, get a use in every studio.
void fillStudios()
{
    std::vector<ItemTemplate> items;
    std::vector<int> pieces;
    for (ItemTemplate item : ItemTemplate::all()) {
        // The game's own recipes are left out, so the new item table holds only those made below.
        if (isRecipe(item.id())) continue;
        if (isDressItem(item.id()) && std::ssize(pieces) < SparePieces) {
            item.star = 2;
            pieces.push_back(item.id());
        }
        items.push_back(item);
    }
    std::vector<DesignStudioTemplate> recipes;
    std::vector<DyeingTemplate> colors;
    std::vector<UpdateTemplate> upgrades;
    for (int i = 0; const int piece : pieces) {
        // A recipe's id lies a million above its piece: 321000 gives 1321000.
        const std::string key = std::to_string(piece), recipe = std::to_string(RecipeOfPiece + piece);
        // Rounds down to groups of three: pieces 6, 7 and 8 all get piece 6, which is thus its own
        // undyed form.
        const int undyed = pieces[static_cast<std::size_t>(i / 3 * 3)];
        if (i < Recipes) {
            items.push_back({.Key = recipe, .name = "Recipe " + key, .hide = 1, .limit = 1});
            recipes.push_back({.Key = recipe,
                               .outcome = piece,
                               .cost = 100,
                               .m1id = Thread,
                               .m1num = i % 9,
                               .m2id = undyed,
                               .m2num = 1});
        }
        if (i < Colors)
            colors.push_back({.Key = key,
                              .groupId = undyed,
                              .colornum = "#e86a92",
                              .consumeId = undyed,
                              .material1 = Thread,
                              .materialnum1 = 1});
        if (i < Upgrades)
            upgrades.push_back({.Key = key,
                                .selfnum = 1,
                                .m1id = Thread,
                                .m1num = 1,
                                .upid = pieces[static_cast<std::size_t>(i + 1)],
                                .StartTime = 1});
        ++i;
    }
    useTable(items);
    useTable(recipes);
    useTable(colors);
    useTable(upgrades);

    ItemDataManager& catalogue = *ItemDataManager::getInstance();
    catalogue.initConfigData();
    for (const int piece : pieces) catalogue.setItemCountById(piece, 3);
    for (auto& [id, recipe] : catalogue.recipeMap) recipe.count = 1;
    // Recipes ask for 0 to 8 threads, so 4 are enough where i % 9 is at most 4 and too few for the
    // rest.
    catalogue.setItemCountById(Thread, 4);
    catalogue.setItemCountById(ItemId::Gold, 1000);
}

void measureStudio(Player& player, const std::string& name, PBase* (*create)(SceneEnterCommand*),
                   SceneEnterCommand* command = nullptr)
{
    // Keeps the command alive through all openings, since each of them passes the same one to
    // create. It may be null.
    const Ref<SceneEnterCommand> held = command;
    const auto open = [&] {
        PBase* studio = enter(player, create(command), command);
        player.step(8); // the rows in view come one in each frame
        return studio;
    };
    open()->removeFromParent(); // brings the pictures
    milliseconds("Opening " + name, 100, [&] { open()->removeFromParent(); });

    PBase* studio = open();
    // A screen without this tab skips the measurement. Odd runs tap dress and even ones hair, so
    // each run leaves the tab of the run before.
    if (player.find("tab_dress")) {
        int turns = 0;
        milliseconds("Changing its tab", 100, [&] {
            player.tap(++turns % 2 ? "tab_dress" : "tab_hair");
            player.wait(0.6);
        });
    }
    measureScrolling(player, "A frame while its grid is scrolled", {384, 40}, {384, 480});
    studio->removeFromParent();
}

} // namespace

BENCH(studios)
{
    Files::get().setPackageRoot(std::filesystem::absolute("build/package-large").string());
    Player player;
    fillStudios();
    measureStudio(player, "the design studio with 2 000 recipes", createDesignStudio);
    measureStudio(player, "the dyeing studio with 3 000 colours", createDyeingStudio);
    measureStudio(player, "the upgrade studio with 1 000 upgrades", createUpgradeScene);
    measureStudio(player, "a chest with 3 000 spare pieces", createSyntheticDrawStudio,
                  SyntheticStudioCommand::create(TwoStarChest, 2));
}
