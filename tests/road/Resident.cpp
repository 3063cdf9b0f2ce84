/*
 * Plays the game by what is on the screen, so that a test can go from the map through a level and
 * back. Touches by name end in tapFound, which waits for rest, drags hidden nodes into view, taps
 * and waits again. Clearing popups, changing chapters, dressing and leaving a result are built on
 * it. A step that fails reports it and gives false, so steps are chained with && and || and stop
 * at the first failure.
 */
#include "tests/road/Resident.h"

#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/dressup/menu/RoomMenuLayer.h"
#include "Classes/game/scene/dressup/menu/RoomScrollItem.h"
#include "Classes/game/scene/dressup/menu/RoomScrollLayer.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/scene/map/ChapterMap.h"
#include "Classes/game/util/items/ClothesSet.h"
#include "Classes/game/util/items/ItemDataManager.h"
#include "config/tables/Levels.h"
#include "engine/text/Label.h"
#include "framework/nodes/ZvModalDialog.h"
#include "outside/server/levels/Judge.h"
#include "tests/support/Sight.h"
#include "tests/support/Stylist.h"

#include <gtest/gtest.h>

namespace {

constexpr Vec2 Beside{10, 10};

// The last slash splits first: for "row/button" the node must match "button" and some ancestor,
// however far up, "row". "a/b/c" recurses with "a/b" for the ancestor. A text in quotes must
// therefore hold no slash.
bool isCalled(const Node* node, std::string_view name)
{
    if (const auto slash = name.rfind('/'); slash != name.npos) {
        if (!isCalled(node, name.substr(slash + 1))) return false;
        for (const Node* above = node->parent(); above; above = above->parent())
            if (isCalled(above, name.substr(0, slash))) return true;
        return false;
    }
    if (name.starts_with('\'')) {
        const auto* label = dynamic_cast<const HasText*>(node);
        return label && label->text() == name.substr(1, name.size() - 2);
    }
    return name.ends_with('*') ? node->name().starts_with(name.substr(0, name.size() - 1)) : node->name() == name;
}

// "row#2" has its mark at 3 and gives only the node at index 2. With two rows or fewer it gives
// nothing, so tapFound goes on waiting. A number must follow the mark, or stoul throws.
std::vector<Node*> allCalled(const std::string& name)
{
    const std::size_t mark = std::min(name.find('#'), name.size());
    std::vector<Node*> nodes = Sight().nodes();
    std::erase_if(nodes, [&](const Node* node) { return !isCalled(node, name.substr(0, mark)); });
    if (mark == name.size()) return nodes;
    const std::size_t place = std::stoul(name.substr(mark + 1));
    return place < nodes.size() ? std::vector{nodes[place]} : std::vector<Node*>{};
}

std::optional<Vec2> pointOnAny(const std::vector<Node*>& nodes)
{
    const Sight sight;
    for (const Node* node : nodes)
        if (const auto point = sight.pointOn(node)) return point;
    return {};
}

// Null outside a dressing room. isWorn and entryOf use it unchecked: wear asks first, pick counts
// on its caller.
RoomBase* room() { return dynamic_cast<RoomBase*>(PBase::getInstance()); }

bool isWorn(int itemId) { return room()->getRoomModel()->outfit().isItemInClothesSetByItemId(itemId); }

RoomScrollItem* entryOf(int itemId)
{
    const RoomScrollLayer* list = room()->getRoomMenu()->getCurViewRoomScrollLayer();
    return list ? list->getRoomItemByItemId(itemId) : nullptr;
}

// What her wardrobe shows, without what the level forbids.
std::set<int> clothesFor(int level)
{
    // An id begins with its slot: 320015 / 10000 is 32. A level whose part1 is 32 thus leaves out
    // every piece of that slot.
    std::set<int> clothes;
    for (const auto& [id, piece] : ItemDataManager::getInstance()->dressMap)
        if (piece.count > 0 && !outside::isEverybodys(id) && id / 10000 != LevelLimitTemplate::get(level).part1)
            clothes.insert(id);
    return clothes;
}

} // namespace

