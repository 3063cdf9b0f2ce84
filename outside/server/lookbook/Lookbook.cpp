/*
 * Stores posts and messages as rows of the world, while sets of their ids in each player's
 * Lookbook say whose they are and who can see them. Both sides have to change together, since
 * readers look up the rows of these ids without checking for gaps. So publish() and leaveMessage()
 * give an id and enter it in the books, and removePost() and removeMessage() take it out again
 * before the row goes. Follows and blocks are likewise kept in the books of both players. Requests
 * first ask refusalAbout() or findPost(), then change something, and describe() turns the result
 * into a reply.
 */
#include "outside/server/lookbook/Lookbook.h"

#include "outside/server/Rules.h"

#include <algorithm>
#include <charconv>
#include <sstream>
#include <utility>

namespace outside {

namespace {

constexpr std::size_t mostNotifications = 100;
constexpr std::size_t mostMessages = 1000; // under a post, and on a board: others may write as many as they like

// The counters are raised before use, so ids begin at 1 and don't come back after a removal. A set
// of ids is therefore in order of age, on which newestOf() and the trimming in leaveMessage()
// depend.
struct LastIds {
    static constexpr auto word = "lookbookIds";
    int64_t post = 0, message = 0;

    static void members(auto& last, auto member) { member("post", last.post), member("message", last.message); }
};

Lookbook& bookOf(World& world, int code) { return world.players.at(code).state<Lookbook>(); }

// Nobody makes herself popular.
void score(World& world, int giver, int receiver, int points)
{
    if (giver == receiver) return;
    world.rows<Popularity>()[giver].given += points;
    world.rows<Popularity>()[receiver].received += points;
}

// Nobody is told of her own message. An owner who is also the one answered hears of it once, as
// the answered one. The message needs its id before this is called.
void announce(World& world, const PostMessage& message, int owner)
{
    const auto tell = [&](int code, std::string target) {
        if (code == message.writer) return;
        notify(world.players.at(code), {.type = Notification::Message,
                                        .informer = message.writer,
                                        .time = message.time,
                                        .target = std::move(target),
                                        .content = message.text});
    };
    const std::string post = std::to_string(message.post);
    if (owner != message.addressee) tell(owner, post);
    // An answer to player 7 with id 30 under post 12 has the target "7_12_30"; the owner just gets
    // "12".
    if (message.addressee)
        tell(message.addressee, std::to_string(message.addressee) + '_' + post + '_' + std::to_string(message.id));
}

} // namespace

// --- looking ---

const Lookbook& lookbookOf(const Player& player) { return player.state<Lookbook>(); }

const Player* playerOf(const World& world, int code)
{
    const Player* player = world.look(code);
    return player && player->hasSave ? player : nullptr;
}

int refusalAbout(const Call& call, int code)
{
    constexpr int notThere = 1;
    // The values of Block serve as answers here: 0 lets the request go on, 10 and 11 refuse it,
    // and 1 stays apart from them. Looking in the sender's book is enough, because block() writes
    // to both.
    return playerOf(call.world, code) ? static_cast<int>(lookbookOf(call.player()).blockWith(code)) : notThere;
}

int refusalAbout(const Call& call, const Post* post)
{
    constexpr int gone = 1;
    return post ? refusalAbout(call, post->owner) : gone;
}

const Post* findPost(const World& world, std::string_view text)
{
    int64_t id = 0;
    std::from_chars(text.data(), text.data() + text.size(), id);
    // Comparing the number with the text again lets only the exact form through: "007", "12x", the
    // empty text and numbers too large for 64 bits all end as null.
    return std::to_string(id) == text ? world.rows<Post>().look(id) : nullptr;
}

// Follows the posts that she has now, so a removed post takes its share away. The points kept by
// score() stay.
int64_t popularityOf(const World& world, const Player& player)
{
    int64_t sum = 0;
    for (const int64_t id : lookbookOf(player).posts) sum += world.rows<Post>().at(id).popularity();
    return sum;
}

// The result holds references to the world and to both books, so it may be used only while these
// last. A block in either direction, between the writer and the sender or the writer and the host,
// hides the message.
std::function<bool(int64_t)> readableAt(const Call& call, const Player& host)
{
    return [&world = std::as_const(call.world), &own = lookbookOf(call.player()),
            &hosts = lookbookOf(host)](int64_t message) {
        const int writer = world.rows<PostMessage>().at(message).writer;
        return own.blockWith(writer) == NoBlock && hosts.blockWith(writer) == NoBlock;
    };
}

std::vector<int64_t> newestOf(const std::set<int64_t>& ids, int first, int count,
                              const std::function<bool(int64_t)>& passes)
{
    std::vector<int64_t> page;
    int passed = 0;
    // first counts only ids that pass. Of 1 to 6, when the even ones pass, first 1 and count 2
    // skip 6 and give 4 and 2.
    for (auto id = ids.rbegin(); id != ids.rend() && std::ssize(page) < count; ++id)
        if (passes(*id) && passed++ >= first) page.push_back(*id);
    return page;
}

Outfit outfitOf(const std::string& text)
{
    Outfit outfit;
    std::istringstream entries(text);
    for (std::string name, value; std::getline(entries, name, ':') && std::getline(entries, value, ';');) {
        int item = 0;
        std::from_chars(value.data(), value.data() + value.size(), item);
        // An entry counts only when its name fits its item: 320001 / 10000 is 32, so "32:320001"
        // is worn, while "33:320001" and "skin:2" are left out. The last entry may lack its
        // semicolon.
        if (isClothing(item) && name == std::to_string(item / 10000)) outfit.worn[item / 10000] = item;
    }
    return outfit;
}

// --- changing ---

Post& publish(World& world, Post post)
{
    // The id is kept apart and the owner's book filled first, because post is moved from in the
    // last step.
    const int64_t id = post.id = ++world.state<LastIds>().post;
    bookOf(world, post.owner).posts.insert(id);
    return world.rows<Post>()[id] = std::move(post);
}

// Type and origin in the view are set here, whatever the caller has put there. The photo is
// published before the partner is told, as the notification points to its new id.
const Post& publishGroupPhoto(World& world, int owner, Composition view, const Post& origin, int64_t now, bool tells)
{
    view.type = Composition::GroupPhoto;
    view.origin = std::to_string(origin.id);
    view.originTime = origin.time;
    const Post& photo = publish(world, {.owner = owner, .time = now, .view = toJson(view), .partner = origin.owner});
    if (tells)
        notify(world.players.at(origin.owner),
               {.type = Notification::GroupPhoto, .informer = owner, .time = now, .target = std::to_string(photo.id)});
    return photo;
}

void takeOutPartner(World& world, Post& photo)
{
    // This must come before partner is cleared below, or it would be noted in the wrong book.
    Lookbook::remember(bookOf(world, photo.partner).photosLeft, photo.id);
    Composition view;
    fromJson(photo.view, view);
    // The owner's models are 101 and below, so of 100, 101, 102 and 103 the last two go. Clothing
    // shares the keys of placed and has numbers above 101 too, hence the second condition.
    const auto isPartner = [](const auto& entry) {
        return entry.first > Composition::firstModel && !isClothing(entry.first);
    };
    std::erase_if(view.placed, isPartner);
    std::erase_if(view.outfits, isPartner);
    view.type = Composition::OwnPost;
    view.origin = {};
    view.originTime = 0;
    photo.view = toJson(view);
    photo.partner = 0;
}

void removePost(World& world, int64_t id)
{
    // A copy, because removeMessage() erases from the row's own set of messages and would break a
    // loop over it. Group photos made with this post keep its id as their origin.
    const Post post = world.rows<Post>().at(id);
    for (const int64_t message : post.messages) removeMessage(world, message);
    bookOf(world, post.owner).posts.erase(id);
    world.rows<Post>().erase(id);
}

// A repeated like keeps its first time. everLiked is separate from the post's likes, so one that
// has left them and comes again brings no second point.
bool like(World& world, Player& player, int64_t post, int64_t now)
{
    Post& liked = world.rows<Post>().at(post);
    liked.likes.try_emplace(player.code, now);
    const bool isFirst = player.state<Lookbook>().everLiked.insert(post).second;
    if (isFirst) score(world, player.code, liked.owner, pointsOfLike);
    return isFirst;
}

// A post has one entry for each giver and kind. A repeat would only move its time, yet score and
// notify again, so the caller has to rule that out.
void present(World& world, int giver, int64_t id, Present kind, int64_t now)
{
    const bool isSmall = kind == Present::Small;
    Post& post = world.rows<Post>().at(id);
    (isSmall ? post.presents1 : post.presents2)[giver] = now;
    score(world, giver, post.owner, isSmall ? pointsOfSmallPresent : pointsOfLargePresent);
    notify(world.players.at(post.owner), {.type = isSmall ? Notification::Present1 : Notification::Present2,
                                          .informer = giver,
                                          .time = now,
                                          .target = std::to_string(id)});
}

// Both sets must agree, since replies read the following of one player or the followers of the
// other. Repeating it changes nothing.
void follow(World& world, int follower, int followed)
{
    bookOf(world, follower).following.insert(followed);
    bookOf(world, followed).followers.insert(follower);
}

void unfollow(World& world, int follower, int followed)
{
    bookOf(world, follower).following.erase(followed);
    bookOf(world, followed).followers.erase(follower);
}

// Messages already written stay in place; readableAt() hides them while the block lasts. Only the
// blocker's notifications are cleared, the other player keeps hers.
void block(World& world, int blocker, int blocked)
{
    unfollow(world, blocker, blocked);
    unfollow(world, blocked, blocker);
    bookOf(world, blocked).blockedBy.insert(blocker);
    Lookbook& book = bookOf(world, blocker);
    book.blocked.insert(blocked);
    std::erase_if(book.notifications, [blocked](const Notification& it) { return it.informer == blocked; });
    // Neither finds the other's photos any more, to leave them herself.
    for (const auto& [owner, partner] : {std::pair(blocker, blocked), {blocked, blocker}})
        for (const int64_t id : bookOf(world, owner).posts)
            if (Post& post = world.rows<Post>().at(id); post.partner == partner) takeOutPartner(world, post);
}

// Lifts one direction only: if both have blocked each other, the other block still stands. Follows
// and group photos don't come back, but hidden messages can be read again.
void unblock(World& world, int blocker, int blocked)
{
    bookOf(world, blocker).blocked.erase(blocked);
    bookOf(world, blocked).blockedBy.erase(blocker);
}

const PostMessage& leaveMessage(World& world, PostMessage message)
{
    const int64_t id = message.id = ++world.state<LastIds>().message;
    Post& post = world.rows<Post>().at(message.post);
    post.messages.insert(id);
    for (const int reader : {post.owner, message.addressee}) {
        if (!reader) continue;
        // Owner and answered player may be the same, in which case the second insert does nothing.
        // What falls off a full board still stands under its post.
        std::set<int64_t>& board = bookOf(world, reader).board;
        board.insert(id);
        if (board.size() > mostMessages) board.erase(board.begin());
    }
    announce(world, message, post.owner);
    // With the 1001st message the oldest goes. The new one has the greatest id, so it is never the
    // one removed here, before its row exists.
    if (post.messages.size() > mostMessages) removeMessage(world, *post.messages.begin());
    return world.rows<PostMessage>()[id] = std::move(message);
}

// A full board may have dropped the id before; erasing it again does no harm. Notifications about
// the message stay.
void removeMessage(World& world, int64_t id)
{
    const PostMessage message = world.rows<PostMessage>().at(id);
    Post& post = world.rows<Post>().at(message.post);
    post.messages.erase(id);
    for (const int reader : {post.owner, message.addressee})
        if (reader) bookOf(world, reader).board.erase(id);
    world.rows<PostMessage>().erase(id);
}

void notify(Player& player, Notification notification)
{
    Lookbook& book = player.state<Lookbook>();
    // Numbers are counted for each player and go on after old entries have gone, so they stay
    // distinct within her list.
    notification.id = ++book.lastNotification;
    book.notifications.push_back(std::move(notification));
    if (book.notifications.size() > mostNotifications) book.notifications.erase(book.notifications.begin());
}

// --- replies ---

JsonObject describe(const Call& call, const Post& post)
{
    const World& world = call.world;
    const Player &owner = world.players.at(post.owner), &viewer = call.player();
    JsonObject it;
    it("tm", post.time), it("view", post.view), it("label", post.tags);
    it("pid", owner.code), it("pname", owner.name), it("plv", owner.count(PlayerLevel));
    it("avatar_frame_id", owner.frame), it("user_info", owner.image);
    // Comments are counted as this viewer can read them, so two viewers may see different numbers
    // for one post.
    it("like", post.likes.size()), it("com", std::ranges::count_if(post.messages, readableAt(call, owner)));
    it("pre1", post.presents1.size()), it("pre2", post.presents2.size());
    it("blike", post.likes.contains(viewer.code));
    it("bpre1", post.presents1.contains(viewer.code)), it("bpre2", post.presents2.contains(viewer.code));
    it("bfollow", lookbookOf(viewer).following.contains(owner.code));
    // Left out for a post without a partner, which is also how a photo looks after
    // takeOutPartner().
    if (const Player* partner = playerOf(world, post.partner)) it("gp_id", partner->code), it("oname", partner->name);
    // Goes by the entry alone, so the fields are also sent after the event has ended. spont_user
    // is the viewer's own code if she has voted, otherwise 0.
    if (post.event > 0) {
        it("spont_atvid", post.event), it("spont_atv_begain_time", post.eventBegan);
        it("spont_user", post.voters.contains(viewer.code) ? viewer.code : 0), it("flag_show", 0);
    }
    return it;
}

JsonObject describe(const Call& call, const std::vector<const Post*>& posts)
{
    JsonObject list;
    for (const Post* post : posts) list(std::to_string(post->id), describe(call, *post));
    return list;
}

JsonObject describe(const Call& call, const PostMessage& message)
{
    const World& world = call.world;
    const Player& writer = world.players.at(message.writer);
    JsonObject it;
    it("id", message.id), it("msg_id", std::to_string(message.id)), it("tm", message.time), it("msg", message.text);
    it("msguid", writer.code), it("msgname", writer.name), it("msglvl", writer.count(PlayerLevel));
    it("avatar_frame_id", writer.frame), it("user_info", writer.image);
    // The post's row is there as long as the message is, because removePost() removes the messages
    // first.
    it("logid", std::to_string(message.post)), it("logtm", world.rows<Post>().at(message.post).time);
    if (const Player* addressee = playerOf(world, message.addressee))
        it("msgeduid", addressee->code), it("msgedname", addressee->name);
    return it;
}

JsonObject describeInLookbook(const Call& call, const Player& player)
{
    const Lookbook& book = lookbookOf(player);
    JsonObject it;
    it("nick", player.name), it("level", player.count(PlayerLevel));
    it("frame_id", player.frame), it("image", player.image);
    it("ficount", book.following.size()), it("fecount", book.followers.size());
    it("bfollow", book.followers.contains(call.player().code));
    return it;
}

} // namespace outside
