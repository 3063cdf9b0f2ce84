// Messages under posts, and the notifications of the lookbook.
#include "config/TextRules.h"
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/lookbook/Lookbook.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace outside {

namespace {

// Handles the messages under posts and a player's notifications, and each handler returns 0 or a
// code that tells the client why it refused. Both message lists go through showMessages, which
// shows and counts only what readableAt lets the caller see. Adding and deleting finish their
// checks before they change the world. Deleted ids are kept in the caller's lookbook so that a
// repeated request still succeeds. Notifications age out when they are read, not when they are
// stored.
enum Code { Done = 0, NotThere = 1, NoMessage = 2, NotForHer = 4 };
constexpr int messagesAPage = 10, notificationLife = 30 * secondsADay;

// --- messages ---

// The page of these messages that "idx" names, and how many of them she may see in all.
void showMessages(Call& call, const std::set<int64_t>& ids, const Player& host)
{
    const auto& all = std::as_const(call.world).rows<PostMessage>();
    const auto isShown = readableAt(call, host);
    JsonObject messages;
    // Rows are fetched without a check for absent ones, so the set may only hold ids of messages
    // that still exist.
    for (const int64_t id : newestOf(ids, call.number("idx"), messagesAPage, isShown))
        messages(std::to_string(id), describe(call, all.at(id)));
    call.reply("msgs", messages);
    // Counted over the whole set with the same predicate as the page, so that total and pages
    // agree.
    call.reply("total", std::ranges::count_if(ids, isShown));
}

// A board is shown to its owner alone, so she is both the reader and the host here.
int getBoard(Call& call)
{
    if (call.number("uid") != call.player().code) return NotForHer;
    showMessages(call, lookbookOf(call.player()).board, call.player());
    return Done;
}

// By its id alone: notifications don't know its time.
int getMessagesOfPost(Call& call)
{
    const Post* post = findPost(call.world, call.text("logid"));
    if (const int refusal = refusalAbout(call, post)) return refusal;
    // The post and its owner are dereferenced unchecked, so refusalAbout has to turn down a null
    // post first.
    showMessages(call, post->messages, *playerOf(call.world, post->owner));
    call.reply("uinfo", describe(call, std::vector{post}));
    return Done;
}

int addMessage(Call& call)
{
    const int own = call.player().code, addressee = call.number("cid");
    const std::string text = call.text("msg");
    const Post* post = findPost(call.world, call.text("logid"));
    if (!post) return NotThere;
    if (text_rules::isBlank(text)) return NoMessage;
    if (addressee != 0 && !playerOf(call.world, addressee)) return NotForHer;
    // Both the post's owner and the one addressed are tested. The Block itself becomes the reply
    // code, and only 0 lets the loop go on.
    for (const int other : {post->owner, addressee})
        if (const Block block = lookbookOf(call.player()).blockWith(other)) return block;

    const int64_t id =
        leaveMessage(call.world,
                     {.post = post->id, .time = call.now, .writer = own, .addressee = addressee, .text = text})
            .id;
    // As the client counts: not what she answers from her own board, nor an answer to herself.
    if (post->owner != own && call.number("uid") != own && addressee != own) count(call, Task::PostComment);
    call.reply("id", id);
    call.reply("msgid", std::to_string(id));
    return Done;
}

// The writer and the owner of the post remove a message for everybody. Anyone else can only take
// it off her own board, and is refused if it isn't there.
int deleteMessage(Call& call)
{
    const World& world = call.world;
    // Text that doesn't begin with a number gives 0, and the lookup below then decides.
    const int64_t id = std::strtoll(call.text("msgid").c_str(), nullptr, 10);
    // Must come before the lookup: after a removal the row is gone, and a repeated request would
    // get NotThere.
    if (std::ranges::count(lookbookOf(call.player()).deleted, id)) return Done;
    const PostMessage* message = world.rows<PostMessage>().look(id);
    if (!message) return NotThere;
    const int own = call.player().code;
    if (message->writer == own || world.rows<Post>().at(message->post).owner == own) removeMessage(call.world, id);
    // An answer under somebody else's post stays there, but she needn't keep it on her board.
    else if (!call.player().state<Lookbook>().board.erase(id))
        return NotForHer;
    Lookbook::remember(call.player().state<Lookbook>().deleted, id);
    return Done;
}

// --- notifications ---

int getNotifications(Call& call)
{
    const Lookbook& book = lookbookOf(call.player());
    JsonObject list;
    for (const Notification& notification : book.notifications) {
        // A notification 29 days old has one day left; at exactly 30 days it is no longer sent,
        // though it stays in the list.
        const int64_t left = notification.time + notificationLife - call.now;
        if (left <= 0 || book.blockWith(notification.informer) != NoBlock) continue;
        JsonObject it;
        it("type", notification.type), it("informer", notification.informer);
        // The informer may be unknown to the world; the entry is then sent without name and level.
        if (const Player* informer = call.world.look(notification.informer))
            it("name", informer->name), it("lvl", informer->count(PlayerLevel));
        it("ntftime", notification.time), it("ntfcd", left), it("is_notifiyed", notification.read);
        it("ntfcon", notification.target), it("content", notification.content);
        list(std::to_string(notification.id), it);
    }
    call.reply("notifies", list);
    return Done;
}

int readNotifications(Call& call)
{
    const auto isNamed = [ids = call.get<std::set<int>>("ids")](const Notification& it) { return ids.contains(it.id); };
    auto& notifications = call.player().state<Lookbook>().notifications;
    // Erasing comes first, so the loop below finds none of the named ones left to mark.
    if (call.number("is_del")) std::erase_if(notifications, isNamed);
    // The "or" keeps those read that were read before and aren't named now.
    for (Notification& notification : notifications) notification.read |= isNamed(notification);
    return Done;
}

constexpr Endpoint endpoints[] = {
    {"/lbgetmessage", "uid:i idx:i", getBoard},
    {"/lbgetmessageinfo", "idx:i logid:t logtm:i", getMessagesOfPost},
    {"/lbaddmessage", "uid:i cid:i msg:t80 logid:t logtm:i tranid:t", addMessage},
    {"/lbdeletemessage", "msgid:t", deleteMessage},
    {"/lbgetnotify", "num:i", getNotifications},
    {"/lbreadnotify", "ids:[] is_del:i", readNotifications},
};

} // namespace

Feature lookbookMessagesFeature() { return {.endpoints = endpoints}; }

} // namespace outside
