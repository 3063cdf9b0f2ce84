// Building the catalogue: one record for each row of the item table, joined with its rows in the other tables.

#include "Classes/game/util/items/ItemDataManager.h"

#include "Classes/game/util/text/TextHelper.h"
#include "config/tables/Items.h"
#include "config/tables/Levels.h"
#include "config/tables/Outfits.h"
#include "config/tables/Studios.h"
#include "engine/core/Log.h"
#include "framework/bridge/QzUtils.h"

#include <cstdlib>
#include <span>
#include <unordered_map>

namespace {

const std::string ItemIcons = "game/ui/common/item/icon/", ItemModels = "game/ui/common/item/model/";

// --- where an item can be got ---

struct AccessColumn {
    // A pointer to member, so that accessOf can read the columns of a row in one loop instead of
    // naming each.
    std::string ItemAccessTemplate::*column;
    ItemBaseAccess access;
};

// accessOf sees only the columns listed here, so a new column of the table needs its line. The
// order of the lines doesn't matter, as each kind has one column and the result is a map.
constexpr AccessColumn accessColumns[] = {
    {&ItemAccessTemplate::dressShop, ItemBaseAccess::DressShop},
    {&ItemAccessTemplate::mysShop, ItemBaseAccess::MysteryShop},
    {&ItemAccessTemplate::crownShop, ItemBaseAccess::CrownShop},
    {&ItemAccessTemplate::trophyShop, ItemBaseAccess::TrophyShop},
    {&ItemAccessTemplate::heartShop, ItemBaseAccess::HeartShop},
    {&ItemAccessTemplate::lottery1, ItemBaseAccess::Lottery1},
    {&ItemAccessTemplate::lottery2, ItemBaseAccess::Lottery2},
    {&ItemAccessTemplate::lottery3, ItemBaseAccess::Lottery3},
    {&ItemAccessTemplate::recipe, ItemBaseAccess::Recipe},
    {&ItemAccessTemplate::achievement, ItemBaseAccess::Achievement},
    {&ItemAccessTemplate::outfit, ItemBaseAccess::Outfit},
    {&ItemAccessTemplate::dyeing, ItemBaseAccess::Dyeing},
    {&ItemAccessTemplate::synthetic, ItemBaseAccess::Synthesis},
    {&ItemAccessTemplate::activity, ItemBaseAccess::Event},
    {&ItemAccessTemplate::signin, ItemBaseAccess::SignIn},
    {&ItemAccessTemplate::contest, ItemBaseAccess::Contest},
    {&ItemAccessTemplate::onetimeRewardTask, ItemBaseAccess::OneTimeReward},
    {&ItemAccessTemplate::iapGiftPkg, ItemBaseAccess::GiftPackage},
    {&ItemAccessTemplate::limitTimeReward, ItemBaseAccess::TimedReward},
    {&ItemAccessTemplate::rewardTask1, ItemBaseAccess::LevelReward1},
    {&ItemAccessTemplate::rewardTask2, ItemBaseAccess::LevelReward2},
    {&ItemAccessTemplate::rewardTask3, ItemBaseAccess::LevelReward3},
    {&ItemAccessTemplate::rewardTask4, ItemBaseAccess::LevelReward4},
    {&ItemAccessTemplate::rewardTask5, ItemBaseAccess::LevelReward5},
    {&ItemAccessTemplate::randomBox, ItemBaseAccess::RandomBox},
    {&ItemAccessTemplate::upgrade, ItemBaseAccess::Upgrade},
};

// Splits each filled column at ";" and keeps the number that leads each part. "12;0;15" gives {12,
// 15}, because 0 counts as no source. A kind gets an entry only together with its first usable
// number, which matters to isCanGetInLevelReward: it looks at the keys alone.
std::map<ItemBaseAccess, std::vector<int>> accessOf(const std::string& key)
{
    std::map<ItemBaseAccess, std::vector<int>> access;
    const ItemAccessTemplate* row = ItemAccessTemplate::find(key);
    if (!row) return access;
    std::vector<std::string> sources;
    for (const auto& [column, kind] : accessColumns) {
        if ((row->*column).empty()) continue;
        sources.clear();
        QzUtils::split(row->*column, ";", sources);
        for (const std::string& source : sources)
            if (const int id = leadingInt(source)) access[kind].push_back(id);
    }
    return access;
}

// --- pieces of clothing ---

std::vector<std::string> filled(std::initializer_list<std::string_view> texts)
{
    // Makes strings of its own from the views, so the tags outlive the table rows that
    // releaseTables gives up.
    std::vector<std::string> list;
    for (const std::string_view text : texts)
        if (!text.empty()) list.emplace_back(text);
    return list;
}

// Each pair yields exactly one entry, so the list has five: the first parameter if its value is
// above 0, else the second, even when that is 0 too. With paraB1 = 0 and paraB2 = 40, pair B
// becomes its second parameter with 40. Code that wants only real parameters must skip scores of
// 0.
std::vector<DressItem::Para> parasOf(const DressTemplate& row)
{
    const std::pair<int, int> pairs[] = {{row.paraA1, row.paraA2},
                                         {row.paraB1, row.paraB2},
                                         {row.paraC1, row.paraC2},
                                         {row.paraD1, row.paraD2},
                                         {row.paraE1, row.paraE2}};
    std::vector<DressItem::Para> paras;
    paras.reserve(std::size(pairs));
    // Steps by two through the parameters, one step for each pair. This needs ParaType to number
    // them without gaps in the order A1, A2, B1, B2 and so on.
    int type = static_cast<int>(ParaType::A1);
    for (const auto& [first, second] : pairs) {
        paras.push_back(first > 0 ? DressItem::Para{ParaType(type), first}
                                  : DressItem::Para{ParaType(type + 1), second});
        type += 2;
    }
    // Highest score first. The sort is stable, so pairs with equal scores keep the order A to E
    // and the result is the same at each build.
    std::ranges::stable_sort(paras, std::greater(), &DressItem::Para::score);
    return paras;
}

// "(20,0.1,0)"
DressItem::Hsl hslOf(const std::string& text)
{
    // The brackets separate as well as the commas, which leaves empty parts at the ends; they go
    // before the numbers are counted. Resizing to three then makes the indexes below valid for
    // short or empty text: a missing part is an empty string, which strtof reads as 0, so
    // "(20,0.1)" becomes {20, 0.1, 0}.
    std::vector<std::string> numbers;
    QzUtils::split(text, "(,)", numbers);
    std::erase(numbers, "");
    numbers.resize(3);
    const auto number = [&](std::size_t i) { return std::strtof(numbers[i].c_str(), nullptr); };
    return {number(0), number(1), number(2)};
}

// Needs dress.id, so add must have made the record before. Slot, folders and icon path follow from
// the item's type.
void fillPictures(DressItem& dress, const ItemTemplate& item, const DressTemplate& row)
{
    const DressType slot = ItemTypeToDressType(item.type);
    const std::string models = getDressItemModelFileBasePath(slot);
    const DressPosTemplate& place = DressPosTemplate::get(item.Key);
    // An empty path adds no entry. A piece that has only modelpath2 therefore ends up with one
    // entry, at index 0, and the index alone doesn't tell which of the two pictures it is.
    if (!row.modelpath1.empty())
        dress.modelPathAndPos.push_back({models + row.modelpath1 + ".png", {place.posX, place.posY}});
    if (!row.modelpath2.empty())
        dress.modelPathAndPos.push_back({models + row.modelpath2 + ".png", {place.posX2, place.posY2}});
    if (!row.tipsShadow.empty()) dress.tipsShadowFile = models + row.tipsShadow + ".png";

    dress.isHSL = !row.HSL.empty();
    if (dress.isHSL) dress.hslParams = hslOf(row.HSL);
    // Recoloured pieces have icons of their own.
    const std::string copy = dress.isHSL ? "_" + std::to_string(dress.id) : "";
    // Replaces the general icon path that add has set. A recoloured piece with icon "coat" and id
    // 50012 gets "coat_50012.png", a plain one "coat.png".
    dress.iconFile = getDressItemIconFileBasePath(slot) + item.icon + copy + ".png";
    dress.sideDressType = DressTypeToSideDressType(slot);
    dress.roomScrollType = DressTypeToRoomScrollType(slot);
}

// Completes a record that add has just made. It copies what it needs, since the rows don't last
// beyond the build.
void fill(DressItem& dress, const ItemTemplate& item, const DressTemplate& row)
{
    fillPictures(dress, item, row);
    dress.dressName = row.name;
    dress.zOrderAdjustType = leadingInt(row.adjustPara);
    dress.styleTags = filled({row.style1, row.style2, row.style3});
    dress.partTags = filled({row.part1, row.part2});
    dress.colorTags = filled({row.color1, row.color2, row.color3});
    dress.materialTags = filled({row.Material1, row.Material2});
    dress.paras = parasOf(row);
    dress.eventTag = row.event;
    dress.rankOrder = row.arrange;
    dress.showType = row.showType;
    dress.isHeadModel = row.headModel;
    dress.reward = item.reward;
}

// --- the build ---

std::string withoutEnd(std::string text, std::string_view end)
{
    // Cuts by length and doesn't compare, so callers pass only names that do end this way:
    // "park_icon" without "_icon" is "park". The min keeps a text shorter than the end from
    // wrapping round to a huge size; it becomes empty.
    text.resize(text.size() - std::min(text.size(), end.size()));
    return text;
}

// Works for a single build. Records refer to each other by plain pointers, which holds because the
// nodes of a std::map stay where they are while others are added.
class Builder {
public:
    explicit Builder(ItemDataManager& items) : items_(items) {}

