/*
 * Turns the game's calls into parameters and options and sends them. sendMessage() hands a request
 * that must count once to Attempts, and passes the others straight to transmit(), which adds the
 * player's code and stamina, has the envelope encrypted and gives it to sendRequest(). insist(),
 * iapPurchase() and the activation of a gift package go round sendMessage(), so they get no
 * transaction id from it. The single instance holds the state of the treasure refresh, and its
 * onReply() takes the stamina that a reply names into the item counts.
 */
#include "Classes/game/util/net/NetworkDataHelper.h"

#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/items/Owned.h"
#include "Classes/game/util/net/Attempts.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/phone/SDKManager.h"
#include "Classes/game/util/state/GameQuestions.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/store/ShopConfigHelper.h"
#include "engine/core/Events.h"
#include "engine/data/Json.h"
#include "engine/platform/Http.h"
#include "framework/crypto/BodyCipher.h"

using namespace engine;

namespace {

// The three usual sets of options. Standard has no transaction id, so its callback is tied to the
// scene; the other two count once and outlive it. Functions that need a variation change a copy.
constexpr NetworkData Standard{.addUserCode = true, .addToken = true};
constexpr NetworkData Transaction{.addUserCode = true, .addToken = true, .addTransactionId = true};
constexpr NetworkData WithStamina{.addUserCode = true, .addStamina = true, .addToken = true, .addTransactionId = true};
constexpr int FixedStamina = 30;

// Uses the conversion of the request rows, so that lists look the same in requests written by
// hand.
Value list(const auto& elements) { return RequestRow::value(elements); }

// Takes the parameters by value, adds the outfit's entries to that copy and returns it, so the
// call can stand inside the argument list of sendMessage().
ValueMap outfitParameters(const ClothesSet& outfit, ValueMap parameters)
{
    outfit.printToValueMap(parameters);
    return parameters;
}

// Whether a sale is on changes by itself.
void buyClothes(const char* path, ValueMap parameters, ReplyCallback reply)
{
    // If a sale begins between two tries, the first says "type" 0 and the second 1. Marked as
    // unsteady, the difference doesn't make a new purchase of the second try.
    NetworkData options = Transaction;
    options.addRepeat = true;
    options.unsteady = "type";
    NetworkDataHelper::sendMessage(path, std::move(parameters), std::move(reply), options);
}

// The friend lists are polled, and asked for by scenes.
void askForFriends(const char* path, ValueMap parameters, ReplyCallback reply, bool isAuto)
{
    // isAuto counts twice here: it asks for the zero timestamp of a poll, and it marks the
    // delivery as automatic.
    NetworkDataHelper::sendMessage(path, parameters, std::move(reply),
                                   {.addUserCode = true, .zeroTimestamp = isAuto, .addToken = true}, isAuto);
}

} // namespace

NetworkDataHelper* NetworkDataHelper::getInstance()
{
    static NetworkDataHelper instance;
    return &instance;
}

// The crossroads for requests that count once. Without a "tranid" they go to Attempts and nothing
// is sent from here; parameters that bring their own id go directly to transmit().
void NetworkDataHelper::sendMessage(const std::string& path, ValueMap parameters, ReplyCallback reply,
                                    const NetworkData& options, bool isAuto)
{
    if (options.addTransactionId && !parameters.contains("tranid"))
        return Attempts::getInstance()->make({path, std::move(parameters), options, isAuto}, std::move(reply));
    // A request with a transaction id outlives the scene, so its callback may run when the screen
    // that asked is gone.
    transmit(path, std::move(parameters), std::move(reply), options,
             {.isAuto = isAuto, .covered = options.showCoverLayer, .outlivesScene = options.addTransactionId});
}

void NetworkDataHelper::transmit(const std::string& path, ValueMap parameters, ReplyCallback reply,
                                 const NetworkData& options, const Delivery& delivery)
{
    // emplace() never replaces an entry, and callers rely on that: getSave() brings its own
    // "code", and a level with fixed stamina its own "stamina". With 75 points owned and 30 given
    // by the caller, 30 is sent.
    if (options.addUserCode) parameters.emplace("code", getAppUserCode());
    if (options.addStamina) parameters.emplace("stamina", owned(ItemId::Stamina));
    getInstance()->sendRequest(
        getApiUrl(getServer(), path),
        generateRequestData(parameters, BodyCipher::Aes, options.addToken, options.zeroTimestamp), std::move(reply),
        delivery);
}

