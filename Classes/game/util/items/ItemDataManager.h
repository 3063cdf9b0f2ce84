#pragma once

#include "Classes/game/util/items/DressItem.h"
#include "Classes/game/util/items/ItemRecords.h"
#include "Classes/game/util/items/OutfitBase.h"
#include "engine/data/Value.h"
#include "framework/Singleton.h"

#include <atomic>
#include <map>
#include <string>
#include <vector>

struct DressLimitStruct;

// Item types or colour tags that a requirement names by one number.
struct DressGroup {
    enum Type : int { ItemTypes = 1, ColorTags = 2 };
    int type = 0;
    std::vector<engine::Value> values;
};

// Every item of the game and what the player has of it: clothes, currencies, stamina, outfits. Ids come from outside,
// too: an id that the catalogue doesn't know counts as 0, can't be changed and gives no record.
//
// The title scene builds the catalogue on a worker. Until configDataReady is set only that flag and loadingProgress may
// be read; afterwards everything here belongs to the main thread.
class ItemDataManager : public Singleton<ItemDataManager> {
public:
    // --- the catalogue ---

    // Builds it anew from the tables; what the player has must be filled in again. Adds 58 to loadingProgress.
    void initConfigData();
    void clearAllData();
    // The same items for another player.
    void restoreToConfigData();

    std::atomic<int> loadingProgress = 0;
    std::atomic<bool> configDataReady = false;
    bool needLoadConfigData = true; // at the start, and after the tables have changed

    // Ascending by id.
    std::map<int, DressItem> dressMap;
    std::map<int, RecipeItem> recipeMap;
    std::map<int, RoomBgItem> roomBgMap;
    std::map<int, MaterialItem> materialMap;
    std::map<int, GreetingCardsItem> greetingCardsMap;
    std::map<int, GreetingCardTemplateItem> greetingCardTempMap;
    std::map<int, ItemBase> valueMap; // currencies, values of the player, tickets
    std::map<int, LookBookPreItem> lookBookPreMap;
    std::map<int, OutfitBase> outfitMap;
    std::map<int, CustomOutfitBase> customOutfitMap; // by box
    std::map<int, DyeingOutfitBase> dyeingOutfitMap;
    std::map<int, ItemBase> tokenMap;
    std::map<int, SkinItem> skinMap;
    std::map<int, BoxItem> boxItemMap;
    std::map<int, CouponItem> couponItemMap;
    std::map<int, AvatarFrameItem> avatarFrameMap;
    std::map<int, DressGroup> dressGroupMap;

    // --- one item; null for an id that isn't there ---

    // Of any kind but outfits and skins.
    ItemBase* getItemById(int itemId);
    DressItem* getDressById(int itemId);
    RecipeItem* getRecipeById(int itemId);
    RoomBgItem* getRoomBgById(int itemId);
    MaterialItem* getMaterialById(int itemId);
    GreetingCardsItem* getGreetingCardsById(int itemId);
    GreetingCardTemplateItem* getGreetingCardTempById(int itemId);
    OutfitBase* getOutfitById(int outfitId);
    DyeingOutfitBase* getDyeingOutfitById(int outfitId);
    BoxItem* getBoxItemById(int itemId);
    CouponItem* getCouponItemById(int itemId);
    AvatarFrameItem* getAvatarFrameById(int itemId);
    CustomOutfitBase* getCustomOutfitByIndex(int box);
    // The present whose stock fills up by itself, 1200003.
    LookBookPreItem* getFreeLookBookPre();

    // The large picture of an item.
    static std::string getItemModelFile(const ItemBase* item);
    static std::string getItemModelFile(int itemId);

    // Nothing in the game calls these.
    ItemBase* getTokenById(int itemId);
    int getDressZOrderById(int itemId, bool secondPiece);

    // --- counts ---

    int getItemCountById(int itemId);
    // As the server says: no event, no task progress.
    void setItemCountById(int itemId, int count);
    // False for an unknown item.
    bool changeItemCount(int itemId, int delta);

    // Only purchases and rewards may pass the maximum.
    void changeStamina(int delta, bool overMaximum);
    void setMaxStamina(int maximum);

    // Draw types 1 to 3.
    ItemBase* getLotteryCard(int drawType);

    // Adds what has come in since the last time.
    int getLBRedFreePreCount();
    void changeLBRedFreePreCount(int delta);

    // Nothing in the game calls this.
    int getLotteryCardCount(int drawType);

    // --- outfits ---