// --- touches ---

bool Resident::tap(std::initializer_list<std::string> names)
{
    return std::ranges::all_of(names, [this](const std::string& touch) {
        // "field=Words" splits at 5 into the name "field" and the text "Words". Without a sign,
        // words is the full length and nothing is typed.
        const std::size_t words = std::min(touch.find('='), touch.size());
        const std::string name = touch.substr(0, words);
        if (!tapFound([&] { return allCalled(name); }, name)) return false;
        if (words < touch.size()) player_.type(touch.substr(words + 1)), rest();
        return true;
    });
}

// It doesn't ask for rest, so a button that is still moving counts too.
bool Resident::canTap(const std::string& name) const { return pointOnAny(allCalled(name)).has_value(); }

bool Resident::tapFound(const Search& search, const std::string& what)
{
    // Each try searches afresh, because nodes come and go while the screen changes. A point counts
    // only at rest, or the tap could miss a moving node. For something that never appears, the
    // waits add up to 25 * 0.3 = 7.5 seconds before it fails.
    for (int tries = 0; tries < 25; ++tries) {
        const std::vector<Node*> nodes = search();
        if (const auto point = Sight().isAtRest() ? pointOnAny(nodes) : std::nullopt) {
            if (std::getenv("LIFE_TRAIL")) std::fprintf(stderr, "%s -> %s\n", Sight().place().c_str(), what.c_str());
            // Asked before the tap, which may change the scene or open a dialog. That dialog is
            // kept in opened_, so that clearScreen doesn't count it as unasked.
            const bool isOnMap = Sight::scene() == GameNumber::ChapterMap && !Sight().dialog();
            player_.tap(*point);
            rest();
            if (isOnMap) {
                touchedOnMap_.insert(what);
                opened_ = Sight().dialog();
            }
            return true;
        }
        if (nodes.empty() || !dragTowards(nodes.front())) player_.wait(0.3);
    }
    return fail("she can't get at " + what);
}

// By the innermost list or map that it lies on.
bool Resident::dragTowards(Node* node)
{
    const std::vector<Sight::Spot> spots = Sight().spots();
    for (const Node* above = node->parent(); above; above = above->parent()) {
        const auto list = std::ranges::find(spots, above, &Sight::Spot::node);
        if (list == spots.end() || !list->takesDrags) continue;
        const Vec2 way = list->point - Player::middleOf(node);
        // One drag goes 400 at most: at a distance of 1000 the factor is 0.4, at 150 it is 1.
        // tapFound repeats it for the rest of the way. The inner max keeps a distance of 0 from
        // dividing by zero.
        player_.drag(list->point, list->point + way * std::min(1.f, 400 / std::max(way.length(), 1.f)), 0.8);
        player_.wait(0.6);
        return true;
    }
    return false;
}

void Resident::rest()
{
    // The first wait lets the effects of a touch begin, or the screen might still seem at rest.
    // Then it looks up to 50 times, 10 seconds in all, and goes on silently even if something
    // still moves.
    player_.wait(0.6);
    for (int glances = 0; glances < 50 && !Sight().isAtRest(); ++glances) player_.wait(0.2);
}

bool Resident::reaches(GameNumber scene)
{
    if (!player_.waitUntil([scene] { return Sight::scene() == scene; }))
        return fail("scene " + std::to_string(static_cast<int>(scene)) + " doesn't come");
    rest();
    return true;
}

bool Resident::fail(const std::string& what)
{
    const Sight sight;
    std::string message = what + " in " + sight.place() + "\nwithin reach:";
    for (const Sight::Spot& spot : sight.spots()) message += " " + spot.node->name();
    ADD_FAILURE() << message << "\ntexts: " << testing::PrintToString(player_.texts());
    // Static, so the numbers run on through all tests of the process and no picture replaces an
    // earlier one.
    static int pictures = 0;
    player_.takePicture("life-stuck-" + std::to_string(++pictures));
    return false;
}

// --- what comes unasked ---

