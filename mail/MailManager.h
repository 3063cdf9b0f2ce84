#pragma once

#include "framework/Singleton.h"
#include "mail/MailBase.h"

#include <functional>

namespace engine {
class Json;
}

// The player's mailbox. "EVENT_NEW_MAIL_NOTIFY" tells that there may be more or fewer mails to read.
class MailManager : public AccountModel<MailManager> {
public:
    using Mails = engine::ObjectList<MailBase>;

    // Asks for what has come since the last time. The callback only hears of success; the player is told of a failure
    // unless it is a silent one.
    void reqGetMails(std::function<void(int code)> done = {}, bool silent = true);

    // Takes the place of one with the same id and kind.
    void insertMail(MailBase* mail);
    void deleteMail(int id, MailType type);
    // Null when there is none.
    MailBase* getMail(int id, MailType type) const;
    // 0 without a mail of this kind.
    int getMaxMailId(MailType type) const;

    static bool mailIsExpire(const MailBase& mail);
    // Of one kind, or of all (0).
    int getNoReadedMailCount(int type = 0) const;
    // Of these kinds, in the order in which they came.
    Mails getMails(int types, bool includeExpired) const;
    // First what has an attachment, then what is unread, then the latest.
    Mails getMailsBySort(int types, bool includeExpired) const;

    // --- opening and claiming, behind the cover; failures are told to the player (MailManagerClaims.cpp) ---

    // Marks it as read. "EVENT_SHOW_MAIL_CONTENT" brings the mail (Ref<MailBase>) as soon as its text is there.
    void reqMailsDetail(int id, MailType type);
    // Claimed letters leave the mailbox. "EVENT_MAIL_RECEIVED_REFRESH" tells of it, after a claim of several
    // "EVENT_GET_ALL_MAIL_REWARDS_REFRESH" too, and the scene shows what they brought.
    void reqgetMailReward(const MailBase& mail);
    void getAllMailRewardsReq(const Mails& mails);

    struct Gifts {
        int stamina = 0;
        int sentBack = 0; // to so many friends
    };
    // Takes the stamina of friend mails. The callback only hears of success.
    void receiveGifts(const Mails& gifts, bool sendBack, std::function<void(const Gifts&)> done);

private:
    void onGetMailsRsp(const engine::Json& data);
    void trackContestMails() const;

    Mails mails_;
    bool hasNews_ = false;
};
