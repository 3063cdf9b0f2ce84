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
#include "tests/road/Sight.h"

namespace {

constexpr float PerStepOfTheWay = 0.88f;
constexpr float LongestDrag = 500; // lists that have to go further are flung

std::string withoutDigits(std::string text)
{
    std::erase_if(text, [](char letter) { return letter >= '0' && letter <= '9'; });
    return text;
}

std::string nameOf(const Node* node)
{
    if (!node->name().empty() || !node->parent()) return node->name();
    return nameOf(node->parent()) + "/";
}

// What tells it from the other entries of its list: its words, or else its pictures.
std::string looksOf(const Node* node)
{
    if (!node->isVisible()) return {};
    std::string looks;
    if (const auto* label = dynamic_cast<const HasText*>(node)) looks = withoutDigits(label->text()).substr(0, 16);
    if (const auto* sprite = dynamic_cast<const QzSprite*>(node))
        looks = std::to_string(std::hash<std::string>{}(sprite->getSpriteFileName()) % 10007);
    for (const Ref<Node>& child : node->children()) looks += looksOf(child);
    return looks;
}

// How far a list has been moved on from its start, and how far it can be.
float scrolled(const QzScrollLayer& list)
{
    return list.isHorizontal() ? list.getMaxPosition() - list.x() : list.y() - list.getMinPosition();
}
float scrollable(const QzScrollLayer& list) { return list.getMaxPosition() - list.getMinPosition(); }

const QzScrollLayer* listAround(const Node* node)
{
    while (node && !dynamic_cast<const QzScrollLayer*>(node)) node = node->parent();
    return static_cast<const QzScrollLayer*>(node);
}

bool isInRoom() { return dynamic_cast<RoomBase*>(PBase::getInstance()) && !Sight().dialog(); }

bool isUndressed()
{
    return isInRoom() && !Scorer::validate(static_cast<RoomBase*>(PBase::getInstance())->getRoomModel()->outfit());
}

// A room offers more to her once she is dressed.
std::string placeName() { return Sight().place() + (isInRoom() && !isUndressed() ? " dressed" : ""); }

// The scene, or the page of an event, without its dialogs.
std::string pageOf(const std::string& place) { return place.substr(0, place.find(':')); }

// A dialog is the same screen wherever it opens, unless it is one of those that ask whatever they are told to.
std::string screenOf(const std::string& place)
{
    const auto colon = place.find(':');
    return colon == place.npos || place.find(": popup_") != place.npos ? place : place.substr(colon);
}

} // namespace

Finger::Place& Finger::here()
{
    const std::string name = placeName();
    Place& place = places_[name];
    place.stepsHere = &stepsOn_[screenOf(name)];
    place.page = pageOf(Sight().place());
    place.scene = &scenes_[Sight::scene()];
    place.scene->pages.insert(place.page);
    way_.erase(name == sceneName(GameNumber::ChapterMap) ? way_.begin() : std::ranges::find(way_, &place), way_.end());
    way_.push_back(&place);
    place.depth = std::min(place.depth, way_.size());
    return place;
}

std::vector<Finger::Gesture> Finger::lookAround(Place& place)
{
    std::vector<Gesture> gestures;
    std::vector<std::tuple<const QzScrollLayer*, Deed*, std::size_t>> lists;
    place.offered.clear();
    const auto offer = [&](const std::string& kind, const std::string& which, const Gesture& gesture) -> Deed& {
        Deed& deed = place.deeds[kind + which];
        deed.name = kind + which;
        deed.appeal = 1;
        for (const char* sign : {"back key", "back_button", "btn_back", "close"})
            deed.leadsBack |= kind.find(sign) != kind.npos;
        deed.kindHere = &place.kinds[withoutDigits(kind)];
        deed.kindAnywhere = gesture.kind == Gesture::Drag ? deed.kindHere : &kinds_[kind];
        place.offered.push_back(&deed);
        gestures.push_back(gesture);
        return deed;
    };
    const std::vector<Sight::Spot> spots = Sight().spots();
    std::map<std::string, int> namesakes;
    for (const Sight::Spot& spot : spots) ++namesakes[nameOf(spot.node)];
    for (const Sight::Spot& spot : spots) {
        const std::string name = nameOf(spot.node);
        if (dynamic_cast<TextButton*>(spot.node)) { // its words mean something else in each place
            Deed& deed = offer("'" + looksOf(spot.node) + "'", "", {Gesture::Tap, spot.point, {}});
            deed.kindAnywhere = deed.kindHere;
            deed.appeal = 3;
        } else if (spot.takesTaps) {
            const bool isEntry = namesakes[name] > 1 && spot.node->contentSize().height < 700;
            const std::string which = isEntry ? " " + looksOf(spot.node).substr(0, 90) : "";
            Deed& deed = offer(name, which, {Gesture::Tap, spot.point, {}});
            if (spot.hasDot) deed.appeal = 2;
            if (const QzScrollLayer* list = isEntry ? listAround(spot.node) : nullptr) {
                deed.list = &place.lists[nameOf(list)];
                deed.placeInList = scrolled(*list);
            }
        }
        if (!spot.takesDrags) continue;
        const float far = static_cast<float>(between(0, 7) > 0 ? between(200, 600) : -between(200, 600));
        const Gesture gesture{Gesture::Drag, spot.point, between(0, 1) ? Vec2{-far, 0} : Vec2{0, far}};
        Deed& drag = offer(name + " dragged", "", gesture);
        drag.appeal = 0.8f;
        if (const auto* list = dynamic_cast<QzScrollLayer*>(spot.node))
            lists.emplace_back(list, &drag, gestures.size() - 1);
    }
    offer("back key", "", {Gesture::Back, {}, {}});
    for (const auto& [list, drag, number] : lists) gestures[number].by = explore(place, *list, *drag);
    return gestures;
}

