// The pages of timed events.
#include "outside/server/events/Events.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/state/GameManager.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "events/TransformationActivityModel.h"
#include "events/dialog/ActivityDialog.h"
#include "events/dialog/ActivityLayerBase.h"
#include "events/teams/WorldBossModel.h"
#include "framework/nodes/ZvModalDialog.h"
#include "outside/server/events/Orders.h"
#include "outside/server/events/Teams.h"
#include "outside/server/friends/Friends.h"
#include "outside/server/friends/Returns.h"
#include "outside/server/lookbook/GreetingCards.h"
#include "tests/replies/Tour.h"
#include "tests/support/Sight.h"

namespace {

// Hazel is a resident of the server's world, and Hazel + 3 is 200004, the same id that hasInvited
// lists among the returned friends.
constexpr int Day = 86400, Thread = 1002801, RedDress = 320007, StrawHat = 390001, Hazel = 200001;
constexpr int Seashells = Tourist::Seashells, Lanterns = Tourist::Lanterns;
// Ids of events. The same number opens the page in the client and finds her progress on the
// server, so both sides of a tour have to use one constant.
constexpr int Quilt = 3504, Trail = 3406, Recycling = 3606, TwoFavours = 3426, Recall = 3413, Cards = 4214;

// Brings the Quilt event to the point where every task is done and its lines are claimed, which
// the tour needs before it asks for /refreshsudoku.
void hasFinishedGrid(outside::Player& her)
{
    // Raises only the tasks that already have a counter. If there are none yet, the lookup makes
    // an empty entry and the loop does nothing.
    for (auto& [task, done] : her.state<outside::EventProgress>().counters[Quilt]) done = 5000;
    for (int line = 0; line < 6; ++line) her.state<outside::EventProgress>().claims[Quilt][line] = 1;
}

// Sends both requests in one move, so the row that uses it names two paths.
void askForTotals(Tourist&)
{
    GameManager::getInstance()->refreshFullServerEvent();
    GameManager::getInstance()->refreshFullServerBuyPackage();
}

// The offers come from the server, so their ids can't be written into the table. This reads them
// from the client's model once the page is open, and puts the first into the bag.
void bagAnOffer(Tourist& she)
{
    const auto offers = ActivityModel::getInstance()->getRecycleShopItemData(Recycling);
    // Guards the begin() below, which must not be read on an empty list. The assertion leaves the
    // function, and the test fails here with a clear cause.
    ASSERT_FALSE(offers.empty());
    // The nodes are named after the key of the offer, so key 12 would give good_12.
    const std::string good = "good_" + std::to_string(offers.begin()->first);
    // The item has to be chosen before it can go into the bag, so the order of these two touches
    // matters.
    she.touch(good + "/item_icon@0.8");
    she.touch(good + "/addbag_layer@0.8");
}

// Opens the first treasure that the client knows of. Its place isn't known beforehand, so the
// node's name is put together from the data.
void openTreasure(Tourist& she)
{
    // The list is filled by the replies to the earlier rows, so this move only works after the
    // Trail event has been asked for.
    const auto& boxes = GameManager::getInstance()->activityData.getFindTreasureActivityData(Trail).treasures;
    ASSERT_FALSE(boxes.empty());
    // The name ends in the position of the box and not in its index. A cast from null gives null,
    // so the one assertion below covers both a missing node and one of another type.
    auto* box = dynamic_cast<QzSprite*>(she.player.waitFor("treasure_" + std::to_string(boxes[0].position), 1));
    ASSERT_TRUE(box);
    // Clicks the node itself instead of touching a point on the screen, so it doesn't matter where
    // on the map the box lies.
    box->click();
}

// One that she can fill.
void holdsAnOrder(outside::Player& her)
{
    constexpr int LooseButton = 3401;
    // Written straight into the server's state before the tour begins, so the order is known and
    // doesn't depend on what the server would hand out.
    auto& book = her.state<outside::OrderBook>();
    book.row = LooseButton;
    book.isPaid = true; // it outlasts the day
}

// Sends the map's own request for the Trail event. It needs the map on the screen, and so it
// stands first in its tour, before any page is opened.
void askForTreasures(Tourist&)
{
    // If there is no scene, or it isn't the map, the cast gives null and the assertion ends the
    // move.
    auto* map = dynamic_cast<ChapterMap*>(PBase::getInstance());
    ASSERT_TRUE(map);
    map->treatureRefrishReq(Trail);
}

// Buys through the model and not by a button. The id is that of the event which the row before has
// opened.
void buyAttempt(Tourist&) { TransformationActivityModel::getInstance()->sendBuyTimes(ActivityTemplate::get(3506)); }

// Makes her a player who returns after a long absence: first the clock goes on, then she comes
// again, and last the server gets her progress.
void isBack(Tourist& she)
{
    // Moves the server's clock by 14 days, or 1,209,600 seconds. It has to happen before she comes
    // again, or the visit would not look like a return.
    she.servers.game.shiftClock(14 * Day);
    she.comeAgain();
    // Written after the visit, directly on the server. The tour then calls comeAgain a second time
    // before it taps return_button, so the client starts anew with this progress in place.
    she.onServer([](outside::Player& her) { her.state<outside::Homecoming>().progress[101] = 1000; });
}

void enterFriendsCode(Tourist& she)
{
    // The client's own function turns Hazel's id into the code, so the test holds no copy of how
    // codes are formed.
    she.touch("code_enter_note_label_field=" + ActivityHelper::userCode2InvitationCode(Hazel));
}

// Prepares the EventDialog tour, where she has called back two friends and can still draw cards.
void hasInvited(outside::Player& her)
{
    auto& invitations = her.state<outside::Recaller>();
    // The friend 200004 stands at 0, and the tour fetches the reward for that one by name. The
    // other, 200008, stands at 1.
    invitations.returned[Recall] = {{200004, 0}, {200008, 1}};
    invitations.firstShares[Recall] = her.created;
    invitations.hasSharedToday = true;
    // Two draws are left, and the /greetcarddraw row needs at least one of them.
    her.state<outside::CardChances>().events[Cards].left = 2;
}

// Reaches an event through the list and not through its page directly. The number is captured by
// value, since the move runs long after this function has returned.
Move fromList(int event)
{
    return [=](Tourist& she) {
        // The list is opened from the map, so she has to be back there first, whatever page the
        // row before has left open.
        she.backToMap();
        she.openList();
        she.tapInList(event);
    };
}

// In the dialog over the map.
Move turnTo(int event)
{
    return [=](Tourist& she) {
        // With no dialog on the screen this is null, the line below passes the null on, and the
        // assertion reports it.
        const ZvModalDialog* shown = Sight().dialog();
        const auto* dialog = shown ? dynamic_cast<ActivityDialog*>(shown->getContentNode()) : nullptr;
        ASSERT_TRUE(dialog);
        const std::vector<ActivityLayerBase*>& all = dialog->pages();
        // Compares the activityId of each page with the wanted one. An event without a page gives
        // the end of the list.
        const auto wanted = std::ranges::find(all, event, &ActivityLayerBase::activityId);
        // Compares places in the same list to pick the direction. With the second page open and
        // the fourth wanted, she turns forward twice; from the fifth she would turn back once.
        const bool isAhead = std::ranges::find(all, dialog->currentPage()) < wanted;
        // The number of pages limits the touches, so a dialog that doesn't react can't hold the
        // test up forever. The current page is read again before each touch.
        for (std::size_t pages = all.size(); pages > 0 && dialog->currentPage()->activityId != event; --pages)
            she.touch(isAhead ? "next_layer@0.8" : "prev_layer@0.8");
    };
}

// Taps through a story if one is playing. When no dialogue is on the screen it does nothing, so a
// row can use it without knowing whether a story comes.
void hearStory(Tourist& she)
{
    // Asks anew each time, because the scene changes while she taps. The first half guards against
    // a moment with no scene at all.
    const auto isTold = [] {
        return PBase::getInstance() && PBase::getInstance()->getGameNumber() == GameNumber::Dialogue;
    };
    // Stops as soon as the dialogue is gone, or after 20 taps, so that a story which hangs can't
    // keep the test running.
    for (int taps = 0; taps < 20 && isTold(); ++taps) she.touch("384,600@1");
}

// Works like hearStory, but for the scene with the rating. It gives up after 12 taps.
void leaveResult(Tourist& she)
{
    const auto isShown = [] {
        return PBase::getInstance() && PBase::getInstance()->getGameNumber() == GameNumber::RatingNewScene;
    };
    for (int taps = 0; taps < 12 && isShown(); ++taps) she.touch("10,10@1");
}

// Puts her total in the boss fight at a fixed height just before her last attack, so the tour can
// go on to the award without many rounds.
const Move bossIsNearlyBeaten = world([](outside::World& all, int her, int64_t) {
    // This sets the total and doesn't add to it, so what she scored earlier in the tour no longer
    // counts. If she has no row yet, the lookup makes one.
    all.rows<outside::BossAttacker>()[{{3801, 9003801}, her}].total = 949'999;
});
const Move withFriends = world([](outside::World& all, int her, int64_t now) {
    // Befriends 200001 and 200004. The Competition tour does this before she enters, as it later
    // opens the ranking among friends.
    for (const int other : {Hazel, Hazel + 3}) outside::befriend(all.players.at(her), all.players.at(other), now);
});

} // namespace

