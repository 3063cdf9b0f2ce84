/*
 * Keeps the things on the editor's stage in one list that runs from back to front, and makes the
 * z-orders of their nodes follow it. load() fills the list from a composition and saveTo() writes
 * it back; between them, things are added, removed, lined up and swapped. After a change of the
 * list updateItemZOrders() numbers the nodes anew, while put() numbers just the one it appends.
 * propIds_ runs beside the list and has to change with it, since the limit for props is checked
 * against it.
 */
#include "Classes/game/lookbook/editor/EditStage.h"

#include "Classes/game/util/items/ItemDataManager.h"
#include "engine/core/Lookup.h"
#include "framework/layouts/QzLayerJson.h"

#include <algorithm>

namespace {

using Card = LookBookLogGreetingCard;

constexpr float BesideFirstModel = 200;

template <class Kind>
bool isA(const EditItem* item)
{
    return dynamic_cast<const Kind*>(item);
}

// How far apart so many stand side by side.
float stepBetween(std::size_t models)
{
    constexpr float Shoulders = 240;
    return std::min(Shoulders, LookBookComposition::PictureSize.width / static_cast<float>(models));
}

// The player's first one and her partner's stand in the middle.
void lineUp(std::vector<EditModel*> models, float middle)
{
    // models() gives hers from the first one down, then the partner's. Turning only her part round
    // makes 3, 2, 1, 4, 5 out of 1, 2, 3 and 4, 5, so that her first and the partner's first meet
    // in the middle.
    std::reverse(models.begin(), std::ranges::partition_point(models, &EditModel::isOwn));
    const float step = stepBetween(models.size());
    for (float x = middle - step * static_cast<float>(models.size() - 1) / 2; EditModel * model : models) {
        model->node()->setX(x);
        x += step;
    }
}

} // namespace

template <class Kind>
std::vector<Kind*> EditStage::all() const
{
    std::vector<Kind*> found;
    for (const Ref<EditItem>& item : items_)
        if (auto* one = dynamic_cast<Kind*>(item.get())) found.push_back(one);
    return found;
}

void EditStage::init(Node* layer)
{
    layer_ = layer;
    modelPlace_ = layer->childByName("model")->position();
}

void EditStage::load(const LookBookComposition& composition)
{
    removeIf([](const EditItem*) { return true; });
    for (const auto& [id, placement] : composition.nodes) {
        if (isDressItem(id))
            addItem(placement);
        else if (const ClothesSet* outfit = lookUp(composition.modelOutfits, id))
            put(create<EditModel>(placement, *outfit));
    }
    if (!composition.cards.empty()) addCardPieces(composition.cards.begin()->second.templateId);

    // Things were appended in the order of reading, so the stored orders are put back here. A
    // piece for which the post holds no entry falls back to its template's order.
    std::ranges::stable_sort(items_, {}, [&](const Ref<EditItem>& item) {
        const auto* piece = dynamic_cast<const EditGreetingCard*>(item.get());
        if (!piece) return composition.nodes.at(item->getItemId()).zOrder;
        const Card* stored = lookUp(composition.cards, piece->part);
        return stored ? stored->zOrder : piece->templateOrder;
    });
    updateItemZOrders();
}

// Entries of things that are no longer on the stage are not cleared here, so it matters what the
// composition holds beforehand.
void EditStage::saveTo(LookBookComposition& composition) const
{
    for (const Ref<EditItem>& item : items_) {
        if (const auto* piece = dynamic_cast<const EditGreetingCard*>(item.get()))
            composition.cards[piece->part] = {piece->getItemId(), piece->part, piece->node()->zOrder()};
        else
            composition.nodes[item->getItemId()] = item->placement();
    }
    for (const EditModel* model : models()) composition.modelOutfits[model->getItemId()] = model->outfit();
}

// --- what is there ---

EditItem* EditStage::find(int id) const
{
    const auto found = std::ranges::find(items_, id, [](const Ref<EditItem>& item) { return item->getItemId(); });
    return found == items_.end() ? nullptr : found->get();
}

std::vector<EditModel*> EditStage::models() const
{
    std::vector<EditModel*> models = all<EditModel>();
    // Negating her keys turns them round and puts them before the partner's: if the first model
    // were 100, then 100, 99 and 101 would sort as -100, -99 and 101.
    std::ranges::sort(models, {},
                      [](const EditModel* model) { return model->isOwn() ? -model->getItemId() : model->getItemId(); });
    return models;
}

EditOpeItem* EditStage::effect() const
{
    const std::vector<EditOpeItem*> things = all<EditOpeItem>();
    const auto found = std::ranges::find_if(things, &EditOpeItem::isEffect);
    return found == things.end() ? nullptr : *found;
}

int EditStage::cardTemplateId() const
{
    const std::vector<EditGreetingCard*> pieces = all<EditGreetingCard>();
    return pieces.empty() ? 0 : pieces.front()->getItemId();
}

// --- changing it ---

void EditStage::put(EditItem* item)
{
    items_.emplace_back(item);
    // The new one is drawn above the others, whose orders end at one less than the new size.
    item->node()->moveTo(layer_, static_cast<int>(items_.size()));
}

