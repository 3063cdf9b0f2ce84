/*
 * Makes the pictures of items: icons, recipe sketches, room backgrounds and clothes as worn,
 * either as new sprites or in place of a layout's placeholder. Many textures come from
 * CustomTextureManager and may still be on their way, so what depends on their size or pixels is
 * done again through whenArrived. Calls by item id only look the item up and pass it on. Names and
 * tags on added nodes let a later call find and replace them.
 */
#include "Classes/common/scene/PBase.h"

#include "Classes/game/util/items/CustomTextureManager.h"
#include "Classes/game/util/items/DressPictures.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/state/GameManager.h"
#include "engine/graphics/ColorShift.h"
#include "engine/graphics/DeferredImage.h"
#include "engine/nodes/Clipping.h"
#include "framework/bridge/QzUtils.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr char RecipeIcon[] = "RecipeIcon";
constexpr char RecipePaper[] = "game/ui/common/button/item/sketch_item_bg.png";
constexpr char RecipeMask[] = "game/ui/common/button/item/sketch_item_mask.png";
constexpr uint8_t RecipeOpacity = 208;
constexpr int FrontZ = 20, BackZ = 10, OnIconZ = 200, PictureRise = 5;

Texture* textureOf(const std::string& file) { return CustomTextureManager::getInstance()->addImage(file); }

QzSprite* pictureOf(const std::string& file) { return QzSprite::createWithTexture(textureOf(file), file); }

// Default hair, dress and makeup look different on every player.
std::string iconFileOf(const ItemBase& item, int variant)
{
    const std::string file = item.getIconFile();
    const PlayerData& player = GameManager::getInstance()->playerData;
    int look = 0;
    if (item.id == ClothesSet::defaultHair)
        look = player.getHair();
    else if (item.id == ClothesSet::defaultDress)
        look = player.getDress();
    else if (item.id == ClothesSet::defaultMakeup)
        look = player.getMakeup();
    else
        return file;
    // A variant other than 0 beats the player's own look, but only for the three default items;
    // the others have returned above. The number goes between name and extension, after an
    // underscore.
    if (variant != 0) look = variant;
    return QzUtils::stringAddInt(file.substr(0, file.rfind('.')) + "_", look, 2) + ".png";
}

// Pictures that are still to come show a placeholder, which turns into them. Tells when that happens, one frame later,
// when everybody who shows the picture knows its size.
class PictureWatch : public Node, private TextureUser {
public:
    bool init(Texture* texture, std::function<void()> onArrived)
    {
        follow(texture);
        onArrived_ = std::move(onArrived);
        return true;
    }

private:
    void onTextureRemade(Size) override
    {
        scheduleOnce(
            "arrived", [this](float) { onArrived_(); }, 0);
    }

    std::function<void()> onArrived_;
};

void whenArrived(QzSprite* picture, std::function<void()> action)
{
    // As a child of the picture the watcher goes when the picture goes, so the action may use the
    // bare pointer to it.
    picture->addChild(engine::create<PictureWatch>(picture->texture(), std::move(action)));
}

// Null as long as the picture hasn't come.
Texture* shiftedTexture(const std::string& file, const ColorShift& shift)
{
    std::string key = file;
    // Fractions are cut off: dress.png with 12.7, 0 and -5.5 gives dress.png_12_0_-5, the same key
    // as with 12.2, 0 and -5.1.
    for (const float part : {shift.hue, shift.saturation, shift.lightness})
        key += "_" + std::to_string(static_cast<int>(part));
    CustomTextureManager* textures = CustomTextureManager::getInstance();
    if (Texture* known = textures->getTextureForKey(key, true)) return known;
    Image* image = engine::create<DeferredImage>(file, true, [shift](Image& decoded) { shift.apply(decoded); });
    return image ? textures->addImage(image, key) : nullptr;
}

// The large picture.
std::string modelFileOf(const ItemBase& item)
{
    if (const auto* card = dynamic_cast<const GreetingCardsItem*>(&item)) return card->modelFile;
    if (isGreetingCardTemplateItem(item.id)) return item.iconFile;
    return ItemDataManager::getItemModelFile(&item);
}

Size boxOf(const Node* placeholder)
{
    // The size as the parent sees it, since the picture becomes a sibling: 200 by 100 at scale 0.5
    // gives 100 by 50.
    const Size size = placeholder->contentSize();
    return {size.width * placeholder->scaleX(), size.height * placeholder->scaleY()};
}

