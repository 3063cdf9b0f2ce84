/*
 * Runs the mailbox: three tabs over one list, which is made anew whenever refreshContent runs.
 * Taps on tabs, events and closed letters lead there; it sets tab_, then list_, then the counts
 * and buttons that depend on both. A chosen row comes in through onMailChosen: a letter is
 * requested from MailManager and opened when its event arrives, a contest opens its own scene, a
 * gift goes through claimWithinAllowance to receiveGifts. Callbacks that may come late are wrapped
 * in whileShown, since they use the dialog.
 */
#include "Classes/game/scene/mail/MailListDialog.h"

#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneEnterCommand.h"
#include "Classes/game/scene/mail/MailDetailDialog.h"
#include "Classes/game/scene/mail/MailListMenu.h"
#include "Classes/game/util/guides/GuideModel.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "engine/core/Events.h"
#include "framework/bridge/QzUtils.h"
#include "mail/MailManager.h"

#include <utility>

namespace {

using enum MailListDialog::Tab;

constexpr int ClaimLettersButton = 40147, ClaimGiftsButton = 40014, OpenTabStyle = 509, OtherTabStyle = 609;
constexpr int SentBackPopup = 1000, SentBackZOrder = 2050;

// The names of a tab's nodes are put together from these: the first tab has "system_bg" for its
// button but "mail_layer" for its content.
struct Page {
    MailListDialog::Tab tab;
    std::string stem; // of the names of the tab's nodes
    std::string page; // the same for its layer and its list
    int kinds;
};
// In the order of the enum, which pageOf relies on; tabWithNews searches in this order too.
const Page Pages[] = {{SystemTab, "system", "mail", MailBase::Letters},
                      {FriendsTab, "friends", "friends", MailBase::Friend},
                      {CompetitionTab, "competition", "competition", MailBase::Contest}};

// The enum begins at 1, so CompetitionTab, which is 3, finds entry 2.
const Page& pageOf(MailListDialog::Tab tab) { return Pages[tab - SystemTab]; }

int unreadOn(const Page& page)
{
    const MailManager::Mails mails = MailManager::getInstance()->getMails(page.kinds, false);
    return static_cast<int>(std::ranges::count_if(mails, [](const MailBase* mail) { return !mail->read; }));
}

int allowance() { return std::max(0, GameManager::getInstance()->friendAcceptStamina); }

bool sendsBack()
{
    int setting = 0;
    DataManager::getInstance()->getAutoSendStaminaSetting(setting);
    return setting > 0;
}

void showSuccessReturnStaminaDialog(PBase* scene, int friends)
{
    PopupDialog* popup = CommonGameDialog::createCommonTipsDialog(SentBackPopup, scene);
    if (!popup) return;
    popup->fillIn({{"<number>", std::to_string(friends)}});
    popup->show(scene, SentBackZOrder);
}

// What she got, then how many got something back. Gifts that had run out bring neither.
void showReceived(PBase* scene, const MailManager::Gifts& gifts)
{
    const auto showSentBack = [scene, gifts] { showSuccessReturnStaminaDialog(scene, gifts.sentBack); };
    // With no stamina received there is no item popup: the sent-back popup comes at once if its
    // count is above 0, otherwise a plain message.
    if (gifts.stamina < 1) return gifts.sentBack > 0 ? showSentBack() : scene->tell("2205");
    scene->showItemDetailList({{ItemId::Stamina, gifts.stamina}}, 0, PBase::ItemZ, [=] {
        if (gifts.sentBack > 0) scene->runActionDelay(0.5f, showSentBack);
    });
}

} // namespace

bool MailListDialog::init(PBase* scene, Tab tab)
{
    if (!TipDialog::init("game/json/UI/System/mail/mail.json", scene)) return false;
    showLayoutTexts();
    for (const Page& page : Pages) {
        onTap(page.stem + "_bg", [this, tab = page.tab] {
            AudioHelper::getInstance()->playGameEffect("Common:button2");
            refreshContent(tab);
        })->noClickMoveEffect();
    }
    // Both buttons have to exist before refreshContent, which shows or hides them without a check
    // for null.
    claimLettersButton_ = putButton(ClaimLettersButton, [this] { onClaimAllMailAttachmentsButtonClick(); });
    claimGiftsButton_ = putButton(ClaimGiftsButton, [this] { onClaimAllButtonClick(); });
    onTap("friends_auto_bg", [this] { onClaimAllCheckBoxClick(); })->noClickMoveEffect();
    takeTapsOn(need<Node>("friends_notice_auto_label"), need<QzSprite>("friends_auto_bg"));
    need<QzSprite>("friends_auto_on")->setVisible(sendsBack());
    refreshContent(tab);
    setDialogTouchRect("mail_box_bg");
    return true;
}