    // The order counts. Recipes take a second pass over the item table, because their materials
    // and outcome may stand in later rows than they do. Outfits need the finished dresses for
    // their pieces, icon and stars. The tables go last, when nothing reads them any more. Progress
    // grows by 58 in all: 32 in loadTables, then 14, 6 and 6.
    void build()
    {
        loadTables();
        for (const ItemTemplate& row : ItemTemplate::all()) addItem(row);
        DesignStudioTemplate::InitData();
        items_.loadingProgress += 14;
        for (const ItemTemplate& row : ItemTemplate::all())
            if (isRecipe(row.id())) addRecipe(row);
        items_.loadingProgress += 6;
        addOutfits();
        addDyeingOutfits();
        items_.loadingProgress += 6;
        addSkins();
        addDressGroups();
        releaseTables();
    }

private:
    void loadTables()
    {
        ItemTemplate::InitData();
        items_.loadingProgress += 8;
        ItemAccessTemplate::InitData();
        items_.loadingProgress += 8;
        DressTemplate::InitData();
        items_.loadingProgress += 8;
        DressPosTemplate::InitData();
        // One drop id can have several rows, which are gathered here into one list. This has to be
        // done before the items are added, as addBox copies from these lists.
        for (const DropTemplate& row : DropTemplate::all()) drops_[row.dropID].push_back({row.itemID, row.itemNum});
        items_.loadingProgress += 8;
    }

