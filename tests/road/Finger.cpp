/*
 * Plays the game like a curious finger and remembers what came of it. A Place is a page or a
 * dialog, and its Deeds are the things that can be done there. One step finds the place, looks
 * around, chooses a deed, brings it into sight, performs it, waits for the screen to settle and
 * learns from the result. What was learned decides the next choice: little-tried deeds come first,
 * and known ways lead to seldom visited pages. Places and deeds point to each other across steps,
 * so they must keep their addresses once they are in the maps.
 */
#include "tests/road/Finger.h"

#include "Classes/common/widgets/TextButton.h"
#include "Classes/game/scene/SceneTable.h"
#include "Classes/game/scene/dressup/RoomBase.h"
#include "Classes/game/scene/figure/RoomModel.h"
#include "Classes/game/util/levels/Scorer.h"
#include "engine/graphics/View.h"
#include "engine/text/Keyboard.h"
#include "engine/text/Label.h"
#include "framework/lists/QzScrollLayer.h"
#include "framework/nodes/QzSprite.h"
#include "framework/nodes/ZvModalDialog.h"
#include "tests/support/Sight.h"

namespace {

// A distance this small counts as arrived, both when a list is moved and when it is judged to be
// seen to its end.
constexpr float Slack = 20;

// Counters and prices change all the time. Without their digits "Gold 120" and "Gold 95" read
// alike and don't become two deeds.
std::string withoutDigits(std::string text)
{
    std::erase_if(text, [](char letter) { return letter >= '0' && letter <= '9'; });
    return text;
}

std::string nameOf(const Node* node)
{
    // A nameless node borrows the name of its nearest named ancestor, with one slash for each
    // level between them: a nameless child of a nameless child of "panel" is "panel//".
    if (!node->name().empty() || !node->parent()) return node->name();
    return nameOf(node->parent()) + "/";
}

std::string wordsOn(const Node* node)
{
    // A hidden node hides its children too, so the whole branch adds nothing.
    if (!node->isVisible()) return {};
    std::string words;
    if (const auto* label = dynamic_cast<const HasText*>(node)) words = withoutDigits(label->text()).substr(0, 20);
    for (const Ref<Node>& child : node->children()) words += wordsOn(child);
    return words;
}

std::string picturesOn(const Node* node)
{
    std::string pictures;
    // Any number will do that is the same for the same picture within one run; the names built
    // from it are not meant to last longer.
    if (const auto* sprite = dynamic_cast<const QzSprite*>(node))
        pictures = std::to_string(std::hash<std::string>{}(sprite->getSpriteFileName()) % 10007);
    for (const Ref<Node>& child : node->children()) pictures += picturesOn(child);
    return pictures;
}

// How far a list has been moved on from its start, and how far it can be.
float scrolled(const QzScrollLayer& list)
{
    // The two directions start at opposite ends. With positions from -300 to 0, a horizontal list
    // at -100 has moved by 100 and a vertical one by 200.
    return list.isHorizontal() ? list.getMaxPosition() - list.x() : list.y() - list.getMinPosition();
}
float scrollable(const QzScrollLayer& list) { return list.getMaxPosition() - list.getMinPosition(); }
float viewOf(const QzScrollLayer& list)
{
    return list.isHorizontal() ? list.getScrollRect().width : list.getScrollRect().height;
}

const QzScrollLayer* listAround(const Node* node)
{
    while (node && !dynamic_cast<const QzScrollLayer*>(node)) node = node->parent();
    return static_cast<const QzScrollLayer*>(node);
}

// What tells it from the other entries of its list: the words there, or else its pictures.
std::string looksOf(const Node* node)
{
    // Climbs from the node to the content of its list item, so that a button is told apart by the
    // words of its whole entry. Outside a list the node stands for itself.
    const Node* entry = node;
    if (const QzScrollLayer* list = listAround(node))
        while (entry != list && !std::ranges::count(list->getItems(), entry, &QzScrollItem::getContentNode))
            entry = entry->parent();
    // If the climb ended at the list, the node belongs to no item. The words of the whole list
    // would be the same for many nodes, so its own are taken.
    const std::string words = wordsOn(dynamic_cast<const QzScrollLayer*>(entry) ? node : entry);
    return (words.empty() ? picturesOn(node) : words).substr(0, 60);
}

bool leadsBack(const std::string& deed)
{
    // Looked for anywhere in the name of a deed. "Not now" is the label of a button, which is part
    // of the name because buttons with words carry them there.
    constexpr const char* signs[] = {"back key", "back_button", "btn_back", "_close", "close_", "Not now"};
    return std::ranges::any_of(signs, [&](const char* sign) { return deed.find(sign) != deed.npos; });
}

bool isInRoom() { return dynamic_cast<RoomBase*>(PBase::getInstance()) && !Sight().dialog(); }

bool isUndressed()
{
    // The check for a room has to come first, as the cast after it relies on it.
    return isInRoom() && !Scorer::validate(static_cast<RoomBase*>(PBase::getInstance())->getRoomModel()->outfit());
}

} // namespace

