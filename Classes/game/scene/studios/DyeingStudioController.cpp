/*
 * Fills the dyeing bench for one undyed piece and keeps three ids in step: that piece, the target
 * colour, and the source that is dyed into it. Choosing a piece rebuilds the swatches and makes
 * the first one the target. A tap picks a matching source first and then sets the target, which
 * redraws picture, attributes and counts. When possessions change, the counts are redrawn before
 * the target is checked, because that check reads the visibility they have just set. A target
 * other than 0 has a swatch in the list.
 */
#include "Classes/game/scene/studios/DyeingStudioController.h"

#include "Classes/common/lists/Scrolling.h"
#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ColorBlockNode.h"
#include "Classes/game/scene/studios/StudioParts.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/studios/DyeingConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "config/StudioRules.h"
#include "config/tables/Studios.h"
#include "engine/animation/Action.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

using namespace studios;

namespace {

// Each pair is in the order of NeedStyles: lacking first, then enough.
constexpr NeedStyles SourceStyles{853, 253}, MaterialStyles{203, 253}, GuideStyles{1051, 1054};
constexpr int Attributes = 5, MaterialRows = 2, Blinking = 101;

} // namespace

void DyeingStudioController::setViewByGoodsId(int dressId)
{
    // The undyed piece is the source to begin with, which suits the first target unless the undyed
    // colour is the only one.
    dressId_ = sourceId_ = dressId;
    targetId_ = 0;
    setColorBlockView();
    for (const char* name : {"outcome_layer", "recipe_layer"}) screen_.need<Node>(name)->setVisible(!swatches_.empty());
    if (!swatches_.empty()) setTarget(swatches_.front()->goodsId);
}

// --- the colours ---

// The highest id first, and the undyed colour last.
void DyeingStudioController::setColorBlockView()
{
    // The list is emptied before the nodes go, so it never holds pointers to removed swatches.
    for (ColorBlockNode* swatch : std::exchange(swatches_, {})) swatch->removeFromParent();
    auto colors = DyeingConfigHelper::getDyeing_Id_Color_CountByGoodsId(dressId_);
    std::erase_if(colors, [](const auto& color) { return !DyeingConfigHelper::isOffered(color.itemId); });
    // Cut before the order is reversed, so what falls away is the end of the helper's list: with a
    // limit of 3, colours a, b, c, d are shown as c, b, a. The layout needs a slot for each colour
    // up to the limit.
    colors.resize(std::min<std::size_t>(colors.size(), studio_rules::MostColors));
    std::ranges::reverse(colors);
    for (const Struct_Dyeing_Id_Color_Count& color : colors) {
        Node* slot = screen_.need<Node>("select_color_layer00" + std::to_string(swatches_.size() + 1));
        ColorBlockNode* swatch = ColorBlockNode::createFromText(color.color, slot->contentSize());
        swatch->index = static_cast<int>(swatches_.size());
        swatch->goodsId = color.itemId;
        swatch->setName("swatch_" + std::to_string(color.itemId));
        swatch->useAnchor(0, 0);
        swatch->setCustomizeTouchRect({{}, slot->contentSize()}, true);
        // The id is captured by value, since the loop's colour is gone by the time of a tap.
        onCellTap(swatch, [this, id = color.itemId] { chooseColor(id); });
        slot->addChild(swatch);
        swatches_.push_back(swatch);
    }
}

ColorBlockNode* DyeingStudioController::getColorBlockNodeByGoodsId(int goodsId) const
{
    const auto swatch = std::ranges::find(swatches_, goodsId, &ColorBlockNode::goodsId);
    return swatch == swatches_.end() ? nullptr : *swatch;
}

void DyeingStudioController::chooseColor(int goodsId)
{
    const ColorBlockNode* swatch = getColorBlockNodeByGoodsId(goodsId);
    // The undyed swatch is hidden while there is nothing to dye back, so it must not be chosen
    // then. A tap on the present target would only reset a source that was picked by setSource().
    if (!swatch || !swatch->isVisible() || goodsId == targetId_) return;
    Screen::playButtonEffect();
    // Dyeing starts from the undyed piece, and dyeing back from the dyed colour she has most of.
    // It must be set before setTarget(), which draws the source's icon and count.
    sourceId_ = goodsId == dressId_ ? mostOwnedColor() : dressId_;
    setTarget(goodsId);
}

// Other than the undyed one. Of equals the highest id.
int DyeingStudioController::mostOwnedColor() const
{
    // Pairs compare by count and then by id: {2, 12} beats {2, 11}, and {3, 11} beats both. The
    // count of -1 loses even to a colour of which she has none, so dressId_ is left only when
    // there is no other swatch.
    std::pair<int, int> most{-1, dressId_};
    for (const ColorBlockNode* swatch : swatches_)
        if (swatch->goodsId != dressId_) most = std::max(most, {owned(swatch->goodsId), swatch->goodsId});
    return most.second;
}

void DyeingStudioController::setSource(int itemId)
{
    sourceId_ = itemId;
    showCounts();
}

void DyeingStudioController::refreshCounts()
{
    if (targetId_ == 0) return;
    showCounts();
    // showCounts() has just decided whether the undyed swatch is visible. The pointer needs no
    // test, because a target comes from the swatches and so has one.
    if (targetId_ == dressId_ && !getColorBlockNodeByGoodsId(dressId_)->isVisible()) {
        sourceId_ = dressId_;
        setTarget(swatches_.front()->goodsId);
    }
}

