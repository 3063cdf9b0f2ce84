/*
 * Fills the store's description panel with the name, count, stars, tags, parameters and text of
 * the selected good, split over two pages with a tab for each. init() has to run first, since it
 * finds the panel that the other methods write to. From then on setItemView() redraws the contents
 * for one item or for none, while a tap on a tab only changes which page is open. The tags and
 * parameters sit in fixed slots, so a redraw must also hide the slots that the new item doesn't
 * use, or the last item's would stay.
 */
#include "Classes/game/scene/store/DressStoreTipsLayerHelper.h"

#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"

namespace {

constexpr std::size_t Styles = 4, Materials = 2, Parameters = 5;
constexpr UILabelConfig OpenTab = 503, OtherTab = 103;

// Slots count from 1 in the layout and from 0 in the code: numbered("tag", 0, "_label") gives
// "tag1_label".
std::string numbered(const char* before, std::size_t index, const char* after = "")
{
    return before + std::to_string(index + 1) + after;
}

} // namespace

void DressStoreTipsLayerHelper::init(Node* layout)
{
    panel_ = LayoutPart(layout->findByName("tips_layer"));
    const auto turnsTo = [this](bool isMain) {
        // The handler holds a pointer to this helper, so the helper mustn't move while the tabs
        // can be tapped. A tap on the open tab does nothing, not even a sound.
        return [this, isMain](Node*, QzTouchEvent&) {
            if (isMain == showsMainPage_) return;
            AudioHelper::getInstance()->playGameEffect("Common:button2");
            showPage(isMain);
        };
    };
    panel_.onClick("tips_switch_main_bg", turnsTo(true), true);
    panel_.onClick("tips_switch_desc_bg", turnsTo(false), true);
    panel_.writeOwnText("tips_hint_label");
    // Called directly, because the tap handler would return at once: showsMainPage_ already starts
    // as true.
    showPage(true);
    setItemView(nullptr);
}

void DressStoreTipsLayerHelper::showPage(bool isMain)
{
    showsMainPage_ = isMain;
    for (const std::string page : {"main", "desc"}) {
        // With isMain false, "main" gives true == false and closes, while "desc" gives false ==
        // false and opens.
        const bool isOpen = (page == "main") == isMain;
        panel_.show("tips_" + page + "_layer", isOpen);
        panel_.showPicture("tips_switch_" + page + "_bg", isOpen ? "game/ui/system/fashionShop/detail_btn_choose.png"
                                                                 : "game/ui/system/fashionShop/detail_btn.png");
        if (Label* label = panel_.writeOwnText("tips_switch_" + page + "_label"))
            UILabelHelper::reloadLabelWithConfig(label, std::string(label->text()), isOpen ? OpenTab : OtherTab);
    }
}

void DressStoreTipsLayerHelper::setItemView(const ItemBase* item)
{
    itemId_ = item ? item->id : 0;
    panel_.show("tips_hint_layer", !item);
    panel_.write("item_name_label", item ? item->name : "");
    updateItemCount(item);
    ItemMarks::showStars(panel_.sprite("item_star"), item ? item->star : 0);

    const DressItem* dress = ItemMarks::dressOf(item);
    showTags(dress);
    showParameters(dress);
    // The text comes from the dress that dressOf() finds, if there is one, and otherwise from the
    // item itself.
    const ItemBase* described = dress ? dress : item;
    if (auto* place = panel_.find<QzLayer>("tips_text_label"))
        UILabelHelper::reloadWrappedLabel(place, described ? described->description : "")->setHAlign(HAlign::Center);
}

// Can be called alone when only the count has changed. It doesn't compare the item with itemId_,
// so the caller must pass the one on show.
void DressStoreTipsLayerHelper::updateItemCount(const ItemBase* item) const
{
    panel_.write("item_owned_label", item ? TextHelper::getItemCountText(item->countToShow()) : "");
}

void DressStoreTipsLayerHelper::showTags(const DressItem* dress) const
{
    const bool hasPart = dress && !dress->partTags.empty();
    panel_.show("model_type_bg", hasPart);
    if (hasPart) panel_.write("model_type_label", dress->partTags.front());

    for (std::size_t i = 0; i < Styles; ++i) {
        // A null dress hides every slot. With 2 tags, slots 1 and 2 show and 3 and 4 hide; a fifth
        // tag has no slot and is left out.
        const bool isThere = dress && i < dress->styleTags.size();
        panel_.show(numbered("item_status_tag", i), isThere);
        if (isThere)
            panel_.write(numbered("tag", i, "_label"), TextHelper::translateEntryByParamName(dress->styleTags[i]));
    }
    for (std::size_t i = 0; i < Materials; ++i) {
        const bool isThere = dress && i < dress->materialTags.size();
        panel_.show(numbered("material_0", i, "_layer"), isThere);
        if (!isThere) continue;
        panel_.write(numbered("material_0", i, "_label"),
                     TextHelper::translateEntryByParamName(dress->materialTags[i]));
        ItemMarks::showMaterial(panel_.sprite(numbered("material_0", i, "_icon")), dress->materialTags[i]);
    }
}

void DressStoreTipsLayerHelper::showParameters(const DressItem* dress) const
{
    for (std::size_t i = 0; i < Parameters; ++i) {
        const bool isThere = dress && i < dress->paras.size();
        const std::string icon = numbered("status_param", i), rank = numbered("status_rank", i);
        panel_.show(icon, isThere);
        panel_.show(rank, isThere);
        if (!isThere) continue;
        // The rank picks the picture by its number, so 3 loads item_star_3.png.
        const int stars = ItemConfigHelper::getDressItemRankById(dress->id, dress->paras[i].score);
        panel_.showPicture(icon, getParaIconFileByParaType(dress->paras[i].type));
        panel_.showPicture(rank, "game/ui/common/icon/item_star/item_star_" + std::to_string(stars) + ".png");
    }
}