// A room offers more to her once she is dressed.
Finger::Place& Finger::here()
{
    // A place is named after its scene, with a dialog added behind a colon. A dressed player makes
    // a second page of the same room, with deeds and counts of its own.
    const std::string name = Sight().place();
    Place& page = places_[name.substr(0, name.find(':')) + (isInRoom() && !isUndressed() ? " dressed" : "")];
    if (!page.page) {
        // A page points to itself and a dialog to the page below it; this is how the two are told
        // apart elsewhere. The counter in siblings is shared by the pages of one scene.
        page.page = &page;
        page.siblings = &pagesIn_[Sight::scene()];
        ++*page.siblings;
    }
    // The chapter map is the root from which depths are counted; learn() sets the others from it.
    if (name == sceneName(GameNumber::ChapterMap)) page.depth = 0;
    if (name.find(':') == name.npos) return page;
    const bool asks = name.find(": popup_") != name.npos; // now this, now that
    Place& dialog = places_[asks ? name + ' ' + wordsOn(Sight().dialog()).substr(0, 20) : name];
    dialog.page = &page;
    return dialog;
}

bool Finger::lookAround(Place& place, Deed* shownBy)
{
    bool isNew = false;
    std::set<const Deed*> known;
    // Takes the position from every deed and remembers which had one. Those found again below get
    // a new one, so a deed without a point is out of sight.
    for (auto& [name, deed] : place.deeds)
        if (std::exchange(deed.point, {})) known.insert(&deed);
    const auto offer = [&](auto kind, const std::string& name, Vec2 point) -> Deed& {
        Deed& deed = place.deeds[name];
        deed.kind = kind;
        deed.name = name;
        // Shared by the deeds with the same first word: "cell/ Rose" and "cell/ Lily" both use the
        // counter of "cell/".
        deed.dull = &place.dull[name.substr(0, name.find(' '))];
        deed.point = point;
        if (known.contains(&deed)) return deed;
        isNew = true;
        // Noted when a deed comes into sight, not while it stays there. Without a known cause, an
        // older way is kept.
        if (shownBy) deed.shownBy = shownBy;
        return deed;
    };
    // The empty braces make a point at the origin, not the lack of one, so the back key counts as
    // in sight.
    offer(Deed::Back, "back key", {});
    if (isUndressed()) offer(Deed::Dress, "gets dressed", {});
    const std::vector<Sight::Spot> spots = Sight().spots();
    std::map<std::string, int> namesakes;
    // Counted in a pass of its own, because a name has to be known as repeated before the first of
    // its bearers gets its deed.
    for (const Sight::Spot& spot : spots) ++namesakes[nameOf(spot.node)];
    std::map<const Node*, Deed*> lists;
    for (const Sight::Spot& spot : spots) {
        const std::string name = nameOf(spot.node);
        if (const auto* list = dynamic_cast<QzScrollLayer*>(spot.node); list && spot.takesDrags) {
            Deed& scroll = *(lists[list] = &offer(Deed::Scroll, name + " scrolled", spot.point));
            // On to what hasn't been seen yet, and later to anywhere.
            float seen = 0;
            // seen is the farthest position at which an entry was found. With a view of 500 and an
            // end of 1000, the goals are 400, 800 and 1000, and after that any position. Moving by
            // 0.8 of the view leaves an overlap, so entries at the edge aren't skipped.
            for (const auto& [entry, deed] : place.deeds)
                if (deed.shownBy == &scroll) seen = std::max(seen, deed.scrolled);
            const float end = scrollable(*list);
            scroll.scrolled = seen < end - Slack ? std::min(seen + 0.8f * viewOf(*list), end)
                                                 : end * static_cast<float>(between(0, 100)) / 100;
        } else if (spot.takesDrags) {
            const auto far = static_cast<float>(between(-600, 600));
            offer(Deed::Drag, name + " dragged", spot.point).by = between(0, 1) ? Vec2{far, 0} : Vec2{0, far};
        }
        if (!spot.takesTaps) continue;
        // Equal names need their looks added to be told apart. Very tall nodes are left out of
        // this.
        const bool isEntry = namesakes[name] > 1 && spot.node->contentSize().height < 700;
        const bool hasWords = dynamic_cast<TextButton*>(spot.node);
        Deed& tap = offer(Deed::Tap, isEntry || hasWords ? name + " " + looksOf(spot.node) : name, spot.point);
        tap.hasWords = hasWords;
        // Works for lists that came earlier in spots(), so a list has to precede its entries. The
        // position is renewed even for known deeds, because reveal() uses it to bring them back.
        if (const auto list = lists.find(listAround(spot.node)); list != lists.end()) {
            tap.shownBy = list->second;
            tap.scrolled = scrolled(static_cast<const QzScrollLayer&>(*list->first));
        }
    }
    return isNew;
}

