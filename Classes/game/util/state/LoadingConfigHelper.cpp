/*
 * Draws the id of a loading entry at random from the rows that qualify, and looks up an entry's
 * info or summary field by id.
 */
#include "Classes/game/util/state/LoadingConfigHelper.h"

#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "config/tables/General.h"
#include "engine/core/Random.h"

int LoadingConfigHelper::randomLoadingConfigId()
{
    std::vector<int> candidates;
    for (const LoadingRandomTemplate& entry : LoadingRandomTemplate::all()) {
        // The condition is read for type 2 alone. Type 1 qualifies without one, and entries of
        // other types are never drawn.
        const bool isUnlocked = entry.RandomType == 2 && TaskConfigHelper::isCleared(leadingInt(entry.RandomCondition));
        if (entry.RandomType == 1 || isUnlocked) candidates.push_back(entry.id());
    }
    if (candidates.empty()) return 0;
    return candidates[engine::Random::between(0, static_cast<int>(candidates.size()) - 1)];
}

std::string LoadingConfigHelper::getRandomCfgTemplateInfoPath(int id)
{
    return LoadingRandomTemplate::get(id).infoFile;
}

std::string LoadingConfigHelper::getRandomCfgTemplateSummaryTextId(int id)
{
    return LoadingRandomTemplate::get(id).summaryFile;
}
