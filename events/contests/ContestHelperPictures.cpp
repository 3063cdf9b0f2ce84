// Hearts, and the sign of a contest's bonus.
#include "Classes/game/util/items/ParaType.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"
#include "events/contests/ContestHelper.h"
#include "framework/nodes/QzLayer.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

constexpr float MostHearts = 10; // whatever a reply says

std::string heartFile(const std::string& ending)
{
    return "game/ui/system/competition/result_heart/heart_rank" + ending + ".png";
}

// Cuts off instead of rounding, so a half counts only once it is reached: 3.7 gives 7 halves, the
// same as 3.5.
int halvesIn(float hearts) { return static_cast<int>(std::clamp(hearts, 0.f, MostHearts) * 2); }

} // namespace

// The name holds the whole hearts and an ending for a half: 4.5 is 9 halves and gives "_004_half",
// 5 gives "_005". The second clamp keeps to 1 to 5 hearts, so a score of 0 still names the picture
// of one heart.
std::string ContestHelper::getContestScoreStarFile(float hearts)
{
    const int halves = std::clamp(halvesIn(hearts), 2, 10);
    return heartFile("_00" + std::to_string(halves / 2) + (halves % 2 ? "_half" : ""));
}

QzLayer* ContestHelper::createContestScoreStarLayer(float hearts, QzSprite* pattern)
{
    auto* row = create<QzLayer>();
    row->useAnchor(0, 0);
    Size size;
    // Each turn uses up two halves, so a single one can only come last: 7 halves make three whole
    // hearts and a half one. At 0 the row stays empty.
    for (int halves = halvesIn(hearts); halves > 0; halves -= 2) {
        QzSprite* heart = QzSprite::create(heartFile(halves == 1 ? "_half" : ""));
        if (!heart) break;
        // Scale before measuring, since the scaled size sets where the next heart begins.
        if (pattern) heart->setScale(pattern->scaleX(), pattern->scaleY());
        const Size taken = heart->getContentScaleSize();
        heart->setAnchor(0, 0.5f);
        heart->setPosition(size.width, taken.height / 2);
        row->addChild(heart);
        size = {size.width + taken.width, taken.height};
    }
    row->setContentSize(size);
    if (pattern) row->setZOrder(pattern->zOrder());
    return row;
}

std::string ContestHelper::getBonusName(const std::string& bonusType)
{
    const std::string name = TextHelper::translateEntryByParamName(bonusType);
    return name.empty() ? bonusType : name;
}

void ContestHelper::loadBonusRequirementSprite(QzSprite* icon, const std::string& bonusType)
{
    constexpr int TagStyle = 403;
    if (isParaString(bonusType)) return icon->loadSpriteTexture(getParaIconFileByParaType(stringToParaType(bonusType)));
    // The plate is loaded first, because the name is centred by the size that the icon has then.
    icon->loadSpriteTexture("game/ui/common/icon/tag_bg.png");
    Label* name = UILabelHelper::createLabelWithConfig(getBonusName(bonusType), TagStyle);
    name->setPosition(icon->contentSize().width / 2, icon->contentSize().height / 2);
    icon->addChild(name);
}

void ContestHelper::loadBonusRequirementSprite(QzSprite* icon, const std::string& bonusType, QzSprite* tagPlate,
                                               QzLayer* tagLabel)
{
    const bool isStyle = isParaString(bonusType);
    // Just one of icon and plate is left visible. ContestColumn::addRequirements reads the icon's
    // visibility afterwards to learn whether the bonus is a style.
    icon->setVisible(isStyle);
    tagPlate->setVisible(!isStyle);
    UILabelHelper::reloadLabelWithLayerTemplate(tagLabel, getBonusName(bonusType))->setVisible(!isStyle);
    if (isStyle) loadBonusRequirementSprite(icon, bonusType);
}