void Finger::doSomething()
{
    if (Keyboard::user() && between(0, 2) > 0) type();
    // In 4 of 100 steps nothing is chosen. Such a step teaches nothing either, as its effect
    // belongs to no deed.
    if (between(1, 100) <= 4) return fumble();

    Place& place = here();
    lookAround(place);
    // Counted before acting, so that learn() can tell whether a scroll brought up entries not met
    // before.
    const std::size_t known = place.deeds.size();
    Deed& deed = choose(place);
    note(deed.name);
    if (reveal(place, deed)) {
        perform(deed);
        if (between(1, 100) <= 5) perform(deed); // now and then a finger is quicker than the screen
        settle();
    }
    // Also done when the deed couldn't be brought into sight. It still costs a try, so the same
    // deed isn't chosen over and over.
    learn(place, deed, known);
}

void Finger::headFor(GameNumber scene)
{
    goal_ = &places_[sceneName(scene)];
    // Enough for this choice and the next: choose() counts down to 1 and then 0, and drops the
    // goal at the third call.
    patience_ = 2;
    doSomething();
}

Finger::Deed& Finger::choose(Place& here)
{
    constexpr int StepsAtOnce = 4, Patience = 12;
    // A goal that wasn't reached in time is charged four steps, which makes it look visited, so
    // that leastVisited() turns to others.
    if (goal_ && --patience_ < 0) std::exchange(goal_, nullptr)->steps += StepsAtOnce; // there may be no way any more
    if (goal_ == &here) goal_ = nullptr;
    if (!goal_) {
        ++here.page->steps;
        Place& least = leastVisited();
        // Moves on when this page is more than four visits ahead of the least visited one; a
        // smaller lead is tolerated.
        if (here.page->visits() > least.visits() + StepsAtOnce) goal_ = &least;
        patience_ = Patience;
    }
    if (Deed* habit = habitAt(here)) return *habit;
    // True in three of five cases, but not in a dialog, which would otherwise hold up the way to
    // the goal.
    const bool lingers = here.page == &here && between(0, 4) > 1; // there is something to try on the way, too
    if (Deed* step = goal_ && !lingers ? towardsGoal(here) : nullptr) return *step;
    std::vector<Deed*> possible;
    for (auto& [name, deed] : here.deeds)
        if (deed.isPossible()) possible.push_back(&deed);
    // min_element takes the first of equals, so without shuffling the order of names would decide.
    std::ranges::shuffle(possible, random_);
    return **std::ranges::min_element(possible, {}, [](const Deed* deed) {
        // Leading back counts as one more try: an untried close button ranks behind an untried
        // tap, but level with one tried once. Among equals, buttons with words come first, then
        // deeds in sight.
        const int tries = deed->tries + *deed->dull + leadsBack(deed->name);
        return std::tuple(tries, !deed->hasWords, !deed->point);
    });
}

