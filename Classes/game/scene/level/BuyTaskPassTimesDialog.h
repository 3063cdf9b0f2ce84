#pragma once

class PBase;

// Offers more rounds of a level for today, or says that there are no more. `activityId` is the event that the level
// belongs to, 0 for none. "EVENT_BUYTASKPASSTIMES" tells that they were bought.
void offerTaskPassTimes(PBase* scene, int levelId, int activityId = 0);
bool canBuyTaskPassTimes(int levelId, int activityId = 0);
