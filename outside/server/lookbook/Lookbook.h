#pragma once

#include "config/LookbookEventRules.h"
#include "config/LookbookRules.h"
#include "outside/server/Endpoint.h"

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

// The lookbook's records, and the rules by which they change: for endpoints and for the seeded players alike. Posts and
// messages are rows of the world, by their ids; the rest is each player's own.
namespace outside {

constexpr int freePostSlots = 12;

// What requests about another player answer while a block stands between the two.
enum Block { NoBlock = 0, HasBlocked = 10, IsBlocked = 11 };

// As requests name them.
enum class Present { Small = 1, Large = 2 };
constexpr int pointsOfLike = 1, pointsOfSmallPresent = 30, pointsOfLargePresent = 250;

// What a post shows, as it stands in its "view".
struct Composition {
    static constexpr int firstModel = 101; // the owner's further ones count down, the partner's up
    static constexpr int upright = 1;      // a crop
    enum Type { OwnPost = 1, GroupPhoto = 2 };

    struct Placed {
        int x = 0, y = 0, turn = 0, scale = 100, order = 1; // places in hundredths, scales in percent
        bool isMirrored = false;
        static void members(auto& it, auto member)
        {
            member("px", it.x), member("py", it.y), member("r", it.turn), member("s", it.scale);
            member("z", it.order), member("f", it.isMirrored);
        }
    };
    struct CardPart {
        int card = 0, order = 1;
        static void members(auto& part, auto member) { member("id", part.card), member("z", part.order); }
    };

    std::map<int, Placed> placed; // by item or model
    std::map<int, CardPart> cardParts;
    int background = 0;
    std::map<int, std::string> outfits; // by model, in their text form
    int type = OwnPost;
    std::string caption;
    int cropX = 40, cropY = 800, crop = 2;
    std::string origin; // the partner's post
    int64_t originTime = 0;

    static void members(auto& view, auto member)
    {
        member("info", view.placed), member("greetingcard", view.cardParts), member("bg", view.background);
        member("mc", view.outfits), member("type", view.type), member("text", view.caption);
        member("rx", view.cropX), member("ry", view.cropY), member("rtype", view.crop);
        member("ologid", view.origin), member("ologtm", view.originTime);
    }
};

struct Post {
    static constexpr auto word = "posts";
    using Givers = std::map<int, int64_t>; // who, and when

    int64_t id = 0; // on the wire it is a text
    int owner = 0;
    int64_t time = 0;
    std::string view;
    std::vector<int> tags;
    int partner = 0; // of a group photo
    Givers likes, presents1, presents2;
    std::set<int64_t> messages;

    // The event that it was entered in, if any.
    int event = 0;
    int64_t eventBegan = 0;
    std::set<int> voters;

    const Givers& giversOf(Present kind) const { return kind == Present::Small ? presents1 : presents2; }
    int64_t popularity() const
    {
        return pointsOfLike * std::ssize(likes) + pointsOfSmallPresent * std::ssize(presents1) +
               pointsOfLargePresent * std::ssize(presents2);
    }
    bool isInRunningEvent(int64_t now) const { return event > 0 && now < eventBegan + lookbook_events::Duration; }

    static void members(auto& post, auto member)
    {
        member("id", post.id), member("owner", post.owner), member("time", post.time), member("view", post.view);
        member("tags", post.tags), member("partner", post.partner), member("likes", post.likes);
        member("presents1", post.presents1), member("presents2", post.presents2), member("messages", post.messages);
        member("event", post.event), member("eventBegan", post.eventBegan), member("voters", post.voters);
    }
};

struct PostMessage {
    static constexpr auto word = "postMessages";
    int64_t id = 0, post = 0, time = 0;
    int writer = 0, addressee = 0; // the second one is answered
    std::string text;

    static void members(auto& it, auto member)
    {
        member("id", it.id), member("post", it.post), member("time", it.time), member("writer", it.writer);
        member("addressee", it.addressee), member("text", it.text);
    }
};

struct Notification {
    enum Type { Present1 = 3, Present2 = 4, Message = 5, GroupPhoto = 6, System = 7 };

    int id = 0, type = System, informer = 0;
    int64_t time = 0;
    std::string target, content;
    bool read = false;

    static void members(auto& it, auto member)
    {
        member("id", it.id), member("type", it.type), member("informer", it.informer), member("time", it.time);
        member("target", it.target), member("content", it.content), member("read", it.read);
    }
};

// The points that a player has got from others and given to them this week, by her code.
struct Popularity {
    static constexpr auto word = "popularity";
    using Key = int;
    int received = 0, given = 0;