    static void releaseTables()
    {
        // Must stay the last step of the build: the steps before it look up rows and walk through
        // these tables.
        LevelTagTemplate::Release();
        ItemTemplate::Release();
        ItemAccessTemplate::Release();
        DressTemplate::Release();
        DressPosTemplate::Release();
        BackgroundTemplate::Release();
        DesignStudioTemplate::Release();
        OutfitsTemplate::Release();
        GreetingcardTemplate::Release();
        RandomBoxTemplate::Release();
        DropTemplate::Release();
    }

    // Makes the record with what all items have. Null when there is one of this id, or when a row that it needs in
    // another table is missing.
    template <class Item>
    static Item* add(std::map<int, Item>& items, const ItemTemplate& row, bool isComplete = true)
    {
        // Callers can hand over the pointer to the row of the other table as isComplete, so null
        // means incomplete.
        const int id = row.id();
        // Checked before anything is inserted, so an incomplete item leaves no empty record in the
        // map.
        if (!isComplete) {
            engine::Log::print(engine::Log::Warning, "Items", "item %d is left out: its own table lacks it", id);
            return nullptr;
        }
        // try_emplace builds the record in place, which it has to, since items can't be copied.
        // When the id is taken it leaves the old record untouched, so the first row of an id wins.
        const auto [place, isNew] = items.try_emplace(id);
        if (!isNew) return nullptr;
        Item& item = place->second;
        item.id = id;
        item.type = row.type;
        item.name = row.name;
        item.star = row.star;
        item.description = row.tips;
        item.iconFile = ItemIcons + row.icon + ".png";
        // 0 and 1 are the marks that isHide knows, so they pass unchanged; only larger values are
        // configured times to convert.
        item.hideUntil = row.hide > 1 ? TextHelper::configTimeToUTCTime(row.hide) : row.hide;
        // A limit of 0 in the table means none. Stored as it is, it would make addToCount clamp
        // each count to 0.
        item.maxCount = row.limit ? row.limit : Unlimited;
        item.currency = row.currency;
        item.price = row.price1;
        item.accessMap = accessOf(row.Key);
        return &item;
    }

