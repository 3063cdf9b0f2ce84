#pragma once

#include "Classes/common/dialogs/TipDialog.h"

class MailBase;
class MailListMenu;

// The mailbox: letters, the gifts of friends, and the results of contests.
class MailListDialog : public TipDialog {
public:
    enum Tab { SystemTab = 1, FriendsTab, CompetitionTab };

    bool init(PBase* scene, Tab tab);
    // The first one with something unread.
    static Tab tabWithNews();

    Tab tab() const { return tab_; }
    // Opens the tab, with its list made anew.
    void refreshContent(Tab tab);

    // For guides. The second is null without a contest mail in sight.
    QzBase* getCompetitionTabBtn();
    QzBase* getCompetitionMailBtn() const;

    void onEnter() override;
    void onLeave() override;

private:
    void onShow() override { setClickOutsideCloseByTipModalDialog(true); }

    void initTab(Tab tab);
    void initMailListMenu();
    void refreshCountsAndButtons();
    void onMailChosen(MailBase& mail);
    void showMail(MailBase* mail);

    ObjectList<MailBase> getNeedReceiveAttachmentMails() const;
    void onClaimAllMailAttachmentsButtonClick();

    void onClaimAllCheckBoxClick();
    void onClaimAllButtonClick();
    // Runs the claim, unless the day's allowance is used up; with too much stamina the player is asked first.
    void claimWithinAllowance(std::function<void()> claim);
    void askIfStaminaOverflows(std::function<void()> claim);
    void receiveGifts(const ObjectList<MailBase>& gifts, bool all);

    Tab tab_ = SystemTab;
    // In the layout. There is no list for a tab without mails.
    MailListMenu* list_ = nullptr;
    TextButton *claimLettersButton_ = nullptr, *claimGiftsButton_ = nullptr;
};
