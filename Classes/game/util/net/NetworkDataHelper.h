#pragma once

#include "Classes/game/util/net/NetworkData.h"
#include "Classes/game/util/net/NetworkHelper.h"
#include "Classes/game/util/net/TypedRequest.h"

#include <deque>
#include <optional>
#include <string>
#include <utility>
#include <vector>

class ClothesSet;
struct DressUpScore;
struct EarnedItem;
struct FScoreDetail;
struct GameFriend;
struct LevelResultRecord;

// What the game asks of its server, and the readers of the replies that several features share.
//
//     NetworkDataHelper::dailySignIn(rewardId, whileShown([this](int code, const Json* data) { ... }));
//
// The reply comes on the main thread with the server's code, 0 for success (see ReplyCallback). It comes only while the
// scene that asked is on stage, except for auto requests and those that count once, which last until the player logs
// out. Claims and purchases go through makeDeal() (Deal.h).
class NetworkDataHelper : public NetworkHelper {
public:
    using Ids = std::vector<int>;

    static NetworkDataHelper* getInstance();

    // For what a TypedRequest can't express. A text that a player typed goes through engine::escapeJson first. What
    // is added to the parameters never replaces one of the caller's.
    static void sendMessage(const std::string& path, engine::ValueMap parameters, ReplyCallback reply,
                            const NetworkData& options = {.addUserCode = true, .addToken = true}, bool isAuto = false);
    // The same for Attempts, which has seen to the id and the cover.
    static void transmit(const std::string& path, engine::ValueMap parameters, ReplyCallback reply,
                         const NetworkData& options, const Delivery& delivery);
    // Sends it again every half minute until there is an answer, or she logs out.
    static void insist(std::function<void(ReplyCallback)> send);
    // An auto request with the caller's parameters alone.
    static void iapPurchase(const std::string& path, const engine::ValueMap& parameters, ReplyCallback reply,
                            float patience);

    // ----- The requests -----
    //
    // Most are rows: the types of the arguments, the path, what the arguments are called in the request, and what is
    // special. They are called with these arguments and the callback for the reply.

    template <class... Arguments>
    using Request = TypedRequest<Arguments...>;
    using Text = std::string;
    static constexpr int Stamina = RequestRow::Stamina, ZeroTime = RequestRow::ZeroTime, Auto = RequestRow::Auto;
    static constexpr int Once = RequestRow::Once, Repeat = RequestRow::Repeat, Earned = RequestRow::Earned;

    // Seconds until a connection must stand.
    // Nothing in the game calls this.
    static void setTimeoutForConnect(int seconds);

    // --- save, levels, shop and stamina ---

    static void initSave(const Text& name, int skin, int makeupType, int hairType, int dressType, ReplyCallback reply);
    static void getSave(ReplyCallback reply);
    // With `fixedStamina` the server is told of 30 points, whatever the player has.
    static void stageClear(int level, const ClothesSet& outfit, ReplyCallback reply, bool fixedStamina = false);
    static void stageSweep(int level, ReplyCallback reply, bool fixedStamina, int count);
    static constexpr Request<int> getOnetimeReward{"/getonetimereward", "stage", Stamina | Once};
    static void buyItem(const Ids& items, ReplyCallback reply, int eventId = 0);
    static constexpr Request<> buyStamina{"/buystamina", "", Stamina | Once};
    static constexpr Request<int> checkNextChapterOpen{"/getca", "chapter"};

    // --- crafting, server-wide events, lottery, token shop, daily pass ---