void MailListDialog::onEnter()
{
    TipDialog::onEnter();
    listen("EVENT_SHOW_MAIL_CONTENT", [this](Event& event) {
        if (const auto* mail = event.get<Ref<MailBase>>()) showMail(*mail);
    });
    for (const char* news : {"EVENT_GET_ALL_MAIL_REWARDS_REFRESH", "EVENT_LATE_ANSWER"})
        listen(news, [this](Event&) { refreshContent(tab_); });
    // A new day brings a new allowance. The same event follows a save that was read anew.
    const auto today = [] { return ScheduleManager::dayOf(ScheduleManager::getServerTime()); };
    // The handler keeps the day it last saw. An event on the same day refreshes the open tab; if
    // day 100 has become 101, the friends' tab opens and 101 is kept for the next comparison.
    listen("99DailyUpdate", [this, today, day = today()](Event&) mutable {
        const int before = std::exchange(day, today());
        refreshContent(before == day ? tab_ : FriendsTab);
    });
    GuideModel::viewAppeared("MailListDialog", this);
}

void MailListDialog::onLeave()
{
    GuideModel::viewLeft("MailListDialog", this);
    TipDialog::onLeave();
}

// --- tabs and their lists ---

MailListDialog::Tab MailListDialog::tabWithNews()
{
    // With nothing unread on the three pages the search runs to the end, and the first tab is
    // taken.
    const auto* page = std::ranges::find_if(Pages, [](const Page& each) { return unreadOn(each) > 0; });
    return page == std::end(Pages) ? SystemTab : page->tab;
}

void MailListDialog::refreshContent(Tab tab)
{
    // initTab and initMailListMenu read the open tab from here, and the counts read the new list,
    // so this order matters.
    tab_ = tab;
    for (const Page& page : Pages) initTab(page.tab);
    initMailListMenu();
    refreshCountsAndButtons();
}

void MailListDialog::initTab(Tab tab)
{
    const Page& page = pageOf(tab);
    const bool isOpen = tab == tab_;
    need<QzSprite>(page.stem + "_bg")->setVisible(!isOpen);
    need<QzSprite>(page.stem + "_bg_choose")->setVisible(isOpen);
    need<QzLayer>(page.page + "_layer")->setVisible(isOpen);
    Label* caption = writeOwnText(page.stem + "_label");
    UILabelHelper::reloadLabelWithConfig(caption, std::string(caption->text()), isOpen ? OpenTabStyle : OtherTabStyle);
}

void MailListDialog::initMailListMenu()
{
    // The pointer is cleared as the old list goes, so a tab without mails is left with null, which
    // the methods that use the list check for.
    if (list_) std::exchange(list_, nullptr)->removeFromParent();
    const MailManager::Mails mails = MailManager::getInstance()->getMailsBySort(pageOf(tab_).kinds, false);
    if (mails.empty()) return;
    auto* place = need<QzLayer>(pageOf(tab_).page + "_scroll_rect");
    list_ = engine::create<MailListMenu>(layoutJson, mails, Rect{{}, place->contentSize()},
                                         [this](MailBase& mail) { onMailChosen(mail); });
    place->addChild(list_);
}

void MailListDialog::refreshCountsAndButtons()
{
    for (const Page& page : Pages)
        PBase::setCountOnButton(nullptr, need<QzLayer>(page.stem + "_count_label"), unreadOn(page));
    const int rows = list_ ? list_->getItemCount() : 0;
    need<QzLayer>("empty_layer")->setVisible(rows == 0);
    claimLettersButton_->setVisible(!getNeedReceiveAttachmentMails().empty());
    // A single gift has its own button in its row, so this one waits for a second row.
    claimGiftsButton_->setVisible(rows > 1);
    write("friends_energy_limit_label", std::to_string(allowance()));
}