    void setOutfitGetRewarded(int outfitId);
    void setOutfitShowTipsed(int outfitId, bool store);

    CustomOutfitBase* addCustomOutfit(int box, const std::string& name, std::vector<int> items);
    void clearAllCustomOutfit() { customOutfitMap.clear(); }
    // The piece that shows such an outfit: a dress, else a coat, else a top.
    static DressItem* getCustomOutfitMainDress(const std::vector<int>& items);

    // Nothing in the game calls this.
    bool isShowOutfitTips(int outfitId);

    // --- dress groups ---

    bool isInDressGroupByType(int groupId, const engine::Value& value) const;
    bool isInGroupByDress(int groupId, const DressItem* dress) const;

    // Nothing in the game calls this.
    std::vector<engine::Value> getDressGroupById(int groupId) const;

    // --- lists, ascending by id unless said otherwise. Those of clothes leave out the default dress, top and bottom;
    // "owned" ones the player has now, "activated" ones the player ever had ---

    using Dresses = std::vector<DressItem*>;
    // What a filter asks for. Parameters must all be there, of the others one is enough; a kind without texts asks for
    // nothing.
    enum FilterKey : int { Parameters = 1, Styles, Stars, Colors, Materials };
    using Filter = std::map<int, std::vector<std::string>>;

    Dresses getDressByType(DressType type, bool ownedOnly); // hidden ones, too; None for all
    Dresses getDressBySideType(SideDressType side, bool ownedOnly);
    // For the dressing room. Behind the owned ones stand those that the store offers for the level. None for all lists.
    Dresses getDressByRoomScrollTypeAndFilter(RoomScrollType list, const Filter& filter, bool ownedOnly, int levelId);
    Dresses getDressByDressTypeAndFilter(RoomScrollType list, DressType type, const Filter& filter, bool ownedOnly,
                                         int levelId);
    // Type by type; None stands for all.
    Dresses getDressByDressTypeAndFilter(RoomScrollType list, const std::vector<DressType>& types, const Filter& filter,
                                         bool ownedOnly, int levelId);
    Dresses getDressByStar(int star, bool ownedOnly); // all of them
    Dresses getDressByDressLimit(const DressLimitStruct& limit);
    Dresses getHavedDress();    // hidden ones, too
    Dresses getActivateDress(); // hidden ones, too
    Dresses getDressByFavoritesAndFilter(const Filter& filter, bool ownedOnly);
    Dresses getDressBySpecialModelAndFilter(const Filter& filter, bool ownedOnly);

    std::vector<GreetingCardsItem*> getGreetingCardsTemplates();
    std::vector<GreetingCardsItem*> getGreetingCardsPapers();

    using Recipes = std::vector<RecipeItem*>;
    Recipes getRecipesBySideType(SideDressType side, bool ownedOnly);
    // Those that can be made now.
    Recipes getRecipeExecutableItems(SideDressType side);
    Recipes getHavedRecipeItems();
    // Owned ones that were never made.
    Recipes getNoDesignRecipeItems(SideDressType side);

    // Outfits that are open; page 0 is all pages. Sorted ones by their place in the album.
    using Outfits = std::vector<OutfitBase*>;
    Outfits getOutfitsByPage(int page, bool sorted);
    Outfits getAllCanGetRewardOutfitByPage(int page, bool sorted);
    bool isHaveCanGetOutfitReward(int page);
    Outfits getFinishOutfitByPage(int page);
    Outfits getAllActivatedOutfit();
    std::vector<DyeingOutfitBase*> getAllActivatedDyeingOutfit();

    std::vector<RoomBgItem*> getRoomBgVec();
    std::vector<SkinItem*> getSkinItemBases();
    std::vector<BoxItem*> getBoxItemBases();
    std::vector<CouponItem*> getCouponItemBases(); // that haven't expired
    std::vector<AvatarFrameItem*> getAvatarFrameBases();

    // Nothing in the game calls these.
    Dresses getActivateDressBySideType(SideDressType side);
    Dresses getDressByRoomScrollType(RoomScrollType list, bool ownedOnly);
    bool haveRecipeExecutableItems(SideDressType side);
    bool isHaveNoDesignRecipe(SideDressType side);

private:
    friend Singleton;
    ItemDataManager();
    ~ItemDataManager();

    // All but custom outfits.
    template <class Visit>
    void forEachMap(Visit visit);
};

// It has all parameters that the filter names, and one of each other kind.
bool dressIsInFilter(const DressItem& dress, const ItemDataManager::Filter& filter);
