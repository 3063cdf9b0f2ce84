/*
 * Reads posts from a reply and keeps them in lists, the newest first. A post is made from its JSON
 * member by init, which fills the attribute, then the event's fields, then the composition that it
 * inherits. LookBookLogAttribute::read takes only what posts share with the summaries of their
 * likes, so init adds the follow mark, avatar frame and outfit itself. Later replies update the
 * counters and marks through takeReactions.
 */
#include "Classes/game/lookbook/post/LookBookLogInfo.h"

#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "config/LookbookEventRules.h"
#include "engine/data/Json.h"

#include <algorithm>

using engine::Json;

namespace {

// The composition is taken by value, so clearing the cards leaves the post's own frame untouched.
std::string escapedWithoutFrame(LookBookComposition composition)
{
    composition.cards.clear();
    return composition.toEscaped();
}

} // namespace

// The id is passed in because it sits in different places: a post is named by it, while a summary
// has it in a field. Times and counters are read with 64 bits and go through bounded before they
// land in int fields.
LookBookLogAttribute LookBookLogAttribute::read(std::string logId, const Json& json)
{
    LookBookLogAttribute read;
    read.key = {std::move(logId), bounded::time(json.getInt64("tm"))};
    read.likeCount = bounded::amount(json.getInt64("like"));
    read.commentCount = bounded::amount(json.getInt64("com"));
    read.present1Count = bounded::amount(json.getInt64("pre1"));
    read.present2Count = bounded::amount(json.getInt64("pre2"));
    read.isLiked = json.getInt("blike") != 0;
    read.gavePresent1 = json.getInt("bpre1") != 0;
    read.gavePresent2 = json.getInt("bpre2") != 0;
    read.commentMark = json.getInt("bcom");
    read.ownerId = json.getInt("pid");
    read.ownerName = json.getText("pname");
    read.ownerLevel = json.getInt("plv", 1);
    return read;
}

bool LookBookLogAttribute::isSelf() const { return ownerId == GameManager::getInstance()->playerData.userCode; }

// Assigning the whole attribute instead would lose data: one that comes straight from read() has
// no follow mark, avatar frame or outfit, and would reset them here.
void LookBookLogAttribute::takeReactions(const LookBookLogAttribute& newer)
{
    likeCount = newer.likeCount;
    commentCount = newer.commentCount;
    present1Count = newer.present1Count;
    present2Count = newer.present2Count;
    isLiked = newer.isLiked;
    gavePresent1 = newer.gavePresent1;
    gavePresent2 = newer.gavePresent2;
    commentMark = newer.commentMark;
}

// --- a post ---

LookBookLogInfo* LookBookLogInfo::createWithJson(const Json* member)
{
    return member ? engine::create<LookBookLogInfo>(*member) : nullptr;
}

bool LookBookLogInfo::init(const Json& member)
{
    attribute = LookBookLogAttribute::read(std::string(member.name()), member);
    attribute.isFollowed = member.getInt("bfollow") != 0;
    attribute.avatarFrameId = member.getInt("avatar_frame_id");
    NetworkDataHelper::parseClothesSet(member.get("user_info"), attribute.ownerOutfit);
    for (const Json& tag : member.get("label")) tagIds.push_back(tag.asInt());

    eventId = member.getInt("spont_atvid");
    eventBeginTime = bounded::time(member.getInt64("spont_atv_begain_time"));
    eventVoterId = member.getInt("spont_user");
    eventShowFlag = member.getInt("flag_show");

    // The view is a text that holds the composition. If it can't be read, the post keeps an empty
    // composition and init still succeeds. Only the inherited part is assigned, so the fields read
    // above stay.
    if (auto view = fromJson(member.get("view").asText())) LookBookComposition::operator=(std::move(*view));
    // The type belongs to the composition, so this has to come after the view is read.
    if (type == GroupPhoto) {
        coOwnerName = member.getText("oname");
        groupPhotoId = member.getInt("gp_id");
    }
    return true;
}

std::string LookBookLogInfo::toString() const { return escapedWithoutFrame(*this); }
std::string LookBookLogInfo::toStringRemovedGroupInfo() const { return escapedWithoutFrame(withoutPartner()); }

bool LookBookLogInfo::isEventOver() const
{
    // The event is over from the very moment when begin plus Duration is reached.
    return ScheduleManager::getServerTime() >= eventBeginTime + lookbook_events::Duration;
}

// --- a list of them ---

LookBookLogInfoVector LookBookLogInfoVector::createWithJson(const Json& posts)
{
    LookBookLogInfoVector list;
    // The member is never null here and init never fails; find and sortByTime rely on that and
    // read each post without a check.
    for (const Json& member : posts) list.emplace_back(LookBookLogInfo::createWithJson(&member));
    list.sortByTime();
    return list;
}

LookBookLogInfo* LookBookLogInfoVector::find(const std::string& logId) const
{
    const auto found = std::ranges::find(*this, logId, [](const auto& post) { return post->attribute.key.logId; });
    return found == end() ? nullptr : found->get();
}

// Posts of the same time keep their order: times 5, 9, 5 become 9, 5, 5 with the two fives as they
// came.
void LookBookLogInfoVector::sortByTime()
{
    std::ranges::stable_sort(*this, std::greater(), [](const auto& post) { return post->attribute.key.logTime; });
}

// isSelf goes by this id, so the call also decides which posts count as the player's own. Names
// and levels stay as they are.
void LookBookLogInfoVector::setUserId(int ownerId)
{
    for (const auto& post : *this) post->attribute.ownerId = ownerId;
}
