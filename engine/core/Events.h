#pragma once

#include "engine/core/Object.h"

#include <functional>
#include <string>
#include <string_view>
#include <typeinfo>

// Named events. Dispatch runs all listeners before it returns; nobody listening is harmless. Listeners may be added and
// removed during a dispatch: new ones get nothing of it, removed ones nothing more.
namespace engine {

// The payload belongs to the sender and is valid during the dispatch only.
class Event {
public:
    explicit Event(std::string name) : name_(std::move(name)) {}
    template <class T>
    Event(std::string name, T& payload)
        : name_(std::move(name)), payload_(const_cast<std::remove_const_t<T>*>(&payload)), type_(&typeid(T))
    {
    }
    virtual ~Event() = default;

    const std::string& name() const { return name_; }
    template <class T>
    bool has() const
    {
        return payload_ && *type_ == typeid(T);
    }
    // Null when there is no payload. One of another type is a mistake, which the log tells.
    template <class T>
    T* get() const
    {
        if (payload_ && !has<T>()) reportOtherType(typeid(T));
        return has<T>() ? static_cast<T*>(payload_) : nullptr;
    }
    // The payload, or the fallback when there is none of this type.
    template <class T>
    T valueOr(T fallback) const
    {
        const T* value = get<T>();
        return value ? *value : fallback;
    }

    // Listeners behind the present one see no payload.
    // Nothing in the game calls this.
    void consume() { payload_ = nullptr; }

    static constexpr char LogTag[] = "Events";

private:
    void reportOtherType(const std::type_info& expected) const;

    std::string name_;
    void* payload_ = nullptr;
    const std::type_info* type_ = nullptr;
};

class EventListener : public Object {
public:
    using Handler = std::function<void(Event&)>;
    EventListener(std::string name, Handler handler, int priority)
        : name_(std::move(name)), handler_(std::move(handler)), priority_(priority)
    {
    }

    const std::string& name() const { return name_; }
    int priority() const { return priority_; }
    virtual void handle(Event& event) { handler_(event); }

private:
    friend class Events;
    std::string name_;
    Handler handler_;
    int priority_;
    bool removed_ = false;
    bool bound_ = false;
    Weak<Object> owner_;
};

class Events {
public:
    static constexpr int DefaultPriority = 1;

    static Events& get();

    // Lower priorities first, equal ones in the order of registration. The handle serves for removal.
    EventListener* on(std::string name, EventListener::Handler handler, int priority = DefaultPriority);
    // The owner is held while its handler runs; the listener dies with it.
    EventListener* on(Object* owner, std::string name, EventListener::Handler handler, int priority = DefaultPriority);
    void add(EventListener* listener);
    // Null and listeners that are gone already are harmless.
    void remove(EventListener* listener);
    // Silences every listener of that name, also those of others.
    void removeAll(std::string_view name);
    int count(std::string_view name) const;

    void dispatch(Event& event);
    void dispatch(std::string name)
    {
        Event event(std::move(name));
        dispatch(event);
    }
    // The value lives as long as the dispatch.
    template <class T>
    void dispatch(std::string name, T payload)
    {
        Event event(std::move(name), payload);
        dispatch(event);
    }

private:
    Events();
    struct State;
    State* state_; // lives as long as the process
};

} // namespace engine
