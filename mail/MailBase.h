#pragma once

#include "Classes/game/util/items/ClothesSet.h"
#include "config/ItemCount.h"
#include "engine/core/Object.h"

#include <cstdint>
#include <string>
#include <vector>

// A mail is known by its id and its kind.
class MailBase : public engine::Object {
public:
    // One bit each: sums name several kinds.
    enum Kind : int {
        Notify = 1,
        System = 2,
        Game = 4,
        Friend = 8,   // brings stamina from a friend: a FriendMail
        Contest = 16, // a ContestMail
        LBRank = 32,  // for a place among the hottest of the lookbook
        LBEvent = 64, // for a place in one of its events
    };
    static constexpr int Letters = Notify | System | Game | LBRank | LBEvent; // those that are opened and read

    // What game mails are about.
    enum GameSubType { Withdrawal = 2, Purchase = 3, LastingPurchase = 6 };

    int id = 0;
    Kind mailType = Notify;
    int subType = 0; // what it is about, by numbers that each kind has for itself
    bool read = false;
    int64_t time = 0;       // seconds since 1970
    int64_t expireTime = 0; // 0 for never
    std::string title, sender;
    bool hasAttachment = false;
    bool received = false; // the attachment
    // These come when it is opened.
    std::string content;
    std::vector<ItemCount> attachments;
};

using MailType = MailBase::Kind;

class FriendMail : public MailBase {
public:
    static constexpr int Stamina = 2; // in each

    int senderId = 0;
};

// Its id is that of the contest.
class ContestMail : public MailBase {
public:
    int vote = 0, para = 0, unworn = 0; // what ContestHelper makes the score of
    ClothesSet clothes;                 // that the player entered
};
