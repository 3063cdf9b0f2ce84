/*
 * Holds the player's mails in one list, fills it from the server's "/maillist" reply and answers
 * questions about it. reqGetMails sends the highest id held of each kind; onGetMailsRsp then runs
 * the Readers table over the reply's lists, merges the result with insertMail and dispatches an
 * event for unread mails. A mail is identified by its id and kind together. The queries filter the
 * same list by kind and expiry, and hand out the mail objects themselves, not copies.
 */
#include "mail/MailManager.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/tasks/GameTaskUtils.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ConfigTable.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "events/contests/ContestHelper.h"

#include <tuple>

using namespace engine;

namespace {

template <class Mail>
Ref<Mail> mailOf(MailType type, const Json& json)
{
    Ref<Mail> mail = Ref<Mail>::adopt(new Mail);
    mail->mailType = type;
    mail->id = json.getInt("id");
    mail->time = json.getInt("time");
    mail->expireTime = json.getInt("expire");
    mail->title = json.getText("title");
    return mail;
}

// A notice gets no sender. Any status but 0 means read, whereas an attachment is announced by
// exactly 1.
Ref<MailBase> letterOf(MailType type, const Json& json)
{
    Ref<MailBase> mail = mailOf<MailBase>(type, json);
    mail->subType = json.getInt("type");
    mail->read = json.getInt("status") != 0;
    mail->hasAttachment = json.getInt("attach") == 1;
    if (type != MailBase::Notify) mail->sender = json.getText("sender");
    return mail;
}

void readSystemMails(const Json& list, MailManager::Mails& mails)
{
    for (const Json& json : list) {
        // One list carries both kinds. They have to be told apart here because reqGetMails reports
        // a highest id for each.
        const bool isNotice = json.getInt("type") == 1;
        const Ref<MailBase> mail = letterOf(isNotice ? MailBase::Notify : MailBase::System, json);
        if (mail->id > 0 && mail->time > 0 && mail->expireTime > 0) mails.push_back(mail);
    }
}

// The kind is a template argument so that each instance is a plain function that fits into
// Readers.
template <MailType Type>
void readMails(const Json& list, MailManager::Mails& mails)
{
    for (const Json& json : list)
        if (const Ref<MailBase> mail = letterOf(Type, json); mail->id > 0) mails.push_back(mail);
}

void readFriendMails(const Json& list, MailManager::Mails& mails)
{
    for (const Json& json : list) {
        const Ref<FriendMail> mail = mailOf<FriendMail>(MailBase::Friend, json);
        // Without a time it is over.
        mail->time = json.getInt("time", -1);
        // Replaces what mailOf has set. mailIsExpire takes 0 as no end, so a missing end becomes
        // -1, which lies before the server's time.
        mail->expireTime = json.getInt("expire", -1);
        mail->senderId = leadingInt(json.getText("sender"));
        mails.push_back(mail);
    }
}

// A result counts for the tasks when it arrives.
void countScore(const ContestMail& mail)
{
    // With a ranking score of 0.5, para 300 and unworn 150 this makes 50 votes and (50 + 300 +
    // 150) / 10 = 50 points. A fraction is cut off below.
    const float votes = ContestHelper::getContestPlayerRankingScore(mail.vote) * 100;
    const float points = (votes + static_cast<float>(mail.para) + static_cast<float>(mail.unworn)) / 10;
    GameTaskUtils::addGameTaskPlane(GameTaskSource::ContestScore, static_cast<int>(points));
}

void readContestMails(const Json& contests, MailManager::Mails& mails)
{
    std::vector<int> waiting; // contests whose reward hasn't been claimed
    for (const Json& contest : contests.get("receivable")) waiting.push_back(contest.asInt());
    for (const Json& json : contests.get("list")) {
        const Ref<ContestMail> mail = mailOf<ContestMail>(MailBase::Contest, json);
        mail->id = json.getInt("com_id");
        // 0 means without end, so contest results stay in getMails even when expired mails are
        // left out.
        mail->expireTime = 0;
        // What isn't waiting counts as read and received. With 7 in "receivable" and both 7 and 8
        // in "list", 7 is unread and unclaimed, 8 is done.
        mail->read = mail->received = std::ranges::find(waiting, mail->id) == waiting.end();
        mail->vote = bounded::amount(json.getInt("vote"));
        mail->para = bounded::amount(json.getInt("para"));
        mail->unworn = bounded::amount(json.getInt("unworn"));
        NetworkDataHelper::parseClothesSet(json.get("com_image"), mail->clothes);
        countScore(*mail);
        mails.push_back(mail);
    }
}

// Pairs the name of a list in "mailList" with its reader. New mails are appended in this order,
// which getMails keeps.
constexpr std::pair<const char*, void (*)(const Json&, MailManager::Mails&)> Readers[] = {
    {"sys", readSystemMails},
    {"friend", readFriendMails},
    {"competition", readContestMails},
    {"pop", readMails<MailBase::LBRank>},
    {"sponsor_pop", readMails<MailBase::LBEvent>},
    {"game_mail", readMails<MailBase::Game>},
};

auto isMail(int id, MailType type)
{
    return [=](const MailBase* mail) { return mail->id == id && mail->mailType == type; };
}

} // namespace

// --- the mails ---

