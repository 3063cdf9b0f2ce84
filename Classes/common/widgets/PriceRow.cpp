/*
 * Fills the price nodes of a layout and centres them by their measured widths. PriceRow::show()
 * looks up both amounts, gives each its icon and label, and only then places them, because the
 * position of one can depend on the width of the other. The strike comes last, as it follows the
 * former label's final position.
 */
#include "Classes/common/widgets/PriceRow.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr float Gap = 4, BetweenPrices = 12;

float widthOf(const Node* node) { return node && node->isVisible() ? node->boundingBox().width : 0; }

// An amount with its icon.
struct Amount {
    QzLayer* place = nullptr;
    QzSprite* icon = nullptr;
    Label* label = nullptr;

    Amount(const Node* part, std::string_view iconName, std::string_view placeName)
        : place(dynamic_cast<QzLayer*>(part->findByName(placeName))),
          icon(dynamic_cast<QzSprite*>(part->findByName(iconName)))
    {
    }

    void show(int currency, const std::optional<std::string>& text)
    {
        if (icon) {
            // Measured before the new picture is loaded, so that the icon can be scaled back to
            // this height whatever the picture's own size.
            const float height = icon->boundingBox().height;
            icon->setVisible(place && text && currency != 0 && PBase::initItemIcon(icon, currency));
            if (icon->isVisible()) icon->setScale(height / icon->contentSize().height);
        }
        // Without a placeholder the icon is hidden and label stays null, so width() is 0.
        if (!place) return;
        label = UILabelHelper::reloadLabelWithLayerTemplate(place, text.value_or(""));
        label->setVisible(text && !text->empty());
    }

    float width() const { return widthOf(icon) + (widthOf(icon) > 0 ? Gap : 0) + widthOf(label); }

    void placeFrom(float left) const
    {
        if (icon) icon->setPosition(left + widthOf(icon) / 2, place->y());
        label->setAnchor(0.5f, 0.5f);
        label->setX(left + width() - widthOf(label) / 2);
    }
};

void crossOut(Node* strike, const Label* label)
{
    strike->setVisible(label && label->isVisible());
    if (!strike->isVisible()) return;
    strike->setPosition(label->position());
    strike->setScaleX((widthOf(label) + Gap) / strike->contentSize().width);
    strike->setZOrder(label->zOrder() + 1);
}

} // namespace

void PriceRow::show(const Node* part, const PriceTag& price) const
{
    Amount now(part, icon, amount), former(part, formerIcon, formerAmount);
    if (!now.place) return;
    now.show(price.currency, price.amount);
    former.show(price.currency, price.formerAmount);

    const bool sharesLine = former.width() > 0 && former.place->y() == now.place->y();
    // With a former price 50 wide and a present one 60 wide, before is 62 and the row 122: the
    // former starts 61 left of the placeholder's x, the present one 1 right of it.
    const float before = sharesLine ? former.width() + BetweenPrices : 0;
    const float left = now.place->x() - (before + now.width()) / 2;
    now.placeFrom(left + before);
    if (former.place) former.placeFrom(sharesLine ? left : former.place->x() - former.width() / 2);
    if (Node* line = part->findByName(strike)) crossOut(line, former.label);
}