    static constexpr Request<int> makeItem{"/makeitem", "design", Once | Repeat};
    static constexpr Request<int> makeFreeItem{"/makefreeitem", "design", Once};
    static constexpr Request<int> getInitFreeGoodsReq{"/addinititem", "type", Once};
    static constexpr Request<int> getFullServerActivityInfo{"/getflowerserver", "atv_id", ZeroTime};
    static constexpr Request<int> getFullServerBuyPackageActivityInfo{"/getbuyserver", "atv_id", ZeroTime};
    static constexpr Request<int> getBargainActivityInfo{"/getbargainatvinfo", "activity_id", ZeroTime};
    static constexpr Request<int, int, int> bargainItem{"/bargainitem", "activity_id id num", Once};
    // "drawtype" 1 draws once, 2 ten times.
    static constexpr Request<int, int> lotteryDraw{"/draw", "drawid drawtype", Once | Repeat};
    static constexpr Request<> getLotteryInfo{"/getdrawstatus"};
    static void tokenBuy(const Ids& items, ReplyCallback reply);
    static constexpr Request<> tokenSynthesize{"/synthesize", "", Once};
    // "type_num" is the number of this purchase for the level, "type" the kind of pass.
    static constexpr Request<int, int, int> buyDailyPass{"/buysd", "stage type_num type", Once};

    // --- achievements, profile image, tasks ---

    static constexpr Request<Ids> getAchievementReward{"/getachievereward", "achieve", Stamina | Once};
    static void setUserImage(const ClothesSet& outfit, int backgroundId, ReplyCallback reply);
    static constexpr Request<int> getOutfitReward{"/getsuitreward", "suit", Once};
    static constexpr Request<int> dailySignIn{"/dailysign", "sign", Stamina | Once};
    static constexpr Request<Ids> getDailyTaskReward{"/getdtaskreward", "dtask", Stamina | Once};
    static constexpr Request<int> getDailyTaskPointReward{"/receivedailytaskpointreward", "reward_id", Stamina | Once};
    static constexpr Request<int> getWeeklyTaskReward{"/getwtaskreward", "dtask", Stamina | Once};

    // --- dyeing, item exchange, seven-day goals, bulletin, sharing ---

    // The new colour, and the dress that gets it.
    static constexpr Request<int, int> dyeingItem{"/dye", "nitem oitem", Once};
    static constexpr Request<int, Ids> syntheticDrawItem{"/syndraw", "sdid items", Once | Repeat};
    static constexpr Request<Ids, Ids> setDailyGoalDone{"/completebo", "boids extra", Auto};
    // A goal, or a day x 100.
    static constexpr Request<int> getDailyGoalReward{"/getboreward", "boid", Stamina | Once};
    static void getBulletin(ReplyCallback reply);
    static constexpr Request<int> faceBookShareReq{"/fbshared", "type", Stamina | Once | Earned};

    // --- contest ranks, robot friend, room backgrounds, profile ---

    static constexpr Request<int> getContestFriendRankDataReq{"/comgetfinfos", "comid"};
    static constexpr Request<int> getContestWorldRankDataReq{"/comgettops", "comid"};
    static constexpr Request<> addRobotFriendReq{"/faddnpc"};
    static constexpr Request<int> buyBgReq{"/buybg", "bgid", Once};
    static constexpr Request<Text> setGreetingReq{"/setgreeting", "greeting"};
    static constexpr Request<Text> setNickname{"/setnick", "nick", Once};
    static constexpr Request<int, int, int, int> setSkin{"/setskin", "skin makeup_type hair_type dress_type"};

    // --- mystery shop, event rewards, treasure hunt, limited-time draw ---