Vec2 Finger::explore(Place& place, const QzScrollLayer& list, Deed& drag)
{
    constexpr float Slack = 5;
    const float view = list.isHorizontal() ? list.getScrollRect().width : list.getScrollRect().height;
    const float now = scrolled(list);
    List& known = place.lists[nameOf(&list)];
    if (now <= known.seenUpTo + view) known.seenUpTo = std::max(known.seenUpTo, now); // else it was flung past some
    float goal = known.seenUpTo + 0.8f * view;
    drag.towards = nullptr;
    drag.appeal = 2;
    if (known.seenUpTo + Slack > scrollable(list)) {
        for (const auto& [name, deed] : place.deeds)
            if (deed.list == &known && std::ranges::count(place.offered, &deed) == 0 &&
                (!drag.towards || promiseOf(place, deed) > promiseOf(place, *drag.towards)))
                drag.towards = &deed;
        goal = drag.towards ? drag.towards->placeInList : static_cast<float>(between(0, 1)) * scrollable(list);
        drag.appeal = 0.2f;
    }
    const float far = std::clamp(goal - now, -LongestDrag, LongestDrag);
    return list.isHorizontal() ? Vec2{-far, 0} : Vec2{0, far};
}

float Finger::promiseOf(const Place& place, const Deed& deed) const
{
    const float tries = 1.f + deed.tries, dull = 1.f + std::max(deed.kindHere->dullTries, deed.kindAnywhere->dullTries);
    const float stale = *place.stepsHere / stepsUntilHalfAsNew(),
                enough = place.scene->steps / stepsUntilEnough(*place.scene);
    const float fruitful = 1 + static_cast<float>(std::min(deed.kindAnywhere->surprises, 4)) / 4;
    const float novelty = deed.appeal * fruitful / (tries * tries * dull * (1 + stale * stale) * (1 + enough));
    const bool leadsOn = deed.ledTo && deed.ledTo->depth > place.depth; // no detours
    const float further = leadsOn ? deed.trust * deed.ledTo->promise : 0;
    const float outOfSight = deed.towards ? promiseOf(place, *deed.towards) / (1.f + deed.inVain) : 0;
    return std::max(novelty, PerStepOfTheWay * std::max(further, outOfSight));
}

std::size_t Finger::choose(const Place& here)
{
    constexpr int LongestWay = 12;
    constexpr float Homesickness = 0.6f; // what is at hand is worth more than what lies behind
    for (auto& [name, place] : places_) place.promise = 0;
    for (int step = 0; step < LongestWay; ++step)
        for (auto& [name, place] : places_)
            for (const Deed* deed : place.offered) place.promise = std::max(place.promise, promiseOf(place, *deed));
    float behind = 0;
    for (const Place* place : way_)
        if (place != &here) behind = std::max(behind, place->promise) * PerStepOfTheWay;

    std::vector<float> lures;
    for (const Deed* deed : here.offered) {
        const float wayBack = Homesickness * behind * deed->trust * std::pow(0.25f, static_cast<float>(deed->inVain));
        lures.push_back(std::max(promiseOf(here, *deed), deed->leadsBack ? wayBack : 0) * between(92, 100));
    }
    return std::ranges::max_element(lures) - lures.begin();
}

void Finger::doSomething()
{
    ++steps_;
    if (Keyboard::user() && between(0, 2) > 0) type();
    if (between(1, 100) <= 4) return fumble();
    if (followHabit()) return settle();

    Place& place = here();
    const std::vector<Gesture> gestures = lookAround(place);
    const std::size_t chosen = choose(place);
    Deed& deed = *place.offered[chosen];
    note(deed.name);
    perform(gestures[chosen]);
    // Now and then a second finger is quicker than the screen.
    if (between(1, 100) <= 6) {
        const std::size_t other = between(0, 1) ? chosen : between(0, static_cast<int>(gestures.size()) - 1);
        note("at once " + place.offered[other]->name);
        perform(gestures[other]);
        if (other != chosen) return settle();
    }
    settle();
    learn(place, deed, gestures[chosen]);
}

