#include "Classes/game/scene/SceneTable.h"

#include "Classes/game/scene/Scenes.h"
#include "framework/bridge/QzUtils.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace {

using enum GameNumber;
using enum SceneRow::OnCover;
using enum SceneRow::CommandUse;

// One row for each number, in order.
// clang-format off
constinit SceneRow rows[] = {
    // number, name, function, use of the command, types needed, when covered, loads, preload

    {ChapterMap, "ChapterMap", createChapterMap, OnArrival, {1}, Stays, true, preloadChapterMap},

    {Dialogue, "Dialogue", createDialogue, ForBuilding, {2}, Stays, true, preloadDialogue},

    {DressStore, "Store", createDressStore, OnArrival, {}, Notes},

    {Room, "Room", createRoom, OnArrival, {4}, Notes},

    {Rating, "Rating", createRating, ForBuilding, {5}, Vanishes},

    {Cloakroom, "Cloakroom", createCloakroom, OnArrival, {}, Notes, true, preloadCloakroom},

    {ClosetDetail, "ClosetDetail", createClosetDetail, ForBuilding, {8}, Notes},

    {DesignStudio, "DesignStudio", createDesignStudio, OnArrival, {}, Notes, true, preloadDesignStudio},

    {Homepage, "Homepage", createHomepage},

    {QueenRoom, "QueenRoom"},

    {Lottery, "Lottery", createLottery, ForBuilding, {10}, Notes},

    {Achievement, "Achievement", createAchievement, OnArrival, {}, Notes},

    {FreeDressRoom, "", createFreeDressRoom, OnArrival, {}, Notes},

    {GameSettings, "Settings", createGameSettings, OnArrival, {}, Notes},

    {FriendScene, "FriendScene", createFriendScene, OnArrival, {}, Stays, true, preloadFriendScene},

    {OutfitPortal, "OutfitPortal", createOutfitPortal, ForBuilding, {}, Notes, true, preloadOutfitPortal},

    {OutfitDetail, "OutfitDetail", createOutfitDetail, ForBuilding, {15}, Notes},

    {ContestPortal, "ContestPortal", createContestPortal},

    {ContestList, "ContestList", createContestList},

    {ContestSummary, "ContestSummary", createContestSummary, OnArrival, {16, 22}, Notes},

    {ContestRoom, "ContestRoom", createContestRoom, OnArrival, {17}, Notes},

    {ContestVote, "ContestVote", createContestVote, ForBuilding, {16}},

    {ContestResult, "ContestResult", createContestResult, ForBuilding, {16}},

    {Opening, "Opening", createOpening, ForBuilding, {18}},

    {DyeingStudio, "DyeingStudio", createDyeingStudio, OnArrival, {}, Notes},

    {SyntheticDrawStudio, "SyntheticStudio", createSyntheticDrawStudio, OnArrival, {}, Notes},

    {IapStore, "IapStore", createIapStore, OnArrival, {}, Notes},

    {ContestRank, "", createContestRank, OnArrival},

    {FreeSpin, "", createFreeSpin},

    {LookBookHomePage, "", createLookBookHomePage, OnArrival, {}, Notes},

    {LookBookEdit, "", createLookBookEdit, OnArrival, {24}, Notes},

    {LookBookOther, "", createLookBookOther, OnArrival, {23}, Notes},

    {GreetingCardScene, "", createGreetingCardScene, OnArrival, {25}, Notes},

    {EventChapterScene, "", createEventChapterScene, OnArrival, {1}},

    {WorldBossScene, "", createWorldBossScene, OnArrival, {29}, Notes, true, preloadWorldBossScene},

    {ActivityScene, "", createActivityScene, OnArrival, {26}, Stays, false, preloadActivityScene},

    {ActivityListScene, "", createActivityListScene, OnArrival, {27}},

    {LBEventScene, "", createLBEventScene, OnArrival, {28}, Notes},

    {GuessScoreVoteScene, "", createGuessScoreVoteScene, OnArrival, {}, Stays, true, preloadGuessScoreVoteScene},

    {DesignGuideScene, "", createDesignGuideScene, OnArrival, {}, Notes, false, preloadDesignGuideScene},

    {RatingNewScene, "RatingNewScene", createRatingNewScene, ForBuilding, {6}, Vanishes},

    {UpgradeScene, "", createUpgradeScene, OnArrival, {}, Notes, false, preloadUpgradeScene},
};
// clang-format on

constexpr SceneRow none;

} // namespace

const SceneRow& sceneRow(GameNumber number)
{
    const auto* row = std::ranges::find(rows, number, &SceneRow::number);
    return row == std::end(rows) ? none : *row;
}

SceneRow exchangeSceneRow(const SceneRow& row)
{
    return std::exchange(*std::ranges::find(rows, row.number, &SceneRow::number), row);
}

std::string sceneName(GameNumber number)
{
    const SceneRow& row = sceneRow(number);
    if (*row.name) return row.name;
    return QzUtils::stringAddInt("P", static_cast<int>(number), 3);
}

GameNumber sceneNumber(const std::string& name)
{
    if (name.empty()) return None;
    const auto* row = std::ranges::find(rows, name, &SceneRow::name);
    return row == std::end(rows) ? GameNumber(std::atoi(name.c_str() + 1)) : row->number;
}