    // The same for goods whose price, kind and order stand in their own table.
    template <class Row, class Item>
    static const Row* addGood(std::map<int, Item>& items, const ItemTemplate& item, Item*& added)
    {
        // The row found here both decides whether the item is complete and overrides the price and
        // currency that add took from the item table. It is returned so that callers can read
        // their further columns; added is null whenever the result is null.
        const Row* row = Row::find(item.Key);
        added = add(items, item, row);
        if (!added) return nullptr;
        added->currency = row->currency;
        added->price = row->price1;
        added->getType = row->getType;
        added->arrange = row->arrange;
        return row;
    }

    void addItem(const ItemTemplate& row)
    {
        // The first test that fits takes the item, so the order decides for an id that more than
        // one of them would accept. Look-book presents are told by id / 10000, thus 1200000 to
        // 1209999. An id that fits no test gets no record in this pass; recipes follow in build.
        const int id = row.id();
        if (isDressItem(id))
            addDress(row);
        else if (isMaterial(id))
            add(items_.materialMap, row);
        else if (isRoomBackground(id))
            addRoomBackground(row);
        else if (isGreetingCardsItem(id))
            addGreetingCard(row);
        else if (isGreetingCardTemplateItem(id))
            addCardTemplate(row);
        else if (isTokenItem(id))
            add(items_.tokenMap, row);
        else if (id / 10000 == LookBookPresents)
            add(items_.lookBookPreMap, row);
        else if (isSpecialItem(id))
            add(items_.valueMap, row);
        else if (isBoxItem(id))
            addBox(row);
        else if (isCouponItem(id))
            addCoupon(row);
        else if (isAvatarFrame(id))
            addAvatarFrame(row);
    }

    void addDress(const ItemTemplate& row)
    {
        const DressTemplate* looks = DressTemplate::find(row.Key);
        // looks is dereferenced only when add gave a record, and add gives none when looks is
        // null.
        if (DressItem* dress = add(items_.dressMap, row, looks)) fill(*dress, row, *looks);
    }

    void addRoomBackground(const ItemTemplate& row)
    {
        RoomBgItem* background = nullptr;
        // Both pictures come from one name: for "park_icon" the icon is "icon/park_icon.png" and
        // the model "model/park.png".
        if (!addGood<BackgroundTemplate>(items_.roomBgMap, row, background)) return;
        const std::string folder = "game/scene/background/dressup/";
        background->iconFile = folder + "icon/" + row.icon + ".png";
        background->modelFile = folder + "model/" + withoutEnd(row.icon, "_icon") + ".png";
    }

    void addGreetingCard(const ItemTemplate& row)
    {
        GreetingCardsItem* card = nullptr;
        const auto* good = addGood<GreetingcardTemplate>(items_.greetingCardsMap, row, card);
        if (!good) return;
        card->textPosition = {good->locationx, good->locationy};
        // The column that holds the width is called weight.
        card->width = good->weight;
        card->height = good->height;
        const std::string folder = "game/ui/common/img/greetingcard/";
        card->iconFile = folder + "card/icon/" + row.icon + ".png";
        // Type 201 has its model among the cards, other types among the letters. The icons of both
        // lie in the card folder.
        card->modelFile =
            folder + (row.type == 201 ? "card" : "letter") + "/model/" + withoutEnd(row.icon, "_icon") + ".png";
    }

