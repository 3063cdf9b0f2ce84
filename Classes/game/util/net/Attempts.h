#pragma once

#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "framework/Singleton.h"

#include <map>
#include <string>

// The requests that take or give something and have no answer yet. When a reply gets lost the player tries again, and
// the same transaction id lets the server count that once and repeat what it has said.
class Attempts : public AccountModel<Attempts> {
public:
    struct Try {
        std::string transactionId;
        bool isRepeated = false;
        // For the reply. Empty while the same is still under way: nothing is to be sent then, and that one's reply goes
        // to the later caller alone, so that it is booked once.
        ReplyCallback onReply;
    };
    // The same `request` on the same day of the game is the same attempt, until it is answered. A poll that comes upon
    // one that a screen waits for leaves it the reply.
    Try begin(const std::string& request, ReplyCallback reply, bool isPoll);
    // For whoever is being called with a reply that can't be booked: the request stays unanswered, so that the next try
    // asks for the same reply instead of paying again.
    void keepUnanswered();

private:
    struct Attempt {
        std::string transactionId;
        int day = 0;
        bool isUnderWay = false, isPoll = false;
        ReplyCallback reply;
    };
    void end(const std::string& request, int code, const engine::Json* data);

    using List = std::map<std::string, Attempt>;
    List unanswered_;
    List::node_type answered_; // while its reply is booked
};
