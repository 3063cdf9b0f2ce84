/*
 * Opens single mails and claims what they bring. pathsOf picks the requests for a letter's kind,
 * and reqMailsDetail stores the loaded text on the mail, so that a later opening can show it
 * without a request. Both ways of claiming letters meet in claim, and receiveGifts works alike for
 * friend mails: makeDeal gets a book step, which reads the reply into an object shared between the
 * callbacks, and a report step, which needs that object filled. Claimed mails leave MailManager's
 * list before the events go out.
 */
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/text/CommonTexts.h"
#include "mail/MailManager.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/scene/SceneEvents.h"
#include "Classes/game/friend/FriendManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/purchases/IapConfigHelper.h"
#include "Classes/game/util/purchases/IapManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/state/Rewards.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Purchases.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"

using namespace engine;

namespace {

enum Refusal { NoSuchMail = 1, ClaimedAlready = 5, Expired = 8 };

struct Paths {
    // A mask, so one row may serve several kinds.
    int kinds;
    const char *detail, *claim;
};
constexpr Paths PathsByKind[] = {
    {MailBase::Notify | MailBase::System, "/maildetail", "/getmailreward"},
    {MailBase::Game, "/gamemaildetail", "/getgamemailreward"},
    {MailBase::LBRank, "/getpopmaildetail", "/lbgethotpopreward"},
    {MailBase::LBEvent, "/getsponsorpopmaildetail", "/lbgetsponsorhotpopreward"},
};

// Null for gifts and contest results, which go other ways.
const Paths* pathsOf(MailType type)
{
    // The first row that shares a bit with the kind decides.
    const auto* paths = std::ranges::find_if(PathsByKind, [type](const Paths& row) { return row.kinds & type; });
    return paths == std::end(PathsByKind) ? nullptr : paths;
}

void onMailsDetail(int code, const Json* data, const Ref<MailBase>& mail)
{
    if (code != ReplyCode::Success)
        return Events::get().dispatch(
            "EVENT_SHOW_ERROR_TIPS",
            ErrorTip{TextHelper::translateEntryById(code == NoSuchMail ? "2203" : texts::DidNotWork),
                     GameErrorCode::MailDetail, code});
    // The text comes under one of two names. With neither, no event goes out and the content stays
    // empty, so the next opening asks again.
    const Json* detail = data->find("maildetail");
    if (!detail) detail = data->find("popmaildetail");
    if (!detail) return;
    mail->content = detail->getText("content");
    // Without this member the attachments known so far remain. reqgetMailReward passes them on as
    // what is promised.
    if (const Json* items = detail->find("attachment")) mail->attachments = readItems(items);
    Events::get().dispatch("EVENT_SHOW_MAIL_CONTENT", mail);
}

// --- claims ---

// What one letter has brought.
struct Claimed {
    // Finds the mail in the mailbox together with the id; the id alone wouldn't do.
    MailType kind;
    int id = 0;
    int offer = 0; // of the web shop, when the letter delivers a purchase made there
    std::vector<ItemCount> items;
};

BrightmereSource sourceOf(MailType kind, int subType)
{
    // The special numbers replace the general one: a Game letter of subType 7 ends as 12006, one
    // of subType 5 keeps Mail.
    int source = static_cast<int>(BrightmereSource::Mail);
    if (kind == MailBase::LBRank) source = 12003;
    if (kind == MailBase::LBEvent) source = 12004;
    if (kind == MailBase::Game && subType == 4) source = 12005;
    if (kind == MailBase::Game && subType == 7) source = 12006;
    return static_cast<BrightmereSource>(source);
}

BrightmereEvent paymentFor(const CodaCashItemTemplate& offer)
{
    constexpr int Currency = 1;
    // The amount stays empty unless the offer is currency and has a row in IAPTemplate, so no
    // reward is looked up for an unknown id.
    const bool isCurrency = offer.GameType == Currency && IAPTemplate::find(offer.GameTypeID);
    const std::string amount =
        isCurrency ? std::to_string(IapConfigHelper::getIapItemReward(offer.GameTypeID).count) : "";
    const std::string currency = IapManager::getInstance()->getIapItemCurrencyCodeByIapKey(offer.IapId);
    char price[64];
    std::snprintf(price, sizeof price, "%.2f", IapManager::getInstance()->getIapItemPriceByIapKey(offer.IapId));

    // The third value joins price and currency with a dot: "4.99" and "USD" give "4.99.USD". The
    // parameters added below carry the two apart.
    BrightmereEvent event("pay",
                          {amount, owned(ItemId::Diamonds), price + ("." + currency), "3", offer.GameTypeID, "0"});
    event.addParam_Tidal("$revenue", price);
    event.addParam_Tidal("$currency", currency);
    event.addParam_Tidal("$product_id", std::to_string(offer.GameTypeID));
    event.addParam_Tidal("$product_type", "type1");
    return event;
}

// Their items are booked already.
void trackAndDelete(const std::vector<Claimed>& letters)
{
    MailManager& mailbox = *MailManager::getInstance();
    std::vector<BrightmereEvent> events;
    for (const Claimed& letter : letters) {
        // Has to come before deleteMail, because the subType is taken from the mail and not from
        // the reply. A mail that has gone meanwhile counts as subType 0.
        const MailBase* mail = mailbox.getMail(letter.id, letter.kind);
        const int subType = mail ? mail->subType : 0;
        AppsflyerHelper::trackEvent("claim_sys_mail", {{"mail", letter.id}});
        std::ranges::move(BrightmereHelper::genRewardItemEvents(letter.items, sourceOf(letter.kind, subType)),
                          std::back_inserter(events));
        // A payment is reported for Game letters of the two purchase types, if their offer is
        // above 0 and found in the table. A reply without "param" gives -1.
        const bool isPurchase =
            letter.kind == MailBase::Game && (subType == MailBase::Purchase || subType == MailBase::LastingPurchase);
        if (const auto* offer = isPurchase && letter.offer > 0 ? CodaCashItemTemplate::find(letter.offer) : nullptr)
            events.push_back(paymentFor(*offer));
        // The mail pointer mustn't be used after this, as the mailbox may have held the last
        // reference.
        mailbox.deleteMail(letter.id, letter.kind);
    }
    if (!events.empty()) BrightmereHelper::trackEvent(events);
}

// Each item once.
std::vector<ItemCount> sumOf(const std::vector<Claimed>& letters)
{
    // Keeps the order of first appearance. One letter with 2 of item 10 and 1 of item 11, and
    // another with 3 of item 10, make 5 of item 10 and 1 of item 11.
    std::vector<ItemCount> sum;
    for (const Claimed& letter : letters) {
        for (const auto& [itemId, count] : letter.items) {
            const auto known = std::ranges::find(sum, itemId, &ItemCount::itemId);
            if (known == sum.end())
                sum.push_back({itemId, count});
            else
                known->count += count;
        }
    }
    return sum;
}

// One letter or several: they differ in the request, and in how the reply lists them. What several bring isn't known
// before.
void claim(const char* path, ValueMap parameters, bool several, std::function<std::vector<Claimed>(const Json&)> read,
           std::vector<ItemCount> promised = {})
{
    // Shared because the callbacks outlive this call: book fills it, tell reads it.
    const auto letters = std::make_shared<std::vector<Claimed>>();
    const auto book = [letters, read](const Json& reply, Receipt& receipt) {
        *letters = read(reply);
        receipt.rewards = sumOf(*letters);
    };
    // Deletes first, so that listeners find the mailbox without the claimed letters.
    const auto tell = [letters, several](const Receipt&) {
        trackAndDelete(*letters);
        Events::get().dispatch("EVENT_MAIL_RECEIVED_REFRESH");
        if (several) Events::get().dispatch("EVENT_GET_ALL_MAIL_REWARDS_REFRESH");
        Events::get().dispatch("EVENT_NEW_MAIL_NOTIFY");
    };
    // A letter claimed already or expired gets a text of its own. Stamina is added to the request
    // for one letter, not for several.
    makeDeal({.send = countsOnce(path, std::move(parameters), {.addStamina = !several}),
              .error = GameErrorCode::MailAttachment,
              .promised = std::move(promised),
              .refusals = {{ClaimedAlready, "2204"}, {Expired, "2205"}},
              .rewardsKey = "",
              .book = book,
              .report = tell});
}

std::vector<Claimed> readSeveral(const Json& reply)
{
    std::vector<Claimed> letters;
    // The names are data here: {"4": {"17": {"reward": ...}}} is letter 17 of kind 4. Without
    // "param" its offer is -1.
    for (const Json& kind : reply.get("attachment"))
        for (const Json& letter : kind)
            letters.push_back({static_cast<MailType>(leadingInt(kind.name())), leadingInt(letter.name()),
                               letter.getInt("param", -1), readItems(letter.find("reward"))});
    return letters;
}

} // namespace

