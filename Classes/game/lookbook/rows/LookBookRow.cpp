/*
 * Loads a list row lazily and offers its subclasses the tools to fill it. Entering the view starts
 * a short timer, which copies the pattern, calls fill() and showState() and only then makes the
 * copy visible. Dropping the content stops the timers and clears the flags, so the next entry
 * starts over. The free functions above the class do the same work for other parts of a layout.
 */
#include "Classes/game/lookbook/rows/LookBookRow.h"

#include "Classes/common/scene/PBase.h"
#include "Classes/game/lookbook/post/LookBookLogInfo.h"
#include "Classes/game/scene/figure/CircleAvatar.h"
#include "Classes/game/util/net/ScheduleManager.h"
#include "Classes/game/util/text/TextHelper.h"
#include "Classes/game/util/text/UILabelHelper.h"
#include "engine/text/Label.h"
#include "framework/nodes/QzSprite.h"

namespace {

constexpr char LoadTimer[] = "LoadRowUpdate", AgeTimer[] = "AgeUpdate";

// A missing node is passed over, and an empty action makes the node unclickable, so binding again
// with nullptr takes a tap away. Only sprites that swallow touches and have an action get the
// button effect.
void bindTap(QzBase* node, LookBookRow::Action action, bool swallows)
{
    if (!node) return;
    node->noClickMoveEffect();
    node->setTouchSwallowsTouches(swallows);
    if (auto* button = dynamic_cast<QzSprite*>(node); button && swallows && action)
        PBase::addQzSpriteTouchDefEffact(button);
    // The action may set another one.
    node->setOnClick([action](Node*, QzTouchEvent&) { LookBookRow::Action{action}(); });
    node->setClickAble(static_cast<bool>(action));
}

} // namespace

void putAvatar(Node* placeholder, const ClothesSet& outfit, int frameId)
{
    // The portrait is kept as the placeholder's user object, so a second call changes it instead
    // of laying another one on top.
    if (auto* known = placeholder->userObjectAs<CircleAvatar>())
        known->init(outfit, frameId, false, true);
    else
        placeholder->setUserObject(CircleAvatar::createOn(placeholder, outfit, frameId));
}

std::string lookBookPicture(const std::string& name) { return "game/ui/system/lookbook/" + name + ".png"; }

void showReactionCounts(Node* part, const LookBookLogAttribute& post)
{
    for (const auto& [name, count] : {std::pair("comment_icon_like_count", post.likeCount),
                                      {"comment_icon_present01_count", post.present1Count},
                                      {"comment_icon_present02_count", post.present2Count}})
        LayoutPart(part).write(name, TextHelper::formatLookBookCount(count));
}

bool showPartnerPlate(Node* layer, const LookBookLogInfo& post)
{
    const bool hasPartner = post.type == LookBookLogInfo::GroupPhoto && !post.coOwnerName.empty();
    layer->setVisible(hasPartner);
    auto* place = dynamic_cast<QzLayer*>(layer->findByName("name_label"));
    Node *icon = layer->findByName("gp_icon"), *plate = layer->findByName("gp_name_bg");
    if (!hasPartner || !place || !icon || !plate) return hasPartner;

    Label* label = place->userObject() ? place->userObjectAs<Label>() : UILabelHelper::createLabel(place);
    label->setText(TextHelper::subLongString(post.coOwnerName, 10));
    // The 15 are 5 before the icon and 10 left over. An icon of 30 and a text of 120 need 165; a
    // plate of 140 at x 100 is widened to that, its left edge comes to 17.5, the icon to 37.5 and
    // the label to 52.5.
    const float iconWidth = icon->boundingBox().width, width = label->contentSize().width + iconWidth + 15;
    if (width <= plate->contentSize().width) return true;
    plate->setContentSize({width, plate->contentSize().height});
    const float left = plate->x() - width / 2;
    icon->setX(left + iconWidth / 2 + 5);
    label->setX(left + iconWidth + 5);
    return true;
}

bool LookBookRow::init(QzLayer* pattern)
{
    pattern_ = pattern;
    return CusTableScrollItem::init(nullptr, pattern->contentSize());
}

void LookBookRow::onItemEnter(CusTableItemLoadType)
{
    // Entering again while loaded does nothing. A row that is dropped before the timer fires never
    // builds its content.
    if (std::exchange(loaded, true)) return;
    scheduleOnce(
        LoadTimer, [this](float) { loadItemData(); }, 1 / 60.f);
}

void LookBookRow::loadItemData()
{
    makeContent();
    fill();
    // Set only after fill(), so that a setter called in there doesn't run showState() on
    // half-filled content; the call below shows all settings together.
    isFilled_ = true;
    showState();
    content->nodeInstance()->setVisible(true);
}

void LookBookRow::removeLoadedData()
{
    selected = false;
    dropContent();
}

// It hangs from the upper edge, since a row may be higher than its pattern.
void LookBookRow::makeContent()
{
    // A subclass may have made it already to measure its height, as LookBookNotifyItem does; that
    // copy is then filled.
    if (content) return;
    content = pattern_->clone(false, true);
    Node* node = content->nodeInstance();
    node->setVisible(false);
    node->useAnchor(0, 1);
    node->setPosition(0, cellSize.height);
    addChild(node);
}

void LookBookRow::dropContent()
{
    // Without this a pending load would build the content again right after it was dropped.
    unschedule(LoadTimer);
    unschedule(AgeTimer);
    loaded = isFilled_ = false;
    if (content) std::exchange(content, nullptr)->nodeInstance()->removeFromParent();
}

void LookBookRow::writeAge(const std::string& name, int time)
{
    const auto age = [time] { return TextHelper::formatLookBookTime(time, ScheduleManager::getServerTime()); };
    parts().write(name, age());
    // Compares each second but writes only when the wording changes. The time is a copy, so a
    // changed record needs another fill().
    const auto follow = [=, this, shown = age()](float) mutable {
        if (const std::string now = age(); now != shown) parts().write(name, shown = now);
    };
    schedule(AgeTimer, follow, 1);
}

void LookBookRow::showAvatar(const std::string& name, const ClothesSet& outfit, int frameId) const
{
    if (Node* place = parts().find(name)) putAvatar(place, outfit, frameId);
}

void LookBookRow::onTap(const std::string& name, Action action) const
{
    bindTap(convertToQzBase(parts().find(name)), std::move(action), true);
}

void LookBookRow::onAreaTap(const std::string& name, Action action) const
{
    bindTap(convertToQzBase(parts().find(name)), std::move(action), false);
}

void LookBookRow::onRowTap(Action action)
{
    // The rectangle is taken from cellSize at this moment, so the row's height must be settled
    // before the call.
    setCustomizeTouchRect({{}, cellSize}, true);
    bindTap(this, std::move(action), false);
}
