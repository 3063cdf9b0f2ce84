/*
 * Keeps what the figure wears and decides when a change takes effect. Changes are made in outfit_
 * and then drawn by showOutfit; those that need missing pictures wait in whenLoaded or, for
 * avatars, in a timer. Loading an outfit, clearing and stepping through records raise
 * outfitNumber_, which makes older waiting changes void. Changing a single item doesn't raise it,
 * so several of these can wait side by side.
 */
#include "Classes/game/scene/figure/RoomModel.h"

#include "Classes/game/util/items/DressPictures.h"
#include "Classes/game/util/items/DressingRules.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ModelConfigHelper.h"
#include "engine/core/Events.h"
#include "gxlib/GXModelTextureUpdateManager.h"
#include "gxlib/GXRemoteTextureManager.h"

namespace {

// The outfit shown and 5000 steps back.
constexpr std::size_t MostRecords = 5001;
constexpr unsigned MostWaiting = 60; // seconds for the pictures of an avatar

const DressItem* dress(int itemId) { return ItemDataManager::getInstance()->getDressById(itemId); }

} // namespace

// --- dressing ---

void RoomModel::onModelItemChange(DressType slot, int itemId, bool checkNudity, bool waitForImages)
{
    // An unknown id changes nothing; 0 passes, since it empties the slot.
    if (itemId != 0 && !dress(itemId)) return;

    const auto change = [=, this] {
        // Works on the outfit as it is when the pictures have come, so item changes made in the
        // meantime are kept.
        const std::vector<int> clashed = DressingRules::changeItem(outfit_, slot, itemId, checkNudity);
        if (slot == DressType::Makeup) expression_.clear();
        // An item with a body shape of its own replaces the extra shape of a loaded outfit.
        if (ModelConfigHelper::getModelConfig(itemId)) bodyItem_ = 0;
        showOutfit();
        for (const int takenOff : clashed) Events::get().dispatch("EVENT_REFRESH_TAKEOFF_CLOTH", takenOff);
    };
    if (!waitForImages) return change();

    // A trial on a copy shows what would be worn afterwards, including whatever the rules swap in.
    // Only slots whose item differs need a look at their pictures.
    ClothesSet next = outfit_;
    DressingRules::changeItem(next, slot, itemId, checkNudity);
    std::vector<std::string> missing;
    for (const auto& [other, worn] : next.clothesMap()) {
        if (outfit_.getItem(other) != worn) checkItemMissRes(next, worn, missing);
    }
    whenLoaded(missing, change);
}

// The change is made at once when nothing is missing.
void RoomModel::whenLoaded(const std::vector<std::string>& missing, std::function<void()> change)
{
    if (missing.empty()) return change();
    // The Ref keeps the figure alive while it waits. A change begun under number 4 is dropped if
    // another outfit has made it 5.
    const auto changeIfCurrent = [self = Ref<RoomModel>(this), number = outfitNumber_, change = std::move(change)] {
        if (number == self->outfitNumber_) change();
    };
    gxlib::GXModelTextureUpdateManager::getInstance()->updateTextures(missing, changeIfCurrent);
}

std::vector<std::string> RoomModel::missingFor(const ClothesSet& outfit)
{
    std::vector<std::string> missing;
    for (const auto& [slot, itemId] : outfit.clothesMap()) checkItemMissRes(outfit, itemId, missing);
    return missing;
}

void RoomModel::checkItemMissRes(const ClothesSet& outfit, int itemId, std::vector<std::string>& missing)
{
    const DressItem* item = dress(itemId);
    if (!item) return;
    const auto need = [&missing](const std::string& file) {
        if (!file.empty() && !Files::get().exists(file)) missing.push_back(file);
    };
    need(DressPictures::pieceFile(*item, false, outfit));
    need(DressPictures::pieceFile(*item, true, outfit));

    const DressType slot = ItemTypeToDressType(item->type);
    const ModelTemplate* body = ModelConfigHelper::getModelConfig(itemId);
    if (!body) return;
    if (DressingRules::shapesUpperBody(slot) && !body->topPath.empty())
        need(DressPictures::bodyFile(body->topPath, outfit.skin));
    if (DressingRules::shapesLowerBody(slot) && !body->bottomPath.empty())
        need(DressPictures::bodyFile(body->bottomPath, outfit.skin));
}