    void addCardTemplate(const ItemTemplate& row)
    {
        GreetingCardTemplateItem* card = nullptr;
        const auto* cover = addGood<CoverTemplate>(items_.greetingCardTempMap, row, card);
        if (!cover) return;
        card->iconFile = "game/ui/common/img/greetingcard/temp/icon/" + row.icon + ".png";
        card->sticker = cover->sticker;
        card->jsonFile = cover->jsonFile;
    }

    void addBox(const ItemTemplate& row)
    {
        const RandomBoxTemplate* content = RandomBoxTemplate::find(row.Key);
        BoxItem* box = add(items_.boxItemMap, row, content);
        if (!box) return;
        box->approach = content->approach;
        box->approach2 = content->approach2;
        box->dropType = content->dropType1;
        box->dropId = content->dropId1;
        box->dropIdPara = content->dropId1Para;
        box->outfitId = content->outfit;
        // Copied, because drops_ ends with the builder. An id without rows gives an empty list,
        // not an error.
        box->drops = drops_[content->dropId1];
        // The second list is optional and goes behind the first: two rows under dropId1 and one
        // under dropId2 make three drops.
        if (content->dropId2 > 0) {
            const std::vector<ItemCount>& more = drops_[content->dropId2];
            box->drops.insert(box->drops.end(), more.begin(), more.end());
        }
    }

    void addCoupon(const ItemTemplate& row)
    {
        // The item table alone has what a coupon needs, so null can only mean that the id was
        // there already.
        CouponItem* coupon = add(items_.couponItemMap, row);
        if (!coupon) return;
        coupon->startTime = row.startTime;
        coupon->durationHours = row.openTime;
    }

    void addAvatarFrame(const ItemTemplate& row)
    {
        AvatarFrameItem* frame = add(items_.avatarFrameMap, row);
        if (!frame) return;
        std::string picture = row.icon;
        // Unlike withoutEnd, this looks for the text and takes it out wherever it first stands; 5
        // is its length. "gold_icon_2" becomes "gold_2", and a name without it stays whole.
        if (const auto at = picture.find("_icon"); at != std::string::npos) picture.erase(at, 5);
        frame->modelFile = ItemModels + picture + ".png";
        frame->animation = row.ani;
    }

    void addRecipe(const ItemTemplate& row)
    {
        const DesignStudioTemplate* design = DesignStudioTemplate::find(row.Key);
        // A recipe without a design is passed over silently, while one whose outcome or material
        // is unknown is logged by add.
        if (!design) return;

        std::vector<RecipeItem::Material> materials;
        const std::pair<int, int> needed[] = {{design->m1id, design->m1num},
                                              {design->m2id, design->m2num},
                                              {design->m3id, design->m3num},
                                              {design->m4id, design->m4num}};
        // Slots with id 0 are unused. An unknown material is still put in, as null, so that the
        // check below finds it and drops the whole recipe instead of showing it with a material
        // too few.
        for (const auto& [id, count] : needed)
            if (id) materials.push_back({items_.getItemById(id), count});

        DressItem* outcome = items_.getDressById(design->outcome);
        // The outcome is tested first. With no materials at all all_of is true, so such a recipe
        // is kept.
        const bool isComplete = outcome && std::ranges::all_of(materials, &RecipeItem::Material::item);
        RecipeItem* recipe = add(items_.recipeMap, row, isComplete);
        if (!recipe) return;
        recipe->outcomeDress = outcome;
        // outcome can't be null here, since add would have refused the recipe. The icon is the
        // finished one of the dress, including that of a recoloured piece.
        recipe->iconFile = outcome->iconFile;
        recipe->cost = design->cost;
        recipe->materialList = std::move(materials);
        recipe->tag = design->tag;
        // Links back from the dress. If several recipes make the same dress, it keeps the last of
        // them.
        outcome->recipeItem = recipe;
    }