    static void members(auto& it, auto member) { member("received", it.received), member("given", it.given); }
};

// A player's part in it all.
struct Lookbook {
    static constexpr auto word = "lookbook";
    int slots = freePostSlots, modelSlots = 0;
    std::set<int64_t> posts;
    std::set<int64_t> everLiked; // only the first like of a post counts for tasks
    std::set<int64_t> board;     // messages under her posts, and answers to her
    std::set<int> following, followers, blocked, blockedBy;
    std::vector<Notification> notifications;
    int lastNotification = 0;
    int64_t nextFreePresent = 0; // while her stock isn't full
    // The last messages that she has deleted and photos that she has left: she may ask for that again, when she has got
    // no answer.
    std::vector<int64_t> deleted, photosLeft;

    bool hasFreeSlot() const { return std::ssize(posts) < slots; }
    Block blockWith(int other) const
    {
        return blocked.contains(other) ? HasBlocked : blockedBy.contains(other) ? IsBlocked : NoBlock;
    }

    static void members(auto& book, auto member)
    {
        member("slots", book.slots), member("modelSlots", book.modelSlots), member("posts", book.posts);
        member("everLiked", book.everLiked), member("board", book.board), member("following", book.following);
        member("followers", book.followers), member("blocked", book.blocked), member("blockedBy", book.blockedBy);
        member("notifications", book.notifications), member("lastNotification", book.lastNotification);
        member("nextFreePresent", book.nextFreePresent);
        member("deleted", book.deleted), member("photosLeft", book.photosLeft);
    }
    static void remember(std::vector<int64_t>& done, int64_t id)
    {
        constexpr std::size_t most = 64;
        done.push_back(id);
        if (done.size() > most) done.erase(done.begin());
    }
};

// --- looking ---

const Lookbook& lookbookOf(const Player& player);
// Null for whoever doesn't play.
const Player* playerOf(const World& world, int code);
// What a request about that player answers: 1 unless she plays, or the block between her and the sender.
int refusalAbout(const Call& call, int code);
// The same of its owner; 1 when it is gone.
int refusalAbout(const Call& call, const Post* post);
// By its id as requests name it; null when it is gone.
const Post* findPost(const World& world, std::string_view id);
// Of all her posts.
int64_t popularityOf(const World& world, const Player& player);
// Whether the sender of a request can read a message on the host's side. What the host can't read there nobody can.
std::function<bool(int64_t)> readableAt(const Call& call, const Player& host);
// Ids, which grow with time, from the newest on: so many from that one, of those that pass.
std::vector<int64_t> newestOf(const std::set<int64_t>& ids, int first, int count,
                              const std::function<bool(int64_t)>& passes);

// What a model of a composition wears, from its text: "skin:2;32:320001;"
Outfit outfitOf(const std::string& text);
// A resident as she looks, before her own background.
Composition portraitOf(const Player& resident, const std::string& caption);

// --- changing; the callers have checked that it may be done ---

// It gets its id.
Post& publish(World& world, Post post);
// With the partner's post, whose owner may be told.
const Post& publishGroupPhoto(World& world, int owner, Composition view, const Post& origin, int64_t now, bool tells);
// It becomes a post of its owner alone.
void takeOutPartner(World& world, Post& photo);
// With its messages.
void removePost(World& world, int64_t id);
// True when she likes it for the first time; only that earns a point.
bool like(World& world, Player& player, int64_t post, int64_t now);
// The owner hears of it.
void present(World& world, int giver, int64_t post, Present kind, int64_t now);
void follow(World& world, int follower, int followed);
void unfollow(World& world, int follower, int followed);
// Ends following both ways, takes each out of the other's group photos, and the other one's notifications away.
void block(World& world, int blocker, int blocked);
void unblock(World& world, int blocker, int blocked);
// It gets its id, and the oldest ones make room. The post's owner and the answered player hear of it.
const PostMessage& leaveMessage(World& world, PostMessage message);
void removeMessage(World& world, int64_t id);
// It gets its id; the oldest ones make room.
void notify(Player& player, Notification notification);

// --- as replies show them to the sender ---

JsonObject describe(const Call& call, const Post& post);
// By their ids, in this order.
JsonObject describe(const Call& call, const std::vector<const Post*>& posts);
JsonObject describe(const Call& call, const PostMessage& message);
// A row of a list of players.
JsonObject describeInLookbook(const Call& call, const Player& player);

} // namespace outside
