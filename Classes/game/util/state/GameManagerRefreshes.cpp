// What the game asks the server for between two saves.

#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/ConfigTable.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "events/ActivityHelper.h"
#include "mail/MailManager.h"

using engine::Json;

namespace {

enum LoadingContent : int { Contest = 1, Self = 2 };

// A skin and a list of items, of which only clothes count.
ClothesSet outfitOf(const Json& json)
{
    ClothesSet outfit;
    outfit.skin = json.getInt("skin", 1);
    // The item type is the id without its last four digits: 10023 / 10000 gives 1, which is then
    // mapped to a dress slot. Items that aren't clothes are skipped before that.
    for (const Json& item : json.get("items"))
        if (const int id = item.asInt(); isDressItem(id)) outfit.setItem(ItemTypeToDressType(id / 10000), id);
    return outfit;
}

// --- notices of the lookbook ---

enum NoticeType : int { BoardMessage = 5, PostMessage = 9 };

// Type 5 is left out on purpose: it uses the same "ntfcon" field, but for a key and not for text.
bool hasText(int type) { return type == 3 || type == 4 || (type >= 6 && type <= 8); }

// The server sends the remaining life of a notice in seconds, and it is stored as a point in time:
// with now at 1000000 and "ntfcd" at 600, it expires at 1000600. Without "ntfcd" it lives for 30
// days, 2592000 seconds. The notice's id is the name of its JSON entry.
LookBookNotifyStruct noticeOf(const Json& json, int now)
{
    constexpr int month = 30 * 24 * 3600;
    LookBookNotifyStruct notice{.id = leadingInt(json.name()),
                                .informer = json.getInt("informer"),
                                .name = json.getText("name"),
                                .level = json.getInt("lvl", 1),
                                .type = json.getInt("type"),
                                .noticeText = {},
                                .noticeTime = 0,
                                .targetKey = {},
                                .notifyTime = bounded::time(json.getInt("ntftime")),
                                .expireTime = now + bounded::amount(json.getInt("ntfcd", month)),
                                .content = json.getText("content"),
                                .read = json.getInt("is_notifiyed") != 0};
    if (hasText(notice.type)) {
        notice.noticeText = json.getText("ntfcon");
        notice.noticeTime = bounded::time(json.getInt("contime"));
    }
    if (notice.type == BoardMessage) {
        notice.targetKey = json.getText("ntfcon");
        // A key with fewer than two underscores has at most two parts, and its notice becomes type
        // 9: "77_12" is changed, "77_12_5" stays type 5. Since readNotices drops a 9 that comes
        // from the server, this is where that type arises.
        if (std::ranges::count(notice.targetKey, '_') < 2) notice.type = PostMessage;
    }
    return notice;
}

// --- events of the whole server ---

ReplyCallback storeTotals(int eventId)
{
    // The event id is captured by value because the reply arrives after storeTotals has returned.
    // Both totals are stored before the event goes out, so listeners read the new numbers. A
    // failed or empty reply leaves the old ones and sends nothing.
    return [eventId](int code, const Json* data) {
        if (code != ReplyCode::Success || !data) return;
        ActivityData& events = GameManager::getInstance()->activityData;
        events.setActivityPlane(eventId, bounded::amount(data->getInt("sum")), 0);
        events.setFullActivityPlane(eventId, bounded::amount(data->getInt("self_sum")));
        engine::Events::get().dispatch("activityRefrishTokenEvent");
    };
}

} // namespace

void GameManager::reqGetLoadingInfoData(int kind)
{
    // Each kind has a menu function of its own that must be unlocked; otherwise no request is sent
    // and what is held stays as it is.
    if (kind == Contest && !FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::FriendsAndContests)) return;
    if (kind == Self && !FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::LoadingInfo)) return;
    NetworkDataHelper::getLoadingInfoDataReq(kind, [](int code, const Json* data) {
        if (code != ReplyCode::Success || !data) return;
        // Both readers run whatever kind was asked for. The one whose part is missing gets null
        // and changes nothing.
        getInstance()->readContestSuits(data->find("compe_suits"));
        getInstance()->readSelfImage(data->find("self_image_suits"));
    });
}

