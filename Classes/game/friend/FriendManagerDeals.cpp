/*
 * Works out which players something can be done to, and carries out those deals with the server.
 * Each action passes a `book` function to exchange, which puts up the cover and makes the reply
 * handlers for the request. When the reply comes, `book` first brings the lists, cooldowns and
 * tasks up to date and returns an Answer for the caller, or tells the player of the failure and
 * returns nothing. The functions reach the manager through instance() and hold no screen, so a
 * reply is booked wherever the player has gone.
 */
#include "Classes/game/friend/FriendManager.h"

#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/net/Attempts.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ConfigTable.h"
#include "engine/core/Clock.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"

using namespace engine;

namespace {

using Answer = FriendManager::Answer;
using Ids = FriendManager::Ids;

Ids numbersIn(const Json* reply, const char* member)
{
    Ids numbers;
    // No reply counts as an empty list, so callers needn't check first.
    if (reply)
        for (const Json& number : reply->get(member)) numbers.push_back(number.asInt());
    return numbers;
}

// Requests run out, and are taken back.
bool isAnyRequestGone(const Json* reply)
{
    // Full lists and existing friendships leave the request valid; any other reason means that it
    // is gone. So {1, 4} gives false and {1, 7} gives true.
    return std::ranges::any_of(numbersIn(reply, "id_fail"), [](int reason) {
        return reason != Answer::OwnListFull && reason != Answer::OthersListFull && reason != Answer::FriendsAlready;
    });
}

// Returns "no answer", so that a `book` function can tell the failure and refuse in one statement.
std::nullopt_t tellFailure(const char* text, GameErrorCode error, int status)
{
    Events::get().dispatch("EVENT_SHOW_ERROR_TIPS", ErrorTip{TextHelper::translateEntryById(text), error, status});
    return std::nullopt;
}

// Why nobody could be asked, or accepted. Her own full list comes before all other reasons.
std::nullopt_t tellWhyNot(GameErrorCode error, int code, const Json* reply)
{
    // Only code 1 is looked into further, since it may cover several reasons. {2, 1} stays 1, her
    // own list; {2, 2} becomes 2, the others' lists; without any reasons it stays 1.
    int reason = code;
    if (const Ids reasons = numbersIn(reply, "id_fail"); code == Answer::OwnListFull && !reasons.empty())
        reason = std::ranges::count(reasons, code) > 0 ? code : reasons.back();
    if (reason == Answer::OwnListFull) return tellFailure("1659", error, reason);
    if (reason == Answer::OthersListFull) return tellFailure("1660", error, reason);
    // For a friend request the tip carries the reason found above; for other errors it carries the
    // server's code.
    return tellFailure(texts::DidNotWork, error, error == GameErrorCode::FriendRequest ? reason : code);
}

// The cover is up until the reply comes. `book` gives none for a refusal.
ReplyCallback exchange(FriendManager::Answered done, std::function<std::optional<Answer>(int, const Json*)> book)
{
    // Booking comes first, so `done` finds the lists up to date. It isn't called when `book` gave
    // no answer.
    const auto settle = [done = std::move(done), book = std::move(book)](int code, const Json* reply) {
        if (const std::optional<Answer> answer = book(code, reply); answer && done) done(*answer);
    };
    // Runs while the arguments of the request are put together, thus before it is sent. Calling
    // exchange without sending a request would leave the cover up.
    Events::get().dispatch("EVENT_SHOW_COVERLAYER");
    const auto onReply = [settle](int code, const Json* reply) {
        // Lifted before the code is looked at, so a failure can't leave the screen covered.
        Events::get().dispatch("EVENT_HIDE_COVERLAYER");
        settle(code, reply);
    };
    // The second handler books a reply as a success without touching the cover. Both run the same
    // settle.
    return {onReply, {.book = [settle](const Json& reply) { settle(ReplyCode::Success, &reply); }}};
}

} // namespace

// --- whom ---

int FriendManager::roomForFriends()
{
    const GameManager& game = *GameManager::getInstance();
    // With a limit of 50, 48 friends and the robot added, 1 is left. The size is made an int
    // first, as an unsigned difference would wrap instead of going below zero.
    return std::max(0, game.friendLimit - static_cast<int>(lists_[FriendType::Game].size()) - game.robotFriendAdded);
}