// Chance alone would hardly ever get to the end of a story, or to a result.
Finger::Deed* Finger::habitAt(Place& here)
{
    // Each name found in sight has a chance of one in four, and the earlier ones are asked first.
    for (const char* name : {"skip_button", "gets dressed", "submit_button"})
        if (const auto deed = here.deeds.find(name);
            deed != here.deeds.end() && deed->second.point && between(0, 3) == 0)
            return &deed->second;
    return nullptr;
}

// Of the pages that it knows a way to.
Finger::Place& Finger::leastVisited()
{
    std::vector<Way> ways = waysFrom(places_[sceneName(GameNumber::ChapterMap)]);
    // Dialogs are dropped, since they can't be counted on to appear again; a page is recognised by
    // pointing to itself.
    std::erase_if(ways, [](const Way& way) { return way.to->page != way.to; });
    std::ranges::shuffle(ways, random_);
    return *std::ranges::min_element(ways, {}, [](const Way& way) { return way.to->visits(); })->to;
}

std::vector<Finger::Way> Finger::waysFrom(Place& start)
{
    std::vector<Way> ways;
    const auto add = [&](Place* to, Deed* firstStep) {
        if (std::ranges::find(ways, to, &Way::to) == ways.end()) ways.push_back({to, firstStep});
    };
    add(&start, nullptr);
    // A breadth-first search in which ways is both the queue and the list of places seen, so
    // circles end by themselves. An index and a copy are used because adding may move the
    // elements.
    for (std::size_t i = 0; i < ways.size(); ++i) {
        const auto [place, firstStep] = ways[i];
        add(place->page, firstStep); // once its dialog is closed
        // Follows deeds that lead deeper and still work. Each way keeps the deed it began with: if
        // x leads from A to B and y from B to C, then C is stored with x, the step to take now.
        for (auto& [name, deed] : place->deeds)
            if (deed.ledTo && deed.ledTo->depth > place->depth && !leadsBack(name) && works(deed))
                add(deed.ledTo, i == 0 ? &deed : firstStep);
    }
    return ways;
}

Finger::Deed* Finger::towardsGoal(Place& here)
{
    const std::vector<Way> ways = waysFrom(here);
    // A way without a first step means that the dialog here has to be closed first, so it falls
    // through to going back.
    if (const auto way = std::ranges::find(ways, goal_, &Way::to); way != ways.end() && way->firstStep)
        return way->firstStep;
    if (here.depth == 0) ++std::exchange(goal_, nullptr)->steps; // it was wrong about the way
    // When the last attempt to go back was answered with a dialog, going back again would just
    // dismiss it. Returning nothing lets choose() try its other buttons.
    if (here.depth == 0 || isAsked_) return nullptr;
    // Takes the way back that has failed least often in a row, and tosses a coin among equals.
    Deed* back = nullptr;
    for (auto& [name, deed] : here.deeds)
        if (deed.point && leadsBack(name) &&
            (!back || deed.inVain < back->inVain || (deed.inVain == back->inVain && between(0, 1))))
            back = &deed;
    return back && works(*back) ? back : nullptr;
}

