// Items, outfits and the player's looks.
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/net/ReplyNumbers.h"
#include "Classes/game/util/net/SaveReply.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/wardrobe/WardrobeDeals.h"

#include <cstdio>

using namespace engine;

namespace {

// Finds thousands of items one after the other. Saves name clothes in the order of the catalogue, so the next one
// mostly stands right behind the last.
class ItemFinder {
public:
    ItemBase* operator()(int id)
    {
        if (!isDressItem(id)) return catalogue_.getItemById(id);
        const auto end = catalogue_.dressMap.end();
        // After a hit the iterator stands on the next entry, so ids that come in the map's order
        // need one comparison each instead of a search. Any other id is searched for, and after
        // one that isn't found the next call searches too.
        if (next_ == end || next_->first != id) next_ = catalogue_.dressMap.find(id);
        return next_ == end ? nullptr : &(next_++)->second;
    }

private:
    // Has to stay above next_: members are initialised in the order of their declaration, and
    // next_ starts from the catalogue.
    ItemDataManager& catalogue_ = *ItemDataManager::getInstance();
    std::map<int, DressItem>::iterator next_ = catalogue_.dressMap.begin();
};

} // namespace

void save::readItems(const Json& save)
{
    DataManager& data = *DataManager::getInstance();
    ItemFinder find;
    forEachId(save.get("items"), [&](int id, const Json& count) {
        ItemBase* item = find(id);
        // An id the catalogue doesn't know is skipped, so a save may name items that this game
        // hasn't got.
        if (!item) return;
        item->isActivated = true;
        item->count = count.asInt();
        item->dbIndex = data.getItemDBIndex(id);
        // Only clothes carry the "new" tag. Whether it still shows is remembered in the database,
        // not in the save.
        if (isDressItem(id)) item->setIsNewItem(data.isNewTagItem(id), false);
    });
    // The same finder goes on: the first id is usually searched for, as the iterator stands behind
    // the last item, and the following ones are found in passing again.
    forEachId(save.get("item_first_time"), [&](int id, const Json& time) {
        if (ItemBase* item = find(id)) item->activateTime = bounded::time(time.asInt());
    });
    forEachId(save.get("items_bm"), [&](int id, const Json& flag) {
        if (ItemBase* item = find(id)) item->isFavorite = flag.asInt() == 1;
    });
    for (const int id : integers(save.get("design_used")))
        if (RecipeItem* recipe = ItemDataManager::getInstance()->getRecipeById(id)) recipe->isDesigned = true;
}

void save::readProfile(const Json& save)
{
    PlayerData& player = GameManager::getInstance()->playerData;
    const PlayerData standard;
    const Json& image = save.get("image");
    // Greeting and background stand among the clothes in "image". parseClothesSet() passes over
    // both names, so they are read here.
    player.greeting = image.getText("greeting");
    player.imageBgId = image.getInt("bg", standard.imageBgId);
    ClothesSet outfit;
    // An empty image is dealt with here because parseClothesSet() would choose the default set
    // without regard to the standard player's skin.
    if (image.size() > 0)
        NetworkDataHelper::parseClothesSet(image, outfit);
    else
        outfit = ClothesSet::getDefaultSet(standard.getSkin());
    player.setClothesSet(outfit);
}

void save::readOutfits(const Json& save)
{
    ItemDataManager& catalogue = *ItemDataManager::getInstance();
    for (const int id : integers(save.get("suit_received"))) catalogue.setOutfitGetRewarded(id);
    std::vector<int> shown;
    DataManager::getInstance()->getShowedOutfit(shown);
    for (const int id : shown) catalogue.setOutfitShowTipsed(id, false);

    // Lists that are open hold the records.
    const Json& boxes = save.get("custom_outfit_status");
    std::set<int> kept;
    forEachId(boxes, [&](int slot, const Json&) { kept.insert(slot); });
    // Slots count from 1 in the save and from 0 in the map, so slot 3 is kept under key 2. Only
    // boxes the save lacks are erased; clearing the map would destroy records that open lists
    // still use.
    std::erase_if(catalogue.customOutfitMap, [&](const auto& box) { return !kept.contains(box.first + 1); });
    forEachId(boxes, [&](int slot, const Json& outfit) {
        // Slots outside 1 to Most have no box and are skipped.
        if (slot < 1 || slot > OutfitBoxes::Most) return;
        std::string name = outfit.getText("name");
        // The default name goes by the key counted from 0, like the box itself.
        if (name.empty()) name = OutfitBoxes::defaultName(slot - 1);
        catalogue.addCustomOutfit(slot - 1, name, integers(outfit.get("items")));
    });
}
