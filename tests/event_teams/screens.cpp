/*
 * Walks through the team events on two screen shapes and checks that the buttons can be reached.
 * Each stop takes a picture and looks for the buttons by name, first on the event pages, then in
 * the scenes behind the quiz and the bosses.
 */
#include "events/ActivityScene.h"
#include "outside/server/events/Events.h"
#include "tests/event_teams/Teams.h"

namespace {

constexpr int Bosses = 3801, Quiz = 3802, Cup = 3804, Tug = 3806;

class TeamsOnScreens : public Teams, public testing::WithParamInterface<engine::Size> {
protected:
    TeamsOnScreens() : Teams(GetParam()) {}

    // Only the middle of a button has to lie within the screen, so one that is cut off at the edge
    // still passes. A missing button ends the check of that stop, one out of sight doesn't.
    void expectInSight(const std::string& picture, std::initializer_list<const char*> buttons)
    {
        player.wait(1);
        player.takePicture((GetParam().width > 768 ? "teams-wide-" : "teams-tall-") + picture);
        for (const char* button : buttons) {
            const Node* node = player.find(button);
            ASSERT_TRUE(node) << button;
            EXPECT_TRUE(Rect({}, PBase::getInstance()->contentSize()).contains(Player::middleOf(node))) << button;
        }
    }
};

TEST_P(TeamsOnScreens, WhatTakesTapsIsInSight)
{
    arrive({.day = 7,
            .prepare = [](outside::Player& her) { her.state<outside::EventProgress>().camp = ActivityModel::Bright; }});
    ActivityScene* scene = openEvent(Tug);
    ASSERT_TRUE(scene);
    expectInSight("camps", {"help_btn", "activity_contribution_icon", "claim_btn"});
    scene->showActivityView(Cup);
    expectInSight("cup", {"activity_shop_btn", "package_btn", "result_layer"});
    scene->showActivityView(Quiz);
    expectInSight("quiz", {"help_btn", "addtimes_btn", "exchange_btn"});
    go("button_10103", GameNumber::GuessScoreVoteScene);
    expectInSight("pair", {"model001_like_icon", "model002_like_icon"});
    go("back_button", GameNumber::ActivityScene);

    // The scene is fetched anew, because the pointer from above belongs to the time before the
    // pair was opened.
    player.waitForScene<ActivityScene>()->showActivityView(Bosses);
    expectInSight("bosses", {"button_40089"});
    go("button_40089", GameNumber::Dialogue);
    // The length of the dialogue isn't fixed; twenty taps, 1.5 seconds apart, keep a stuck one
    // from running for ever.
    for (int taps = 0; taps < 20 && shown() == GameNumber::Dialogue; ++taps)
        player.wait(1.5), player.tap(Vec2{384, 600});
    ASSERT_TRUE(reaches(GameNumber::WorldBossScene));
    expectInSight("boss", {"challenge_btn", "theme_btn", "rank_btn", "next_page_btn"});
}

INSTANTIATE_TEST_SUITE_P(Shapes, TeamsOnScreens, testing::Values(engine::Size{768, 1664}, engine::Size{1024, 1363}));

} // namespace
