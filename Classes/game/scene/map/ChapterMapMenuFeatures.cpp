/*
 * Turns the table of hub features into working buttons in the top bar, the right column and the
 * lower bar, and adds the switch between normal and master chapters. initFeatures arranges the
 * column and the bar first, then wires each button to openFeature and draws the marks. A tap runs
 * through sound, tracking and the lock before a scene or a function of the feature opens.
 * columnState_ guards the column against taps while it moves, and refreshMarks can be called at
 * any later time to redraw the dots.
 */
#include "Classes/game/scene/map/ChapterMapMenu.h"

#include "Classes/brightmere/BrightmereHelper.h"
#include "Classes/common/widgets/IconTaps.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/scene/map/HubFeatures.h"
#include "Classes/game/util/levels/ChapterConfigHelper.h"
#include "Classes/game/util/state/FunctionConfigHelper.h"
#include "Classes/game/util/state/GameManager.h"
#include "Classes/game/util/store/ShopConfigHelper.h"
#include "Classes/game/util/text/TextHelper.h"
#include "engine/animation/Action.h"
#include "events/ActivityHelper.h"
#include "events/ActivityModel.h"
#include "framework/lists/QzScrollLayer.h"

namespace {

constexpr float BetweenButtons = 5, MarkFactor = 0.85f;
constexpr Vec2 ColumnMark{33, 40}; // from a button's middle
constexpr float UnfoldTime = 0.3f, FoldTime = 0.2f, UnfoldedTurn = -405;

// The content size leaves the scale out: a node 80 high at scale 0.9 takes up 72.
float shownHeight(const Node* node) { return node->contentSize().height * node->scaleY(); }

} // namespace

Action* ChapterMapMenu::shake(float strength)
{
    // A second of rest, then 1.2 seconds of swinging. The distances lead to -8, 8, -4, 4, -2, 2
    // and 0 from the start. Their sum must stay 0, or the endless repeat would make the node
    // wander off.
    std::vector<Action*> swings{act::delay(1)};
    for (const auto& [distance, time] :
         {std::pair(-8.f, 0.1f), {16, 0.2f}, {-12, 0.2f}, {8, 0.2f}, {-6, 0.2f}, {4, 0.2f}, {-2, 0.1f}})
        swings.push_back(act::moveBy(time, {distance * strength, 0}));
    return act::repeatForever(act::sequence(swings));
}

void ChapterMapMenu::initFeatures()
{
    initRightSideMenu();
    initBottomMenu();
    initDifficultyMenu();
    for (const HubFeature& feature : hubFeatures()) {
        auto* button = need<QzSprite>(feature.button);
        // Saved before refreshMarks below can start a shake, because showMark puts the buttons of
        // the top bar back to this place.
        button->saveCurrentPosition();
        // The callback keeps a reference to the feature, so the table must outlive the menu.
        PBase::setDressUpButtonTouchEvents(button, [this, &feature](Node*, QzTouchEvent&) { openFeature(feature); });
        // A drag that begins on a button moves the bar.
        if (feature.place == HubFeature::BottomBar) {
            button->setTouchSwallowsTouches(false);
            takeTapsOn(button->parent(), button);
        }
        if (!feature.isUnlocked())
            PBase::lockFunctionButton(feature.function, button, feature.place == HubFeature::BottomBar ? 2 : 1);
    }
    refreshMarks();
}

void ChapterMapMenu::openFeature(const HubFeature& feature)
{
    const bool isLocked = !feature.isUnlocked();
    // Always and TrackedWhenOpen sound even on a locked button, WhenOpen only on an unlocked one,
    // and Silent not at all.
    if (feature.echo == HubFeature::Always || feature.echo == HubFeature::TrackedWhenOpen ||
        (feature.echo == HubFeature::WhenOpen && !isLocked))
        playButtonEffect();
    // An empty tracking text switches tracking off; the pointer itself must not be null. On a
    // locked button only Always and Silent are tracked, so TrackedWhenOpen then gives a sound but
    // no event.
    if (*feature.tracking && (!isLocked || feature.echo == HubFeature::Always || feature.echo == HubFeature::Silent))
        BrightmereHelper::trackSingleEvent("mainButton", {feature.tracking});
    // The map has the last word on a lock and ends the tap by returning false. Features that are
    // always open skip the question.
    if (feature.function != features::AlwaysOpen && !map_->onLockFunctionButtonClick(feature.function)) return;
    if (feature.open)
        feature.open(map_);
    else
        map_->openScene(feature.scene, nullptr, true);
}

// --- marks ---

void ChapterMapMenu::refreshMarks()
{
    // mark may be null for a feature that has nothing to report; showMark calls it without a test
    // and relies on this one.
    for (const HubFeature& feature : hubFeatures())
        if (feature.mark && feature.isUnlocked()) showMark(feature);
    need<Node>("event_bubblebox_layer")->setVisible(ShopConfigHelper::isInDiscountActivity(DressStoreType::Any));
    if (ActivityModel::isInSpecialActivity()) return; // the season has a picture of its own
    const bool competes = ActivityHelper::isOpen(ActivityType::Competition);
    need<QzSprite>("activity_button")
        ->loadSpriteTexture(competes ? "game/ui/common/button/competition_event.png"
                                     : "game/ui/common/button/Competition.png");
}