// Each failure plans a new call of insist() with a copy of `send`, so the repeats don't nest.
// `send` must pass the callback it is given on to the request, or the chain ends after the first
// try.
void NetworkDataHelper::insist(std::function<void(ReplyCallback)> send)
{
    const auto repeatLost = [send](int code, const Json*) {
        constexpr int Pause = 30;
        // Any code that isn't a failure ends the repeats, and it is not handed to anyone.
        if (ReplyCode::isFailure(code))
            ScheduleManager::getInstance()->addCustomDelayTimeEvent(
                Pause, [send] { insist(send); }, false);
    };
    send(repeatLost);
}

void NetworkDataHelper::iapPurchase(const std::string& path, const ValueMap& parameters, ReplyCallback reply,
                                    float patience)
{
    // Only the session's token is added. A "code" or "tranid" that the purchase needs must be
    // among the caller's parameters, since neither Attempts nor addUserCode is used.
    transmit(path, parameters, std::move(reply), {.addToken = true}, {.isAuto = true, .patience = patience});
}

void NetworkDataHelper::setTimeoutForConnect(int seconds)
{
    constexpr float WithoutAnyByte = 60;
    // `seconds` limits only the connecting. The second value, for a connection on which nothing
    // arrives, stays at a minute.
    Http::get().setTimeouts(static_cast<float>(seconds), WithoutAnyByte);
}

void NetworkDataHelper::onReply(const Json& data)
{
    // The default of -1 tells a reply without the entry from one that says 0. So 0 empties the
    // player's stamina, and a missing entry leaves it as it is. The number replaces the count and
    // isn't added to it.
    const int stamina = data.getInt("final_stamina", -1);
    if (stamina >= 0) ItemDataManager::getInstance()->setItemCountById(ItemId::Stamina, stamina);
}

// --- save, levels, shop and stamina ---

void NetworkDataHelper::initSave(const Text& name, int skin, int makeupType, int hairType, int dressType,
                                 ReplyCallback reply)
{
    ValueMap parameters{
        {"skin", skin}, {"makeup_type", makeupType}, {"hair_type", hairType}, {"dress_type", dressType}};
    // An empty name is left out altogether instead of being sent as an empty text.
    if (!name.empty()) parameters.emplace("name", escapeJson(name));
    sendMessage("/initsave", parameters, std::move(reply), Standard);
}

void NetworkDataHelper::getSave(ReplyCallback reply)
{
    // The game's state learns the player's code from this very reply.
    int code = 0;
    DataManager::getInstance()->getFormalAppCode(code);
    // Standard asks for the player's code as well, but transmit() keeps the one given here.
    sendMessage("/getsave", {{"code", code}}, std::move(reply), Standard);
}

void NetworkDataHelper::stageClear(int level, const ClothesSet& outfit, ReplyCallback reply, bool fixedStamina)
{
    ValueMap parameters{{"stage", level}};
    // Has to be in the map before sendMessage(), because WithStamina makes transmit() add the real
    // amount wherever "stamina" is missing.
    if (fixedStamina) parameters.emplace("stamina", FixedStamina);
    sendMessage("/stageclear", outfitParameters(outfit, std::move(parameters)), std::move(reply), WithStamina);
}

void NetworkDataHelper::stageSweep(int level, ReplyCallback reply, bool fixedStamina, int count)
{
    // One request stands for all `count` sweeps, so they share one transaction.
    ValueMap parameters{{"stage", level}, {"num", count}};
    if (fixedStamina) parameters.emplace("stamina", FixedStamina);
    sendMessage("/stagesweep", std::move(parameters), std::move(reply), WithStamina);
}

void NetworkDataHelper::buyItem(const Ids& items, ReplyCallback reply, int eventId)
{
    // One discounted item is enough: of two items with only the second on sale, "type" is 1 for
    // the whole purchase. An empty list gives 0.
    const bool onSale = std::ranges::any_of(items, ShopConfigHelper::isInDiscount);
    buyClothes("/buy", {{"items", list(items)}, {"type", int{onSale}}, {"activity_id", eventId}}, std::move(reply));
}

void NetworkDataHelper::tokenBuy(const Ids& items, ReplyCallback reply)
{
    // Asks for the discounts of the token shop, which are kept apart from those that buyItem()
    // looks at.
    const bool onSale = std::ranges::any_of(items, ShopConfigHelper::isInTokenShopDiscount);
    buyClothes("/tokenbuy", {{"items", list(items)}, {"type", int{onSale}}}, std::move(reply));
}

// --- profile image, bulletin ---

void NetworkDataHelper::setUserImage(const ClothesSet& outfit, int backgroundId, ReplyCallback reply)
{
    sendMessage("/setbgimage", outfitParameters(outfit, {{"bg", backgroundId}}), std::move(reply), Standard);
}

void NetworkDataHelper::getBulletin(ReplyCallback reply)
{
    // With empty options neither the player's code nor a token is added, so the request names no
    // player.
    sendMessage("/getnotice", {{"channel", SDKManager::getChannel()}}, std::move(reply), {});
}

