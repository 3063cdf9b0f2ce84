/*
 * Sends the player's wardrobe requests to the server and books the results in the local data. Each
 * request becomes a Deal that holds the call to send, the answers to refusals and the work to do
 * on success; ask() completes it with the caller's onDone and passes it to makeDeal(). Where this
 * code itself changes PlayerData or ItemDataManager, it does so in a `book` callback;
 * buyBackground() has none and lists its goods instead. The callbacks may run after the caller has
 * returned, so they hold copies of what they need.
 */
#include "Classes/game/util/wardrobe/WardrobeDeals.h"

#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/GameErrorCode.h"
#include "Classes/common/dialogs/CommonGameDialog.h"
#include "Classes/common/dialogs/PopupDialog.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemIds.h"
#include "Classes/game/util/net/Deal.h"
#include "Classes/game/util/net/NetworkDataHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/data/Json.h"

namespace {

// None of these has rewards to show.
void ask(Deal deal, std::function<void()> onDone)
{
    // Both fields are set here for every deal, so callers of ask() needn't fill them; a value
    // given there would be overwritten.
    deal.show = Deal::Show::ByScreen;
    deal.onShown = std::move(onDone);
    makeDeal(std::move(deal));
}

// The callers check the result for null and then leave the booking out.
CustomOutfitBase* boxAt(int index) { return ItemDataManager::getInstance()->getCustomOutfitByIndex(index); }

} // namespace

void buyBackground(const RoomBgItem& background, std::function<void()> onDone)
{
    constexpr int TooPoor = 8, SpentOnBackgrounds = 4;
    constexpr int AbovePanel = 9001; // the rooms offer a background above their dialogs
    const int id = background.id, currency = background.currency;
    // Shows a tip only for TooPoor and with a scene on stage, and returns whether it did. The
    // currency is copied, since `background` is only a reference.
    const auto tellShortage = [currency](int code, const Json*) {
        PBase* scene = PBase::getInstance();
        if (code != TooPoor || !scene) return false;
        scene->showTextTipByErrorCode(TextHelper::getItemNotEnoughFeedback(currency), GameErrorCode::BuyItem, code);
        return true;
    };
    // The scene is asked for anew, as it may have changed or gone since the purchase began.
    const auto announce = [id](const Receipt&) {
        if (PBase* scene = PBase::getInstance()) scene->tell("1113");
        AppsflyerHelper::trackEvent("buybg", {{"bgid", id}});
    };
    // Only gold and diamonds get a destination; a background priced in another item goes without
    // one.
    const bool isMoney = currency == ItemId::Gold || currency == ItemId::Diamonds;
    ask({.send = [id](ReplyCallback reply) { NetworkDataHelper::buyBgReq(id, reply); },
         .error = GameErrorCode::BuyItem,
         .price = {{currency, background.price}},
         .onRefused = tellShortage,
         .goods = {{id, 1}},
         .destination = isMoney ? std::optional(SpentOnBackgrounds) : std::nullopt,
         .extra = id,
         .report = announce,
         .zOrder = AbovePanel},
        std::move(onDone));
}

void saveUserImage(const ClothesSet& outfit, int backgroundId, std::function<void()> onDone)
{
    // Takes any refusal code. Without a scene or a popup it returns false, as nothing was shown.
    const auto tellFailure = [](int, const Json*) {
        constexpr int NotSaved = 1002;
        PBase* scene = PBase::getInstance();
        PopupDialog* popup = scene ? CommonGameDialog::createCommonTipsDialog(NotSaved, scene) : nullptr;
        if (!popup) return false;
        popup->show(scene);
        popup->setClickOutsideCloseByTipModalDialog(true);
        return true;
    };
    // Captures by value, so `outfit` is a copy that outlives the caller's. The local look and
    // background change when this runs, not when the request is sent.
    const auto book = [=](const Json&, Receipt&) {
        PlayerData& player = GameManager::getInstance()->playerData;
        player.setClothesSet(outfit);
        player.imageBgId = backgroundId;
        AppsflyerHelper::trackEvent("saveimage");
        BrightmereHelper::trackSingleEvent("dressDetail", {"4", "", outfit.print()});
    };
    ask({.send = [=](ReplyCallback reply) { NetworkDataHelper::setUserImage(outfit, backgroundId, reply); },
         .onRefused = tellFailure,
         .book = book},
        std::move(onDone));
}

void saveGreeting(const std::string& greeting, std::function<void()> onDone)
{
    constexpr GameErrorCode SavingGreeting{251};
    // The greeting is copied, and the local one stays as it was until this runs.
    const auto book = [greeting](const Json&, Receipt&) {
        GameManager::getInstance()->playerData.greeting = greeting;
        AppsflyerHelper::trackEvent("savegreeting");
    };
    ask({.send = [greeting](ReplyCallback reply) { NetworkDataHelper::setGreetingReq(greeting, reply); },
         .error = SavingGreeting,
         .refusals = {{1, "1604"}},
         .book = book},
        std::move(onDone));
}

// --- boxes ---

int OutfitBoxes::count() { return static_cast<int>(ItemDataManager::getInstance()->customOutfitMap.size()); }

std::string OutfitBoxes::defaultName(int box)
{
    // Indexes start at 0 and names at 1: box 8 ends in " 09" and box 9 in " 10". The added zero
    // keeps all numbers up to the tenth box at two digits.
    return TextHelper::translateEntryById("600034") + (box < 9 ? " 0" : " ") + std::to_string(box + 1);
}

void OutfitBoxes::buyNext(std::function<void()> onDone)
{
    // Indexes start at 0, so the count is the index of the next box: with 3 boxes it is 3. It is
    // read once, so that the request and the booking name the same box whatever happens to the map
    // meanwhile.
    const int box = count();
    const auto book = [box](const Json&, Receipt&) {
        ItemDataManager::getInstance()->addCustomOutfit(box, defaultName(box), {});
    };
    ask({.send = [box](ReplyCallback reply) { NetworkDataHelper::addCustomOutfitBox(box, Price, reply); },
         .error = GameErrorCode::AddOutfitBox,
         .price = {{ItemId::Diamonds, Price}},
         .refusals = {{1, "600014"}, {2, "600014"}, {5, "600040"}},
         .costsKey = "diamond",
         .book = book},
        std::move(onDone));
}

void OutfitBoxes::fill(int box, const std::vector<int>& itemIds, std::function<void()> onDone)
{
    const auto book = [=](const Json&, Receipt&) {
        // The box is looked up when the booking is done, since a pointer kept from the time of the
        // request could be stale by then.
        if (CustomOutfitBase* record = boxAt(box)) record->setCustomOutfitItems(itemIds);
    };
    ask({.send = [=](ReplyCallback reply) { NetworkDataHelper::saveCustomOutfit(box, itemIds, reply); },
         .error = GameErrorCode::SaveOutfit,
         .refusals = {{3, "600037"}},
         .book = book},
        std::move(onDone));
}

void OutfitBoxes::rename(int box, const std::string& name, std::function<void()> onDone)
{
    const auto book = [=](const Json&, Receipt&) {
        if (CustomOutfitBase* record = boxAt(box)) record->name = name;
    };
    ask({.send = [=](ReplyCallback reply) { NetworkDataHelper::updataCustomOutfitName(box, name, reply); },
         .error = GameErrorCode::RenameOutfit,
         .refusals = {{2, "600042"}, {3, "600038"}},
         .book = book},
        std::move(onDone));
}
