#include "Classes/game/scene/draws/BoxPageItem.h"

#include "Classes/common/lists/LazyRowList.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ItemKinds.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "events/pieces/EventFigure.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

// One of the things that a box may hold.
class CusRandomItem : public LazyRow {
public:
    bool init(QzLayer* pattern, ItemCount content, PBase* scene)
    {
        if (!LazyRow::init(pattern)) return false;
        content_ = content;
        setName("content_" + std::to_string(content.itemId));
        scene_ = scene;
        return true;
    }

private:
    void fillView() override
    {
        const ItemBase* item = ItemDataManager::getInstance()->getItemById(content_.itemId);
        if (!item) return;
        const bool isCollected = !isSpecialItem(item->id);
        PBase::initItemIcon(parts().sprite("item_icon"), item);
        if (auto* name = parts().find<QzLayer>("item_name_label")) UILabelHelper::reloadWrappedLabel(name, item->name);
        if (content_.count > 1) parts().write("item_count_label", std::to_string(content_.count));
        parts().show("item_count_bg", content_.count > 1);
        ItemMarks::showStars(parts().sprite("item_start"), isCollected ? item->star : 0);
        ItemMarks::showEventBadge(parts().sprite("item_event"), item);
        parts().show("item_owned_icon", isCollected && item->count > 0);
        if (!scene_) return;
        onPartTap("row_bg", [this] {
            scene_->showItemDetail(content_.itemId, content_.count, PBase::ItemZ, PBase::PopsInCalmly, RibbonType::None,
                                   ButtonType::Get);
        });
    }

    ItemCount content_;
    PBase* scene_ = nullptr;
};

void initModel(const LayoutPart& view, const BoxItem& box)
{
    Node* place = view.find("outfit_model");
    if (!place) return;
    const bool hasPicture = !box.approach2.empty();
    if (!hasPicture && !place->userObjectAs<RoomModel>()) place->setUserObject(EventFigure::putModel(place));
    auto* model = place->userObjectAs<RoomModel>();
    if (model) model->setVisible(!hasPicture);
    view.show("model_img", hasPicture);
    if (hasPicture) return view.showPicture("model_img", box.approach2);

    const std::vector<ItemCount> chosen = box.getViewItems();
    std::vector<int> pieces;
    for (const ItemCount& piece : chosen.empty() ? box.drops : chosen) pieces.push_back(piece.itemId);
    EventFigure::dress(model, pieces);
}

void initItemListScroll(const LayoutPart& view, const std::string& kind, const BoxItem& box, PBase* scene)
{
    Node* area = view.find(kind + "_item_list_rect");
    auto* pattern = view.find<QzLayer>(kind + "_item_layer");
    if (!area || !pattern) return;
    std::vector<LazyRow*> rows;
    for (const ItemCount& content : box.drops) rows.push_back(engine::create<CusRandomItem>(pattern, content, scene));
    auto* list = engine::create<LazyRowList>(rows, Rect{{}, area->contentSize()});
    list->setTouchSwallowsTouches(false); // a swipe across it turns the page
    area->removeAllChildren();
    area->addChild(list);
}

} // namespace

void showBox(const LayoutPart& view, const BoxItem& box, PBase* opensDetailsOn)
{
    constexpr int ExplainedDrop = 2;
    PBase::initItemIcon(view.sprite("randombox_icon"), &box);
    ItemMarks::showStars(view.sprite("randombox_start_icon"), box.star);
    view.show("explain_img", box.dropType == ExplainedDrop);

    const bool isOutfit = box.outfitId == 1;
    view.show("normal_box_layer", !isOutfit);
    view.show("outfit_box_layer", isOutfit);
    if (isOutfit) initModel(view, box);
    initItemListScroll(view, isOutfit ? "outfit" : "normal", box, opensDetailsOn);
}

// --- a page ---

bool BoxPageItem::init(QzLayer* pattern, int boxId, PBase* opensDetailsOn)
{
    if (!QzLayer::init()) return false;
    pattern_ = pattern;
    boxId_ = boxId;
    opensDetailsOn_ = opensDetailsOn;
    useAnchor(0, 0);
    setContentSize(pattern->contentSize());
    return true;
}

void BoxPageItem::loadContent()
{
    if (!pattern_) return;
    const LayoutPart view = LayoutPart::copy(pattern_.get(), this);
    pattern_ = nullptr;
    view.show("draw_lucky_layer", false);
    const BoxItem* box = ItemDataManager::getInstance()->getBoxItemById(boxId_);
    if (!box) return;
    view.write("randombox_owned_label", TextHelper::translateEntryById("1102") + std::to_string(box->count));
    showBox(view, *box, opensDetailsOn_);
}

// --- how many ---

void BoxCounter::init(Screen& dialog, std::function<void()> onChanged)
{
    dialog_ = &dialog;
    onChanged_ = std::move(onChanged);
    dialog.write("open_detail_label", TextHelper::translateEntryById("600504"));
    dialog.onTap("open_num_add_btn", [this] { set(count_ + 1); })->noClickMoveEffect();
    dialog.onTap("open_num_reduce_btn", [this] { set(count_ - 1); })->noClickMoveEffect();
}

void BoxCounter::reset(int count, int most)
{
    most_ = std::max(most, 0);
    set(count);
}

void BoxCounter::set(int count)
{
    count_ = std::clamp(count, 0, most_);
    dialog_->write("open_num_label", std::to_string(count_));
    onChanged_();
}
