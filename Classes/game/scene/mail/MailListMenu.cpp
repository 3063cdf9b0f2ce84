/*
 * Builds the rows of the mailbox, each a LazyRow on the layout layer for its mail's type.
 * MailListMenu::init creates them all, and fillView writes a row's texts and pictures once its
 * view is loaded. A choice ends in the onChosen callback that the list was given. The givers of
 * gifts are looked up in FriendManager; if its list is older than a gift from an unknown giver, it
 * is fetched again and the names are rewritten.
 */
#include "Classes/game/scene/mail/MailListMenu.h"

#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/scene/mail/MailTexts.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "framework/layouts/QzLayerJson.h"
#include "mail/MailBase.h"

namespace {

constexpr int ClaimButton = 40015, LongestName = 6;
constexpr float BetweenRows = 10, GlideTime = 0.2f;

const char* modelOf(MailType type)
{
    if (type == MailBase::Friend) return "friends_mail_entry_layer";
    return type == MailBase::Contest ? "competition_entry_layer" : "mail_entry_layer";
}

// Nothing for a mail that stays for ever, or is over.
std::string timeLeft(const MailBase& mail)
{
    // An expireTime of 0 gives a negative difference and so an empty text.
    const int64_t seconds = mail.expireTime - ScheduleManager::getServerTime();
    return seconds > 0 ? TextHelper::getMailExpireDate(seconds) : "";
}

Friend* friendWhoSent(const MailBase& gift)
{
    // The mail has to be a friend's gift, for the cast doesn't check its type.
    return FriendManager::instance()->getFriendByIdInGameAndFaceList(static_cast<const FriendMail&>(gift).senderId);
}

// A friend of the last minutes isn't on the list that the game has.
bool isListTooOldFor(const MailBase& gift)
{
    // With a list fetched at 1000, an unknown giver of a gift from 1200 may be new, while one from
    // 900 should have been on it and counts as deleted.
    return !friendWhoSent(gift) && gift.time >= FriendManager::instance()->fetchTime(FriendType::Game);
}

std::string giverOf(const MailBase& gift)
{
    const Friend* giver = friendWhoSent(gift);
    // Left blank while the new list is awaited, since showGiver writes the name again then.
    if (!giver) return isListTooOldFor(gift) ? "" : "DELETED FRIEND";
    return TextHelper::subLongString(giver->type == FriendType::Social ? giver->socialNickname : giver->nickname,
                                     LongestName);
}

} // namespace

// --- a row ---

bool MailListItem::init(const QzLayerJson* layout, MailBase* mail, Chosen onChosen)
{
    mail_ = mail;
    onChosen_ = std::move(onChosen);
    return LazyRow::init(layout->getSubLayer(modelOf(mail->mailType)));
}

std::string MailListItem::getIconFilename(bool hasAttachment, bool read)
{
    if (hasAttachment) return "game/ui/system/mail/gift_icon.png";
    return read ? "game/ui/system/mail/mail_read_icon.png" : "game/ui/system/mail/mail_icon.png";
}

void MailListItem::fillView()
{
    // Returns before the row tap is set up, so a gift reacts to its button alone.
    if (mail_->mailType == MailBase::Friend) return showGift();
    if (mail_->mailType == MailBase::Contest)
        showContest();
    else
        showLetter();
    onRowTap([this](const Touch&) { onChosen_(*mail_); });
}

void MailListItem::showLetter()
{
    if (mail_->read && !mail_->hasAttachment)
        parts().showPicture("mail_entry_bg", "game/ui/common/ui/popup_frame/draw_frame006.png");
    parts().showPicture("mail_entry_icon", getIconFilename(mail_->hasAttachment, mail_->read));
    parts().write("mail_entry_title_label", MailTexts::title(*mail_));
    parts().write("mail_entry_date_label", TextHelper::convertTimeToDateString(mail_->time, true));
    if (mail_->subType != MailBase::LastingPurchase) parts().write("mail_entry_limit_label", timeLeft(*mail_));
}

void MailListItem::showGift()
{
    showGiver();
    // A gift dated at or after the server's present time gets no age.
    if (const int64_t age = ScheduleManager::getServerTime() - mail_->time; age > 0)
        parts().write("friends_mail_date_label",
                      TextHelper::fillIn("1456", {{"<time>", TextHelper::convertTimeToLastPlayedString(age)}}));
    parts().write("friends_mail_expire_label", timeLeft(*mail_));
    parts().write("friends_mail_energy_label", std::to_string(FriendMail::Stamina));

    auto* place = parts().find("button_40015");
    if (!place) return;
    TextButton* claim = TextButton::createFromConfig(ClaimButton, "game_arial");
    claim->addByPlaceHolder(place);
    // Touches pass on to what lies beneath, so that a drag that begins on the button can still
    // scroll the list.
    claim->setTouchSwallowsTouches(false);
    claim->setClickCallback([this] { onChosen_(*mail_); });
}

void MailListItem::showGiver() { parts().write("friends_mail_name_label", giverOf(*mail_)); }

void MailListItem::showContest()
{
    parts().write("competition_entry_title_label", mail_->title);
    parts().write("competition_entry_date_label", TextHelper::convertTimeToDateString(mail_->time, true));
    parts().show("competition_entry_claimed_icon", mail_->received);
}

// --- the list ---

bool MailListMenu::init(const QzLayerJson* layout, const ObjectList<MailBase>& mails, const Rect& view,
                        const MailListItem::Chosen& onChosen)
{
    std::vector<LazyRow*> items;
    for (MailBase* mail : mails) items.push_back(engine::create<MailListItem>(layout, mail, onChosen));
    if (!LazyRowList::init(items, view, BetweenRows)) return false;

    const auto isFromNewFriend = [](const MailBase* mail) {
        // The type is tested first, because isListTooOldFor takes gifts alone.
        return mail->mailType == MailBase::Friend && isListTooOldFor(*mail);
    };
    // The answer can come after a refresh has thrown this list away, hence the weak reference.
    const auto showGivers = [list = Weak(this)](int) {
        if (!list) return;
        for (MailListItem* row : list->rows<MailListItem>()) row->showGiver();
    };
    constexpr bool force = true, isAuto = true;
    // One request serves the whole list, however many new givers are in it.
    if (std::ranges::any_of(mails, isFromNewFriend))
        FriendManager::instance()->refreshFriendList(FriendType::Game, force, showGivers, isAuto);
    return true;
}

ObjectList<MailBase> MailListMenu::mails() const
{
    // In the order of the rows, and built anew, so a caller may cut its copy down.
    ObjectList<MailBase> listed;
    for (const MailListItem* row : rows<MailListItem>()) listed.emplace_back(&row->mail());
    return listed;
}

void MailListMenu::removeFriendMailItem(int mailId)
{
    // Returns right after the removal, before the loop can go on over changed rows. An unknown id
    // changes nothing.
    for (const MailListItem* row : rows<MailListItem>())
        if (row->mail().id == mailId) return removeItem(row, GlideTime, true, {});
}
