#pragma once

#include "Classes/game/friend/Friend.h"
#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "framework/Singleton.h"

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
    // Game, Asked or Stranger. A request that has run out is forgotten.
    FriendType relationTo(int id);
    Friend* getPlayer();
    Friend* getRobotFriend();

    // The name in the social network comes first.
    // Nothing in the game calls this.
    std::string getFriendViewName(int id);

    // --- the server's lists ---

    // Unless it is forced, a list that is younger than half an hour counts as fetched. Lists that the server doesn't
    // have are never fetched, and nobody is called back for them. "99ReqFriendUpdate" tells of those who ask,
    // "99FriendUpdate" of game friends.
    void refreshFriendList(FriendType type, bool force, Callback done = {}, bool isAuto = false);
    // The server's time when the list came; 0 when the next refresh won't be spared.
    int fetchTime(FriendType type) const;
    // The next refresh of friends and of those who ask is no longer spared.
    void resetRefreshTimes();
    // By a part of the name, or by the player's code. The result is the list Found.
    void reqSearchFriend(const std::string& name, Callback done);
    void reqSearchFriendById(int id, Callback done);
    static Friends parseFriendList(const engine::Json& data, FriendType type);

    // --- whom something can be done to (FriendManagerDeals.cpp) ---

    using Ids = std::vector<int>;
    // How many more her list holds. The robot friend takes a place.
    int roomForFriends();
    // Of the game friends or of the social ones, and the robot friend.
    Ids getCanSendStaminaFriends(FriendType type);
    // Recommended players who haven't been asked, and those who ask: the last ones first, as many as there is room for.
    Ids getCanAddFriends();
    Ids getCanAcceptFriends();

    // --- doing it, from any screen (FriendManagerDeals.cpp) ---
    //
    // Each puts up the cover of the scene on stage, asks the server and books the reply, whether or not the scene is
    // still there. A refusal is told to the player, changes nothing and calls nobody back.
    //
    //     FriendManager::instance()->askPlayers({id}, whileShown([this](const FriendManager::Answer&) { refresh(); }));

    struct Answer {
        enum Code { AskedAlready = 3, FriendsAlready = 4 }; // successes beside 0
        enum Reason { OwnListFull = 1, OthersListFull = 2 };

        int code = 0;
        Ids players;              // for whom it was done
        int reason = 0;           // why it wasn't for the first of the others
        bool hadAskedToo = false; // one of those who were asked is a friend now
    };
    using Answered = std::function<void(const Answer&)>;

    // This one tells of its success as well.
    void askPlayers(const Ids& ids, Answered done);
    void acceptRequests(const Ids& ids, Answered done);
    void refuseRequests(const Ids& ids, Answered done);
    void deleteFriend(int id, Answered done);
    void addRobotFriend(Answered done);
    void sendStamina(const Ids& ids, Answered done);
    // Those whom a reply names as having got stamina: they wait from now on, and count for the tasks.
    Ids bookSentStamina(const engine::Json& reply);

private:
    Ids startWaits(const engine::Json& secondsByPlayer);
    void onRefreshFriendListCallback(const engine::Json& data, FriendType type);
    static ReplyCallback takeFound(Callback done);
    void onSearchFriendCallBack(const engine::Json& data);

    std::map<FriendType, Friends> lists_;
    std::map<FriendType, int> refreshTimes_; // the device's uptime
};
