// The lookbook's lists of posts, and likes, follows and blocks.
#include "outside/server/Feature.h"
#include "outside/server/Rules.h"
#include "outside/server/lookbook/Lookbook.h"

#include <algorithm>
#include <utility>

namespace outside {

namespace {

// Shows posts in pages and changes likes, follows and blocks between players. The list handlers
// gather pointers to posts and leave sorting and cutting to showPage(), each with its own rank.
// Handlers about somebody else's post or lookbook mostly ask refusalAbout() first and return its
// code if it is not 0. Follows and blocks are noted in the lookbooks of both players, so they are
// changed through the shared functions and not in one book alone. When a player is deleted,
// leaveLookbook() clears both sides, and the lists rely on that when they look up players and
// posts without checking.
enum Code { Done = 0, NotThere = 1, BlockedAlready = 2, FollowsTooMany = 3, NotForHer = 4 };
constexpr std::size_t hotPosts = 30, postsAPage = 10, mostRecommended = 6;

using Posts = std::vector<const Post*>;

const Lookbook& ownBook(const Call& call) { return lookbookOf(call.player()); }

// The player must exist, and so must the post of each id in her lookbook.
void addPostsOf(const World& world, int code, Posts& posts)
{
    for (const int64_t id : lookbookOf(world.players.at(code)).posts) posts.push_back(&world.rows<Post>().at(id));
}

// So many of those that rank highest, from the request's "idx" on.
template <class Rank>
int showPage(Call& call, Posts posts, std::size_t count, Rank rank)
{
    // A negative index starts at 0 and one past the end gives an empty page. With 25 posts, index
    // 20 and a count of 10, the page runs from 20 to 25 and has five posts.
    const std::size_t first = std::min<std::size_t>(std::max(call.number("idx"), 0), posts.size());
    const auto end = posts.begin() + std::min(first + count, posts.size());
    // Sorts just as far as the page's end, but from the very first post, since the page's place
    // depends on all that rank before it.
    std::ranges::partial_sort(posts, end, std::greater(), rank);
    call.reply("lblogs", describe(call, Posts(posts.begin() + first, end)));
    return Done;
}

// The id decides between posts of the same second, so that no post changes its place between two
// pages.
auto newness(const Post* post) { return std::pair(post->time, post->id); }

// --- posts ---

int getHotPosts(Call& call)
{
    const Lookbook& book = ownBook(call);
    Posts posts;
    for (const auto& [id, post] : call.world.rows<Post>())
        if (book.blockWith(post.owner) == NoBlock) posts.push_back(&post);
    // Any post of the last seven days ranks before all older ones: one from yesterday with
    // popularity 1 comes before one of eight days with 500. Popularity decides within each group,
    // then the higher id.
    return showPage(call, std::move(posts), hotPosts, [weekAgo = call.now - 7 * secondsADay](const Post* post) {
        return std::tuple(post->time > weekAgo, post->popularity(), post->id);
    });
}

int getFollowedPosts(Call& call)
{
    Posts posts;
    for (const int code : ownBook(call).following) addPostsOf(call.world, code, posts);
    return showPage(call, std::move(posts), postsAPage, newness);
}

int getPlayersPosts(Call& call)
{
    // Has to come first, because addPostsOf() expects a player who exists.
    if (const int refusal = refusalAbout(call, call.number("uid"))) return refusal;
    Posts posts;
    addPostsOf(call.world, call.number("uid"), posts);
    // The list is copied here and not moved: its size is read in the same call, and the order in
    // which arguments are evaluated is not fixed.
    return showPage(call, posts, posts.size(), newness);
}

int getOnePost(Call& call)
{
    const Post* post = findPost(call.world, call.text("logid"));
    if (const int refusal = refusalAbout(call, post)) return refusal;
    call.reply("lblog", describe(call, Posts{post}));
    return Done;
}

int deletePosts(Call& call)
{
    // All posts are checked before the first is removed, so one bad id leaves everything as it
    // was. The set keeps a post that is named twice from being removed twice.
    std::set<int64_t> ids;
    for (const std::string& id : call.get<std::vector<std::string>>("str_arry")) {
        const Post* post = findPost(call.world, id);
        if (!post || post->owner != call.player().code) return NotForHer;
        // The settling of an event looks up the post of each entry and needs it to be there.
        if (post->isInRunningEvent(call.now)) return NotThere;
        ids.insert(post->id);
    }
    for (const int64_t id : ids) removePost(call.world, id);
    return ids.empty() ? NotForHer : Done;
}

int likePost(Call& call)
{
    const Post* post = findPost(call.world, call.text("logid"));
    if (const int refusal = refusalAbout(call, post)) return refusal;
    // The task counts only when like() reports true, not for each request.
    if (like(call.world, call.player(), post->id, call.now)) count(call, Task::PostLiked);
    return Done;
}

int unlikePost(Call& call)
{
    const Post* post = findPost(call.world, call.text("logid"));
    if (const int refusal = refusalAbout(call, post)) return refusal;
    // Does nothing if she had not liked it. The everLiked list in her lookbook, which goes into
    // the save, is not changed here.
    call.world.rows<Post>().at(post->id).likes.erase(call.player().code);
    return Done;
}

// --- players ---

int getCounters(Call& call)
{
    if (const int refusal = refusalAbout(call, call.number("uid"))) return refusal;
    const Player& player = *call.world.look(call.number("uid"));
    // Replaces the whole reply, so it must stand before the fields that are added below.
    call.reply = describeInLookbook(call, player);
    call.reply("uname", player.name);
    call.reply("ulv", player.count(PlayerLevel));
    call.reply("hotcount", popularityOf(call.world, player));
    return Done;
}

// All or none.
int followAll(Call& call, const std::set<int>& codes)
{
    const int own = call.player().code;
    // Counts as if the new ones were followed already. With 3 followed and four codes, two of them
    // new, it ends at 5; only a new code can go over the limit. Nothing is changed until all codes
    // have passed.
    std::size_t followed = ownBook(call).following.size();
    for (const int code : codes) {
        if (const int refusal = code == own ? NotForHer : refusalAbout(call, code)) return refusal;
        if (!ownBook(call).following.contains(code) && ++followed > lookbook_rules::MostFollowed) return FollowsTooMany;
    }
    for (const int code : codes) follow(call.world, own, code);
    return Done;
}

int followPlayer(Call& call) { return followAll(call, {call.number("pid")}); }
int followRecommended(Call& call) { return followAll(call, call.get<std::set<int>>("ids")); }

int unfollowPlayer(Call& call)
{
    const int code = call.number("pid");
    if (const int refusal = code == call.player().code ? NotForHer : refusalAbout(call, code)) return refusal;
    unfollow(call.world, call.player().code, code);
    return Done;
}

int recommendPlayers(Call& call)
{
    const Lookbook& book = ownBook(call);
    // Only players with at least one post can be recommended; the set names each of them once.
    std::set<int> owners;
    for (const auto& [id, post] : call.world.rows<Post>()) owners.insert(post.owner);
    std::erase_if(owners, [&](int code) {
        return code == call.player().code || book.following.contains(code) || book.blockWith(code) != NoBlock;
    });
    std::vector<int> chosen;
    // Picks at most six at random, none twice, and takes all if there are fewer.
    std::sample(owners.begin(), owners.end(), std::back_inserter(chosen), mostRecommended, call.world.random);
    JsonObject players;
    for (const int code : chosen) players(std::to_string(code), describeInLookbook(call, *call.world.look(code)));
    call.reply("lbplayers", players);
    return Done;
}

int getBlockFlag(Call& call)
{
    const int code = call.number("uid");
    // Asks just whether the player exists, as a block is the very answer here and no reason to
    // refuse.
    if (!playerOf(call.world, code)) return NotThere;
    call.reply("black_flag", ownBook(call).blockWith(code));
    return Done;
}

int blockPlayer(Call& call)
{
    const int code = call.number("lock_id");
    if (code == call.player().code || !playerOf(call.world, code)) return NotThere;
    // Looks at her own blocks alone, so she can also block somebody who has blocked her.
    if (ownBook(call).blocked.contains(code)) return BlockedAlready;
    block(call.world, call.player().code, code);
    return Done;
}

void addToSave(Call& call, Save& save)
{
    const Lookbook& book = ownBook(call);
    JsonObject info;
    info("loglimit", book.slots), info("logcount", book.posts.size());
    // The time left until the next present, or 0 once that moment has passed.
    info("modelcount", book.modelSlots), info("pre1cd", std::max<int64_t>(book.nextFreePresent - call.now, 0));
    save("lb_info", info);

    std::vector<std::string> liked;
    for (const int64_t id : book.everLiked) liked.push_back(std::to_string(id));
    save("like_list", liked);
    save("lookbook_label", std::vector<int>()); // no screen lets her choose tags
}

// What a deleted player has posted and written goes with her, she leaves all group photos, and nobody follows or blocks
// her any more.
void leaveLookbook(Call& call, Player& gone)
{
    World& world = call.world;
    // A copy, because the calls below change the very lists that are walked through here.
    const Lookbook book = lookbookOf(gone);
    for (const int64_t post : book.posts) removePost(world, post);
    // The ids are collected first and used afterwards, so that no rows are changed while a loop
    // runs over them. Her own posts are gone by then, so the photos found belong to others.
    std::vector<int64_t> messages, photos;
    for (const auto& [id, post] : world.rows<Post>())
        if (post.partner == gone.code) photos.push_back(id);
    for (const int64_t photo : photos) takeOutPartner(world, world.rows<Post>().at(photo));
    for (const auto& [id, message] : world.rows<PostMessage>())
        if (message.writer == gone.code) messages.push_back(id);
    for (const int64_t message : messages) removeMessage(world, message);

    // The first code is the one who follows or blocks, the second the one it is done to. Her own
    // lists therefore put her first, and followers and blockedBy put her second.
    for (const int code : book.following) unfollow(world, gone.code, code);
    for (const int code : book.followers) unfollow(world, code, gone.code);
    for (const int code : book.blocked) unblock(world, gone.code, code);
    for (const int code : book.blockedBy) unblock(world, code, gone.code);

    const auto isFromHer = [&](const Notification& it) { return it.informer == gone.code; };
    // Finds the players concerned by reading, then changes only their lookbooks.
    std::vector<int> told;
    for (const auto& [code, player] : world.players)
        if (std::ranges::any_of(lookbookOf(player).notifications, isFromHer)) told.push_back(player.code);
    for (const int code : told) std::erase_if(world.players.at(code).state<Lookbook>().notifications, isFromHer);
}

// The middle column names the request's fields, which must match the names that the handlers ask
// for.
constexpr Endpoint endpoints[] = {
    {"/lbgethotlogs", "idx:i label:i", getHotPosts},
    {"/lbgetfollowlogs", "idx:i", getFollowedPosts},
    {"/lbgetselflogs", "uid:i", getPlayersPosts},
    {"/lbgetOneLog", "logid:t logtm:i", getOnePost},
    {"/lbdeletelog", "str_arry:[] tranid:t", deletePosts},
    {"/lblikeplayer", "logid:t", likePost},
    {"/lbunlikeplayer", "logid:t", unlikePost},
    {"/lbgetfifecount", "uid:i", getCounters},
    {"/lbfollowplayer", "pid:i", followPlayer},
    {"/lbunfollowplayer", "pid:i", unfollowPlayer},
    {"/lbrefrecfollowplayers", "label:[]", recommendPlayers},
    {"/lbfollowrecplayers", "ids:[]", followRecommended},
    {"/getblackflag", "uid:i", getBlockFlag},
    {"/addlbblack", "lock_id:i", blockPlayer},
};

} // namespace

Feature lookbookFeedsFeature() { return {.endpoints = endpoints, .save = addToSave, .playerGone = leaveLookbook}; }

} // namespace outside
