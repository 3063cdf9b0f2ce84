/*
 * Keeps the Friend records of one account in a list for each FriendType, and the uptime at which
 * the server's lists last came. A refresh asks the server, and its reply replaces the whole list,
 * stamps the time and then sends the events, so listeners read the new state. A search fills the
 * list Found in the same way, but gives each record the type that relationTo works out. The player
 * and the robot friend are not fetched: looking them up rewrites their one record from the current
 * game data. Replies reach the manager through instance() and not through a captured pointer.
 */
#include "Classes/game/friend/FriendManager.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/levels/RobotHelper.h"
#include "Classes/game/util/levels/TaskConfigHelper.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/DailyGoalTaskManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Levels.h"
#include "engine/core/Clock.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"

using engine::Json;

namespace {

constexpr int PlayerId = Friend::PlayerId, RobotId = Friend::RobotId;
// The robot's id is defined in two places, and lookups here go by this one. The build stops if
// they differ.
static_assert(RobotId == TaskConfigHelper::robotFriendId);
constexpr int DefaultBackground = 2000001;
constexpr int Fresh = 1800;            // seconds for which a list needn't be fetched again
constexpr int RequestLife = 3 * 86400; // after which a player may be asked once more

// Whole seconds of uptime. Cooldowns and list ages are differences of two such readings, so both
// ends must come from here and not from the server's time.
int uptime() { return static_cast<int>(engine::Clock::uptime()); }

// Gives an iterator, so that the caller can erase the record as well as read it; the end of the
// list means nobody.
auto find(FriendManager::Friends& friends, int id)
{
    return std::ranges::find_if(friends, [id](const Friend* player) { return player->id == id; });
}

Friend* friendOf(const Json& json, int id, FriendType type)
{
    Friend* player = Friend::create(id, type);
    player->collection = json.getInt("collects");
    player->level = json.getInt("level", 1);
    player->lastPlayed = bounded::time(json.getInt("last"));
    player->staminaCooldown = bounded::amount(json.getInt("scd"));
    // The server sends the seconds that are left, so the moment of arrival is kept beside them.
    // With 600 seconds booked at uptime 1000, staminaWait gives 350 at uptime 1250.
    player->staminaSystemTime = player->staminaCooldown > 0 ? uptime() : 0;
    player->nickname = json.getText("nick");
    player->socialNickname = TextHelper::inOneLine(json.getText("fbname"));
    player->frameId = json.getInt("frame_id");
    player->playerType = json.getInt("ptype");
    const Json& image = json.get("image");
    NetworkDataHelper::parseClothesSet(image, player->clothes);
    player->greeting = TextHelper::inOneLine(image.getText("greeting"));
    player->background = image.getInt("bg", DefaultBackground);
    return player;
}

} // namespace

// --- one friend ---

bool Friend::init(int playerId, FriendType list)
{
    id = playerId;
    type = list;
    return true;
}

Friend::Status Friend::getFriendStatus() const
{
    switch (type) {
    case FriendType::Player:
    case FriendType::Game:
    case FriendType::Social:
    case FriendType::Robot:
        return IsFriend;
    case FriendType::Asked:
        return IsAsked;
    case FriendType::Asking:
        return IsAsking;
    // Recommended, Found and Stranger end here too, which is why search results need their type
    // set one by one.
    default:
        return IsStranger;
    }
}

std::optional<int> Friend::staminaWait() const
{
    // A wait of 0 is still a wait: 600 seconds from uptime 1000 give 0 at 1600 and nothing from
    // 1601 on. Without a cooldown the start time doesn't matter.
    const int left = staminaCooldown - (uptime() - staminaSystemTime);
    return staminaCooldown > 0 && left >= 0 ? std::optional(left) : std::nullopt;
}

// --- lists ---

void FriendManager::addFriend(Friend* player, FriendType type) { lists_[type].push_back(player); }

Friend* FriendManager::addFriend(int id, FriendType type)
{
    Friends& friends = lists_[type];
    const auto known = find(friends, id);
    // A new record has only its id and type; the rest is up to the caller. An id that is known
    // keeps its record, so the list gets no duplicates.
    Friend* player = known == friends.end() ? friends.emplace_back(Friend::create(id, type)) : *known;
    // Server time, because relationTo compares it with server time to see whether the request has
    // run out.
    if (type == FriendType::Asked) player->requestTime = ScheduleManager::getServerTime();
    return player;
}