    // Type 1 is free, 2 costs diamonds, 3 was earned by a video. The price counts for type 2 only.
    static void refreshMysReq(int type, int diamonds, ReplyCallback reply);
    static constexpr Request<int> buyMysReq{"/mysbuy", "ref_id", Once};
    static constexpr Request<int, int> onRcvActivityReward{"/rcvactivityreward", "activity_id reward_id",
                                                           Stamina | Once};
    // "FindTreatureRefrishRequest" is raised at once. Pass onFindTreatureCallBack, which takes over what comes back.
    static void findTreatureRefrishReq(int eventId, int diamonds, ReplyCallback reply, bool isAuto);
    // Moves the treasures of the event, pays for it and raises "FindTreatureRefrishSuccess" or
    // "FindTreatureRefrishError", each with the reply's code as an int.
    static void onFindTreatureCallBack(int code, const engine::Json* data);
    enum class TreasureRefresh { Idle = 0, Asked = 1, Failed = 2 };
    TreasureRefresh m_treasureRefreshState = TreasureRefresh::Idle;
    int m_treasureRefreshError = 0; // of the last refresh, 0 for success
    static constexpr Request<int, int, int> onRcvTreatureRewardReq{"/gettreasure", "activity_id pack_id position",
                                                                   Stamina | Once};
    static constexpr Request<int, int, int> onActivityLimitTimeLotteryReq{"/timelimitdrawactivity",
                                                                          "activity_id type pack_id", Stamina | Once};

    // --- returning players, recall, favour gifts ---

    static constexpr Request<int> getActivityRecallPlayerListReq{"/getreceiverecallcodeinfo", "activity_id"};
    static constexpr Request<int> onGetRecallPlayerActivityShareRewardReq{"/sharerecallcode", "activity_id",
                                                                          Stamina | Once};
    static constexpr Request<int, int> onGetRecallPlayerActivityPlayerRewardReq{"/sharerecallcodegetreward",
                                                                                "activity_id receiver", Stamina | Once};
    // "recall_code" is the code of the player who recalled this one.
    static constexpr Request<int, int> getInputRecallCodeRewardReq{"/receiverecallcode", "activity_id recall_code",
                                                                   Stamina | Once};
    static constexpr Request<int, int> onSendGiftByFavorPointActivity{"/atvcopygivegift", "activity_id num", Once};
    static constexpr Request<> getReturnSignInfoReq{"/getrecalltaskstatus"};
    static constexpr Request<int> getReturnSignRewardReq{"/getrecalltasksignreward", "sign_id", Stamina | Once};
    static constexpr Request<int> getReturnTaskRewardReq{"/getrecalltaskreward", "taskid", Stamina | Once};

    // --- greeting cards, custom outfits; slots count from 0 ---

    static constexpr Request<int> onBuyGreetingCardItemReq{"/buyletterpaper", "item", Once};
    static constexpr Request<int> onGreetingCardDrawReq{"/greetcarddraw", "activity_id", Stamina | Once};
    static void saveCustomOutfit(int slot, const Ids& items, ReplyCallback reply);
    static void updataCustomOutfitName(int slot, const Text& name, ReplyCallback reply);
    static void addCustomOutfitBox(int slot, int diamonds, ReplyCallback reply);

    // --- timed rewards, loading info, advertisements, purchases with the game's money, surveys ---

    static constexpr Request<int> onClaimLimitTimeRewardReq{"/gettimerewardgift", "reward_id", Stamina | Once};
    // 1 for contests, 2 for other players' outfits.
    static constexpr Request<int> getLoadingInfoDataReq{"/getloadingres", "type", ZeroTime | Auto};
    static constexpr Request<int> playInterstitialAds{"/setnegativeads", "id", ZeroTime | Auto};
    static void internalPurchase(const Text& path, int itemId, ReplyCallback reply, bool isEarned = false);
    static void internalPackagePurchase(const Text& path, int packageId, ReplyCallback reply, int count,
                                        const Text& selection);
    static void setIapGiftPackageActive(int packageId);
    static constexpr Request<> rateRewardReq{"/grade", "", Once};
    static constexpr Request<int> ageSurvey{"/agesurvey", "age", Once};
    static void adsSpinDrawReq(int packId, ReplyCallback reply);

    // --- lookbook; "idx" is how many rows the caller's list holds already, posts are known by id and time ---

