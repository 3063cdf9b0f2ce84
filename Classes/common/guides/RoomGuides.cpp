// The scripted guides of the dressing room.

#include "Classes/common/guides/GuideParts.h"
#include "Classes/common/guides/GuideScript.h"
#include "Classes/game/scene/dressup/Room.h"
#include "Classes/game/scene/dressup/TaskHintDialog.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/settings/GameHelpDialog.h"
#include "Classes/game/scene/store/ItemAccess.h"
#include "Classes/game/scene/store/ItemDetail.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "framework/nodes/QzSprite.h"

#include <map>

using namespace guides;

namespace {

using Script = std::vector<Step>;

// StoreDress also steers the guides: until it is owned, checkGuideLayerStatus begins task_tip for
// level 102, and store_exit can follow only once it is owned.
constexpr int FirstDress = 325024, FirstShoes = 380030, StoreDress = 320066, Swimsuit = 330005, DesignedDress = 320024;
constexpr Finger Steep{.stroke = {-5, 15}};

// --- the wardrobe ---

Step openDrawer(Room* room, const char* category)
{
    // The button is looked up when the target is called, not when the script is built. The lambda
    // keeps only the category pointer, so the text must outlive the script, as the literals passed
    // here do.
    return pointAt([=] { return room->getRoomMenu()->getMenuBtn(category); })
        .after(0.05f)
        .glittering(Sparkle)
        .pausing(1);
}

// Gives back a lookup instead of the entry itself, so a script can name an entry before its drawer
// has been opened.
Target entryOf(Room* room, int itemId)
{
    return [=] { return room->getRoomMenu()->getMenuItem(itemId); };
}

// The entry is found twice, once to point at it and again when the deed runs. An entry that is
// already selected isn't pressed again, but its new mark is cleared in both cases.
Step putOn(Room* room, int itemId)
{
    const auto wear = [=] {
        auto* entry = static_cast<RoomScrollItem*>(entryOf(room, itemId)());
        if (!entry->getSelectStatus()) press(entry);
        entry->setNewTag(false);
        entry->getItemBase()->setIsNewItem(false, true);
    };
    return pointAt(entryOf(room, itemId)).after(0.05f).glittering(Sparkle).doing(wear);
}

Step backToDrawers(Room* room)
{
    // Only taps at or left of the list's left edge count. With that edge at x 400, a tap at 400
    // goes back and one at 401 doesn't. The box is measured anew for each tap.
    const auto isBesideList = [room](Vec2 point) {
        return point.x <= boxOf(room->getRoomMenu()->need<QzLayer>("scroll_layer")).left();
    };
    return lookAt([room] { return room->getBgSprite(); })
        .withFinger({{0, -250}})
        .takingTaps(isBesideList)
        .doing([room] { room->getRoomMenu()->showMenuByRoomMenuStatus(RoomMenuStatus::Main); })
        .pausing(1);
}

// The order matters: putOn needs its drawer open, and the shoes button can be pointed at only
// after backToDrawers has shown the main menu again. The guide ends in the last step, after the
// save button's step is done.
Script menuTipGuide(Room* room)
{
    // Only the finger's rotation depends on the screen: 270 if isAdaptOnResolution(false) holds,
    // otherwise 0.
    const Finger onSubmit{{5, 15}, PBase::isAdaptOnResolution(false) ? 270.f : 0, {5, 15}};
    return {
        wait(1),
        say("300007"),
        openDrawer(room, "dress"),
        putOn(room, FirstDress).pausing(1),
        say("300020").after(0.75f),
        backToDrawers(room),
        openDrawer(room, "shoes").saying("300022", {-250, -175}, Vec2{-200, -150}),
        putOn(room, FirstShoes),
        say("300024").after(1),
        pointAt([room] { return room->getSaveBtn({}); }, onSubmit).after(0.05f).glittering().untilDone(),
        run([room] { finish(room, nullptr, {"first_task"}); }),
    };
}

// --- the long press ---

// A finger that rests here rests on the entry below.
void addPressCatcher(Room* room, GuideLayer& layer, const Rect& box)
{
    // The catcher lies over the entry and passes the touch on by hand: it asks the room whether
    // the touch is taken, and tells it when the touch ends.
    auto* catcher = engine::create<QzLayer>();
    catcher->setCustomizeTouchRect(box, false);
    catcher->noClickMoveEffect();
    catcher->setOnTouchAble([room](Node*, QzTouchEvent& event) {
        // The entry is fetched anew for each touch, and if there is none the touch is refused.
        auto* entry = static_cast<RoomScrollItem*>(entryOf(room, FirstDress)());
        return entry && room->onDressEntryTouchAble(entry, event);
    });
    // A finger that leaves the entry's box ends the touch, so sliding away doesn't count as
    // resting. The handler returns false whether or not the finger is still inside.
    catcher->setOnWillMoveTo([box](Node*, QzTouchEvent& event) {
        if (!box.contains(event.touch.location())) event.owner->endThisTouch(event.touch);
        return false;
    });
    catcher->setOnTouchEnded([room](Node*, QzTouchEvent&) { room->releaseEntry(); });
    // The skip button is added at 2000, above this catcher.
    layer.addChild(catcher, 1000);
}

void addSkipButton(Room* room, GuideLayer& layer, Vec2 place)
{
    QzSprite* skip = QzSprite::create("game/ui/common/button/level_skip.png");
    // Without the picture the guide simply goes on with no skip button.
    if (!skip) return;
    skip->setName("guide_skip");
    skip->setPosition(place);
    skip->noClickMoveEffect();
    skip->setOnClick([room, skip](Node*, QzTouchEvent&) {
        // Disabled before anything else, so that a second click can't advance the guide twice.
        skip->setEnabled(false, true);
        // The two steps after the long press open the item's detail and explain it. Jumping over
        // both leads to the last step, which shows the main menu and begins menu_tip.
        room->guideCommand()->advance(2);
        room->triggerGuideLayerNextStep();
    });
    layer.addChild(skip, 2000);
}

Script itemTipGuide(Room* room)
{
    // Runs when the step is drawn and gets the entry's box. The skip button comes only after a
    // delay of 10, set off from the middle of the entry: for a centre at (300, 700) it stands at
    // (265, 370).
    const auto teachLongPress = [room](GuideLayer& layer, const Rect& entry) {
        layer.showFingerSprite(entry.center(), FingerPicture, 0, 0, false);
        layer.playFingerLongPressEffect({});
        addPressCatcher(room, layer, entry);
        layer.runActionDelay(10, [=, &layer] { addSkipButton(room, layer, entry.center() - Vec2{35, 330}); });
    };
    // The guide opens the detail itself, in the wait before the step that looks for content_panel,
    // so that step doesn't depend on what the long press left open.
    const auto showDetail = [room] {
        room->showItemDetail(FirstDress, 1, PBase::ItemZ, PBase::PopsIn, RibbonType::Reward, ButtonType::Share);
    };
    // Puts the arrow at the middle of the panel's top edge: a panel from x 100 to 500 with its top
    // at 900 gets it at (300, 900).
    const auto pointFromAbove = [](GuideLayer& layer, const Rect& panel) {
        layer.showArrowSprite({panel.center().x, panel.top()}, 125);
    };
    return {
        openDrawer(room, "dress"),
        lookAt(entryOf(room, FirstDress))
            .after(0.5f)
            .saying("300016", {-255, -175}, Vec2{-200, -150})
            .drawing(teachLongPress)
            .takingTaps([](Vec2) { return false; }),
        wait(0.7f).first(showDetail),
        lookAt(inDialog<ItemDetail>(room, partOf, "content_panel"))
            .drawing(pointFromAbove)
            .saying("300018", {0, 540}, Vec2{0, 515})
            .doing(closing<ItemDetail>(room)),
        wait(1).first([room] { room->getRoomMenu()->showMenuByRoomMenuStatus(RoomMenuStatus::Main); }).then([room] {
            // menu_tip starts by pointing at a drawer button, so the main menu is shown first in
            // this same step.
            begin(room, "menu_tip", 9);
        }),
    };
}

// --- the level's hint, and the store ---

Script taskTipGuide(Room* room)
{
    // Both targets lie in the hint dialog and are resolved when their steps run, which is why the
    // step for the hint button comes before them.
    const Target story = inDialog<TaskHintDialog>(room, &TaskHintDialog::getStoryLayer);
    const Target tips = inDialog<TaskHintDialog>(room, &TaskHintDialog::getTipsLayer);
    // Three sparkles at fixed distances, whatever the width of the box: around a centre at x 400
    // they stand at 300, 400 and 500.
    const auto sparkleAlong = [](GuideLayer& layer, const Rect& box) {
        for (const float aside : {-100.f, 0.f, 100.f}) layer.addParticle(Sparkle, box.center() + Vec2{aside, 0});
    };
    // The step's own box is ignored, as the sparkles belong on the tags inside it. A tag that
    // isn't found is passed over.
    const auto sparkleOnTags = [room](GuideLayer& layer, const Rect&) {
        for (const char* name : {"hint_tag001", "hint_tag002"})
            if (QzBase* tag = partOf(openDialog<TaskHintDialog>(room), name))
                layer.addParticle(Sparkle, boxOf(tag).center());
    };
    return {
        wait(1),
        say("300031"),
        pointAt([room] { return room->getHintBtn(); })
            .after(0.05f)
            .glittering()
            .saying("300008", {-200, -210}, Vec2{-175, -180})
            .pausing(0.7f),
        lookAt(story).after(0.05f).framed().drawing(sparkleAlong).saying("300009"),
        lookAt(tips).framed().drawing(sparkleOnTags).saying("300010"),
        lookAt(tips).framed().saying("300011"),
        lookAt(inDialog<TaskHintDialog>(room, partOf, "title_close"))
            .withFinger()
            .doing(closing<TaskHintDialog>(room))
            .pausing(0.7f),
        openDrawer(room, "dress"),
        say("300013").after(0.25f).deafFor(0.6f).then([room] { begin(room, "store_entrance", 1); }),
    };
}

Script storeEntranceGuide(Room* room)
{
    // The name dress_store tracked here comes back in the finish of storeExitGuide, after the way
    // through the store.
    return {pointAt([room] { return room->getBoutiqueBtn(); })
                .first([] { trackStart({"dress_store"}); })
                .after(0.05f)
                .untilDone()};
}

Script storeExitGuide(Room* room)
{
    RoomMenuLayer* menu = room->getRoomMenu();
    // If a list is already showing, the drawer needs no press, and the step moves on by itself as
    // soon as it is drawn.
    const auto skipIfOpen = [=](GuideLayer&, const Rect&) {
        if (menu->getCurViewRoomScrollLayer()) room->triggerGuideLayerNextStep();
    };
    // showDefaultItemMenu runs as the first deed of putOn's step, so the list holding the store's
    // dress is up before the finger looks for the entry.
    return {
        openDrawer(room, "dress").after(1.05f).drawing(skipIfOpen),
        putOn(room, StoreDress).first([menu] { menu->showDefaultItemMenu(StoreDress); }).after(1.05f).pausing(1.5f),
        say("300041").dimmed(96),
        run([room] {
            room->showTipsBubbleFrame(textOf("300097"), onThisScreen({120, 1100}, {120, 970}));
            finish(room, nullptr, {"dress_store"});
        }),
    };
}

Script storeExit2Guide(Room* room)
{
    // No names are passed to finish, because the store has already marked buy_swimsuit as
    // finished.
    return {say("300119").then([room] { finish(room); })};
}

// --- getting what a level requires ---

Step explainRequirement(Room* room, const char* textId)
{
    return lookAt([room] { return room->getRequirmentLayer(); }).framed().saying(textId).deafFor(0);
}

Step search(Room* room)
{
    return pointAt([room] { return room->getRequirmentSearchBtn(); }, Steep).deafFor(0);
}

Step lookUp(Room* room, int itemId)
{
    // Opens the detail directly with the Get button type, so that askWhereToGet has a dialog to
    // look for its access button in.
    return pointAt(entryOf(room, itemId), Steep).doing([=] {
        room->showItemDetail(itemId, 1, PBase::ItemZ, PBase::PopsIn, RibbonType::None, ButtonType::Get);
    });
}

Step askWhereToGet(Room* room)
{
    return pointAt(inDialog<ItemDetail>(room, &ItemDetail::getAccessBtn), Steep).after(0.5f);
}

// The guide of this name goes on there.
Step goThere(Room* room, ItemBaseAccess way, const char* name)
{
    // The access button is looked up by the enum's number written as text. The scene reached asks
    // takeOver for the same pair of GameNumber::Room and name, so both sides must change together:
    // DressStore takes buy_swimsuit and DesignStudio takes make_item.
    return pointAt(inDialog<ItemAccess>(room, &ItemAccess::getAccessBtn, std::to_string(static_cast<int>(way))), Steep)
        .after(0.5f)
        .untilDone([name] { handOver(GameNumber::Room, name); });
}

Script buySwimsuitGuide(Room* room)
{
    // Each step needs what the one before it opened: the search shows the entry, the entry its
    // detail, the detail the list of ways to get the item.
    return {
        explainRequirement(room, "300116"),
        search(room),
        say("300117").after(0.5f),
        say("300118"),
        lookUp(room, Swimsuit),
        askWhereToGet(room),
        goThere(room, ItemBaseAccess::DressShop, "buy_swimsuit"),
    };
}

Script makeItemGuide(Room* room)
{
    return {
        explainRequirement(room, "300120"),
        search(room),
        lookUp(room, DesignedDress).after(0.6f),
        askWhereToGet(room),
        say("300121").after(0.5f),
        goThere(room, ItemBaseAccess::Recipe, "make_item"),
    };
}

Script swimwearGuide(Room* room)
{
    // Two names differ only in case: "swimwear" is the room's guide, while "Swimwear" is the one
    // that DesignStudio asks takeOver for.
    return {pointAt(nodeOf(room, "diy_button"))
                .first([] {
                    trackStart({"swimwear", "swinwear"});
                })
                .after(0.25f)
                .deafFor(0.4f)
                .saying("300077", {75, -205}, Vec2{50, -180})
                .untilDone([] { handOver(GameNumber::DesignStudio, "Swimwear"); })};
}

void showHelpOnce(Room* room)
{
    constexpr int Topic = 300, HelpZ = 3100;
    if (isFinished("Help300")) return;
    GameHelpDialog::open(Topic, room, HelpZ);
    // open gives nothing back here, so the dialog is looked up again to change how it closes.
    if (auto* help = openDialog<GameHelpDialog>(room)) help->setClickOutsideCloseByTipModalDialog(false);
    // Set once the help is opened, not when it is closed, so leaving early doesn't bring it back.
    setFinished("Help300");
}

} // namespace

