/*
 * Fills the entries of the closet and the bag. The grid reuses an entry for one item after
 * another, so each show has to set every part that depends on the item, and has to undo what the
 * last one left, such as a running countdown. Taps and timers ask for itemId() when they happen.
 */
#include "Classes/game/scene/wardrobe/WardrobeEntries.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/text/TextHelper.h"

// --- the closet ---

bool ClosetRoomDressItem::init(QzLayer* design, ItemTap onTap, ItemTap onGet)
{
    constexpr int GetButton = 10016;
    if (!ItemGridEntry::init(design, std::move(onTap))) return false;
    // The layout marks the button's place with this node; without it the entry can't be made.
    Node* place = face_.find("button_10016");
    if (!place) return false;
    onGet_ = std::move(onGet);
    getButton_ = TextButton::createFromConfig(GetButton);
    getButton_->addByPlaceHolder(place);
    getButton_->setName("get_button");
    getButton_->setScale(place->scaleX());
    getButton_->setTouchSwallowsTouches(true);
    // The id is read at the tap, since the entry will have changed its item many times since init.
    getButton_->setClickCallback([this] { onGet_(itemId()); });
    // The button has touches of its own, so it needs the same check as the entry to stay dead
    // outside the view.
    keepTouchesInView(getButton_);
    return true;
}

void ClosetRoomDressItem::show(const ItemBase& item)
{
    // A cast to a reference throws if the item is no dress, so the closet's grid may be given only
    // ids of dresses.
    const auto& dress = dynamic_cast<const DressItem&>(item);
    PBase::initItemIcon(face_.sprite("closet_entry_icon"), &item);
    face_.write("closet_entry_index", TextHelper::fillIn("500531", {{"<idx>", std::to_string(dress.rankOrder)}}));
    face_.write("closet_entry_name", ItemMarks::shortName(item));
    // The count and the button exclude each other: one piece or more shows the count, none shows
    // the button.
    face_.write("count_label", item.count > 0 ? TextHelper::getItemCountText(item.count) : "");
    getButton_->setVisible(item.count < 1);
    ItemMarks::showStyle(face_.sprite("closet_entry_param1"), dress, 0);
    ItemMarks::showStyle(face_.sprite("closet_entry_param2"), dress, 1);
    ItemMarks::showStars(face_.sprite("closet_entry_star"), item.star);
    face_.show("closet_entry_locked", !item.isActivated);
}

// --- the bag ---

void KnapsackScrollItem::show(const ItemBase& item)
{
    constexpr int NameLength = 7;
    PBase::initItemIcon(face_.sprite("knapsack_entry_icon"), &item);
    face_.write("knapsack_entry_name", TextHelper::subLongString(item.name, NameLength));
    face_.write("knapsack_count_label", "x" + std::to_string(item.count));
    ItemMarks::showStars(face_.sprite("knapsack_entry_star"), item.star);

    showCouponState();
    // The entry may have shown a coupon before, and its timer would otherwise go on under an item
    // that needs none.
    unschedule("CD_SCHEDULE");
    if (isCouponItem(item.id))
        schedule(
            "CD_SCHEDULE", [this](float) { showCouponState(); }, 1);
}

void KnapsackScrollItem::showCouponState()
{
    const CouponItem* coupon = ItemDataManager::getInstance()->getCouponItemById(itemId());
    // What is not a coupon counts as expired, which hides both marks. Past the check for Open
    // below, coupon is therefore not null.
    const int state = coupon ? coupon->getItemOpenState() : CouponItem::Expired;
    face_.show("knapsack_entry_inactivated", state == CouponItem::NotYet);
    face_.show("knapsack_entry_time_bg", state == CouponItem::Open);
    if (state == CouponItem::NotYet) face_.writeOwnText("knapsack_entry_inactivated_label");
    if (state != CouponItem::Open) return;
    face_.writeOwnText("knapsack_entry_time_title");
    face_.write("knapsack_entry_time_label", TextHelper::formatDuring(coupon->getEndCountdown()));
}