EditModel* EditStage::addModel(int key, const ClothesSet& outfit)
{
    // Her second model begins on the right of the place and her third on the left. The first, and
    // a partner's, whose slot is negative, begin in the middle.
    const int slot = LookBookComposition::FirstModel - key;
    const float aside = slot == 1 ? BesideFirstModel : slot == 2 ? -BesideFirstModel : 0;
    auto* model = create<EditModel>(LookBookLogNodeInfo{.id = key, .position = modelPlace_ + Vec2{aside, 0}}, outfit);
    const auto lastModel = std::find_if(items_.rbegin(), items_.rend(), isA<EditModel>);
    // The base of a reverse iterator is the place after what it found: in card, model, prop the
    // new one comes between model and prop. Without a model it is the start of the list.
    items_.insert(lastModel.base(), model);
    layer_->addChild(model->node());
    updateItemZOrders();
    return model;
}

EditOpeItem* EditStage::addItem(const LookBookLogNodeInfo& placement)
{
    auto* item = create<EditOpeItem>(placement);
    if (!item || (!item->isEffect() && std::ssize(propIds_) >= MostProps)) return nullptr;
    if (item->isEffect())
        remove(effect());
    else
        propIds_.push_back(placement.id);
    put(item);
    return item;
}

void EditStage::remove(EditItem* item)
{
    removeIf([item](const EditItem* one) { return one == item; });
}

void EditStage::removeIf(const std::function<bool(const EditItem*)>& goes)
{
    std::erase_if(items_, [&](const Ref<EditItem>& item) {
        if (!goes(item)) return false;
        // Frees the slot of a prop, or addItem() would go on counting it.
        std::erase(propIds_, item->getItemId());
        item->node()->removeFromParent();
        return true;
    });
    updateItemZOrders();
}

void EditStage::reset()
{
    // A copy, since remove() takes ids out of propIds_ during the loop.
    for (const int id : std::vector(propIds_)) remove(find(id));
    ObjectList<EditItem> order;
    for (EditModel* model : models()) {
        model->setItemScale(100);
        model->node()->setRotation(0);
        model->node()->setY(modelPlace_.y);
        order.emplace_back(model);
    }
    lineUp(models(), modelPlace_.x);
    std::ranges::remove_copy_if(items_, std::back_inserter(order), isA<EditModel>);
    items_ = std::move(order);
    wrapInCardFrame();
}

void EditStage::stepAside()
{
    const std::vector<EditModel*> all = models();
    const auto firstPartner = std::ranges::partition_point(all, &EditModel::isOwn);
    const auto isInHerWay = [&](const EditModel* own) {
        return std::any_of(firstPartner, all.end(), [&](const EditModel* partner) {
            // Only pairs of hers and a partner's count. With a step of 240, models at 300 and 500
            // are too near, and one such pair moves them all.
            return std::abs(partner->node()->x() - own->node()->x()) < stepBetween(all.size());
        });
    };
    if (std::any_of(all.begin(), firstPartner, isInHerWay)) lineUp(all, modelPlace_.x);
}

// --- the card frame ---

void EditStage::setCardTemplate(int templateId)
{
    removeIf(isA<EditGreetingCard>);
    addCardPieces(templateId);
    wrapInCardFrame();
}

void EditStage::addCardPieces(int templateId)
{
    const GreetingCardTemplateItem* card = ItemDataManager::getInstance()->getGreetingCardTempById(templateId);
    const QzLayerJson* layout = card ? QzLayerJson::create(card->jsonFile) : nullptr;
    const Node* models = layout ? layout->getSubNode("event_model") : nullptr;
    if (!models) return;
    std::vector<int> parts{Card::CardBackground, Card::ContentBackground};
    for (int sticker = 1; sticker <= card->sticker; ++sticker) parts.push_back(sticker);
    for (const int part : parts)
        if (auto* piece =
                create<EditGreetingCard>(layout->getSubSprite(Card::spriteName(part)), templateId, part, *models))
            put(piece);
}

// The pieces take their template's order, and all else keeps its own between them.
void EditStage::wrapInCardFrame()
{
    // Pieces behind the models sort as -1, all else as 0 and pieces in front as 1. The rest have
    // equal keys, so the stable sort keeps their order, and the part number settles ties between
    // pieces.
    std::ranges::stable_sort(items_, {}, [](const Ref<EditItem>& item) {
        const auto* piece = dynamic_cast<const EditGreetingCard*>(item.get());
        return piece ? std::tuple(piece->isInFront ? 1 : -1, piece->templateOrder, piece->part) : std::tuple(0, 0, 0);
    });
    updateItemZOrders();
}

// --- the order of drawing ---

void EditStage::swapWithNeighbour(const EditItem* item, int step)
{
    const auto place = std::ranges::find(items_, item, [](const Ref<EditItem>& one) { return one.get(); });
    // The ends are ruled out first, so that place[step] lies within the list.
    if (place == items_.end() || (step > 0 ? isHighest(item) : isLowest(item))) return;
    const auto* piece = dynamic_cast<const EditGreetingCard*>(place[step].get());
    // Stickers may be passed, but not the content background on the way up or the card background
    // on the way down.
    if (piece && piece->part == (step > 0 ? Card::ContentBackground : Card::CardBackground)) return;
    std::iter_swap(place, place + step);
    updateItemZOrders();
}

void EditStage::updateItemZOrders()
{
    for (int order = 1; const Ref<EditItem>& item : items_) item->node()->setZOrder(order++);
}
