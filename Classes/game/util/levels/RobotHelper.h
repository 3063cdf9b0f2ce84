#pragma once

class ClothesSet;
struct RobotTemplate;

// The robot friend that every player has. It grows with the player: the row of the table is that of the progress.
class RobotHelper {
public:
    // The last level played without a gap in the furthest chapter begun, as a task id; 0 for none. Among the normal
    // chapters (1), the advanced ones (2), those of the kind entered last (0) or all.
    static int getPlayerOpenMaxChapter(int chapterKind);
    static const RobotTemplate* getRobotConfigByPlayerChapter(int progress);
    static const RobotTemplate* getCurRobotConfig();
    // It goes on in the story and in the master chapters, each for itself: the row for those that this level belongs
    // to.
    static const RobotTemplate* getRobotConfigFor(int levelId);
    static ClothesSet getClothesSet(const RobotTemplate& robot);
    // Ten minutes ago, whenever one asks.
    static int getLastPlayed();

    // Nothing in the game calls this.
    static const RobotTemplate* getRobotConfigByRobotChapterId(int robotId);
};
