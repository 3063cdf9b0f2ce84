#pragma once

#include "config/ConfigColumns.h"

// A timed event, by event id. `OpenType` 1 opens it at the config time `StartTime` for `OpenTime` hours, 2 for as long
// after the level `StartTime` is cleared; 0 hours never end. `ActivityType` tells how it is played and what `Para`
// means.
CONFIG_TABLE(ActivityTemplate, string(Key), string(Name), string(info1), string(info2), int(ActivityType), string(Para),
             int(TokenType), string(ScoreIcon), string(Icon), bool(Type), string(Model), int(DisplayType),
             int(OpenType), int(StartTime), int(OpenTime), int(arrange), int(Platform), run(int, ItemId, 17),
             run(int, ItemNum, 17), run(int, TokenNum, 17), string(txt), string(banner), bool(Comeback))

// A reward or exchange good of an event, ordered by key as a number.
CONFIG_TABLE(ActivityAwardTemplate, string(Key), int(activityId), int(itemId), int(itemNum), int(tokenId),
             int(tokenNum))

// A chapter of a story event, by chapter number from 1000 on. The backgrounds are room background items.
CONFIG_TABLE(ActivityChapterTemplate, string(Key), string(shortname), string(name), int(activityId),
             string(chapterpath), string(scenepath), string(chapterbgm), int(levelcount), run(string, levelbg, 12),
             run(string, levelbgm, 12), int(StartTime))

// A fixed place in the event list and the events that can take it.
CONFIG_TABLE(ActivityMenuTemplate, string(Key), run(int, eventID, 9))

// A task of the 3 x 3 grid event. `Para1` is the task type, `Para2` its parameter, `Para3` what it takes.
CONFIG_TABLE(ActivityTaskTemplate, string(Key), run(string, Para, 3), string(Title), string(DescriptionS),
             string(DescriptionL), int(Index), int(ActivityId))

// How the entrances to the events look from the config time `startTime` for `openTime` hours. The row "1" is the look
// for the rest of the year.
CONFIG_TABLE(ActivityViewTemplate, string(Key), int(startTime), int(openTime), string(jsonFile), string(activityIcon),
             string(contestIcon))

// A world boss. Bands of ranks end at `RankScore` percent, the best band last, and give a BossRewardTemplate each.
CONFIG_TABLE(BossTemplate, string(Key), string(Headicon), string(Name), string(Model), string(Background), string(HP),
             string(Theme), run(int, RankScore, 3), run(int, Rank, 3), string(Rank), string(Hurt))

// A reward of the world boss.
CONFIG_TABLE(BossRewardTemplate, string(Key), run(int, ItemId, 5), run(int, ItemNum, 5))

// A stage of the makeover event.
CONFIG_TABLE(ChangeTemplate, string(Key), string(Headicon), string(Description), run(string, style, 3),
             string(Material1), string(Material2), run(string, color, 3), string(Tips))

// A good of the camp exchange event, by item id. `Discount` is a percentage taken off.
CONFIG_TABLE(ExchangeTemplate, string(Key), int(TokenNum), int(Discount), int(Camp), bool(Type), string(Model),
             int(number), int(activityId))

// An order of the limited order event. `Time` is in minutes.
CONFIG_TABLE(LimitOrderTemplate, string(Key), string(Name), int(Star), int(Time), int(Type), int(ItemID1),
             int(ItemNum1), int(ItemID2), int(ItemNum2), run(string, Cloth, 3), int(Cloth1Star), int(Cloth1Num),
             int(Cloth2Star), int(Cloth2Num), int(Cloth3Star), int(Cloth3Num), int(RewardID1), int(RewardNum1),
             int(RewardID2), int(RewardNum2), int(FreeWeight), int(PaidWeight), int(EventID), string(detail))

// A tier of a statistic in the anniversary review.
CONFIG_TABLE(MemoryActivity, string(Key), string(Type), string(Para1), string(Para2), run(string, Achieved, 3),
             int(RewardId), int(RewardNum))

// The reward for a rank or a band of ranks. The key's hundred tells the ranking.
CONFIG_TABLE(RankRewardTemplate, string(Key), string(RankStr), string(TypeReward), run(int, RewardItem, 3),
             run(int, RewardCount, 3))

// A sponsorship tier of a lookbook event and the rewards for its first five ranks.
CONFIG_TABLE(SponsorTemplate, string(Key), string(Icon), int(TokenType1), int(TokenNum1), run(int, rewardId, 5),
             run(int, rewardNum, 5), int(fenshu), run(int, participation, 3))
