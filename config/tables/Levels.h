#pragma once

#include "config/ConfigColumns.h"

// A chapter of the map, by chapter number. Its levels 1 to `FirstSubline` - 1 are the main line, then come `SublineNum`
// side levels. Those open once the level `sublineStart` is cleared and `sublinePara` levels have rank S. The targets
// are its goals, which open the next chapter: "starcollect", "clothnum" or "suitcollect". `access` 0 hides it.
CONFIG_TABLE(ChapterTemplate, string(Key), string(shortname), string(name), string(scenepath), string(targetType),
             int(targetPara), string(targetext), int(sublineStart), int(sublinePara), int(FirstSubline),
             int(SublineNum), string(bgmkey), int(access), string(targetType2), int(targetPara2), int(activityId),
             run(int, dropId, 10), run(int, weight, 10))

// A level, by task id. `type` 1 is only a story, 2 only a dressing room, anything else both.
CONFIG_TABLE(LevelInfoTemplate, string(Key), string(name), int(type), string(preLevel), string(description),
             string(preludeBGM), string(finaleBGM))

// How a level is scored, by task id: parameters ("A1" to "E2"), tags and the lowest score for each rank; also what
// stamina it costs and how often it can be played a day.
CONFIG_TABLE(LevelScoreTemplate, string(Key), string(name), string(mainpara1), float(mainrate1), string(mainpara2),
             float(mainrate2), run(string, subpara, 3), run(string, tag, 5), run(float, tagrate, 5), int(accessNum),
             int(Sscore), int(Ascore), int(Bscore), int(Cscore), int(energyConsume), int(limitTimes), string(hint))

// A requirement on the outfit of the level `CompetitionId`: `num` items must have all of this. Empty texts ask for
// nothing. `part` is a dress type, or from 200 on a group of LevelTagTemplate; so can a colour be, as a number.
CONFIG_TABLE(LevelConditionTemplate, string(Key), int(CompetitionId), string(limitInfo), int(num), int(part),
             string(para1), string(para2), run(string, tag, 3), string(Material1), string(Material2), string(type1),
             string(type2), string(color1), string(color2))

// Which parts can be changed in a level, by task id. `LimitType` 1 locks those listed, 2 all others. A part is a dress
// type, or from 200 on a group of LevelTagTemplate. The dresses are lent to the player.
CONFIG_TABLE(LevelLimitTemplate, string(Key), int(LimitType), run(int, part, 10), run(int, dress, 5))

// What a level gives, by task id: gold by rank, three items and two packages by chance (in 1/10000) from a rank on, and
// something for the first clear. The third item is there from the config time `StartTime` for `OpenTime` hours.
CONFIG_TABLE(LevelRewardTemplate, string(Key), int(Sgold), int(Agold), int(Bgold), int(Cgold), int(Fgold),
             string(Item1id), int(Item1drop), string(Item1rate), string(Item2id), int(Item2drop), string(Item2rate),
             string(Item3id), int(Item3drop), string(Item3rate), int(StartTime), int(OpenTime), int(Package1id),
             int(Package1drop), string(Package1rate), int(Package2id), int(Package2drop), string(Package2rate),
             string(Onetime1id), int(Onetime1amounts), string(Onetime2id), int(Onetime2amounts), string(Onetime2rate),
             int(expReward))

// Dresses suggested for a level and the package that it may offer, by task id.
CONFIG_TABLE(LevelSuggestionTemplate, string(Key), int(package), int(times), string(rankType), run(int, dress, 5))

// A group of items, by group id up to 999: item types with `typeId` 1, colour tags with 2.
CONFIG_TABLE(LevelTagTemplate, string(Key), string(type), int(typeId), run(string, tag, 20))

// A comment after a level. `type` is the rank in small letters, or "f_" and the reason for a failure.
CONFIG_TABLE(LevelCommentTemplate, string(Key), string(ExpressionFile), string(type), string(comment))

// Where treasures can lie on the map of a chapter, by chapter number.
CONFIG_TABLE(MapDropTemplate, string(Key), int(Point1x), int(Point1y), int(Point2x), int(Point2y), int(Point3x),
             int(Point3y), int(Point4x), int(Point4y), int(Point5x), int(Point5y), int(Point6x), int(Point6y),
             int(Point7x), int(Point7y), int(Point8x), int(Point8y), int(Point9x), int(Point9y), int(Point10x),
             int(Point10y))

// A player level: the experience from it to the next, and what that adds to the maximum stamina.
CONFIG_TABLE(ExplvTemplate, string(Key), int(exp), int(energyBonus))

// The level (task id) that unlocks a feature, by function code.
CONFIG_TABLE(FunctionTemplate, string(Key), int(level))

// The robot friend at one stage of play, by the task id reached. It is ranked in levels up to `robotId`.
CONFIG_TABLE(RobotTemplate, string(Key), int(robotId), int(robotScore), int(robotLevel), string(robotName),
             int(collection), string(greetings), run(int, dress, 10), int(backgroundId))
