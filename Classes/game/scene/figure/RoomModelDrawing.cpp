/*
 * Draws a dressed figure as layers of sprites and keeps them in step with outfit_. showOutfit
 * compares outfit_ with pieces_, the clothes now on show, takes off what has changed, adds what is
 * new, and then sets the body and the face. A model from createWithTips has no body sprites, but a
 * mask that holds the rear halves of its clothes. Call showOutfit after a change to the outfit;
 * body shape, skin and hidden head are worked out anew each time.
 */
#include "Classes/common/scene/PBase.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/items/CustomTextureManager.h"
#include "Classes/game/util/items/DressPictures.h"
#include "Classes/game/util/items/DressingRules.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/items/ModelConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "engine/animation/Action.h"
#include "engine/core/Lookup.h"
#include "engine/nodes/Clipping.h"
#include "engine/nodes/Particles.h"
#include "framework/nodes/QzSkeletonAnimation.h"
#include "framework/nodes/QzSprite.h"

namespace {

enum ZOrder { BodyOrder = 2000, FaceOrder = 3700, BeamOrder = 5000, SparkleOrder = 6000 };

// A picture of the body, named without its ending, and where its middle lies.
struct BodyPart {
    std::string picture;
    Vec2 position;
};
const BodyPart head{"head/head001", {164.27f, 789.16f}}, upperBody{"top/top001", {168.66f, 581.2f}},
    lowerBody{"bottom/bottom001", {119.6f, 255.66f}};

const DressItem* dress(int itemId) { return ItemDataManager::getInstance()->getDressById(itemId); }

void show(QzSprite* sprite, const std::string& file)
{
    if (sprite->getSpriteFileName() != file) sprite->loadSpriteTexture(file);
}

// The offset turns a box measured in a parent's coordinates into the model's, which matters for
// sprites that hang in the mask.
Rect boxOf(const Node* sprite, Vec2 offset)
{
    const Rect box = sprite->boundingBox();
    return {box.origin() + offset, box.size()};
}

} // namespace

RoomModel::RoomModel() = default;
RoomModel::~RoomModel() = default;

RoomModel* RoomModel::create() { return engine::create<RoomModel>(); }

// The Ref holds the model until initTips has succeeded, so a failure returns null and leaves no
// half-built model behind.
RoomModel* RoomModel::createWithTips(const std::string& maskPicture)
{
    Ref<RoomModel> model = Ref<RoomModel>::adopt(new RoomModel);
    return model->initTips(maskPicture) ? model.handOver() : nullptr;
}

bool RoomModel::init()
{
    if (!initBare()) return false;
    initDefault();
    return true;
}

// The four body sprites have to exist before showOutfit runs, because it takes a missing head as
// the sign of a model without a body.
bool RoomModel::initBare()
{
    if (!initLooks()) return false;
    for (Ref<QzSprite>* part : {&body_.upper, &body_.lower, &body_.head, &body_.face}) {
        *part = QzSprite::create();
        addChild(*part, part == &body_.face ? FaceOrder : BodyOrder);
    }
    showOutfit();
    return true;
}

bool RoomModel::initTips(const std::string& maskPicture)
{
    if (!initLooks()) return false;
    QzSprite* stencil = QzSprite::create(maskPicture);
    if (!stencil) return false;
    auto* mask = engine::create<ClippingNode>(stencil);
    // Inverted, so what hangs in the mask is drawn only outside the opaque parts of the stencil;
    // pixels with an alpha up to one half don't count as opaque.
    mask->setInverted(true);
    mask->setAlphaThreshold(0.5f);
    // The stencil sits on the mask's origin, so moving the mask by half the picture's size lays
    // the picture's corner on the model's. Children of the mask are therefore measured from this
    // point; see addSprite.
    mask->setPosition(stencil->contentSize().width / 2, stencil->contentSize().height / 2);
    addChild(mask, BodyOrder);
    mask_ = mask;
    return true;
}

// Takes over only the player's looks: skin, hair, makeup and dress types. The clothes themselves
// are not read here.
bool RoomModel::initLooks()
{
    if (!QzLayer::init()) return false;
    setContentSize(ModelSize);
    const PlayerData& player = GameManager::getInstance()->playerData;
    outfit_.skin = player.getSkin();
    outfit_.hairType = player.getHair();
    outfit_.makeupType = player.getMakeup();
    outfit_.dressType = player.getDress();
    return true;
}

// --- showing the outfit ---

