#pragma once

#include "Classes/game/lookbook/LookBookLogKey.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

// Travels with an entry of the scene stack and tells a scene what to open, select or scroll to whenever it appears. A
// scene that is about to be covered by another leaves a fresh command in its entry, so that coming back restores it.
class SceneEnterCommand : public engine::Object {
public:
    // Not the number of the scene.
    virtual int getCommandType() const = 0;
    virtual bool executeMultiTimes() const = 0;

    // The scene has run it once more.
    void executeOnce() { ++runCount_; }
    int runCount() const { return runCount_; }
    bool executable() const { return runCount_ == 0 || executeMultiTimes(); }

private:
    int runCount_ = 0;
};

// A command of one type with its fields. It runs at every appearance of its scene.
//
//     DressStoreCommand::create(1, -1)
//     DressStoreCommand::create({.store = 1})
template <int Type, class Fields>
class EnterCommand : public SceneEnterCommand, public Fields {
public:
    static constexpr int CommandType = Type;

    static EnterCommand* create(Fields fields = {}) { return engine::create<EnterCommand>(std::move(fields)); }
    template <class... Values>
    requires(sizeof...(Values) > 0) static EnterCommand* create(Values&&... values)
    {
        return create(Fields{std::forward<Values>(values)...});
    }
    bool init(Fields fields)
    {
        static_cast<Fields&>(*this) = std::move(fields);
        return true;
    }

    int getCommandType() const override { return Type; }
    bool executeMultiTimes() const override { return true; }
};

// Null for a command of another class, and for null.
template <class Command>
Command* commandAs(SceneEnterCommand* command)
{
    return dynamic_cast<Command*>(command);
}

struct ChapterMapFields {
    // What the map does on arrival. The argument is a level unless something else stands here.
    enum EnterType : int {
        Visit = 0,
        LevelCleared = 1,
        OpenLevel = 2,
        Login = 3,
        FromDailyGoal = 4,
        WithLevelPackage = 6, // the package
        FromEvent = 7,        // the event
        FromDailyTask = 8,
        FromReturnTask = 9,
        FromStore = 10, // 1 when the first-recharge offer sent her there
    };
    int enterType = Visit;
    int chapter = 0;
    int argument = 0; // mostly a level: chapter x 100 + number
};
using ChapterMapCommand = EnterCommand<1, ChapterMapFields>;

struct DialogueFields {
    int part = 0; // 1 the story before a level
    int levelId = 0;
};
using DialogueCommand = EnterCommand<2, DialogueFields>;

// What a player has put into a shopping bag.
struct BagLine {
    int itemId = 0;
    int currencyId = 0;
    int price = 0;
};

struct DressStoreFields {
    int store = 0;                           // 1 general, 2 mystery, 3 crowns, 4 trophies, 5 heart value
    int itemId = -1;                         // to select, -1 none
    int cartStore = -1;                      // whose shopping cart to open again, -1 none
    std::map<int, std::vector<BagLine>> bag; // by store
};
using DressStoreCommand = EnterCommand<3, DressStoreFields>;

// For the dressing room of a level and for the free one.
struct RoomFields {
    int taskId = 0; // the level. In the free room 999 dresses somebody for the lookbook editor, 998 is back from there
    ClothesSet clothesSet;
    int activityType = 0; // of the event that the level belongs to
    int focusItemId = 0;  // whose wardrobe list to open
    int searchIndex = -1; // the requirement whose search list to open again, -1 none
    int searchItemId = 0; // to scroll that list to
    // Of the free room: its background, and what it hands on to the lookbook editor.
    int roomBgId = 0;
    int cardValue1 = 0, cardValue2 = 0;
    engine::Ref<SceneEnterCommand> followUpCommand;
};
using RoomCommand = EnterCommand<4, RoomFields>;

struct LevelResultRecord;
struct RatingNewFields {
    std::shared_ptr<const LevelResultRecord> result;
};
using RatingCommand = EnterCommand<5, RatingNewFields>;
using RatingNewCommand = EnterCommand<6, RatingNewFields>;

struct CloakroomFields {
    int itemId = 0; // to select
};
using CloakroomCommand = EnterCommand<7, CloakroomFields>;

// Records of the item catalogue live as long as the game runs.
class DressItem;
struct ClosetDetailFields {
    DressItem* dressItem = nullptr;
    std::vector<DressItem*> itemList; // to page through
};
using ClosetDetailCommand = EnterCommand<8, ClosetDetailFields>;

struct DesignStudioFields {
    int recipeId = 0;
};
using DesignStudioCommand = EnterCommand<9, DesignStudioFields>;

struct LotteryFields {
    int pool = 0;
};
using LotteryCommand = EnterCommand<10, LotteryFields>;

struct AchievementFields {
    int taskType = 0; // to scroll to
};
using AchievementCommand = EnterCommand<11, AchievementFields>;

struct GameSettingsFields {
    int tab = 0; // 2 the options, 3 the help
    bool opensNickname = false;
};
using GameSettingsCommand = EnterCommand<12, GameSettingsFields>;