    // Outfits take their looks from a dress or top among their pieces. None without one.
    template <class Outfit, class Row>
    Outfit* addOutfit(std::map<int, Outfit>& outfits, const Row& row)
    {
        // Pieces that are 0 or unknown are left out, and the outfit goes on with the rest. Only
        // the lack of a dress or top, or an id already taken, gives null.
        std::vector<DressItem*> parts;
        for (const int id : row.partRun())
            if (DressItem* dress = id ? items_.getDressById(id) : nullptr) parts.push_back(dress);
        // The first dress or top in the order of the row wins; stars, description and icon are all
        // taken from it.
        const auto icon = std::ranges::find_if(parts, [](const DressItem* dress) {
            const DressType slot = ItemTypeToDressType(dress->type);
            return slot == DressType::Dress || slot == DressType::Top;
        });
        if (icon == parts.end()) return nullptr;

        const auto [place, isNew] = outfits.try_emplace(row.id());
        if (!isNew) return nullptr;
        Outfit& outfit = place->second;
        outfit.id = row.id();
        outfit.type = ItemBase::OutfitType;
        outfit.name = row.name;
        outfit.iconDress = *icon;
        outfit.star = outfit.iconDress->star;
        outfit.description = outfit.iconDress->description;
        outfit.iconFile = outfit.iconDress->iconFile;
        outfit.maxCount = 1;
        outfit.startTime = row.StartTime;
        // Moved only after iconDress has been read, because icon points into this vector.
        outfit.parts = std::move(parts);
        return &outfit;
    }

    void addOutfits()
    {
        for (const OutfitsTemplate& row : OutfitsTemplate::all()) {
            OutfitBase* outfit = addOutfit(items_.outfitMap, row);
            if (!outfit) continue;
            outfit->pageId = row.pageID;
            outfit->arrange = row.arrange;
            outfit->outfitReward = {row.rewardId, row.rewardNum};
            outfit->isClip = row.isclip;
            outfit->random = row.random;
            // A piece in several outfits points to the last one added. Dyeing outfits don't set
            // this link, so it leads to an ordinary outfit.
            for (DressItem* dress : outfit->parts) dress->outfit = outfit;
        }
    }

    void addDyeingOutfits()
    {
        for (const DyeingOutfitsTemplate& row : DyeingOutfitsTemplate::all())
            if (DyeingOutfitBase* outfit = addOutfit(items_.dyeingOutfitMap, row)) outfit->outfitId = row.OutfitId;
    }

    void addSkins()
    {
        constexpr int firstName = 1607;
        for (int id = 1; id <= 3; ++id) {
            // Skins have no table: the three records are written out here, with the names from the
            // texts 1607, 1608 and 1609. The icon name counts on ids of one digit, as in
            // "skin002.png".
            SkinItem& skin = items_.skinMap[id];
            skin.id = id;
            skin.type = ItemBase::SkinType;
            skin.name = TextHelper::translateEntryById(firstName + id - 1);
            skin.star = 5;
            skin.iconFile = "skin00" + std::to_string(id) + ".png";
            skin.maxCount = 1;
        }
    }

    void addDressGroups()
    {
        constexpr int lastGroup = 999;
        for (const LevelTagTemplate& row : LevelTagTemplate::all()) {
            // Rows with ids above 999 are no groups and are passed over, wherever they stand in
            // the table.
            if (row.id() > lastGroup) continue;
            DressGroup group{.type = row.typeId};
            for (const std::string_view tag : row.tagRun())
                if (!tag.empty()) group.values.emplace_back(std::string(tag));
            // Assigns, so a later row of the same id replaces the group, unlike add, where the
            // first one stays.
            items_.dressGroupMap[row.id()] = std::move(group);
        }
    }

    static constexpr int Unlimited = 999999999, LookBookPresents = 120;

    ItemDataManager& items_;
    // Drop id to its items, filled by loadTables and read by addBox.
    std::unordered_map<int, std::vector<ItemCount>> drops_;
};

} // namespace

void ItemDataManager::initConfigData()
{
    // Must come first: add refuses ids that are already there, so old records would survive a
    // second build. It also ends the life of the old records, so no pointer to them may be used
    // after this.
    clearAllData();
    Builder(*this).build();
    // Set only when the maps are full and linked.
    configDataReady = true;
}