Friend* FriendManager::acceptFriend(int id)
{
    Friends& asking = lists_[FriendType::Asking];
    const auto found = find(asking, id);
    // Looked up before anything moves. Somebody who isn't asking but is a game friend already is
    // returned as such; null means neither.
    Friend* known = getFriendById(id, FriendType::Game);
    if (found == asking.end()) return known;
    // Erasing drops the list's hold on the record, so this reference keeps it alive until the
    // other list has it.
    const engine::Ref<Friend> player = *found;
    asking.erase(found);
    // The request is gone, but a second record for the same friend must not be added.
    if (known) return known;
    player->type = FriendType::Game;
    addFriend(player, FriendType::Game);
    return player;
}

bool FriendManager::removeFriendById(int id)
{
    // Stops at the first list that had the player, so one call removes at most one record, even if
    // other lists hold the same id.
    return std::ranges::any_of(lists_, [&](const auto& list) { return removeFriendById(id, list.first); });
}

bool FriendManager::removeFriendById(int id, FriendType type)
{
    // These two ids live in their own lists, whatever type was asked for.
    if (id == PlayerId) type = FriendType::Player;
    if (id == RobotId) type = FriendType::Robot;
    Friends& friends = lists_[type];
    const auto player = find(friends, id);
    if (player == friends.end()) return false;
    friends.erase(player);
    return true;
}

// --- who is who ---

Friend* FriendManager::getFriendById(int id)
{
    // The two fixed ids are answered before the lists are searched. The overload with a type sends
    // them back here, so neither may fall through to the loop.
    if (id == PlayerId) return getPlayer();
    if (id == RobotId) return getRobotFriend();
    for (const auto& list : lists_)
        if (Friend* player = getFriendById(id, list.first)) return player;
    return nullptr;
}

Friend* FriendManager::getFriendById(int id, FriendType type)
{
    if (id == PlayerId || id == RobotId) return getFriendById(id);
    Friends& friends = lists_[type];
    const auto player = find(friends, id);
    // The list holds the record. A refresh puts new records in its place, so look the id up again
    // after a reply instead of keeping the pointer.
    return player == friends.end() ? nullptr : player->get();
}

Friend* FriendManager::getFriendByIdInGameAndFaceList(int id)
{
    Friend* player = getFriendById(id, FriendType::Game);
    return player ? player : getFriendById(id, FriendType::Social);
}

FriendType FriendManager::relationTo(int id)
{
    // Friendship outranks a request that is still noted. The player's own id and the robot's come
    // out as Game as well, since they are found under any type.
    if (getFriendById(id, FriendType::Game)) return FriendType::Game;
    const Friend* asked = getFriendById(id, FriendType::Asked);
    // A request made at 1000000 counts until 1259199; from 1259200 on the player is a stranger
    // again.
    if (asked && ScheduleManager::getServerTime() - asked->requestTime < RequestLife) return FriendType::Asked;
    // This question changes the list Asked, so don't call it while walking that list.
    removeFriendById(id, FriendType::Asked);
    return FriendType::Stranger;
}

std::string FriendManager::getFriendViewName(int id)
{
    if (id == PlayerId || id == RobotId) return getFriendById(id)->nickname;
    if (const Friend* player = getFriendById(id, FriendType::Social)) return player->socialNickname;
    const Friend* player = getFriendById(id, FriendType::Game);
    return player ? player->nickname : "";
}

Friend* FriendManager::getPlayer()
{
    const PlayerData& data = GameManager::getInstance()->playerData;
    ItemDataManager& items = *ItemDataManager::getInstance();
    // Gives the same record each time, so pointers to it stay good and show the values written
    // below.
    Friend* player = addFriend(PlayerId, FriendType::Player);
    player->collection = static_cast<int>(items.getActivateDress().size());
    player->level = owned(ItemId::PlayerLevel);
    player->nickname = data.name;
    player->socialNickname = data.fbName;
    player->clothes = data.getClothesSet();
    player->greeting = data.greeting;
    player->background = data.imageBgId;
    player->frameId = data.frameId;
    return player;
}

Friend* FriendManager::getRobotFriend()
{
    Friend* robot = addFriend(RobotId, FriendType::Robot);
    constexpr int storyChapters = 1;
    const RobotTemplate* row =
        RobotHelper::getRobotConfigByPlayerChapter(RobotHelper::getPlayerOpenMaxChapter(storyChapters));
    // Without a row the robot keeps what an earlier call wrote, or the defaults of a new record.
    if (!row) return robot;
    robot->collection = row->collection;
    robot->level = row->robotLevel;
    robot->lastPlayed = RobotHelper::getLastPlayed();
    robot->nickname = row->robotName;
    robot->greeting = row->greetings;
    robot->background = row->backgroundId;
    // The robot's cooldown is kept in GameManager, where startWaits books it, and copied here on
    // each lookup. A value written only to the record would be lost.
    robot->staminaCooldown = GameManager::getInstance()->robotStaminaCd;
    robot->staminaSystemTime = GameManager::getInstance()->robotStaminaCdTime;
    robot->clothes = RobotHelper::getClothesSet(*row);
    return robot;
}