void MailListDialog::onMailChosen(MailBase& mail)
{
    // A gift is claimed straight from its row. The Ref keeps it alive while the player may still
    // be asked about too much stamina.
    if (mail.mailType == MailBase::Friend) {
        playButtonEffect();
        return claimWithinAllowance([this, gift = Ref<MailBase>(&mail)] { receiveGifts({gift}, false); });
    }
    if (!QzUtils::canClick("EMAILCLICK", 1000)) return;
    if (mail.mailType != MailBase::Contest) return MailManager::getInstance()->reqMailsDetail(mail.id, mail.mailType);
    playButtonEffect();
    ownerScene->openScene(GameNumber::ContestResult, ContestIdCommand::create(mail.id));
}

// --- letters ---

void MailListDialog::showMail(MailBase* mail)
{
    // Refreshes whichever tab is open when the letter closes, as the letter's state may have
    // changed by then.
    if (TipDialog* letter = openMailDetailDialog(ownerScene, mail))
        letter->setOnDialogCloseByTipModalDialog(whileShown([this](ZvModalDialog*) { refreshContent(tab_); }));
}

MailManager::Mails MailListDialog::getNeedReceiveAttachmentMails() const
{
    // Off the letters' tab, or without a list, the result is empty, which also hides the claim
    // button. mails() builds a new list, so the filtering leaves the rows untouched.
    if (tab_ != SystemTab || !list_) return {};
    MailManager::Mails mails = list_->mails();
    std::erase_if(mails, [](const MailBase* mail) { return !mail->hasAttachment || mail->received; });
    return mails;
}

void MailListDialog::onClaimAllMailAttachmentsButtonClick()
{
    const MailManager::Mails mails = getNeedReceiveAttachmentMails();
    if (!mails.empty()) askIfStaminaOverflows([mails] { MailManager::getInstance()->getAllMailRewardsReq(mails); });
}

void MailListDialog::askIfStaminaOverflows(std::function<void()> claim)
{
    // Compares what is owned now, without what the claim would add: 100 of 100 goes on unasked,
    // 101 of 100 asks.
    if (owned(ItemId::Stamina) <= owned(ItemId::MaxStamina)) return claim();
    PBase::showEnergyExceedLimitTips(ownerScene, ownerScene, whileShown(std::move(claim)));
}

// --- gifts ---

void MailListDialog::onClaimAllCheckBoxClick()
{
    playButtonEffect();
    DataManager::getInstance()->setAutoSendStaminaSetting(sendsBack() ? 0 : 1);
    // Reads the setting back, so the mark shows what was stored.
    need<QzSprite>("friends_auto_on")->setVisible(sendsBack());
}

// The oldest ones, which would expire first.
void MailListDialog::onClaimAllButtonClick()
{
    playButtonEffect();
    claimWithinAllowance([this] {
        // Worked out inside the claim, so that list and allowance are those of the moment after
        // any question.
        MailManager::Mails gifts = list_ ? list_->mails() : MailManager::Mails();
        if (gifts.empty()) return ownerScene->showTextTip("Not have email.");
        // Whole gifts that still fit: an allowance of 25 with gifts of 10 would give 2, so of 6
        // mails the first 4 are dropped and the last 2 are claimed.
        const auto count = std::min<std::ptrdiff_t>(allowance() / FriendMail::Stamina, std::ssize(gifts));
        gifts.erase(gifts.begin(), gifts.end() - count);
        receiveGifts(gifts, true);
    });
}

void MailListDialog::claimWithinAllowance(std::function<void()> claim)
{
    if (allowance() < 1) return ownerScene->tell("1672");
    askIfStaminaOverflows(std::move(claim));
}

void MailListDialog::receiveGifts(const MailManager::Mails& gifts, bool all)
{
    // The gifts are captured by value, for the answer needs the id of the first one later. A
    // single gift's row glides out, unless another tab has been opened meanwhile; the counts come
    // after, as they depend on the rows left.
    const auto onReceived = [this, gifts, all](const MailManager::Gifts& received) {
        if (all)
            initMailListMenu();
        else if (list_ && tab_ == FriendsTab)
            list_->removeFriendMailItem(gifts.front()->id);
        refreshCountsAndButtons();
        showReceived(ownerScene, received);
    };
    MailManager::getInstance()->receiveGifts(gifts, sendsBack(), whileShown(onReceived));
}

// --- for guides ---

QzBase* MailListDialog::getCompetitionTabBtn() { return need<QzSprite>("competition_bg"); }

QzBase* MailListDialog::getCompetitionMailBtn() const
{
    auto* row = tab_ == CompetitionTab && list_ ? list_->rowAt<MailListItem>(0) : nullptr;
    // Rows fill their view lazily; loading it here gives the guide a finished row.
    if (row) row->loadView();
    return row;
}
