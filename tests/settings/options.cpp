/*
 * Tries the options and help tabs of the settings: switches and top margin that must outlast a new
 * start, rows that lead to the phone or to other scenes, the clothes download, and the paging of
 * help topics. Taps go in by node name, and results are read from the screen, from the game's
 * singletons or from the calls the fake Android has counted.
 */
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/phone/GdprManager.h"
#include "Classes/game/util/updates/InitZipManager.h"
#include "Classes/game/util/updates/VersionManager.h"
#include "tests/settings/Settings.h"

namespace {

class Options : public InSettings {
protected:
    void openOptions()
    {
        openSettings();
        player.tap("options_tab_layer");
    }
};

TEST_F(Options, SwitchesAndMarginHold)
{
    arrive();
    openOptions();
    // A switch has two halves, so the tap goes 25 units beside its middle: side -1 hits the left
    // half, which turns the sound on, and 1 the right half, which mutes it.
    const auto half = [this](const char* name, float side) {
        player.tap(Player::middleOf(player.find(name)) + Vec2{side * 25, 0});
    };
    half("music_button", -1);
    EXPECT_FALSE(AudioHelper::getInstance()->isGameBgMusicMute());
    for (const char* name : {"music_button", "sound_effect_button", "voice_button"}) half(name, 1);
    half("sound_effect_button", -1);

    // Measured before the drag, because the check is on the shift: the title must come down by 80,
    // the same number that marginTop gives after the new start.
    const float title = player.find("title_text_bg")->y();
    player.drag("ui_settings_btn", {320, 40});
    EXPECT_FLOAT_EQ(player.find("title_text_bg")->y(), title - 80);
    player.takePicture("settings-options");

    // Without this the old object would answer from memory, and the check wouldn't show that the
    // switches were stored. Music and voice were last tapped on the right and effects on the left,
    // hence true, false, true.
    AudioHelper::destroyInstance();
    comeAgain();
    EXPECT_FLOAT_EQ(PBase::getInstance()->marginTop(), 80);
    const AudioHelper* audio = AudioHelper::getInstance();
    EXPECT_EQ(std::tuple(audio->isGameBgMusicMute(), audio->isGameEffectMute(), audio->isGameVoiceMute()),
              std::tuple(true, false, true));
    // Leaves no muted instance behind for the next test.
    AudioHelper::destroyInstance();
}

TEST_F(Options, EachRowLeadsSomewhere)
{
    constexpr int OpenPage = 1, WriteMail = 2, RestorePurchases = 400004;
    arrive();
    GdprManager::getInstance()->setGdprState(GdprState::AllAccepted);
    openOptions();
    EXPECT_FALSE(player.find("download_layer"));
    for (const auto& [row, action] :
         {std::pair{"contact_bg", WriteMail}, {"share_bg", OpenPage}, {"buy_recover_bg", RestorePurchases}}) {
        // Cleared for each row, so a count of 1 can't come from the row before.
        android.clearCalls();
        tap(row);
        EXPECT_EQ(android.count(action), 1) << row;
    }
    tap("rate_bg");
    EXPECT_TRUE(player.sees("Do you like the lane?"));
    closePopups();

    player.tap("openning_movie");
    ASSERT_TRUE(reaches(GameNumber::Opening));
    player.wait(1);
    player.tap("skip_button");
    ASSERT_TRUE(reaches(GameNumber::GameSettings));
    // Comparing the number of texts shows that the row opened something, without tying the test to
    // its wording.
    const std::size_t texts = player.texts().size();
    tap("gdpr_bg");
    EXPECT_GT(player.texts().size(), texts);
}

TEST_F(Options, MoreClothesAreDownloadedFromTheirRow)
{
    arrive();
    VersionManager::removeUpdateDir();
    // As the title would have learnt them.
    VersionManager::getInstance()->updateUrl = servers.contentNetwork.listener().address() + '/';
    // Address and version must come from the same content server, and be set before the row is
    // tapped, as the download relies on them.
    VersionManager::getInstance()->resVersion = servers.contentNetwork.release().version;
    openOptions();
    tap("button_10055");
    player.tap("button_002");
    EXPECT_TRUE(player.seesSoon("All there", 60));
    EXPECT_TRUE(InitZipManager::hasAllClothes());
}

TEST_F(Options, HelpTopicsArePagedThrough)
{
    arrive();
    openSettings();
    player.tap("help_tab_layer");
    player.tap("diamond_add");
    ASSERT_TRUE(reaches(GameNumber::IapStore));
    player.pressBack();
    ASSERT_TRUE(reaches(GameNumber::GameSettings)); // with the help still open
    player.takePicture("settings-help");
    tap("help_topic_1");
    player.takePicture("settings-help-topic");
    // Five taps lead from the first page to the sixth, which is the last: it no longer offers
    // "Next".
    for (int page = 1; page < 6; ++page) {
        EXPECT_TRUE(player.sees("Next"));
        tap("button_40058");
    }
    EXPECT_TRUE(player.sees("mastered"));
    EXPECT_FALSE(player.sees("Next"));
    const Vec2 picture = Player::middleOf(player.find("button_40059")) + Vec2{0, 400}; // above the button
    // Dragging to the right turns one page back, so "Next" is there again.
    player.drag(picture - Vec2{180, 0}, picture + Vec2{180, 0});
    player.wait(1);
    EXPECT_TRUE(player.sees("Next"));
    tap("title_close");

    // This topic has a single page, so the button that ends the last page of a longer topic closes
    // it at once.
    tap("help_topic_4");
    EXPECT_TRUE(player.sees("Connect an"));
    EXPECT_FALSE(player.sees("Next"));
    tap("button_40059");
    EXPECT_FALSE(player.find("helpinf_img_rect"));
}

} // namespace
