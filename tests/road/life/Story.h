#pragma once

#include "Classes/game/util/levels/Scorer.h"
#include "Classes/game/util/state/GameManager.h"
#include "tests/road/life/Life.h"

// Levels, and what they and the tasks of the days bring.
namespace story {

using Errand = Life::Errand;

// In the best clothes that she has. She reaches rank C at least.
inline Errand plays(int level)
{
    return {"/stageclear", {[level](Life& life) {
                if (!life.she.play(level)) return false;
                EXPECT_GE(GameManager::bestRank(level), ScoreRank::C) << level;
                return true;
            }}};
}
// A level that she has won well, five times more, without dressing: for its materials and tokens.
inline Errand repeats(int level)
{
    const auto goesThere = [level](Life& life) { return life.she.goToChapter(level / 100); };
    return {"/stagesweep", {goesThere, "level_button_00" + std::to_string(level % 100), "'Repeat x5'"}};
}

// By the list of chapters.
inline const Errand travels{"", {"address_button", "chapter_1"}};

inline const Errand doesTasks{"/getdtaskreward", {"task_button", "daily_task_tab_layer", "daily_click_collection_btn"}};
inline const Errand opensTheDaysBox{"/receivedailytaskpointreward",
                                    {"task_button", "daily_task_tab_layer", "point_reward_box_icon"}};
inline const Errand signsIn{"/dailysign", {"task_button", "sign_tab_layer", "sign_entry_layer_*/sign_entry_choose"}};
inline const Errand reachesAGoal{"/getboreward", {"daily_goal_button", "text_button_40007"}};
inline const Errand claimsAnAchievement{"/getachievereward", {"achievement_button", "click_collection_btn"}};
inline const Errand claimsALimitedTask{"/getlimittaskreward", {"limit_task_button", "claim_button"}};
inline const Errand takesATimedGift{"/gettimerewardgift", {"time_reward_button", "btn_claim"}};

// When she has been away for two weeks.
inline const Errand isWelcomedBack{"/getrecalltasksignreward",
                                   {"return_button", "checkin_gift_layer_1/checkin_gift_icon"}};
inline const Errand settlesInAgain{"/getrecalltaskreward", {"return_button", "task_detail_layer_2/button_40069"}};

} // namespace story