    // Follows and tags
    static constexpr Request<int> lbGetFiFeCountReq{"/lbgetfifecount", "uid", ZeroTime};
    static constexpr Request<Ids> lbRefrishRecFollowPlayersReq{"/lbrefrecfollowplayers", "label"};
    static constexpr Request<Ids> lbSetTagsReq{"/lookbooklabelattention", "label"};
    static constexpr Request<Ids> lbFollowRecPlayersReq{"/lbfollowrecplayers", "ids"};
    static constexpr Request<int> lbFollowPlayerReq{"/lbfollowplayer", "pid"};
    static constexpr Request<int> lbUnFollowPlayerReq{"/lbunfollowplayer", "pid"};
    static constexpr Request<int, int> lbGetFollowingsReq{"/lbgetfollowings", "uid idx"};
    static constexpr Request<int, int> lbGetFollowersReq{"/lbgetfollowers", "uid idx"};

    // Posts, comments and likes. A composition is sent as it stands: its text form is escaped already.
    static constexpr Request<int> lbGetFollowPlayerLogsReq{"/lbgetfollowlogs", "idx"};
    static constexpr Request<int> lbGetSelfLogsReq{"/lbgetselflogs", "uid"};
    static constexpr Request<int, int> lbGetHotLogsReq{"/lbgethotlogs", "idx label"};
    static constexpr Request<Text> lbGetLogCommentReq{"/lbgetlogcomment", "logid"};
    static constexpr Request<Text, int> lbAddLogCommentReq{"/lbaddcommentlog", "logid type"};
    static constexpr Request<Text> lbDelLogCommentReq{"/lbcancelcommentlog", "logid"};
    static void lbSaveLogReq(const Text& composition, int eventId, const Ids& tags, ReplyCallback reply);
    static void lbSaveGroupPhotoLogReq(const Text& composition, int coOwner, bool notice, ReplyCallback reply);
    static constexpr Request<std::vector<Text>> lbDelLogReq{"/lbdeletelog", "str_arry", Once};
    static constexpr Request<int> lbAddLogLimitReq{"/lbaddlogvacancy", "num", Once};
    static constexpr Request<int> lbAddModelReq{"/lbaddmodel", "num", Once};
    static constexpr Request<Text> lbLikeLogReq{"/lblikeplayer", "logid"};
    static constexpr Request<Text> lbUnLikeLogReq{"/lbunlikeplayer", "logid"};

    // Presents, messages and notifications
    static constexpr Request<Text, int> lbGivePreReq{"/lbgiveproperty", "logid type", Stamina | Once};
    static constexpr Request<int, int> lbGetMessagesReq{"/lbgetmessage", "uid idx"};
    // To "uid", in answer to "cid" or to nobody (0), about a post or about none ("" and 0).
    static constexpr Request<int, int, Text, Text, int> lbAddMessageReq{"/lbaddmessage", "uid cid msg logid logtm",
                                                                        Once};
    static constexpr Request<Text> lbDelMessageReq{"/lbdeletemessage", "msgid"};
    static constexpr Request<int, Text, int> lbGetMessageInfoReq{"/lbgetmessageinfo", "idx logid logtm", ZeroTime};
    static constexpr Request<Text, int> lbGetLogCommentsByIdxReq{"/lbgetcomments", "logid idx"};
    static constexpr Request<Text, int> lbGetLogInfoByLogId{"/lbgetOneLog", "logid logtm"};
    static constexpr Request<> lbGetHotRank{"/lbgethotpopplayers"};
    static constexpr Request<int> lbGetNotifysReq{"/lbgetnotify", "num", ZeroTime | Auto};
    // Marks them read, or deletes them.
    static constexpr Request<Ids, bool> lbReadNotifyReq{"/lbreadnotify", "ids is_del"};

