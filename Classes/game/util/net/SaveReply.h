#pragma once

#include "Classes/game/util/state/ActivityData.h"
#include "engine/data/Json.h"

#include <string>
#include <utility>
#include <vector>

// The save comes as one JSON object with some sixty members, and each topic of the game reads its own. A model that
// keeps something of the save has a reader here, or one of its own in the list of readAll().
//
// Readers find nothing wrong with a save: what is missing has its default, what is unknown is skipped.
namespace save {

// The four members that every save has must be there: NetworkDataHelper::parseSaveInHttpResponse sees to that.
void readAll(const engine::Json& save);

void readSummary(const engine::Json& save);
void readAccount(const engine::Json& save);
void readLevels(const engine::Json& save);
void readItems(const engine::Json& save);
void readProfile(const engine::Json& save);
void readOutfits(const engine::Json& save);
void readTasks(const engine::Json& save);
void readAchievements(const engine::Json& save);
void readGoals(const engine::Json& save);
void readFriends(const engine::Json& save);
void readContests(const engine::Json& save);
void readDraws(const engine::Json& save);
void readFreeDraws(const engine::Json& reply); // also of a reply that tells of nothing else
void readPasses(const engine::Json& save);
void readPurchases(const engine::Json& save);
void readEvents(const engine::Json& save);
FindTreasureActivityData& readNewTreasures(const engine::Json& reply); // of a refresh; a paid one brings luck
void readLookbook(const engine::Json& save);
void readTimedRewards(const engine::Json& save);

// --- for all readers ---

// The name of a member, as a number.
int idOf(const engine::Json& member);
// When a wait ends that a reply names in seconds. Call it while the reply is booked: the waits of one that had got lost
// began earlier.
int timeAfter(int seconds);
std::vector<int> integers(const engine::Json& list);
std::vector<FindTreasureActivityData::Treasure> treasures(const engine::Json& list);

// Members of an object named by numbers: the function gets each number and what stands there, in their order.
template <class Take>
void forEachId(const engine::Json& members, Take take)
{
    for (const engine::Json& member : members) take(idOf(member), member);
}

} // namespace save
