/*
 * Gives failed requests and actions their numbers, grouped in blocks by feature, such as mail from
 * 130 and the world boss from 601. Each value is written out, with gaps between the blocks, so an
 * entry can be added without shifting the others. As players quote these numbers, changing one
 * would give the same report a different meaning in different builds.
 */
#pragma once

// Which request or action failed. Players see the number in the error tip and tell it to support.
enum class GameErrorCode : int {
    // Device and maker have separate codes both for registering (100, 101) and for logging in
    // (103, 104), so the number alone tells which way failed.
    RegisterDevice = 100,
    RegisterMaker = 101,
    PreToken = 102,
    LoginDevice = 103,
    LoginMaker = 104,
    LoginOutside = 105, // social network, Apple, distribution channel

    MailList = 130,
    MailDetail = 131,
    MailAttachment = 132,

    CreateSave = 180,
    LoadSave = 181,

    FastPass = 190,
    BuyFastPass = 192,

    TaskReward = 200,
    LevelReward = 201,
    SignIn = 204,
    // Always write the value out. An entry without one takes the previous value plus one: placed
    // after this line it would become 207, the same as LimitedGift, and the compiler would accept
    // it.
    DailyGoalReward = 206,
    LimitedGift = 207,

    EventShop = 221,
    BuyItem = 225,

    SaveOutfit = 254,
    RenameOutfit = 255,
    AddOutfitBox = 256,

    // From here to 299 only 282 and 290 are unused; the next block starts at 320.
    EventExchange = 276,
    CampRanking = 277,
    CampInfo = 278,
    CampChoice = 279,
    EventReward = 280,
    TreasureMapRefresh = 281,
    RecalledFriends = 283,
    RecalledFriendReward = 284,
    LimitedLottery = 285,
    GreetingCardReward = 286,
    BargainInfo = 287,
    Bargain = 288,
    BuyLimitedDraw = 289,
    NineGrid = 291,
    GuessPlayers = 292,
    GuessRanking = 293,
    GuessVote = 294,
    BuyGuessTimes = 295,
    AllRecipes = 296,
    CompetitionRanking = 297,
    CompetitionReward = 298,
    TaskGridRefresh = 299,

    FriendRequest = 320,
    AcceptFriend = 321,

    PackageValidation = 371,
    PurchasePreparation = 411,

    LookBookFollow = 453,
    LookBookUnfollow = 454,
    GreetingCardPosts = 459,
    LookBookLike = 461,
    LookBookUnlike = 462,
    LookBookPost = 463,
    // Differs from DeletePost (470) by one letter only, so take care which of the two a request
    // reports.
    DeletePosts = 467,
    BuyPostSlots = 468,
    LookBookPlayer = 469,
    DeletePost = 470,
    GroupPosts = 472,
    SponsorRanking = 473,
    BuyEditorModel = 475,
    HotLookBookEvents = 480,
    RunningLookBookEvents = 481,
    SponsoredLookBookEvents = 482,
    AttendedLookBookEvents = 483,
    LookBookEventInfo = 484,
    SponsorLookBookEvent = 485,
    LookBookEventPosts = 486,
    LookBookMessages = 487,

    ReturnTaskReward = 500,
    ReturnCheckIn = 501,
    ReturnOtherReward = 502,

    WorldBossInfo = 601,
    WorldBossRanking = 602,
    WorldBossReward = 603,
    WorldBossVideo = 604,
    WorldBossRefresh = 605,
    WorldBossAttack = 606,
    WorldBossOutfit = 607,

    TransformationInfo = 611,
    TransformationAttack = 612,

    DyeingItems = 621,
    BuyDyeingItems = 622,

    LimitTaskReward = 631,

    FirstRechargeReward = 701,
    BuyCardTemplate = 721,

    // This block has no gap up to 741, so a further entry has to go after that.
    OrderInfo = 731,
    SubmitOrder = 732,
    OrderReward = 733,
    RefreshOrder = 734,
    BuyOrders = 735,
    RecycleShop = 736,
    RecycleRefresh = 737,
    LuckyOutfit = 738,
    ReviewInfo = 739,
    ReviewReward = 740,
    BuyEventChapterTimes = 741,

    DressUpgrade = 751,
    DeleteAccount = 801,
};