// Picks at most one guide, the earliest levels first. The names given to begin must be keys of the
// map in showGuideLayer, or nothing is played.
void Room::checkGuideLayerStatus()
{
    if (!isPassed(101)) return begin(this, "menu_tip", 9);
    if (!isPassed(102)) {
        if (!owns(StoreDress)) return begin(this, "task_tip", 8);
        // Owning the dress isn't enough: store_exit begins only if the store's guide handed over
        // to the room under this name.
        if (takeOver(GameNumber::Room, "store_exit")) begin(this, "store_exit", 4);
        return;
    }
    // The guides below belong to the level now open, and a level replayed after it was passed gets
    // none of them.
    if (isPassed(m_taskId)) return;
    if (m_taskId == 105) showHelpOnce(this);
    if (m_taskId == 209) {
        // Either owning the swimsuit or the store's finished mark rules this guide out, and then
        // the way back from the store is checked.
        if (!owns(Swimsuit) && !isFinished("buy_swimsuit")) return begin(this, "buy_swimsuit", 10);
        if (takeOver(GameNumber::Room, "store_exit2")) begin(this, "store_exit2", 4);
    }
    if (m_taskId == 304 && !owns(DesignedDress) && !isFinished("make_item")) begin(this, "make_item", 10);
}

void Room::showGuideLayer()
{
    // Maps names to builder functions, so only the script of the running guide is built. A new
    // guide needs an entry here as well as its begin.
    static const std::map<std::string, Script (*)(Room*)> scripts{
        {"menu_tip", menuTipGuide},         {"item_tip", itemTipGuide},
        {"task_tip", taskTipGuide},         {"store_entrance", storeEntranceGuide},
        {"store_exit", storeExitGuide},     {"store_exit2", storeExit2Guide},
        {"buy_swimsuit", buySwimsuitGuide}, {"make_item", makeItemGuide},
        {"swimwear", swimwearGuide},
    };
    for (const auto& [name, script] : scripts)
        if (isInGuide(this, name)) return play(this, script(this));
}
