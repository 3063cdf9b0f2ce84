#pragma once

#include "Classes/common/lists/LazyRowList.h"

class MailBase;
class QzLayerJson;

// One mail in a list of the mailbox: a letter, a friend's gift or the result of a contest.
class MailListItem : public LazyRow {
public:
    using Chosen = std::function<void(MailBase&)>;

    bool init(const QzLayerJson* layout, MailBase* mail, Chosen onChosen);
    MailBase& mail() const { return *mail_; }
    static std::string getIconFilename(bool hasAttachment, bool read);
    // Of a gift.
    void showGiver();

private:
    void fillView() override;
    void showLetter();
    void showGift();
    void showContest();

    Ref<MailBase> mail_;
    Chosen onChosen_;
};

// Mails in the given order. Their rows are copies of layers of the mailbox's layout.
class MailListMenu : public LazyRowList {
public:
    // A gift is chosen by its button, anything else by its row.
    bool init(const QzLayerJson* layout, const ObjectList<MailBase>& mails, const Rect& view,
              const MailListItem::Chosen& onChosen);

    ObjectList<MailBase> mails() const;
    // The rows below it glide up.
    void removeFriendMailItem(int mailId);
};
