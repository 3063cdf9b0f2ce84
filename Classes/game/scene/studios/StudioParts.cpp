/*
 * Collects the helpers with which the studios copy layout parts, show an item's picture, name and
 * stars, and write amounts. An amount goes from showNeed(), which compares and forms the text, to
 * showAmount(), which picks the style and writes it. The last helpers open the popup that tells
 * where an item can be got.
 */
#include "Classes/game/scene/studios/StudioParts.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/common/widgets/ItemMarks.h"
#include "Classes/common/widgets/ItemPicture.h"
#include "Classes/game/util/items/ItemConfigHelper.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "Classes/game/util/phone/AudioHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/text/OutOf.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"

namespace studios {

void playSound(const char* name) { AudioHelper::getInstance()->playGameEffect(name); }

QzLayer* copyOf(QzLayer* pattern)
{
    auto* copy = dynamic_cast<QzLayer*>(pattern->clone(false, true));
    pattern->setVisible(false);
    // From the second copy on the pattern is already hidden, so the copy is shown explicitly.
    copy->setVisible(true);
    copy->useAnchor(0, 0);
    copy->setPosition(0, 0);
    return copy;
}

std::string shortName(int itemId)
{
    const ItemBase* item = ItemDataManager::getInstance()->getItemById(itemId);
    // An unknown id gives an empty name.
    return item ? ItemMarks::shortName(*item) : "";
}

void showOutcome(Node* part, int itemId, std::string_view nameLabel)
{
    ItemPicture* picture = ItemPicture::on(LayoutPart(part).find("image"));
    // Counts are refreshed often, so a picture that already shows the item is left alone.
    if (picture->itemId() != itemId) picture->show(itemId);
    LayoutPart(part).write(nameLabel, ItemConfigHelper::getItemName(itemId));
    ItemMarks::showStars(LayoutPart(part).sprite("star"), ItemConfigHelper::getItemStar(itemId));
}

NeedStyles recipeStyles() { return {TextHelper::getLabelIdByTextId("8203"), TextHelper::getLabelIdByTextId("8253")}; }

void showAmount(QzLayer* label, const std::string& text, bool isEnough, NeedStyles styles)
{
    // The layer carries its Label as user object. It is made at the first call and reused after
    // that.
    if (!label->userObject()) UILabelHelper::createLabel(label);
    UILabelHelper::reloadLabelWithConfig(label->userObjectAs<Label>(), text, isEnough ? styles.enough : styles.lacking);
    UILabelHelper::reloadLabelWithLayerTemplate(label, text);
}

void showNeed(QzLayer* label, int ownedCount, int neededCount, NeedStyles styles)
{
    // Exactly enough counts as enough: 3 of 3 gets that style, 2 of 3 the lacking one.
    showAmount(label, outOf(ownedCount, neededCount), ownedCount >= neededCount, styles);
}

void showWays(PBase* scene, int itemId) { scene->showItemAccess(itemId); }

void showMaterialWays(PBase* scene, int forItemId, ItemCount needed)
{
    scene->showItemAccess(needed.itemId, PBase::ItemZ, PBase::PopsInCalmly, {},
                          [forItemId, needed](ItemBase* item, ItemBaseAccess) {
                              GameManager::getInstance()->materialCollectTips = {forItemId, item->id, needed.count};
                          });
}

} // namespace studios
