/*
 * Keeps one list of listeners per event name, sorted by priority. Dispatch works on a copy of the
 * list, so handlers may add and remove listeners freely; the removed_ flag tells a running
 * dispatch what has gone since the copy was made. Listeners with an owner are skipped once it has
 * died, and are cleared from a list when the next listener is added to it.
 */
#include "engine/core/Events.h"

#include "engine/core/Log.h"

#include <algorithm>
#include <map>

namespace engine {

void Event::reportOtherType(const std::type_info& expected) const
{
    Log::print(Log::Error, LogTag, "%s carries %s, and a listener expects %s", name_.c_str(), type_->name(),
               expected.name());
}

struct Events::State {
    // The transparent comparison lets find() take a string_view without building a string.
    std::map<std::string, ObjectList<EventListener>, std::less<>> byName;
};

Events::Events() : state_(new State) {}

Events& Events::get()
{
    static auto* events = new Events;
    return *events;
}

EventListener* Events::on(std::string name, EventListener::Handler handler, int priority)
{
    // A new object already counts one reference, which adopt() takes over. After the return the
    // list holds the only one, so the raw handle is valid until the listener is removed, unless
    // the caller retains it.
    const auto listener = Ref<EventListener>::adopt(new EventListener(std::move(name), std::move(handler), priority));
    add(listener);
    return listener;
}

EventListener* Events::on(Object* owner, std::string name, EventListener::Handler handler, int priority)
{
    const auto listener = Ref<EventListener>::adopt(new EventListener(std::move(name), std::move(handler), priority));
    listener->owner_ = owner;
    // Tells a listener whose owner has died from one that never had any; owner_ is null for both.
    listener->bound_ = true;
    add(listener);
    return listener;
}

void Events::add(EventListener* listener)
{
    // Lets a listener that was removed before be added again.
    listener->removed_ = false;
    ObjectList<EventListener>& listeners = state_->byName[listener->name()];
    // Owners that died are forgotten when somebody new comes.
    std::erase_if(listeners, [](const Ref<EventListener>& other) { return other->bound_ && !other->owner_; });
    // Finds the place behind equal priorities: with 1, 1, 5 in the list, a new 1 goes third.
    const auto place = std::ranges::upper_bound(listeners, listener->priority(), {},
                                                [](const Ref<EventListener>& other) { return other->priority(); });
    listeners.insert(place, listener);
}

void Events::remove(EventListener* listener)
{
    if (!listener) return;
    // The handle may be all that is left of a listener whose name was silenced, so it is looked for by address.
    for (auto entry = state_->byName.begin(); entry != state_->byName.end(); ++entry) {
        const auto found = std::ranges::find(entry->second, listener, &Ref<EventListener>::get);
        if (found == entry->second.end()) continue;
        // The list may hold the last reference. This one delays the listener's end, and that of
        // its handler, until the map is in order again.
        const Ref<EventListener> held = *found;
        held->removed_ = true;
        entry->second.erase(found);
        if (entry->second.empty()) state_->byName.erase(entry);
        return;
    }
}

void Events::removeAll(std::string_view name)
{
    const auto entry = state_->byName.find(name);
    if (entry == state_->byName.end()) return;
    // Moved out first, so that the listeners outlive the erased entry and can still be flagged for
    // a dispatch under way.
    const ObjectList<EventListener> removed = std::move(entry->second);
    state_->byName.erase(entry);
    for (const Ref<EventListener>& listener : removed) listener->removed_ = true;
}

int Events::count(std::string_view name) const
{
    const auto entry = state_->byName.find(name);
    if (entry == state_->byName.end()) return 0;
    return static_cast<int>(std::ranges::count_if(
        entry->second, [](const Ref<EventListener>& listener) { return !listener->bound_ || listener->owner_; }));
}

void Events::dispatch(Event& event)
{
    const auto entry = state_->byName.find(event.name());
    if (entry == state_->byName.end()) return;
    const ObjectList<EventListener> listeners = entry->second;
    for (const Ref<EventListener>& listener : listeners) {
        // Taken before the check and kept through the call, so a handler can't lose its owner
        // halfway.
        const Ref<Object> owner = listener->owner_.get();
        if (listener->removed_ || (listener->bound_ && !owner)) continue;
        listener->handle(event);
    }
}

} // namespace engine
