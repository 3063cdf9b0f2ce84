/*
 * Turns the members of lookbook replies into plain records for players, messages, and likes or
 * comments. The constructors read the fields straight into their initializer lists, with outfits
 * going through one helper. The summary of a post's likes reads its attribute the same way as a
 * post does and then adds an item for each row.
 */
#include "Classes/game/lookbook/post/LookBookRecords.h"

#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/ConfigTable.h"
#include "engine/data/Json.h"

using engine::Json;

namespace {

// Wraps the parser's output parameter into a return value, which the initializer lists below need.
ClothesSet outfitOf(const Json& json)
{
    ClothesSet outfit;
    NetworkDataHelper::parseClothesSet(json, outfit);
    return outfit;
}

// Comment types count up from FirstComment, which is 101: type 103 takes the third text, 700045,
// and 108 the last. Likes, presents and unknown types such as 109 give an empty text.
std::string commentOf(int type)
{
    constexpr int texts[] = {700043, 700044, 700045, 700046, 700102, 700103, 700104, 700105};
    constexpr int first = LookBookCommentItemStruct::FirstComment;
    return type >= first && type < first + std::ssize(texts) ? TextHelper::translateEntryById(texts[type - first]) : "";
}

} // namespace

LookBookPlayerStruct::LookBookPlayerStruct(const Json& row)
    : playerId(leadingInt(row.name())), image(outfitOf(row.get("image"))), nick(row.getText("nick")),
      level(row.getInt("level", 1)), followingCount(bounded::amount(row.getInt64("ficount"))),
      followersCount(bounded::amount(row.getInt64("fecount"))), isFollowed(row.getInt("bfollow") != 0),
      avatarFrameId(row.getInt("frame_id"))
{
}

// On a player's board the row's own name is the id for deleting; under a post it comes from a
// field.
LookBookMessageStruct::LookBookMessageStruct(const Json& row, MessageSource from)
    : id(row.getInt("id")), msgId(from == PlayerBoard ? std::string(row.name()) : row.getText("msg_id")),
      senderId(row.getInt("msguid")), senderName(row.getText("msgname")), senderLevel(row.getInt("msglvl")),
      sentTime(bounded::time(row.getInt64("tm"))), messageText(TextHelper::inOneLine(row.getText("msg"))),
      addresseeId(row.getInt("msgeduid")),
      addresseeName(row.getText("msgedname")), post{row.getText("logid"), row.getInt("logtm")},
      avatarFrameId(row.getInt("avatar_frame_id")), senderOutfit(outfitOf(row.get("user_info"))), source(from)
{
}

// The text is derived from the type, so type has to stay declared before text in the struct.
LookBookCommentItemStruct::LookBookCommentItemStruct(const Json& row)
    : commentId(row.name()), giverId(row.getInt("pid")), giverName(row.getText("pname")), giverLevel(row.getInt("plv")),
      giveTime(bounded::time(row.getInt64("tm"))), type(row.getInt("type")),
      avatarFrameId(row.getInt("avatar_frame_id")), giverOutfit(outfitOf(row.get("user_info"))), text(commentOf(type))
{
}

LookBookCommentInfoStruct::LookBookCommentInfoStruct(const Json& info)
    : attribute(LookBookLogAttribute::read(info.getText("id"), info))
{
    for (const Json& row : info.get("cominfo")) items.emplace_back(row);
}
