// How far friends have come, and by which name they are shown.

#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/levels/RobotHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/net/StoredAccounts.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Levels.h"
#include "engine/core/Events.h"
#include "engine/core/Lookup.h"
#include "engine/data/Json.h"

using namespace engine;

namespace {

constexpr int RefreshPeriod = 300;

// The stored login type alone isn't enough: the account lookup must also return 0. The id and info
// that it fills in are not used here.
bool isSocialLogin()
{
    std::string id, info;
    return storedLoginType() == SocialLogin &&
           DataManager::getInstance()->getFormalUserAccountInfo(SocialAccount, id, info) == 0;
}

// Picks the social name if this player is logged in socially and the other is a friend there,
// otherwise the nick. If the picked name is empty, the other one steps in: an empty nick with the
// social name "Bea" gives "Bea". The result is empty if both are.
std::string viewName(const std::string& nick, const std::string& socialName, int playerId)
{
    const bool showsSocial = isSocialLogin() && GameQuestions::get().isSocialFriend(playerId);
    const std::string& name = showsSocial ? socialName : nick;
    if (!name.empty()) return name;
    return socialName.empty() ? nick : socialName;
}

// The one that players come to after this level, across chapters; 0 for none.
int levelAfter(int levelId)
{
    // Level ids are chapter * 100 + place. For 203 the chapter is 2 and the next id 204; if the
    // side levels of chapter 2 begin at place 4, the main line ends here and 301 follows, provided
    // that chapter 3 exists.
    const int chapter = levelId / 100, next = levelId + 1;
    const bool endsMainLine = next == chapter * 100 + ChapterConfigHelper::getChapterFirstSideLevel(chapter);
    if (!endsMainLine && LevelSuggestionTemplate::find(next)) return next;
    if (ChapterTemplate::find(chapter + 1)) return (chapter + 1) * 100 + 1;
    constexpr int firstAdvancedLevel = 10101;
    // Past the last ordinary chapter the way leads on to 10101, which is in chapter 101. Chapters
    // above 99 have no such continuation, so the last of them gives 0.
    return chapter <= 99 ? firstAdvancedLevel : 0;
}

// Puts the robot into the same form as friends from the server, with its id as text, so that lists
// can mix both. The frame stays at 0.
FriendLevelData robotFriend(const RobotTemplate& robot)
{
    return {.playerId = std::to_string(TaskConfigHelper::robotFriendId),
            .nick = robot.robotName,
            .fbName = {},
            .level = robot.robotLevel,
            .score = robot.robotScore};
}

} // namespace

std::string FriendLevelData::getViewName() const { return viewName(nick, fbName, leadingInt(playerId)); }
std::string RankEntity::getViewName() const { return viewName(nick, fbName, playerCode); }

std::vector<FriendLevelData> GameManager::getFriendLevelData(int levelId) const
{
    return valueOr(friendLevelData, levelId);
}

void GameManager::setFriendLevelDataMap(int levelId, std::vector<FriendLevelData> friends)
{
    friendLevelData[levelId] = std::move(friends);
}

void GameManager::clearFriendLevelData()
{
    friendLevelData.clear();
    // Forgetting the chapters matters as much as forgetting the lists:
    // scheduleFriendLevelDataUpdate returns early for a chapter that is still in this set.
    friendLevelChapters_.clear();
    maxMainTask = maxOtherTask = 0;
}

void GameManager::scheduleFriendLevelDataUpdate(int chapter)
{
    // Inserting fails for a chapter that is already in the set, so repeated calls neither ask
    // again nor add a second timer.
    if (!friendLevelChapters_.insert(chapter).second) return;
    const auto ask = [chapter] { getInstance()->reqFriendLevelData(chapter); };
    // A failed request is no reason to stop: the next one may get through.
    ScheduleManager::getInstance()->addCustomDelayTimeEvent(RefreshPeriod, ask, true);
    ask();
}

void GameManager::reqFriendLevelData(int chapter)
{
    NetworkDataHelper::getFriendStageClearInfo(chapter, [chapter](int code, const engine::Json* data) {
        // A failure keeps the old lists and sends no event. A success without "fstages" keeps them
        // too, but still sends it.
        if (code != ReplyCode::Success) return;
        const engine::Json* levels = data ? data->find("fstages") : nullptr;
        if (levels) getInstance()->readFriendLevels(*levels);
        engine::Events::get().dispatch("99FriendLevelDataUpdate" + std::to_string(chapter));
    });
}

void GameManager::readFriendLevels(const engine::Json& levels)
{
    // The reply is nested: the outer names are level ids, the inner ones player ids. A level in
    // the reply has its whole list replaced; levels that it doesn't mention keep theirs.
    for (const engine::Json& level : levels) {
        std::vector<FriendLevelData> friends;
        for (const engine::Json& player : level)
            friends.push_back({.playerId = std::string(player.name()),
                               .nick = player.getText("nick"),
                               .fbName = TextHelper::inOneLine(player.getText("fbname")),
                               .level = player.getInt("level", 1),
                               .score = player.getInt("score"),
                               .frameId = player.getInt("frame_id")});
        setFriendLevelDataMap(leadingInt(level.name()), std::move(friends));
    }
}

void GameManager::clearAndRepetReqFriendLevelData()
{
    // The chapters must be collected before the map is cleared, since its keys are where they come
    // from. Levels 301 and 305 both give chapter 3, and the set makes that one request.
    std::set<int> chapters;
    for (const auto& [level, friends] : friendLevelData) chapters.insert(level / 100);
    friendLevelData.clear();
    for (const int chapter : chapters) reqFriendLevelData(chapter);
}

std::vector<FriendLevelData> GameManager::getMaxLevelFriendByChapter(int levelId) const
{
    std::vector<FriendLevelData> friends = getFriendLevelData(levelId);
    if (!friends.empty()) {
        const int next = levelAfter(levelId);
        if (next == 0) return friends;
        const std::vector<FriendLevelData> ahead = getFriendLevelData(next);
        // Whoever is also listed for the next level has gone further and drops out, as do players
        // who are no longer friends. If 203 lists A and B and 204 lists B, only A can stay.
        std::erase_if(friends, [&](const FriendLevelData& player) {
            return std::ranges::find(ahead, player.playerId, &FriendLevelData::playerId) != ahead.end() ||
                   !GameQuestions::get().isFriend(leadingInt(player.playerId));
        });
    }
    // The configuration found for a level may belong to another one, so its id is compared too.
    // That shows the robot at a single level, even where no friend is listed.
    const RobotTemplate* robot = robotFriendAdded ? RobotHelper::getRobotConfigFor(levelId) : nullptr;
    if (robot && robot->robotId == levelId) friends.push_back(robotFriend(*robot));
    return friends;
}