void RoomModel::showOutfit()
{
    // The test also detaches the sprites, since once the entry is erased there is no way left to
    // reach them from here. A slot that now holds another item is emptied here and filled again
    // below.
    const auto takenOff = std::erase_if(pieces_, [this](auto& entry) {
        auto& [slot, piece] = entry;
        if (outfit_.getItem(slot) == piece.itemId) return false;
        piece.remove();
        return true;
    });
    for (const auto& [slot, itemId] : outfit_.clothesMap()) {
        // Makeup never becomes a piece, as showFace draws it on the face sprite.
        const bool isHidden = slot == DressType::Makeup || (onlyAvatar_ && !isInAvatar(slot));
        if (const DressItem* item = isHidden ? nullptr : dress(itemId)) showPiece(slot, *item);
    }
    if (body_.head) {
        showBody();
        showFace();
    }
    // Comes last, so that textures which the new pieces use as well are in use again by now and
    // stay loaded.
    if (takenOff > 0) releaseTextures();
}

void RoomModel::Piece::remove() const
{
    if (front) front->removeFromParent();
    if (back) back->removeFromParent();
}

void RoomModel::showPiece(DressType slot, const DressItem& item)
{
    const std::string file = DressPictures::pieceFile(item, false, outfit_);
    Piece& piece = pieces_[slot];
    // The file depends on the looks too, so the same item is drawn anew when, for example, a
    // change of skin gives it another picture.
    if (piece.itemId == item.id && piece.file == file) return;
    // For a slot that was empty, the entry has just been made with no sprites, and this does
    // nothing.
    piece.remove();
    piece = {item.id, file, addSprite(item, false), addSprite(item, true)};
    showGray(piece);
}

// Returns null when the item has no picture for this half. Many callers of the pieces therefore
// have to check the rear sprite.
QzSprite* RoomModel::addSprite(const DressItem& item, bool secondPiece)
{
    const auto& [file, position] = item.getModelPathAndPos(secondPiece ? 2 : 1);
    if (file.empty()) return nullptr;
    QzSprite* sprite = PBase::createDressItemModelSprite(
        &item, secondPiece, {outfit_.skin, outfit_.hairType, outfit_.makeupType, outfit_.dressType});
    const bool isMasked = secondPiece && mask_;
    place(sprite, position);
    // place has set a position in the model, but a child of the mask counts from the mask. With
    // the mask at (160, 400), a rear half meant for (170, 500) goes to (10, 100).
    if (isMasked) sprite->setPosition(sprite->position() - mask_->position());
    (isMasked ? mask_ : this)->addChild(sprite, item.getDressZOrder(secondPiece));
    return sprite;
}

void RoomModel::place(QzSprite* sprite, Vec2 position) const
{
    sprite->setFlippedX(flippedX_);
    sprite->setPosition(mirrored(position));
}

// Starts from the plain body and lets what is worn replace the upper or lower part. Later calls of
// shape win: first the clothes, then the makeup, and bodyItem_ last of all.
void RoomModel::showBody()
{
    BodyPart upper = upperBody, lower = lowerBody;
    const auto shape = [&](DressType slot, int itemId) {
        const ModelTemplate* model = ModelConfigHelper::getModelConfig(itemId);
        if (!model) return;
        if (DressingRules::shapesUpperBody(slot)) upper = {model->topPath, {model->topX, model->topY}};
        if (DressingRules::shapesLowerBody(slot)) lower = {model->bottomPath, {model->bottomX, model->bottomY}};
    };
    for (const auto& [slot, piece] : pieces_) shape(slot, piece.itemId);
    shape(DressType::Makeup, shownMakeup());
    // The digits above the last four give the type of an item: 50123 / 10000 is 5.
    shape(ItemTypeToDressType(bodyItem_ / 10000), bodyItem_);

    // Once a part doesn't exist in a skin, those that follow show the first one as well.
    int skin = outfit_.skin;
    const auto showPart = [&](QzSprite* sprite, const BodyPart& part) {
        // A template with an empty path hides the part, which also leaves the skin for the
        // following parts as it was.
        sprite->setVisible(!part.picture.empty());
        if (part.picture.empty()) return;
        if (!Files::get().exists(DressPictures::bodyFile(part.picture, skin))) skin = 1;
        show(sprite, DressPictures::bodyFile(part.picture, skin));
        place(sprite, part.position);
    };
    // The order matters for the skin. If only the head lacks skin 3, upper and lower body keep 3
    // and the head shows 1; if the upper body lacks it, all that follow show 1.
    showPart(body_.upper, upper);
    showPart(body_.lower, lower);
    showPart(body_.head, head);
}

// While a story expression is set, the default makeup stands in, so the expression's face takes
// its position and head setting from there. The same goes for an outfit without makeup.
int RoomModel::shownMakeup() const
{
    const int makeup = outfit_.getItem(DressType::Makeup);
    return expression_.empty() && makeup != 0 ? makeup : ClothesSet::defaultMakeup;
}

