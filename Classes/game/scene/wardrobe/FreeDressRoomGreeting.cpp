// What the figure says to other players: a bubble above her, or only a button while it is collapsed.
#include "Classes/appsflyersdk/AppsflyerHelper.h"
#include "Classes/common/widgets/Markup.h"
#include "Classes/common/widgets/NaiveRichText.h"
#include "Classes/game/scene/wardrobe/FreeDressRoom.h"
#include "Classes/game/scene/wardrobe/TextPopups.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/storage/DataManager.h"
#include "Classes/game/util/text/RichTextHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/wardrobe/WardrobeDeals.h"
#include "engine/animation/Action.h"
#include "framework/nodes/QzSprite.h"

#include <algorithm>

namespace {

constexpr float GrowTime = 0.25f;
constexpr float Tail = 20; // of the bubble's height

const std::string& greeting() { return GameManager::getInstance()->playerData.greeting; }

// Text plus 55 sets the height. Above 90 the bubble takes its full width of 189; otherwise it is
// 90 high and as wide as the text plus 35, kept within 150 and 189. A text of 100 by 20 gives 150
// by 90, one of 180 by 40 gives 189 by 95.
Size bubbleAround(Size text)
{
    constexpr float Narrowest = 150, Widest = 189, Lowest = 90;
    const float height = text.height + 55;
    if (height > Lowest) return {Widest, height};
    return {std::clamp(text.width + 35, Narrowest, Widest), Lowest};
}

} // namespace

void FreeDressRoom::initGreetingButtons()
{
    const auto wire = [this](const char* name, void (FreeDressRoom::*handler)()) {
        QzBase* button = onTap(name, [this, handler] { (this->*handler)(); });
        button->noClickMoveEffect();
        button->setTouchSwallowsTouches(true);
    };
    wire("mood_button", &FreeDressRoom::onGreetingExpandButtonClick);
    wire("long_collapse_button", &FreeDressRoom::onGreetingCollapseButtonClick);
    wire("long_bg", &FreeDressRoom::onGreetingLayerClick);
    wire("long_pen", &FreeDressRoom::onGreetingLayerClick);

    const bool isOpen = DataManager::getInstance()->isOpenGreetLayer();
    need<Node>("mood_button")->setVisible(!isOpen);
    // From scale 0, so that the first opening grows out of nothing: initGreeting scales to 1 from
    // whatever scale it finds.
    need<Node>("long_greeting_layer")->setScale(0);
    if (isOpen) initGreeting();
}

// The bubble grows upwards from its tail.
void FreeDressRoom::initGreeting()
{
    // An empty greeting is replaced by a stock line. The player's own words are escaped, so that
    // what looks like markup is shown as she typed it.
    const std::string text = greeting().empty() ? TextHelper::translateEntryById("1612") : markup::escape(greeting());
    auto* place = need<QzLayer>("long_text_label");
    // The text node is made once and then reloaded, since this runs at each opening and after each
    // change.
    if (m_pGreetingText)
        RichTextHelper::reloadRichText(m_pGreetingText, text, place, 0, false);
    else
        m_pGreetingText = RichTextHelper::createRichText(place, text, false);

    // Measured only now that the text is in place, because everything below is laid out from this
    // size.
    const Size words = m_pGreetingText->getActualSize(), size = bubbleAround(words);
    need<QzSprite>("long_bg")->setContentSize(size);
    m_pGreetingText->useAnchor(0, 0.5f);
    // The anchor is the middle of the left edge, so half the width to the left centres the words.
    // Their height is the middle of the part above the tail: for a bubble of 90 that is 55,
    // halfway between 20 and 90.
    m_pGreetingText->setPosition(-words.width / 2, (size.height + Tail) / 2);
    need<Node>("long_collapse_button")->setPosition(size.width / 2 - 6, size.height - 4);
    need<Node>("long_pen")->setPosition(8 - size.width / 2, Tail - 2);

    auto* bubble = need<QzLayer>("long_greeting_layer");
    // A collapse may still be running, and its last step would hide the bubble that is being
    // opened.
    bubble->stopAllActions();
    bubble->setVisible(true);
    bubble->setEnabled(true, true);
    bubble->runAction(act::scaleTo(GrowTime, 1));
}

void FreeDressRoom::onGreetingExpandButtonClick()
{
    playButtonEffect();
    need<Node>("mood_button")->setVisible(false);
    DataManager::getInstance()->setIsOpenGreetLayer(true);
    AppsflyerHelper::trackEvent("hidegreeting");
    initGreeting();
}

void FreeDressRoom::onGreetingCollapseButtonClick()
{
    playButtonEffect();
    auto* bubble = need<QzLayer>("long_greeting_layer");
    // Disabled before it starts to shrink; initGreeting enables it again.
    bubble->setEnabled(false, true);
    bubble->stopAllActions();
    bubble->runAction(act::sequence({act::scaleTo(GrowTime, 0), act::hide()}));
    need<Node>("mood_button")->setVisible(true);
    DataManager::getInstance()->setIsOpenGreetLayer(false);
}

void FreeDressRoom::onGreetingLayerClick()
{
    // When this returns true, the tap has done its work and no dialog opens.
    if (hideBuyBgEntryLayer()) return;
    openEditGreetingDialog(this, greeting(), [this](const std::string& text) { setGreetingStr(text); });
}

void FreeDressRoom::setGreetingStr(const std::string& text)
{
    // The text is not passed on: initGreeting reads the greeting from the player's data, which
    // must hold the new one by the time this runs.
    const auto show = [this] {
        m_isGreetingChanged = true;
        initGreeting();
    };
    // An unchanged text is not saved, and so does not mark the greeting as changed.
    if (text != greeting()) saveGreeting(text, whileShown(show));
}
