#pragma once

#include "Classes/game/lookbook/post/LookBookComposition.h"
#include "engine/core/Object.h"

#include <vector>

namespace engine {
class Json;
}

// What the server says about a post beside its composition. The flags are those of the player who looks at it.
struct LookBookLogAttribute {
    LookBookLogKey key;
    int likeCount = 0, commentCount = 0, present1Count = 0, present2Count = 0;
    bool isLiked = false, isFollowed = false;
    bool gavePresent1 = false, gavePresent2 = false;
    int commentMark = 0; // not 0: she has left a comment

    int ownerId = 0;
    std::string ownerName;
    int ownerLevel = 1;
    int avatarFrameId = 0;
    ClothesSet ownerOutfit;

    // What posts and the summaries of their likes have in common: time, counters, reactions, who the owner is.
    static LookBookLogAttribute read(std::string logId, const engine::Json& json);
    bool isSelf() const;
    // Counters, like and presents. Not every reply knows the rest.
    void takeReactions(const LookBookLogAttribute& newer);
};

// A post. Pages, rows and dialogs that show the same one share its record and change it in place.
class LookBookLogInfo : public engine::Object, public LookBookComposition {
public:
    // From a member of a reply that is named by the post's id; null for null.
    static LookBookLogInfo* createWithJson(const engine::Json* member);
    bool init(const engine::Json& member);

    // Escaped, and without the card frame: for a group photo with this post, and for withdrawing from one.
    std::string toString() const;
    std::string toStringRemovedGroupInfo() const;

    // Its event takes votes for 48 hours.
    bool isEventOver() const;
    // Whether it carries the marks of one.
    bool isInRunningEvent() const { return eventId > 0 && eventShowFlag == 0 && !isEventOver(); }

    LookBookLogAttribute attribute;
    std::vector<int> tagIds;

    // Of a group photo: whose post it was made with.
    std::string coOwnerName;
    int groupPhotoId = -1; // that player's id

    int eventId = 0; // that it was entered in
    int eventBeginTime = 0;
    int eventVoterId = 0;  // not 0: the player has voted for it
    int eventShowFlag = 0; // not 0 hides the event's marks
};

class LookBookLogInfoVector : public engine::ObjectList<LookBookLogInfo> {
public:
    // A post for each member, the newest first.
    static LookBookLogInfoVector createWithJson(const engine::Json& posts);

    // Null when there is none.
    LookBookLogInfo* find(const std::string& logId) const;
    void sortByTime();
    void setUserId(int ownerId);
};