// --- the target ---

void DyeingStudioController::setTarget(int goodsId)
{
    // Set first, as the attributes and counts below are read for targetId_.
    targetId_ = goodsId;
    for (ColorBlockNode* swatch : swatches_) swatch->setSelectedView(swatch->goodsId == goodsId);
    showOutcome(screen_.need<Node>("outcome_layer"), goodsId, "name_label");
    setAttributeView();
    showCounts();
}

// Arrows compare it with the undyed piece; what that one doesn't have at all blinks.
void DyeingStudioController::setAttributeView()
{
    const auto baseline = ItemConfigHelper::getDressItemAttributes(dressId_);
    const auto attributes = ItemConfigHelper::getDressItemAttributes(targetId_);
    // Moves on by one per row; rows left over after the last attribute are hidden, and attributes
    // beyond the fifth aren't shown.
    auto next = attributes.begin();
    for (int row = 1; row <= Attributes; ++row) {
        const std::string number = std::to_string(row);
        screen_.need<Node>("status_layer" + number)->setVisible(next != attributes.end());
        if (next == attributes.end()) continue;
        const DressAttribute_Type_Icon_Rank& attribute = next++->second;
        auto *icon = screen_.need<QzSprite>("status_param" + number),
             *arrow = screen_.need<QzSprite>("status_change" + number);
        // The icon may still blink for the former target and be in a hidden phase, so it is
        // stopped and then shown again.
        icon->stopActionsByTag(Blinking);
        icon->setVisible(true);
        icon->loadSpriteTexture(attribute.icon);
        screen_.need<QzSprite>("status_rank" + number)
            ->loadSpriteTexture("game/ui/common/icon/item_star/item_star_" + std::to_string(attribute.rank) + ".png");

        const auto former = baseline.find(attribute.type);
        // Rank 4 against a former 3 gives 1 and the upward arrow, 2 against 3 gives -1 and the
        // downward one. An attribute that is new has nothing to compare with, gets 0 and thus no
        // arrow, and blinks instead.
        const int change = former == baseline.end() ? 0 : attribute.rank - former->second.rank;
        arrow->setVisible(change != 0);
        arrow->loadSpriteTexture(change < 0 ? "game/ui/system/dyeStudio/down.png" : "game/ui/system/dyeStudio/up.png");
        // Without any baseline every icon would count as new, so none blinks. The tag lets the
        // next target stop the blinking.
        if (former == baseline.end() && !baseline.empty()) icon->runAction(act::blink(2, 4))->setTag(Blinking);
    }
}

void DyeingStudioController::showCounts()
{
    // The total over all colours tells whether a dyed piece exists: with 2 undyed, a total of 3
    // means one is dyed and can be dyed back, while a total of 2 hides the undyed swatch.
    const int inAllColors = DyeingConfigHelper::getDyeingItemGroupCountByGoodsId(dressId_);
    for (ColorBlockNode* swatch : swatches_) swatch->setCountView(owned(swatch->goodsId));
    // Without another colour there is nothing to dye back.
    if (ColorBlockNode* undyed = getColorBlockNodeByGoodsId(dressId_))
        undyed->setVisible(owned(dressId_) < inAllColors);
    screen_.need<Node>("unavailable")->setVisible(inAllColors < 1);
    screen_.need<Node>("original_choose_btn")->setVisible(inAllColors > 0);
    screen_.write("owned_label", TextHelper::getItemCountText(owned(targetId_)));

    PBase::initItemIcon(screen_.need<QzSprite>("original_image"), sourceId_);
    // One source piece is used up at a time, so the need is 1.
    showNeed(screen_.need<QzLayer>("count_count001"), owned(sourceId_), 1, SourceStyles);
    showMaterials(targetId_, false);
}

// Row 0 writes "count_count002" but "material_image001", because "count_count001" belongs to the
// source. The label's parent is hidden for rows without a material.
void DyeingStudioController::showMaterials(int goodsId, bool withSamples)
{
    const std::vector<ItemCount> materials = studio_rules::materialsOf(DyeingTemplate::get(goodsId));
    for (std::size_t row = 0; row < MaterialRows; ++row) {
        auto* label = screen_.need<QzLayer>("count_count00" + std::to_string(row + 2));
        label->parent()->setVisible(row < materials.size());
        if (row >= materials.size()) continue;
        const auto [material, needed] = materials[row];
        PBase::initItemIcon(screen_.need<QzSprite>("material_image00" + std::to_string(row + 1)), material);
        // With samples the needed amount is added to what she has: 1 owned of 3 needed reads as 4
        // of 3, which is enough.
        showNeed(label, owned(material) + (withSamples ? needed : 0), needed,
                 withSamples ? GuideStyles : MaterialStyles);
    }
}

// --- guides ---

void DyeingStudioController::setGuideOriginalMaterialLabelView(int itemId)
{
    // Only the label changes, not what is owned; the next showCounts() writes the real number
    // again.
    showNeed(screen_.need<QzLayer>("count_count001"), owned(itemId) + 1, 1, GuideStyles);
}

void DyeingStudioController::setGuideMaterialLayerViewByGoodsId(int goodsId) { showMaterials(goodsId, true); }