void Finger::learn(Place& before, Deed& deed, const Gesture& gesture)
{
    const std::size_t places = places_.size(), screens = stepsOn_.size();
    const std::size_t known = before.deeds.size();
    const bool isBehind = std::ranges::count(way_, &places_[placeName()]) > 0;
    Place& now = here();
    deed.leadsBack = isBehind && &now != &before;
    deed.ledTo = isBehind ? nullptr : &now;

    deed.inVain = &now == &before ? deed.inVain + 1 : 0;

    // A way that leads to nothing untried is one that goes round in circles.
    deed.trust *= 0.7f;
    for (auto& [name, other] : before.deeds) other.trust = std::min(1.f, other.trust + 0.01f);
    followed_.push_back(&deed);
    if (deed.tries == 0)
        for (Deed* step : std::exchange(followed_, {})) step->trust = 1;

    lookAround(now);
    const bool showsMore = gesture.kind == Gesture::Drag && before.deeds.size() > known;
    if (showsMore) deed.inVain = 0;
    for (Kind* kind : {deed.kindHere, deed.kindAnywhere}) {
        const bool surprises = !deed.leadsBack && &now != &before && kind->ledTo.insert(now.stepsHere).second;
        if (surprises || showsMore)
            kind->dullTries = 0, ++kind->surprises;
        else if (deed.tries == 0)
            ++kind->dullTries, kind->surprises = 0; // once more says nothing about the others
        if (deed.kindHere == deed.kindAnywhere) break;
    }
    deed.tries = showsMore ? 0 : deed.tries + 1;
    const bool passesThrough = before.page != now.page;
    if (before.depth > 1 && !passesThrough) { // one doesn't tire of the map
        ++before.scene->steps;
        if (stepsOn_.size() > screens)
            *before.stepsHere = 0;
        else if (!showsMore)
            ++*before.stepsHere;
    }
    if (places_.size() > places) player_.colorAt({}); // each place is drawn once
}

void Finger::perform(const Gesture& gesture)
{
    switch (gesture.kind) {
    case Gesture::Tap:
        return between(1, 100) <= 3 ? player_.press(gesture.point, 0.8) : player_.tap(gesture.point);
    case Gesture::Drag:
        return player_.drag(gesture.point, gesture.point + gesture.by,
                            std::max(std::abs(gesture.by.x), std::abs(gesture.by.y)) < LongestDrag ? 0.3 : 0.1);
    case Gesture::Back:
        return player_.pressBack();
    }
}

// Chance alone would hardly ever get to the end of a story, or to a result.
bool Finger::followHabit()
{
    const auto tapsOn = [this](const char* name, int percent) {
        if (const Node* button = player_.find(name); !button || !Sight().pointOn(button) || between(1, 100) > percent)
            return false;
        note(name);
        player_.tap(name);
        player_.wait(0.4);
        return true;
    };
    if (Sight::scene() == GameNumber::Dialogue) return tapsOn("skip_button", 70) || listens();
    if (Sight::scene() == GameNumber::Room && isInRoom() && !isUndressed()) return tapsOn("submit_button", 25);
    if (!isUndressed() || between(1, 100) > 40) return false;
    getDressed();
    return true;
}

bool Finger::listens()
{
    if (between(0, 2) == 0) return false;
    player_.wait(0.5);
    return true;
}

// What the screen asks for, or whatever comes to mind.
void Finger::type()
{
    std::string text;
    for (const std::string& shown : player_.texts())
        if (const auto word = shown.find(" type "); word != shown.npos && between(0, 3) > 0)
            text = shown.substr(word + 6, shown.find(' ', word + 6) - word - 6);
    const std::string texts[] = {"Lina", "200001", "a", "", "<b>%s 'é' \"\\", std::string(300, 'W'), "rose"};
    if (text.empty()) text = texts[between(0, std::size(texts) - 1)];
    note("types " + text.substr(0, 20));
    player_.type(text);
}

void Finger::getDressed()
{
    note("gets dressed");
    for (const char* name : {"back_block", "dress_icon"}) {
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
        return Vec2{screen.width * between(0, 99) / 100, screen.height * between(0, 99) / 100};
    };
    const Vec2 point = anywhere();
    note("fumbles at " + std::to_string(static_cast<int>(point.x)) + "," + std::to_string(static_cast<int>(point.y)));
    between(0, 2) > 0 ? player_.tap(point) : player_.drag(point, anywhere(), 0.2);
    settle();
}

// Until a scene is there, and a dialog has come or gone.
void Finger::settle()
{
    player_.wait(0.1);
    for (int glances = 0; glances < 30 && !Sight().isAtRest(); ++glances) player_.wait(0.1);
    if (std::exchange(scene_, Sight::scene()) != Sight::scene()) player_.wait(0.2); // its buttons are still coming
}

void Finger::note(const std::string& what)
{
    trail_.push_back(Sight().place() + " -> " + what);
    if (std::getenv("ROAM_TRAIL")) std::fprintf(stderr, "%s\n", trail_.back().c_str());
    if (trail_.size() > 25) trail_.pop_front();
}

std::string Finger::trail() const
{
    std::string all;
    for (const std::string& line : trail_) all += "\n    " + line;
    return all;
}