    // Players, group photos and the block list
    static constexpr Request<> lbQueryFriendsFollows{"/syngamefriends"};
    // "searchtype" 1 looks for a player's id, 2 for a nickname.
    static constexpr Request<Text, int> lbQueryPlayersFollows{"/searchusername", "name searchtype"};
    static void lbModifyGroupLog(const Text& postId, const Text& composition, const Text& reasons, int type,
                                 ReplyCallback reply);
    static constexpr Request<int> lbAddPlayerToBlackList{"/addlbblack", "lock_id"};
    static constexpr Request<int> lbDelPlayerToBlackList{"/dellbblack", "lock_id"};
    static constexpr Request<int, Text> lbSearchPlayerForBlackList{"/searchforblacklist", "idx name"};
    static constexpr Request<int> lbGetFollowingPlayersForBlackList{"/getfollowingforblacklist", "idx"};
    static constexpr Request<int> lbGetFollowerPlayersForBlackList{"/getfollowerforblacklist", "idx"};
    static constexpr Request<int> lbGetPlayersForBlackList{"/getblacklist", "idx"};
    static constexpr Request<int> lbGetPlayerBlackListFlag{"/getblackflag", "uid"};

    // --- friends ---

    static constexpr Request<Ids> requestFriend{"/frequest", "fcode"};
    static constexpr Request<Ids> acceptFriend{"/faccept", "fcode", Once};
    static constexpr Request<Ids> refuseFriend{"/frefuse", "fcode"};
    static constexpr Request<int> deleteFriend{"/fdelete", "fcode"};
    // 1 for friends in the game, 2 for those of the social network.
    static void getFriendList(int type, ReplyCallback reply, bool isAuto);
    static constexpr Request<Text> searchUser{"/usearch", "search"};
    static constexpr Request<int> searchUserById{"/usearchbyid", "search_id"};
    static void getRequestFriendList(ReplyCallback reply, bool isAuto);
    static void getRecommendedFriendList(ReplyCallback reply, bool isAuto);
    // Mails and who sent them.
    static void receiveFriendStamina(const std::vector<std::pair<int, int>>& mails, int sendBack, int stamina,
                                     ReplyCallback reply);
    static constexpr Request<Ids> sendFriendStamina{"/sendstamina", "fcode", Once};
    static void importFacebookFriend(const Text& hash, const std::vector<Text>& ids, ReplyCallback reply);
    static constexpr Request<int> getFriendStageClearInfo{"/getfstages", "chapter", ZeroTime | Auto};

    // --- contests ---

    static void enrollContest(int contestId, const ClothesSet& outfit, int eventId, ReplyCallback reply);
    static void reEnrollContest(int contestId, const ClothesSet& outfit, int eventId, ReplyCallback reply);
    // "exclude" are the players who were shown last.
    static constexpr Request<int, std::deque<int>> getContestVotePlayers{"/comgetversus", "comid exclude"};
    static void voteContest(int contestId, int winner, int loser, int score, int end,
                            const std::deque<int>& recentlyShown, bool spam, ReplyCallback reply);
    static constexpr Request<> getContestCheatInfo{"/getvotecheattime"};
    static constexpr Request<int> claimContestReward{"/comrcvreward", "comid", Once};
    static constexpr Request<int> buyUnwornReq{"/comresetunworn", "item", Once};

    // ----- Readers of replies -----

    // The whole save, into the game's state. False, and nothing has changed, when it is incomplete.
    static bool parseSaveInHttpResponse(const engine::Json* save);
    // How an outfit was judged. False for a failure whose reason isn't known here.
    static bool parseDressUpScoreInHttpResponse(const engine::Json& data, DressUpScore& score, int& gold,
                                                std::vector<EarnedItem>& items);
    // The same, with everything else that the reply to an outfit says.
    static bool parseLevelResult(const engine::Json* data, LevelResultRecord& result);
    static bool parseFScoreInfoInHttpResponse(const engine::Json* reason, FScoreDetail& detail);
    // What isn't named stays as it was; nothing at all gives the default outfit.
    static void parseClothesSet(const engine::Json& json, ClothesSet& outfit);
    // With the status that the local list of friends knows of each, or one for all.
    static std::vector<GameFriend> parseFriendList(const engine::Json& data, std::optional<int> status = std::nullopt);

private:
    NetworkDataHelper() = default;
    void onReply(const engine::Json& data) override;
};
