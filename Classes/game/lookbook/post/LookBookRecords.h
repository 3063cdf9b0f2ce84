#pragma once

#include "Classes/game/lookbook/post/LookBookLogInfo.h"

// The rows of the lookbook's replies that aren't posts. Each is read from its member of the reply.

// Somebody who follows, is followed or is recommended.
struct LookBookPlayerStruct {
    LookBookPlayerStruct() = default;
    explicit LookBookPlayerStruct(const engine::Json& row);

    int playerId = 0;
    ClothesSet image;
    std::string nick;
    int level = 1;
    int followingCount = 0, followersCount = 0;
    bool isFollowed = false;
    int avatarFrameId = 0;
};

struct LookBookMessageStruct {
    enum MessageSource : int { PlayerBoard = 0, LogBoard = 1 };

    LookBookMessageStruct() = default;
    LookBookMessageStruct(const engine::Json& row, MessageSource source);

    int id = 0;
    std::string msgId; // by which it is deleted
    int senderId = 0;
    std::string senderName;
    int senderLevel = 1;
    int sentTime = 0;
    std::string messageText;
    int addresseeId = 0; // whom it answers, 0 for nobody
    std::string addresseeName;
    LookBookLogKey post; // that it stands under
    int avatarFrameId = 0;
    ClothesSet senderOutfit;
    MessageSource source = PlayerBoard;
};

// A like, a present, or one of eight fixed comments.
struct LookBookCommentItemStruct {
    enum Type : int { Like = 1, Present1 = 2, Present2 = 3, FirstComment = 101 };

    LookBookCommentItemStruct() = default;
    explicit LookBookCommentItemStruct(const engine::Json& row);

    std::string commentId;
    int giverId = 0;
    std::string giverName;
    int giverLevel = 1;
    int giveTime = 0;
    int type = 0;
    int avatarFrameId = 0;
    ClothesSet giverOutfit;
    std::string text; // of a comment
};

// All likes and presents of a post. Its attribute knows neither the owner's avatar nor whether she is followed.
struct LookBookCommentInfoStruct {
    LookBookCommentInfoStruct() = default;
    explicit LookBookCommentInfoStruct(const engine::Json& info);

    LookBookLogAttribute attribute;
    std::vector<LookBookCommentItemStruct> items;
};