void ChapterMapMenu::showMark(const HubFeature& feature)
{
    auto* button = need<QzSprite>(feature.button);
    const HubMark mark = feature.mark();
    const Vec2 offset = feature.place == HubFeature::RightColumn ? ColumnMark : Vec2();
    if (mark == HubMark::Energy)
        PBase::showRedTipsInButton(button, nullptr, true, "game/ui/common/icon/tips_energy.png", MarkFactor, false,
                                   offset);
    else
        PBase::showRedTipsInButton(button, nullptr, mark != HubMark::None, MarkFactor, false, offset);
    if (feature.place != HubFeature::TopBar) return;
    // A refresh may come in the middle of a swing. Without going back to the saved place, the next
    // shake would start off centre and the button would drift.
    button->stopAllActions();
    button->setPosition(button->getSavedPosition());
    if (mark == HubMark::Shake) button->runAction(shake());
}

// --- the right column ---

void ChapterMapMenu::initRightSideMenu()
{
    // The order in the table becomes the order in the column, from the top down.
    for (const HubFeature& feature : hubFeatures())
        if (feature.place == HubFeature::RightColumn) column_.push_back(need<QzSprite>(feature.button));
    need<QzLayer>("right_side_menu")
        ->setVisible(FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::MoreMapButtons));
    PBase::enlargeButtonTouchRect(onTap("menu_open",
                                        [this] {
                                            if (columnState_ == Moving) return;
                                            playButtonEffect();
                                            // A reference into GameManager, so the choice is
                                            // remembered outside this menu.
                                            bool& open = GameManager::getInstance()->mapRightButtonsOpen;
                                            open = columnState_ == Folded;
                                            setRightButtonsOpen(open, true);
                                        }),
                                  1.5f, 1.3f);
}

// Folded buttons wait behind the one that unfolds them.
void ChapterMapMenu::setRightButtonsOpen(bool open, bool animated)
{
    auto* toggle = need<QzSprite>("menu_open");
    const Vec2 home = toggle->position();
    const float time = open ? UnfoldTime : FoldTime;
    // y is the upper edge of the next free place. With the toggle at 300 and 60 high, it starts at
    // 265; buttons 50 high then get their middles at 240 and 185.
    float y = home.y - shownHeight(toggle) / 2 - BetweenButtons;
    for (QzSprite* button : column_) {
        const Vec2 place = open ? Vec2{home.x, y - shownHeight(button) / 2} : home;
        y -= shownHeight(button) + BetweenButtons;
        const auto arrive = [button, open] {
            button->setEnabled(open, true);
            button->setVisible(open);
        };
        button->stopAllActions();
        button->setVisible(true);
        // Visible but disabled on the way, in both directions. Only arrive enables an unfolded
        // button or hides a folded one.
        button->setEnabled(false, true);
        Action* move = act::moveTo(animated ? time : 0, place);
        if (open && animated) move = act::ease(move, Easing::ElasticOut, 0.5f);
        button->runAction(act::sequence({move, act::call(arrive)}));
    }

    const auto arrive = [this, open] {
        need<QzSprite>("open_more")->setVisible(!open);
        columnState_ = open ? Unfolded : Folded;
    };
    // Set before the toggle's action starts, since arrive at its end must have the last word on
    // the state.
    columnState_ = Moving;
    need<QzSprite>("open_more")->setVisible(false);
    if (!open)
        for (const char* link : {"facebook_button", "discord_button", "bbs_button"})
            need<Node>(link)->setVisible(false);
    // -405 is a full turn and another 45 degrees. Without animation the time is 0, but the same
    // sequence runs, so the state is settled in one place.
    toggle->runAction(act::sequence({act::rotateTo(animated ? time : 0, open ? UnfoldedTurn : 0), act::call(arrive)}));
}

void ChapterMapMenu::bringIntoView(QzSprite* button)
{
    // A column that is folded or still moving is sent to its unfolded places without animation.
    // Other buttons are looked for in the scrolled bar.
    if (std::ranges::count(column_, button) > 0 && columnState_ != Unfolded) return setRightButtonsOpen(true, false);
    auto* frame = need<QzLayer>("bottom_menu_rect");
    for (const Ref<Node>& child : frame->children()) {
        auto* bar = dynamic_cast<QzHScrollLayer*>(child.get());
        if (!bar || !bar->isAncestorOf(button)) continue;
        const Node* entry = button->parent();
        // The entry's left edge as seen from the frame. With a frame of 600 and an entry of 100,
        // room is 500: a left of 560 moves the bar by -60, one of -30 by 30, and anything between
        // 0 and 500 leaves it alone. The frame must be at least as wide as an entry, or the clamp
        // has no valid range.
        const float left = frame->toNode(entry->toWorld({})).x;
        const float room = frame->contentSize().width - entry->contentSize().width;
        bar->setX(bar->x() + std::clamp(left, 0.f, room) - left);
    }
}