// clang-format off
std::vector<Tour> eventTours()
{
    // The rows of a tour run on one player, and their order matters. Treasures names
    // /refreshtreasure twice, since the map and the button each send it. Boss does the same with
    // /getbossinfo, which is asked for again once the result is left. Moves that call a model
    // directly stand where the row needs the request itself and no button.
    return {
    {"Collections", Start{.items = {{Diamonds, 100}, {53501, 7}}, .day = 7, .prepare = hasFinishedGrid}, {
        {"/rcvactivityreward", {event(3502), tier(0)}},
        {"/refreshsudoku", {popups, event(Quilt), "offers_button button_002"}},
        {"/atvcopygivegift", {event(35), "send_gift_btn_layer@2"}},
        {"/getflowerserver /getbuyserver", {askForTotals}},
        {"", {event(3505), event(3508)}}}},
    {"Makeover", Start{.items = {{Diamonds, 100}}, .day = 7}, {
        {"/openactivityrefrom", {event(3506)}},
        {"/buyactivityreformtimes", {"activity_challenge_btn", buyAttempt}},
        {"/challenges", {"activity_start_bg", wear({RedDress}), "submit_button@4"}},
        {"", {leaveResult}}}},
    {"EventDraws", Start{.items = {{Diamonds, 300}, {53701, 20}, {Seashells, 50}}, .day = 14}, {
        {"/buytoken", {event(3701), "add_btn button_40113"}},
        {"/timelimitdrawactivity", {rewards, "button_10063@3"}},
        {"/lattice", {rewards, popups, event(3702), "activity02_list_layer#0 item_layer#4@2"}},
        {"/getmakedrwaing", {rewards, event(3704)}},
        {"/buyitemdyeingactivity", {popups, event(3705), "item_layer#0/item_buy_btn button_002"}},
        {"", {rewards}}}},
    {"Treasures", Start{.items = {{Diamonds, 200}}, .day = 14}, {
        {"/refreshtreasure", {askForTreasures}},
        {"/refreshtreasure", {event(Trail), "giftrefresh_button"}},
        {"/gettreasure", {"chapter_icon", popups, openTreasure}},
        {"", {rewards}}}},
    {"EventShops", Start{.items = {{Gold, 9000}, {Diamonds, 500}, {Seashells, 6}}, .day = 3}, {
        {"/activitychoose", {event(3603), "package_3602 button_10105 button_002"}},
        {"/getbargainatvinfo", {popups, event(3607)}},
        {"/bargainitem", {"button_40091"}},
        {"/itemRecycle", {event(Recycling)}},
        {"/itemRecycleRefresh", {"refresh_btn"}},
        {"/buyItemRecycle", {bagAnOffer, "general_shop_bag_btn button_40064"}},
        {"/itemRecycleLucky", {popups, "unset_layer outfit_2202/unset_icon button_002"}},
        {"", {popups}}}},
    {"EventStories", Start{.items = {{Diamonds, 100}, {53403, 5}}, .day = 28}, {
        {"/senditemtolovenpc", {fromList(TwoFavours), "sent_right_layer gift_53403/gift_01_bg button_40115@2"}},
        {"/buy_ac_cd", {popups, event(3441), "challenge_add_btn button_40039"}},
        {"/anniversary", {popups, event(3447), "tips01_start_icon@6"}},
        {"/receive_anniversary", {"384,100@5 384,100@5 384,100@5 384,100@5 card_1/receive_icon"}},
        {"", {rewards}}}},
    {"Orders", Start{.items = {{Diamonds, 128}, {Thread, 3}}, .prepare = holdsAnOrder}, {
        {"/receiveOrder", {event(3444), "384,700@2 384,700@2 start_btn button_002@2"}},
        {"/receiveOrder", {later(60), "start_btn@2"}},
        {"/obtainOrder", {rewards, "@2 activity_refresh_btn button_002@2"}},
        {"/purchaseOrder", {"activity_contribution_add_icon button_002"}},
        {"/getOrder", {toMap, later(Day), popups, event(3444)}}}},
    {"Homecoming", Start{}, {
        {"/getrecalltaskstatus", {isBack, comeAgain, "return_button"}},
        {"/getrecalltasksignreward", {"checkin_gift_layer_1/checkin_gift_icon"}},
        {"/getrecalltaskreward", {rewards, "task_detail_layer_1/button_40069"}},
        {"/receiverecallcode", {rewards, enterFriendsCode, "button_40071"}},
        {"", {rewards}}}},
    {"Boss", Start{.items = {{Diamonds, 100}}, .day = 1}, {
        {"/getbossrewardstatus", {[](Tourist&) { WorldBossModel::sendGetBossRewardStatus(); }}},
        {"/getbossinfo", {event(3801), "button_40089"}},
        {"/attackboss", {hearStory, "challenge_btn", wear({RedDress, StrawHat}), "submit_button@3"}},
        {"/getbossinfo", {leaveResult}},
        {"/watchbossad", {"ads_btn@6"}},
        {"/refreshbosscd", {"refresh_btn"}},
        {"/getbossthemeattacker", {"challenge_btn memory_button best_button"}},
        {"/getbossaward", {bossIsNearlyBeaten, wear({RedDress}), "submit_button@3", leaveResult, hearStory,
                           "6,6 claim_btn"}},
        {"/getbossrank", {popups, "rank_btn"}}}},
    {"Camps", Start{.items = {{Seashells, 8}, {Lanterns, 60}}, .day = 7}, {
        {"/choosehalloweencamp", {event(3805), "camp_title_text02_icon button_002"}},
        {"/halloweencampinfo", {popups, event(3806)}},
        {"/halloweencampredeem", {"activity_contribution_icon popup_contribution_quantity02_layer/max_icon "
                                  "exchange_btn"}},
        {"/halloweencampranking", {popups, "camp_title_text02_icon"}},
        {"/halloweencampreceive", {popups, toMap, later(4 * Day), comeAgain, event(3806), "claim_btn"}},
        {"", {rewards}}}},
    {"Competition", Start{.day = 1}, {
        {"", {withFriends, "activity_button challenge_layer contest_31011 button_10010", wear({RedDress, StrawHat})}},
        {"/comenroll", {"submit_button"}},
        {"/getrankcompetition", {"save_btn", event(3804)}},
        {"", {"ranking_layer activity_friend_rank_layer result_layer", toMap, later(6 * Day), comeAgain}},
        {"/getcompetitionreward", {event(3804), "result_layer button_40157"}},
        {"", {rewards}}}},
    {"Quiz", Start{.items = {{Diamonds, 35}}, .day = 1}, {
        {"/getrankguessscore", {event(3802)}},
        {"/getguessstwoplayer", {"button_10103"}},
        {"/voteguessscore", {"model001_like_icon@3"}},
        {"/buyguessscoretimes", {"6,6@2",
                                 [](Tourist&) { ActivityModel::getInstance()->sendGuessScoreBuyTimes(1, 3802); }}},
        {"", {"model001_like_icon@3"}}}},
    {"EventDialog", Start{.items = {{Diamonds, 200}, {Seashells, 6}, {53501, 7}, {53701, 20}}, .day = 17,
                          .prepare = hasInvited}, {
        {"/getreceiverecallcodeinfo", {fromList(Recall)}},
        {"/sharerecallcodegetreward", {"friend_200004/reward_gift_icon"}},
        {"/sharerecallcode", {rewards, "recall_item_icon"}},
        {"/rcvactivityreward", {rewards, "progress_gift_icon"}},
        {"/greetcarddraw", {fromList(Cards), "roll@8"}},
        {"/timelimitdrawactivity", {rewards, turnTo(3701), "activity08_draw1_layer@2"}},
        {"/getbargainatvinfo", {rewards, turnTo(3607)}},
        {"/bargainitem", {"button_40091"}},
        {"/atvcopygivegift", {turnTo(35), "sendgift_btn@2"}},
        {"/refreshtreasure", {turnTo(Trail), "giftrefresh_button"}}}},
    };
}
// clang-format on
