#pragma once

#include "Classes/game/friend/Friend.h"
#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "Classes/game/util/state/Singleton.h"

#include <functional>
#include <map>

// Everybody the player knows, in one list for each FriendType. Logging out ends the manager.
//
// Two have lists of their own, whichever list is asked for them: the player, as id 0, and the robot friend that every
// player has. They are always there.
class FriendManager : public AccountModel<FriendManager> {
public:
    using Friends = engine::ObjectList<Friend>;
    using Callback = std::function<void(int code)>;

    static FriendManager* instance() { return getInstance(); }

    // --- lists ---

    Friends& getFriendsByFriendType(FriendType type) { return lists_[type]; }
    void addFriend(Friend* player, FriendType type);
    // Whoever is in the list already stays; a request counts from now on, though.
    Friend* addFriend(int id, FriendType type);
    // Turns a request into a friendship. Null for somebody who hasn't asked.
    Friend* acceptFriend(int id);
    void removeFriendByFriendType(FriendType type) { lists_[type].clear(); }
    // From the first list that has the player, or from this one. False when there is none.
    bool removeFriendById(int id);
    bool removeFriendById(int id, FriendType type);

    // --- who is who; null for nobody ---

    Friend* getFriendById(int id);
    Friend* getFriendById(int id, FriendType type);
    Friend* getFriendByIdInGameAndFaceList(int id);
    bool isInFriendListByFriendType(int id, FriendType type) { return getFriendById(id, type); }
    // The name in the social network comes first.
    std::string getFriendViewName(int id);
    Friend* getPlayer();
    Friend* getRobotFriend();

    // --- the server's lists ---

    // Unless it is forced, a list that is younger than half an hour counts as fetched. Lists that the server doesn't
    // have are never fetched, and nobody is called back for them. "99ReqFriendUpdate" tells of those who ask.
    void refreshFriendList(FriendType type, bool force, Callback done = {}, bool isAuto = false);
    // The next refresh of friends and of those who ask is no longer spared.
    void resetRefreshTimes();
    // By a part of the name, or by the player's code. The result is the list Found.
    void reqSearchFriend(const std::string& name, Callback done);
    void reqSearchFriendById(int id, Callback done);
    static Friends parseFriendList(const engine::Json& data, FriendType type);

private:
    void onRefreshFriendListCallback(const engine::Json& data, FriendType type);
    static ReplyCallback takeFound(Callback done);
    void onSearchFriendCallBack(const engine::Json& data);

    std::map<FriendType, Friends> lists_;
    std::map<FriendType, int> refreshTimes_; // the device's uptime
};