// In the way it came into sight before, unless that works no more.
bool Finger::reveal(Place& place, Deed& deed)
{
    if (deed.point) return true;
    // The way is forgotten before it is tried, and lookAround() notes it again if it works. This
    // keeps a broken way from being used twice and stops the recursion if deeds refer to each
    // other in a circle.
    Deed* by = std::exchange(deed.shownBy, nullptr);
    if (!by || !reveal(place, *by)) return false;
    // Moves to where this deed was seen, not to the position the scroll would choose for itself.
    if (by->kind == Deed::Scroll)
        scroll(*by, deed.scrolled);
    else
        perform(*by);
    settle();
    // The step led somewhere else, where the deed and its position mean nothing.
    if (&here() != &place) return false;
    lookAround(place, by);
    return deed.point.has_value();
}

void Finger::perform(const Deed& deed)
{
    // Taps, drags and scrolls need a position, so the deed must be in sight. doSomething() ensures
    // this by calling reveal() first.
    switch (deed.kind) {
    case Deed::Tap:
        return between(1, 100) <= 3 ? player_.press(*deed.point, 0.8) : player_.tap(*deed.point);
    case Deed::Drag:
        return player_.drag(*deed.point, *deed.point + deed.by, 0.2);
    case Deed::Scroll:
        return scroll(deed, deed.scrolled);
    case Deed::Back:
        return player_.pressBack();
    case Deed::Dress:
        return getDressed();
    }
}

void Finger::scroll(const Deed& deed, float goal)
{
    for (int swipes = 0; swipes < 12; ++swipes) {
        // Looked up again for each swipe, as the list may have moved or vanished after the last
        // one.
        const std::vector<Sight::Spot> spots = Sight().spots();
        const auto spot = std::ranges::find_if(spots, [&](const Sight::Spot& one) {
            return one.takesDrags && dynamic_cast<QzScrollLayer*>(one.node) &&
                   nameOf(one.node) + " scrolled" == deed.name;
        });
        if (spot == spots.end()) return;
        const auto& list = static_cast<const QzScrollLayer&>(*spot->node);
        // The goal is cut to what the list allows now, since it may have become shorter since the
        // goal was noted.
        const float left = std::clamp(goal, 0.f, scrollable(list)) - scrolled(list);
        if (std::abs(left) < Slack) return;
        // One swipe covers 500 at most. For a goal 1200 away the first is a fast one, and the rest
        // is measured anew after each.
        const float far = std::clamp(left, -500.f, 500.f);
        player_.drag(spot->point, spot->point + (list.isHorizontal() ? Vec2{-far, 0} : Vec2{0, far}),
                     std::abs(left) > 1000 ? 0.1 : 0.3); // a fast one flings it further
        player_.wait(0.3);
    }
}

void Finger::learn(Place& before, Deed& deed, std::size_t known)
{
    // Has to be counted before here(), which adds a place it doesn't know.
    const std::size_t places = places_.size();
    Place& now = here();
    const bool stays = &now == &before;
    // Looking around comes first in the condition, so the new place is taken in even when the move
    // alone already counts as a change. The deed is named as the cause just when the finger is
    // still in the same place.
    const bool changes = lookAround(now, stays ? &deed : nullptr) || !stays;
    const bool showsMore = deed.kind == Deed::Scroll && before.deeds.size() > known;
    deed.tries = showsMore ? 0 : deed.tries + 1;
    deed.inVain = changes ? 0 : deed.inVain + 1;
    // A find makes the whole group interesting again. A first tap that leads nowhere has the
    // opposite effect: after three such entries, the untried ones of that group rank as if tried
    // three times.
    if (showsMore || places_.size() > places)
        *deed.dull = 0;
    else if (deed.tries == 1 && deed.kind == Deed::Tap && stays)
        ++*deed.dull;
    if (!stays) deed.ledTo = &now;
    // Set when going back from a page brought up a dialog on that same page; towardsGoal() reads
    // it in the next step.
    isAsked_ = leadsBack(deed.name) && before.page == &before && now.page == &before && !stays;
    // Keeps the shortest distance found so far: a place reached from depth 1 gets 2, and 1 if a
    // way from the map turns up later.
    now.depth = std::min(now.depth, before.depth + 1);
    if (places_.size() == places) return;
    if (now.page != before.page) ++before.page->finds;
    player_.colorAt({}); // each place is drawn once
}