void MailManager::insertMail(MailBase* mail)
{
    // A replacement keeps its place in the list, but it is another object: nothing of the former
    // one, such as its loaded content, is carried over.
    const auto former = std::ranges::find_if(mails_, isMail(mail->id, mail->mailType));
    if (former == mails_.end())
        mails_.push_back(mail);
    else
        *former = mail;
}

// Does nothing without a match and dispatches no event, so whoever deletes has to tell the
// listeners.
void MailManager::deleteMail(int id, MailType type) { std::erase_if(mails_, isMail(id, type)); }

MailBase* MailManager::getMail(int id, MailType type) const
{
    const auto mail = std::ranges::find_if(mails_, isMail(id, type));
    return mail == mails_.end() ? nullptr : mail->get();
}

int MailManager::getMaxMailId(MailType type) const
{
    int highest = 0;
    for (const MailBase* mail : mails_)
        if (mail->mailType == type) highest = std::max(highest, mail->id);
    return highest;
}

bool MailManager::mailIsExpire(const MailBase& mail)
{
    // An end of 1000 is still open at 999 and over at 1000.
    return mail.expireTime != 0 && ScheduleManager::getServerTime() >= mail.expireTime;
}

int MailManager::getNoReadedMailCount(int type) const
{
    return static_cast<int>(std::ranges::count_if(mails_, [type](const MailBase* mail) {
        // Compares the kind as a whole, unlike getMails, which tests bits; a combination of kinds
        // finds nothing here.
        return (type == 0 || mail->mailType == type) && !mail->read && !mailIsExpire(*mail);
    }));
}

MailManager::Mails MailManager::getMails(int types, bool includeExpired) const
{
    Mails mails;
    for (MailBase* mail : mails_)
        if ((mail->mailType & types) && (includeExpired || !mailIsExpire(*mail))) mails.push_back(mail);
    return mails;
}

MailManager::Mails MailManager::getMailsBySort(int types, bool includeExpired) const
{
    Mails mails = getMails(types, includeExpired);
    const auto rank = [](const MailBase* mail) {
        // Compared from left to right, greatest first. A read mail with an attachment from time
        // 100, (true, false, 100), comes before an unread one without from time 900, (false, true,
        // 900). The id settles equal times.
        return std::tuple(mail->hasAttachment, !mail->read, mail->time, mail->id);
    };
    std::ranges::sort(mails, std::greater(), rank);
    return mails;
}

// --- asking for more ---

void MailManager::reqGetMails(std::function<void(int)> done, bool silent)
{
    ValueMap known{{"lastnotifyid", getMaxMailId(MailBase::Notify)}, {"lastmailid", getMaxMailId(MailBase::System)},
                   {"lastgameid", getMaxMailId(MailBase::Game)},     {"lastfmid", getMaxMailId(MailBase::Friend)},
                   {"lastcomid", getMaxMailId(MailBase::Contest)},   {"lastrankid", getMaxMailId(MailBase::LBRank)},
                   {"lastspontid", getMaxMailId(MailBase::LBEvent)}};
    const NetworkData options{.addUserCode = true,
                              .zeroTimestamp = silent,
                              .addToken = true,
                              .addTransactionId = true,
                              .showCoverLayer = !silent,
                              .isQuestion = true};
    // The mails are inserted before done runs, so the callback finds them in the mailbox.
    const auto reply = [done = std::move(done), silent](int code, const Json* data) {
        if (code == ReplyCode::Success) {
            getInstance()->onGetMailsRsp(*data);
            if (done) done(code);
            ScheduleManager::getInstance()->resetMailUpdateTime();
        } else if (!silent) {
            Events::get().dispatch("EVENT_SHOW_ERROR_TIPS", ErrorTip{TextHelper::translateEntryById(texts::DidNotWork),
                                                                     GameErrorCode::MailList, code});
        }
    };
    NetworkDataHelper::sendMessage("/maillist", known, reply, options, silent);
}

void MailManager::onGetMailsRsp(const Json& data)
{
    Mails mails;
    for (const auto& [name, read] : Readers) read(data.get("mailList").get(name), mails);
    if (mails.empty()) return;

    for (MailBase* mail : mails) {
        // Stays set once an unread mail has come, so later replies with mails dispatch the event
        // whatever their own state.
        hasNews_ |= !mail->read;
        insertMail(mail);
    }
    if (hasNews_) Events::get().dispatch("EVENT_NEW_MAIL_NOTIFY", hasNews_);
    trackContestMails();
}

// Reports contest results with an unclaimed reward from the whole mailbox, not just from the
// latest reply.
void MailManager::trackContestMails() const
{
    std::vector<BrightmereEvent> events;
    for (const MailBase* mail : getMails(MailBase::Contest, false)) {
        const auto* result = dynamic_cast<const ContestMail*>(mail);
        if (!result || result->received) continue;
        char score[32];
        // Two decimals: 4.5 becomes "4.50".
        std::snprintf(score, sizeof score, "%3.2f",
                      ContestHelper::getContestPlayerScore(result->vote, result->para, result->unworn));
        const bool isRecommended = ContestHelper::getReconmmendContest(result->id) != 0;
        events.push_back(BrightmereEvent("judgeMail", {result->id, isRecommended ? 1 : 2, score}));
    }
    BrightmereHelper::trackEvent(events);
}