void GameManager::clearLoadingInfo()
{
    // Marking both as used means that nothing fresh is held, so the next renewLoadingInfo asks for
    // both again.
    contestSuitsUsed = selfImageUsed = true;
    contestSuitsId = selfImageBackground = 0;
    contestSuits.clear();
    selfImageNick.clear();
    selfImageOutfit = {};
}

void GameManager::renewLoadingInfo()
{
    if (contestSuitsUsed) reqGetLoadingInfoData(Contest);
    if (selfImageUsed) reqGetLoadingInfoData(Self);
}

void GameManager::readContestSuits(const Json* suits)
{
    // Only the first contest is read. Its name is the contest's id, and the names inside it are
    // player ids: {"12": {"5": ...}} gives contest 12 with player 5. An empty object keeps the
    // former outfits and their used flag.
    const Json* contest = suits ? suits->firstChild() : nullptr;
    if (!contest) return;
    contestSuitsId = leadingInt(contest->name());
    contestSuitsUsed = false;
    contestSuits.clear();
    for (const Json& entry : *contest)
        contestSuits.push_back({leadingInt(entry.name()), entry.getText("nick"), outfitOf(entry)});
}

void GameManager::readSelfImage(const Json* image)
{
    constexpr int defaultBackground = 2000001;
    if (!image) return;
    selfImageUsed = false;
    selfImageNick = image->getText("nick");
    selfImageBackground = image->getInt("bg", defaultBackground);
    selfImageOutfit = outfitOf(*image);
}

void GameManager::setAllLookBookNotifiesRead()
{
    for (LookBookNotifyStruct& notice : lookbookNotifies) notice.read = true;
}

void GameManager::onGetLookBookNotifysReq(std::function<void(int)> done)
{
    const int now = ScheduleManager::getServerTime();
    // The request carries the number of notices held that haven't expired yet; expired ones stay
    // in the list but aren't counted.
    const auto known = std::ranges::count_if(
        lookbookNotifies, [&](const LookBookNotifyStruct& notice) { return notice.expireTime > now; });
    NetworkDataHelper::lbGetNotifysReq(static_cast<int>(known), [done = std::move(done)](int code, const Json* data) {
        // A failure keeps the notices held. The event and the callback follow in either case,
        // after the list has been replaced, so a waiting screen hears of failures too.
        if (code == ReplyCode::Success) getInstance()->readNotices(data ? data->find("notifies") : nullptr);
        engine::Events::get().dispatch("LookBookNotify");
        if (done) done(code);
    });
}

void GameManager::readNotices(const Json* notices)
{
    // Clearing comes before the null check, so a successful reply without notices empties the
    // list.
    lookbookNotifies.clear();
    if (!notices) return;
    const int now = ScheduleManager::getServerTime();
    for (const Json& json : *notices) {
        const int type = json.getInt("type");
        // The type is checked as the server sent it, before noticeOf may change it. Other types
        // are dropped.
        if (hasText(type) || type == BoardMessage) lookbookNotifies.push_back(noticeOf(json, now));
    }
}

void GameManager::refreshMailList(bool silent) { MailManager::getInstance()->reqGetMails({}, silent); }

void GameManager::refreshFullServerEvent()
{
    // An id of 0 or less means that no such event is open, and nothing is asked.
    if (const int event = ActivityHelper::getOpenFullServerActivityId(); event > 0)
        NetworkDataHelper::getFullServerActivityInfo(event, storeTotals(event));
}

void GameManager::refreshFullServerBuyPackage()
{
    const std::vector<int> events = ActivityHelper::getOpenActivitysByType(ActivityType::FullServerPackages);
    // If several of these events are open, only the first is asked about.
    if (!events.empty())
        NetworkDataHelper::getFullServerBuyPackageActivityInfo(events.front(), storeTotals(events.front()));
}