struct OutfitPortalFields {
    int outfitId = 0;
};
using OutfitPortalCommand = EnterCommand<14, OutfitPortalFields>;

class OutfitBase;
struct OutfitDetailFields {
    OutfitBase* outfit = nullptr;
    std::vector<OutfitBase*> pageOutfits; // to page through
};
using OutfitDetailCommand = EnterCommand<15, OutfitDetailFields>;

struct ContestIdFields {
    int contestId = 0;
    int enterType = 0;
};
using ContestIdCommand = EnterCommand<16, ContestIdFields>;

struct ContestRoomFields {
    int contestId = 0;
    ClothesSet outfit;
    int requirement = -1; // whose search list to open again, -1 none
    int searchItemId = 0; // to scroll that list to
    int itemId = 0;       // whose wardrobe list to open
};
using ContestRoomCommand = EnterCommand<17, ContestRoomFields>;

struct OpeningFields {
    int mode = 0;
};
using OpeningCommand = EnterCommand<18, OpeningFields>;

struct DyeingStudioItemFields {
    int itemId = 0;
    int goodsId = 0;  // of the selected colour, 0 none
    int sourceId = 0; // the piece to dye, 0 as the studio chooses it
};
using DyeingStudioItemCommand = EnterCommand<19, DyeingStudioItemFields>;

struct SyntheticStudioFields {
    int goodsId = 0; // a material, or in mode 2 a chest
    int mode = 0;
    std::vector<int> chosen; // the pieces in the slots
};
using SyntheticStudioCommand = EnterCommand<20, SyntheticStudioFields>;

struct IapStoreFields {
    int tab = 0;             // 1 diamonds, 2 other currencies, 3 packages
    int targetId = 0;        // the currency or package to show
    int tagType = 0;         // which packages
    int firstChargeMark = 0; // 1 when the first-recharge offer sent the player here and wants him back
};
using IapStoreCommand = EnterCommand<21, IapStoreFields>;

struct ContestSummaryFields {
    int contestId = 0;
    int requirement = -1; // whose search list to open, -1 none
    int itemId = 0;       // to scroll that list to
};
using ContestSummaryCommand = EnterCommand<22, ContestSummaryFields>;

struct LookBookHomePageFields {
    enum InfoKind : int { Nothing = 0, PostDetail = 1, Likes = 2, MessageAboutPost = 3, GroupPhotoChoice = 4 };
    int pageValue = 0;      // the home page's tab, or the player whose page it is
    int infoKind = Nothing; // what was open over it
    int otherUserId = 0;
    std::string otherLogInfo;
    LookBookLogKey logKey, otherLogKey;
    bool templateViewOpen = false;
    bool reopenDetail = false;
    bool showsFollowedPosts = false; // the home page's other tab
};
using LookBookHomePageCommand = EnterCommand<23, LookBookHomePageFields>;

struct LookBookEditFields {
    enum EnterMode : int { FromFreeRoom = 0, FromDressingRoom = 1, FromOwnNotes = 2, ForGroupPhoto = 3 };
    int enterMode = FromFreeRoom;
    std::string view; // the composition to build again
    ClothesSet outfit;
    std::string otherView;
    int backgroundId = 0;
    int otherUserId = 0;
    int panelBackgroundId = 0; // whose purchase panel to show again
    int eventId = 0;
    int cardTemplateId = 0;
    LookBookLogKey otherLogKey;
    int modelKey = 101;
};
using LookBookEditCommand = EnterCommand<24, LookBookEditFields>;

struct GreetingCardFields {
    int restoreMode = 0; // 1 restores the rest
    int letterPaperId = 0;
    LookBookLogKey logKey;
    engine::Vec2 lookPosition;
    std::string letterText;
    engine::Vec2 letterPosition;
    int cardId = 0;
};
using GreetingCardCommand = EnterCommand<25, GreetingCardFields>;

struct ActivityFields {
    int eventId = 0;
    int number = 0; // sub-page or selection, as the event's own view writes it
    std::string text;
};
using ActivityCommand = EnterCommand<26, ActivityFields>;

struct ActivityListFields {
    int offset = 0;
};
using ActivityListCommand = EnterCommand<27, ActivityListFields>;

struct LBEventFields {
    int page = 0;
    int argument = 0;
    std::deque<int> pagesBelow;
    std::string title, description, style, tag; // of an event that the player is about to sponsor
    int rewardsId = 0;
};
using LBEventCommand = EnterCommand<28, LBEventFields>;

struct WorldBossSceneFields {
    int bossIndex = 0;
};
using WorldBossSceneCommand = EnterCommand<29, WorldBossSceneFields>;

struct DesignGuideFields {
    int itemId = 0; // the piece selected, 0 lets the scene choose
};
using DesignGuideCommand = EnterCommand<31, DesignGuideFields>;

struct UpgradeFields {
    int itemId = 0;
};
using UpgradeCommand = EnterCommand<32, UpgradeFields>;