void MailManager::reqMailsDetail(int id, MailType type)
{
    // The callback holds this reference too, so the mail outlives a deletion while the reply is
    // under way.
    const Ref<MailBase> mail = getMail(id, type);
    if (!mail) return;
    // Marked before the text has arrived, and it stays so if the request fails.
    mail->read = true;
    if (!mail->content.empty()) {
        Events::get().dispatch("EVENT_SHOW_MAIL_CONTENT", mail);
    } else if (const Paths* paths = pathsOf(type)) {
        ValueMap parameters{{"id", id}};
        // Notices and system mails share one path, and for them the subType goes along.
        if (type == MailBase::Notify || type == MailBase::System) parameters.emplace("type", mail->subType);
        NetworkDataHelper::sendMessage(paths->detail, parameters,
                                       [mail](int code, const Json* data) { onMailsDetail(code, data, mail); },
                                       {.addUserCode = true,
                                        .addToken = true,
                                        .addTransactionId = true,
                                        .showCoverLayer = true,
                                        .isQuestion = true});
    }
    // Goes out whenever the mail exists and doesn't wait for the reply, since the number of unread
    // mails may have changed already.
    Events::get().dispatch("EVENT_NEW_MAIL_NOTIFY");
}

void MailManager::reqgetMailReward(const MailBase& mail)
{
    const Paths* paths = pathsOf(mail.mailType);
    if (!paths) return;
    // Takes kind and id by value: mail is a reference that may be gone when the reply comes, and
    // they aren't read from the reply.
    const auto read = [kind = mail.mailType, id = mail.id](const Json& reply) {
        return std::vector<Claimed>{{kind, id, reply.getInt("param", -1), readItems(reply.find("attachment"))}};
    };
    claim(paths->claim, {{"id", mail.id}, {"type", static_cast<int>(mail.mailType)}}, false, read, mail.attachments);
}

