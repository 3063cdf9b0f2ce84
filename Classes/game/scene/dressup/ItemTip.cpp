/*
 * Fills a hidden card with one item's icon, stars, name, description and style icons, then pops it
 * up. init loads the layout and must succeed first, because showItem finds the nodes it fills by
 * name. hide only makes the card invisible, so the next showItem reuses the same nodes.
 */
#include "Classes/game/scene/dressup/ItemTip.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/animation/Action.h"
#include "engine/text/Label.h"
#include "framework/layouts/QzLayerJson.h"

bool ItemTip::init()
{
    m_pLayerJson = QzLayerJson::create("game/json/UI/System/dressup/item_tip.json");
    if (!QzLayer::init() || !m_pLayerJson) return false;
    setName("item_tip");
    addChild(m_pLayerJson);
    setContentSize(m_pLayerJson->contentSize());
    useAnchor(0.5f, 0.5f);
    setVisible(false);
    return true;
}

void ItemTip::showItem(int itemId)
{
    const ItemBase* item = ItemDataManager::getInstance()->getItemById(itemId);
    // An unknown id changes nothing; a card already on show keeps its former item.
    if (!item) return;
    PBase::initItemIcon(need<QzSprite>("icon"), item);
    need<QzSprite>("star")->loadSpriteTexture("game/ui/common/icon/star_rank_00" + std::to_string(item->star) + ".png",
                                              false);
    write("name", item->name);
    UILabelHelper::reloadWrappedLabel(need<QzLayer>("description"), item->description)->setHAlign(HAlign::Center);

    const auto* dress = dynamic_cast<const DressItem*>(item);
    for (int i = 0; i < 5; ++i) {
        auto* style = need<QzSprite>("style_" + std::to_string(i + 1));
        // An item that isn't a DressItem shows no styles. One with three paras shows style_1 to
        // style_3 and hides the other two.
        const bool isKnown = dress && i < static_cast<int>(dress->paras.size());
        style->setVisible(isKnown);
        if (isKnown)
            style->loadSpriteTexture(getParaIconFileByParaType(dress->paras[static_cast<std::size_t>(i)].type), false);
    }

    setVisible(true);
    setScale(0.8f);
    // A pop still running from an earlier call would go on changing the scale alongside the new
    // one.
    stopAllActions();
    runAction(act::ease(act::scaleTo(0.15f, 1), Easing::BackOut));
}

void ItemTip::hide() { setVisible(false); }