// Never larger than it is drawn.
void fit(Node* picture, Size box)
{
    const Size size = picture->contentSize();
    // A picture of 300 by 200 in a box of 150 by 150 gets 0.5, the smaller of 0.5 and 0.75; one of
    // 60 by 40 stays at 1. An empty picture keeps its scale, which avoids a division by zero.
    if (size.width > 0 && size.height > 0)
        picture->setScale(std::min({box.width / size.width, box.height / size.height, 1.f}));
}

} // namespace

// --- icons ---

QzSprite* PBase::createItemIcon(int itemId, int variant)
{
    return createItemIcon(ItemDataManager::getInstance()->getItemById(itemId), variant);
}

QzSprite* PBase::createItemIcon(const ItemBase* item, int variant)
{
    if (!item) return nullptr;
    // Recipes are put together from several pictures and take no variant, so they leave before
    // iconFileOf.
    if (const auto* recipe = dynamic_cast<const RecipeItem*>(item)) return createRecipeIconSprite(recipe);
    return pictureOf(iconFileOf(*item, variant));
}

QzSprite* PBase::createItemIconByFrameName(const std::string& path) { return pictureOf(path); }

bool PBase::initItemIcon(QzSprite* sprite, int itemId, int variant)
{
    return initItemIcon(sprite, ItemDataManager::getInstance()->getItemById(itemId), variant);
}

bool PBase::initItemIcon(QzSprite* sprite, const ItemBase* item, int variant)
{
    if (!sprite || !item) return false;
    // The sprite may have shown a recipe before; its sketch would otherwise lie over the new icon.
    if (Node* recipe = sprite->childByName(RecipeIcon)) recipe->removeFromParent();
    if (const auto* recipe = dynamic_cast<const RecipeItem*>(item)) {
        initRecipeIconSprite(sprite, recipe);
        return true;
    }
    const std::string file = iconFileOf(*item, variant);
    sprite->init(textureOf(file));
    sprite->setFlippedY(false);
    sprite->setSpriteFileName(file);
    return true;
}

QzSprite* PBase::createRecipeIconSprite(const RecipeItem* recipe)
{
    QzSprite* sprite = QzSprite::create();
    initRecipeIconSprite(sprite, recipe);
    return sprite;
}

// The dress as a sketch, showing through the paper's frame.
void PBase::initRecipeIconSprite(QzSprite* sprite, const RecipeItem* recipe)
{
    // Adds a sketch without looking for an earlier one, so a sprite in use must lose its old one
    // first, as in initItemIcon.
    sprite->loadSpriteTexture(RecipePaper);
    QzSprite* mask = pictureOf(RecipeMask);
    mask->setAnchor(0, 0);
    auto* window = engine::create<ClippingNode>(mask);
    window->setAlphaThreshold(0.1f);
    // Inverted, the mask lets the dress show where the mask is transparent and hides it under the
    // opaque part.
    window->setInverted(true);
    window->setCascadesOpacity(true);
    QzSprite* dress = pictureOf(recipe->getIconFile());
    dress->setAnchor(0.5f, 1);
    dress->setPosition(67.5f, 119.5f);
    dress->setScale(0.8f);
    window->addChild(dress);
    window->setName(RecipeIcon);
    sprite->addChild(window, OnIconZ);
}

// --- backgrounds ---

void PBase::loadRoomBgImage(int backgroundId, QzSprite* sprite)
{
    loadRoomBgImage(ItemDataManager::getInstance()->getRoomBgById(backgroundId), sprite);
}

// Backgrounds are large: the former one leaves the memory at once.
void PBase::loadRoomBgImage(const RoomBgItem* background, QzSprite* sprite)
{
    if (!background || !sprite) return;
    // Holding on to the former texture keeps it alive through the load, so the comparison below
    // never meets a freed pointer. When the same texture comes back, it stays in the cache.
    const Ref<Texture> former = sprite->texture();
    sprite->loadSpriteTexture(background->modelFile);
    if (former && former != sprite->texture()) TextureCache::get().remove(former);
}

// --- clothes as they are worn ---

QzSprite* PBase::createSpriteWithHSLChange(const std::string& file, float hue, float saturation, float lightness)
{
    const ColorShift shift{hue, saturation, lightness};
    if (Texture* texture = shiftedTexture(file, shift)) return QzSprite::createWithTexture(texture, file);
    QzSprite* sprite = pictureOf(file);
    // Until the file is there the sprite shows it unshifted. The shifted texture then goes into
    // the same sprite, so callers can keep their pointer.
    whenArrived(sprite, [sprite, file, shift] {
        if (Texture* texture = shiftedTexture(file, shift)) sprite->init(texture);
    });
    return sprite;
}

QzSprite* PBase::createDressItemModelSprite(int itemId, bool secondPiece, const Looks& looks)
{
    return createDressItemModelSprite(ItemDataManager::getInstance()->getDressById(itemId), secondPiece, looks);
}