void RoomModel::loadClothesSet(const ClothesSet& outfit, bool takeSkin, bool waitForImages,
                               std::function<void()> onWorn)
{
    // Raised before whenLoaded takes the number, so this load counts as current and earlier ones
    // don't.
    ++outfitNumber_;
    expression_.clear();
    ClothesSet next = outfit;
    // Must precede the search for missing pictures, because the names of body pictures depend on
    // the skin.
    if (!takeSkin) next.skin = outfit_.skin;
    whenLoaded(waitForImages ? missingFor(next) : std::vector<std::string>(), [=, this] {
        wear(next);
        if (onWorn) onWorn();
    });
}

void RoomModel::loadClothesSetInAvatar(const ClothesSet& outfit)
{
    onlyAvatar_ = true;
    const std::vector<std::string> missing = missingFor(outfit);
    if (missing.empty()) return loadClothesSet(outfit, true, false);

    for (const std::string& picture : missing) gxlib::GXRemoteTextureManager::getInstance()->addUpdatePath(picture);
    // This raises outfitNumber_, so it has to come before the timer below captures the number.
    resetToDefault();
    const auto showWhenThere = [this, outfit, number = outfitNumber_](float) {
        // Showing the outfit raises the number, so the remaining ticks do nothing.
        if (number == outfitNumber_ && missingFor(outfit).empty()) loadClothesSet(outfit, true, false);
    };
    schedule("pictures", showWhenThere, 1, MostWaiting);
}

// Outfits come from other players and newer versions of the game, too. What nobody knows can't be drawn, and nobody
// stands there undressed for it.
void RoomModel::wear(const ClothesSet& outfit)
{
    outfit_ = outfit;
    outfit_.checkNudity();
    // Goes through the given outfit, since changeItem alters the map of outfit_ during the loop.
    for (const auto& [slot, itemId] : outfit.clothesMap()) {
        if (!dress(itemId)) DressingRules::changeItem(outfit_, slot, 0, false);
    }
    // Clothes are added for cover only if something was changed above; an outfit that came through
    // intact is shown as it is.
    if (outfit_.clothesMap() != outfit.clothesMap()) DressingRules::keepCovered(outfit_);
    bodyItem_ = outfit.modelChangeId;
    showOutfit();
}

void RoomModel::loadClothesByOutfitId(int outfitId)
{
    resetToDefault();
    const OutfitBase* outfit = ItemDataManager::getInstance()->getOutfitById(outfitId);
    if (!outfit) return;
    for (const DressItem* part : outfit->parts)
        onModelItemChange(ItemTypeToDressType(part->type), part->id, false, true);
}

void RoomModel::initDefault()
{
    onModelItemChange(DressType::Dress, ClothesSet::defaultDress, false, true);
    onModelItemChange(DressType::Hair, ClothesSet::defaultHair, false, true);
    onModelItemChange(DressType::Makeup, ClothesSet::defaultMakeup, false, true);
}

void RoomModel::clear()
{
    ++outfitNumber_;
    bodyItem_ = 0;
    outfit_.setClothesMap({});
    showOutfit();
}

void RoomModel::resetToDefault()
{
    clear();
    initDefault();
}

void RoomModel::checkNudity()
{
    DressingRules::keepCovered(outfit_);
    showOutfit();
}

// --- undo and redo ---

void RoomModel::saveDressRecord()
{
    // Drops what could be redone: at record 2 of 5, three remain and the new one gets index 3.
    // When empty, resizing would add a blank record.
    if (!records_.empty()) records_.resize(record_ + 1);
    if (records_.size() >= MostRecords) records_.erase(records_.begin());
    records_.push_back(outfit_.itemIds());
    record_ = records_.size() - 1;
}

void RoomModel::clearDressRecord()
{
    records_.clear();
    record_ = 0;
}

void RoomModel::showRecord(std::size_t record)
{
    // Also stops a step back from record 0, where record_ - 1 wraps round to a huge number.
    if (record >= records_.size()) return;
    record_ = record;
    ++outfitNumber_;
    bodyItem_ = 0;
    outfit_.setClothesMap({});
    // The item type is the id without its last four digits: 330004 gives 33. The rules aren't
    // applied again, so the recorded combination returns unchanged.
    for (const int itemId : records_[record]) outfit_.setItem(ItemTypeToDressType(itemId / 10000), itemId);
    showOutfit();
    playItemChangeParticle(0);
}

// --- looks ---

void RoomModel::setLook(int& look, int value)
{
    // Refers to a field of outfit_, so it must be written before the outfit is drawn.
    look = value;
    showOutfit();
}

void RoomModel::setModelDialogueExpression(const std::string& picture)
{
    expression_ = picture;
    showOutfit();
}