// --- mystery shop, treasure hunt ---

void NetworkDataHelper::refreshMysReq(int type, int diamonds, ReplyCallback reply)
{
    enum { Paid = 2, AfterVideo = 3 };
    ValueMap parameters{{"type", type}};
    // The price is sent for type 2 only, and `diamonds` is ignored for the others.
    if (type == Paid) parameters.emplace("diamond", diamonds);
    NetworkData options = Transaction;
    options.isEarned = type == AfterVideo;
    // A paid refresh may have become free before the next try, which then says type 1 and has no
    // "diamond". Both names are unsteady, so this is still the same transaction. After a video
    // nothing is unsteady, as each video earns a refresh of its own.
    if (!options.isEarned) options.unsteady = WhatWaitingChanges;
    sendMessage("/refreshmys", parameters, std::move(reply), options);
}

void NetworkDataHelper::findTreatureRefrishReq(int eventId, int diamonds, ReplyCallback reply, bool isAuto)
{
    Events::get().dispatch("FindTreatureRefrishRequest");
    // Set before the request goes out, so a callback can't find the state of an earlier refresh.
    getInstance()->m_treasureRefreshState = TreasureRefresh::Asked;
    NetworkData options = Transaction;
    options.unsteady = WhatWaitingChanges;
    // The booking function gets only the data, while onFindTreatureCallBack() also wants a code,
    // so this passes Success for it. Its events and the change of state thus happen on this way
    // too.
    const auto bookLate = [](const Json& data) { onFindTreatureCallBack(ReplyCode::Success, &data); };
    // What she pays for isn't a poll.
    sendMessage("/refreshtreasure", {{"type", 2}, {"diamond", diamonds}, {"activity_id", eventId}},
                {std::move(reply), {.book = bookLate}}, options, isAuto && diamonds <= 0);
}

// --- custom outfits: the server counts their slots from 1 ---

void NetworkDataHelper::saveCustomOutfit(int slot, const Ids& items, ReplyCallback reply)
{
    // Slot 0 of the game is sent as position 1. This and the renaming carry no transaction id.
    sendMessage("/savecustomsuits", {{"position", slot + 1}, {"items", list(items)}}, std::move(reply), Standard);
}

void NetworkDataHelper::updataCustomOutfitName(int slot, const Text& name, ReplyCallback reply)
{
    sendMessage("/modifynamecustomsuits", {{"position", slot + 1}, {"name", escapeJson(name)}}, std::move(reply),
                Standard);
}

void NetworkDataHelper::addCustomOutfitBox(int slot, int diamonds, ReplyCallback reply)
{
    // Costs diamonds, so unlike saving and renaming it counts once.
    sendMessage("/addboxcustomsuits", {{"position", slot + 1}, {"diamond", diamonds}}, std::move(reply), WithStamina);
}

// --- purchases with the game's money, prize wheel ---

void NetworkDataHelper::internalPurchase(const Text& path, int itemId, ReplyCallback reply, bool isEarned)
{
    // The caller picks the path, so several shops share this function. isEarned must be true if
    // she did something for the item, or a second one could pass for another try of the first.
    NetworkData options = WithStamina;
    options.isEarned = isEarned;
    sendMessage(path, {{"channel", SDKManager::getChannel()}, {"bid", itemId}}, std::move(reply), options);
}

void NetworkDataHelper::internalPackagePurchase(const Text& path, int packageId, ReplyCallback reply, int count,
                                                const Text& selection)
{
    // The selection is sent even when it is empty, so "indexs" is always present.
    sendMessage(
        path,
        {{"channel", SDKManager::getChannel()}, {"gid", packageId}, {"indexs", escapeJson(selection)}, {"num", count}},
        std::move(reply), WithStamina);
}

// Without it the server doesn't sell what is offered to her.
void NetworkDataHelper::setIapGiftPackageActive(int packageId)
{
    // Calls transmit() itself, so outlivesScene has to be set by hand: without it the reply could
    // be dropped with the scene, and insist() would never learn of a failure. failsUntold fits the
    // repeats, which go on without the player.
    insist([packageId](ReplyCallback reply) {
        transmit("/giftactivate", {{"gid", packageId}}, std::move(reply), Standard,
                 {.outlivesScene = true, .failsUntold = true});
    });
}

void NetworkDataHelper::adsSpinDrawReq(int packId, ReplyCallback reply)
{
    constexpr int PrizeWheel = 100;
    NetworkData options = WithStamina;
    // Each draw is a deed of its own, so two draws with the same pack aren't taken for two tries
    // of one.
    options.isEarned = true;
    sendMessage("/adsdraw", {{"drawid", PrizeWheel}, {"packid", packId}}, std::move(reply), options);
}

