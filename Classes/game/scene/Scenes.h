#pragma once

class PBase;
class SceneEnterCommand;

// The game's scenes: each function stands in its scene's source file and is named by a row of SceneTable.cpp.
// The command is of the type that the row asks for, or null where the row allows it.

PBase* createHomepage(SceneEnterCommand* command);
PBase* createDialogue(SceneEnterCommand* command);
PBase* createEventChapterScene(SceneEnterCommand* command);
PBase* createActivityScene(SceneEnterCommand* command);
PBase* createActivityListScene(SceneEnterCommand* command);
PBase* createWorldBossScene(SceneEnterCommand* command);
PBase* createGuessScoreVoteScene(SceneEnterCommand* command);
PBase* createGameSettings(SceneEnterCommand* command);
PBase* createOpening(SceneEnterCommand* command);
PBase* createDesignStudio(SceneEnterCommand* command);
PBase* createDesignGuideScene(SceneEnterCommand* command);
PBase* createDyeingStudio(SceneEnterCommand* command);
PBase* createSyntheticDrawStudio(SceneEnterCommand* command);
PBase* createUpgradeScene(SceneEnterCommand* command);
PBase* createChapterMap(SceneEnterCommand* command);
PBase* createLottery(SceneEnterCommand* command);
PBase* createFreeSpin(SceneEnterCommand* command);
PBase* createIapStore(SceneEnterCommand* command);
PBase* createAchievement(SceneEnterCommand* command);
PBase* createDressStore(SceneEnterCommand* command);
PBase* createOutfitPortal(SceneEnterCommand* command);
PBase* createOutfitDetail(SceneEnterCommand* command);
PBase* createFreeDressRoom(SceneEnterCommand* command);
PBase* createCloakroom(SceneEnterCommand* command);
PBase* createClosetDetail(SceneEnterCommand* command);
PBase* createRoom(SceneEnterCommand* command);
PBase* createRating(SceneEnterCommand* command);
PBase* createRatingNewScene(SceneEnterCommand* command);
PBase* createContestPortal(SceneEnterCommand* command);
PBase* createContestList(SceneEnterCommand* command);
PBase* createContestSummary(SceneEnterCommand* command);
PBase* createContestRoom(SceneEnterCommand* command);
PBase* createContestVote(SceneEnterCommand* command);
PBase* createContestResult(SceneEnterCommand* command);
PBase* createContestRank(SceneEnterCommand* command);
PBase* createFriendScene(SceneEnterCommand* command);
PBase* createLookBookHomePage(SceneEnterCommand* command);
PBase* createLookBookEdit(SceneEnterCommand* command);
PBase* createLookBookOther(SceneEnterCommand* command);
PBase* createLBEventScene(SceneEnterCommand* command);
PBase* createGreetingCardScene(SceneEnterCommand* command);

// Queue what those scenes need that come in behind the loading overlay.
void preloadFriendScene(SceneEnterCommand* command);
void preloadDialogue(SceneEnterCommand* command);
void preloadCloakroom(SceneEnterCommand* command);
void preloadOutfitPortal(SceneEnterCommand* command);
void preloadActivityScene(SceneEnterCommand* command);
void preloadWorldBossScene(SceneEnterCommand* command);
void preloadGuessScoreVoteScene(SceneEnterCommand* command);
void preloadDesignStudio(SceneEnterCommand* command);
void preloadDesignGuideScene(SceneEnterCommand* command);
void preloadUpgradeScene(SceneEnterCommand* command);
void preloadChapterMap(SceneEnterCommand* command);