QzSprite* PBase::createDressItemModelSprite(const DressItem* item, bool secondPiece, const Looks& looks)
{
    // Unlike createItemIcon, a missing item gives an empty sprite instead of null.
    if (!item) return QzSprite::create();
    ClothesSet figure;
    figure.skin = looks.skin;
    figure.hairType = looks.hair;
    figure.makeupType = looks.makeup;
    figure.dressType = looks.dress;
    const std::string file = DressPictures::pieceFile(*item, secondPiece, figure);
    const auto& [hue, saturation, lightness] = item->hslParams;
    return item->isHSL ? createSpriteWithHSLChange(file, hue, saturation, lightness) : pictureOf(file);
}

// --- pictures in place of a layout's nodes ---

void PBase::loadDressItemImage(int itemId, Node* placeholder, int tag, bool customPicture)
{
    loadDressItemImage(ItemDataManager::getInstance()->getItemById(itemId), placeholder, tag, customPicture);
}

void PBase::loadDressItemImage(const ItemBase* item, Node* placeholder, int tag, bool customPicture)
{
    // Runs before the item is checked, so a null item just clears the place. Unused textures go
    // before new ones are loaded.
    if (Node* former = placeholder->parent()->childByTag(tag)) {
        former->removeFromParent();
        CustomTextureManager::getInstance()->removeUnusedTextures();
    }
    const auto* recipe = dynamic_cast<const RecipeItem*>(item);
    // From here on the recipe's dress is the item; the recipe pointer only tells that the result
    // must look different from the real dress.
    if (recipe) item = recipe->outcomeDress;
    if (!item) return;

    constexpr int AsWorn = 2;
    QzSprite* picture = nullptr;
    const auto* dress = dynamic_cast<const DressItem*>(item);
    if (dress && customPicture && !dress->tipsShadowFile.empty()) {
        picture = pictureOf(dress->tipsShadowFile);
    } else if (dress && dress->showType == AsWorn) {
        // Two pieces need one common scale, so that path places them itself and nothing below
        // applies to it.
        if (dress->modelPathAndPos.size() > 1 && !dress->isSecondPieceOnly())
            return loadSecondDressImage(dress, placeholder, recipe, tag);
        picture = createDressItemModelSprite(dress, dress->isSecondPieceOnly(), {});
    } else if (dress) {
        picture = createItemIcon(dress);
    } else {
        picture = pictureOf(modelFileOf(*item));
    }
    addSiblingSpriteOnNode(picture, placeholder, tag);
    // The box is measured now and kept by value, so a later call doesn't need the placeholder. The
    // first fit uses the size known now, the second the real one.
    const auto fitIn = [picture, box = boxOf(placeholder)] { fit(picture, box); };
    fitIn();
    whenArrived(picture, fitIn);
    if (!recipe) return;
    picture->setGrayEnabled(true, false);
    picture->setOpacity(RecipeOpacity);
}

// Both pieces lie as they do on the figure, and together fill the placeholder.
void PBase::loadSecondDressImage(const DressItem* item, Node* placeholder, bool isRecipe, int tag)
{
    auto* both = engine::create<QzLayer>();
    QzSprite* front = createDressItemModelSprite(item, false, {});
    QzSprite* back = createDressItemModelSprite(item, true, {});
    const Vec2 apart = item->getModelPos(2) - item->getModelPos(1);
    // Works with the middles of the pieces, so both need a centred anchor. A front of 100 by 80, a
    // back of 60 by 40 and apart at (10, 50) cover (-50, -40) to (50, 70): the layer becomes 100
    // by 110, the front lies at (50, 40) and the back at (60, 90).
    const auto place = [both, front, back, apart, box = boxOf(placeholder)] {
        const auto around = [](const QzSprite* piece, Vec2 middle) {
            const Size size = piece->contentSize();
            return Rect({middle.x - size.width / 2, middle.y - size.height / 2}, size);
        };
        const Rect covered = around(front, {}).united(around(back, apart));
        front->setPosition(-covered.origin());
        back->setPosition(apart - covered.origin());
        both->setContentSize(covered.size());
        fit(both, box);
    };
    place();
    both->useAnchor(0.5f, 0.5f);
    both->setPosition(placeholder->position());
    both->addChild(front, FrontZ);
    both->addChild(back, BackZ);
    placeholder->parent()->addChild(both, placeholder->zOrder() + PictureRise, tag);
    // The common rectangle depends on both sizes, so either arrival places both pieces again.
    for (QzSprite* piece : {front, back}) whenArrived(piece, place);
    if (isRecipe) back->setOpacity(RecipeOpacity);
}