void MailManager::getAllMailRewardsReq(const Mails& mails)
{
    // In the order of their ids, so that a second try is the same request however the list is sorted by then.
    std::map<int, std::set<int>> ids;
    // Map and set sort the ids and drop doubles: 5, 2 and 5 of kind 8 become {"8": [2, 5]}.
    for (const MailBase* mail : mails) ids[mail->mailType].insert(mail->id);
    ValueMap byKind;
    for (const auto& [kind, list] : ids) byKind.emplace(std::to_string(kind), ValueList(list.begin(), list.end()));
    claim("/getallmailrewards", {{"mails", byKind}}, true, readSeveral);
}

// --- the gifts of friends ---

void MailManager::receiveGifts(const Mails& gifts, bool sendBack, std::function<void(const Gifts&)> done)
{
    std::vector<std::pair<int, int>> mails;
    // Leaves out what isn't a FriendMail, as the request needs a senderId.
    for (const MailBase* mail : gifts)
        if (const auto* gift = dynamic_cast<const FriendMail*>(mail)) mails.emplace_back(gift->id, gift->senderId);
    const auto send = [mails, sendBack](ReplyCallback reply) {
        // Read when the request is sent, not when the gifts were chosen.
        const int stamina = owned(ItemId::Stamina);
        NetworkDataHelper::receiveFriendStamina(mails, int{sendBack}, stamina, std::move(reply));
    };
    const auto received = std::make_shared<Gifts>();
    const auto book = [mails, received](const Json& reply, Receipt& receipt) {
        received->stamina = bounded::amount(reply.getInt("total"));
        received->sentBack = static_cast<int>(FriendManager::instance()->bookSentStamina(reply).size());
        receipt.rewards = {{ItemId::Stamina, received->stamina}};
        GameManager::getInstance()->friendAcceptStamina -= received->stamina;
        // The stamina is booked as one total, so all the mails asked for leave together.
        for (const auto& [id, giver] : mails) getInstance()->deleteMail(id, MailBase::Friend);
    };
    const auto tell = [received](const Receipt&) {
        Events::get().dispatch("EVENT_NEW_MAIL_NOTIFY");
        BrightmereHelper::trackSingleEvent("gotEnergy", {received->stamina, "8"});
    };
    makeDeal({.send = send,
              .error = GameErrorCode::ReceiveStamina,
              .book = book,
              .report = tell,
              .onGranted =
                  [received, done = std::move(done)](const Receipt&) {
                      if (done) done(*received);
                  },
              .show = Deal::Show::ByScreen});
}