void Resident::closeDialog()
{
    constexpr char LevelsPresent[] = "ChapterMap: popup_common019";
    if (Sight().place() == LevelsPresent && canTap("button_001")) tap("button_001");
    for (const char* button : {"item_detail", "title_close", "close", "return_close_btn"})
        if (canTap(button)) return void(tap(button));
    // Weak, because the tap may destroy the dialog. Only if the same one is still there does the
    // back key follow; without the check for null, two nulls would be equal and the key would
    // reach the bare scene.
    const Weak<Node> dialog = Sight().dialog();
    player_.tap(Beside);
    rest();
    if (dialog && dialog == Sight().dialog()) player_.pressBack();
    rest();
}

bool Resident::clearScreen()
{
    std::vector<std::string> queue;
    // Dialogs already seen: one that takes several rounds to close is queued once, and the one she
    // opened herself not at all. Each round handles one thing, a guide before a dialog, and only a
    // round that finds nothing ends the loop.
    std::vector<Weak<Node>> counted{opened_};
    for (int tries = 0; tries < 40; ++tries) {
        rest();
        if (guideModel().isRunning()) {
            pupil_.follow();
            if (testing::Test::HasFatalFailure()) return fail("the guide doesn't go on");
        } else if (ZvModalDialog* dialog = Sight().dialog()) {
            const bool isNew = std::ranges::count(counted, dialog, &Weak<Node>::get) == 0;
            if (isNew && Sight::scene() == GameNumber::ChapterMap && !canTap("item_detail"))
                queue.push_back(Sight().place());
            counted.emplace_back(dialog);
            closeDialog();
        } else if (player_.find("levelup_layer")) {
            player_.tap(Beside);
        } else {
            if (std::getenv("LIFE_TRAIL") && !queue.empty())
                std::fprintf(stderr, "POPUPS %s\n", testing::PrintToString(queue).c_str());
            if (queue.size() > longestQueue_.size()) longestQueue_ = queue;
            return true;
        }
    }
    return fail("the popups never end");
}

bool Resident::goHome()
{
    for (int tries = 0; tries < 12; ++tries) {
        if (!clearScreen()) return false;
        // Asked after clearing, so that the map is given back without popups.
        if (Sight::scene() == GameNumber::ChapterMap) return true;
        player_.pressBack();
    }
    return fail("she doesn't find the map");
}

// --- levels ---

bool Resident::goToChapter(int chapter)
{
    constexpr int FirstMaster = 101;
    // The chapter is compared before each gate, so one up to four gates away can be reached.
    for (int gates = 0; gates < 5; ++gates) {
        const auto* map = dynamic_cast<ChapterMap*>(PBase::getInstance());
        if (!map) break;
        const int here = map->getChapterId();
        if (here == chapter) return true;
        const char* way = here < chapter ? "next_chapter_button" : "prev_chapter_button";
        // Between normal and master chapters there is a button of its own: from 3 to 102 it is
        // "master_button", back again "normal_button". The remaining rounds go chapter by chapter.
        if ((here >= FirstMaster) != (chapter >= FirstMaster)) way = here < chapter ? "master_button" : "normal_button";
        if (!tap(way) || !reaches(GameNumber::ChapterMap) || !clearScreen()) return false;
    }
    return fail("chapter " + std::to_string(chapter) + " stays shut");
}

bool Resident::play(int level)
{
    SCOPED_TRACE("level " + std::to_string(level));
    // Level 312 is in chapter 3 and has "level_button_0012"; 305 has "level_button_005".
    if (!goToChapter(level / 100) || !tap({"level_button_00" + std::to_string(level % 100), "button_40001"}))
        return false;
    if (!reaches(GameNumber::Dialogue)) return false;
    const bool isOnlyStory = LevelInfoTemplate::find(level);
    return (isOnlyStory ? skipStory() : dressFor(level)) && reaches(GameNumber::ChapterMap) && goHome();
}

