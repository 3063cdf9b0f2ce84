#pragma once

#include "Classes/game/util/net/NetworkData.h"
#include "Classes/game/util/net/NetworkMsgQueue.h"
#include "engine/data/Value.h"
#include "framework/Singleton.h"

#include <list>
#include <optional>
#include <string>
#include <vector>

// For a callback that touches models and events only: it also books an answer that comes late.
ReplyCallback alsoLate(ReplyCallback::Function reply);
// For what leaves no trace in the models.
ReplyCallback withoutBooking(ReplyCallback::Function reply);

// The requests that take or give something, until it is known what became of them.
//
// Without a readable answer the server is asked at once what it said to this transaction id, and the caller hears only
// that. What never came is refused from then on, so another try is a new one. If the question fails, too, the caller
// hears of the failure and the try stays open. The next request that counts once asks again first. What has come
// meanwhile goes to her who asks for the same, or is booked as its LateAnswer says. Any other new request isn't sent
// then but fails, since she may have chosen it in place of the first.
//
// Polls neither ask nor wait: they repeat the same id. So do all where the server doesn't know the question.
//
//     Unsent -> Sent -> answered: over
//                |
//                +-> Asked -> the server knows: over
//                      |
//                      +-> Open -> before the next request it is Asked again
class Attempts : public AccountModel<Attempts> {
public:
    struct Request {
        std::string path;
        engine::ValueMap parameters;
        NetworkData options;
        bool isAuto = false;
    };
    // While the same is under way nothing is sent, and its reply goes to the later caller alone, so that it is booked
    // once. A poll that comes upon one that a screen waits for leaves it the reply.
    void make(Request request, ReplyCallback reply);

    // A payment was booked, which is no attempt. A save that was read meanwhile, or is on its way, may be older or hold
    // it already, so another one has to tell how things stand.
    void onPaid(bool saveWasRead);

    // The server has refused something, perhaps for what an open try has changed: it is asked now.
    void onRefused();

    // How many seconds ago the server has said what is being booked: 0 unless the answer had got lost. The waits that
    // it names began then.
    static int ageOfAnswer() { return ageOfAnswer_; }

private:
    enum class State {
        Unsent, // until somebody wants it and the fate of others is known; under its id, if that is of today
        Sent,   // no answer yet
        Asked,  // the server is to say what became of it
        Open,   // nobody could say
    };
    struct Caller {
        ReplyCallback::Function reply;
        bool isCovered;
    };
    struct Attempt {
        Request request;
        std::string identity; // what makes two requests the same one
        std::string id;       // of the transaction; none before it is sent
        int sentAt = 0;
        State state = State::Unsent;
        bool isPoll = false;          // and no screen has asked for it
        std::optional<Caller> caller; // as long as somebody waits for the answer
        std::shared_ptr<const LateAnswer> late;

        bool isWhole(int code, const engine::Json* data) const;
        bool counts() const { return !request.options.isQuestion; }
        bool isHeldUp() const { return caller && (state == State::Unsent || state == State::Open); }
    };
    using List = std::list<Attempt>;

    List::iterator find(const std::string& id);
    List::iterator findSame(const std::string& identity, const LateAnswer* late);

    void send(Attempt& attempt);
    void onReply(const std::string& id, int code, const engine::Json* data);
    // `failure` is what its caller hears if the server doesn't know either; 0 when there is none to hear it, or when
    // she has asked for the same again.
    void ask(Attempt& attempt, int failure);
    void onFate(const std::string& id, int failure, int code, const engine::Json* data);
    void onAnswer(List::iterator attempt, const engine::Json& answer);
    // Goes on with what must be known before the next request is sent.
    void proceed();
    void sendNext();
    void readSave();

    // These call somebody back, who may log out: nothing of this object may be touched afterwards.
    void finish(List::iterator attempt, int code, const engine::Json* data = nullptr);
    static void tell(Attempt& attempt, int code, const engine::Json* data = nullptr);
    void failHeldUp(int code);
    static void call(const std::vector<Caller>& callers, int code, const engine::Json* data = nullptr);

    static inline int ageOfAnswer_ = 0;
    List attempts_;
    bool hasCounted_ = false; // a try that had been given up, while others were held up by it
    bool needsSave_ = false;  // only the save can tell what a try has changed
    bool readsSave_ = false;
    bool isSaveStale_ = false; // the one that is being read
};