// What the screen asks for, or whatever comes to mind.
void Finger::type()
{
    std::string text;
    // Takes the word after " type ", six characters long: "Please type ROSE here" gives "ROSE". If
    // no blank follows, the rest of the text is taken. One time in four the hint is ignored.
    for (const std::string& shown : player_.texts())
        if (const auto word = shown.find(" type "); word != shown.npos && between(0, 3) > 0)
            text = shown.substr(word + 6, shown.find(' ', word + 6) - word - 6);
    // Besides plain names, these try the limits of an input field: nothing at all, markup, quotes
    // and format signs, and 300 wide letters.
    const std::string texts[] = {"Lina", "200001", "a", "", "<b>%s 'é' \"\\", std::string(300, 'W'), "rose"};
    if (text.empty()) text = texts[between(0, std::size(texts) - 1)];
    note("types " + text.substr(0, 20));
    player_.type(text);
    for (auto& [name, deed] : here().deeds) // what was refused may be taken now
        if (deed.hasWords) deed.tries = *deed.dull = 0;
}

void Finger::getDressed()
{
    for (const char* name : {"back_block", "dress_icon"}) {
        // What isn't on the screen is passed over, so this works from whichever of the menus is
        // open.
        if (!player_.find(name)) continue;
        player_.tap(name);
        player_.wait(0.6);
    }
    const Size screen = View::get().windowSize();
    player_.tap(Vec2{screen.width - 128, screen.height - 263}); // the first of the list
}

// Without aiming.
void Finger::fumble()
{
    const Size screen = View::get().windowSize();
    const auto anywhere = [&] {
        // At most 99 hundredths of each side, so the point stays within the screen.
        return Vec2{screen.width * between(0, 99) / 100, screen.height * between(0, 99) / 100};
    };
    const Vec2 point = anywhere();
    note("fumbles at " + std::to_string(static_cast<int>(point.x)) + "," + std::to_string(static_cast<int>(point.y)));
    if (between(0, 2) > 0)
        player_.tap(point);
    else
        player_.drag(point, anywhere(), 0.2);
    settle();
}

// Until a scene is there, and a dialog has come or gone.
void Finger::settle()
{
    // Waits before the first glance, since the screen may still look at rest when what was done
    // hasn't begun to show.
    player_.wait(0.1);
    // Gives up after 30 glances, about three seconds, so that an endless animation can't hold up
    // the run.
    for (int glances = 0; glances < 30 && !Sight().isAtRest(); ++glances) player_.wait(0.1);
    if (std::exchange(scene_, Sight::scene()) != Sight::scene()) player_.wait(0.2); // its buttons are still coming
}

void Finger::note(const std::string& what)
{
    // Written before the deed is performed, so the last line tells what led to a crash.
    trail_.push_back(Sight().place() + " -> " + what);
    if (std::getenv("ROAM_TRAIL")) std::fprintf(stderr, "%s\n", trail_.back().c_str());
    // Keeps the last 25 lines, enough to retrace the way without growing during a long run.
    if (trail_.size() > 25) trail_.pop_front();
}

std::string Finger::trail() const
{
    std::string all;
    for (const std::string& line : trail_) all += "\n    " + line;
    return all;
}
