#pragma once

#include "config/ConfigColumns.h"

// A contest, by contest id. It begins at the config time `date`, takes entries for `openTime` hours and then votes for
// `voteTime` hours.
CONFIG_TABLE_IN_FILE(CompetitionTemplate, "CompetitionAndroidTemplate", string(Key), string(name), string(situation),
                     string(voteIntro), int(date), int(openTime), int(voteTime), string(bannerX), string(bannerY),
                     string(background), int(ticket), float(initialScore), string(bonusType), float(bonusScore),
                     int(bonusPara), float(unworeScore), int(enterRewardId), int(enterRewardNum), int(enterRewardId2),
                     int(enterRewardNum2), int(rewardIdL1), int(rewardNumL1), int(rewardIdL2), int(rewardNumL2),
                     int(rewardIdM1), int(rewardNumM1), int(rewardIdM2), int(rewardNumM2), int(rewardIdH1),
                     int(rewardNumH1), int(rewardIdH2), int(rewardNumH2), int(aiLevel), string(force), string(soundkey),
                     int(reconmmend))

// A requirement on the outfits of the contest `CompetitionId`; columns as in LevelConditionTemplate.
CONFIG_TABLE_IN_FILE(CompetitionLimitTemplate, "CompetitionLimitAndroidTemplate", string(Key), int(CompetitionId),
                     string(limitInfo), int(num), int(part), string(para), string(tag), string(type), string(color),
                     string(Material), string(Event))

// A reward for a number of votes in contests. `rewardType` 1 comes every day.
CONFIG_TABLE(VoteRewardTemplate, string(Key), int(vipLevel), int(voteNum), int(rewardId), int(rewardNum),
             int(rewardType))
