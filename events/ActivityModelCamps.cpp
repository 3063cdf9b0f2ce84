#include "config/tables/Events.h"
#include "config/tables/General.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"

using namespace engine;

void ActivityModel::initCampFightData(const Json* status)
{
    campScoreMap.clear();
    campContribution = campAwardStatus = 0;
    if (!status) return;
    campScoreMap = {{Bright, status->getInt("campbright")}, {Dark, status->getInt("campdark")}};
    campContribution = status->getInt("mycon");
    campAwardStatus = status->getInt("awardstatus");
}

int ActivityModel::getCampFightScore(int camp) const { return valueOr(campScoreMap, camp); }

int ActivityModel::getAllCampFightScore() const
{
    int sum = 0;
    for (const auto& [camp, score] : campScoreMap) sum += score;
    return sum;
}

bool ActivityModel::isCloseCampFight(const ActivityTemplate& event)
{
    return ActivityHelper::getActivityCD(event) < ParaConfigTemplate::get("34008").para * 3600;
}

bool ActivityModel::canClaimCampFightAward(const ActivityTemplate& event) const
{
    constexpr int IsClaimed = 1;
    if (campContribution == 0 || campAwardStatus == IsClaimed || !campScoreMap.contains(selectedCamp)) return false;
    // Both camps win when they are equal.
    const int own = campScoreMap.at(selectedCamp);
    return isCloseCampFight(event) &&
           std::ranges::all_of(campScoreMap, [own](const auto& camp) { return camp.second <= own; });
}