Ids FriendManager::getCanSendStaminaFriends(FriendType type)
{
    Ids ids;
    for (const Friend* player : lists_[type])
        if (!player->staminaWait()) ids.push_back(player->id);
    // The robot's record exists even before she is added, so the flag decides. She comes last,
    // whichever list was asked for.
    if (GameManager::getInstance()->robotFriendAdded && !getRobotFriend()->staminaWait())
        ids.push_back(Friend::RobotId);
    return ids;
}

Ids FriendManager::getCanAddFriends()
{
    Ids ids;
    // Inserting at the front turns the order round: of 5, 6 and 7, with 6 already asked, 7 and 5
    // remain.
    for (const Friend* player : lists_[FriendType::Recommended])
        if (relationTo(player->id) == FriendType::Stranger) ids.insert(ids.begin(), player->id);
    // The minimum makes sure that this only shortens. A larger size would fill up with zeros, and
    // 0 is the player's own id.
    ids.resize(std::min<std::size_t>(ids.size(), roomForFriends()));
    return ids;
}

Ids FriendManager::getCanAcceptFriends()
{
    Ids ids;
    for (const Friend* player : lists_[FriendType::Asking]) ids.insert(ids.begin(), player->id);
    // Those who ask aren't checked against other lists; only the room limits them.
    ids.resize(std::min<std::size_t>(ids.size(), roomForFriends()));
    return ids;
}

// --- friendships ---

void FriendManager::askPlayers(const Ids& ids, Answered done)
{
    const auto book = [](int code, const Json* reply) -> std::optional<Answer> {
        if (code == ReplyCode::Success)
            Events::get().dispatch("EVENT_SHOW_TEXTTIPS", TextHelper::translateEntryById("1662"));
        else if (code == Answer::AskedAlready)
            tellFailure("1661", GameErrorCode::FriendRequest, code);
        else
            return tellWhyNot(GameErrorCode::FriendRequest, code, reply);

        Answer answer{.code = code, .players = numbersIn(reply, "id_success")};
        for (const int id : answer.players) {
            // For somebody asked before, this starts the life of the request anew.
            instance()->addFriend(id, FriendType::Asked);
            // Two who have asked each other are friends now. The record isn't moved here;
            // forgetting the fetch times makes the next refresh bring the new lists.
            answer.hadAskedToo |= instance()->isInFriendListByFriendType(id, FriendType::Asking);
        }
        if (answer.hadAskedToo) instance()->resetRefreshTimes();
        return answer;
    };
    NetworkDataHelper::requestFriend(ids, exchange(std::move(done), book));
}

void FriendManager::acceptRequests(const Ids& ids, Answered done)
{
    const auto book = [](int code, const Json* reply) -> std::optional<Answer> {
        // Comes before the refusal below, so requests that are gone leave the list even when
        // nobody was accepted.
        if (isAnyRequestGone(reply)) instance()->refreshFriendList(FriendType::Asking, true);
        if (!reply || (code != ReplyCode::Success && code != Answer::FriendsAlready))
            return tellWhyNot(GameErrorCode::AcceptFriend, code, reply);

        // A poll may have taken her request away meanwhile; the next list of friends brings her.
        for (const Json& player : reply->get("scd"))
            if (!instance()->acceptFriend(leadingInt(player.name()))) instance()->resetRefreshTimes();
        // Must follow the loop above: startWaits looks among the friends, where acceptFriend has
        // just put the records.
        Answer answer{.code = code, .players = instance()->startWaits(reply->get("scd"))};
        int newFriends = static_cast<int>(answer.players.size());
        // Friendships that existed before don't count as new, and the first other reason is passed
        // on. Three players in "scd" with failures {4, 2} give 2 new friends and reason 2.
        for (const int reason : numbersIn(reply, "id_fail")) {
            if (reason == Answer::FriendsAlready)
                --newFriends;
            else if (answer.reason == 0)
                answer.reason = reason;
        }
        if (newFriends > 0) GameTaskUtils::addGameTaskPlane(GameTaskSource::NewFriends, newFriends);
        return answer;
    };
    NetworkDataHelper::acceptFriend(ids, exchange(std::move(done), book));
}

