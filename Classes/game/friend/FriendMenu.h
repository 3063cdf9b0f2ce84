#pragma once

#include "Classes/common/lists/LazyRowList.h"
#include "Classes/game/friend/FriendManager.h"

class FriendScene;

// What the rows of the friends scene have in common: they stand for a player, and a tap shows her.
class FriendRow : public LazyRow {
public:
    int friendId() const { return player_->id; }
    // As she was when the row was made.
    Friend* player() const { return player_; }
    // Whether a touch means one of the row's buttons instead.
    bool isOnButton(const Touch& touch) const;
    void setSelectStatus(bool selected) override;

protected:
    bool init(FriendScene* scene, const char* model, Friend* player);
    // Avatar, level and name.
    void showPlayer(std::string_view avatar, std::string_view info, const std::string& name);
    std::string timeSincePlayed() const;
    void addButton(std::string_view name, std::function<void()> action);
    virtual void showSelection() = 0;

    FriendScene* scene_ = nullptr; // holds the row
    Ref<Friend> player_;

private:
    std::vector<QzSprite*> buttons_; // in the view
};

// A friend, or the player among her friends: rank, collection, and the button that sends stamina.
class FriendMenuItem : public FriendRow {
public:
    static FriendMenuItem* create(FriendScene* scene, int index, Friend* player);
    bool init(FriendScene* scene, int index, Friend* player);

    // From 0 on.
    void initRankSpriteAndLabel(int index);
    // The button, or how long she has to wait for the next gift.
    void initStaminaButtonAndLabel();

private:
    void fillView() override;
    void showSelection() override;

    int index_ = 0;
};

// Somebody who asks, is recommended or was found, with the buttons or the words for what she is to the player.
class FriendReqMenuItem : public FriendRow {
public:
    static FriendReqMenuItem* create(FriendScene* scene, Friend* player);
    bool init(FriendScene* scene, Friend* player);

    Friend::Status status() const { return status_; }
    void setFriendStatus(Friend::Status status);

private:
    void fillView() override;
    void showSelection() override;

    Friend::Status status_ = Friend::IsStranger;
};

// One of the lists of the friends scene. At most one row is selected.
class FriendScroll : public LazyRowList {
public:
    enum Kind { GameFriends = 1, SocialFriends, Requests, Recommended, SearchResult };

    static FriendScroll* create(Kind kind, const FriendManager::Friends& players, const Rect& view, FriendScene* scene);
    bool init(Kind kind, const FriendManager::Friends& players, const Rect& view, FriendScene* scene);
    // The largest collection first, then the highest level.
    static void sortFriendList(FriendManager::Friends& players);

    // Null for none.
    FriendRow* getFriendByIndex(int index) const { return rowAt<FriendRow>(index); }
    FriendRow* getFriendById(int id) const;
    FriendRow* selectedRow() const { return selected_; }
    // Null selects none.
    void setSelectFriend(FriendRow* row);

    // False when none of them has a row.
    bool removeFriendItems(const std::vector<int>& ids);
    // After a removal.
    void renumber();
    void updateStaminaCooldown();

private:
    FriendRow* selected_ = nullptr; // child
};
