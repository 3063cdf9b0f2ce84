/*
 * Shows the picture of one item in a box that takes the place of a layout node. Each show empties
 * the box first, then draws at once if the files are there, or asks for the missing ones and draws
 * when they have come. The stored item id ties these steps together: a late answer is drawn only
 * if that id is still the wanted one. Hair takes its own way, over a head.
 */
#include "Classes/common/widgets/ItemPicture.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "engine/data/Files.h"
#include "framework/nodes/QzSprite.h"
#include "gxlib/GXModelTextureUpdateManager.h"

namespace {

constexpr char Head[] = "game/ui/system/tips/tips_hairmodel.png";
constexpr int PictureTag = 2000;
constexpr float LargestZoom = 1.4f; // small things may be shown larger than they are drawn

// Items that aren't clothes give None and so are drawn the ordinary way.
DressType slotOf(const ItemBase& item)
{
    return isDressItem(item.id) ? ItemTypeToDressType(item.type) : DressType::None;
}

std::vector<std::string> missingPictures(const ItemBase& item)
{
    std::vector<std::string> missing;
    // Makeup is judged by its icon file alone, and the default makeup is not reported as missing.
    // For the rest RoomModel fills the list.
    if (slotOf(item) != DressType::Makeup)
        RoomModel::checkItemMissRes(ClothesSet(), item.id, missing);
    else if (item.id != ClothesSet::defaultMakeup && !Files::get().exists(item.getIconFile()))
        missing.push_back(item.getIconFile());
    return missing;
}

} // namespace

ItemPicture* ItemPicture::on(Node* placeholder)
{
    // The placeholder keeps its picture as user object, so later calls find the same one instead
    // of stacking a second.
    if (auto* picture = placeholder->userObjectAs<ItemPicture>()) return picture;
    const Rect box = placeholder->boundingBox();
    auto* picture = engine::create<ItemPicture>(box.size());
    picture->setPosition(box.center());
    placeholder->setVisible(false);
    placeholder->setUserObject(picture);
    placeholder->parent()->addChild(picture, placeholder->zOrder());
    return picture;
}

bool ItemPicture::init(Size box)
{
    setName("item_picture");
    setContentSize(box);
    useAnchor(0.5f, 0.5f);
    setCascadesOpacity(true);
    return true;
}

void ItemPicture::clear()
{
    itemId_ = 0;
    removeAllChildren();
}

void ItemPicture::show(int itemId) { show(ItemDataManager::getInstance()->getItemById(itemId)); }

void ItemPicture::show(const ItemBase* item)
{
    clear();
    if (!item) return;
    itemId_ = item->id;
    const std::vector<std::string> missing = missingPictures(*item);
    if (missing.empty()) return drawItem(*item);
    // The callback holds a reference to this picture, so it outlives the wait, and looks the item
    // up again by id rather than keep the pointer.
    gxlib::GXModelTextureUpdateManager::getInstance()->updateTextures(
        missing, [self = Ref<ItemPicture>(this), id = item->id] {
            const ItemBase* fetched = ItemDataManager::getInstance()->getItemById(id);
            // After show(5), show(7), show(5) two answers for 5 may come: the first draws, the
            // second finds children and stops.
            if (fetched && self->itemId_ == id && self->children().empty()) self->drawItem(*fetched);
        });
}

void ItemPicture::showFile(const std::string& file)
{
    // This also sets the id to 0, so that a fetch still under way doesn't draw over the file's
    // picture.
    clear();
    QzSprite* picture = QzSprite::create(file);
    if (!picture) return;
    const Size box = contentSize(), size = picture->contentSize();
    // In a box of 200 x 200, a picture of 100 x 50 could grow twice but stops at 1.4; one of 400 x
    // 100 shrinks to 0.5.
    picture->setScale(std::min({box.width / size.width, box.height / size.height, LargestZoom}));
    picture->setPosition(box.width / 2, box.height / 2);
    addChild(picture);
}

void ItemPicture::drawItem(const ItemBase& item)
{
    if (slotOf(item) == DressType::Hair) return drawHair(item.id);
    auto* lens = engine::create<QzLayer>();
    lens->setContentSize({});
    lens->setPosition(contentSize().width / 2, contentSize().height / 2);
    lens->setScale(LargestZoom);
    lens->setCascadesOpacity(true);
    addChild(lens);
    auto* place = engine::create<Node>();
    // The lens enlarges by 1.4 and its content is smaller by the same factor, so both cancel out:
    // a box 140 wide gives a place 100 wide that covers 140 again.
    place->setContentSize(contentSize() * (1 / LargestZoom));
    place->setAnchor(0.5f, 0.5f);
    lens->addChild(place);
    PBase::loadDressItemImage(&item, place, PictureTag);
}

void ItemPicture::drawHair(int itemId)
{
    RoomModel* model = RoomModel::createWithTips(Head);
    QzSprite* head = QzSprite::create(Head);
    if (!model || !head) return;
    model->onModelItemChange(DressType::Hair, itemId, false, false);
    if (!model->isItemOnModel(DressType::Hair)) return;

    const Rect hair = model->getHairSpriteRect();
    const Size box = contentSize();
    const float scale = std::min({box.width / hair.width, box.height / hair.height, 1.f});
    const Vec2 corner = Vec2{box.width / 2, box.height / 2} - hair.origin() * scale;
    // Head and model share scale and corner, otherwise the hair would slip off the head.
    for (Node* part : std::initializer_list<Node*>{head, model}) {
        part->useAnchor(0, 0);
        part->setScale(scale);
        part->setPosition(corner);
        addChild(part);
    }
}