// --- the bar along the lower edge ---

void ChapterMapMenu::initBottomMenu()
{
    std::vector<QzLayer*> entries;
    for (const HubFeature& feature : hubFeatures()) {
        if (feature.place != HubFeature::BottomBar) continue;
        if (auto* entry = dynamic_cast<QzLayer*>(need<QzSprite>(feature.button)->parent())) entries.push_back(entry);
    }
    auto* frame = need<QzLayer>("bottom_menu_rect");
    const bool isUsed = !entries.empty() && FunctionConfigHelper::isFunctionUnlocked(MenuFunctionCode::MapButtons);
    for (Node* node : {static_cast<Node*>(frame), need<Node>("bottom_bg")}) node->setVisible(isUsed);
    // Without a bar the chapter's name moves down to the height where the bar would have been.
    if (!isUsed) return need<QzLayer>("bonus_layer")->setY(frame->y());

    // They share a wide screen. On a narrow one they are scrolled, as half an entry at its edge tells.
    const Size room = frame->contentSize();
    const float width = entries.front()->contentSize().width, all = static_cast<float>(entries.size());
    // With 600 of room, five entries of 100 all fit: the step is 120 and the first stands at 10.
    // Eight do not fit, so 5.5 are in view and the step is about 109.
    const float inView = all * width <= room.width ? all : std::floor(room.width / width - 0.5f) + 0.5f;
    const float step = room.width / inView;
    float x = (step - width) / 2;
    for (QzLayer* entry : entries) {
        entry->setX(x);
        x += step;
    }
    // The Ref keeps the strip alive between leaving its parent and being taken into the scroll
    // item.
    const Ref<QzLayer> strip = need<QzLayer>("bottom_menu");
    strip->removeFromParent();
    strip->setContentSize({step * static_cast<float>(entries.size()), room.height});
    auto* list = engine::create<QzHScrollLayer>();
    list->initWithItems({QzScrollItem::create(strip, strip->contentSize().width, room.height)}, {{}, room},
                        {.effectOpacity = 180, .effectColor = Gray, .clickable = false});
    frame->addChild(list);
    initSaleBubble();
}

void ChapterMapMenu::initSaleBubble()
{
    write("bubblebox_label", TextHelper::translateEntryById("2574"));
    need<QzLayer>("event_bubblebox_layer")
        ->runAction(act::repeatForever(act::sequence({act::moveBy(0.5f, {0, 10}), act::moveBy(0.5f, {0, -10})})));
}

float ChapterMapMenu::bottomBarHeight()
{
    const auto* bar = need<QzLayer>("bottom_menu_rect");
    // The margin is added because adaptOnResolution lifted the bar by that much.
    return bar->isVisible() ? bar->contentSize().height + map_->marginBottom() : 0;
}

// --- normal and master chapters ---

void ChapterMapMenu::initDifficultyMenu()
{
    auto* menu = need<QzLayer>("difficulty_menu");
    menu->setVisible(ChapterConfigHelper::isAdvancedChapterPreConditionFinished());
    if (!menu->isVisible()) return;
    showLayoutTexts();
    for (const bool master : {false, true}) {
        auto* button = need<QzSprite>(master ? "master_button" : "normal_button");
        // The button of the present mode stands 10 further left at full size and gets no tap
        // handler; only the other one can switch.
        if (master == ChapterConfigHelper::isAdvancedChapter(map_->getChapterId())) {
            button->setX(button->x() - 10);
        } else {
            button->setScale(0.95f);
            PBase::setDressUpButtonTouchEvents(button, [this, master](Node*, QzTouchEvent&) { switchMode(master); });
        }
    }
}

void ChapterMapMenu::switchMode(bool master)
{
    playButtonEffect();
    map_->leave();
    const auto slide = [this](const char* name, float distance, float scale) {
        need<QzSprite>(name)->runAction(act::group({act::moveBy(0.2f, {distance, 0}), act::scaleTo(0.2f, scale)}));
    };
    // The same offsets and scales as in initDifficultyMenu, with the roles exchanged.
    slide(master ? "master_button" : "normal_button", -10, 1);
    slide(master ? "normal_button" : "master_button", 10, 0.95f);

    const int level = ChapterMap::lastLevelEntered(master);
    // Level 305 leads to chapter 3 and level 10112 to chapter 101. If no level of that mode was
    // entered yet, its first chapter is taken: 101 for master, 1 for normal.
    const int chapter = level > 0 ? level / 100 : master ? 101 : 1;
    // The wait matches the 0.2 seconds of the slide. The callback holds the map and the chapter
    // but not the menu, so it does not need the menu to be there still.
    map_->runActionDelay(0.2f, [map = map_, chapter] { map->goToChapter(chapter); });
}