// --- lookbook ---

void NetworkDataHelper::lbSaveLogReq(const Text& composition, int eventId, const Ids& tags, ReplyCallback reply)
{
    sendMessage("/lbreleaselog", {{"view", composition}, {"atv_id", eventId}, {"label", list(tags)}}, std::move(reply),
                Transaction);
}

void NetworkDataHelper::lbSaveGroupPhotoLogReq(const Text& composition, int coOwner, bool notice, ReplyCallback reply)
{
    // `notice` goes out as 0 or 1, and a group photo always has "atv_id" 0, while lbSaveLogReq()
    // passes an event.
    sendMessage("/lbgroupphoto", {{"view", composition}, {"co_owner", coOwner}, {"notice", int{notice}}, {"atv_id", 0}},
                std::move(reply), Transaction);
}

void NetworkDataHelper::lbModifyGroupLog(const Text& postId, const Text& composition, const Text& reasons, int type,
                                         ReplyCallback reply)
{
    // Only the post's id is escaped here. The composition and the reasons are sent as they come,
    // so the caller has to pass them in a form that can stand in the request.
    sendMessage("/lbmodifygrouplog",
                {{"logid", escapeJson(postId)}, {"view", composition}, {"reasons", reasons}, {"type", type}},
                std::move(reply), Standard);
}

// --- friends ---

void NetworkDataHelper::getFriendList(int type, ReplyCallback reply, bool isAuto)
{
    askForFriends("/flist", {{"type", type}}, std::move(reply), isAuto);
}

void NetworkDataHelper::getRequestFriendList(ReplyCallback reply, bool isAuto)
{
    askForFriends("/getfinvites", {}, std::move(reply), isAuto);
}

void NetworkDataHelper::getRecommendedFriendList(ReplyCallback reply, bool isAuto)
{
    askForFriends("/getfrecomm", {}, std::move(reply), isAuto);
}

void NetworkDataHelper::receiveFriendStamina(const std::vector<std::pair<int, int>>& mails, int sendBack, int stamina,
                                             ReplyCallback reply)
{
    // Each pair becomes an object: mail 7 from player 12 is sent as "id" 7 and "friend" 12. The
    // order within the pair therefore matters, and both are plain ints that the compiler can't
    // tell apart.
    ValueList gifts;
    for (const auto& [mail, giver] : mails) gifts.emplace_back(ValueMap{{"id", mail}, {"friend", giver}});
    // "stamina" is the caller's number. Transaction doesn't ask for the player's own amount, so
    // transmit() adds none.
    sendMessage("/rcvstamina", {{"fmails", gifts}, {"return", sendBack}, {"stamina", stamina}}, std::move(reply),
                Transaction);
}

void NetworkDataHelper::importFacebookFriend(const Text& hash, const std::vector<Text>& ids, ReplyCallback reply)
{
    // The hash is taken as given and not computed from `ids` here, so the caller must see to it
    // that the two belong together.
    ValueList numbers;
    for (const Text& id : ids) numbers.push_back(networkNumber(id));
    sendMessage("/importfbf", {{"fccode", escapeJson(hash)}, {"ffbids", numbers}}, std::move(reply), Standard);
}

// --- contests ---

void NetworkDataHelper::enrollContest(int contestId, const ClothesSet& outfit, int eventId, ReplyCallback reply)
{
    sendMessage("/comenroll", outfitParameters(outfit, {{"comid", contestId}, {"activity_id", eventId}}),
                std::move(reply), Transaction);
}

void NetworkDataHelper::reEnrollContest(int contestId, const ClothesSet& outfit, int eventId, ReplyCallback reply)
{
    // Differs from enrollContest() in the path only, so a new parameter probably belongs in both.
    sendMessage("/comreenroll", outfitParameters(outfit, {{"comid", contestId}, {"activity_id", eventId}}),
                std::move(reply), Transaction);
}

void NetworkDataHelper::voteContest(int contestId, int winner, int loser, int score, int end,
                                    const std::deque<int>& recentlyShown, bool spam, ReplyCallback reply)
{
    // A vote counts once, so a lost answer doesn't make two votes of it. "flag" is `spam` as 0 or
    // 1, and the open daily goals are looked up at this moment, not passed in by the caller.
    sendMessage("/comvote",
                {{"comid", contestId},
                 {"winner", winner},
                 {"loser", loser},
                 {"score", score},
                 {"end", end},
                 {"flag", int{spam}},
                 {"exclude", list(recentlyShown)},
                 {"calboids", list(GameQuestions::get().openDailyGoals(38))}},
                std::move(reply), Transaction);
}
