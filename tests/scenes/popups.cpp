#include "Classes/common/CommonGameDialog.h"
#include "Classes/common/GetRewardsDialog.h"
#include "Classes/common/PopupDialog.h"
#include "Classes/common/RatingAwardDialog.h"
#include "config/tables/Texts.h"
#include "tests/scenes/Purse.h"
#include "tests/scenes/Stage.h"

using enum GameNumber;

// Look at them: build/pictures/popup-*.png
TEST(PopupPictures, OnePageOfEachLayout)
{
    Player player;
    Purse purse;
    SceneManager::replaceScene(engine::create<PlainScene>(GameSettings));
    player.step(2);
    PBase* scene = PBase::getInstance();
    std::map<std::string, std::string> longest; // for each layout the popup with the most to say
    for (const PopupTemplate& row : PopupTemplate::all()) longest.try_emplace(row.jsonName, row.Key);
    for (const auto& [layout, key] : longest) {
        PopupDialog* popup = PopupDialog::createWithConifg(std::stoi(key), scene);
        ASSERT_TRUE(popup) << key;
        popup->show(scene);
        player.wait(0.5);
        player.takePicture("popup-" + key);
        popup->closeDialog();
        player.wait(1);
    }
}
