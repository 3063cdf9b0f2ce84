/*
 * Builds a composition out of nodes and renders its crop into the picture that a post's card
 * shows. createShowLayer lays a stage over the room background, and putOnStage fills it with dress
 * items, dressed models and the card frame. showCropOn shifts that layer by the crop's corner and
 * draws it into a texture as large as the placeholder. The drawing can happen twice: at once with
 * what is loaded, and again when missing textures have come. Backgrounds and frame parts share one
 * short list of large pictures that stay cached.
 */
#include "Classes/game/lookbook/post/LookBookComposition.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/CustomTextureManager.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "engine/core/Lookup.h"
#include "engine/nodes/RenderTarget.h"
#include "framework/layouts/QzLayerJson.h"
#include "gxlib/GXModelTextureUpdateManager.h"

namespace {

using Card = LookBookLogGreetingCard;

void place(Node* thing, const LookBookLogNodeInfo& node)
{
    thing->setPosition(node.position);
    thing->setZOrder(node.zOrder);
    thing->setRotation(node.rotation);
    thing->setScale(node.scale);
}

QzLayer* layerOf(Size size, Vec2 position)
{
    auto* layer = create<QzLayer>();
    layer->useAnchor(0, 0);
    layer->setContentSize(size);
    layer->setPosition(position);
    return layer;
}

// Backgrounds and frames are large, and a long list of posts comes by all there are. Only the latest stay loaded.
void noteLargePicture(const std::string& file)
{
    constexpr std::size_t Kept = 5;
    static std::vector<std::string> latest;
    // A file that is noted again moves to the end instead of being listed twice. With a, b, c, d,
    // e in the list, noting a gives b, c, d, e, a, and a new f then drops b.
    std::erase(latest, file);
    latest.push_back(file);
    if (latest.size() <= Kept) return;
    TextureCache::get().remove(latest.front());
    latest.erase(latest.begin());
}

// The template comes from the entry for CardBackground. Without that entry, its item or its layout
// no frame is added at all, whatever other cards there are.
void addCardFrame(const std::map<int, Card>& cards, Node* stage)
{
    const Card* first = lookUp(cards, Card::CardBackground);
    const auto* item = first ? ItemDataManager::getInstance()->getGreetingCardTempById(first->templateId) : nullptr;
    const QzLayerJson* layout = item ? QzLayerJson::create(item->jsonFile) : nullptr;
    if (!layout) return;
    // Both backgrounds go to the stage even if cards has no entry for the second one. The loop
    // below goes by the entries alone and gives each part its own z order.
    for (const int part : {Card::CardBackground, Card::ContentBackground})
        if (QzSprite* sprite = layout->getSubSprite(Card::spriteName(part))) sprite->moveTo(stage);
    for (const auto& [part, card] : cards) {
        QzSprite* sprite = layout->getSubSprite(Card::spriteName(part));
        if (!sprite) continue;
        sprite->moveTo(stage, card.zOrder);
        noteLargePicture(sprite->getSpriteFileName());
    }
}

void takePicture(Node* composition, Sprite* into, Size size)
{
    // Fractions of the size are cut off. If no target can be made, the sprite stays as it was.
    auto* target = create<RenderTarget>(static_cast<int>(size.width), static_cast<int>(size.height));
    if (!target) return;
    target->begin();
    target->drawNode(composition);
    target->end();
    into->init(target->texture());
    // The rendered texture is upside down, so the sprite has to be flipped to show it upright.
    into->setFlippedY(true);
}

} // namespace

// Null when the id is unknown or no sprite can be made from the item; putOnStage then leaves that
// node out.
QzSprite* LookBookComposition::createItem(const LookBookLogNodeInfo& node)
{
    const DressItem* item = ItemDataManager::getInstance()->getDressById(node.id);
    QzSprite* sprite = item ? PBase::createDressItemModelSprite(item, item->modelPathAndPos.size() > 1, {}) : nullptr;
    if (!sprite) return nullptr;
    sprite->setFlippedX(node.flipX);
    place(sprite, node);
    return sprite;
}

RoomModel* LookBookComposition::createModel(const LookBookLogNodeInfo& node, const ClothesSet& outfit)
{
    RoomModel* model = RoomModel::create();
    model->useAnchor(0.5f, 0.5f);
    model->loadClothesSet(outfit, true, true);
    model->setFlippedX(node.flipX);
    place(model, node);
    return model;
}

QzLayer* LookBookComposition::createShowLayer() const
{
    // The position counts only for callers that show the layer itself; showCropOn overwrites it.
    QzLayer* picture = layerOf(PictureSize, {43, 0});
    const RoomBgItem* room = ItemDataManager::getInstance()->getRoomBgById(backgroundId);
    if (QzSprite* background = room ? QzSprite::create(room->modelFile) : nullptr) {
        background->setPosition(PictureSize.width / 2, PictureSize.height / 2);
        picture->addChild(background, 0);
        noteLargePicture(room->modelFile);
    }

    QzLayer* stage = layerOf(StageSize, StagePosition);
    stage->setName("stage");
    picture->addChild(stage, 1);
    putOnStage(stage);
    return picture;
}

// A key that is neither a dress item nor has an outfit in modelOutfits is skipped without a
// message.
void LookBookComposition::putOnStage(Node* stage) const
{
    for (const auto& [key, node] : nodes) {
        if (isDressItem(key)) {
            if (QzSprite* item = createItem(node)) stage->addChild(item);
        } else if (const ClothesSet* outfit = lookUp(modelOutfits, key)) {
            stage->addChild(createModel(node, *outfit));
        }
    }
    addCardFrame(cards, stage);
}

void LookBookComposition::showCropOn(Node* placeholder) const
{
    const Size size = placeholder->contentSize();
    // The layer gets no parent, so this reference and its copy in the callback are what keep it
    // alive until the last drawing.
    const Ref<Node> composition = createShowLayer();
    // With rectX 100 and rectY 50, the layer's point (100, 50) lands on the target's origin, and
    // the target's size cuts off the rest.
    composition->setPosition(-rectX, -rectY);

    auto* picture = create<Sprite>();
    picture->setName("post_picture");
    picture->setAnchor(0, 0);
    // Without this, each further call for the same placeholder would stack another picture on it.
    if (Node* former = placeholder->childByName(picture->name())) former->removeFromParent();
    placeholder->addChild(picture);

    // The models have asked for their pictures already, and answers keep the order of the questions.
    std::vector<std::string> missing;
    for (const auto& [key, node] : nodes)
        if (isDressItem(key)) RoomModel::checkItemMissRes({}, key, missing);
    gxlib::GXModelTextureUpdateManager::getInstance()->updateTextures(missing,
                                                                      [composition, size, picture = Weak(picture)] {
                                                                          if (picture)
                                                                              takePicture(composition, picture, size);
                                                                      });
    // If the callback has already run inside updateTextures, the picture has its texture and isn't
    // drawn twice. Otherwise this shows a first version until the callback draws it anew.
    if (!picture->texture()) takePicture(composition, picture, size);
    CustomTextureManager::getInstance()->removeUnusedTextures();
}