// --- the server's lists ---

void FriendManager::refreshFriendList(FriendType type, bool force, Callback done, bool isAuto)
{
    const bool isServers = type == FriendType::Game || type == FriendType::Social || type == FriendType::Asking ||
                           type == FriendType::Recommended;
    if (!isServers) return;
    const auto last = refreshTimes_.find(type);
    // A list that came at uptime 5000 is spared until 6799 and fetched again from 6800.
    const bool isFresh = !force && last != refreshTimes_.end() && uptime() - last->second < Fresh;
    // This holds even for a forced refresh: without a name in the social network there is nothing
    // to ask for.
    const bool isKnownToBeEmpty = type == FriendType::Social && GameManager::getInstance()->playerData.fbName.empty();
    if (isFresh || isKnownToBeEmpty) {
        // The callback runs before this method returns, unlike after a real request, so callers
        // must be ready for both.
        if (done) done(ReplyCode::Success);
        return;
    }

    ReplyCallback reply = [type, done = std::move(done)](int code, const Json* data) {
        if (code == ReplyCode::Success)
            instance()->onRefreshFriendListCallback(*data, type);
        else
            instance()->refreshTimes_.erase(type); // still due
        // Comes after the booking, so the callback already sees the new list.
        if (done) done(code);
    };
    if (type == FriendType::Asking)
        NetworkDataHelper::getRequestFriendList(std::move(reply), isAuto);
    else if (type == FriendType::Recommended)
        NetworkDataHelper::getRecommendedFriendList(std::move(reply), isAuto);
    else
        NetworkDataHelper::getFriendList(static_cast<int>(type), std::move(reply), isAuto);
}

void FriendManager::onRefreshFriendListCallback(const Json& data, FriendType type)
{
    lists_[type] = parseFriendList(data, type);
    refreshTimes_[type] = uptime();
    if (type == FriendType::Game) {
        // Whoever has become a friend is no longer waiting to answer, so the noted request goes.
        for (const Friend* player : lists_[type]) removeFriendById(player->id, FriendType::Asked);
        // The goal task comes after the count is stored, and both come before the events below.
        GameManager::getInstance()->summaryData.friendCount = static_cast<int>(lists_[type].size());
        DailyGoalTaskManager::getInstance()->followFriendCount();
    }
    if (type == FriendType::Asking) engine::Events::get().dispatch("99ReqFriendUpdate");
    if (type == FriendType::Game) engine::Events::get().dispatch("99FriendUpdate");
}

int FriendManager::fetchTime(FriendType type) const
{
    const auto last = refreshTimes_.find(type);
    // Turns an uptime into server time by the list's age: fetched at uptime 200, now 500, with
    // server time 100000, it gives 99700.
    return last == refreshTimes_.end() ? 0 : ScheduleManager::getServerTime() - (uptime() - last->second);
}

void FriendManager::resetRefreshTimes()
{
    // Only the times go; the lists stay readable until new ones arrive. Recommended keeps its
    // time.
    for (const FriendType type : {FriendType::Game, FriendType::Social, FriendType::Asking}) refreshTimes_.erase(type);
}

FriendManager::Friends FriendManager::parseFriendList(const Json& data, FriendType type)
{
    Friends friends;
    // Replies come in two shapes: members named by the player's id, or an array whose entries
    // carry it as "code". Whichever is there is read, in the order of the reply.
    for (const Json& player : data.get("flist")) friends.push_back(friendOf(player, leadingInt(player.name()), type));
    for (const Json& player : data.get("farray")) friends.push_back(friendOf(player, player.getInt("code"), type));
    return friends;
}

void FriendManager::reqSearchFriend(const std::string& name, Callback done)
{
    NetworkDataHelper::searchUser(name, takeFound(std::move(done)));
}

void FriendManager::reqSearchFriendById(int id, Callback done)
{
    NetworkDataHelper::searchUserById(id, takeFound(std::move(done)));
}

ReplyCallback FriendManager::takeFound(Callback done)
{
    return [done = std::move(done)](int code, const Json* data) {
        // A failed search leaves the previous result in Found.
        if (code == ReplyCode::Success) instance()->onSearchFriendCallBack(*data);
        if (done) done(code);
    };
}

void FriendManager::onSearchFriendCallBack(const Json& data)
{
    Friends& found = lists_[FriendType::Found];
    found = parseFriendList(data, FriendType::Stranger);
    // The type given while parsing is only a start. Each record gets its real relation here, from
    // which getFriendStatus tells what can be done with the player.
    for (Friend* player : found) player->type = relationTo(player->id);
}