void RoomModel::showFace()
{
    const DressItem* makeup = dress(shownMakeup());
    if (!makeup) return;
    ClothesSet looks;
    looks.makeupType = outfit_.makeupType;
    const auto fileFor = [&](int skin) {
        looks.skin = skin;
        return expression_.empty() ? DressPictures::pieceFile(*makeup, false, looks)
                                   : DressPictures::storyFaceFile(expression_, looks);
    };
    const std::string file = fileFor(outfit_.skin);
    show(body_.face, Files::get().exists(file) ? file : fileFor(1));
    place(body_.face, makeup->getModelPos(1));
    // For makeup that brings its own head, the plain one is hidden. This must follow showBody,
    // which makes the head visible again each time.
    body_.head->setVisible(!makeup->isHeadModel);
}

void RoomModel::setFlippedX(bool flipped)
{
    if (flipped == flippedX_) return;
    flippedX_ = flipped;
    // showPiece leaves an unchanged piece alone, so the old ones must go first or they would keep
    // facing the other way. Body and face are placed again by showOutfit anyway.
    for (auto& [slot, piece] : pieces_) piece.remove();
    pieces_.clear();
    showOutfit();
}

// --- grey pieces ---

void RoomModel::setGrays(Grays grays)
{
    grays_ = grays;
    for (const auto& [slot, piece] : pieces_) showGray(piece);
}

// Relies on each piece having come from an item that dress found, so there is no check for null.
// It also takes the grey off again when the item no longer counts as missing, and default items
// are never grey.
void RoomModel::showGray(const Piece& piece) const
{
    const DressItem* item = dress(piece.itemId);
    const bool isMissing = grays_ == Grays::NotOwned        ? item->count == 0
                           : grays_ == Grays::NeverObtained ? !item->isActivated
                                                            : false;
    const bool gray = isMissing && !ItemConfigHelper::isDefaultDressItem(piece.itemId);
    for (QzSprite* sprite : {piece.front.get(), piece.back.get()}) {
        if (sprite) sprite->setGrayEnabled(gray);
    }
}

// --- questions ---

QzSprite* RoomModel::getDressItem(DressType slot) const
{
    const Piece* piece = lookUp(pieces_, slot);
    return piece ? piece->front.get() : nullptr;
}

// The origin of the result is the middle of the hair, not its corner: a box at (100, 600) of 80 by
// 60 comes back as (140, 630) with the same size. Without front hair the result is empty.
Rect RoomModel::getHairSpriteRect() const
{
    const Piece* hair = lookUp(pieces_, DressType::Hair);
    if (!hair || !hair->front) return {};
    Rect box = boxOf(hair->front, {});
    if (hair->back) box = box.united(boxOf(hair->back, mask_ ? mask_->position() : Vec2()));
    return {box.center(), box.size()};
}

// Both boxes are already in world coordinates, so the mask's position need not be added as in
// getHairSpriteRect.
Size RoomModel::getHairContentSizeInWorld() const
{
    const Piece* hair = lookUp(pieces_, DressType::Hair);
    if (!hair || !hair->front) return {};
    const Rect box = hair->front->getContentRectInWorld();
    return (hair->back ? box.united(hair->back->getContentRectInWorld()) : box).size();
}

// --- effects ---

void RoomModel::playItemChangeParticle(int itemId)
{
    if (const DressItem* item = dress(itemId)) {
        if (auto* sparkle = engine::create<Particles>("particles/dressup001.plist")) {
            sparkle->setFollows(true);
            // The action below removes the sparkle after three seconds; it must not remove itself
            // before that.
            sparkle->setRemovesWhenFinished(false);
            sparkle->setPosition(mirrored(item->getModelPos(1)));
            sparkle->runAction(act::sequence({act::delay(3), act::removeSelf()}));
            addChild(sparkle, SparkleOrder);
        }
    }
    // The beam is made once, hidden when its animation ends and shown again for the next change.
    if (!beam_) {
        beam_ = QzSkeletonAnimation::createWithFile("game/skeleton/exChange/exChange");
        if (!beam_) return;
        beam_->setPosition(ModelSize.width / 2, ModelSize.height / 2);
        // Captures the plain pointer, as a Ref kept in the beam's own callback would make the beam
        // hold itself.
        beam_->setOnComplete([beam = beam_.get()](int, int) { beam->setVisible(false); });
        addChild(beam_, BeamOrder);
    }
    beam_->setVisible(true);
    beam_->playAnimation("ckk", false);
}

void RoomModel::releaseTextures() { CustomTextureManager::getInstance()->removeUnusedTextures(); }