bool Resident::skipStory()
{
    for (int taps = 0; taps < 40 && Sight::scene() == GameNumber::Dialogue; ++taps) {
        if (canTap("branches_01_bg") ? !tap("branches_01_bg") : canTap("skip_button") && !tap("skip_button")) break;
        // Asked again, because the skip may have ended the story and the tap would then hit the
        // next scene. Outside a story the loop doesn't run and the result is true, so callers
        // needn't know whether one follows.
        if (Sight::scene() == GameNumber::Dialogue) player_.tap(Vec2{384, 600});
        rest();
    }
    return Sight::scene() != GameNumber::Dialogue || fail("the story doesn't end");
}

bool Resident::dressFor(int level)
{
    if (!skipStory() || !clearScreen()) return false;
    if (Sight::scene() == GameNumber::Room) { // unless a guide has led her through
        // A piece of 0 is an empty slot.
        for (const auto& [slot, piece] : bestOutfit(clothesFor(level), level).worn)
            if (piece != 0 && !wear(piece)) return false;
        if (!tap("submit_button") || !reaches(GameNumber::RatingNewScene)) return false;
    }
    return leaveResult();
}

bool Resident::leaveResult()
{
    for (int taps = 0; taps < 40 && Sight::scene() == GameNumber::RatingNewScene; ++taps) {
        if (Sight().dialog())
            closeDialog();
        else
            player_.tap(Beside);
        rest();
    }
    return skipStory();
}

bool Resident::wear(int itemId)
{
    if (!room()) return fail("this is no dressing room");
    const std::string name = "piece " + std::to_string(itemId);
    // The outfit is asked again after the touch, since a tap that landed doesn't prove that the
    // piece is on.
    return isWorn(itemId) || (pick(itemId) && (isWorn(itemId) || fail(name + " doesn't go on")));
}

bool Resident::pick(int itemId)
{
    if (!entryOf(itemId) && !openDrawerOf(itemId)) return false;
    // Looked up at each try, as the list may change meanwhile. A missing entry becomes an empty
    // list, never a null node.
    const auto entry = [itemId] {
        return entryOf(itemId) ? std::vector<Node*>{entryOf(itemId)} : std::vector<Node*>{};
    };
    return tapFound(entry, "piece " + std::to_string(itemId));
}

bool Resident::openDrawerOf(int itemId)
{
    static const std::map<int, std::string> drawers{{31, "hair"}, {32, "dress"}, {33, "top"},   {34, "bottom"},
                                                    {35, "coat"}, {36, "socks"}, {37, "socks"}, {38, "shoes"},
                                                    {46, "bag"},  {51, "makeup"}};
    static const std::map<int, std::string> accessories{{39, "head"},  {40, "ear"},   {41, "neck"},  {42, "neck"},
                                                        {43, "waist"}, {44, "wrist"}, {45, "wrist"}, {47, "hand"}};
    const int slot = itemId / 10000;
    // 360012 has slot 36 and gives "socks_icon", slot 39 "head_icon", and a slot in neither table
    // "special_icon".
    const std::string drawer = (drawers.contains(slot)       ? drawers.at(slot)
                                : accessories.contains(slot) ? accessories.at(slot)
                                                             : "special") +
                               "_icon";
    // From an open drawer to an accessory she goes back until "access_icon" is in reach, then
    // through it to the drawer.
    for (int steps = 0; steps < 4 && !canTap(drawer); ++steps)
        if (!tap(canTap("access_icon") && !drawers.contains(slot) ? "access_icon" : "back_block")) return false;
    if (!tap(drawer)) return false;

    // A drawer of several slots unfolds one at a time.
    const DressType type = ItemTypeToDressType(slot);
    const std::vector<DressType> slots = getDressTypesByScrollType(DressTypeToRoomScrollType(type));
    // The buttons are taken to stand in the order of the slots. An index beyond them gives an
    // empty list, and tapFound waits.
    const auto index = static_cast<std::size_t>(std::ranges::find(slots, type) - slots.begin());
    const auto button = [index] {
        const std::vector<Node*> buttons = allCalled("slot_icon");
        return index < buttons.size() ? std::vector{buttons[index]->parent()} : std::vector<Node*>{};
    };
    return entryOf(itemId) || tapFound(button, "slot " + std::to_string(slot));
}