void FriendManager::refuseRequests(const Ids& ids, Answered done)
{
    const auto book = [](int code, const Json* reply) -> std::optional<Answer> {
        // Code 4 counts as done here. Somebody to be refused is a friend already, so the list of
        // friends is fetched anew further down.
        if (code != ReplyCode::Success && code != Answer::FriendsAlready)
            return tellFailure(texts::DidNotWork, GameErrorCode::RefuseFriend, code);
        const Answer answer{.code = code, .players = numbersIn(reply, "id_success")};
        for (const int id : answer.players) instance()->removeFriendById(id, FriendType::Asking);
        if (code == Answer::FriendsAlready) instance()->refreshFriendList(FriendType::Game, true);
        return answer;
    };
    NetworkDataHelper::refuseFriend(ids, exchange(std::move(done), book));
}

void FriendManager::deleteFriend(int id, Answered done)
{
    const auto book = [id](int code, const Json*) -> std::optional<Answer> {
        if (code != ReplyCode::Success) return tellFailure(texts::DidNotWork, GameErrorCode::DeleteFriend, code);
        // Only the game friendship ends; a record in the social list stays.
        instance()->removeFriendById(id, FriendType::Game);
        return Answer{.players = {id}};
    };
    NetworkDataHelper::deleteFriend(id, exchange(std::move(done), book));
}

void FriendManager::addRobotFriend(Answered done)
{
    const auto book = [](int code, const Json*) -> std::optional<Answer> {
        if (code != ReplyCode::Success) return tellFailure("1678", GameErrorCode::RobotFriend, code);
        // This flag makes the robot take a place in roomForFriends and appear among those who can
        // get stamina.
        GameManager::getInstance()->robotFriendAdded = true;
        return Answer{.players = {Friend::RobotId}};
    };
    NetworkDataHelper::addRobotFriendReq(exchange(std::move(done), book));
}

// --- stamina ---

void FriendManager::sendStamina(const Ids& ids, Answered done)
{
    const auto book = [](int code, const Json* reply) -> std::optional<Answer> {
        constexpr int NobodyGotAny = 1;
        if (code == ReplyCode::Success) return Answer{.players = instance()->bookSentStamina(*reply)};
        // Code 1 has a text of its own; the rest share the general one.
        return tellFailure(code == NobodyGotAny ? "1676" : texts::DidNotWork, GameErrorCode::SendStamina, code);
    };
    NetworkDataHelper::sendFriendStamina(ids, exchange(std::move(done), book));
}

Ids FriendManager::bookSentStamina(const Json& reply)
{
    const Ids ids = startWaits(reply.get("stasent"));
    // An empty result must not reach the tasks as a gift to nobody.
    if (!ids.empty()) GameTaskUtils::addGameTaskPlane(GameTaskSource::StaminaGift, static_cast<int>(ids.size()));
    return ids;
}

// Somebody who is a friend in the game and in the social network has two records.
Ids FriendManager::startWaits(const Json& secondsByPlayer)
{
    // The waits began when the answer was given, not when it is booked. At uptime 5000 with an
    // answer 40 seconds old they start at 4960, so a cooldown of 600 has 560 left.
    const int beginning = static_cast<int>(Clock::uptime()) - Attempts::ageOfAnswer();
    Ids ids;
    for (const Json& wait : secondsByPlayer) {
        // An id is returned even if no list knows it, so the callers' counts follow the reply and
        // not the lists.
        const int id = ids.emplace_back(leadingInt(wait.name()));
        if (id == Friend::RobotId) {
            // Must be stored here, as getRobotFriend overwrites the record from these two values.
            GameManager::getInstance()->robotStaminaCd = bounded::amount(wait.asInt());
            GameManager::getInstance()->robotStaminaCdTime = beginning;
        }
        for (const FriendType list : {FriendType::Game, FriendType::Social}) {
            if (Friend* player = getFriendById(id, list)) {
                player->staminaCooldown = bounded::amount(wait.asInt());
                player->staminaSystemTime = beginning;
            }
        }
    }
    return ids;
}
