/*
 * Tests the buttons around the chapter map: where they lead, when they carry a badge, how their
 * column folds and what a locked one says. The fixture prepares results and plain target scenes
 * before a map is opened, and a test may still change the player's data up to that point. Each
 * test then opens the map and waits until it has settled before it taps or looks. Two derived
 * fixtures repeat the layout check on a wider and a taller screen.
 */
#include "Classes/game/scene/map/ChapterMapMenu.h"
#include "Classes/game/util/items/OutfitBase.h"
#include "outside/cdn/Preinstall.h"
#include "tests/map/Maps.h"
#include "tests/support/OnScreen.h"

// A player for whom everything is open, and plain scenes behind the buttons.
class Hub : public Maps {
protected:
    // The screen size has to reach the base constructor, so the derived fixtures choose theirs
    // through this parameter.
    explicit Hub(Size screen = {768, 1363}) : Maps(screen)
    {
        using enum GameNumber;
        replaceAll<DressStore, Cloakroom, DesignStudio, Lottery, Achievement, FreeDressRoom, GameSettings, FriendScene,
                   OutfitPortal, ContestPortal, DyeingStudio, SyntheticDrawStudio, IapStore, LookBookHomePage,
                   UpgradeScene>();
        hasPlayed({{101, "S"}, {103, "S"}, {104, "S"}, {304, "S"}});
        // This flag lives in a singleton and remembers a folded column, so it is set here lest an
        // earlier test leave the buttons hidden.
        GameManager::getInstance()->mapRightButtonsOpen = true;
    }

private:
    // Expands to one replace call for each number, since replace takes its scene as a template
    // argument.
    template <GameNumber... Numbers>
    void replaceAll()
    {
        (replace<Numbers>(), ...);
    }
};

TEST_F(Hub, LeadsToItsFeatures)
{
    constexpr std::pair<const char*, GameNumber> roads[] = {{"closet_button", GameNumber::Cloakroom},
                                                            {"lottery_button", GameNumber::Lottery},
                                                            {"friend_button", GameNumber::FriendScene},
                                                            {"gold_add", GameNumber::IapStore}};
    for (const auto& [button, scene] : roads) {
        // The previous road has left the map, so each one starts from a fresh map.
        openMap();
        player.wait(0.6);
        player.tap(button);
        // The init-capture copies the structured binding, which C++17 doesn't let a lambda capture
        // by its name.
        EXPECT_TRUE(player.waitUntil([scene = scene] { return shown() == scene; })) << button;
    }
}

TEST_F(Hub, HasABarThatIsDraggedByItsButtons)
{
    openMap();
    player.wait(0.6);
    // The drag begins on a button and moves 240 to the left. It must not open the store, and the
    // next real tap must still work.
    player.drag("shop_button", {-240, 0}, 1);
    player.wait(1);
    EXPECT_EQ(shown(), GameNumber::ChapterMap) << "a drag is no tap";
    player.tap("address_button");
    EXPECT_TRUE(player.seesSoon("Where to?", 1));
}

TEST_F(Hub, OpensOutfitsWhereARewardWaits)
{
    outside::preinstallClothes();
    openMap();
    player.wait(0.6);
    constexpr int BadgeTag = 24545;
    EXPECT_FALSE(player.find("outfit_button")->childByTag(BadgeTag));
    const OutfitBase* outfit = catalogue.getOutfitById(1002);
    // One of each part completes the outfit. The menu is then told to refresh its marks, because
    // the badge is looked for without opening the map again.
    for (const DressItem* part : outfit->parts) catalogue.changeItemCount(part->id, 1);
    map()->getMenu()->refreshMarks();
    EXPECT_TRUE(player.find("outfit_button")->childByTag(BadgeTag));
    player.tap("outfit_button");
    ASSERT_TRUE(player.waitUntil([] { return shown() == GameNumber::OutfitPortal; }));
    // The scene alone isn't enough: its command must name the outfit whose reward waits.
    const auto* command = commandAs<OutfitPortalCommand>(SceneManager::getInstance()->topSceneEntry()->command());
    ASSERT_TRUE(command);
    EXPECT_EQ(command->outfitId, outfit->id);
}

TEST_F(Hub, FoldsItsColumnAndKeepsItFolded)
{
    openMap();
    player.wait(0.6);
    player.takePicture("hub");
    player.tap("menu_open");
    // This tap has to be ignored. If it counted, the column would open again and friend_button
    // would be found below.
    player.tap("menu_open"); // too soon: it still moves
    player.wait(0.5);
    EXPECT_FALSE(player.find("friend_button"));
    // A new map for another chapter: the folded state has to outlive the scene in which it was
    // chosen.
    openMap(2);
    player.wait(0.6);
    EXPECT_FALSE(player.find("friend_button"));
    player.tap("menu_open");
    player.wait(0.5);
    EXPECT_TRUE(player.find("friend_button"));
}

TEST_F(Hub, SaysWhatOpensALockedFeature)
{
    // Replaces the "S" from the fixture with a failed result, which locks the friends again. It
    // has to be saved before the map opens.
    data->saveTaskBestSet(104, 0, "F", ClothesSet(""));
    openMap();
    player.wait(0.6);
    player.tap("friend_button");
    EXPECT_TRUE(player.seesSoon("This door opens after level 1-4.", 1));
    EXPECT_EQ(shown(), GameNumber::ChapterMap);
}

class WideHub : public Hub {
protected:
    // As high as the usual screen but 254 wider, so the extra room is at the sides.
    WideHub() : Hub({1022, 1363}) {}
};
class TallHub : public Hub {
protected:
    // As wide as the usual screen but 429 higher, so the extra room is above and below.
    TallHub() : Hub({768, 1792}) {}
};
TEST_F(WideHub, FillsTheScreen)
{
    openMap();
    player.wait(1);
    player.takePicture("hub-wide");
    EXPECT_TRUE(isOnScreen(player.find("address_button")));
}
TEST_F(TallHub, FillsTheScreen)
{
    openMap(2);
    player.wait(1);
    player.takePicture("hub-tall");
    for (const char* name : {"closet_button", "update_button", "lookbook_button"})
        EXPECT_TRUE(isOnScreen(player.find(name))) << name;
}
