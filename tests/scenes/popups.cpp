/*
 * Opens dialogs over a dressing room and takes pictures of them for somebody to look at. The first
 * test picks one row of the popup table for each layout, the one with the longest English text,
 * and shows these one after another. The second goes through the reward dialogs, a notice and
 * banners on each screen size. Both let a dialog close before the next one opens, so that no
 * picture holds two.
 */
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/GetRewardsDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/dialogs/RatingAwardDialog.h"
#include "config/tables/Texts.h"
#include "engine/graphics/View.h"
#include "framework/nodes/QzSprite.h"
#include "tests/scenes/Stage.h"
#include "tests/scenes/Wardrobe.h"

using enum GameNumber;

namespace {

const std::vector<ItemCount> gifts{{310002, 1}, {ItemId::Gold, 250}, {320003, 1}, {ItemId::Diamonds, 5},
                                   {380002, 1}, {340003, 1},         {350001, 1}};

// A scene with some background behind it.
PBase* openScene(Player& player)
{
    SceneManager::replaceScene(engine::create<PlainScene>(GameSettings));
    // The new scene has to take over before getInstance() is asked for it and the background is
    // added.
    player.step(2);
    PBase* scene = PBase::getInstance();
    auto* background = QzSprite::create("game/scene/background/dressup/model/dressing_room.png");
    background->setPosition(View::get().windowSize().width / 2, View::get().windowSize().height / 2);
    scene->addChild(background, -1);
    return scene;
}

} // namespace

// Look at them: build/pictures/popups/ and rewards/
TEST(Popups, EveryLayoutWithTheMostThatItHasToSay)
{
    Player player;
    PBase* scene = openScene(player);
    std::map<std::string, const PopupTemplate*> rows;
    for (const PopupTemplate& row : PopupTemplate::all()) {
        // A reference into the map: a layout met for the first time starts as null, and the
        // assignment below changes the entry itself.
        const PopupTemplate*& shown = rows[row.jsonName];
        const auto length = [](const PopupTemplate* popup) {
            // The added 1 lets a row with an empty text (1) still win against no row at all (0).
            // Rows of equal length leave the earlier one in place.
            return popup ? TextTemplate::get(popup->textID).texten.size() + 1 : 0;
        };
        if (length(&row) > length(shown)) shown = &row;
    }
    for (const auto& [layout, row] : rows) {
        PopupDialog* popup = PopupDialog::createWithConifg(std::stoi(row->Key), scene);
        ASSERT_TRUE(popup) << row->Key;
        std::string text = popup->contentText();
        // Puts a word where a tag stands: in "Buy <1> now" the tag starts at 4 and ends at 6, so 3
        // characters go. "Diamonds" has no '<', so the search moves on to the next tag.
        for (std::size_t gap; (gap = text.find('<')) != std::string::npos;)
            text.replace(gap, text.find('>', gap) - gap + 1, "Diamonds");
        popup->setContentTextNow(text);
        popup->show(scene);
        player.wait(0.5);
        player.takePicture("popups/" + row->Key);
        popup->closeDialog();
        player.wait(1);
    }
}

TEST(Popups, OnThreeScreens)
{
    for (const auto& [name, pixels] : screens) {
        Player player(pixels);
        Wardrobe wardrobe({{ItemId::PlayerLevel, 3}, {ItemId::Experience, 75}});
        PBase* scene = openScene(player);
        // Also clears the stage: the tap in the corner sends the dialog away and the second that
        // follows lets it finish. Whatever is shown before this call must therefore close on a tap
        // outside.
        const auto takePicture = [&, name = name](const std::string& what) {
            player.wait(0.6);
            player.takePicture("rewards/" + what + "-" + name);
            player.tap(Vec2{5, 5});
            player.wait(1);
        };
        GetRewardsDialog::showView(gifts);
        takePicture("rewards");
        GetRewardsDialog::showView({gifts[0]});
        takePicture("reward");
        RatingAwardDialog::showView(gifts, 10, {}, scene);
        takePicture("after-a-level");
        PopupDialog* items = CommonGameDialog::createGetItemDialog({gifts.begin(), gifts.begin() + 3}, scene);
        items->show(scene);
        items->setClickOutsideCloseByTipModalDialog(true);
        takePicture("items");
        scene->showCongratNoticeDialog({{CongratNoticeType::Outfit, 1004}}, 0);
        takePicture("notice");
        scene->showGXTips(
            std::vector<std::string>{"The harbour has <font color=\"#e86a92\">new</font> wind.", "A letter has come."});
        // Together with the 0.6 seconds in takePicture this makes 1.4, enough for the second
        // banner to join the first.
        player.wait(0.8);
        takePicture("banners");
    }
}
